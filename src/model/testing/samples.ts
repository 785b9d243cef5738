/*
 * Supplies ready records of the app's document for tests. `sample` closes over one usual record
 * and returns a factory, and each factory call lays the test's fields over that record. The
 * defaults share ids such as `c1`, `e1`, `se1` and `ac1`, so a session, its execution and its sets
 * line up without any wiring. Dates are fixed in March 2026, which keeps results independent of
 * the day the tests run. `aStamp` does the same for code that needs a clock and new ids.
 */
import { createEmptyAppState } from '@/model/document/emptyState';
import type { Stamp } from '@/model/money/stamp';
import type { AppState } from '@/model/records/appState';
import type { BodyCompositionAnalysis, BodyMeasurement } from '@/model/records/body';
import type { Client, FriendRequest } from '@/model/records/client';
import type { CoachWorkout } from '@/model/records/coachWorkout';
import type { Contract, ContractEvent } from '@/model/records/contract';
import type { Exercise } from '@/model/records/exercise';
import type { WorkoutMessage } from '@/model/records/message';
import type { Note } from '@/model/records/note';
import type { PackagePurchase, Payment, PaymentClaim, ProgramPurchase } from '@/model/records/payment';
import type { Program, ProgramExercise } from '@/model/records/program';
import type { RewardGrant, RewardRule } from '@/model/records/reward';
import type { AvailabilityRule, CancelBookingRequest, TimedBookingRequest } from '@/model/records/schedule';
import type { Service, ServiceVariant } from '@/model/records/service';
import type { Session } from '@/model/records/session';
import type { ExerciseExecution, WorkoutSet } from '@/model/records/workout';

// Plain records for tests, which name only the fields that matter to them.

const MARCH_FIRST = '2026-03-01T09:00:00.000Z';

/**
 * `T` is checked against the full record type at each use, so a new required field in a model
 * fails to compile here rather than in every test.
 */
function sample<T>(usual: T): (fields?: Partial<T>) => T {
  // The copy is shallow. Each call gives a new object, but nested arrays such as `tags` or `sets`
  // are the same instances in each record that doesn't override them, so a test must replace them
  // and not push into them. A field passed as `undefined` still overwrites the default.
  return (fields) => ({ ...usual, ...fields });
}

/**
 * The empty state is created once, when the module loads, and its collections are shared by the
 * states made from it.
 */
export const aState = sample<AppState>(createEmptyAppState());

/**
 * `sessionsLeft` is a plain 0 here and isn't derived from `aContract`, which has 10 left. A test
 * that reads both has to set them to agree.
 */
export const aClient = sample<Client>({
  id: 'c1',
  name: 'Анна Смирнова',
  initials: 'АС',
  color: '#6d5dfc',
  goal: '',
  status: 'active',
  phone: '',
  sessionsLeft: 0,
  programId: null,
  joinedAt: '2026-01-10',
  tags: [],
});

export const anExercise = sample<Exercise>({
  id: 'e1',
  name: 'Жим лёжа',
  muscleGroup: 'Грудь',
  equipment: 'Штанга',
  difficulty: 'beginner',
  description: '',
  source: 'custom',
  isBodyweight: false,
});

/**
 * It has no days and belongs to no client. `anEntry` is a separate record that a test puts into a
 * day itself.
 */
export const aProgram = sample<Program>({
  id: 'p1',
  name: 'Сила',
  goal: '',
  durationWeeks: 8,
  clientId: null,
  days: [],
});

/**
 * The plan is 3 sets of 10. `reps` is text because it can also hold a range, such as "10-12".
 */
export const anEntry = sample<ProgramExercise>({
  id: 'pe1',
  exerciseId: 'e1',
  sets: 3,
  reps: '10',
  restSec: 90,
  note: '',
});

/**
 * Planned, not held: code that looks at past work ignores it until a test sets `status` to `done`.
 */
export const aSession = sample<Session>({
  id: 'se1',
  clientId: 'c1',
  programId: null,
  dayId: null,
  date: '2026-03-05',
  time: '10:00',
  status: 'planned',
  comment: '',
  sessionType: null,
});

export const anExecution = sample<ExerciseExecution>({
  id: 'ee1',
  sessionId: 'se1',
  exerciseId: 'e1',
  exerciseIndex: 0,
});

/**
 * Effort 2 is the middle of the values the advice tests use, where 1 leads to more weight and 3 to
 * less. There is no `weight`, so by default it counts as a set without one.
 */
export const aSet = sample<WorkoutSet>({
  id: 'ws1',
  sessionId: 'se1',
  exerciseId: 'e1',
  setIndex: 0,
  reps: 10,
  effort: 2,
  techniqueStatus: 'good',
  completedAt: '2026-03-05T09:10:00.000Z',
});

export const aCoachWorkout = sample<CoachWorkout>({
  id: 'cw1',
  programId: null,
  dayId: null,
  date: '2026-03-05',
  time: '07:00',
  status: 'planned',
  comment: '',
  sessionType: null,
  executions: [],
  sets: [],
  exerciseOrder: [],
  overrides: [],
});

export const aService = sample<Service>({
  id: 'svc1',
  name: 'Персональные',
  sessionType: 'personal',
  status: 'active',
  createdAt: MARCH_FIRST,
  archivedAt: null,
});

/**
 * It belongs to `aService` through `svc1` and has the same size and price as `aContract`: 10
 * sessions for 20000.
 */
export const aVariant = sample<ServiceVariant>({
  id: 'sv1',
  serviceId: 'svc1',
  name: '10 занятий',
  sessionsCount: 10,
  hasExpiry: false,
  expiryDays: null,
  price: 20000,
  status: 'active',
});

/**
 * An untouched package: `sessionsLeft` equals `sessionsTotal`. Nothing recalculates one from the
 * other, so a partly used package needs `sessionsLeft` set by hand. `serviceVariantId` is null, so
 * it isn't linked to `aVariant` unless a test links it.
 */
export const aContract = sample<Contract>({
  id: 'ac1',
  clientId: 'c1',
  serviceVariantId: null,
  variantName: '10 занятий',
  sessionsTotal: 10,
  expiryDays: null,
  sessionsLeft: 10,
  priceSnapshot: 20000,
  sessionTypeSnapshot: 'personal',
  status: 'active',
  createdAt: MARCH_FIRST,
  activatedAt: MARCH_FIRST,
  expiryDate: null,
  pausedAt: null,
  completedAt: null,
  cancelledAt: null,
  completionReason: null,
});

/**
 * A deduction from `ac1` that names no session. Code that matches charges to sessions needs
 * `sessionId` added.
 */
export const anEvent = sample<ContractEvent>({
  id: 'ce1',
  contractId: 'ac1',
  type: 'session_deducted',
  createdAt: MARCH_FIRST,
});

/**
 * Confirmed, but tied to no contract, so it doesn't pay for `aContract` until `contractId` is
 * given.
 */
export const aPayment = sample<Payment>({
  id: 'pay1',
  clientId: 'c1',
  contractId: null,
  amount: 20000,
  paidAt: '2026-03-01',
  method: 'cash',
  status: 'confirmed',
  kind: 'payment',
  note: '',
  createdAt: MARCH_FIRST,
});

export const aClaim = sample<PaymentClaim>({
  id: 'pcl1',
  clientId: 'c1',
  amount: 5000,
  paidOn: '2026-03-01',
  receiptPath: null,
  status: 'pending',
  createdAt: MARCH_FIRST,
  resolvedAt: null,
});

export const aGrant = sample<RewardGrant>({
  id: 'rg1',
  clientId: 'c1',
  ruleId: null,
  kind: 'points',
  period: null,
  reward: 'gift',
  percent: null,
  pointsSpent: 0,
  grantedAt: MARCH_FIRST,
  contractId: null,
  appliedAt: null,
});

/**
 * A pending request for the date and time of the sample session. It has no `sessionId` or
 * counter-offer, since nobody has answered it yet.
 */
export const aBookingRequest = sample<TimedBookingRequest>({
  id: 'br1',
  clientId: 'c1',
  kind: 'book',
  date: '2026-03-05',
  time: '10:00',
  targetSessionId: null,
  status: 'pending',
  createdAt: MARCH_FIRST,
  resolvedAt: null,
  sessionId: null,
  counterDate: null,
  counterTime: null,
});

/**
 * Built from a booking request when the module loads, so it must stay below `aBookingRequest`. A
 * cancellation points at an existing session instead of a moment, hence the null date and time.
 */
export const aCancelRequest = sample<CancelBookingRequest>({
  ...aBookingRequest(),
  kind: 'cancel',
  date: null,
  time: null,
  targetSessionId: 'se1',
});

/** Thursdays, the weekday of the sample session. */
export const aWorkingRule = sample<AvailabilityRule>({
  id: 'av1',
  weekday: 4,
  startTime: '09:00',
  endTime: '21:00',
  slotDurationMinutes: 60,
  createdAt: MARCH_FIRST,
});

export const aMessage = sample<WorkoutMessage>({
  id: 'wm1',
  sessionId: 'se1',
  clientId: 'c1',
  author: 'coach',
  kind: 'text',
  body: 'Привет',
  createdAt: MARCH_FIRST,
});

export const anAnalysis = sample<BodyCompositionAnalysis>({
  id: 'bca1',
  clientId: 'c1',
  measuredOn: '2026-03-01',
  createdAt: MARCH_FIRST,
  device: '',
});

export const aMeasurement = sample<BodyMeasurement>({
  id: 'bm1',
  clientId: 'c1',
  measuredOn: '2026-03-01',
  createdAt: MARCH_FIRST,
});

export const aRewardRule = sample<RewardRule>({
  id: 'rr1',
  kind: 'points',
  threshold: 1,
  reward: 'gift',
  percent: null,
  createdAt: MARCH_FIRST,
});

/**
 * Already accepted, so it carries the new client's id, `c2`. A test that looks that client up must
 * add `aClient({ id: 'c2' })` itself.
 */
export const aFriendRequest = sample<FriendRequest>({
  id: 'fr1',
  referrerClientId: 'c1',
  name: 'Борис Орлов',
  initials: 'БО',
  color: '#2f9e6e',
  status: 'accepted',
  wasClient: false,
  clientId: 'c2',
  createdAt: MARCH_FIRST,
  resolvedAt: MARCH_FIRST,
});

/** Its ids count up: ce-1, ac-2… */
export function aStamp(now = MARCH_FIRST): Stamp {
  // One counter serves all prefixes of a stamp, so numbers never repeat within it. Each call of
  // `aStamp` starts again from 1, and two stamps used on one document can give equal ids.
  let made = 0;
  return { now, newId: (prefix) => `${prefix}-${++made}` };
}

/**
 * Still pending, so no contract exists for it. Its name, size and price are its own: 4 sessions
 * for 8000, not the 10 for 20000 of `aVariant`.
 */
export const aPackagePurchase = sample<PackagePurchase>({
  id: 'pp1',
  clientId: 'c1',
  variantId: 'sv1',
  variantName: '4 занятия',
  sessionsCount: 4,
  price: 8000,
  expiryDays: null,
  sessionType: 'personal',
  status: 'pending',
  contractId: null,
  createdAt: MARCH_FIRST,
  resolvedAt: null,
});

export const aProgramPurchase = sample<ProgramPurchase>({
  id: 'prp1',
  clientId: 'c1',
  programId: 'p1',
  programName: 'Сила',
  price: 3000,
  status: 'active',
  createdAt: MARCH_FIRST,
  refundedAt: null,
});

/**
 * An open note tied to no client and with no due date.
 */
export function aNote(fields: Partial<Note> = {}): Note {
  const createdAt = '2026-03-01T09:00:00.000Z';
  return { id: 'n1', kind: 'note', text: 'Колено', done: false, clientId: null, dueDate: null, createdAt, ...fields };
}
