const AUTO_SAVE_DEBOUNCE_MS = 900;

export type SavePhase = 'saving' | 'saved' | 'error';

export interface AutoSaver<State> {
  notify(state: State): void;
  /** Saves the latest state now, or right after the save that is running. */
  retry(): void;
  /** A save in flight may finish, but reports nothing. */
  dispose(): void;
  hasUnsaved(): boolean;
  /** What is unsaved is on its way, or about to be. */
  isSaving(): boolean;
}

interface AutoSaverOptions<State> {
  readonly save: (state: State) => Promise<void>;
  readonly onStatusChange: (status: SavePhase) => void;
  readonly onError: (error: unknown) => void;
  readonly debounceMs?: number;
}

/** One save at a time. A burst of changes gives one save; those made during a save give one more, with the newest. */
export function createAutoSaver<State extends object>({
  save,
  onStatusChange,
  onError,
  debounceMs = AUTO_SAVE_DEBOUNCE_MS,
}: AutoSaverOptions<State>): AutoSaver<State> {
  let latest: State | undefined;
  let changed = false;
  let saving = false;
  let failed = false;
  let disposed = false;
  let timer: ReturnType<typeof setTimeout> | undefined;

  async function run(): Promise<void> {
    clearTimeout(timer);
    if (disposed || saving || !changed || !latest) return;
    saving = true;
    changed = false;
    onStatusChange('saving');
    try {
      await save(latest);
      failed = false;
    } catch (error) {
      failed = true;
      if (!disposed) {
        onStatusChange('error');
        onError(error);
      }
    }
    saving = false;
    if (changed) void run();
    else if (!failed && !disposed) onStatusChange('saved');
  }

  return {
    notify(state) {
      latest = state;
      changed = true;
      clearTimeout(timer);
      if (!saving && !disposed) timer = setTimeout(run, debounceMs);
    },
    retry() {
      if (!latest) return;
      changed = true;
      void run();
    },
    dispose() {
      disposed = true;
      clearTimeout(timer);
    },
    hasUnsaved: () => changed || saving || failed,
    isSaving: () => changed || saving,
  };
}
