/*
 * Lists the coach's own workouts, upcoming or past, and is a place to add one. The list comes
 * straight from the store and is split by today's date; the page itself holds only the choice
 * between the two halves. Tapping a row or the add button goes through the shared dialogs hook,
 * whose element is drawn at the end of the page. What is saved there returns through the store,
 * with no callback to the page.
 */
import { useState } from 'react';
import { useToday } from '@/core/dates/useClock';
import { formatExerciseCount } from '@/core/text/plural';
import { COACH_WORKOUT_NAME } from '@/model/schedule/calendar/calendarItems';
import { splitCoachWorkouts } from '@/model/workouts/coach/coachWorkoutPlanning';
import { SessionStatusBadge, sessionWhenText } from '@/schedule/session/SessionSummary';
import { useAppSelector } from '@/state/store/storeHooks';
import { Button } from '@/ui/controls/Button';
import { Card } from '@/ui/controls/Card';
import { ListRow, RowText } from '@/ui/controls/ListRow';
import { SegmentedControl } from '@/ui/controls/SegmentedControl';
import { BackButton } from '@/ui/dialogs/BackButton';
import { FormFooter } from '@/ui/forms/FormFooter';
import { EmptyState } from '@/ui/layout/EmptyState';
import { Page, PageHeader } from '@/ui/layout/Page';
import { useCoachNavigation } from '@/ui/navigation/coachNavigation';
import { useCoachWorkoutDialogs } from './useCoachWorkoutDialogs';

/**
 * The keys are also the type of the list choice and must match the names that splitCoachWorkouts
 * returns. Another list would need a text here and an option in the switch as well.
 */
const EMPTY_TEXTS = {
  upcoming: { title: 'Первая личная тренировка', description: 'Выберите время и составьте план своей тренировки.' },
  history: {
    title: 'Личная история появится здесь',
    description: 'Здесь будут результаты выполненных и отменённых тренировок.',
  },
} as const;

export function CoachWorkoutsPage() {
  const { onBack } = useCoachNavigation();
  const workouts = useAppSelector((state) => state.coachWorkouts);
  // open and create only change the hook's state. Nothing appears unless the page also renders the
  // dialogs element.
  const { open, create, dialogs } = useCoachWorkoutDialogs();
  const [list, setList] = useState<keyof typeof EMPTY_TEXTS>('upcoming');
  // Worked out on each render rather than kept in state, so a workout whose status changes in the
  // store is sorted anew.
  const listed = splitCoachWorkouts(workouts, useToday())[list];

  return (
    <Page narrow data-testid="coach-workouts-page">
      <BackButton to="Профиль" onClick={() => onBack()} />
      <PageHeader title="Мои тренировки" />
      <SegmentedControl
        label="Какие тренировки показывать"
        value={list}
        options={[
          { value: 'upcoming', label: 'Предстоящие' },
          { value: 'history', label: 'История' },
        ]}
        onChange={setList}
      />
      {listed.length === 0 ? (
        <EmptyState icon="dumbbell" {...EMPTY_TEXTS[list]} />
      ) : (
        <Card variant="flat-list">
          {listed.map((workout) => (
            <ListRow
              key={workout.id}
              trailing={<SessionStatusBadge status={workout.status} />}
              data-testid="coach-workout-row"
              onClick={() => open(workout.id)}
            >
              <RowText
                title={sessionWhenText(workout)}
                note={`${workout.planName?.trim() || COACH_WORKOUT_NAME} · ${formatExerciseCount(workout.executions.length)}`}
              />
            </ListRow>
          ))}
        </Card>
      )}
      <FormFooter>
        <Button data-testid="add-coach-workout" onClick={() => create()}>
          + Моя тренировка
        </Button>
      </FormFooter>
      {dialogs}
    </Page>
  );
}
