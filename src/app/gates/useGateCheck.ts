import { useEffect, useEffectEvent, useState } from 'react';
import { useAuthActions } from '@/core/auth/authContext';
import { httpStatusOf } from '@/core/rest/failureKinds';

interface GateCheck<Answer> {
  ask(): Promise<Answer>;
  onAnswer(answer: Answer): void;
  onFailure(error: unknown): void;
  /**
   * Whether the user has passed this gate before. He then keeps working whatever happens to the check; anybody else
   * is signed out when the server refuses his session.
   */
  isRemembered(): boolean;
}

/** Runs a gate's check when the gate opens, and gives the way to run it again. An overtaken answer changes nothing. */
export function useGateCheck<Answer>(check: GateCheck<Answer>): () => void {
  const { signOut } = useAuthActions();
  const [run, setRun] = useState({});
  const ask = useEffectEvent(check.ask);
  const onAnswer = useEffectEvent(check.onAnswer);
  const onFailure = useEffectEvent((error: unknown) => {
    if (httpStatusOf(error) === 401 && !check.isRemembered()) signOut();
    else check.onFailure(error);
  });

  useEffect(() => {
    let current: object | null = run;
    ask().then(
      (answer) => current && onAnswer(answer),
      (error: unknown) => current && onFailure(error),
    );
    return () => {
      current = null;
    };
  }, [run]);

  return () => setRun({});
}
