/*
 * Takes the coach from recording to result on one page. The voice chain is held here, above both
 * views: Recorder shows until the recording is ready, then VoiceResult takes over with the same
 * chain, so its state outlasts the switch. The way back to a running workout is worked out once
 * and goes to the header and the result.
 */
import { byId } from '@/model/slices/sliceIndex';
import { useAppSelector } from '@/state/store/storeHooks';
import { classNames } from '@/ui/classNames';
import { Button } from '@/ui/controls/Button';
import { Icon } from '@/ui/icons/Icon';
import { Page, PageHeader } from '@/ui/layout/Page';
import { useCoachNavigation } from '@/ui/navigation/coachNavigation';
import { Callout } from '@/ui/notices/Callout';
import { formatRecordingTime, VOICE_RECORDING_LIMIT_MS } from './useRecording';
import { useVoiceChain, type VoiceChain } from './useVoiceChain';
import { VoiceResult, Waiting } from './VoiceResult';
import { canRecordVoice } from './voiceRecorder';
import './VoicePage.css';

/**
 * With the 2 minutes that the hint names, it appears from 1:45 on. The hint's text is written out
 * in Recorder, so it has to change together with the limit.
 */
const WARN_BEFORE_LIMIT_MS = 15_000;

/** Spoken commands: a set, a question about a client or the day, the start and the end of a workout. */
export function VoicePage() {
  const chain = useVoiceChain();
  const { onStartWorkoutSession } = useCoachNavigation();
  const active = useAppSelector((state) => byId(state.sessions).get(state.activeWorkoutSessionId ?? ''));
  // The stored id alone isn't enough: the session must exist and still be planned. Once it is done
  // this is undefined, and both buttons back go with it.
  const backToWorkout = active?.status === 'planned' ? () => onStartWorkoutSession(active.id) : undefined;
  const back = backToWorkout && (
    <Button variant="secondary" size="sm" data-testid="voice-back-to-workout-btn" onClick={backToWorkout}>
      К тренировке
    </Button>
  );
  return (
    <Page narrow data-testid="voice-page">
      <PageHeader title="Голос" actions={back} />
      {chain.recording.phase === 'ready' ? (
        <VoiceResult chain={chain} onBackToWorkout={backToWorkout} />
      ) : (
        <Recorder recording={chain.recording} />
      )}
    </Page>
  );
}

function Recorder({ recording }: Pick<VoiceChain, 'recording'>) {
  const { phase, elapsedMs } = recording;
  // Checked before any phase, so a device that can't record never gets a start button.
  if (!canRecordVoice()) {
    return (
      <Callout tone="warning">
        Запись недоступна — MediaRecorder или getUserMedia не поддерживаются на этом устройстве.
      </Callout>
    );
  }
  if (phase === 'requesting') return <Waiting text="Запрашиваем доступ к микрофону…" />;
  if (phase === 'stopping') return <Waiting text="Завершаем запись…" />;
  if (phase === 'error') {
    return (
      <>
        <Callout tone="danger">{recording.error}</Callout>
        <Button size="lg" data-testid="voice-record-btn" onClick={recording.reset}>
          Попробовать снова
        </Button>
      </>
    );
  }
  // The phases with a view of their own have returned by now; any other than 'recording' gets the
  // start button.
  const running = phase === 'recording';
  return (
    <div className={classNames('voice-recorder', running && 'voice-recorder--running')}>
      <span className="voice-recorder__sign">
        <Icon name="voice" size={56} />
      </span>
      {running ? (
        <>
          <p className="voice-recorder__timer" aria-live="polite" data-testid="voice-timer">
            ⏺ {formatRecordingTime(elapsedMs)}
            {elapsedMs >= VOICE_RECORDING_LIMIT_MS - WARN_BEFORE_LIMIT_MS && ' (лимит 2 мин)'}
          </p>
          <Button variant="danger" size="lg" data-testid="voice-stop-btn" onClick={recording.stop}>
            Остановить
          </Button>
        </>
      ) : (
        <>
          <p className="muted">Нажмите кнопку, чтобы начать запись</p>
          <Button size="lg" data-testid="voice-record-btn" onClick={recording.start}>
            Начать запись
          </Button>
        </>
      )}
    </div>
  );
}
