/**
 * What every field of a record may hold. A text from a file only claims to be a document, and one number where a text
 * is expected stops a screen.
 */
import { patched } from '@/core/fields';
import { isFiniteNumber, isOneOf, isRecord, isText, listOf } from '@/core/narrow';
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
import { BOOKING_GAP_RULES, LATE_CANCELLATION_RULES, type Regulation } from '@/model/records/regulation';
import { BOOKING_KINDS, BOOKING_STATUSES } from '@/model/records/schedule';
import { SERVICE_SESSION_TYPES, SERVICE_STATUSES } from '@/model/records/service';
import { SESSION_STATUSES } from '@/model/records/session';
import {
  EFFORTS,
  REMINDER_SCOPES,
  REMINDER_TYPES,
  SET_COMPLETION_STATUSES,
  TECHNIQUE_STATUSES,
} from '@/model/records/workout';
import { updateEach } from '@/model/slices/listEdits';
import type { StoredDocument } from './storedDocument';
import { isDate, isTime, isWhole, withWholeRecords } from './wholeRecords';

interface Field {
  readonly isSound: (value: unknown) => boolean;
  /** Takes the place of an odd value. */
  readonly otherwise?: unknown;
  /** The kind of the records that it is a list of. */
  readonly parts?: string;
}

type Fields<T> = { readonly [Name in keyof T]-?: Field };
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

const or = (otherwise: unknown, isSound: Field['isSound']): Field => ({ isSound, otherwise });
const orNull = (isSound: Field['isSound']): Field => or(null, (value) => value === null || isSound(value));
const optional = (isSound: Field['isSound']): Field => or(undefined, (value) => value === undefined || isSound(value));
const oneOf = (choices: readonly unknown[]) => {
  const known = new Set(choices);
  return (value: unknown) => known.has(value);
};
/** The server has rows without one: they read as an empty text. */
const isInstant = (value: unknown) => isText(value) && (value === '' || /^\d{4}-\d\d-\d\d([T ]|$)/.test(value));
const numbersOf = <Key extends string>(keys: readonly Key[]) =>
  Object.fromEntries(keys.map((key) => [key, SOME_NUMBER])) as Record<Key, Field>;
const isTexts = (value: unknown) => Array.isArray(value) && value.every(isText);
const isFlag = (value: unknown) => typeof value === 'boolean';

const TEXT = or('', isText);
const NUMBER = or(0, isFiniteNumber);
const SOME_NUMBER = optional(isFiniteNumber);
const SOME_TEXT = optional(isText);
const ID_OR_NULL = orNull(isText);
const NUMBER_OR_NULL = orNull(isFiniteNumber);
const AT = or('', isInstant);
const AT_OR_NULL = orNull(isInstant);
const partsOf = (parts: string): Field => ({ isSound: Array.isArray, otherwise: [], parts });
const SOME_AT = optional(isInstant);
const SOME_DATE = optional(isDate);
const SOME_TIME = optional(isTime);
const SOME_FLAG = optional(isFlag);
const SOME_TEXTS = optional(isTexts);
const SOME_NUMBER_OR_NULL = optional((value) => value === null || isFiniteNumber(value));
const ON = optional((value) => value === true);
const BY_CLIENT = optional((value) => value === 'client');
/** `normalizeRecords` or a reader of its own looks into it. */
const READ_LATER = or(undefined, () => true);
/** `withWholeRecords` asks for it. */
const NEEDED = READ_LATER;
const SESSION_TYPE = or('other', oneOf(SERVICE_SESSION_TYPES));
const BODY_RECORD = {
  id: NEEDED,
  clientId: NEEDED,
  measuredOn: NEEDED,
  createdAt: AT,
  addedBy: BY_CLIENT,
  coachSeenAt: SOME_AT,
};

const FIELDS: { readonly [Slice in CheckedSlice]: Fields<RecordOf<Slice>> } = {
  clients: {
    id: NEEDED,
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
    gender: READ_LATER,
    birthDate: READ_LATER,
    payerClientId: SOME_TEXT,
    guardianView: READ_LATER,
    healthNotes: READ_LATER,
    healthNotesClientChangedAt: READ_LATER,
    clientJoinedAt: READ_LATER,
    ownEntries: READ_LATER,
    mergedIds: SOME_TEXTS,
    selfWorkouts: READ_LATER,
    clientEditSets: READ_LATER,
    clientEditExercises: READ_LATER,
    telegramReminder: READ_LATER,
    telegramReminderTime: READ_LATER,
    telegramBlockNoticeOff: READ_LATER,
    shopEnabled: READ_LATER,
    shopHiddenVariantIds: READ_LATER,
  },
  programs: {
    id: NEEDED,
    name: TEXT,
    goal: TEXT,
    durationWeeks: NUMBER,
    clientId: ID_OR_NULL,
    goalType: READ_LATER,
    days: partsOf('programDays'),
    sale: READ_LATER,
  },
  notes: {
    id: NEEDED,
    kind: or('note', oneOf(NOTE_KINDS)),
    text: TEXT,
    done: or(false, isFlag),
    clientId: ID_OR_NULL,
    dueDate: orNull(isDate),
    createdAt: AT,
  },
  sessions: {
    id: NEEDED,
    clientId: NEEDED,
    programId: ID_OR_NULL,
    dayId: ID_OR_NULL,
    date: NEEDED,
    time: NEEDED,
    status: or('planned', oneOf(SESSION_STATUSES)),
    comment: TEXT,
    sessionType: ID_OR_NULL,
    completedExerciseIds: optional(isTexts),
    contractId: optional((value) => value === null || isText(value)),
    recurrenceGroupId: SOME_TEXT,
    planName: SOME_TEXT,
    absenceCharged: SOME_FLAG,
    durationHours: READ_LATER,
    fromPastCoach: ON,
    fromNotebook: ON,
  },
  exerciseExecutions: {
    id: NEEDED,
    sessionId: NEEDED,
    exerciseId: NEEDED,
    exerciseIndex: NUMBER,
    exerciseName: SOME_TEXT,
    note: SOME_TEXT,
    programExerciseId: SOME_TEXT,
    notebookName: SOME_TEXT,
    plan: READ_LATER,
    substitutedForExerciseId: SOME_TEXT,
    skippedReason: SOME_TEXT,
    activeInWorkout: READ_LATER,
    completedManually: SOME_FLAG,
    recordedBy: BY_CLIENT,
    addedDuringWorkout: ON,
  },
  workoutSets: {
    id: NEEDED,
    sessionId: NEEDED,
    exerciseId: NEEDED,
    setIndex: NEEDED,
    reps: NUMBER,
    effort: or(2, oneOf(EFFORTS)),
    techniqueStatus: or('good', oneOf(TECHNIQUE_STATUSES)),
    completedAt: AT,
    weight: SOME_NUMBER,
    restActual: SOME_NUMBER,
    note: SOME_TEXT,
    completionStatus: optional(oneOf(SET_COMPLETION_STATUSES)),
    recordedBy: BY_CLIENT,
    drops: READ_LATER,
    cardio: READ_LATER,
    plannedReps: SOME_NUMBER,
    plannedWeight: SOME_NUMBER,
    approximateTiming: SOME_FLAG,
    durationActual: SOME_NUMBER,
  },
  trainingReminders: {
    id: NEEDED,
    sessionId: NEEDED,
    scope: or('session', oneOf(REMINDER_SCOPES)),
    type: or('once', oneOf(REMINDER_TYPES)),
    text: TEXT,
    createdAt: AT,
    exerciseId: SOME_TEXT,
    acknowledgedAt: SOME_AT,
  },
  clientPolicyOverrides: {
    clientId: NEEDED,
    overriddenAt: AT,
    cancellationWindowHours: SOME_NUMBER,
    lateCancellationRule: optional(oneOf(LATE_CANCELLATION_RULES)),
    reason: SOME_TEXT,
    enabledClauses: SOME_TEXTS,
    clientPauseMaxDays: SOME_NUMBER_OR_NULL,
    clientPauseMaxTimesPerPackage: SOME_NUMBER_OR_NULL,
    packageExpiryGraceDays: SOME_NUMBER_OR_NULL,
  },
  services: {
    id: NEEDED,
    name: TEXT,
    sessionType: SESSION_TYPE,
    status: or('active', oneOf(SERVICE_STATUSES)),
    createdAt: AT,
    archivedAt: AT_OR_NULL,
    visibleToClients: ON,
  },
  serviceVariants: {
    id: NEEDED,
    serviceId: NEEDED,
    name: TEXT,
    sessionsCount: NUMBER,
    hasExpiry: or(false, isFlag),
    expiryDays: NUMBER_OR_NULL,
    price: NUMBER,
    status: or('active', oneOf(SERVICE_STATUSES)),
    clientId: SOME_TEXT,
  },
  activeContracts: {
    id: NEEDED,
    clientId: NEEDED,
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
    lastEventId: SOME_TEXT,
    pairClientId: SOME_TEXT,
  },
  contractEvents: {
    id: NEEDED,
    contractId: NEEDED,
    type: or('manual_adjustment', oneOf(CONTRACT_EVENT_TYPES)),
    createdAt: NEEDED,
    sessionId: SOME_TEXT,
    delta: SOME_NUMBER,
    reason: SOME_TEXT,
    deletedSessionId: SOME_TEXT,
    completionReason: SOME_TEXT,
    pairClientId: SOME_TEXT,
  },
  payments: {
    id: NEEDED,
    clientId: NEEDED,
    contractId: ID_OR_NULL,
    amount: NEEDED,
    paidAt: NEEDED,
    method: or('other', oneOf(PAYMENT_METHODS)),
    status: or('pending', oneOf(PAYMENT_STATUSES)),
    kind: or('payment', oneOf(PAYMENT_KINDS)),
    note: TEXT,
    createdAt: AT,
  },
  sessionExerciseOverrides: {
    sessionId: NEEDED,
    programExerciseId: NEEDED,
    sets: SOME_NUMBER,
    reps: SOME_TEXT,
    restSec: SOME_NUMBER,
    note: SOME_TEXT,
    weight: SOME_NUMBER,
  },
  coachLeavePeriods: { id: NEEDED, startDate: NEEDED, endDate: NEEDED, reason: TEXT, createdAt: AT },
  coachEvents: {
    id: NEEDED,
    title: TEXT,
    date: NEEDED,
    time: NEEDED,
    durationMin: or(60, isFiniteNumber),
    createdAt: AT,
    allowBooking: ON,
    remindCoach: ON,
    remindTime: SOME_TIME,
    recurrenceGroupId: SOME_TEXT,
    sharedId: SOME_TEXT,
  },
  programAssignments: { id: NEEDED, clientId: NEEDED, programId: NEEDED, assignedAt: AT },
  availabilityRules: {
    id: NEEDED,
    weekday: NEEDED,
    startTime: NEEDED,
    endTime: NEEDED,
    slotDurationMinutes: or(60, isFiniteNumber),
    createdAt: AT,
  },
  bookingRequests: {
    id: NEEDED,
    clientId: NEEDED,
    kind: or('cancel', oneOf(BOOKING_KINDS)),
    date: orNull(isDate),
    time: orNull(isTime),
    targetSessionId: ID_OR_NULL,
    status: or('withdrawn', oneOf(BOOKING_STATUSES)),
    createdAt: AT,
    resolvedAt: AT_OR_NULL,
    sessionId: ID_OR_NULL,
    counterDate: orNull(isDate),
    counterTime: orNull(isTime),
    durationHours: SOME_NUMBER,
    priorDate: SOME_DATE,
    priorTime: SOME_TIME,
    sharedWithSessionId: SOME_TEXT,
  },
  paymentClaims: {
    id: NEEDED,
    clientId: NEEDED,
    amount: NEEDED,
    paidOn: NEEDED,
    receiptPath: ID_OR_NULL,
    status: or('rejected', oneOf(DECISION_STATUSES)),
    createdAt: AT,
    resolvedAt: AT_OR_NULL,
  },
  packagePurchases: {
    id: NEEDED,
    clientId: NEEDED,
    variantId: ID_OR_NULL,
    variantName: TEXT,
    sessionsCount: NUMBER,
    price: NUMBER,
    expiryDays: NUMBER_OR_NULL,
    sessionType: SESSION_TYPE,
    status: or('rejected', oneOf(DECISION_STATUSES)),
    contractId: ID_OR_NULL,
    createdAt: AT,
    resolvedAt: AT_OR_NULL,
  },
  programPurchases: {
    id: NEEDED,
    clientId: NEEDED,
    programId: ID_OR_NULL,
    programName: TEXT,
    price: NUMBER,
    status: or('active', oneOf(PROGRAM_PURCHASE_STATUSES)),
    createdAt: AT,
    refundedAt: AT_OR_NULL,
  },
  friendRequests: {
    id: NEEDED,
    referrerClientId: ID_OR_NULL,
    name: TEXT,
    initials: TEXT,
    color: TEXT,
    status: or('withdrawn', oneOf(FRIEND_REQUEST_STATUSES)),
    wasClient: or(false, isFlag),
    clientId: ID_OR_NULL,
    createdAt: AT,
    resolvedAt: AT_OR_NULL,
  },
  clientOwnWorkouts: {
    id: NEEDED,
    clientId: NEEDED,
    date: NEEDED,
    exercises: partsOf('ownExercises'),
    programId: SOME_TEXT,
    dayId: SOME_TEXT,
    createdAt: SOME_AT,
    updatedAt: SOME_AT,
    startedAt: SOME_AT,
    completedAt: SOME_AT,
  },
  bodyCompositionAnalyses: {
    ...BODY_RECORD,
    device: TEXT,
    pdfPath: SOME_TEXT,
    sourceFilePath: SOME_TEXT,
    sourceFilePending: ON,
    ...numbersOf([...BODY_METRIC_KEYS, ...BODY_SEGMENT_KEYS]),
  },
  bodyMeasurements: {
    ...BODY_RECORD,
    photoFrontPath: SOME_TEXT,
    photoSidePath: SOME_TEXT,
    photoBackPath: SOME_TEXT,
    ...numbersOf(MEASUREMENT_KEYS),
  },
  workoutMessages: {
    id: NEEDED,
    sessionId: NEEDED,
    clientId: NEEDED,
    author: or('coach', oneOf(MESSAGE_AUTHORS)),
    kind: or('text', oneOf(MESSAGE_KINDS)),
    body: TEXT,
    createdAt: NEEDED,
    exerciseId: SOME_TEXT,
    exercise: optional(isRecord),
    readAt: SOME_AT,
  },
};

const PARTS: { readonly [name: string]: { readonly [field: string]: Field } } = {
  programDays: { id: NEEDED, name: TEXT, exercises: partsOf('programEntries') },
  programEntries: {
    id: NEEDED,
    exerciseId: NEEDED,
    sets: or(1, isFiniteNumber),
    reps: TEXT,
    restSec: NUMBER,
    weight: SOME_NUMBER,
    note: TEXT,
    plan: READ_LATER,
  } satisfies Fields<ProgramExercise>,
  ownExercises: {
    id: NEEDED,
    exerciseId: NEEDED,
    name: TEXT,
    sets: partsOf('ownSets'),
  } satisfies Fields<ClientWorkoutExercise>,
  ownSets: {
    reps: NUMBER,
    weight: SOME_NUMBER,
    done: or(false, isFlag),
    effort: optional(oneOf(EFFORTS)),
    cardio: READ_LATER,
  } satisfies Fields<ClientWorkoutSet>,
};

/** Nothing is needed: an odd field is as good as none, and then the usual rule holds. */
const REGULATION: Fields<Regulation> = {
  workModel: SOME_TEXT,
  defaultPackageSize: SOME_NUMBER,
  cancellationWindowHours: SOME_NUMBER,
  lateCancellationRule: optional(oneOf(LATE_CANCELLATION_RULES)),
  configuredAt: optional((value) => value === null || isInstant(value)),
  wizardDismissed: SOME_FLAG,
  scopeDecision: optional((value) => value === null || isText(value)),
  enabledClauses: SOME_TEXTS,
  clientPauseMaxDays: SOME_NUMBER_OR_NULL,
  clientPauseMaxTimesPerPackage: SOME_NUMBER_OR_NULL,
  packageExpiryGraceDays: SOME_NUMBER_OR_NULL,
  bookingGapRule: optional((value) => value === null || isOneOf(BOOKING_GAP_RULES, value)),
  bookingMaxGapHours: SOME_NUMBER,
  bookingLeadHours: SOME_NUMBER_OR_NULL,
  rewardsEnabled: SOME_FLAG,
  sharedSlots: SOME_FLAG,
  bookingLateRequests: SOME_FLAG,
  refundAtPackagePrice: SOME_FLAG,
  pairBonusPercent: SOME_NUMBER,
  pairBonusCapPercent: SOME_NUMBER,
  pairBonusDays: SOME_NUMBER,
  pairBonusExcludedVariantIds: SOME_TEXTS,
};

const FIELD_LISTS: ReadonlyMap<string, readonly [string, Field][]> = new Map(
  Object.entries({ ...FIELDS, ...PARTS, regulation: REGULATION }).map(([kind, fields]) => [
    kind,
    Object.entries<Field>({ ...fields }).filter(([, field]) => field !== READ_LATER),
  ]),
);

/** The record with its odd fields repaired, or the very same one. */
function soundRecord<T extends object>(kind: string, record: T): T {
  let sound = record;
  for (const [name, { isSound, otherwise, parts }] of FIELD_LISTS.get(kind) ?? []) {
    const value: unknown = Reflect.get(record, name);
    if (!isSound(value)) {
      sound = patched<object>(sound, { [name]: otherwise }) as T;
    } else if (parts) {
      const whole = soundParts(parts, listOf(value));
      if (whole !== value) sound = { ...sound, [name]: whole };
    }
  }
  return sound;
}

function soundParts(kind: string, list: readonly unknown[]): readonly unknown[] {
  const parts = list.filter(isRecord).filter((part) => isWhole(kind, part));
  return updateEach<unknown>(parts.length === list.length ? list : parts, (part) =>
    isRecord(part) ? soundRecord(kind, part) : part,
  );
}

/** The document of a file, whose fields may hold anything, with the number of the records that were beyond repair. */
export function withSoundRecords(file: StoredDocument): { document: StoredDocument; leftOut: number } {
  const { document, leftOut } = withWholeRecords(file);
  const repaired = Object.keys(FIELDS).flatMap((slice) => {
    const list = listOf(Reflect.get(document, slice));
    return list.length > 0
      ? [[slice, updateEach(list, (record) => (isRecord(record) ? soundRecord(slice, record) : record))]]
      : [];
  });
  const regulation = isRecord(document.regulation) && soundRecord('regulation', document.regulation);
  return { document: { ...document, ...Object.fromEntries(repaired), ...(regulation && { regulation }) }, leftOut };
}
