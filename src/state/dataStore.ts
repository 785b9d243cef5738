import type { AuthSessionRef } from '@/core/auth/authSession';
import type { Patch } from '@/core/fields';
import type { KeyValueStorage } from '@/core/storage/keyValueStorage';
import type { ClientDigest } from '@/model/notices/clientDigests';
import type { FreedSlot } from '@/model/notices/freedSlots';
import type { AppState } from '@/model/records/appState';
import type { BodyCompositionAnalysis, BodyMeasurement } from '@/model/records/body';
import type { ChangeLogEntry } from '@/model/records/changeLog';
import type { Client, ClientSwitches, FriendRequest } from '@/model/records/client';
import type { ClientWorkout } from '@/model/records/clientWorkout';
import type { Exercise } from '@/model/records/exercise';
import type { BodyCompositionGoal, ExerciseGoal } from '@/model/records/goal';
import type { WorkoutMessage } from '@/model/records/message';
import type { Note } from '@/model/records/note';
import type { PackagePurchase, Payment, PaymentClaim, ProgramPurchase } from '@/model/records/payment';
import type { ClientPoll, NewPoll } from '@/model/records/poll';
import type { Program } from '@/model/records/program';
import type { BookingRequest } from '@/model/records/schedule';
import type { Session, SessionStatus } from '@/model/records/session';
import type { Instant, LocalDate, TimeOfDay } from '@/model/records/values';
import type { CoachRowChanges } from '@/model/workouts/marks/rowChanges';

/**
 * Where the coach's document is kept, and the server operations that are no part of its save.
 * The cloud store has every member; the local one has only those that are required. No member depends on `this`.
 */
export interface DataStore extends Partial<DeviceCopy>, Partial<ServerGroups> {
  /**
   * A failure may carry an HTTP `status`. The coach may go on editing the offline copy while a load runs, so unsaved
   * edits and deletions are laid over the answer last of all, with nothing that waits for a timer, the disk or the network after it.
   * The signal aborts a load that hangs and has been replaced by another: its answer is not used, so it must leave
   * the store's memory (known keys, caches, snapshot) alone. `onProgress` hears of every piece that arrives.
   */
  load(signal?: AbortSignal, onProgress?: (bytes: number) => void): Promise<AppState>;
  /** Never called twice at a time. A failure may carry `step`, `status`, `pgCode`, `pgDetails`, `pgHint`, `kind`. */
  save(state: AppState): Promise<void>;
  /** False, after a load, on a device whose date is far from the server's. */
  isClockRight?(): boolean;
  /** False for a document of which no save would ever succeed. */
  canStore?(state: AppState): boolean;
  readonly clients: Repository<Client>;
  readonly exercises: Repository<Exercise>;
  readonly programs: RepositoryWithRemove<Program>;
  readonly sessions: RepositoryWithRemove<Session>;
  readonly notes: RepositoryWithRemove<Note>;
}

export type CloudDataStore = Required<DataStore>;

export interface OfflineCopy {
  readonly state: AppState;
  readonly savedAt: Instant;
}

/** Edits that an earlier page could not save, and that a load has laid over the server's data. */
export interface RestoredUnsaved {
  /** When they were made. */
  readonly at: Instant;
  /** The server's sessions, as the clients know them. Those of a backup are no news: there it is the loaded ones. */
  readonly sessions: readonly Session[];
}

/** An edit that has given way to what was typed later on another device, or a deletion to what somebody has added. */
export interface OvertakenEdit {
  readonly record: object;
  readonly deleted: boolean;
  /** It has not given way, but is a session whose hour, or a reward, that another device may have given away too. */
  readonly late?: boolean;
}

/** What the device keeps for the times when the server can't be reached. */
interface DeviceCopy {
  /** Answers at once, without reading the copy. */
  hasOfflineCopy(): boolean;
  /** May be asked while a load runs; when that load answers first, the copy is not used and must change nothing. */
  loadOffline(): Promise<OfflineCopy | null>;
  /** Has written the edits when it returns: the page may be closing. Offline it is called for every change. */
  stashUnsaved(state: AppState): void;
  /** The same without renewing the copy, which the save does: cheap enough for every change that waits for one. */
  noteUnsaved(state: AppState): void;
  /** A backup has replaced the document: it also brings what only clients write, and no poll will. */
  noteRestored(before: AppState, restored: AppState): void;
  /**
   * What the store has put right by itself in the document that a load or the copy gave. Nobody has decided it, so it
   * gives way to whatever the coach decides on another device.
   */
  noteCorrected(state: AppState): void;
  /** What the last load has brought back. Tells it once. */
  takeRestoredUnsaved(): RestoredUnsaved | null;
  /** Whether a save has met some. Only a load shows what stands in their place. */
  hasOvertaken(): boolean;
  /** Tells each once. */
  takeOvertaken(): readonly OvertakenEdit[];
  forgetLocal(): void;
}

export interface Repository<T> {
  list(): Promise<readonly T[]>;
  getById(id: string): Promise<T | null>;
  add(record: T): Promise<T>;
  update(record: T): Promise<T>;
  replaceAll(records: readonly T[]): Promise<void>;
}

export interface RepositoryWithRemove<T> extends Repository<T> {
  remove(id: string): Promise<void>;
}

export type SessionFacts = Pick<AppState, 'workoutSets' | 'exerciseExecutions'>;

export interface Delivery {
  /** How many clients the bot has reached. */
  readonly telegram: number;
}

export interface ConfirmedBooking {
  readonly requestId: string;
  /** As the request makes or changes it. */
  readonly session: Session;
}

interface Listed<T> {
  listAll(): Promise<readonly T[]>;
}

export interface OtherDevicesChanges extends CoachRowChanges {
  /** What another device has made of the session; null when none has. */
  readonly status: SessionStatus | null;
}

export interface ServerGroups {
  resetAll(): Promise<void>;
  /** Whether a poll has told that another device has reset the account or restored a backup since the last load. */
  isReplaced(): boolean;
  /** Whether a poll has told that another device or tab has changed something since the last load. */
  isOutdated(): boolean;
  deleteAccount(): Promise<void>;
  notifyClients(digests: readonly ClientDigest[]): Promise<void>;
  notifyFreedSlots(slots: readonly FreedSlot[]): Promise<void>;

  readonly bookings: Listed<BookingRequest> & {
    /** All or none, as a series is one answer. */
    confirm(bookings: readonly ConfirmedBooking[], resolvedAt: Instant): Promise<void>;
    decline(requestIds: readonly string[], resolvedAt: Instant): Promise<void>;
    counter(requestId: string, date: LocalDate, time: TimeOfDay): Promise<void>;
  };
  readonly paymentClaims: Listed<PaymentClaim> & {
    confirm(claimId: string, contractId: string | null): Promise<Payment>;
    reject(claimId: string): Promise<void>;
  };
  readonly packagePurchases: Listed<PackagePurchase> & {
    confirm(purchaseId: string, contractId: string): Promise<PackagePurchase>;
    /** With the id of the package that a confirmed one has not got. */
    reject(purchaseId: string, contractId: string | null): Promise<void>;
  };
  readonly programPurchases: Listed<ProgramPurchase> & {
    refund(purchaseId: string): Promise<ProgramPurchase>;
  };
  readonly friendRequests: Listed<FriendRequest> & {
    /** The id of the new card; null when the friend has withdrawn. */
    accept(requestId: string): Promise<string | null>;
    decline(requestId: string): Promise<void>;
  };
  readonly announcements: {
    /** The photo is a JPEG. */
    send(clientIds: readonly string[], text: string, photo?: Blob | null): Promise<Delivery>;
  };
  readonly polls: {
    send(clientIds: readonly string[], poll: NewPoll): Promise<Delivery>;
    /** Of the last 30 days, newest first. */
    list(): Promise<readonly ClientPoll[]>;
  };
  readonly workoutMessages: Listed<WorkoutMessage> & {
    send(message: WorkoutMessage, session: Session): Promise<void>;
    markRead(ids: readonly string[], readAt: Instant): Promise<void>;
    listForSession(sessionId: string): Promise<readonly WorkoutMessage[]>;
  };
  readonly clientHealth: {
    /** Fails with a `HealthNotesChangedError` when another text than `seen` stands there. Null replaces any. */
    save(clientId: string, text: string | null, seen: string | null): Promise<void>;
    acknowledge(clientId: string, changedAt: Instant): Promise<void>;
  };
  readonly clientMerge: {
    /** With what the client may do in his application from then on. */
    merge(keepId: string, mergeId: string, switches?: Patch<ClientSwitches>): Promise<void>;
    /** The clients who have an account of their own. */
    accountClientIds(): Promise<ReadonlySet<string>>;
  };
  readonly clientJoined: {
    /** All cards; of those whose clients have connected since, the coach does not know everything yet. */
    listAll(): Promise<readonly Client[]>;
    acknowledge(clientId: string, joinedAt: Instant): Promise<void>;
    acknowledgeLeft(clientId: string, leftAt: Instant): Promise<void>;
  };
  readonly bodyCompositionGoals: GoalGroup<BodyCompositionGoal, 'metric'>;
  readonly exerciseGoals: GoalGroup<ExerciseGoal, 'exerciseId'>;
  readonly workoutSets: {
    removeClientSet(setId: string): Promise<void>;
    listClientFacts(sessionId: string): Promise<SessionFacts>;
    /** Null while it can't be told what this device has changed itself. */
    listOtherDevicesChanges(sessionId: string): Promise<OtherDevicesChanges | null>;
    /** Right before the document gets them, in the same turn: no save is to send them. */
    takeFromOtherDevices(changes: CoachRowChanges): void;
    /** `document` holds the facts among all others. */
    pushCoachFacts(facts: SessionFacts, document?: SessionFacts): Promise<void>;
  };
  readonly bodyComposition: Listed<BodyCompositionAnalysis> & {
    updateClientAnalysis(analysis: BodyCompositionAnalysis): Promise<void>;
    removeClientAnalysis(id: string): Promise<void>;
    markSeen(ids: readonly string[], seenAt: Instant): Promise<void>;
  };
  readonly bodyMeasurements: Listed<BodyMeasurement> & {
    updateClientMeasurement(measurement: BodyMeasurement): Promise<void>;
    removeClientMeasurement(id: string): Promise<void>;
    markSeen(ids: readonly string[], seenAt: Instant): Promise<void>;
  };
  /** For the screens that show the work partner: only they hold the calls to him. */
  readonly partner: { readonly auth: AuthSessionRef; readonly storage: KeyValueStorage };
  readonly usage: {
    bump(day: LocalDate, counts: Readonly<Record<string, number>>): Promise<void>;
  };
  readonly changeLog: {
    /** One page, newest first. */
    listForClient(clientId: string, beforeId?: string | null): Promise<readonly ChangeLogEntry[]>;
  };
  readonly clientWorkouts: Listed<ClientWorkout> & {
    listForDates(from: LocalDate, to: LocalDate): Promise<readonly ClientWorkout[]>;
    listForClient(clientId: string): Promise<readonly ClientWorkout[]>;
    anyWithExercise(exerciseId: string): Promise<boolean>;
    /** Gives the workout as it is stored now. */
    saveByCoach(workout: ClientWorkout): Promise<ClientWorkout>;
    setSwitches(clientId: string, switches: Patch<ClientSwitches>): Promise<void>;
  };
}

interface GoalGroup<Goal extends { readonly clientId: string }, Key extends keyof Goal> extends Listed<Goal> {
  save(goal: Goal): Promise<void>;
  remove(key: Pick<Goal, 'clientId' | Key>): Promise<void>;
}
