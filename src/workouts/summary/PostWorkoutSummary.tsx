/*
 * Shows the screen after a finished workout: records, the client's balance and money, load
 * streaks, follow-up actions and the next planned session. The outer component looks the session
 * up in the store and hands it to Summary, which derives the rest from the app state as it
 * renders. The client's own workouts load separately, so records can appear after the first
 * render. The next session shapes the bottom of the screen: one later today can be started from
 * the footer, one on another day leads to the calendar.
 */
import { useMemo } from 'react';
import { PostWorkoutRecords } from '@/body/progress/PostWorkoutRecords';
import { useToday } from '@/core/dates/useClock';
import { formatPlainRubles } from '@/model/money/amounts';
import { computeClientFinance } from '@/model/money/balance/clientFinance';
import { contractsOfClient } from '@/model/money/contracts/contractIndex';
import { usableBalanceLabel } from '@/model/money/sharing/usableSessionsLeft';
import { sessionRecordsSummary } from '@/model/progress/postWorkoutRecords';
import type { AppState } from '@/model/records/appState';
import type { Session } from '@/model/records/session';
import type { LocalDate } from '@/model/records/values';
import { nextPlannedSessionAfter } from '@/model/sessions/nextSessions';
import { byId } from '@/model/slices/sliceIndex';
import { loadInsights } from '@/model/workouts/review/loadInsights';
import { workDone } from '@/model/workouts/session/sessionSets';
import { DaySummaryCard } from '@/money/statistics/DaySummaryCard';
import { useAppSelector, useAppState } from '@/state/store/storeHooks';
import { Badge } from '@/ui/controls/Badge';
import { Button } from '@/ui/controls/Button';
import { IconButton } from '@/ui/controls/IconButton';
import { Icon } from '@/ui/icons/Icon';
import { ClientAvatar } from '@/ui/layout/ClientAvatar';
import { EmptyState } from '@/ui/layout/EmptyState';
import { useClientOwnWorkouts } from '@/workouts/progress/useClientOwnWorkouts';
import { usePersonName } from '@/workouts/screen/usePersonName';
import { WorkoutScreen } from '@/workouts/screen/WorkoutScreen';
import { LoadStreakList } from './LoadStreakList';
import { SummaryActions } from './SummaryActions';
import './PostWorkoutSummary.css';

const LABEL = 'Итоги тренировки';

interface PostWorkoutSummaryProps {
  readonly sessionId: string;
  readonly onClose: () => void;
  /**
   * Gets the id of the next session; without this callback the footer offers just the closing
   * button.
   */
  readonly onNextSession?: ((sessionId: string) => void) | undefined;
  readonly onOpenClient?: ((clientId: string) => void) | undefined;
  readonly onOpenCalendar?: ((date: LocalDate) => void) | undefined;
  readonly onOpenReview?: (() => void) | undefined;
}

/** Shown right after a client's session is finished. */
export function PostWorkoutSummary(props: PostWorkoutSummaryProps) {
  // The lookup stands apart from Summary because hooks can't follow a conditional return: Summary
  // calls its own with a session in hand. An unknown id ends on the error screen below, which can
  // still be closed.
  const session = useAppSelector((state) => byId(state.sessions).get(props.sessionId));
  if (session) return <Summary {...props} session={session} />;
  return (
    <WorkoutScreen label={LABEL} testId="post-workout-summary-error" onClose={props.onClose}>
      <div className="wt-scroll pws">
        <EmptyState
          icon="warning"
          title="Данные тренировки недоступны"
          description="Не удалось загрузить данные завершённой тренировки."
        />
        <Button variant="ghost" size="lg" data-testid="pws-error-close-btn" onClick={() => props.onClose()}>
          Закрыть
        </Button>
      </div>
    </WorkoutScreen>
  );
}

function Summary(props: PostWorkoutSummaryProps & { readonly session: Session }) {
  const { session, onClose, onNextSession, onOpenClient, onOpenCalendar, onOpenReview } = props;
  const state = useAppState();
  // The activeContracts slice isn't relied on to hold active packages alone: the status is checked
  // again below, while the finance sum gets the whole slice.
  const { sessions, exerciseExecutions, workoutSets, exercises, activeContracts: contracts } = state;
  const today = useToday();
  const nameOf = usePersonName();
  const own = useClientOwnWorkouts(session.clientId);
  // Somebody who trains only with his coach is not kept waiting for workouts that he hasn't got.
  const trainsAlone = byId(state.clients).get(session.clientId)?.selfWorkouts === true;
  // Holds records back for a client who also trains alone while his workouts are loading. Until
  // then the screen shows the plain heading rather than records that his own workouts could still
  // overturn.
  const waiting = trainsAlone && own.loading;
  // Recomputed when loading ends or one of the listed slices changes, not when just the money
  // does. After a failed load the records are counted from what own.workouts holds, with a note
  // under them.
  const records = useMemo(
    () =>
      waiting
        ? []
        : sessionRecordsSummary(session.id, sessions, exerciseExecutions, workoutSets, exercises, own.workouts),
    [waiting, own.workouts, session.id, sessions, exerciseExecutions, workoutSets, exercises],
  );

  const client = byId(state.clients).get(session.clientId);
  const balance = client && usableBalanceLabel(client, state, today);
  // Debt goes before prepayment: with a debt of 500 and 2000 prepaid the debt badge alone shows,
  // and SummaryActions offers to take a payment. Prepayment shows at a debt of 0.
  const { debtAmount, prepaidAmount } = computeClientFinance(
    session.clientId,
    contracts,
    state.payments,
    state.contractEvents,
    state.programPurchases,
  );
  // A partner or a ward trains on somebody else's package; what he pays himself is his own money.
  const ownActive = contractsOfClient(contracts, session.clientId).filter(({ status }) => status === 'active');
  // The package of this session comes first if it is among his active ones; otherwise the first
  // active one does. With ac1 and ac2 active and a session on ac2 it is ac2; once ac2 is completed
  // it is ac1. With none active it is undefined.
  const paymentContract = ownActive.find(({ id }) => id === session.contractId) ?? ownActive[0];
  const next = nextPlannedSessionAfter(sessions, session.id, today);
  // Splits the next session into two cases. If today is 2026-03-05, one on that date goes to the
  // footer and holds back DaySummaryCard; one on 2026-03-09 leaves this undefined and is offered
  // as 09.03, cut from the date by slice(8) and slice(5, 7).
  const nextToday = next?.date === today ? next : undefined;
  // Needs both the session and a callback to start it. It also picks the look of the closing
  // button, which is primary when there is nothing to start.
  const canStartNext = nextToday && onNextSession;

  return (
    <WorkoutScreen label={LABEL} testId="post-workout-summary" onClose={onClose}>
      <div className="wt-scroll pws">
        <IconButton
          className="pws__close"
          aria-label="Закрыть итоги тренировки"
          data-testid="summary-close-btn"
          onClick={() => onClose()}
        >
          <Icon name="close" />
        </IconButton>
        {records.length > 0 ? (
          <PostWorkoutRecords records={records} subtitle="Тренировка завершена · Так держать!" />
        ) : (
          <div className="pws__done">
            <span className="pws__check">
              <Icon name="check" size={44} />
            </span>
            <h1>Тренировка завершена</h1>
          </div>
        )}
        {records.length > 0 && trainsAlone && own.failed && (
          <p className="small muted" data-testid="pws-records-own-failed">
            Свои тренировки клиента не загрузились — рекорды посчитаны по тренировкам с вами
          </p>
        )}
        <div className="card pws__client">
          {client ? <ClientAvatar client={client} size="lg" /> : <Icon name="profile" />}
          <div className="grow">
            {client && <h2 data-testid="summary-client-name">{client.name}</h2>}
            <p className="small muted">{workDoneText(state, session.id)}</p>
            <div className="row row--wrap">
              {balance && (
                <Badge variant={balance.unpaid ? 'danger' : undefined} testId="summary-sessions-left">
                  <Icon name="calendar" size={14} />
                  {balance.label}: {balance.value}
                </Badge>
              )}
              {debtAmount > 0 && (
                <Badge variant="danger" testId="summary-debt-badge">
                  Долг {formatPlainRubles(debtAmount)}
                </Badge>
              )}
              {debtAmount <= 0 && prepaidAmount > 0 && (
                <Badge variant="success" testId="summary-prepaid-badge">
                  Предоплата {formatPlainRubles(prepaidAmount)}
                </Badge>
              )}
            </div>
          </div>
        </div>
        {session.date === today && !nextToday && <DaySummaryCard today={today} />}
        <LoadStreakList streaks={loadInsights(state, session, 'progressionReady')} testId="pws-streaks" />
        <SummaryActions
          client={client}
          hasDebt={debtAmount > 0}
          contract={paymentContract}
          onOpenReview={onOpenReview}
          onOpenClient={onOpenClient}
        />
        {next && !nextToday && onOpenCalendar && (
          <Button variant="ghost" data-testid="summary-future-session-btn" onClick={() => onOpenCalendar(next.date)}>
            Следующая: {nameOf(next.clientId)} · {next.date.slice(8)}.{next.date.slice(5, 7)} · {next.time}
          </Button>
        )}
      </div>
      <div className="wt-footer pws__footer">
        {canStartNext && (
          <Button size="lg" data-testid="summary-next-session-btn" onClick={() => onNextSession(nextToday.id)}>
            <span className="pws__next">
              Начать следующую:{' '}
              <small className="truncate">
                {nameOf(nextToday.clientId)} · {nextToday.time}
              </small>
            </span>
          </Button>
        )}
        <Button
          variant={canStartNext ? 'secondary' : 'primary'}
          size="lg"
          data-testid="summary-ok-btn"
          onClick={() => onClose()}
        >
          ОК
        </Button>
      </div>
    </WorkoutScreen>
  );
}

function workDoneText({ workoutSets }: AppState, sessionId: string): string {
  const { exercises, sets } = workDone(workoutSets, sessionId);
  // With no sets done the line stays empty instead of counting zeros.
  return sets > 0 ? `${exercises} упр. · ${sets} подх.` : '';
}
