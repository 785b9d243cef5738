/*
 * Follows a recording through three stages: speech to text, text to command, command to outcome.
 * VoiceResult draws the first and CommandPart the other two; both read their stage from the chain
 * and call back into it, holding no state of their own. A command runs after the coach confirms it
 * on the card, and its outcome then replaces the card. Starting over is possible except while an
 * answer is awaited.
 */
import { copyText } from '@/core/text/copyText';
import type { VoiceOrder } from '@/model/workouts/voice/voiceCommand';
import { useGetAppState } from '@/state/store/storeHooks';
import { Button } from '@/ui/controls/Button';
import { Card } from '@/ui/controls/Card';
import { Callout } from '@/ui/notices/Callout';
import { spokenSessionOverlap } from './executeVoiceCommand';
import type { VoiceChain } from './useVoiceChain';
import { VoiceCommandCard } from './VoiceCommandCard';
import './VoiceResult.css';

/**
 * Types left out get no test id: the lookup gives undefined and React omits the attribute.
 */
const RESULT_TEST_IDS: Readonly<Partial<Record<VoiceOrder['type'], string>>> = {
  QUERY_CLIENT: 'voice-query-result',
  QUERY_TODAY: 'voice-today-result',
  CREATE_SESSION: 'voice-create-session-result',
  END_SESSION: 'voice-end-session-result',
};

interface VoiceResultProps {
  readonly chain: VoiceChain;
  /** Absent while no workout is running. */
  readonly onBackToWorkout: (() => void) | undefined;
}

/** What has become of a finished recording. */
export function VoiceResult({ chain, onBackToWorkout }: VoiceResultProps) {
  // An outcome removes the buttons to copy and to recognise again, so the text can't be replaced
  // from here under a command that was already tried.
  const { transcription, parsing, outcome } = chain;
  return (
    <>
      {transcription.phase === 'idle' && <Waiting text="Слушаю…" />}
      {transcription.phase === 'waiting' && (
        <Waiting text="Распознаю…" cancel={['voice-cancel-stt-btn', chain.cancelTranscription]} />
      )}
      {transcription.phase === 'failed' && (
        <Callout tone="danger" action={smallButton('Повторить', 'voice-retry-stt-btn', chain.transcribeAgain)}>
          <span data-testid="voice-stt-error">{transcription.message}</span>
        </Callout>
      )}
      {transcription.phase === 'answered' && (
        <>
          <section className="card card--section" aria-label="Распознанный текст">
            <p className="voice-transcript" data-testid="voice-transcript">
              {transcription.answer.text}
            </p>
            {!outcome && (
              <div className="row row--wrap">
                {smallButton('Скопировать текст', 'voice-copy-btn', () => copyText(transcription.answer.text))}
                {smallButton('Распознать повторно', 'voice-retry-stt-btn', chain.transcribeAgain)}
              </div>
            )}
          </section>
          <CommandPart chain={chain} transcript={transcription.answer.text} onBackToWorkout={onBackToWorkout} />
        </>
      )}
      <Button
        variant="ghost"
        disabled={transcription.phase === 'waiting' || parsing.phase === 'waiting'}
        data-testid="voice-delete-btn"
        onClick={chain.startOver}
      >
        Удалить и записать заново
      </Button>
    </>
  );
}

function CommandPart({ chain, transcript, onBackToWorkout }: VoiceResultProps & { readonly transcript: string }) {
  const { parsing, outcome, cancelCommand } = chain;
  // Called below while the card is drawn, so its overlap warning rests on the state at that
  // render.
  const getState = useGetAppState();
  // Shared by the clarification and the failed run. While parsing is awaited cancelCommand is
  // offered too, under another test id.
  const cancel = smallButton('Отмена', 'voice-cancel-cmd-btn', cancelCommand);
  if (parsing.phase === 'waiting') {
    return (
      <Waiting text="Анализирую…" testId="voice-parsing-status" cancel={['voice-cancel-parse-btn', cancelCommand]} />
    );
  }
  // Retrying parses the same transcript again, without another speech recognition.
  if (parsing.phase === 'failed') {
    return (
      <Callout tone="danger" action={smallButton('Повторить', 'voice-retry-parse-btn', () => chain.parse(transcript))}>
        <span data-testid="voice-parse-error">{parsing.message}</span>
      </Callout>
    );
  }
  // Before parsing starts there is nothing to draw; past this line parsing.answer is there to
  // read.
  if (parsing.phase !== 'answered') return null;

  const { command } = parsing.answer;
  // Such a command doesn't reach the card, so it can't be confirmed. Using || rather than ?? gives
  // the general text for an empty reason as well as a missing one.
  if (command.needsClarification) {
    return (
      <Callout tone="warning" action={cancel}>
        <span data-testid="voice-clarification-msg">{command.clarificationReason || 'Уточните команду'}</span>
      </Callout>
    );
  }
  // No outcome means not yet run. chain.run takes the whole parsing answer, not the command alone.
  if (!outcome) {
    return (
      <VoiceCommandCard
        command={command}
        warning={spokenSessionOverlap(command, getState())}
        onConfirm={() => chain.run(parsing.answer)}
        onCancel={cancelCommand}
      />
    );
  }
  if (!outcome.ok) {
    return (
      <Callout tone="danger" testId="voice-execution-failed" action={cancel}>
        <span data-testid="voice-execution-error-msg">{outcome.message}</span>
      </Callout>
    );
  }
  // After a set the coach may go back to the workout or record another; other commands, and a set
  // with no workout to return to, leave just the recording button.
  const addedSet = command.type === 'ADD_WORKOUT_SET';
  return (
    <Card variant="section" padding="lg" className="next-session--hero" data-testid="voice-command-executed">
      <p className="voice-answer" role="status" data-testid={RESULT_TEST_IDS[command.type]}>
        {outcome.message}
      </p>
      {addedSet && onBackToWorkout && (
        <Button size="lg" data-testid="voice-back-to-workout-after-btn" onClick={onBackToWorkout}>
          Вернуться к тренировке
        </Button>
      )}
      <Button variant="secondary" size="lg" data-testid="voice-record-more-btn" onClick={chain.startOver}>
        {addedSet ? 'Записать ещё' : 'Записать команду ещё'}
      </Button>
    </Card>
  );
}

interface WaitingProps {
  readonly text: string;
  readonly testId?: string;
  /**
   * Spread as the last two arguments of smallButton, so the order must match its parameters.
   */
  readonly cancel?: readonly [testId: string, onCancel: () => void];
}

export function Waiting({ text, testId, cancel }: WaitingProps) {
  return (
    <Card className="voice-waiting">
      <p role="status" data-testid={testId}>
        {text}
      </p>
      {cancel && smallButton('Отменить', ...cancel)}
    </Card>
  );
}

/**
 * The unknown result admits handlers that return something, and the inner arrow keeps the click
 * event from reaching them as an argument.
 */
function smallButton(label: string, testId: string, onClick: () => unknown) {
  return (
    <Button variant="secondary" size="sm" data-testid={testId} onClick={() => onClick()}>
      {label}
    </Button>
  );
}
