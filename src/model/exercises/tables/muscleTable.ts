import type { ExerciseSection } from './exerciseTable';

/** The order is fixed: the label pictures of the muscle figure number the muscles from 1 by it. */
export const MUSCLES = [
  { id: 'traps', name: 'Трапеция', group: 'Спина' },
  { id: 'delts', name: 'Плечи', group: 'Плечи' },
  { id: 'chest', name: 'Грудь', group: 'Грудь' },
  { id: 'lats', name: 'Широчайшие', group: 'Спина' },
  { id: 'biceps', name: 'Бицепс', group: 'Бицепс' },
  { id: 'triceps', name: 'Трицепс', group: 'Трицепс' },
  { id: 'forearms', name: 'Предплечья', group: 'Бицепс' },
  { id: 'abs', name: 'Пресс', group: 'Кор' },
  { id: 'obliques', name: 'Косые мышцы', group: 'Кор' },
  { id: 'lowerBack', name: 'Поясница', group: 'Спина' },
  { id: 'glutes', name: 'Ягодицы', group: 'Ноги' },
  { id: 'quads', name: 'Квадрицепсы', group: 'Ноги' },
  { id: 'hams', name: 'Задняя поверхность бедра', group: 'Ноги' },
  { id: 'calves', name: 'Икры', group: 'Ноги' },
] as const satisfies readonly { id: string; name: string; group: ExerciseSection }[];

type Muscle = (typeof MUSCLES)[number];

export type MuscleId = Muscle['id'];

const MUSCLE_BY_ID: ReadonlyMap<string, Muscle> = new Map(MUSCLES.map((muscle) => [muscle.id, muscle]));

export function muscleName(id: string): string {
  return MUSCLE_BY_ID.get(id)?.name ?? id;
}

/** The section of the library that a muscle belongs to; empty for an unknown id. */
export function muscleGroupOf(id: string): ExerciseSection | '' {
  return MUSCLE_BY_ID.get(id)?.group ?? '';
}
