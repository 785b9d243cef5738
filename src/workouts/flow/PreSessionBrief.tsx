/*
 * Gathers what is known of a client into one screen before a workout: sessions left, attendance,
 * last visit, streak, load difficulties and debt. The figures are computed while rendering, from
 * the app state and today's date, and nothing is stored here. Facts without substance are left
 * out, so a new client gets a short screen. The buttons only call back, and the parent decides
 * which step comes next.
 */
import { formatDayMonth, formatDaysAgo } from '@/core/dates/dateTexts';
import { daysBetween } from '@/core/dates/localDate';
import { useToday } from '@/core/dates/useClock';
import { formatBadgeRubles } from '@/model/money/amounts';
import { debtOfClient } from '@/model/money/balance/balanceSummary';
import { usableBalanceLabel } from '@/model/money/sharing/usableSessionsLeft';
import type { Session } from '@/model/records/session';
import { heldSessionsNewestFirst } from '@/model/sessions/heldSessions';
import { clientRecentRecord } from '@/model/sessions/recentRecord';
import { byId } from '@/model/slices/sliceIndex';
import { clientAttendance } from '@/model/statistics/attendance';
import { loadInsights } from '@/model/workouts/review/loadInsights';
import { programDayOfSession } from '@/model/workouts/session/sessionReport';
import { useAppState } from '@/state/store/storeHooks';
import { Button } from '@/ui/controls/Button';
import { IconButton } from '@/ui/controls/IconButton';
import { phrase } from '@/ui/controls/Phrase';
import { Icon } from '@/ui/icons/Icon';
import type { IconName } from '@/ui/icons/iconSet';
import { ClientAvatar } from '@/ui/layout/ClientAvatar';
import { Callout } from '@/ui/notices/Callout';
import { WorkoutScreen } from '@/workouts/screen/WorkoutScreen';
import { LoadStreakList } from '@/workouts/summary/LoadStreakList';
import './PreSessionBrief.css';

interface PreSessionBriefProps {
  readonly session: Session;
  readonly onStart: () => void;
  readonly onSkip: () => void;
  readonly onClose: () => void;
}

/** What the coach should know of the client before he plans the session. */
export function PreSessionBrief({ session, onStart, onSkip, onClose }: PreSessionBriefProps) {
  // The whole state, since the model functions below take it or several of its slices.
  const state = useAppState();
  const today = useToday();
  const client = byId(state.clients).get(session.clientId);
  // Stands below the two hooks, since React needs them called on each render. From here on the
  // client is certain.
  if (!client) return null;

  // Either may be missing; the subtitle filters out empty parts, so no stray separator remains.
  const { program, day } = programDayOfSession(state.programs, session);
  const { streak, lastHeldDate } = clientRecentRecord(state.sessions, client.id, today);
  const attendance = clientAttendance(client.id, state.sessions, today);
  // Undefined for a client without a held session; then there is no workout to draw insights from
  // and the list stays empty.
  const [lastHeld] = heldSessionsNewestFirst(state.sessions, client.id);
  const insights = lastHeld ? loadInsights(state, lastHeld, 'persistentDifficulty') : [];
  const balance = usableBalanceLabel(client, state, today);
  const debt = debtOfClient(client.id, state);

  // Attendance needs a total above 0, as a rate over no sessions would say nothing, and a streak
  // shows from 2 on, so «1 подряд» never appears. The 60 days stand only in the text here:
  // `clientAttendance` gets no period from this call, so the two have to be kept in step.
  return (
    <WorkoutScreen label="Перед тренировкой" testId="pre-session-brief" onClose={onClose}>
      <div className="wt-scroll psb">
        <IconButton className="psb__close" aria-label="Закрыть" data-testid="psb-close-btn" onClick={() => onClose()}>
          <Icon name="close" />
        </IconButton>
        <div className="psb__person">
          <ClientAvatar client={client} size="xl" />
          <h1 data-testid="psb-client-name">{client.name}</h1>
          <p className="muted">
            {phrase([formatDayMonth(session.date), session.time, program?.name, day?.name].filter(Boolean).join(' · '))}
          </p>
        </div>
        <div className="card psb__facts">
          <div data-testid="psb-sessions-left">
            <Fact icon="package" label={balance.label} value={balance.value} />
          </div>
          {attendance.total > 0 && (
            <Fact
              icon="calendar"
              label="Посещаемость"
              value={`${attendance.rate}% за 60 дней`}
              testId="psb-attendance"
            />
          )}
          {lastHeldDate && (
            <Fact
              icon="clock"
              label="Последний визит"
              value={formatDaysAgo(daysBetween(lastHeldDate, today))}
              testId="psb-last-visit"
            />
          )}
          {streak > 1 && <Fact icon="flame" label="Серия" value={`${streak} подряд`} testId="psb-streak" />}
        </div>
        <LoadStreakList streaks={insights} testId="psb-load-insights" itemTestId="psb-load-insight" />
        {debt > 0 && (
          <Callout tone="warning" testId="psb-debt-warning">
            <b>Долг: {formatBadgeRubles(debt)}</b>
          </Callout>
        )}
      </div>
      <div className="wt-footer">
        <Button size="lg" data-testid="psb-start-btn" onClick={onStart}>
          К плану
        </Button>
        <Button variant="ghost" size="sm" data-testid="psb-skip-btn" onClick={onSkip}>
          Пропустить
        </Button>
      </div>
    </WorkoutScreen>
  );
}

interface FactProps {
  readonly icon: IconName;
  readonly label: string;
  readonly value: string;
  /**
   * Lands on the value, not on the row, so a test reads the bare text without the label. The
   * sessions-left fact passes none, because the block around it has its own id.
   */
  readonly testId?: string;
}

function Fact({ icon, label, value, testId }: FactProps) {
  return (
    <p className="psb__fact">
      <Icon name={icon} size={20} />
      <span className="grow muted">{label}</span>
      <b data-testid={testId}>{value}</b>
    </p>
  );
}
