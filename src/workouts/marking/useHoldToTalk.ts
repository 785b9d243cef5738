/*
 * Runs one voice entry from the press of a button to the numbers of a set. A press starts the
 * recorder, whose phases and finished clip come back through callbacks; the clip is transcribed,
 * parsed and handed to `onPhrase`. What the button shows is React state, while the recorder, its
 * phase and the hold are refs, because the callbacks and handlers need their present values
 * between renders. A recorder is made on mount and cleaned up on unmount.
 */
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { getPublicAppOrigin } from '@/core/config/buildSettings';
import { parseVoiceSetPhrase, type VoicePhrase, voicePhraseLabel } from '@/model/workouts/voice/voiceSetPhrase';
import {
  TranscriptionApiError,
  type TranscriptionErrorCode,
  transcribeAudio,
} from '@/persistence/voice/transcribeAudio';
import {
  browserRecorderPlatform,
  type RecorderPhase,
  type RecordingResult,
  VoiceRecorder,
} from '@/workouts/voice/voiceRecorder';

const SHORTEST_HOLD_MS = 400;
/** Both float over the tiles of the exercise, so neither may stay. What was heard can be taken back for longer. */
const SHOWN_MS = { heard: 15_000, problem: 5000 };
const HOLD_TEXT = 'Держите кнопку, пока говорите';

/**
 * A code that isn't listed falls through to the general text in takeClip.
 */
const FAILURE_TEXTS: Readonly<Partial<Record<TranscriptionErrorCode, string>>> = {
  NETWORK_ERROR: 'Нет сети — внесите клавиатурой',
  TIMEOUT: 'Сервис не ответил — скажите ещё раз',
  VOICE_LIMIT: 'На сегодня голосом внесено 300 фраз — дальше клавиатурой',
  VOICE_UNAVAILABLE: 'Голос сейчас недоступен — внесите клавиатурой',
  UNAUTHORIZED: 'Войдите в аккаунт заново',
  QUOTA_EXCEEDED: 'Сервис занят — скажите ещё раз через минуту',
};

export type TalkState =
  | { readonly kind: 'idle' | 'recording' | 'busy' }
  | { readonly kind: 'heard'; readonly text: string; readonly label: string; readonly undo: () => void }
  | { readonly kind: 'problem'; readonly text: string };

export interface HoldToTalkOptions {
  /** Applies the phrase at once, and gives what takes it back. */
  readonly onPhrase: (phrase: VoicePhrase) => () => void;
  /**
   * A function, so that the token is read when the clip is sent and not when the hook renders.
   */
  readonly accessToken: () => string | undefined;
}

/** Records while the button is held, then turns the words into the numbers of a set. */
export function useHoldToTalk({ onPhrase, accessToken }: HoldToTalkOptions) {
  const [state, setState] = useState<TalkState>({ kind: 'idle' });
  const recorder = useRef<VoiceRecorder | null>(null);
  const phase = useRef<RecorderPhase | null>(null);
  // `cancelled` means that the button was let go before recording began; `since` is the time of
  // the press.
  const hold = useRef({ held: false, cancelled: false, since: 0 });
  const complain = (text: string) => setState({ kind: 'problem', text });

  const takePhase = useEffectEvent((next: RecorderPhase) => {
    // The phase before an error tells a refused microphone from a recording that failed later.
    const before = phase.current;
    phase.current = next;
    if (next === 'recording' && hold.current.held) setState({ kind: 'recording' });
    else if (next === 'recording') {
      // Let go while the browser was still asking for the microphone.
      recorder.current?.stop();
      // The clip that this stop may still deliver is dropped by takeClip, since release() has set
      // `cancelled`, so the hint stays.
      complain(HOLD_TEXT);
    } else if (next === 'error' && before === 'requesting') {
      complain('Нет доступа к микрофону — разрешите его в настройках');
    } else if (next === 'error') {
      // A hold that was too short gets the hint on how to use the button, not a report of failure.
      const tooShort = hold.current.cancelled || Date.now() - hold.current.since < SHORTEST_HOLD_MS;
      complain(tooShort ? HOLD_TEXT : 'Запись не получилась');
    }
  });

  const takeWords = useEffectEvent((words: string) => {
    // Drops the full stop or other closing marks that would otherwise reach the parser: «80 на 8.»
    // becomes «80 на 8».
    const text = words.trim().replace(/[.!?…]+$/, '');
    const phrase = parseVoiceSetPhrase(text);
    // The phrase is applied here, and the function that takes it back lives in the state, so it is
    // gone once the message is.
    if (phrase) setState({ kind: 'heard', text, label: voicePhraseLabel(phrase), undo: onPhrase(phrase) });
    else complain(text ? `Не разобрал «${text}»` : 'Ничего не услышал');
  });

  const takeClip = useEffectEvent(async ({ audio, mimeType }: RecordingResult, gone: AbortSignal) => {
    if (hold.current.cancelled) return;
    if (Date.now() - hold.current.since < SHORTEST_HOLD_MS) return complain(HOLD_TEXT);
    setState({ kind: 'busy' });
    try {
      const { text } = await transcribeAudio(audio, mimeType, accessToken(), undefined, getPublicAppOrigin());
      // After an unmount the words are dropped, so they can't change a set from a screen that has
      // closed.
      if (!gone.aborted) takeWords(text);
    } catch (error) {
      complain((error instanceof TranscriptionApiError && FAILURE_TEXTS[error.code]) || 'Не получилось распознать');
    }
  });

  useEffect(() => {
    const life = new AbortController();
    const made = new VoiceRecorder(browserRecorderPlatform(), {
      onPhase: (next) => takePhase(next),
      onResult: (clip) => void takeClip(clip, life.signal),
      // The phase that follows tells which of the two failures it was.
      onError: () => {},
    });
    recorder.current = made;
    return () => {
      life.abort();
      made.cleanup();
    };
  }, []);

  useEffect(() => {
    if (state.kind !== 'heard' && state.kind !== 'problem') return undefined;
    // Each message is a new object, so even the same text shown twice starts its full time again.
    const timer = setTimeout(() => setState({ kind: 'idle' }), SHOWN_MS[state.kind]);
    return () => clearTimeout(timer);
  }, [state]);

  return {
    state,
    press() {
      // While a clip is being finished or transcribed a press is ignored; it would overwrite the
      // `hold` that takeClip checks for that clip.
      if (phase.current === 'stopping' || state.kind === 'busy') return;
      hold.current = { held: true, cancelled: false, since: Date.now() };
      void recorder.current?.start();
    },
    release() {
      // A second release for the same press does nothing.
      if (!hold.current.held) return;
      hold.current.held = false;
      if (phase.current === 'recording') recorder.current?.stop();
      else hold.current.cancelled = true;
    },
    undo() {
      if (state.kind === 'heard') state.undo();
      setState({ kind: 'idle' });
    },
  };
}
