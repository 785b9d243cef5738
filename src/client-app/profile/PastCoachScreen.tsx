/*
 * Presents the history with a former coach as a read-only page: workouts, body composition
 * analyses and measurements, plus a button that hands it all to the present coach. One workout can
 * be opened in place of the whole page, and coming back restores the list as it was. Two facts in
 * `history` steer the layout: whether the coach deleted the card and whether the history was
 * already copied. The copy itself goes through a confirmation, then a server call, then
 * `onCopied`, which tells the owner of `history` the time.
 */
import { useState } from 'react';
import { ClientBodyCompositionScreen } from '@/client-app/body/ClientBodyCompositionScreen';
import { ClientMeasurementsCard } from '@/client-app/body/ClientMeasurementsCard';
import { closedFailure } from '@/client-app/data/closedFailure';
import { useClientWrite } from '@/client-app/data/useClientWrite';
import { SubPage } from '@/client-app/shell/SubPage';
import { useSubScreens } from '@/client-app/shell/useSubScreens';
import { formatPastDate } from '@/core/dates/dateTexts';
import { nowInstant } from '@/core/dates/instant';
import { toLocalDateFromIso } from '@/core/dates/localDate';
import { useToday } from '@/core/dates/useClock';
import { clientBodyAnalyses } from '@/model/body/bodyRecords';
import type { WorkoutListItem } from '@/model/client-app/workoutLists';
import type { Gender } from '@/model/records/client';
import type { Instant, LocalDate } from '@/model/records/values';
import { NONE } from '@/model/slices/sliceIndex';
import { type PastHistory, rpcCopyPastHistory } from '@/persistence/client/myPastHistory';
import { Button } from '@/ui/controls/Button';
import { useConfirm } from '@/ui/dialogs/useConfirm';
import { Callout } from '@/ui/notices/Callout';
import { pastCoachEndText } from './PastCoachRow';
import { PastWorkoutScreen, PastWorkouts } from './PastWorkouts';

interface PastCoachScreenProps {
  readonly history: PastHistory;
  readonly gender: Gender | undefined;
  /**
   * Gets the device's time at success, not a time returned by the server.
   */
  readonly onCopied: (at: Instant) => void;
  readonly onBack: () => void;
}

/** What the client did with a former coach, to read and to hand to the present one. */
export function PastCoachScreen({ history, gender, onCopied, onBack }: PastCoachScreenProps) {
  const today = useToday();
  const workout = useSubScreens<WorkoutListItem>();
  // Kept here and not in PastWorkouts, which unmounts while a single workout is open. Otherwise an
  // expanded list would fold up again on the way back.
  const [showsAll, setShowsAll] = useState(false);
  // Has to stay below all the hooks, since React needs the same hooks to run on every render.
  if (workout.view) return <PastWorkoutScreen history={history} item={workout.view} onBack={workout.back} />;

  // The copy block disappears only when the card is deleted and nothing was copied. A copy made
  // before the deletion still shows its notice, while the lists give way to the callout about the
  // deletion. The promise that everything is read-only is also dropped then, as there is nothing
  // left to read.
  return (
    <SubPage
      title={history.coachName || 'Тренер'}
      subtitle="У прежнего тренера"
      testId="client-past-coach"
      onBack={onBack}
    >
      <p className="muted">
        {pastCoachEndText(history, today)}. {!history.cardDeleted && 'Здесь всё только для просмотра.'}
      </p>
      {(history.historyCopiedAt || !history.cardDeleted) && (
        <HistoryCopy history={history} today={today} onCopied={onCopied} />
      )}
      {history.cardDeleted ? (
        <Callout testId="client-past-deleted">
          Этот тренер удалил вашу карточку, и ваша история у него удалена вместе с ней.
        </Callout>
      ) : (
        <>
          <PastWorkouts
            history={history}
            showsAll={showsAll}
            onShowAll={() => setShowsAll(true)}
            onOpen={workout.open}
          />
          <ClientBodyCompositionScreen
            analyses={clientBodyAnalyses(history.bodyCompositionAnalyses, history.clientId)}
            goals={NONE}
            gender={gender}
            testId="client-past-bodycomp"
          />
          <ClientMeasurementsCard
            measurements={clientBodyAnalyses(history.bodyMeasurements, history.clientId)}
            gender={gender}
            testId="client-past-measure"
          />
        </>
      )}
    </SubPage>
  );
}

interface HistoryCopyProps extends Pick<PastCoachScreenProps, 'history' | 'onCopied'> {
  readonly today: LocalDate;
}

function HistoryCopy({ history, today, onCopied }: HistoryCopyProps) {
  const write = useClientWrite();
  const { ask, dialog } = useConfirm();
  // The success notice depends on the `history` prop alone, so it appears once the parent passes a
  // `historyCopiedAt`; nothing here remembers a finished copy. The hooks above run in both cases,
  // which keeps their order stable when the prop changes.
  if (history.historyCopiedAt) {
    return (
      <Callout tone="success" testId="client-past-copied">
        История передана нынешнему тренеру {formatPastDate(toLocalDateFromIso(history.historyCopiedAt), today)}.
      </Callout>
    );
  }

  const copy = () =>
    write.run({
      failureText: closedFailure('Историю передать не получилось. Проверьте интернет и попробуйте ещё раз.'),
      // `onCopied` is chained to the call, so a rejected copy never reports a time, and
      // `write.run` receives a promise that covers both steps.
      send: (session) => rpcCopyPastHistory(history.linkId, session).then(() => onCopied(nowInstant())),
    });
  // The button only opens this question; the call starts from `onConfirm`. The texts tell the
  // client what is and is not handed over, so they have to change together with what the copy
  // includes.
  const askToCopy = () =>
    ask({
      title: 'Передать историю нынешнему тренеру?',
      message:
        'Ваш нынешний тренер увидит эти тренировки с подходами, замеры и анализы состава тела, а также ваши травмы и заболевания.',
      warning: 'Договоры, оплаты и заметки прежнего тренера не передаются. У прежнего тренера всё останется как было.',
      confirmLabel: 'Передать',
      onConfirm: copy,
    });
  // `write.busy` disables the button while a copy is running, which keeps a second press from
  // starting another. `dialog` must stay in the output, because `ask` has nowhere to show its
  // question without it.
  return (
    <>
      <Button variant="secondary" disabled={write.busy} data-testid="client-past-copy-btn" onClick={askToCopy}>
        {write.busy ? 'Передаю…' : 'Передать историю нынешнему тренеру'}
      </Button>
      {write.error && <Callout tone="danger">{write.error}</Callout>}
      {dialog}
    </>
  );
}
