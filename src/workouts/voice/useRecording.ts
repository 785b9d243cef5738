/*
 * Wraps the voice recorder in React state, so the screen can show its phase, elapsed time, last
 * clip and error. One recorder is made on mount and cleaned up on unmount; its callbacks feed the
 * state, and each finished clip also goes to the caller. While the phase is `recording`, a timer
 * counts and enforces the limit.
 */
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { pad2 } from '@/core/text/numbers';
import { browserRecorderPlatform, type RecorderPhase, type RecordingResult, VoiceRecorder } from './voiceRecorder';

export const VOICE_RECORDING_LIMIT_MS = 120_000;
const TICK_MS = 200;

/** One clip at a time for the voice screen. A recording stops by itself at the limit. */
export function useRecording(onClip: (clip: RecordingResult) => void) {
  const recorder = useRef<VoiceRecorder | null>(null);
  const [phase, setPhase] = useState<RecorderPhase | 'idle'>('idle');
  const [clip, setClip] = useState<RecordingResult | null>(null);
  const [error, setError] = useState('');
  const [elapsedMs, setElapsedMs] = useState(0);

  // The recorder keeps the callbacks it was built with, so this effect event lets it reach the
  // `onClip` of the latest render without being rebuilt.
  const takeClip = useEffectEvent((result: RecordingResult) => {
    setClip(result);
    onClip(result);
  });

  useEffect(() => {
    const made = new VoiceRecorder(browserRecorderPlatform(), {
      onPhase: setPhase,
      onResult: (result) => takeClip(result),
      onError: setError,
    });
    recorder.current = made;
    return () => made.cleanup();
  }, []);

  useEffect(() => {
    if (phase !== 'recording') return;
    const startedAt = Date.now();
    const timer = setInterval(() => {
      setElapsedMs(Date.now() - startedAt);
      // Checked once per tick, so the stop may come slightly after 120 seconds. Further ticks are
      // harmless, as the recorder ignores a repeated stop.
      if (Date.now() - startedAt >= VOICE_RECORDING_LIMIT_MS) recorder.current?.stop();
    }, TICK_MS);
    return () => {
      clearInterval(timer);
      setElapsedMs(0);
    };
  }, [phase]);

  return {
    phase,
    clip,
    error,
    elapsedMs,
    start: () => void recorder.current?.start(),
    stop: () => recorder.current?.stop(),
    reset() {
      // The playback address is released together with dropping the clip that refers to it.
      recorder.current?.revokeResult();
      setPhase('idle');
      setClip(null);
    },
  };
}

/** «01:05.4» */
export function formatRecordingTime(ms: number): string {
  // Tenths are cut, not rounded: 65,480 ms gives 65 whole seconds, shown as 01:05, and the
  // remaining 480 ms give .4.
  const seconds = Math.floor(ms / 1000);
  return `${pad2(Math.floor(seconds / 60))}:${pad2(seconds % 60)}.${Math.floor((ms % 1000) / 100)}`;
}
