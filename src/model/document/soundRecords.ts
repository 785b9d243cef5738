/**
 * What a stored record must hold. A text from the device or from a file only claims to be a document: a record without
 * its date or its client would stop the screen that shows it, and every save.
 */
import { isValidLocalDate } from '@/core/dates/localDate';
import { patched } from '@/core/fields';
import { isFiniteNumber, isRecord, isText, listOf } from '@/core/narrow';
import type { ListSlice, RecordOf } from '@/model/records/appState';
import { BODY_METRIC_KEYS, BODY_SEGMENT_KEYS, MEASUREMENT_KEYS } from '@/model/records/body';
import { CLIENT_STATUSES, FRIEND_REQUEST_STATUSES } from '@/model/records/client';
import type { ClientWorkoutExercise, ClientWorkoutSet } from '@/model/records/clientWorkout';
import { CONTRACT_EVENT_TYPES, CONTRACT_STATUSES } from '@/model/records/contract';
import { MESSAGE_AUTHORS, MESSAGE_KINDS } from '@/model/records/message';
import { NOTE_KINDS } from '@/model/records/note';
import {
  DECISION_STATUSES,
  PAYMENT_KINDS,
  PAYMENT_METHODS,
  PAYMENT_STATUSES,
  PROGRAM_PURCHASE_STATUSES,
} from '@/model/records/payment';
import type { ProgramExercise } from '@/model/records/program';
import { BOOKING_KINDS, BOOKING_STATUSES } from '@/model/records/schedule';
import { SERVICE_SESSION_TYPES, SERVICE_STATUSES } from '@/model/records/service';
import { SESSION_STATUSES } from '@/model/records/session';
import { EFFORTS, REMINDER_SCOPES, REMINDER_TYPES, TECHNIQUE_STATUSES } from '@/model/records/workout';
import type { StoredDocument } from './storedDocument';

interface Field {
  readonly isSound: (value: unknown) => boolean;
  /** Takes the place of an odd value. */
  readonly otherwise?: unknown;
  /** Without it the record is worth nothing. */
  readonly isNeeded?: true;
  /** The slice that must have a record of this id. */
  readonly owner?: ListSlice;
  /** The kind of the records that it is a list of. */
  readonly parts?: string;
}

type NeededName<T> = { [Name in keyof T]-?: undefined extends T[Name] ? never : Name }[keyof T];
/** Every field that a record always has, and those others that a screen would trip over. */
type Fields<T> = { readonly [Name in NeededName<T>]: Field } & { readonly [Name in keyof T]?: Field };
/** The others have a repair of their own, which leaves out what it can't read. */
type CheckedSlice = Exclude<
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

const needed = (isSound: Field['isSound']): Field => ({ isSound, isNeeded: true });
const of = (owner: ListSlice): Field => ({ isSound: isText, isNeeded: true, owner });
const or = (otherwise: unknown, isSound: Field['isSound']): Field => ({ isSound, otherwise });
const orNull = (isSound: Field['isSound']): Field => or(null, (value) => value === null || isSound(value));
const optional = (isSound: Field['isSound']): Field => or(undefined, (value) => value === undefined || isSound(value));
const oneOf = (choices: readonly unknown[]) => {
  const known = new Set(choices);
  return (value: unknown) => known.has(value);
};
const isTime = (value: unknown) => isText(value) && /^([01]\d|2[0-3]):[0-5]\d$|^24:00$/.test(value);
const isDate = (value: unknown) => isText(value) && isValidLocalDate(value);
/** The server has rows without one: they read as an empty text. */
const isInstant = (value: unknown) => isText(value) && (value === '' || /^\d{4}-\d\d-\d\d([T ]|$)/.test(value));
const isTexts = (value: unknown) => Array.isArray(value) && value.every(isText);
const isFlag = (value: unknown) => typeof value === 'boolean';

const ID = needed((value) => isText(value) && value !== '');
const OF_CLIENT = of('clients');
const OF_SESSION = of('sessions');
const TEXT = or('', isText);
const NUMBER = or(0, isFiniteNumber);
const SOME_NUMBER = optional(isFiniteNumber);
const SOME_TEXT = optional(isText);
const ID_OR_NULL = orNull(isText);
const NUMBER_OR_NULL = orNull(isFiniteNumber);
const AT = or('', isInstant);
const AT_OR_NULL = orNull(isInstant);
const partsOf = (parts: string): Field => ({ isSound: Array.isArray, otherwise: [], parts });
const SESSION_TYPE = or('other', oneOf(SERVICE_SESSION_TYPES));
const BODY_RECORD = { id: ID, clientId: OF_CLIENT, measuredOn: needed(isDate), createdAt: AT };

const FIELDS: { readonly [Slice in CheckedSlice]: Fields<RecordOf<Slice>> } = {
  clients: {
    id: ID,
    name: or('Без имени', isText),
    initials: TEXT,
    color: or('#8a8f98', isText),
    goal: TEXT,
    status: or('active', oneOf(CLIENT_STATUSES)),
    phone: TEXT,
    sessionsLeft: NUMBER,
    programId: ID_OR_NULL,
    joinedAt: AT,
    tags: or([], isTexts),
  },
  programs: {
    id: ID,
    name: TEXT,
    goal: TEXT,
    durationWeeks: NUMBER,
    clientId: ID_OR_NULL,
    days: partsOf('programDays'),
  },
  notes: {
    id: ID,
    kind: or('note', oneOf(NOTE_KINDS)),
    text: TEXT,
    done: or(false, isFlag),
    clientId: ID_OR_NULL,
    dueDate: orNull(isDate),
    createdAt: AT,
  },
  sessions: {
    id: ID,
    clientId: OF_CLIENT,
    programId: ID_OR_NULL,
    dayId: ID_OR_NULL,
    date: needed(isDate),
    time: needed(isTime),
    status: or('planned', oneOf(SESSION_STATUSES)),
    comment: TEXT,
    sessionType: ID_OR_NULL,
    completedExerciseIds: optional(isTexts),
    contractId: optional((value) => value === null || isText(value)),
    recurrenceGroupId: SOME_TEXT,
    planName: SOME_TEXT,
  },
  exerciseExecutions: {
    id: ID,
    sessionId: OF_SESSION,
    exerciseId: ID,
    exerciseIndex: NUMBER,
    exerciseName: SOME_TEXT,
    note: SOME_TEXT,
    programExerciseId: SOME_TEXT,
    notebookName: SOME_TEXT,
  },
  workoutSets: {
    id: ID,
    sessionId: OF_SESSION,
    exerciseId: ID,
    setIndex: needed(isFiniteNumber),
    reps: NUMBER,
    effort: or(2, oneOf(EFFORTS)),
    techniqueStatus: or('good', oneOf(TECHNIQUE_STATUSES)),
    completedAt: AT,
    weight: SOME_NUMBER,
    restActual: SOME_NUMBER,
    note: SOME_TEXT,
  },
  trainingReminders: {
    id: ID,
    sessionId: OF_SESSION,
    scope: or('session', oneOf(REMINDER_SCOPES)),
    type: or('once', oneOf(REMINDER_TYPES)),
    text: TEXT,
    createdAt: AT,
  },
  clientPolicyOverrides: { clientId: OF_CLIENT, overriddenAt: AT },
  services: {
    id: ID,
    name: TEXT,
    sessionType: SESSION_TYPE,
    status: or('active', oneOf(SERVICE_STATUSES)),
    createdAt: AT,
    archivedAt: AT_OR_NULL,
  },
  serviceVariants: {
    id: ID,
    serviceId: of('services'),
    name: TEXT,
    sessionsCount: NUMBER,
    hasExpiry: or(false, isFlag),
    expiryDays: NUMBER_OR_NULL,
    price: NUMBER,
    status: or('active', oneOf(SERVICE_STATUSES)),
  },
  activeContracts: {
    id: ID,
    clientId: OF_CLIENT,
    serviceVariantId: ID_OR_NULL,
    variantName: TEXT,
    sessionsTotal: NUMBER,
    expiryDays: NUMBER_OR_NULL,
    sessionsLeft: NUMBER,
    priceSnapshot: NUMBER,
    sessionTypeSnapshot: SESSION_TYPE,
    status: or('pending', oneOf(CONTRACT_STATUSES)),
    createdAt: AT,
    activatedAt: AT_OR_NULL,
    expiryDate: orNull(isDate),
    pausedAt: AT_OR_NULL,
    completedAt: AT_OR_NULL,
    cancelledAt: AT_OR_NULL,
    completionReason: ID_OR_NULL,
    carriedSessions: SOME_NUMBER,
  },
  contractEvents: {
    id: ID,
    contractId: of('activeContracts'),
    type: or('manual_adjustment', oneOf(CONTRACT_EVENT_TYPES)),
    createdAt: needed(isInstant),
    sessionId: SOME_TEXT,
    delta: SOME_NUMBER,
    reason: SOME_TEXT,
  },
  payments: {
    id: ID,
    clientId: OF_CLIENT,
    contractId: ID_OR_NULL,
    amount: needed(isFiniteNumber),
    paidAt: needed(isDate),
    method: or('other', oneOf(PAYMENT_METHODS)),
    status: or('pending', oneOf(PAYMENT_STATUSES)),
    kind: or('payment', oneOf(PAYMENT_KINDS)),
    note: TEXT,
    createdAt: AT,
  },
  sessionExerciseOverrides: {
    sessionId: OF_SESSION,
    programExerciseId: ID,
    reps: SOME_TEXT,
    note: SOME_TEXT,
    weight: SOME_NUMBER,
  },
  coachLeavePeriods: { id: ID, startDate: needed(isDate), endDate: needed(isDate), reason: TEXT, createdAt: AT },
  coachEvents: {
    id: ID,
    title: TEXT,
    date: needed(isDate),
    time: needed(isTime),
    durationMin: or(60, isFiniteNumber),
    createdAt: AT,
  },
  programAssignments: { id: ID, clientId: OF_CLIENT, programId: of('programs'), assignedAt: AT },
  availabilityRules: {
    id: ID,
    weekday: needed(isFiniteNumber),
    startTime: needed(isTime),
    endTime: needed(isTime),
    slotDurationMinutes: or(60, isFiniteNumber),
    createdAt: AT,
  },
  bookingRequests: {
    id: ID,
    clientId: OF_CLIENT,
    kind: needed(oneOf(BOOKING_KINDS)),
    date: orNull(isDate),
    time: orNull(isTime),
    targetSessionId: ID_OR_NULL,
    status: needed(oneOf(BOOKING_STATUSES)),
    createdAt: AT,
    resolvedAt: AT_OR_NULL,
    sessionId: ID_OR_NULL,
    counterDate: orNull(isDate),
    counterTime: orNull(isTime),
  },
  paymentClaims: {
    id: ID,
    clientId: OF_CLIENT,
    amount: needed(isFiniteNumber),
    paidOn: needed(isDate),
    receiptPath: ID_OR_NULL,
    status: needed(oneOf(DECISION_STATUSES)),
    createdAt: AT,
    resolvedAt: AT_OR_NULL,
  },
  packagePurchases: {
    id: ID,
    clientId: OF_CLIENT,
    variantId: ID_OR_NULL,
    variantName: TEXT,
    sessionsCount: NUMBER,
    price: NUMBER,
    expiryDays: NUMBER_OR_NULL,
    sessionType: SESSION_TYPE,
    status: needed(oneOf(DECISION_STATUSES)),
    contractId: ID_OR_NULL,
    createdAt: AT,
    resolvedAt: AT_OR_NULL,
  },
  programPurchases: {
    id: ID,
    clientId: OF_CLIENT,
    programId: ID_OR_NULL,
    programName: TEXT,
    price: NUMBER,
    status: needed(oneOf(PROGRAM_PURCHASE_STATUSES)),
    createdAt: AT,
    refundedAt: AT_OR_NULL,
  },
  friendRequests: {
    id: ID,
    referrerClientId: ID_OR_NULL,
    name: TEXT,
    initials: TEXT,
    color: TEXT,
    status: needed(oneOf(FRIEND_REQUEST_STATUSES)),
    wasClient: or(false, isFlag),
    clientId: ID_OR_NULL,
    createdAt: AT,
    resolvedAt: AT_OR_NULL,
  },
  clientOwnWorkouts: { id: ID, clientId: OF_CLIENT, date: needed(isDate), exercises: partsOf('ownExercises') },
  bodyCompositionAnalyses: {
    ...BODY_RECORD,
    device: TEXT,
    ...Object.fromEntries([...BODY_METRIC_KEYS, ...BODY_SEGMENT_KEYS].map((key) => [key, SOME_NUMBER])),
  },
  bodyMeasurements: {
    ...BODY_RECORD,
    ...Object.fromEntries(MEASUREMENT_KEYS.map((key) => [key, SOME_NUMBER])),
  },
  workoutMessages: {
    id: ID,
    sessionId: OF_SESSION,
    clientId: OF_CLIENT,
    author: needed(oneOf(MESSAGE_AUTHORS)),
    kind: or('text', oneOf(MESSAGE_KINDS)),
    body: TEXT,
    createdAt: needed(isInstant),
  },
};

const PARTS: { readonly [name: string]: { readonly [field: string]: Field } } = {
  programDays: { id: ID, name: TEXT, exercises: partsOf('programEntries') },
  programEntries: {
    id: ID,
    exerciseId: ID,
    sets: or(1, isFiniteNumber),
    reps: TEXT,
    restSec: NUMBER,
    weight: SOME_NUMBER,
    note: TEXT,
  } satisfies Fields<ProgramExercise>,
  ownExercises: {
    id: ID,
    exerciseId: ID,
    name: TEXT,
    sets: partsOf('ownSets'),
  } satisfies Fields<ClientWorkoutExercise>,
  ownSets: { reps: NUMBER, weight: SOME_NUMBER, done: or(false, isFlag) } satisfies Fields<ClientWorkoutSet>,
};

const FIELD_LISTS: ReadonlyMap<string, readonly [string, Field][]> = new Map(
  Object.entries({ ...FIELDS, ...PARTS }).map(([kind, fields]) => [kind, Object.entries<Field>({ ...fields })]),
);

/** The record with its odd fields repaired, or the very same one. Null when it lacks what it needs. */
export function soundRecord<T extends object>(kind: string, record: T): T | null {
  let sound = record;
  for (const [name, { isSound, otherwise, isNeeded, parts }] of FIELD_LISTS.get(kind) ?? []) {
    const value: unknown = Reflect.get(record, name);
    if (!isSound(value)) {
      if (isNeeded) return null;
      sound = patched<object>(sound, { [name]: otherwise }) as T;
    } else if (parts) {
      const whole = soundParts(parts, listOf(value));
      if (whole !== value) sound = { ...sound, [name]: whole };
    }
  }
  return sound;
}

function soundParts(kind: string, list: readonly unknown[]): readonly unknown[] {
  return keptOf(list, (part) => (isRecord(part) ? soundRecord(kind, part) : null));
}

/** What `read` makes of the items, without those that are null; the very same list when that changes nothing. */
function keptOf(list: readonly unknown[], read: (item: unknown) => object | null): readonly unknown[] {
  let kept: unknown[] | undefined;
  list.forEach((item, at) => {
    const next = read(item);
    if (next && next === item && !kept) return;
    kept ??= list.slice(0, at);
    if (next) kept.push(next);
  });
  return kept ?? list;
}

/** The document without the records that lack what they need, an owner among it, and the number of these. */
export function withSoundRecords(document: StoredDocument): { document: StoredDocument; leftOut: number } {
  const lists = new Map<string, readonly unknown[]>();
  const ids = new Map<string, ReadonlySet<unknown>>();
  let leftOut = 0;

  function soundList(slice: string): readonly unknown[] {
    const known = lists.get(slice);
    if (known) return known;
    const stored = listOf(Reflect.get(document, slice));
    const owners = (FIELD_LISTS.get(slice) ?? []).flatMap(([name, { owner }]) =>
      owner ? { name, known: idsOf(owner) } : [],
    );
    const hasOwners = (record: object) => owners.every((owner) => owner.known.has(Reflect.get(record, owner.name)));
    const sound = keptOf(stored, (record) => {
      const whole = isRecord(record) ? soundRecord(slice, record) : null;
      return whole && hasOwners(whole) ? whole : null;
    });
    leftOut += stored.length - sound.length;
    lists.set(slice, sound);
    return sound;
  }

  function idsOf(slice: string): ReadonlySet<unknown> {
    const known = ids.get(slice) ?? new Set(soundList(slice).map((record) => isRecord(record) && record['id']));
    ids.set(slice, known);
    return known;
  }

  const slices = Object.keys(FIELDS).filter((slice) => slice in document);
  const repaired = Object.fromEntries(slices.map((slice) => [slice, soundList(slice)]));
  return { document: { ...document, ...repaired }, leftOut };
}
