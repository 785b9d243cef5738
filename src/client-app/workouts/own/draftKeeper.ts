import { createCell, type Watched } from '@/core/cell';
import { defined } from '@/core/fields';
import { isRefusal } from '@/core/rest/restErrors';
import type { KeyValueStorage } from '@/core/storage/keyValueStorage';
import { removeJsonIfEqual, removeStorageKey, storeJson } from '@/core/storage/storedValues';
import type { ClientWorkout } from '@/model/records/clientWorkout';
import { isSameClientWorkout, mergeClientWorkouts } from '@/model/workouts/client/mergeClientWorkouts';
import { isAccessRefused } from '@/model/workouts/marks/markTexts';
import { readWorkoutDraft, type WorkoutDraft } from '@/persistence/client/workoutDraft';
import { NewerWorkoutError } from '@/persistence/coach/clientWorkoutCalls';

export interface DraftState {
  readonly workout: ClientWorkout;
  readonly saving: boolean;
  /** Somebody waits for the last version to arrive, so changes are ignored. */
  readonly closing: boolean;
  readonly localCopyFailed: boolean;
  /** Why the server lacks the latest marks. */
  readonly problem: 'restored' | 'refused' | 'failed' | null;
}

export interface DraftKeeper {
  readonly state: Watched<DraftState>;
  /** Written to the device, then shown, then sent. */
  change(edit: (workout: ClientWorkout) => ClientWorkout): void;
  retry(): void;
  /** The last version once the server has it; null when it could not be sent, or when somebody waits already. */
  settle(): Promise<ClientWorkout | null>;
  /** Brings what was done on another device. Tells when the workout was deleted there and nothing here is unsent. */
  refresh(): Promise<'deleted' | 'done'>;
  /** Gives up the marks that the server lacks. */
  discard(): void;
}

interface DraftOptions {
  readonly workout: ClientWorkout;
  readonly storage: KeyValueStorage;
  readonly key: string;
  /** Writes over the version that the workout carries, and fails with `NewerWorkoutError` when there is another. */
  readonly send: (workout: ClientWorkout) => Promise<ClientWorkout>;
  /** The very same workout without news, null when it was deleted. */
  readonly load: (known: ClientWorkout) => Promise<ClientWorkout | null>;
  /** Told of each version that the server turns out to have. */
  readonly onStored?: (workout: ClientWorkout) => void;
}

/**
 * Holds a running own workout so that neither a lost connection nor a closed page loses a mark, and lays what was done
 * here over what was done on another device.
 */
export function createDraftKeeper({ workout, storage, key, send, load, onStored }: DraftOptions): DraftKeeper {
  const draft = readWorkoutDraft(storage, key, workout);
  const restored = draft && defined({ ...draft, madeOn: undefined, sent: undefined });
  const unsent = restored && !isSameClientWorkout(restored, workout) ? restored : null;
  const state = createCell<DraftState>({
    workout: unsent ?? workout,
    saving: false,
    closing: false,
    localCopyFailed: false,
    problem: unsent && 'restored',
  });
  const show = (news: Partial<DraftState>) => state.set({ ...state.get(), ...news });

  /** The version that the latest marks were made on. */
  let known = (unsent && draft?.madeOn) ?? workout;
  /** Went out, and may have arrived without an answer. It is settled before anything newer is sent. */
  let sent = unsent && (draft?.sent ?? unsent);
  let stored: WorkoutDraft | null = draft;
  let running: Promise<boolean> | null = null;

  const isClean = () => sent === null && isSameClientWorkout(state.get().workout, known);

  function accept(version: ClientWorkout, shown: ClientWorkout) {
    known = version;
    sent = null;
    show({ workout: shown });
    onStored?.(version);
  }

  function layOver(newer: ClientWorkout) {
    const latest = state.get().workout;
    // What had arrived without an answer is this device's own, and was perhaps corrected since.
    const arrived = sent && isSameClientWorkout(mergeClientWorkouts(known, sent, newer), newer);
    accept(newer, mergeClientWorkouts(arrived && sent ? sent : known, latest, newer));
  }

  async function sendOnce() {
    const version = sent ?? state.get().workout;
    sent = version;
    try {
      const { updatedAt } = await send(version);
      const { workout: latest } = state.get();
      accept(defined({ ...version, updatedAt }), defined({ ...latest, updatedAt }));
    } catch (error) {
      if (isRefusal(error)) sent = null;
      if (!(error instanceof NewerWorkoutError)) throw error;
      layOver(error.stored);
    }
  }

  /** One write at a time; marks made meanwhile go together in the next. */
  async function sendUntilClean(): Promise<boolean> {
    show({ saving: true });
    try {
      while (!isClean()) await sendOnce();
    } catch (error) {
      show({ saving: false, problem: isAccessRefused(error) ? 'refused' : 'failed' });
      return false;
    }
    // A full storage has kept an older draft, which would be restored over what the server has now.
    if (state.get().localCopyFailed) removeStorageKey(storage, key);
    else removeJsonIfEqual(storage, key, stored);
    show({ saving: false, localCopyFailed: false, problem: null });
    return true;
  }

  function save(): Promise<boolean> {
    running ??= sendUntilClean().finally(() => {
      running = null;
    });
    return running;
  }

  function change(edit: (workout: ClientWorkout) => ClientWorkout) {
    if (state.get().closing) return;
    const next = edit(state.get().workout);
    stored = defined({ ...next, madeOn: known, sent: sent ?? undefined });
    show({ workout: next, localCopyFailed: !storeJson(storage, key, stored) });
    void save();
  }

  return {
    state,
    change,
    retry: () => change((latest) => latest),
    async settle() {
      if (state.get().closing) return null;
      show({ closing: true });
      const saved = await save();
      show({ closing: false });
      return saved ? state.get().workout : null;
    },
    async refresh() {
      const asked = known;
      const newest = running ? asked : await load(asked);
      // An answer that a write has overtaken is older than what is shown.
      if (running || known !== asked) return 'done';
      const { problem } = state.get();
      const wentUnanswered = problem === 'failed' && sent !== null;
      if (newest && newest !== asked) layOver(newest);
      // The connection is back, or nothing is missing on the server any more.
      if (wentUnanswered || (problem && isClean())) await save();
      return newest || !isClean() ? 'done' : 'deleted';
    },
    discard: () => removeStorageKey(storage, key),
  };
}
