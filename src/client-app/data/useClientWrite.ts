import { useRef, useState } from 'react';
import { useAuthSessionRef } from '@/core/auth/authContext';
import type { AuthSession } from '@/core/auth/authSession';
import { notifyCoach } from '@/persistence/client/coachNotices';
import { useSaveTracker } from './saveTracker';

export interface Write {
  /** Tells which button is busy. */
  readonly key?: string;
  readonly failureText: string | ((error: unknown) => string);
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
  const [busyKey, setBusyKey] = useState<string | null>(null);
  const [error, setError] = useState<string | null>(null);
  // A second tap can come before the button is redrawn as disabled.
  const running = useRef(false);

  async function run({ key = '', failureText, untracked, send }: Write): Promise<boolean> {
    if (running.current) return false;
    running.current = true;
    setBusyKey(key);
    setError(null);
    try {
      const write = () => send(sessionRef.current);
      await (untracked ? write() : track(write));
      return true;
    } catch (failure) {
      setError(typeof failureText === 'string' ? failureText : failureText(failure));
      return false;
    } finally {
      running.current = false;
      setBusyKey(null);
    }
  }

  return { busy: busyKey !== null, busyKey, error, clearError: () => setError(null), run };
}

/** Gives the function that sends the coach one line in Telegram. */
export function useTellCoach(coachUserId: string): (line: string) => void {
  const sessionRef = useAuthSessionRef();
  return (line) => notifyCoach(coachUserId, sessionRef.current.accessToken, [line]);
}
