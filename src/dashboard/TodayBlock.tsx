import { formatDayTitle } from '@/core/dates/dateTexts';
import { dayOwnWorkouts, daySessions, nextSessionOfDay } from '@/model/dashboard/dayAgenda';
import type { LocalDate } from '@/model/records/values';
import { useAppSelector } from '@/state/store/storeHooks';
import { SectionCard } from '@/ui/layout/SectionCard';
import { useCoachNavigation } from '@/ui/navigation/coachNavigation';
import { DashboardSessionRow, OwnWorkoutRow } from './DashboardSessionRow';
import type { DayActions } from './dayActions';
import './TodayBlock.css';

export function TodayBlock({ today, actions }: { readonly today: LocalDate; readonly actions: DayActions }) {
  const { onNavigateToCalendar } = useCoachNavigation();
  const sessions = useAppSelector((state) => daySessions(state.sessions, today));
  const next = useAppSelector((state) => nextSessionOfDay(state.sessions, today));
  const ownWorkouts = useAppSelector((state) => dayOwnWorkouts(today, state.coachWorkouts));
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
      {sessions.length + ownWorkouts.length === 0 ? (
        <p className="dashboard-today__none muted">На сегодня тренировок не запланировано</p>
      ) : (
        <ul className="dashboard-today__list">
          {sessions.map((session) => (
            <DashboardSessionRow key={session.id} session={session} isNext={session === next} actions={actions} />
          ))}
          {ownWorkouts.map((workout) => (
            <OwnWorkoutRow key={workout.id} workout={workout} onOpen={actions.openOwnWorkout} />
          ))}
        </ul>
      )}
    </SectionCard>
  );
}
