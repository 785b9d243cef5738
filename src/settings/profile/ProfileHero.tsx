/*
 * Shows the coach's avatar, name, headline, motto and work figures, and swaps the text part for
 * the editor in place. One card object from useCoachCard feeds both views, so what the editor
 * saves appears here once it closes. Opening goes through edit and leaving through close,
 * whichever control starts it. The figures come from the store and do not depend on the card.
 */
import { useState } from 'react';
import { useAuthSessionRef } from '@/core/auth/authContext';
import { useToday } from '@/core/dates/useClock';
import { formatNumberRu } from '@/core/text/numbers';
import { pickPluralRu } from '@/core/text/plural';
import { formatRubles } from '@/model/money/amounts';
import { isAboutEmpty } from '@/model/profile/about';
import { coachProfileStats } from '@/model/profile/workSummaries';
import { AvatarPicker } from '@/people/avatars/AvatarPicker';
import { useAppSelector } from '@/state/store/storeHooks';
import { classNames } from '@/ui/classNames';
import { Button } from '@/ui/controls/Button';
import { Card } from '@/ui/controls/Card';
import { IconButton } from '@/ui/controls/IconButton';
import { useBackGesture } from '@/ui/dialogs/useBackGesture';
import { Icon } from '@/ui/icons/Icon';
import { ProfileEditor } from './ProfileEditor';
import { useCoachCard } from './useCoachCard';
import './ProfileHero.css';

export function ProfileHero() {
  const { userId } = useAuthSessionRef().current;
  // Lives here and not in the editor, so the loaded parts and the record of what was saved outlast
  // the editor's closing.
  const card = useCoachCard();
  const [editing, setEditing] = useState(false);
  // Undefined means neither the server nor the device has an answer yet. The button inviting the
  // coach to write something needs a known but empty value, so it does not flash up during
  // loading.
  const about = card.shownAbout;
  // While editing, the back gesture takes the same path as cancelling or saving. Naming close
  // before its definition works because function declarations are hoisted.
  useBackGesture(editing, close);

  function edit() {
    // Gives parts that failed to load another chance before they are edited. There is no need to
    // wait: an untouched field picks up the answer when it comes.
    card.retryFailed();
    setEditing(true);
  }

  function close() {
    setEditing(false);
    // The editor is two screens long. What was changed stands at the top of the page.
    window.scrollTo({ top: 0, behavior: 'instant' });
  }

  return (
    <Card className={classNames('profile-hero', !editing && 'next-session--hero')} data-testid="profile-hero">
      {!editing && (
        <IconButton
          className="profile-hero__edit"
          aria-label="Изменить анкету"
          data-testid="profile-edit-btn"
          onClick={edit}
        >
          <Icon name="edit" size={20} />
        </IconButton>
      )}
      <AvatarPicker userId={userId} gender={card.gender} layout="hero" showRemove={editing} />
      {editing ? (
        <ProfileEditor card={card} onClose={close} />
      ) : (
        <>
          <div className="profile-hero__about">
            <h2 data-testid="profile-hero-name">{card.name}</h2>
            {about?.headline && <p data-testid="profile-hero-headline">{about.headline}</p>}
            {about?.motto && (
              <p className="small muted" data-testid="profile-hero-motto">
                {about.motto}
              </p>
            )}
            {about && isAboutEmpty(about) && (
              <Button variant="ghost" size="sm" data-testid="profile-about-btn" onClick={edit}>
                <Icon name="plus" size={16} />
                Расскажите о себе
              </Button>
            )}
          </div>
          <PracticeStats />
        </>
      )}
    </Card>
  );
}

function PracticeStats() {
  const today = useToday();
  const { clients, done, received } = useAppSelector((state) => coachProfileStats(state, today));
  // Hides the block when there is nothing to count yet. One figure is enough to show it: 3 clients
  // with no workouts and no money still gives three entries, two of them zero.
  if (clients === 0 && done === 0 && received === 0) return null;
  return (
    <dl className="profile-hero__stats" data-testid="profile-stats">
      <div>
        <dt>{pickPluralRu(clients, 'клиент', 'клиента', 'клиентов')}</dt>
        <dd>{clients}</dd>
      </div>
      <div>
        <dt>{pickPluralRu(done, 'тренировка', 'тренировки', 'тренировок')}</dt>
        <dd>{formatNumberRu(done)}</dd>
      </div>
      <div>
        <dt>за всё время</dt>
        <dd data-testid="profile-stat-received">{formatRubles(received)}</dd>
      </div>
    </dl>
  );
}
