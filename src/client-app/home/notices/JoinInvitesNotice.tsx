/*
 * Shows the client who asks to share one of his sessions, takes his yes or no, and tells him when
 * such a request was withdrawn. Invites and withdrawals are two separately loaded lists that share
 * the live tick, and an answered or acknowledged entry is also removed locally. An answer goes to
 * the server first; the outcome that comes back decides who is notified and which closing text
 * appears. That outcome stays in state, so the card can still show it when both lists are empty.
 */
import { useCallback, useState } from 'react';
import { useClientWrite, useTellCoach } from '@/client-app/data/useClientWrite';
import { useRefreshed } from '@/client-app/data/useRefreshed';
import { NoticeCard } from '@/client-app/home/NoticeCard';
import { useAuthSessionRef } from '@/core/auth/authContext';
import type { Watched } from '@/core/cell';
import { formatDayMonth } from '@/core/dates/dateTexts';
import { formatRubles } from '@/model/money/amounts';
import { pairJoinAgreedNoticeLine } from '@/model/notices/clientActionNotices';
import type { Money } from '@/model/records/values';
import type { JoinInvite } from '@/model/schedule/booking/joinRequests';
import { removeById } from '@/model/slices/listEdits';
import { notifyJoinEvent } from '@/persistence/client/coachNotices';
import {
  answerJoinInvite,
  type JoinInviteOutcome,
  listMyJoinInvites,
  listMyJoinWithdrawn,
  markJoinWithdrawnSeen,
} from '@/persistence/client/myJoins';
import { Button } from '@/ui/controls/Button';
import { PairTag } from '@/ui/controls/PairTag';
import { Icon } from '@/ui/icons/Icon';
import { Callout } from '@/ui/notices/Callout';

interface JoinInvitesNoticeProps {
  readonly coachUserId: string;
  /**
   * Multiplied by the invite's hours for the tags: 400 an hour and an invite of 1.5 hours give
   * 600. At 0 the tags are left out.
   */
  readonly bonusPerHour: Money;
  readonly liveTick: Watched<number>;
  readonly onOpenSettings: () => void;
}

/**
 * Typed over the whole outcome union, so a new outcome does not compile until it has a text here.
 */
const OUTCOME_TEXTS: Readonly<Record<JoinInviteOutcome, string>> = {
  agreed: 'Спасибо! Теперь решает тренер.',
  declined: 'Хорошо, тренировка останется как была.',
  closed: 'Вопрос уже закрыт: ответил кто-то другой или тренировку изменили.',
};

/** Other clients of his coach who ask to share one of his sessions. */
export function JoinInvitesNotice({ coachUserId, bonusPerHour, liveTick, onOpenSettings }: JoinInvitesNoticeProps) {
  const auth = useAuthSessionRef();
  const write = useClientWrite();
  const tellCoach = useTellCoach(coachUserId);
  // Holds the latest answer's outcome; a second answer replaces the text of the first. Nothing
  // sets it back to null, so after one answer the card stands until it is unmounted.
  const [outcome, setOutcome] = useState<JoinInviteOutcome | null>(null);
  // The memoised loader stays the same function between renders. It reads auth.current when it
  // runs, so a later refresh uses the session of that moment and not the one from the first
  // render.
  const invites = useRefreshed<readonly JoinInvite[]>(
    useCallback(() => listMyJoinInvites(auth.current), [auth]),
    liveTick,
  );
  const withdrawn = useRefreshed<readonly JoinInvite[]>(
    useCallback(() => listMyJoinWithdrawn(auth.current), [auth]),
    liveTick,
  );

  // One write serves all the invites: while it is busy both buttons of each invite are disabled,
  // and its error appears once, below the invites.
  const answer = ({ id, requesterName, date, time }: JoinInvite, yes: boolean) =>
    write.run({
      failureText: 'Не удалось отправить ответ — проверьте связь и попробуйте ещё раз.',
      async send(session) {
        // Has to come first. If it rejects, none of the steps below run: nobody is notified, no
        // outcome is shown and the invite stays in the list to be answered again.
        const result = await answerJoinInvite(id, yes, session);
        // Goes out for a yes and for a no alike. With 'closed' this answer settled nothing, so
        // there is nothing to report.
        if (result !== 'closed') notifyJoinEvent('join-answered', id, session.accessToken);
        // The coach gets a line only after a yes, because that is when the decision passes to him.
        if (result === 'agreed') tellCoach(pairJoinAgreedNoticeLine(requesterName, date, time));
        setOutcome(result);
        // Done for 'closed' too, since that question can no longer be answered. Without this line
        // the invite would keep its buttons until the next refresh.
        invites.change((list) => removeById(list, id));
      },
    });

  function acknowledge({ id }: JoinInvite) {
    // The entry goes at once, before the server has marked it as seen. The call does not pass
    // through write, so it neither disables the answer buttons nor puts up an error.
    withdrawn.change((list) => removeById(list, id));
    markJoinWithdrawnSeen(id, auth.current).catch(() => {
      // He is then told once more, which does no harm.
    });
  }

  // Lists that have not loaded count as empty. The outcome alone is enough to keep the card: once
  // the only invite is answered both lists may be empty, and the reply to that answer would
  // otherwise vanish unread.
  if (!outcome && !invites.value?.length && !withdrawn.value?.length) return null;
  return (
    <NoticeCard icon="clients" tone="success" title="Тренировка вдвоём" testId="client-join-invites">
      {invites.value?.map((invite) => (
        <div key={invite.id} className="stack" data-testid="client-join-invite">
          <p>
            <b>{invite.requesterName ?? 'Другой клиент тренера'}</b> просится к вам на тренировку {whenText(invite)} —
            заниматься вдвоём.
          </p>
          {bonusPerHour > 0 && <BonusTags bonus={bonusPerHour * invite.hours} />}
          <div className="form-row">
            <Button
              variant="secondary"
              disabled={write.busy}
              data-testid="client-join-no"
              onClick={() => answer(invite, false)}
            >
              Нет
            </Button>
            <Button disabled={write.busy} data-testid="client-join-yes" onClick={() => answer(invite, true)}>
              Да, вдвоём
            </Button>
          </div>
        </div>
      ))}
      {write.error && <Callout tone="danger">{write.error}</Callout>}
      {Boolean(invites.value?.length) && (
        <Button variant="link" data-testid="client-join-optout" onClick={onOpenSettings}>
          <Icon name="settings" size={16} />
          Не предлагать мне тренировки вдвоём
        </Button>
      )}
      {withdrawn.value?.map((invite) => (
        <div key={invite.id} className="stack" data-testid="client-join-withdrawn">
          <p>
            Просьба отозвана: <b>{invite.requesterName ?? 'другой клиент тренера'}</b> не придёт к вам на тренировку{' '}
            {whenText(invite)}. Ваша тренировка остаётся как была.
          </p>
          <Button variant="secondary" data-testid="client-join-withdrawn-ok" onClick={() => acknowledge(invite)}>
            Понятно
          </Button>
        </div>
      ))}
      {outcome && (
        <p role="status" data-testid="client-join-notice">
          {OUTCOME_TEXTS[outcome]}
        </p>
      )}
    </NoticeCard>
  );
}

/**
 * Takes the sum for the whole session, already multiplied by its hours, and names it as this
 * client's share; the other person's bonus is mentioned without a figure.
 */
function BonusTags({ bonus }: { readonly bonus: Money }) {
  return (
    <div className="row row--wrap" data-testid="client-join-invite-bonus">
      <PairTag tone="green" icon="wallet">
        +{formatRubles(bonus)} вам
      </PairTag>
      <PairTag tone="pink" icon="heart">
        бонус и второму
      </PairTag>
      <PairTag tone="gold" icon="trend">
        скидкой на следующий блок
      </PairTag>
    </div>
  );
}

/**
 * Used for open and withdrawn invites alike, so a session is worded the same way in both.
 */
function whenText({ date, time }: JoinInvite): string {
  return `${formatDayMonth(date)} в ${time}`;
}
