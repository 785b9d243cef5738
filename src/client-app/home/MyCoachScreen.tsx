/*
 * Builds the account screen of a client, with his coach in one column and the account actions in
 * the other. The client's bundle is renamed to coach, and CoachCard receives it under the narrower
 * MyCoach type. Most actions are handlers taken from navigation, while the consent and privacy
 * pages go through openExternalLink. The rows share one small component that fixes their look and
 * their click handling.
 */
import type { ClientScreenProps } from '@/client-app/shell/places';
import { openExternalLink } from '@/core/telegram/telegramLinks';
import { initialsOf } from '@/model/profile/personName';
import { ContactCoachButton } from '@/people/contacts/ContactCoachButton';
import type { MyCoach } from '@/persistence/client/myCoach';
import { useAvatarPhoto } from '@/persistence/files/useAvatarPhoto';
import { Card } from '@/ui/controls/Card';
import { ListRow, RowChevron, RowText } from '@/ui/controls/ListRow';
import type { IconName } from '@/ui/icons/iconSet';
import { ClientAvatar } from '@/ui/layout/ClientAvatar';
import { Page, PageHeader } from '@/ui/layout/Page';
import { ProfileRowIcon, type RowIconTone } from '@/ui/layout/ProfileRowIcon';
import { OpenedLinkNotice } from './OpenedLinkNotice';
import './MyCoachScreen.css';

/** Whose client he is, and what he can do with his account. */
export function MyCoachScreen({ data: coach, navigation }: ClientScreenProps) {
  // Taken off the navigation object and later called on their own, so these handlers must not
  // depend on "this".
  const { switchCoach: onSwitchCoach, openFeedback: onFeedback, signOut: onSignOut } = navigation;
  // The header is about the client himself, not the coach. Its fallback title appears only for a
  // null or undefined selfName; an empty one would be shown as it is.
  return (
    <Page className="my-coach">
      <PageHeader title={coach.selfName ?? 'Kestrova'} subtitle={coach.email} />
      <div className="page-columns">
        <div className="stack">
          <CoachCard coachId={coach.coachUserId} coach={coach} />
          <ContactCoachButton contact={coach.coachContact} icon="message" />
          <OpenedLinkNotice coachName={coach.coachName} onSwitchCoach={onSwitchCoach} />
        </div>
        <div className="stack">
          <Card variant="flat-list">
            <Row icon="swap" tone="primary" title="Сменить тренера" onClick={() => onSwitchCoach()} />
            <Row
              icon="message"
              tone="success"
              title="Обратная связь"
              testId="client-feedback-btn"
              onClick={onFeedback}
            />
            <Row icon="notes" title="Согласие на обработку данных" onClick={() => openExternalLink('/consent.html')} />
            <Row icon="shield" title="Политика конфиденциальности" onClick={() => openExternalLink('/privacy.html')} />
          </Card>
          <Card variant="flat-list">
            <Row icon="logout" tone="danger" title="Выйти" testId="sign-out" onClick={onSignOut} />
          </Card>
        </div>
      </div>
    </Page>
  );
}

/**
 * The photo is found by the coach's user id. The initials come from the name after its fallback,
 * so a coach with an empty name gets the initials of the general word.
 */
function CoachCard({ coachId, coach }: { readonly coachId: string; readonly coach: MyCoach }) {
  const { url } = useAvatarPhoto(coachId);
  const name = coach.coachName || 'Тренер';
  // coachAbout has to be an object, since destructuring null would throw. An empty headline or
  // motto simply leaves out its paragraph.
  const { headline, motto } = coach.coachAbout;
  return (
    <Card variant="section" className="next-session--hero" data-testid="client-coach-card">
      <div className="my-coach__person">
        <ClientAvatar client={{ initials: initialsOf(name) }} size="xl" photoUrl={url} />
        <div className="grow">
          <p className="small muted">Ваш тренер</p>
          <h2>{name}</h2>
          {headline && <p className="muted">{headline}</p>}
        </div>
      </div>
      {motto && <p>«{motto}»</p>}
    </Card>
  );
}

interface RowProps {
  readonly icon: IconName;
  /**
   * Neutral when left out; the danger tone also takes away the chevron.
   */
  readonly tone?: RowIconTone;
  readonly title: string;
  readonly testId?: string;
  /**
   * Takes no arguments: Row wraps the call, so the click event does not reach handlers such as
   * signOut that are passed in directly.
   */
  readonly onClick: () => void;
}

/**
 * The chevron hints that a row leads on to something, so the danger row for signing out goes
 * without it.
 */
function Row({ icon, tone = 'neutral', title, testId, onClick }: RowProps) {
  return (
    <ListRow
      leading={<ProfileRowIcon name={icon} tone={tone} size={18} />}
      trailing={tone !== 'danger' && <RowChevron />}
      data-testid={testId}
      onClick={() => onClick()}
    >
      <RowText title={title} />
    </ListRow>
  );
}
