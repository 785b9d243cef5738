/**
 * What every field of a record may hold. A text from a file only claims to be a document, and one number where a text
 * is expected stops a screen.
 */
import { patched } from '@/core/fields';
import { isFiniteNumber, isRecord, isText, listOf } from '@/core/narrow';
import type { RecordOf } from '@/model/records/appState';
import { BODY_METRIC_KEYS, BODY_SEGMENT_KEYS, MEASUREMENT_KEYS } from '@/model/records/body';
import { CLIENT_STATUSES, type ClientSwitches, FRIEND_REQUEST_STATUSES } from '@/model/records/client';
import type { ClientWorkoutExercise, ClientWorkoutSet } from '@/model/records/clientWorkout';
import { COMPLETION_REASONS, CONTRACT_EVENT_TYPES, CONTRACT_STATUSES } from '@/model/records/contract';
import { type ExerciseSnapshot, MESSAGE_AUTHORS, MESSAGE_KINDS } from '@/model/records/message';
import { NOTE_KINDS } from '@/model/records/note';
import {
  DECISION_STATUSES,
  PAYMENT_KINDS,
  PAYMENT_METHODS,
  PAYMENT_STATUSES,
  PROGRAM_PURCHASE_STATUSES,
} from '@/model/records/payment';
import type { ProgramDay, ProgramExercise } from '@/model/records/program';
import { BOOKING_GAP_RULES, LATE_CANCELLATION_RULES, type Regulation } from '@/model/records/regulation';
import { BOOKING_KINDS, BOOKING_STATUSES } from '@/model/records/schedule';
import { SERVICE_SESSION_TYPES, SERVICE_STATUSES } from '@/model/records/service';
import { LONG_DURATIONS, SESSION_STATUSES } from '@/model/records/session';
import {
  EFFORTS,
  REMINDER_SCOPES,
  REMINDER_TYPES,
  SET_COMPLETION_STATUSES,
  TECHNIQUE_STATUSES,
} from '@/model/records/workout';
import { updateEach } from '@/model/slices/listEdits';
import { readQuotedNumbers } from './quotedNumbers';
import type { StoredDocument } from './storedDocument';
import { isDate, isTime, isWhole, type NeededField, type WholeSlice, withWholeRecords } from './wholeRecords';

/** `in out`: a check that takes less or more than the field may hold would change sound records. */
interface Field<in out T> {
  readonly isSound: (value: unknown) => value is T;
  /** Takes the place of an odd value. */
  readonly otherwise: T;
  /** The kind of the records that it is a list of. */
  readonly parts?: keyof Records;
}

type Records = { readonly [Slice in WholeSlice]: RecordOf<Slice> } & {
  readonly programDays: ProgramDay;
  readonly programEntries: ProgramExercise;
  readonly ownExercises: ClientWorkoutExercise;
  readonly ownSets: ClientWorkoutSet;
  readonly regulation: Partial<Regulation>;
};

/** `normalizeRecords` looks into them. */
type RepairedLater =
  | keyof ClientSwitches
  | 'gender'
  | 'birthDate'
  | 'guardianView'
  | 'healthNotes'
  | 'healthNotesClientChangedAt'
  | 'clientJoinedAt'
  | 'clientLeftAt'
  | 'hasLeft'
  | 'ownEntries'
  | 'goalType'
  | 'sale'
  | 'plan'
  | 'activeInWorkout'
  | 'drops'
  | 'cardio';

type Fields<Kind extends keyof Records> = {
  readonly [Name in Exclude<keyof Records[Kind], NeededField<Kind> | RepairedLater>]-?: Field<Records[Kind][Name]>;
};

type Check<T> = (value: unknown) => value is T;

const or = <T>(otherwise: T, isSound: Check<T>): Field<T> => ({ isSound, otherwise });
const orNull = <T>(isSound: Check<T>) =>
  or<T | null>(null, (value): value is T | null => value === null || isSound(value));
const optional = <T>(isSound: Check<T>) =>
  or<T | undefined>(undefined, (value): value is T | undefined => value === undefined || isSound(value));
const optionalOrNull = <T>(isSound: Check<T>) => optional(orNull(isSound).isSound);
function oneOf<T>(choices: readonly T[]): Check<T> {
  const known = new Set<unknown>(choices);
  return (value): value is T => known.has(value);
}
const partsOf = <Kind extends keyof Records>(parts: Kind): Field<readonly Records[Kind][]> => ({
  isSound: (value): value is readonly Records[Kind][] => Array.isArray(value),
  otherwise: [],
  parts,
});
const each = <Name extends string, T>(names: readonly Name[], field: Field<T>) =>
  Object.fromEntries(names.map((name) => [name, field])) as Record<Name, Field<T>>;

/** The server has rows without one: they read as an empty text. */
const isInstant = (value: unknown): value is string => isText(value) && /^($|\d{4}-\d\d-\d\d([T ]|$))/.test(value);
const isTexts = (value: unknown): value is readonly string[] => Array.isArray(value) && value.every(isText);
const isFlag = (value: unknown): value is boolean => typeof value === 'boolean';
const isSnapshot = (value: unknown): value is ExerciseSnapshot => isRecord(value);

const TEXT = or('', isText);
const NUMBER = or(0, isFiniteNumber);
const AT = or('', isInstant);
const ID_OR_NULL = orNull(isText);
const NUMBER_OR_NULL = orNull(isFiniteNumber);
const AT_OR_NULL = orNull(isInstant);
const SOME_TEXT = optional(isText);
const SOME_TEXTS = optional(isTexts);
const SOME_NUMBER = optional(isFiniteNumber);
const SOME_NUMBER_OR_NULL = optionalOrNull(isFiniteNumber);
const SOME_FLAG = optional(isFlag);
const SOME_AT = optional(isInstant);
const SOME_DATE = optional(isDate);
const SOME_TIME = optional(isTime);
const ON = optional(oneOf([true] as const));
const BY_CLIENT = optional(oneOf(['client'] as const));
const SESSION_TYPE = or('other', oneOf(SERVICE_SESSION_TYPES));
const BODY_RECORD = { createdAt: AT, addedBy: BY_CLIENT, coachSeenAt: SOME_AT };

const FIELDS: { readonly [Kind in keyof Records]: Fields<Kind> } = {
  clients: {
    name: or('Без имени', isText),
    ...each(['initials', 'goal', 'phone'], TEXT),
    color: or('#8a8f98', isText),
    status: or('active', oneOf(CLIENT_STATUSES)),
    sessionsLeft: NUMBER,
    programId: ID_OR_NULL,
    joinedAt: AT,
    tags: or([], isTexts),
    payerClientId: SOME_TEXT,
    mergedIds: SOME_TEXTS,
  },
  programs: { name: TEXT, goal: TEXT, durationWeeks: NUMBER, clientId: ID_OR_NULL, days: partsOf('programDays') },
  notes: {
    kind: or('note', oneOf(NOTE_KINDS)),
    text: TEXT,
    done: or(false, isFlag),
    clientId: ID_OR_NULL,
    dueDate: orNull(isDate),
    createdAt: AT,
  },
  sessions: {
    programId: ID_OR_NULL,
    dayId: ID_OR_NULL,
    status: or('planned', oneOf(SESSION_STATUSES)),
    comment: TEXT,
    sessionType: orNull(oneOf(SERVICE_SESSION_TYPES)),
    completedExerciseIds: SOME_TEXTS,
    contractId: optionalOrNull(isText),
    recurrenceGroupId: SOME_TEXT,
    planName: SOME_TEXT,
    absenceCharged: SOME_FLAG,
    fromPastCoach: ON,
    fromNotebook: ON,
    durationHours: optional(oneOf(LONG_DURATIONS)),
  },
  exerciseExecutions: {
    exerciseIndex: NUMBER,
    ...each(['exerciseName', 'note', 'programExerciseId', 'notebookName', 'substitutedForExerciseId'], SOME_TEXT),
    skippedReason: SOME_TEXT,
    completedManually: SOME_FLAG,
    recordedBy: BY_CLIENT,
    addedDuringWorkout: ON,
  },
  workoutSets: {
    reps: NUMBER,
    effort: or(2, oneOf(EFFORTS)),
    techniqueStatus: or('good', oneOf(TECHNIQUE_STATUSES)),
    completedAt: AT,
    ...each(['weight', 'restActual', 'plannedReps', 'plannedWeight', 'durationActual'], SOME_NUMBER),
    note: SOME_TEXT,
    completionStatus: optional(oneOf(SET_COMPLETION_STATUSES)),
    recordedBy: BY_CLIENT,
    approximateTiming: SOME_FLAG,
  },
  trainingReminders: {
    scope: or('session', oneOf(REMINDER_SCOPES)),
    type: or('once', oneOf(REMINDER_TYPES)),
    text: TEXT,
    createdAt: AT,
    exerciseId: SOME_TEXT,
    acknowledgedAt: SOME_AT,
  },
  clientPolicyOverrides: {
    overriddenAt: AT,
    cancellationWindowHours: SOME_NUMBER,
    lateCancellationRule: optional(oneOf(LATE_CANCELLATION_RULES)),
    reason: SOME_TEXT,
    enabledClauses: SOME_TEXTS,
    ...each(['clientPauseMaxDays', 'clientPauseMaxTimesPerPackage', 'packageExpiryGraceDays'], SOME_NUMBER_OR_NULL),
  },
  services: {
    name: TEXT,
    sessionType: SESSION_TYPE,
    status: or('active', oneOf(SERVICE_STATUSES)),
    createdAt: AT,
    archivedAt: AT_OR_NULL,
    visibleToClients: ON,
  },
  serviceVariants: {
    name: TEXT,
    sessionsCount: NUMBER,
    price: NUMBER,
    hasExpiry: or(false, isFlag),
    expiryDays: NUMBER_OR_NULL,
    status: or('active', oneOf(SERVICE_STATUSES)),
    clientId: SOME_TEXT,
  },
  activeContracts: {
    serviceVariantId: ID_OR_NULL,
    variantName: TEXT,
    ...each(['sessionsTotal', 'sessionsLeft', 'priceSnapshot'], NUMBER),
    expiryDays: NUMBER_OR_NULL,
    sessionTypeSnapshot: SESSION_TYPE,
    status: or('pending', oneOf(CONTRACT_STATUSES)),
    createdAt: AT,
    ...each(['activatedAt', 'pausedAt', 'completedAt', 'cancelledAt'], AT_OR_NULL),
    expiryDate: orNull(isDate),
    completionReason: orNull(oneOf(COMPLETION_REASONS)),
    carriedSessions: SOME_NUMBER,
    lastEventId: SOME_TEXT,
    pairClientId: SOME_TEXT,
  },
  contractEvents: {
    type: or('manual_adjustment', oneOf(CONTRACT_EVENT_TYPES)),
    ...each(['sessionId', 'reason', 'deletedSessionId', 'pairClientId'], SOME_TEXT),
    delta: SOME_NUMBER,
    completionReason: optional(oneOf(COMPLETION_REASONS)),
  },
  payments: {
    contractId: ID_OR_NULL,
    method: or('other', oneOf(PAYMENT_METHODS)),
    status: or('pending', oneOf(PAYMENT_STATUSES)),
    kind: or('payment', oneOf(PAYMENT_KINDS)),
    note: TEXT,
    createdAt: AT,
  },
  sessionExerciseOverrides: { ...each(['sets', 'restSec', 'weight'], SOME_NUMBER), reps: SOME_TEXT, note: SOME_TEXT },
  coachLeavePeriods: { reason: TEXT, createdAt: AT },
  coachEvents: {
    title: TEXT,
    durationMin: or(60, isFiniteNumber),
    createdAt: AT,
    allowBooking: ON,
    remindCoach: ON,
    remindTime: SOME_TIME,
    recurrenceGroupId: SOME_TEXT,
    sharedId: SOME_TEXT,
  },
  programAssignments: { assignedAt: AT },
  availabilityRules: { slotDurationMinutes: or(60, isFiniteNumber), createdAt: AT },
  bookingRequests: {
    kind: or('cancel', oneOf(BOOKING_KINDS)),
    date: orNull(isDate),
    counterDate: orNull(isDate),
    time: orNull(isTime),
    counterTime: orNull(isTime),
    targetSessionId: ID_OR_NULL,
    sessionId: ID_OR_NULL,
    status: or('withdrawn', oneOf(BOOKING_STATUSES)),
    createdAt: AT,
    resolvedAt: AT_OR_NULL,
    durationHours: optional(oneOf(LONG_DURATIONS)),
    priorDate: SOME_DATE,
    priorTime: SOME_TIME,
    sharedWithSessionId: SOME_TEXT,
  },
  paymentClaims: {
    receiptPath: ID_OR_NULL,
    status: or('rejected', oneOf(DECISION_STATUSES)),
    createdAt: AT,
    resolvedAt: AT_OR_NULL,
  },
  packagePurchases: {
    variantId: ID_OR_NULL,
    contractId: ID_OR_NULL,
    variantName: TEXT,
    sessionsCount: NUMBER,
    price: NUMBER,
    expiryDays: NUMBER_OR_NULL,
    sessionType: SESSION_TYPE,
    status: or('rejected', oneOf(DECISION_STATUSES)),
    createdAt: AT,
    resolvedAt: AT_OR_NULL,
  },
  programPurchases: {
    programId: ID_OR_NULL,
    programName: TEXT,
    price: NUMBER,
    status: or('active', oneOf(PROGRAM_PURCHASE_STATUSES)),
    createdAt: AT,
    refundedAt: AT_OR_NULL,
  },
  friendRequests: {
    referrerClientId: ID_OR_NULL,
    clientId: ID_OR_NULL,
    ...each(['name', 'initials', 'color'], TEXT),
    status: or('withdrawn', oneOf(FRIEND_REQUEST_STATUSES)),
    wasClient: or(false, isFlag),
    createdAt: AT,
    resolvedAt: AT_OR_NULL,
  },
  clientOwnWorkouts: {
    exercises: partsOf('ownExercises'),
    programId: SOME_TEXT,
    dayId: SOME_TEXT,
    ...each(['createdAt', 'updatedAt', 'startedAt', 'completedAt'], SOME_AT),
  },
  bodyCompositionAnalyses: {
    ...BODY_RECORD,
    device: TEXT,
    pdfPath: SOME_TEXT,
    sourceFilePath: SOME_TEXT,
    sourceFilePending: ON,
    ...each([...BODY_METRIC_KEYS, ...BODY_SEGMENT_KEYS], SOME_NUMBER),
  },
  bodyMeasurements: {
    ...BODY_RECORD,
    ...each(['photoFrontPath', 'photoSidePath', 'photoBackPath'], SOME_TEXT),
    ...each(MEASUREMENT_KEYS, SOME_NUMBER),
  },
  workoutMessages: {
    author: or('coach', oneOf(MESSAGE_AUTHORS)),
    kind: or('text', oneOf(MESSAGE_KINDS)),
    body: TEXT,
    exerciseId: SOME_TEXT,
    exercise: optional(isSnapshot),
    readAt: SOME_AT,
  },
  programDays: { name: TEXT, exercises: partsOf('programEntries') },
  programEntries: { sets: or(1, isFiniteNumber), reps: TEXT, note: TEXT, restSec: NUMBER, weight: SOME_NUMBER },
  ownExercises: { name: TEXT, sets: partsOf('ownSets') },
  ownSets: { reps: NUMBER, weight: SOME_NUMBER, done: or(false, isFlag), effort: optional(oneOf(EFFORTS)) },
  /** An odd field is as good as none: then the usual rule holds. */
  regulation: {
    workModel: SOME_TEXT,
    ...each(['defaultPackageSize', 'cancellationWindowHours', 'bookingMaxGapHours', 'pairBonusPercent'], SOME_NUMBER),
    pairBonusCapPercent: SOME_NUMBER,
    pairBonusDays: SOME_NUMBER,
    lateCancellationRule: optional(oneOf(LATE_CANCELLATION_RULES)),
    configuredAt: optionalOrNull(isInstant),
    ...each(['wizardDismissed', 'rewardsEnabled', 'sharedSlots', 'bookingLateRequests'], SOME_FLAG),
    refundAtPackagePrice: SOME_FLAG,
    scopeDecision: optionalOrNull(isText),
    enabledClauses: SOME_TEXTS,
    pairBonusExcludedVariantIds: SOME_TEXTS,
    ...each(['clientPauseMaxDays', 'clientPauseMaxTimesPerPackage', 'packageExpiryGraceDays'], SOME_NUMBER_OR_NULL),
    bookingLeadHours: SOME_NUMBER_OR_NULL,
    bookingGapRule: optionalOrNull(oneOf(BOOKING_GAP_RULES)),
  },
};

const FIELD_LISTS = new Map<string, [string, Field<unknown>][]>(
  Object.entries(FIELDS).map(([kind, fields]) => [kind, Object.entries(fields)]),
);

interface SoundDocument {
  readonly document: StoredDocument;
  /** The records that were beyond repair. */
  readonly leftOut: number;
  /** The values that were odd. What an older version has left empty is not. */
  readonly repaired: number;
}

/** The document of a file, whose fields may hold anything. What is sound in it keeps its identity. */
export function withSoundRecords(file: StoredDocument): SoundDocument {
  const numbers = readQuotedNumbers(file);
  const { document, leftOut } = withWholeRecords(numbers.document);
  let repaired = numbers.read;

  function soundRecord<T extends object>(kind: string, record: T): T {
    let sound = record;
    for (const [name, { isSound, otherwise, parts }] of FIELD_LISTS.get(kind) ?? []) {
      const value: unknown = Reflect.get(record, name);
      if (!isSound(value)) {
        if (value !== undefined && value !== null) repaired++;
        // Some converters take «12» repetitions for a number.
        const text = isFiniteNumber(value) ? String(value) : otherwise;
        sound = patched<object>(sound, { [name]: isSound(text) ? text : otherwise }) as T;
      } else if (parts) {
        const whole = soundParts(parts, listOf(value));
        if (whole !== value) sound = { ...sound, [name]: whole };
      }
    }
    return sound;
  }

  function soundParts(kind: string, list: readonly unknown[]): readonly unknown[] {
    const parts = list.filter(isRecord).filter((part) => isWhole(kind, part));
    repaired += list.length - parts.length;
    return soundList(kind, parts.length === list.length ? list : parts);
  }

  function soundList(kind: string, list: readonly unknown[]): readonly unknown[] {
    return updateEach(list, (record) => (isRecord(record) ? soundRecord(kind, record) : record));
  }

  const slices = Object.entries(document).map(([slice, value]) => [
    slice,
    Array.isArray(value) ? soundList(slice, value) : value,
  ]);
  const regulation = isRecord(document.regulation) && soundRecord('regulation', document.regulation);
  return {
    document: { ...document, ...Object.fromEntries(slices), ...(regulation && { regulation }) },
    leftOut,
    repaired,
  };
}
