/*
 * Walks through a document of any depth and turns texts into numbers where the name of the field
 * calls for one. The names come from the body keys and from `OTHER_FIELDS`, which the types tie to
 * `AppState`. Repetitions are decided by the list they stand in. Branches without a quoted number
 * keep their identity.
 */
import { isRecord, isText } from '@/core/narrow';
import type { AppState } from '@/model/records/appState';
import { BODY_METRIC_KEYS, BODY_SEGMENT_KEYS, MEASUREMENT_KEYS } from '@/model/records/body';
import { updateEach } from '@/model/slices/listEdits';

/** The names of all fields that hold a number, however deep. */
type NumberField<T> = T extends readonly (infer Item)[]
  ? NumberField<Item>
  : T extends object
    ? { [Name in keyof T]-?: NumberFieldIn<Name, NonNullable<T[Name]>> }[keyof T]
    : never;
/**
 * The brackets keep a union whole, so a field that may be a number or a text is not taken for a
 * number field. `never` is tested first because it would also pass as a number.
 */
type NumberFieldIn<Name, Value> = [Value] extends [never]
  ? never
  : [Value] extends [number]
    ? Name
    : NumberField<Value>;

const BODY_FIELDS = [...BODY_METRIC_KEYS, ...BODY_SEGMENT_KEYS, ...MEASUREMENT_KEYS] as const;

/**
 * A number field added to `AppState` stops compilation here until it is listed.
 */
const OTHER_FIELDS: Readonly<Record<Exclude<NumberField<AppState>, (typeof BODY_FIELDS)[number] | 'reps'>, true>> = {
  amount: true,
  bookingLeadHours: true,
  bookingMaxGapHours: true,
  calories: true,
  cancellationWindowHours: true,
  carriedSessions: true,
  clientPauseMaxDays: true,
  clientPauseMaxTimesPerPackage: true,
  defaultPackageSize: true,
  delta: true,
  distanceKm: true,
  durationActual: true,
  durationHours: true,
  durationMin: true,
  durationSec: true,
  durationWeeks: true,
  effort: true,
  exerciseIndex: true,
  expiryDays: true,
  inclinePct: true,
  level: true,
  packageExpiryGraceDays: true,
  pairBonusCapPercent: true,
  pairBonusDays: true,
  pairBonusPercent: true,
  percent: true,
  plannedReps: true,
  plannedWeight: true,
  pointsSpent: true,
  price: true,
  priceSnapshot: true,
  restActual: true,
  restSec: true,
  sessionsCount: true,
  sessionsLeft: true,
  sessionsTotal: true,
  setIndex: true,
  sets: true,
  slotDurationMinutes: true,
  speedKmh: true,
  threshold: true,
  value: true,
  weekday: true,
  weight: true,
};

const NUMBER_FIELDS: ReadonlySet<string> = new Set([...BODY_FIELDS, ...Object.keys(OTHER_FIELDS)]);

/** Repetitions are a number in a set; in a plan they may be «8-10». */
const LISTS_OF_SETS: ReadonlySet<string> = new Set(['workoutSets', 'sets', 'drops']);

/** «25,000» may be twenty-five thousand: it is left out. */
const NUMBER = /^\s*-?\d+(?:\.\d+|,\d{1,2})?\s*$/;

/** Some editors put numbers into quotes. Gives the value with its numbers, and how many it has read. */
export function readQuotedNumbers<T>(document: T): { document: T; read: number } {
  let read = 0;

  // `list` is the name of the field that holds the value, and items of an array inherit it. So
  // `reps` of «8» becomes 8 within `sets`, but stays a text within `exercises`.
  function withNumbers<V>(value: V, list: string): V {
    if (Array.isArray(value)) return updateEach(value, (item) => withNumbers(item, list)) as V;
    if (!isRecord(value)) return value;
    let next: V = value;
    for (const [name, field] of Object.entries(value)) {
      const isNumber = name === 'reps' ? LISTS_OF_SETS.has(list) : NUMBER_FIELDS.has(name);
      const isQuoted = isNumber && isText(field) && NUMBER.test(field);
      if (isQuoted) read++;
      // «62,5» is read as 62.5.
      const mended = isQuoted ? Number(field.replace(',', '.')) : withNumbers(field, name);
      if (mended !== field) next = { ...next, [name]: mended };
    }
    return next;
  }

  // The walk must come before `read` in this object, since the count is taken only after it has
  // run.
  return { document: withNumbers(document, ''), read };
}
