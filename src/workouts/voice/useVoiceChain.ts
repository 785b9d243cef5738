/*
 * Links recording, transcription, parsing and execution into one chain, where the callback of each
 * step sends the next request. A parsed command runs by itself only if it is clear and its type
 * allows that; otherwise the answer stays in the parsing state for the screen to pass to `run`.
 * New audio cancels the command in progress.
 */
import { useRef, useState } from 'react';
import { shouldAutoExecute } from '@/model/workouts/voice/voiceCommand';
import { parseVoiceCommand, type VoiceCommandAnswer } from '@/persistence/voice/parseVoiceCommand';
import { type TranscriptionResult, transcribeAudio } from '@/persistence/voice/transcribeAudio';
import { useAppActions, useGetAppState } from '@/state/store/storeHooks';
import { useCoachNavigation } from '@/ui/navigation/coachNavigation';
import { type CommandExecutionResult, executeVoiceCommand } from './executeVoiceCommand';
import { useRecording } from './useRecording';
import { useVoiceRequest } from './useVoiceRequest';
import type { RecordingResult } from './voiceRecorder';

export type VoiceChain = ReturnType<typeof useVoiceChain>;

/** From the recording to its text, to a command, to its result; each step starts the next by itself. */
export function useVoiceChain() {
  const actions = useAppActions();
  const getState = useGetAppState();
  const { onNavigateToClient, onStartWorkoutSession } = useCoachNavigation();
  const [outcome, setOutcome] = useState<CommandExecutionResult | null>(null);
  // Request ids of commands that succeeded. A ref is up to date at once, so a second call before
  // the next render is stopped too.
  const executed = useRef(new Set<string>());

  const recording = useRecording(transcribe);
  const transcription = useVoiceRequest<TranscriptionResult>(({ text }) => parse(text));
  const parsing = useVoiceRequest<VoiceCommandAnswer>((answer) => {
    const { command } = answer;
    if (!command.needsClarification && shouldAutoExecute(command.type, 'general')) run(answer);
  });

  function transcribe({ audio, mimeType }: RecordingResult) {
    // A command from the previous clip must not arrive and run while the new one is being
    // transcribed.
    cancelCommand();
    transcription.send((...call) => transcribeAudio(audio, mimeType, ...call));
  }

  function parse(text: string) {
    parsing.send((...call) => parseVoiceCommand(text, ...call));
  }

  function run({ command, requestId }: VoiceCommandAnswer) {
    if (command.needsClarification || executed.current.has(requestId)) return;
    // State is read at this moment, not at render, because the requests took time and it may have
    // changed meanwhile.
    const result = executeVoiceCommand(command, { appState: getState(), actions, now: new Date() });
    setOutcome(result);
    if (!result.ok) return;
    // Marked only after success, so a refused command can be run again with the same answer.
    executed.current.add(requestId);
    if (result.clientId) onNavigateToClient(result.clientId);
    if (result.sessionId) onStartWorkoutSession(result.sessionId);
  }

  function cancelCommand() {
    parsing.cancel();
    setOutcome(null);
  }

  return {
    recording,
    transcription: transcription.state,
    parsing: parsing.state,
    outcome,
    parse,
    run,
    cancelCommand,
    cancelTranscription: transcription.cancel,
    transcribeAgain: () => recording.clip && transcribe(recording.clip),
    startOver() {
      // Pending requests are called off before the clip is reset, so no late answer brings the old
      // command back.
      cancelCommand();
      transcription.cancel();
      recording.reset();
    },
  };
}
