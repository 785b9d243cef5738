/*
 * Keeps a read page in a form that can be edited and turns its ticked parts back into typed data.
 * buildNotebookReview adds the matched exercise, the warning about a busy day and ticks that all
 * start off; the functions that tick or add a set return changed copies. summarizeNotebookReview
 * then parses the ticked texts anew and decides whether the page can be saved. Its `kept` workouts
 * are what buildNotebookRecords takes.
 */
import { isValidLocalDate } from '@/core/dates/localDate';
import { formatDecimalComma } from '@/core/text/numbers';
import type { AppState } from '@/model/records/appState';
import type { DropSet, PlannedSet } from '@/model/records/setPlan';
import type { LocalDate } from '@/model/records/values';
import { sessionsOfClient } from '@/model/sessions/sessionIndex';
import { isValidReps, isValidWeight, plainNumber } from './notationToken';
import type { NotebookExercise, NotebookPage, NotebookWorkout } from './notebookAnswer';
import { learnedNotebookMatches, matchNotebookExercise } from './notebookMatching';

// A read page while the coach checks it: the numbers are texts that he can correct, and everything has a tick.

export const NEW_EXERCISE_OPTION = '__new__';

/**
 * Texts as typed: they may be blank or out of range until parseLoad reads them.
 */
export interface ReviewLoad {
  readonly weight: string;
  readonly reps: string;
}

/**
 * The one tick covers the set together with its drops.
 */
export interface ReviewSet extends ReviewLoad {
  readonly drops: readonly ReviewLoad[];
  readonly ok: boolean;
}

export interface ReviewExercise extends Omit<NotebookExercise, 'sets'> {
  /** The id of one of the coach's exercises, or `NEW_EXERCISE_OPTION`. */
  readonly choice: string;
  readonly sets: readonly ReviewSet[];
  /** Counts only while there are no sets. */
  readonly ok: boolean;
}

export interface ReviewWorkout extends Omit<NotebookWorkout, 'date' | 'exercises'> {
  /** Empty when it could not be read. */
  readonly date: string;
  /** The client had a session on that date already. */
  readonly duplicate: boolean;
  readonly exercises: readonly ReviewExercise[];
}

export function buildNotebookReview(
  { workouts }: NotebookPage,
  clientId: string,
  { exercises, sessions, exerciseExecutions }: Pick<AppState, 'exercises' | 'sessions' | 'exerciseExecutions'>,
): ReviewWorkout[] {
  // Learned from all the executions passed in, not just this client's, so a short name chosen for
  // one client is known for the next.
  const learned = learnedNotebookMatches(exerciseExecutions);
  // A cancelled session does not make its day a busy one.
  const standing = sessionsOfClient(sessions, clientId).filter(({ status }) => status !== 'cancelled');
  return workouts.map((workout) => ({
    ...workout,
    date: workout.date ?? '',
    duplicate: standing.some(({ date }) => date === workout.date),
    exercises: workout.exercises.map((exercise) => ({
      ...exercise,
      choice: matchNotebookExercise(exercise, exercises, learned)?.id ?? NEW_EXERCISE_OPTION,
      sets: exercise.sets.map((set) => ({ ...loadTexts(set), drops: (set.drops ?? []).map(loadTexts), ok: false })),
      ok: false,
    })),
  }));
}

/**
 * The decimal comma is undone in parseLoad, so an untouched text reads back as a number.
 */
function loadTexts({ weight, reps }: DropSet): ReviewLoad {
  return { weight: weight === undefined ? '' : formatDecimalComma(weight), reps: String(reps) };
}

/**
 * `||` also passes over an empty name, which a line with nothing but sets has.
 */
export function newExerciseName({ name, full }: Pick<NotebookExercise, 'name' | 'full'>): string {
  return full || name || 'Упражнение из тетради';
}

export function isExerciseConfirmed({ sets, ok }: ReviewExercise): boolean {
  return sets.length > 0 ? sets.every((set) => set.ok) : ok;
}

/**
 * The length is checked because `every` is true for an empty list.
 */
export function isWorkoutConfirmed({ exercises }: ReviewWorkout): boolean {
  return exercises.length > 0 && exercises.every(isExerciseConfirmed);
}

/**
 * Both levels are set, since an exercise without sets is judged by its own tick alone.
 */
export function tickExercise(exercise: ReviewExercise, ok: boolean): ReviewExercise {
  return { ...exercise, ok, sets: exercise.sets.map((set) => ({ ...set, ok })) };
}

export function tickWorkout(workout: ReviewWorkout, ok: boolean): ReviewWorkout {
  return { ...workout, exercises: workout.exercises.map((exercise) => tickExercise(exercise, ok)) };
}

/**
 * Repeats the last set's texts without its drops. The new set is unticked, so an exercise that was
 * confirmed no longer is.
 */
export function withOneMoreSet(exercise: ReviewExercise): ReviewExercise {
  const { weight = '', reps = '' } = exercise.sets.at(-1) ?? {};
  return { ...exercise, sets: [...exercise.sets, { weight, reps, drops: [], ok: false }] };
}

/** Null when any of its numbers is wrong. An empty weight is none. */
export function parseNotebookSet(set: Omit<ReviewSet, 'ok'>): PlannedSet | null {
  const main = parseLoad(set);
  // A drop that fails vanishes from the list, and the shorter length gives it away: of two drops
  // with one at 1001 kg, 1 is left, and 1 < 2 refuses the set.
  const drops = set.drops.flatMap((drop) => parseLoad(drop) ?? []);
  if (!main || drops.length < set.drops.length) return null;
  return drops.length > 0 ? { ...main, drops } : main;
}

export function parseLoad(load: ReviewLoad): DropSet | null {
  const reps = plainNumber(load.reps.trim());
  if (!isValidReps(reps)) return null;
  if (load.weight.trim() === '') return { reps };
  const weight = plainNumber(load.weight.trim().replace(',', '.'));
  return isValidWeight(weight) ? { reps, weight } : null;
}

export interface KeptExercise extends NotebookExercise {
  readonly choice: string;
}

export interface KeptWorkout extends Pick<ReviewWorkout, 'date' | 'title' | 'solo'> {
  readonly exercises: readonly KeptExercise[];
}

interface ReviewSummary {
  /** What is ticked, and nothing else. */
  readonly kept: readonly KeptWorkout[];
  readonly confirmedSets: number;
  readonly invalidSets: number;
  readonly canSave: boolean;
}

/** What was written down has taken place. */
export function notebookDateProblem(date: string, today: LocalDate): string | null {
  // This check must come first: an empty date sorts before today and would pass the comparison
  // below.
  if (!isValidLocalDate(date)) return 'Впишите дату — её не удалось прочитать';
  return date > today ? 'Эта дата ещё не наступила' : null;
}

export function summarizeNotebookReview(workouts: readonly ReviewWorkout[], today: LocalDate): ReviewSummary {
  // A workout with nothing kept is dropped, so its unreadable date does not block the saving of
  // the others.
  const kept = workouts
    .map((workout) => ({ ...workout, exercises: workout.exercises.flatMap(keptOfExercise) }))
    .filter(({ exercises }) => exercises.length > 0);
  // Counted on the workouts as given, because keptOfExercise leaves out invalid sets and `kept`
  // can no longer show them.
  const ticked = workouts.flatMap(({ exercises }) => exercises.flatMap(({ sets }) => sets.filter(({ ok }) => ok)));
  const invalidSets = ticked.filter((set) => !parseNotebookSet(set)).length;
  const canSave = kept.length > 0 && invalidSets === 0 && kept.every(({ date }) => !notebookDateProblem(date, today));
  return { kept, confirmedSets: ticked.length, invalidSets, canSave };
}

function keptOfExercise(exercise: ReviewExercise): KeptExercise[] {
  const ticked = exercise.sets.filter(({ ok }) => ok);
  // With sets but no tick among them this is always left out. Without sets, the exercise's own
  // tick decides.
  if (ticked.length === 0 && !isExerciseConfirmed(exercise)) return [];
  // A ticked set that can't be parsed is missing here, so the result is complete only while
  // `invalidSets` is 0, as `canSave` demands.
  return [{ ...exercise, sets: ticked.flatMap((set) => parseNotebookSet(set) ?? []) }];
}
