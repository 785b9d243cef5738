/*
 * Shows the client his coach, with photo, name, headline and motto, and under them the ways to
 * contact him, read the rules or change coach. Everything comes from the loaded data; the last two
 * buttons hand control to navigation.
 */
import type { ClientScreenProps } from '@/client-app/shell/places';
import { AvatarCell } from '@/people/avatars/AvatarCell';
import { ContactCoachButton } from '@/people/contacts/ContactCoachButton';
import { Button } from '@/ui/controls/Button';
import { Card } from '@/ui/controls/Card';
import { Icon } from '@/ui/icons/Icon';
import './CoachCard.css';

export function CoachCard({ data, navigation }: Pick<ClientScreenProps, 'data' | 'navigation'>) {
  // An empty name counts as missing, both in the heading and in the photo's alt text. Headline and
  // motto are left out when empty.
  const { coachUserId, coachName, coachAbout, coachContact } = data;
  // Shared look of the two plain buttons; the contact button takes only the class name from it.
  // "as const" keeps the values as literal types, which a prop typed as a fixed set of strings
  // needs.
  const action = { variant: 'secondary', size: 'sm', className: 'coach-card__action' } as const;
  return (
    <Card variant="section" className="coach-card" data-testid="client-coach-card">
      <div className="coach-card__person">
        <AvatarCell
          userId={coachUserId}
          size={48}
          alt={coachName ? `Фотография тренера: ${coachName}` : 'Фотография тренера'}
          testId="client-profile-coach-photo"
        />
        <div className="grow">
          <p className="small muted">Ваш тренер</p>
          <h3 data-testid="client-profile-coach">{coachName || 'Имя не указано'}</h3>
          {coachAbout.headline && (
            <p className="small muted" data-testid="client-profile-coach-headline">
              {coachAbout.headline}
            </p>
          )}
        </div>
      </div>
      {coachAbout.motto && <p data-testid="client-profile-coach-motto">«{coachAbout.motto}»</p>}
      <div className="row row--wrap">
        <ContactCoachButton contact={coachContact} title="Связаться" round className={action.className} />
        <Button {...action} data-testid="client-profile-regulation" onClick={() => navigation.go('regulation')}>
          <Icon name="shield" size={16} />
          Регламент
        </Button>
        <Button {...action} data-testid="client-switch-coach-btn" onClick={() => navigation.switchCoach()}>
          <Icon name="swap" size={16} />
          Сменить тренера
        </Button>
      </div>
    </Card>
  );
}
