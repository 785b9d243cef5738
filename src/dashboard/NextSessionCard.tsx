/*
 * Gathers what the coach needs before the next session into one card: when it starts, who comes,
 * what to watch for, and the buttons to open or delete it. The card reads the client, programme
 * and running state itself and leaves the heavier reading to three small components. `MoneyBadge`
 * works out debt or prepayment, `SessionNotes` collects the warning, the hint and the brief, and
 * `ChatQuestion` shows a question left unanswered. Each of them can come out empty without
 * disturbing the rest. The opening and deletion are carried out by the parent's `actions`.
 */
import { useMemo } from 'react';
import { PriorityMark } from '@/clients/signals/PriorityMark';
import { useMinute } from '@/core/dates/useClock';
import type { AttentionPrefs } from '@/model/attention/attentionPrefs';
import { BRIEF_SLICES, clientBriefForSession } from '@/model/attention/coachBrief';
import { questionExcerpt, unansweredWorkoutQuestions } from '@/model/chat/chatQuestions';
import { clientListMoneyBadge } from '@/model/clients/clientList';
import { inProgressSessionsToday, sessionProgramName, sessionStartLabel } from '@/model/dashboard/dayAgenda';
import { nextSessionHint, nextSessionSplash, nextSessionWarning } from '@/model/dashboard/nextSession';
import { computeClientFinance } from '@/model/money/balance/clientFinance';
import { formatSessionTimeRange } from '@/model/money/sessionUnits';
import { splitFullName } from '@/model/profile/personName';
import type { Session } from '@/model/records/session';
import { byId } from '@/model/slices/sliceIndex';
import { useAppSelector, useAppSlices } from '@/state/store/storeHooks';
import { Badge } from '@/ui/controls/Badge';
import { Button } from '@/ui/controls/Button';
import { Card } from '@/ui/controls/Card';
import { IconButton } from '@/ui/controls/IconButton';
import { Icon } from '@/ui/icons/Icon';
import { useCoachNavigation } from '@/ui/navigation/coachNavigation';
import { useAttentionQueues } from './attention/useAttention';
import type { DayActions } from './dayActions';
import './NextSessionCard.css';

/**
 * The keys are the values that `nextSessionSplash` can return. A new one needs an icon here, or
 * the lookup in the card no longer type-checks. `as const` keeps the icon names as literals, which
 * `Icon` can check.
 */
const SPLASH_ICONS = {
  pair: 'clients',
  'male-1': 'barbell',
  'male-2': 'kettlebell',
  'female-1': 'dumbbells',
  'female-2': 'flame',
} as const;

interface NextSessionCardProps {
  readonly session: Session;
  readonly prefs: AttentionPrefs;
  readonly actions: DayActions;
}

/** Everything that the coach should know before the session that comes next. */
export function NextSessionCard({ session, prefs, actions }: NextSessionCardProps) {
  const { onNavigateToClient } = useCoachNavigation();
  // May be undefined. The splash is still asked for, and the heading falls back to «Клиент»
  // without a link.
  const client = useAppSelector((state) => byId(state.clients).get(session.clientId));
  const program = useAppSelector((state) => sessionProgramName(session, state.programs));
  const splash = useAppSelector((state) => nextSessionSplash(session, client, state.sessions));
  // Compared by identity, so `session` has to be the store's own object. The result changes just
  // the wording of the main button: «Продолжить» for a started session, «Открыть» otherwise.
  const started = useAppSelector((state) => inProgressSessionsToday(state, session.date).includes(session));
  // `useMinute` redraws the card as time passes, which keeps the label current. When there is no
  // label, the plain caption «Следующая тренировка» takes its place.
  const startLabel = sessionStartLabel(session, useMinute());
  // With no client this gets null, and the parts of the name go unused because the heading takes
  // its other branch.
  const { firstName, lastName } = splitFullName(client?.name ?? null);

  return (
    <Card variant="section" className="next-session next-session--hero" data-testid="next-session">
      {splash && (
        <span className="next-session__splash" data-splash={splash}>
          <Icon name={SPLASH_ICONS[splash]} size={148} />
        </span>
      )}
      <div className="next-session__top">
        {startLabel ? (
          <Badge variant="accent">{startLabel}</Badge>
        ) : (
          <span className="small muted">Следующая тренировка</span>
        )}
        <MoneyBadge clientId={session.clientId} />
      </div>
      <div>
        <h2 className="next-session__name">
          {client ? (
            <button type="button" data-testid="next-session-client" onClick={() => onNavigateToClient(client.id)}>
              {firstName} <span className="next-session__surname">{lastName}</span>
            </button>
          ) : (
            'Клиент'
          )}
        </h2>
        <p className="small muted">
          {formatSessionTimeRange(session)}
          {program && ` · ${program}`}
        </p>
      </div>
      <SessionNotes session={session} prefs={prefs} />
      <ChatQuestion session={session} onOpen={actions.openChat} />
      <div className="row">
        <Button
          size="lg"
          className="grow"
          data-testid="next-session-open"
          data-usage="tap:dashboard.next-session"
          onClick={() => actions.openWorkout(session.id)}
        >
          {started ? 'Продолжить тренировку' : 'Открыть тренировку'}
        </Button>
        <IconButton
          size="lg"
          tone="danger"
          aria-label="Удалить тренировку"
          data-testid="delete-session-btn"
          onClick={() => actions.askToDelete(session)}
        >
          <Icon name="trash" size={20} />
        </IconButton>
      </div>
    </Card>
  );
}

/**
 * The balance is computed here from the client's contracts, payments, contract events and
 * programme purchases; it isn't read ready-made from the store. It needs just the client's id, so
 * it works even when the client's record isn't found.
 */
function MoneyBadge({ clientId }: { readonly clientId: string }) {
  const { activeContracts, payments, contractEvents, programPurchases } = useAppSlices(BRIEF_SLICES);
  const finance = computeClientFinance(clientId, activeContracts, payments, contractEvents, programPurchases);
  const badge = clientListMoneyBadge(finance.debtAmount, finance.prepaidAmount, 0);
  // Nothing is drawn when the debt and prepayment give no badge.
  if (!badge) return null;
  return (
    <Badge variant={badge.variant} testId={`next-session-${badge.kind}-badge`}>
      {badge.label}
    </Badge>
  );
}

/**
 * Up to three notes, in a fixed order: warning, hint, brief. The wrapper is rendered even when
 * none of them applies.
 */
function SessionNotes({ session, prefs }: Omit<NextSessionCardProps, 'actions'>) {
  const books = useAppSlices(BRIEF_SLICES);
  // Read apart from `books` and merged in for the hint below, which needs the programmes as well.
  const programs = useAppSelector((state) => state.programs);
  const warning = useAppSelector((state) => nextSessionWarning(session, state));
  // The brief draws on the `home` queue, the same one that the attention block lists, and not on
  // the bell's.
  const { home } = useAttentionQueues(prefs);
  // Recomputed when the session, the slices or the programmes change, and not on each redraw of
  // the card, which the minute clock causes too. The merged object is built inside the callback:
  // as a dependency it would be new each time and defeat the memo.
  const hint = useMemo(() => nextSessionHint(session, { ...books, programs }), [session, books, programs]);
  // Either the client or the session may have something to say, so both ids are passed. The result
  // can be empty, and a brief of the category `load_adjustment` is dropped in the markup below, so
  // a brief found here isn't always shown.
  const brief = useMemo(() => clientBriefForSession(session.clientId, session.id, books, home), [session, books, home]);
  return (
    <div className="next-session__notes">
      {warning && <b data-testid="next-session-warning">{warning}</b>}
      {hint && (
        <p data-testid="next-session-hint">
          <Icon name="trend" size={20} />
          {hint}
        </p>
      )}
      {brief && brief.category !== 'load_adjustment' && (
        <p data-testid="next-session-brief">
          <PriorityMark priority={brief.priority} />
          <span>
            <b>{brief.title}</b>: {brief.detail}
          </span>
        </p>
      )}
    </div>
  );
}

/**
 * Shows the last message of this session's unanswered question, with the count beside it. The
 * count has a hidden prefix, since a bare number would mean little to a screen reader.
 */
function ChatQuestion({
  session,
  onOpen,
}: {
  readonly session: Session;
  readonly onOpen: (sessionId: string) => void;
}) {
  const sessions = useAppSelector((state) => state.sessions);
  const messages = useAppSelector((state) => state.workoutMessages);
  // Computed during render because the result depends on the current minute as well as on the
  // store.
  const questions = unansweredWorkoutQuestions(session.clientId, sessions, messages, useMinute());
  // The search covers the client's other sessions too. If one of those has 3 unanswered messages
  // and this one has 1, the button shows 1 and opens this session's chat.
  const question = questions.find((entry) => entry.session.id === session.id);
  if (!question) return null;
  return (
    <button
      type="button"
      className="next-session__question"
      data-testid="next-session-chat-question"
      data-usage="tap:dashboard.chat-question"
      onClick={() => onOpen(session.id)}
    >
      <Icon name="message" size={20} />
      <span className="grow">
        <b>Вопрос по тренировке:</b> «{questionExcerpt(question.last)}»
      </span>
      <Badge variant="danger" size="sm">
        <span className="visually-hidden">Без ответа: </span>
        {question.count}
      </Badge>
      <Icon name="chevron" size={16} />
    </button>
  );
}
