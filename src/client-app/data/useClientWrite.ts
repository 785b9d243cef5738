import { useState } from 'react';
import { useAuthSessionRef } from '@/core/auth/authContext';
import type { AuthSession } from '@/core/auth/authSession';
import { notifyCoach } from '@/persistence/client/coachNotices';
import { type FailureText, useSaving } from '@/ui/forms/useSaving';
import { useSaveTracker } from './saveTracker';

export interface Write {
  /** Tells which button is busy. */
  readonly key?: string;
  readonly failureText: FailureText;
  /** Without the save mark, and without holding back the background refresh. */
  readonly untracked?: boolean;
  /** Sends the change and, once the server has it, puts it into the bundle. */
  readonly send: (session: AuthSession) => Promise<unknown>;
}

export interface ClientWrite {
  readonly busy: boolean;
  /** The key of the write that is under way. */
  readonly busyKey: string | null;
  /** Of the last write, until the next one starts. */
  readonly error: string | null;
  clearError(): void;
  /** Never fails. False when the write failed, or did not start because another one is under way. */
  run(write: Write): Promise<boolean>;
}

/** One tracked write at a time, with the state of its button and its line of failure. */
export function useClientWrite(): ClientWrite {
  const { track } = useSaveTracker();
  const sessionRef = useAuthSessionRef();
  const { saving, error, setError, save } = useSaving();
  const [lastKey, setLastKey] = useState('');

  function run({ key = '', failureText, untracked, send }: Write): Promise<boolean> {
    return save(() => {
      setLastKey(key);
      const write = () => send(sessionRef.current);
      return untracked ? write() : track(write);
    }, failureText);
  }

  return { busy: saving, busyKey: saving ? lastKey : null, error, clearError: () => setError(null), run };
}

/** Gives the function that sends the coach one line in Telegram. */
export function useTellCoach(coachUserId: string): (line: string) => void {
  const sessionRef = useAuthSessionRef();
  return (line) => notifyCoach(coachUserId, sessionRef.current.accessToken, [line]);
}
