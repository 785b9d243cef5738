/*
 * Runs one cancellable request at a time and exposes its progress as state. `send` starts it,
 * `settle` records the answer or the failure and passes an answer on, and `cancel` returns to
 * idle. The abort controller in the ref marks the request in progress.
 */
import { useEffect, useRef, useState } from 'react';
import { useAuthSessionRef } from '@/core/auth/authContext';
import { getPublicAppOrigin } from '@/core/config/buildSettings';
import { VoiceApiError } from '@/persistence/voice/voiceRequest';

type VoiceRequestState<Answer> =
  | { readonly phase: 'idle' | 'waiting' }
  | { readonly phase: 'answered'; readonly answer: Answer }
  | { readonly phase: 'failed'; readonly message: string };

type Send<Answer> = (accessToken: string, signal: AbortSignal, baseUrl: string) => Promise<Answer>;

/** One request to a voice function at a time. The answer to one that was called off is dropped. */
export function useVoiceRequest<Answer>(onAnswer: (answer: Answer) => void) {
  const auth = useAuthSessionRef();
  const [state, setState] = useState<VoiceRequestState<Answer>>({ phase: 'idle' });
  const running = useRef<AbortController | null>(null);
  useEffect(() => () => running.current?.abort(), []);

  function send(request: Send<Answer>) {
    // A second call during a request is dropped, not queued; `cancel` must come first to replace
    // it.
    if (running.current) return;
    const handle = new AbortController();
    running.current = handle;
    setState({ phase: 'waiting' });
    const settle = (outcome: VoiceRequestState<Answer>) => {
      // Cancelling also tends to reject the promise, and this check keeps that from showing as a
      // failure.
      if (handle.signal.aborted) return;
      // Cleared before `onAnswer`, so the callback can already send the next request through this
      // same hook.
      running.current = null;
      setState(outcome);
      if (outcome.phase === 'answered') onAnswer(outcome.answer);
    };
    // Token and address are read on each send. Only a `VoiceApiError` shows its own message; other
    // errors get a general text.
    request(auth.current.accessToken, handle.signal, getPublicAppOrigin()).then(
      (answer) => settle({ phase: 'answered', answer }),
      (error) =>
        settle({ phase: 'failed', message: error instanceof VoiceApiError ? error.message : 'Неизвестная ошибка' }),
    );
  }

  function cancel() {
    running.current?.abort();
    running.current = null;
    setState({ phase: 'idle' });
  }

  return { state, send, cancel };
}
