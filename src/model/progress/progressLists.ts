/*
 * Turns a client's exercise progress into ordered lists: groups by muscle, top lifts, search
 * results, and records by date or by month. The list passed in keeps its order, because every sort
 * runs on a copy or on an array just built. Two comparators, latest first and most performed
 * first, settle the order wherever neither the library, the alphabet nor the fixed three lifts do.
 * Grouping records by month does no sorting of its own, so its entries should arrive newest first,
 * as recordsNewestFirst returns them.
 */
import { MONTH_NAMES } from '@/core/dates/calendarNames';
import { splitLocalDate } from '@/core/dates/localDate';
import { compareNames } from '@/core/text/compareText';
import { normalizeSearchText } from '@/core/text/searchText';
import type { Exercise } from '@/model/records/exercise';
import type { LocalDate } from '@/model/records/values';
import { compareByDateTime, type Moment } from '@/model/sessions/sessionOrder';
import { byId, groupBy } from '@/model/slices/sliceIndex';
import type { ExerciseProgress } from './exerciseProgress';
import type { ExercisePerformance } from './performances';

type ProgressList = readonly ExerciseProgress[];

export interface RecordEntry {
  readonly progress: ExerciseProgress;
  readonly record: ExercisePerformance;
}

/** The three lifts with their short names, in the order in which they are shown. */
const POWERLIFT_ORDER: ReadonlyMap<string, string> = new Map([
  ['bi-squat', 'Присед'],
  ['bi-deadlift', 'Становая'],
  ['bi-bench-press', 'Жим лёжа'],
]);

export const POWERLIFT_EXERCISE_IDS: readonly string[] = [...POWERLIFT_ORDER.keys()];

const TOP_LIFT_COUNT = 3;

/** The groups in the order of the library, the exercises of each by the alphabet. */
export function groupProgressByMuscle(
  library: readonly Exercise[],
  progressList: ProgressList,
): { readonly group: string; readonly items: readonly ExerciseProgress[] }[] {
  const places = new Map(library.map(({ id }, index) => [id, index]));
  // An exercise that is not in the library gets the place after its last entry: with 40 entries at
  // places 0 to 39 it sorts as 40.
  const placeOf = ({ exerciseId }: ExerciseProgress) => places.get(exerciseId) ?? library.length;
  // Sorting comes before grouping so that the groups are met in library order. The `||` sends an
  // empty muscle group to «Другое» too, not just a missing exercise.
  const groups = groupBy(
    progressList.toSorted((a, b) => placeOf(a) - placeOf(b)),
    ({ exerciseId }) => byId(library).get(exerciseId)?.muscleGroup || 'Другое',
  );
  return [...groups].map(([group, items]) => ({ group, items: items.sort((a, b) => compareNames(a.name, b.name)) }));
}

/** The three lifts first; what the client does most fills the places left. */
export function topLifts(progressList: ProgressList): ExerciseProgress[] {
  const lifts = progressList.filter(isLift);
  // A lift without progress gives an empty array, which flatMap drops, so its place goes to the
  // next exercise.
  const powerlifts = POWERLIFT_EXERCISE_IDS.flatMap((id) => lifts.find(({ exerciseId }) => exerciseId === id) ?? []);
  const others = lifts.filter((lift) => !powerlifts.includes(lift)).sort(mostPerformedFirst);
  return [...powerlifts, ...others].slice(0, TOP_LIFT_COUNT);
}

export function shortLiftName({ exerciseId, name }: ExerciseProgress): string {
  return POWERLIFT_ORDER.get(exerciseId) ?? name;
}

/**
 * Where the last performances are of the same moment, or an exercise has none, the first
 * comparison gives 0 and the number of performances decides.
 */
function progressByRecency(progressList: ProgressList): ExerciseProgress[] {
  return progressList.toSorted(
    (a, b) => latestFirst(a.performances.at(-1), b.performances.at(-1)) || mostPerformedFirst(a, b),
  );
}

export function searchLifts(progressList: ProgressList, query = ''): ExerciseProgress[] {
  const wanted = normalizeSearchText(query.trim());
  return progressByRecency(
    progressList.filter((progress) => isLift(progress) && normalizeSearchText(progress.name).includes(wanted)),
  );
}

export function recordsNewestFirst(progressList: ProgressList): RecordEntry[] {
  return progressList
    .flatMap((progress) => progress.records.map((record) => ({ progress, record })))
    .sort((a, b) => latestFirst(a.record, b.record));
}

export function exercisesByBestDate(progressList: ProgressList): ExerciseProgress[] {
  return progressList.filter(({ best }) => best).sort((a, b) => latestFirst(a.best, b.best));
}

export function groupRecordsByMonth(
  entries: readonly RecordEntry[],
  today: LocalDate,
): { readonly title: string; readonly entries: readonly RecordEntry[] }[] {
  const thisYear = splitLocalDate(today).year;
  // The first seven characters of a date are its year and month, so 2026-01-05 goes under 2026-01
  // and stays apart from 2025-01.
  return [...groupBy(entries, ({ record }) => record.date.slice(0, 7))].map(([key, ofMonth]) => {
    const { year, month } = splitLocalDate(key);
    return { title: `${MONTH_NAMES[month - 1]}${year === thisYear ? '' : ` ${year}`}`, entries: ofMonth };
  });
}

function isLift({ kind, best }: ExerciseProgress): boolean {
  return kind === 'weight' && best !== null;
}

function mostPerformedFirst(a: ExerciseProgress, b: ExerciseProgress): number {
  return b.performances.length - a.performances.length;
}

/**
 * The arguments are swapped to put the later moment first. A missing moment counts as equal, which
 * leaves the choice to the next comparison, if there is one.
 */
function latestFirst(a: Moment | null | undefined, b: Moment | null | undefined): number {
  return a && b ? compareByDateTime(b, a) : 0;
}
