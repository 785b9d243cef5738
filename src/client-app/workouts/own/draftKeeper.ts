import { createCell, type Watched } from '@/core/cell';
import type { KeyValueStorage } from '@/core/storage/keyValueStorage';
import { removeJsonIfEqual, removeStorageKey, storeJson } from '@/core/storage/storedValues';
import type { ClientWorkout } from '@/model/records/clientWorkout';
import { isAccessRefused } from '@/model/workouts/marks/markTexts';
import { readWorkoutDraft } from '@/persistence/client/workoutDraft';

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
  /** Gives up the marks that the server lacks. */
  discard(): void;
}

interface DraftOptions {
  readonly workout: ClientWorkout;
  readonly storage: KeyValueStorage;
  readonly key: string;
  readonly send: (workout: ClientWorkout) => Promise<unknown>;
}

/** Holds a running own workout so that neither a lost connection nor a closed page loses a mark. */
export function createDraftKeeper({ workout, storage, key, send }: DraftOptions): DraftKeeper {
  const restored = readWorkoutDraft(storage, key, workout);
  const state = createCell<DraftState>({
    workout: restored ?? workout,
    saving: false,
    closing: false,
    localCopyFailed: false,
    problem: restored && 'restored',
  });
  const show = (news: Partial<DraftState>) => state.set({ ...state.get(), ...news });
  let dirty = restored !== null;
  let running: Promise<boolean> | null = null;

  /** One write at a time; marks made meanwhile go together in the next. */
  async function sendUntilClean(): Promise<boolean> {
    show({ saving: true });
    try {
      while (dirty) {
        dirty = false;
        const sent = state.get().workout;
        await send(sent);
        removeJsonIfEqual(storage, key, sent);
      }
    } catch (error) {
      dirty = true;
      show({ saving: false, problem: isAccessRefused(error) ? 'refused' : 'failed' });
      return false;
    }
    // A full storage has kept an older draft, which would be restored over what the server has now.
    if (state.get().localCopyFailed) removeStorageKey(storage, key);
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
    show({ workout: next, localCopyFailed: !storeJson(storage, key, next) });
    dirty = true;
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
    discard: () => removeStorageKey(storage, key),
  };
}
