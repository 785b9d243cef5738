/*
 * Holds the training programs as plain data: a template has named days, and a day is a list of
 * compact tuples of exercise, sets, load and optional weight. The load is a text of repetitions
 * for strength work and an object with a duration for cardio. The exercise ids are typed against
 * the built-in table, so a misspelt id fails to compile.
 */
import type { BuiltinExerciseId } from '@/model/exercises/tables/exerciseTable';
import type { CardioMetrics } from '@/model/records/setPlan';

/** The weight is that of a man of average strength in his first month; on an assisted machine it is the help. */
type Entry = readonly [exerciseId: BuiltinExerciseId, sets: number, load: string | CardioMetrics, weight?: number];

/**
 * One program before any client has it: it carries no ids, and its weights are not yet scaled to a
 * person.
 */
export interface ProgramTemplate {
  readonly name: string;
  readonly goal: string;
  /**
   * Keyed by the day's name, which must be unique within the program. JavaScript keeps such keys
   * in the order written, but would move a name made only of digits, such as "1", to the front.
   */
  readonly days: Readonly<Record<string, readonly Entry[]>>;
}

/**
 * A day has six or seven exercises and 21 to 23 sets; where there is cardio, it stands last with a
 * single set. Weights up to 20 are whole numbers and heavier ones multiples of 2.5, the same steps
 * to which workingWeight rounds. An exercise may recur with another weight, as the leg press does
 * with 110, 130 and 90. An entry without a weight, such as the pull-up, is done with the body
 * alone, and strengthSet lets its repetitions grow instead.
 */
export const PROGRAM_TEMPLATES: readonly ProgramTemplate[] = [
  {
    name: 'Ягодицы и осанка',
    goal: 'Тонус и сильная спина',
    days: {
      'Низ тела': [
        ['bi-hip-thrust', 4, '10-12', 70],
        ['bi-rdl', 4, '8-10', 55],
        ['bi-leg-press', 4, '10-12', 110],
        ['bi-bulgarian-split-squat', 3, '10', 12],
        ['bi-hip-abduction', 3, '15', 50],
        ['bi-crunch', 3, '15-20'],
      ],
      'Верх тела': [
        ['bi-assisted-pullup', 4, '8-10', 40],
        ['bi-seated-row', 4, '10-12', 45],
        ['bi-incline-db-press', 4, '10-12', 14],
        ['bi-face-pull', 3, '12-15', 20],
        ['bi-lateral-raise', 3, '12-15', 6],
        ['bi-hyperext', 3, '15'],
        ['bi-elliptical', 1, { durationSec: 900 }],
      ],
    },
  },
  {
    name: 'Сплит на массу',
    goal: 'Рост мышц',
    days: {
      'Грудь и трицепс': [
        ['bi-bench-press', 4, '6-8', 60],
        ['bi-incline-db-press', 4, '8-10', 18],
        ['bi-pec-deck', 4, '12', 40],
        ['bi-dip', 3, '8-12'],
        ['bi-skull-crusher', 3, '10-12', 22.5],
        ['bi-tricep-pushdown', 3, '12-15', 25],
      ],
      'Спина и бицепс': [
        ['bi-deadlift', 4, '5', 85],
        ['bi-pullup', 4, '6-10'],
        ['bi-bent-row', 4, '8-10', 45],
        ['bi-lat-pulldown', 3, '10-12', 50],
        ['bi-barbell-curl', 3, '10', 25],
        ['bi-hammer-curl', 3, '12', 10],
      ],
      'Ноги и плечи': [
        ['bi-squat', 4, '6-8', 70],
        ['bi-leg-press', 4, '10-12', 130],
        ['bi-leg-curl', 3, '12', 35],
        ['bi-ohp', 4, '8', 35],
        ['bi-lateral-raise', 3, '12-15', 8],
        ['bi-calf-raise', 3, '15-20', 50],
      ],
    },
  },
  {
    name: 'Снижение веса',
    goal: 'Минус жир, плюс выносливость',
    days: {
      'Круг А': [
        ['bi-goblet-squat', 4, '12-15', 20],
        ['bi-lat-pulldown', 4, '12', 42.5],
        ['bi-machine-chest-press', 4, '12', 35],
        ['bi-kettlebell-swing', 4, '15', 16],
        ['bi-lunge', 3, '12', 10],
        ['bi-russian-twist', 3, '20'],
        ['bi-treadmill', 1, { durationSec: 1200 }],
      ],
      'Круг Б': [
        ['bi-leg-press', 4, '15', 90],
        ['bi-db-row', 4, '12', 18],
        ['bi-pushup', 4, '10-15'],
        ['bi-step-up', 4, '12', 10],
        ['bi-db-shoulder-press', 3, '12', 12],
        ['bi-dead-bug', 3, '12'],
        ['bi-exercise-bike', 1, { durationSec: 900 }],
      ],
    },
  },
  {
    name: 'Всё тело: база',
    goal: 'Техника и общая сила',
    days: {
      'День 1': [
        ['bi-squat', 4, '8-10', 50],
        ['bi-db-bench-press', 4, '8-10', 18],
        ['bi-seated-row', 4, '10-12', 45],
        ['bi-leg-curl', 3, '12', 30],
        ['bi-cable-curl', 3, '12', 20],
        ['bi-captains-chair-raise', 3, '12-15'],
      ],
      'День 2': [
        ['bi-rdl', 4, '8-10', 55],
        ['bi-lat-pulldown', 4, '10-12', 45],
        ['bi-machine-shoulder-press', 4, '10-12', 25],
        ['bi-leg-ext', 3, '12-15', 35],
        ['bi-tricep-pushdown', 3, '12', 22.5],
        ['bi-hyperext', 3, '15'],
      ],
    },
  },
];
