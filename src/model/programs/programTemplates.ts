/*
 * Holds ready-made programs as compact tables and turns a chosen one into a program that can be
 * edited like others. A template keeps each exercise as a short tuple without ids or plans;
 * programFromTemplate gives ids to the program, its days and its entries, and unfolds each tuple
 * into a plan of equal sets. The template itself is only read, so it can be used any number of
 * times.
 */
import type { BuiltinExerciseId } from '@/model/exercises/tables/exerciseTable';
import type { Program, ProgramExercise, ProgramGoalType } from '@/model/records/program';
import { planOfEqualSets, planSummary } from '@/model/workouts/sets/setPlans';
import type { MakeId } from './newProgram';

/**
 * The order matters, as the last three are all plain numbers and the compiler can't tell them
 * apart: 4, 8, 120 is four sets of eight with 120 seconds of rest. A misspelt exercise id, on the
 * other hand, doesn't compile.
 */
type TemplateEntry = readonly [exerciseId: BuiltinExerciseId, sets: number, reps: number, restSec: number];

/**
 * Its id and description serve the choice of a template and aren't copied into the program, which
 * keeps no link to where it came from.
 */
export interface ProgramTemplate {
  readonly id: string;
  readonly name: string;
  readonly description: string;
  readonly goalType: ProgramGoalType;
  readonly durationWeeks: number;
  /**
   * The order of the days and of their exercises is carried over into the program as it stands.
   */
  readonly days: readonly { readonly name: string; readonly exercises: readonly TemplateEntry[] }[];
}

/** An ordinary program of the coach's, without weights and without a client. */
export function programFromTemplate(template: ProgramTemplate, makeId: MakeId): Program {
  // An entry needs an id of its own because the exercise doesn't identify it: «Сила 5 × 5» has the
  // squat on both days.
  function entryOf([exerciseId, sets, reps, restSec]: TemplateEntry): ProgramExercise {
    // Only the repetitions are given, so the sets carry no weight until the coach enters one.
    const plan = planOfEqualSets(sets, { reps });
    // The entry's own sets and reps are derived from the plan and not copied from the tuple, so
    // the two can't disagree; editedProgramEntry derives them in the same way after a change.
    return { id: makeId('pe'), exerciseId, ...planSummary(plan), plan, restSec, note: '' };
  }
  const { name, goalType, durationWeeks } = template;
  // Fresh day objects and ids are made on each call, so two programs from one template don't share
  // a day that an edit could change in both.
  const days = template.days.map((day) => ({ id: makeId('d'), name: day.name, exercises: day.exercises.map(entryOf) }));
  // With its goal type and exercises it doesn't count as an untouched new program, even before the
  // coach has changed anything.
  return { id: makeId('p'), name, goal: '', goalType, durationWeeks, clientId: null, days };
}

/**
 * Each row reads exercise, sets, repetitions, seconds of rest: 'bi-deadlift', 1, 5, 180 is a
 * single set of five with three minutes of rest. An exercise may come back on another day with
 * other numbers, as 'bi-rdl' does between templates. Changing a row affects only programs made
 * afterwards, since the earlier ones hold their own copies of the numbers.
 */
export const PROGRAM_TEMPLATES: readonly ProgramTemplate[] = [
  {
    id: 'fullbody-beginner',
    name: 'Фулбоди для новичка',
    description: 'Всё тело за тренировку, два чередующихся дня, тренажёры и свободные веса.',
    goalType: 'maintenance',
    durationWeeks: 8,
    days: [
      {
        name: 'Фулбоди А',
        exercises: [
          ['bi-goblet-squat', 3, 12, 90],
          ['bi-machine-chest-press', 3, 12, 90],
          ['bi-lat-pulldown', 3, 12, 90],
          ['bi-hip-thrust', 3, 12, 90],
          ['bi-crunch', 3, 15, 60],
        ],
      },
      {
        name: 'Фулбоди Б',
        exercises: [
          ['bi-leg-press', 3, 12, 90],
          ['bi-db-shoulder-press', 3, 12, 90],
          ['bi-seated-row', 3, 12, 90],
          ['bi-rdl', 3, 12, 90],
          ['bi-dead-bug', 3, 10, 60],
        ],
      },
    ],
  },
  {
    id: 'upper-lower',
    name: 'Верх / низ',
    description: 'Набор мышц: верх и низ тела по очереди, каждый день — дважды в неделю.',
    goalType: 'hypertrophy',
    durationWeeks: 8,
    days: [
      {
        name: 'Верх',
        exercises: [
          ['bi-bench-press', 4, 8, 120],
          ['bi-bent-row', 4, 8, 120],
          ['bi-ohp', 3, 10, 90],
          ['bi-lat-pulldown', 3, 10, 90],
          ['bi-barbell-curl', 3, 12, 60],
          ['bi-tricep-pushdown', 3, 12, 60],
        ],
      },
      {
        name: 'Низ',
        exercises: [
          ['bi-squat', 4, 8, 120],
          ['bi-rdl', 3, 10, 120],
          ['bi-leg-press', 3, 12, 90],
          ['bi-leg-curl', 3, 12, 60],
          ['bi-calf-raise', 3, 15, 60],
          ['bi-hanging-leg-raise', 3, 12, 60],
        ],
      },
    ],
  },
  {
    id: 'push-pull-legs',
    name: 'Толкай / тяни / ноги',
    description: 'Набор мышц: три разных дня — жимы, тяги, ноги.',
    goalType: 'hypertrophy',
    durationWeeks: 8,
    days: [
      {
        name: 'Толкай',
        exercises: [
          ['bi-bench-press', 4, 8, 120],
          ['bi-incline-bench', 3, 10, 90],
          ['bi-db-shoulder-press', 3, 10, 90],
          ['bi-lateral-raise', 3, 15, 60],
          ['bi-tricep-pushdown', 3, 12, 60],
        ],
      },
      {
        name: 'Тяни',
        exercises: [
          ['bi-deadlift', 3, 5, 180],
          ['bi-pullup', 3, 8, 120],
          ['bi-seated-row', 3, 10, 90],
          ['bi-face-pull', 3, 15, 60],
          ['bi-hammer-curl', 3, 12, 60],
        ],
      },
      {
        name: 'Ноги',
        exercises: [
          ['bi-squat', 4, 8, 120],
          ['bi-leg-press', 3, 12, 90],
          ['bi-rdl', 3, 10, 120],
          ['bi-leg-ext', 3, 15, 60],
          ['bi-calf-raise', 3, 15, 60],
        ],
      },
    ],
  },
  {
    id: 'glutes-legs',
    name: 'Ягодицы и ноги',
    description: 'Акцент на ягодицы и заднюю поверхность бедра, два дня.',
    goalType: 'hypertrophy',
    durationWeeks: 8,
    days: [
      {
        name: 'День 1',
        exercises: [
          ['bi-hip-thrust', 4, 10, 90],
          ['bi-goblet-squat', 3, 12, 90],
          ['bi-lunge', 3, 12, 90],
          ['bi-hip-abduction', 3, 15, 60],
          ['bi-glute-kickback', 3, 15, 60],
        ],
      },
      {
        name: 'День 2',
        exercises: [
          ['bi-rdl', 4, 10, 120],
          ['bi-leg-press', 3, 12, 90],
          ['bi-seated-leg-curl', 3, 12, 60],
          ['bi-hip-thrust-machine', 3, 12, 60],
          ['bi-hyperext', 3, 15, 60],
        ],
      },
    ],
  },
  {
    id: 'strength-5x5',
    name: 'Сила 5 × 5',
    description: 'Базовые упражнения со штангой, два дня по очереди, длинный отдых.',
    goalType: 'strength',
    durationWeeks: 12,
    days: [
      {
        name: 'День А',
        exercises: [
          ['bi-squat', 5, 5, 180],
          ['bi-bench-press', 5, 5, 180],
          ['bi-bent-row', 5, 5, 180],
        ],
      },
      {
        name: 'День Б',
        exercises: [
          ['bi-squat', 5, 5, 180],
          ['bi-ohp', 5, 5, 180],
          ['bi-deadlift', 1, 5, 180],
        ],
      },
    ],
  },
];
