import { useClientWrite } from '@/client-app/data/useClientWrite';
import { formatDayMonth } from '@/core/dates/dateTexts';
import { nowInstant } from '@/core/dates/instant';
import { toLocalDateFromIso } from '@/core/dates/localDate';
import type { Gender } from '@/model/records/client';
import type { Instant } from '@/model/records/values';
import { type PastHistory, rpcCopyPastHistory } from '@/persistence/client/myPastHistory';
import { Button } from '@/ui/controls/Button';
import { useConfirm } from '@/ui/dialogs/useConfirm';
import { LinkRow } from '@/ui/layout/LinkRow';
import { Callout } from '@/ui/notices/Callout';
import { ProfileSubPage } from './ProfileSubPage';

interface PastCoachScreenProps {
  readonly history: PastHistory;
  readonly gender: Gender | undefined;
  readonly onCopied: (at: Instant) => void;
  readonly onBack: () => void;
}

export function PastCoachRow({ history, onOpen }: { readonly history: PastHistory; readonly onOpen: () => void }) {
  return (
    <LinkRow
      icon="clock"
      tone="neutral"
      title={history.coachName ? `У прежнего тренера: ${history.coachName}` : 'У прежнего тренера'}
      note={pastCoachEndText(history)}
      testId="client-past-coach-row"
      onClick={onOpen}
    />
  );
}

/** What the client did with a former coach, to read and to hand to the present one. */
export function PastCoachScreen({ history, onCopied, onBack }: PastCoachScreenProps) {
  return (
    <ProfileSubPage
      title={history.coachName || 'Тренер'}
      subtitle="У прежнего тренера"
      testId="client-past-coach"
      onBack={onBack}
    >
      <p className="muted">{pastCoachEndText(history)}. Здесь всё только для просмотра.</p>
      <HistoryCopy history={history} onCopied={onCopied} />
    </ProfileSubPage>
  );
}

function HistoryCopy({ history, onCopied }: Pick<PastCoachScreenProps, 'history' | 'onCopied'>) {
  const write = useClientWrite();
  const { ask, dialog } = useConfirm();
  if (history.historyCopiedAt) {
    return (
      <Callout tone="success" testId="client-past-copied">
        История передана нынешнему тренеру {formatDayMonth(toLocalDateFromIso(history.historyCopiedAt))}.
      </Callout>
    );
  }

  const copy = () =>
    write.run({
      failureText: 'Историю передать не получилось. Проверьте интернет и попробуйте ещё раз.',
      send: (session) => rpcCopyPastHistory(history.linkId, session).then(() => onCopied(nowInstant())),
    });
  const askToCopy = () =>
    ask({
      title: 'Передать историю нынешнему тренеру?',
      message: 'Ваш нынешний тренер увидит эти тренировки с подходами, замеры и анализы состава тела.',
      warning: 'Договоры, оплаты и заметки прежнего тренера не передаются. У прежнего тренера всё останется как было.',
      confirmLabel: 'Передать',
      onConfirm: copy,
    });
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

function pastCoachEndText({ reason, endedAt }: PastHistory): string {
  const how = reason === 'lost' ? 'Связь прервалась' : 'Вы перешли к другому тренеру';
  return `${how} ${formatDayMonth(toLocalDateFromIso(endedAt))}`;
}
