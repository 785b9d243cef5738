/*
 * Switches the workouts tab between its overview and the one view that is open over it. The hook
 * useWorkoutViews holds which view that is; renderView turns it into a screen by finding the
 * record in the current data. If there is no view, or its record is not found, the overview is
 * drawn. State that must outlast a change of view is therefore kept here and passed down.
 */
import { type ReactNode, useState } from 'react';
import { ExerciseProgressPage } from '@/body/progress/ExerciseProgressPage';
import { useClientExerciseGoal } from '@/client-app/data/useClientExerciseGoal';
import type { BundleProps } from '@/client-app/shell/places';
import { useToday } from '@/core/dates/useClock';
import { clientTrainingLog } from '@/model/client-app/trainingLog';
import type { ExercisePerformance } from '@/model/progress/performances';
import { findById } from '@/model/slices/listEdits';
import { byId } from '@/model/slices/sliceIndex';
import { ClientSessionFact } from './ClientSessionFact';
import type { SectionsState } from './lists/WorkoutSections';
import { ClientOwnWorkoutConduct } from './own/ClientOwnWorkoutConduct';
import { ClientOwnWorkoutEditorScreen } from './own/ClientOwnWorkoutEditorScreen';
import { ClientSessionPlanScreen } from './plan/ClientSessionPlanScreen';
import { ClientProgramView } from './programs/ClientProgramView';
import { useWorkoutViews, type WorkoutView } from './useWorkoutViews';
import { WorkoutsOverview } from './WorkoutsOverview';

/** Everything that the client trains, with his coach and on his own. */
export function ClientWorkoutsTab({ data, updateData }: BundleProps) {
  const bundle = { data, updateData };
  const today = useToday();
  const views = useWorkoutViews(bundle, today);
  const { view, back } = views;
  // Kept here because the overview unmounts while a view is open. Going back finds the sections
  // folded as they were left.
  const [sections, setSections] = useState<SectionsState>({ upcomingOpen: true, pastOpen: true, allUpcoming: false });
  // A hook may not be called conditionally, so it runs for every view and gets a real exercise id
  // only while progress is open.
  const goal = useClientExerciseGoal(data, updateData, view?.kind === 'progress' ? view.id : '');
  const progressOf = (id: string) => clientTrainingLog(data, today).exercises.find((one) => one.exerciseId === id);

  const openProgress = (id: string) => views.open({ kind: 'progress', id });

  function openPerformance({ workoutId }: ExercisePerformance) {
    // A performance may come from a session with the coach or from the client's own workout, and
    // only a lookup among the sessions tells which.
    const withCoach = byId(data.sessions).has(workoutId);
    views.reset(withCoach ? { kind: 'fact', id: workoutId } : undefined);
    // The report of his own workout is a dialog inside the overview, so the open view has to be
    // cleared for it to appear.
    if (!withCoach) views.showReport(workoutId);
  }

  /** Nothing when what it shows has gone with a refresh. */
  function renderView(opened: WorkoutView): ReactNode {
    switch (opened.kind) {
      case 'plan': {
        // Found anew on each render, so the screen gets the session as it stands after a refresh.
        const session = byId(data.sessions).get(opened.id);
        return (
          session && (
            <ClientSessionPlanScreen
              key={session.id}
              {...bundle}
              session={session}
              backLabel="Тренировки"
              onBack={back}
              onOpenExercise={openProgress}
            />
          )
        );
      }
      case 'fact': {
        const session = byId(data.sessions).get(opened.id);
        return (
          session && (
            <ClientSessionFact
              {...bundle}
              session={session}
              backTo="Тренировки"
              onBack={back}
              onOpenExercise={openProgress}
            />
          )
        );
      }
      case 'progress': {
        const progress = progressOf(opened.id);
        return (
          progress && (
            <ExerciseProgressPage
              {...goal}
              progress={progress}
              library={data.exercises}
              backLabel="Тренировка"
              onBack={back}
              onOpenWorkout={openPerformance}
            />
          )
        );
      }
      case 'program': {
        const program = findById(data.programs, opened.id);
        return (
          program && <ClientProgramView {...views.programProps(program)} exercises={data.exercises} onBack={back} />
        );
      }
      // These two kinds, like 'conduct', carry the workout itself and not an id. A new workout
      // need not be in the data yet, so there is no lookup that could come back empty.
      case 'new':
      case 'editor':
        return (
          <ClientOwnWorkoutEditorScreen
            {...bundle}
            workout={opened.workout}
            isNew={opened.kind === 'new'}
            onBack={back}
          />
        );
      case 'conduct':
        return (
          <ClientOwnWorkoutConduct
            key={opened.workout.id}
            {...bundle}
            workout={opened.workout}
            onBack={back}
            onEditPlan={(workout) => views.reset({ kind: 'editor', workout })}
          />
        );
    }
  }

  // A missing view and a missing record both give undefined here, and the ?? turns either into the
  // overview.
  return (
    (view && renderView(view)) ?? (
      <WorkoutsOverview
        data={data}
        today={today}
        views={views}
        sections={sections}
        onSections={(news) => setSections((now) => ({ ...now, ...news }))}
      />
    )
  );
}
