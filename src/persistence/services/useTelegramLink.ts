/*
 * Reads whether the client's Telegram notifications are linked and switches them on or off. A
 * stored answer comes through `useStoredLink`; the outcome of a switch made here is laid over it
 * until `retry` clears it. A successful switch also raises a counter shared by the module, so
 * other components using these hooks read the server again.
 */
import { useCallback, useState, useSyncExternalStore } from 'react';
import { useAuthSessionRef } from '@/core/auth/authContext';
import { createCell } from '@/core/cell';
import { type Loaded, useLoaded } from '@/core/loading/useLoaded';
import { getTelegramWebApp } from '@/core/telegram/webApp';
import { askWriteAccess, fetchClientTelegramLinked, linkClientTelegram, unlinkClientTelegram } from './telegramLink';

type TelegramLinkStatus = 'loading' | 'on' | 'off' | 'busy' | 'load-error';

interface Switched {
  readonly status: TelegramLinkStatus;
  readonly error: string | null;
}

interface TelegramLinkState extends Switched {
  retry(): void;
  /** Neither fails: the outcome is in `status` and `error`. */
  enable(): Promise<void>;
  disable(): Promise<void>;
}

const ACCESS_REFUSED = 'Без разрешения бот не сможет вам писать. Нажмите ещё раз и выберите «Разрешить»';
const ENABLING_FAILED = 'Не удалось включить уведомления. Попробуйте ещё раз';
const DISABLING_FAILED = 'Не удалось выключить уведомления. Проверьте интернет и попробуйте ещё раз';

/** How often the link was switched on this page. With each time, whoever shows it asks again. */
const switchings = createCell(0);

/** Null while it is not known, after a failed read, and when not enabled. */
export function useTelegramLinked(enabled: boolean): boolean | null {
  return useStoredLink(enabled).value ?? null;
}

export function useTelegramLinkState(): TelegramLinkState {
  const auth = useAuthSessionRef();
  const stored = useStoredLink(true);
  // Null lets the stored answer through. Once set, it hides later reads too, including the one
  // that its own switch sets off.
  const [switched, setSwitched] = useState<Switched | null>(null);

  return {
    ...(switched ?? { status: statusOf(stored), error: null }),
    retry() {
      setSwitched(null);
      stored.reload();
    },
    async enable() {
      setSwitched({ status: 'busy', error: null });
      // A refusal ends here, before the server is asked, so the counter stays as it was.
      if (!(await askWriteAccess())) return setSwitched({ status: 'off', error: ACCESS_REFUSED });
      try {
        // The session is read after the wait for permission, so a token renewed meanwhile is the
        // one sent.
        await linkClientTelegram(getTelegramWebApp()?.initData ?? '', auth.current.accessToken);
        setSwitched({ status: 'on', error: null });
        switchings.set(switchings.get() + 1);
      } catch (error) {
        // An error with an empty message gets the general text, as does a thrown value that is not
        // an Error.
        setSwitched({ status: 'off', error: (error instanceof Error && error.message) || ENABLING_FAILED });
      }
    },
    async disable() {
      setSwitched({ status: 'busy', error: null });
      try {
        await unlinkClientTelegram(auth.current, auth.current.userId);
        setSwitched({ status: 'off', error: null });
        switchings.set(switchings.get() + 1);
      } catch {
        // A failed unlinking is shown as still linked, so the client can try again.
        setSwitched({ status: 'on', error: DISABLING_FAILED });
      }
    },
  };
}

function useStoredLink(enabled: boolean): Loaded<boolean> {
  const auth = useAuthSessionRef();
  // Reads the session when called, not when rendered, and keeps its identity as long as the ref
  // does.
  const read = useCallback(() => fetchClientTelegramLinked(auth.current, auth.current.userId), [auth]);
  return useLoaded(enabled ? read : null, useSyncExternalStore(switchings.subscribe, switchings.get));
}

function statusOf({ value, failed }: Loaded<boolean>): TelegramLinkStatus {
  // Comes first: a failed read that left no value would otherwise look as if it were still
  // loading.
  if (failed) return 'load-error';
  if (value === undefined) return 'loading';
  return value ? 'on' : 'off';
}
