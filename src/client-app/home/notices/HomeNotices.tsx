/*
 * Stacks the home screen's notices in a fixed order and leaves each one to decide whether it has
 * anything to show. The bundle and today's date come in as props and go down to the cards. The
 * three notices defined here ask a model function for their facts and render null when there are
 * none. The pair bonus is worked out once and feeds both the join invites and the earned card.
 * Buttons that lead to another screen go out through navigation, and nothing is kept in state
 * here.
 */
import { NoticeCard } from '@/client-app/home/NoticeCard';
import type { ClientScreenProps } from '@/client-app/shell/places';
import { formatDayMonth } from '@/core/dates/dateTexts';
import { makeLocalDate } from '@/core/dates/localDate';
import { coachFirstName, truncateQuote } from '@/model/chat/chatTexts';
import type { LinkedBundle } from '@/model/client-app/clientBundle';
import { clientPolicy } from '@/model/client-app/clientPolicy';
import { unreadReplies } from '@/model/client-app/homeSummary';
import { clientPairBonus } from '@/model/money/bonus/pairBonusLedger';
import { pairBonusForSession } from '@/model/money/bonus/pairBonusTerms';
import { packageExpiryWarning, packageExpiryWarningText } from '@/model/money/packages/packageExpiry';
import { BIRTHDAY_DAY_WORDS, daysUntilBirthday } from '@/model/profile/coachBirthday';
import type { BookingRequest } from '@/model/records/schedule';
import type { LocalDate } from '@/model/records/values';
import { PairBonusEarnedCard } from '@/money/bonus/PairBonusEarnedCard';
import { Button } from '@/ui/controls/Button';
import { AnnouncementsNotice } from './AnnouncementsNotice';
import { ClientPolls } from './ClientPolls';
import { JoinInvitesNotice } from './JoinInvitesNotice';
import { OfferedTimesNotice } from './OfferedTimesNotice';
import { OpenedLinkNotice } from './OpenedLinkNotice';
import { ScheduleChangesNotice } from './ScheduleChangesNotice';

/**
 * Limit for the quote in a reply row. An empty body falls back on the exercise's name and then on
 * a general word, and the fallback passes through the same limit.
 */
const REPLY_PREVIEW_LENGTH = 60;
/** A birthday has no year, and 29 February needs one that has it. */
const LEAP_YEAR = 2000;

interface NoticeProps {
  readonly data: LinkedBundle;
  /**
   * Handed in instead of being read from the clock, so the cards of one render agree on the day.
   */
  readonly today: LocalDate;
}

interface HomeNoticesProps extends ClientScreenProps {
  /**
   * Passed on unfiltered. An empty list is fine: OfferedTimesNotice then renders nothing.
   */
  readonly offered: readonly BookingRequest[];
  readonly today: LocalDate;
}

/** The cards that stand only while something needs the client's attention. */
export function HomeNotices({ data, updateData, navigation, liveTick, offered, today }: HomeNoticesProps) {
  // May be empty. The earned card is then left out, but the join invites still render, with their
  // hourly bonus computed from null settings.
  const pairBonus = clientPairBonus(data, today);
  return (
    <>
      <OpenedLinkNotice coachName={data.coachName} onSwitchCoach={navigation.switchCoach} />
      <OfferedTimesNotice requests={offered} data={data} updateData={updateData} />
      <AnnouncementsNotice data={data} />
      <ClientPolls data={data} updateData={updateData} />
      <JoinInvitesNotice
        coachUserId={data.coachUserId}
        bonusPerHour={pairBonusForSession(data.client, data.contracts, pairBonus?.settings ?? null)}
        liveTick={liveTick}
        onOpenSettings={() => navigation.go('settings')}
      />
      {pairBonus && <PairBonusEarnedCard ledger={pairBonus} clientId={data.client.id} />}
      <CoachBirthdayNotice data={data} today={today} />
      <ScheduleChangesNotice data={data} today={today} />
      <ChatRepliesNotice data={data} onOpen={(sessionId) => navigation.go('plan', { sessionId, withChat: true })} />
      <PackageExpiryNotice data={data} today={today} />
    </>
  );
}

function CoachBirthdayNotice({ data: { coachBirthday, coachName }, today }: NoticeProps) {
  // Carries two kinds of "nothing" on: a missing birthday stays as it is, and null comes from
  // daysUntilBirthday when there is no day count to show.
  const days = coachBirthday && daysUntilBirthday(coachBirthday, today);
  // Days are compared with null, not tested for truth, so a count of 0 still shows the card. The
  // count then serves as the key into BIRTHDAY_DAY_WORDS, so each value that gets past here needs
  // a word there.
  if (!coachBirthday || days === null) return null;

  const date = formatDayMonth(makeLocalDate(LEAP_YEAR, coachBirthday.month, coachBirthday.day));
  return (
    <NoticeCard
      icon="heart"
      tone="danger"
      title={`${BIRTHDAY_DAY_WORDS[days]} день рождения у вашего тренера`}
      testId="client-coach-birthday"
    >
      <p className="muted">
        {coachName && `${coachName}, `}
        {date} — не забудьте поздравить
      </p>
    </NoticeCard>
  );
}

/**
 * Gives each unread reply a row with its session's date and time, and the button hands that
 * session's id to onOpen, which the parent turns into the plan screen with the chat open. Rows are
 * keyed by session id, so the list must hold at most one reply for a session.
 */
function ChatRepliesNotice({ data, onOpen }: Pick<NoticeProps, 'data'> & { onOpen: (sessionId: string) => void }) {
  const replies = unreadReplies(data.workoutMessages, data.sessions);
  if (replies.length === 0) return null;
  // Singular for exactly one reply, plural from two on. The number itself stays out of the title,
  // so no further Russian plural forms are needed.
  const what = replies.length === 1 ? 'ответ в чате тренировки' : 'ответы в чатах тренировок';
  return (
    <NoticeCard
      icon="message"
      tone="primary"
      title={`${coachFirstName(data.coachName)}: ${what}`}
      testId="client-chat-replies"
    >
      {replies.map(({ session, message }) => (
        <div key={session.id} className="row">
          <p className="grow">
            <span className="muted">
              {formatDayMonth(session.date)}, {session.time}:
            </span>{' '}
            «{truncateQuote(message.body || message.exercise?.name || 'упражнение', REPLY_PREVIEW_LENGTH)}»
          </p>
          <Button
            variant="secondary"
            size="sm"
            data-testid="client-chat-replies-open"
            onClick={() => onOpen(session.id)}
          >
            Открыть
          </Button>
        </div>
      ))}
    </NoticeCard>
  );
}

function PackageExpiryNotice({ data, today }: NoticeProps) {
  // The warning depends on the client's own contracts, the policy derived from the bundle and the
  // day, so it is worked out again on each render and needs no dismissal: it goes when the model
  // no longer returns one.
  const warning = packageExpiryWarning(data.contracts, data.client.id, clientPolicy(data), today);
  if (!warning) return null;
  const { title, text } = packageExpiryWarningText(warning);
  return (
    <NoticeCard icon="hourglass" tone="warning" title={title} testId="client-package-expiry">
      <p className="muted">{text}</p>
    </NoticeCard>
  );
}
