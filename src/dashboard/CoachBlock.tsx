/*
 * Draws the dashboard's button with the coach's portrait and name, the day's title and the number
 * of trainings; a press opens the profile. The count is worked out from the store's sessions,
 * while name and gender come from one hook. The caller gives the day, so the title and the count
 * always speak of the same one.
 */
import { useAuthSessionRef } from '@/core/auth/authContext';
import { formatDayTitle } from '@/core/dates/dateTexts';
import { formatTrainingCount } from '@/core/text/plural';
import { dayWorkoutCount } from '@/model/dashboard/dayAgenda';
import type { LocalDate } from '@/model/records/values';
import { AvatarCell } from '@/people/avatars/AvatarCell';
import { coachIllustration } from '@/people/avatars/roleIllustrations';
import { useAppSelector } from '@/state/store/storeHooks';
import { RowChevron } from '@/ui/controls/ListRow';
import { ClauseDot } from '@/ui/controls/Phrase';
import { AvatarRing } from '@/ui/layout/ClientAvatar';
import { useCoachNavigation } from '@/ui/navigation/coachNavigation';
import { useCoachDisplayName } from './useCoachDisplayName';
import './CoachDashboard.css';

export function CoachBlock({ today }: { readonly today: LocalDate }) {
  const { onNavigate } = useCoachNavigation();
  // Read while drawing: a change of the ref alone causes no new drawing.
  const { userId } = useAuthSessionRef().current;
  // The default stands in only for an undefined name; an empty string would be shown as it is.
  const { name = 'Тренер', gender } = useCoachDisplayName();
  const count = useAppSelector((state) => dayWorkoutCount(state.sessions, today));
  return (
    <button
      type="button"
      className="dashboard-coach"
      data-testid="dashboard-coach"
      onClick={() => onNavigate('profile')}
    >
      <AvatarRing gender={gender} own>
        <AvatarCell userId={userId} alt="" size={56} illustration={coachIllustration(gender)} />
      </AvatarRing>
      <div className="grow">
        <h2 className="dashboard-coach__name">{name}</h2>
        <p className="small muted">
          <span>{formatDayTitle(today)}</span>
          <ClauseDot />
          <span>{count > 0 ? formatTrainingCount(count) : 'тренировок нет'}</span>
        </p>
      </div>
      <RowChevron />
    </button>
  );
}
