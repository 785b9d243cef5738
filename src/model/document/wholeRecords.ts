/** What a stored record can't do without. A session without its date would stop the screen that shows it, and every save. */
import { isValidLocalDate } from '@/core/dates/localDate';
import { isFiniteNumber, isRecord, isText, listOf } from '@/core/narrow';
import type { ListSlice } from '@/model/records/appState';
import type { StoredDocument } from './storedDocument';

/** A test of the value, or the slice that has the record of this id. */
type Need = ((value: unknown) => boolean) | ListSlice;

/** The others have a reader of their own, which leaves out what it can't read. */
export type WholeSlice = Exclude<
  ListSlice,
  | 'exercises'
  | 'coachWorkouts'
  | 'coachMonthGoals'
  | 'exerciseSetups'
  | 'rewardRules'
  | 'rewardGrants'
  | 'bodyCompositionGoals'
  | 'exerciseGoals'
  | 'recommendationEvents'
>;
type PartKind = 'programDays' | 'programEntries' | 'ownExercises';

export const isTime = (value: unknown): value is string =>
  isText(value) && /^([01]\d|2[0-3]):[0-5]\d$|^24:00$/.test(value);
export const isDate = (value: unknown): value is string => isText(value) && isValidLocalDate(value);
const isMoment = (value: unknown) => isText(value) && /^\d{4}-\d\d-\d\d/.test(value);
const isId = (value: unknown) => isText(value) && value !== '';

const ID = { id: isId };
const OF_CLIENT = { ...ID, clientId: 'clients' } as const;
const OF_SESSION = { ...ID, sessionId: 'sessions' } as const;
const PAID = { ...OF_CLIENT, amount: isFiniteNumber };
const MEASURED = { ...OF_CLIENT, measuredOn: isDate };

/** Of the slices, and of the parts of their records. */
const NEEDS = {
  clients: ID,
  programs: ID,
  programDays: ID,
  programEntries: { ...ID, exerciseId: isId },
  notes: ID,
  sessions: { ...OF_CLIENT, date: isDate, time: isTime },
  exerciseExecutions: { ...OF_SESSION, exerciseId: isId },
  workoutSets: { ...OF_SESSION, exerciseId: isId, setIndex: isFiniteNumber },
  // Reminders outlive a deleted session until the next load.
  trainingReminders: { ...ID, sessionId: isId },
  clientPolicyOverrides: { clientId: 'clients' },
  services: ID,
  serviceVariants: { ...ID, serviceId: 'services' },
  activeContracts: OF_CLIENT,
  contractEvents: { ...ID, contractId: 'activeContracts', createdAt: isMoment },
  payments: { ...PAID, paidAt: isDate },
  sessionExerciseOverrides: { sessionId: 'sessions', programExerciseId: isId },
  coachLeavePeriods: { ...ID, startDate: isDate, endDate: isDate },
  coachEvents: { ...ID, date: isDate, time: isTime },
  programAssignments: { ...OF_CLIENT, programId: 'programs' },
  availabilityRules: { ...ID, weekday: isFiniteNumber, startTime: isTime, endTime: isTime },
  bookingRequests: { ...OF_CLIENT, kind: isId, status: isId },
  paymentClaims: { ...PAID, paidOn: isDate, status: isId },
  packagePurchases: { ...OF_CLIENT, status: isId },
  programPurchases: { ...OF_CLIENT, status: isId },
  friendRequests: { ...ID, status: isId },
  clientOwnWorkouts: { ...OF_CLIENT, date: isDate },
  ownExercises: { ...ID, exerciseId: isId },
  bodyCompositionAnalyses: MEASURED,
  bodyMeasurements: MEASURED,
  workoutMessages: { ...OF_CLIENT, sessionId: 'sessions', author: isId, createdAt: isMoment },
} satisfies Readonly<Record<WholeSlice | PartKind, Readonly<Record<string, Need>>>>;

/** These fields need no second look. Of a choice only the presence is asked for here. */
export type NeededField<Kind> = Kind extends keyof typeof NEEDS
  ? Exclude<keyof (typeof NEEDS)[Kind], 'kind' | 'status' | 'author'>
  : never;

const NEED_LISTS = new Map<string, readonly [string, Need][]>(
  Object.entries(NEEDS).map(([kind, needs]) => [kind, Object.entries<Need>(needs)]),
);

/** By itself: whether its owner exists, only the document can tell. */
export function isWhole(kind: string, record: object): boolean {
  const needs = needsOf(kind, () => isId);
  return hasNeeds(record, needs);
}

/** The document without the records that lack what they need, an owner among it, and the number of these. */
export function withWholeRecords(document: StoredDocument): { document: StoredDocument; leftOut: number } {
  const lists = new Map<string, readonly unknown[]>();
  let leftOut = 0;

  function wholeList(slice: string): readonly unknown[] {
    const known = lists.get(slice);
    if (known) return known;
    const stored = listOf(Reflect.get(document, slice));
    const needs = needsOf(slice, (owners) => {
      const ids = new Set(wholeList(owners).map((owner) => isRecord(owner) && owner['id']));
      return (id) => ids.has(id);
    });
    const whole = stored.filter((record) => isRecord(record) && hasNeeds(record, needs));
    leftOut += stored.length - whole.length;
    const list = whole.length === stored.length ? stored : whole;
    lists.set(slice, list);
    return list;
  }

  const slices = [...NEED_LISTS.keys()].filter((slice) => slice in document);
  const whole = Object.fromEntries(slices.map((slice) => [slice, wholeList(slice)]));
  return { document: { ...document, ...whole }, leftOut };
}

type Check = (value: unknown) => boolean;

function needsOf(kind: string, namesOne: (owners: string) => Check): readonly (readonly [string, Check])[] {
  return (NEED_LISTS.get(kind) ?? []).map(([field, need]) => [field, isText(need) ? namesOne(need) : need]);
}

function hasNeeds(record: object, needs: readonly (readonly [string, Check])[]): boolean {
  return needs.every(([field, isMet]) => isMet(Reflect.get(record, field)));
}
