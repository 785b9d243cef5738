import type { Exercise } from '@/model/records/exercise';
import type { EquipmentName } from './tables/equipmentTable';
import { EXERCISE_DESCRIPTIONS } from './tables/exerciseDescriptions';
import { type BuiltinExerciseId, EXERCISE_TABLE } from './tables/exerciseTable';

const BODYWEIGHT_EQUIPMENT: readonly EquipmentName[] = [
  'Без оборудования',
  'Турник',
  'Брусья',
  'Скамья',
  'Тренажёр для растяжки',
  'Гиперэкстензия',
  'Гравитрон',
];

/** Their equipment serves exercises with a weight as well. */
const OTHER_BODYWEIGHT_IDS: readonly BuiltinExerciseId[] = [
  'bi-box-jump',
  'bi-jump-rope',
  'bi-rope-climb',
  'bi-inverted-row',
];

/** Logged by time and distance. The rowing machine is logged in repetitions, like a strength exercise. */
const CARDIO_IDS: readonly BuiltinExerciseId[] = [
  'bi-treadmill',
  'bi-curved-treadmill',
  'bi-elliptical',
  'bi-stair-climber',
  'bi-exercise-bike',
];

/** The catalogue that every coach's library starts as. */
export const BUILTIN_EXERCISES: readonly Exercise[] = Object.entries(EXERCISE_TABLE).flatMap(([muscleGroup, rows]) =>
  rows.map(
    ([id, name, equipment, difficulty]): Exercise => ({
      id,
      name,
      muscleGroup,
      equipment,
      difficulty,
      description: EXERCISE_DESCRIPTIONS[id],
      source: 'builtin',
      isBodyweight: BODYWEIGHT_EQUIPMENT.includes(equipment) || OTHER_BODYWEIGHT_IDS.includes(id),
      ...(CARDIO_IDS.includes(id) && { kind: 'cardio' }),
    }),
  ),
);

export const BUILTIN_EXERCISE_IDS: ReadonlySet<string> = new Set(BUILTIN_EXERCISES.map(({ id }) => id));
