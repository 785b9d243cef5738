/*
 * Puts the client's home tab together from named blocks, which HomeBlocks arranges by
 * CLIENT_HOME_LAYOUT. Upcoming sessions and offers are worked out once here, from the bundle and a
 * single value of today, and handed down, so the blocks agree on which session is the next one.
 * Each key of the blocks object answers to an id in the layout scheme. When there is neither a
 * session nor an offer to show, a notice about the empty schedule is added as a child of the
 * blocks.
 */
import type { ClientScreenProps } from '@/client-app/shell/places';
import { useAuthSessionRef } from '@/core/auth/authContext';
import { formatDayMonth } from '@/core/dates/dateTexts';
import { useToday } from '@/core/dates/useClock';
import { WhatsNewButton } from '@/help/whatsNew/WhatsNewButton';
import type { LinkedBundle } from '@/model/client-app/clientBundle';
import { firstNameOf } from '@/model/profile/personName';
import type { LocalDate } from '@/model/records/values';
import { clientRequestLine } from '@/model/schedule/booking/clientRequestTexts';
import { awaitingBookings, requestsWithOffer } from '@/model/schedule/booking/requestLists';
import { upcomingClientSessions } from '@/model/sessions/nextSessions';
import { AvatarCell } from '@/people/avatars/AvatarCell';
import { clientIllustration } from '@/people/avatars/roleIllustrations';
import { HomeBlocks } from '@/ui/homeLayout/HomeBlocks';
import { AvatarRing } from '@/ui/layout/ClientAvatar';
import { lazyBlock } from '@/ui/layout/lazyBlock';
import { Page } from '@/ui/layout/Page';
import { ClientFirstSteps } from './ClientFirstSteps';
import { ClientRewardsCard } from './ClientRewardsCard';
import { CLIENT_HOME_LAYOUT } from './clientHomeLayout';
import { NoticeCard } from './NoticeCard';
import { BodyCompReminderNotice } from './notices/BodyCompReminderNotice';
import { HomeNotices } from './notices/HomeNotices';
import { SummaryCard } from './SummaryCard';
import './ClientHomeDashboard.css';

/**
 * Loaded by a dynamic import, so its module is fetched apart from this one.
 */
const ClientStreetCard = lazyBlock(async () => (await import('@/body/street/ClientStreetCard')).ClientStreetCard, 480);

/** The client's first tab: what needs his attention, what he has left, and his next session. */
export function ClientHomeDashboard(props: ClientScreenProps) {
  const { data, navigation } = props;
  const today = useToday();
  // The order matters: the filter below and SummaryCard both take the first element as the next
  // session. Given sessions s1 and s2 and offers for s1, for s2 and for no session, the filter
  // keeps the last two, while NextSession shows the offer for s1 with its answer buttons.
  const upcoming = upcomingClientSessions(data.sessions, data.client.id, today);
  // An offer for his next session stands beside that session.
  const offered = requestsWithOffer(data.bookingRequests, data.sessions, today).filter(
    ({ targetSessionId }) => !targetSessionId || targetSessionId !== upcoming[0]?.id,
  );
  // Read only by the empty-schedule notice, where these lines take the place of the hint to write
  // to the coach.
  const awaiting = awaitingBookings(data.bookingRequests, today);
  // An archived client can still get the reminder, but onUpload is then undefined and the notice
  // leaves out its button.
  const mayUpload = data.client.status !== 'archived';

  // The sum of both lengths cannot miss an offer that the filter dropped. An offer is dropped only
  // when it matches the first upcoming session, so the sum is then at least 1. With no upcoming
  // session, nothing matches and every offer stays in the count.
  return (
    <Page data-testid="client-today">
      <HomeBlocks
        scheme={CLIENT_HOME_LAYOUT}
        className="client-home__blocks"
        blockTestId="client-block-"
        buttonTestId="client-layout-btn"
        blocks={{
          head: <Greeting data={data} today={today} />,
          notices: <HomeNotices {...props} offered={offered} today={today} />,
          firstSteps: <ClientFirstSteps {...props} />,
          bodyComp: (
            <BodyCompReminderNotice
              clientId={data.client.id}
              analyses={data.bodyCompositionAnalyses}
              today={today}
              onUpload={mayUpload ? () => navigation.go('body', { openAdd: true }) : undefined}
            />
          ),
          summary: <SummaryCard {...props} upcoming={upcoming} today={today} />,
          street: (
            <ClientStreetCard
              sessions={data.sessions}
              contractEvents={data.contractEvents}
              clientStatus={data.client.status}
              today={today}
            />
          ),
          rewards: <ClientRewardsCard data={data} today={today} />,
        }}
      >
        {upcoming.length + offered.length === 0 && (
          <NoticeCard
            icon="calendar"
            tone="neutral"
            title="Тренировок пока не запланировано"
            testId="client-no-session"
          >
            {awaiting.map((request) => (
              <p key={request.id}>{clientRequestLine(request)}</p>
            ))}
            {awaiting.length === 0 && (
              <p className="muted">
                Расписание составляет {data.coachName || 'тренер'} — напишите, когда будете готовы.
              </p>
            )}
          </NoticeCard>
        )}
      </HomeBlocks>
    </Page>
  );
}

/**
 * The photo is looked up by the id of the signed-in user, not by the client record's id, while the
 * gender from the client record sets the ring and the illustration.
 */
function Greeting({ data, today }: { readonly data: LinkedBundle; readonly today: LocalDate }) {
  // Read from a ref at render time, so a change of the ref does not redraw the header by itself.
  const { userId } = useAuthSessionRef().current;
  // Without a first name the greeting is the bare word, with no dangling comma.
  const name = firstNameOf(data.selfName);
  return (
    <header className="client-greeting">
      <AvatarRing gender={data.client.gender} own>
        <AvatarCell
          userId={userId}
          size={72}
          alt="Ваша фотография"
          illustration={clientIllustration(data.client.gender)}
          testId="client-today-photo"
        />
      </AvatarRing>
      <div className="grow">
        <div className="row">
          <p className="muted grow">{formatDayMonth(today)}</p>
          <WhatsNewButton />
        </div>
        <h1 className="client-greeting__title">{name ? `Привет, ${name}` : 'Привет'}</h1>
      </div>
    </header>
  );
}
