/*
 * Lists what is planned for today: clients' sessions first, then the coach's own workouts. The two
 * groups are not merged by time. Row actions are passed straight through from the parent, and the
 * heading's link opens the calendar on the same day.
 */
import { formatDayTitle } from '@/core/dates/dateTexts';
import { dayCoachWorkouts, daySessions, nextSessionOfDay } from '@/model/dashboard/dayAgenda';
import type { LocalDate } from '@/model/records/values';
import { useAppSelector } from '@/state/store/storeHooks';
import { SectionCard } from '@/ui/layout/SectionCard';
import { useCoachNavigation } from '@/ui/navigation/coachNavigation';
import { CoachWorkoutRow, DashboardSessionRow } from './DashboardSessionRow';
import type { DayActions } from './dayActions';
import './TodayBlock.css';

export function TodayBlock({ today, actions }: { readonly today: LocalDate; readonly actions: DayActions }) {
  const { onNavigateToCalendar } = useCoachNavigation();
  const sessions = useAppSelector((state) => daySessions(state.sessions, today));
  // The dashboard picks its next session card with the same call. The two must agree, because the
  // row marked here loses its open and delete buttons on the understanding that the card has them.
  const next = useAppSelector((state) => nextSessionOfDay(state.sessions, today));
  const coachWorkouts = useAppSelector((state) => dayCoachWorkouts(today, state.coachWorkouts));
  // The empty text needs both lists to be empty: no sessions and one own workout still give a list
  // with one row.
  return (
    <SectionCard
      icon="calendar"
      title="Сегодня"
      action={{
        label: formatDayTitle(today),
        testId: 'dashboard-today-calendar',
        onClick: () => onNavigateToCalendar(today),
      }}
      className="dashboard-today"
      testId="dashboard-today"
    >
      {sessions.length + coachWorkouts.length === 0 ? (
        <p className="dashboard-today__none muted">На сегодня тренировок не запланировано</p>
      ) : (
        <ul className="dashboard-today__list">
          {sessions.map((session) => (
            <DashboardSessionRow key={session.id} session={session} isNext={session === next} actions={actions} />
          ))}
          {coachWorkouts.map((workout) => (
            <CoachWorkoutRow key={workout.id} workout={workout} onOpen={actions.openCoachWorkout} />
          ))}
        </ul>
      )}
    </SectionCard>
  );
}
