import { withoutReloadGuard } from '@/core/config/staleBuildGuard';
import { todayLocalDate } from '@/core/dates/localDate';
import { isInsideTelegram } from '@/core/telegram/launch';
import type { AppState } from '@/model/records/appState';
import type { Session } from '@/model/records/session';
import { byId } from '@/model/slices/sliceIndex';
import type { AppAction } from '@/state/appReducer';
import type { DataStore } from '@/state/dataStore';
import { advanceBaseline } from './notificationBaseline';
import type { RestoredSessions, UntoldChanges } from './tellClients';

const CLIENT_NOTIFY_DELAY_MS = 60_000;
/** Telegram tells no page that it is being closed. */
const TELEGRAM_NOTIFY_DELAY_MS = 5_000;

/** Its many texts are not needed before the first change. */
export const loadTelling = () => withoutReloadGuard(() => import('./tellClients'));

interface ClientNotices {
  /** Is shown every action that the reducer has applied. */
  follow(before: AppState, after: AppState, action: AppAction): void;
  /**
   * A load is about to replace the document, and the baseline with it: what the coach has changed is still to be told.
   * So is what he did on an earlier page, by which the loaded sessions differ from those that the clients know.
   */
  carryOver(known: readonly Session[], loaded: readonly Session[]): void;
  restartTimer(): void;
  /** Waits for the timer instead while anything is unsaved or there is no network. */
  sendNow(): void;
  stop(): void;
}

/** Tells the clients what changed for them once the coach has paused, and never of a change that is not saved. */
export function createClientNotices(
  dataStore: DataStore,
  getState: () => AppState,
  isSettled: () => boolean,
): ClientNotices {
  let baseline: AppState | null = null;
  let untold: UntoldChanges[] = [];
  let restored: RestoredSessions | null = null;
  let telling: Awaited<ReturnType<typeof loadTelling>> | undefined;
  let timer: ReturnType<typeof setTimeout> | undefined;

  function stop(): void {
    clearTimeout(timer);
    timer = undefined;
  }

  function restartTimer(): void {
    stop();
    if (!baseline) return;
    const isUrgent = isInsideTelegram() && (restored || untold.length > 0 || telling?.isPressing(baseline, getState()));
    timer = setTimeout(sendNow, isUrgent ? TELEGRAM_NOTIFY_DELAY_MS : CLIENT_NOTIFY_DELAY_MS);
    // Ahead, because a page that is being closed waits for nothing.
    if (!telling) void prepare();
    // Sends nothing, but has the code for it loaded.
    dataStore.notifyClients?.([]).catch(() => {});
  }

  async function prepare(): Promise<void> {
    telling = await loadTelling().catch(() => undefined);
    if (telling && timer && isInsideTelegram()) restartTimer();
  }

  function sendNow(): void {
    if (!isSettled() || (baseline && !telling) || globalThis.navigator?.onLine === false) {
      restartTimer();
      return;
    }
    stop();
    collect();
    const now = getState();
    telling?.tellClients(restored ? telling.withRestored(untold, restored, now) : untold, now, dataStore);
    untold = [];
    restored = null;
  }

  /** Moves the baseline up. */
  function collect(): void {
    // Each pair keeps a whole document alive.
    if (!baseline || (baseline === getState() && !restored)) return;
    untold.push({ before: baseline, after: getState(), today: todayLocalDate() });
    baseline = getState();
  }

  /** What the coach wrote goes with its session, and is still told, beside the time that the client knows. */
  function keepLostMessages(told: AppState, before: AppState, after: AppState): void {
    if (before.workoutMessages === after.workoutMessages || before.workoutMessages === told.workoutMessages) return;
    const [known, kept] = [byId(told.workoutMessages), byId(after.workoutMessages)];
    const lost = before.workoutMessages.filter(({ id }) => !known.has(id) && !kept.has(id));
    if (lost.length === 0) return;
    const workoutMessages = told.workoutMessages.concat(lost);
    untold.push({ before: told, after: { ...told, workoutMessages }, today: todayLocalDate() });
  }

  return {
    follow(before, after, action) {
      if (!dataStore.notifyClients) return;
      keepLostMessages(baseline ?? before, before, after);
      baseline = advanceBaseline(baseline ?? before, before, after, action);
    },
    carryOver(known, loaded) {
      collect();
      if (known !== loaded) restored = { known, loaded };
    },
    restartTimer,
    sendNow,
    stop,
  };
}
