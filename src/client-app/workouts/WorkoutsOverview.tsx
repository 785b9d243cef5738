/*
 * Lays out the workouts tab: programs, a button for a new workout, attendance totals and the lists
 * of upcoming and past workouts. It keeps no state of its own: the folding of the sections comes
 * from the tab through sections and onSections, and opening anything goes through views. The
 * report on the client's own workout is a dialog over this page, steered by the reportId in views.
 */
import { useMemo } from 'react';
import { createId } from '@/core/ids/createId';
import type { LinkedBundle } from '@/model/client-app/clientBundle';
import { programsByAssignmentOrder } from '@/model/client-app/clientPrograms';
import {
  clientAttendanceSummary,
  clientWorkoutLists,
  sessionViewKind,
  type WorkoutListItem,
} from '@/model/client-app/workoutLists';
import type { LocalDate } from '@/model/records/values';
import { findById } from '@/model/slices/listEdits';
import { clientWorkoutSourceLabel } from '@/model/workouts/client/clientWorkoutLabels';
import { emptyClientWorkout } from '@/model/workouts/client/composeClientWorkout';
import { Button } from '@/ui/controls/Button';
import { Card } from '@/ui/controls/Card';
import { Modal } from '@/ui/dialogs/Modal';
import { useKeptWhileClosing } from '@/ui/dialogs/useDialog';
import { bringIntoView } from '@/ui/forms/bringIntoView';
import { EmptyState } from '@/ui/layout/EmptyState';
import { Page, PageHeader } from '@/ui/layout/Page';
import { Callout } from '@/ui/notices/Callout';
import { scrollBehavior } from '@/ui/styles/motion';
import { ClientOwnWorkoutView } from '@/workouts/own/ClientOwnWorkoutView';
import { AttendanceTotals } from './lists/AttendanceTotals';
import { PAST_TITLE_ID, type SectionsState, WorkoutSections } from './lists/WorkoutSections';
import { ClientProgramCard } from './programs/ClientProgramCard';
import type { WorkoutViews } from './useWorkoutViews';

interface WorkoutsOverviewProps {
  readonly data: LinkedBundle;
  readonly today: LocalDate;
  readonly views: WorkoutViews;
  readonly sections: SectionsState;
  /**
   * Takes only the fields that change. The tab merges them over the current state, so the others
   * stay as they are.
   */
  readonly onSections: (news: Partial<SectionsState>) => void;
}

/** The workouts tab itself: programs, totals and the two lists. */
export function WorkoutsOverview({ data, today, views, sections, onSections }: WorkoutsOverviewProps) {
  const { client, selfWorkoutsEnabled } = data;
  // Worked out again only when the data or the day changes, not when a section is folded.
  const lists = useMemo(() => clientWorkoutLists(data, data.client.id, today), [data, today]);
  const programs = programsByAssignmentOrder(data);
  const attendance = clientAttendanceSummary(data.sessions, client.id, today);
  // With own workouts enabled the page is never empty, since the button for a new one must be
  // reachable. Otherwise all three counts have to be 0: no programs, nothing upcoming and one past
  // workout add up to 1, and the full page is shown.
  const isEmpty = !selfWorkoutsEnabled && programs.length + lists.upcoming.length + lists.past.length === 0;

  function openItem(item: WorkoutListItem) {
    // Noted before the kind is looked at, so the row is marked as opened even if there turns out
    // to be no view for it.
    onSections({ openedId: item.id });
    if (item.kind === 'own') return views.openOwn(item.workout);
    // Only sessions with the coach get this far. The kind names the view to open, and without one
    // the tap leads nowhere.
    const kind = sessionViewKind(item.row);
    if (kind) views.reset({ kind, id: item.id });
  }

  function showPast() {
    // The section has to be opened before the scroll is asked for. If the title is still not in
    // the document, the optional call does nothing.
    onSections({ pastOpen: true });
    // A frame later the list is there to scroll over.
    requestAnimationFrame(() => document.getElementById(PAST_TITLE_ID)?.scrollIntoView({ behavior: scrollBehavior() }));
  }

  if (isEmpty) {
    return (
      <Page>
        <PageHeader title="Тренировки" />
        <Card padding="none" data-testid="client-workouts-empty">
          <EmptyState
            icon="dumbbell"
            title="Тренировок пока не было"
            description={`Расписание составляет ${data.coachName || 'тренер'} — напишите, когда будете готовы.`}
          />
        </Card>
      </Page>
    );
  }

  // The status element is there even when it is empty, because screen readers announce a change
  // inside a live region more dependably than a region that appears with its text. The error's
  // wrapper exists only along with an error, so its ref is called when one appears.
  return (
    <Page data-testid="client-workouts">
      <PageHeader
        title="Тренировки"
        actions={
          <span className="small muted" role="status">
            {views.starting && 'Начинаем тренировку…'}
          </span>
        }
      />
      {views.startError && (
        <div ref={bringIntoView}>
          <Callout tone="danger">{views.startError}</Callout>
        </div>
      )}
      {programs.map((program) => (
        <ClientProgramCard
          key={program.id}
          {...views.programProps(program)}
          purchased={views.purchased.has(program.id)}
          onOpen={() => views.reset({ kind: 'program', id: program.id })}
        />
      ))}
      {selfWorkoutsEnabled && (
        <Button
          variant={programs.length > 0 ? 'secondary' : 'primary'}
          data-testid="client-own-new"
          onClick={() => views.reset({ kind: 'new', workout: emptyClientWorkout(createId('cw'), client.id, today) })}
        >
          + Новая тренировка
        </Button>
      )}
      <AttendanceTotals summary={attendance} testIdPrefix="client-workouts" onClick={showPast} />
      <WorkoutSections
        data={data}
        lists={lists}
        today={today}
        state={sections}
        onChange={onSections}
        onOpen={openItem}
      />
      <OwnWorkoutReport data={data} views={views} />
    </Page>
  );
}

function OwnWorkoutReport({ data, views }: Pick<WorkoutsOverviewProps, 'data' | 'views'>) {
  // Looked up by id on each render, so the dialog shows the current workout. It closes by itself
  // if the workout is no longer in the data.
  const asked = findById(data.clientWorkouts, views.reportId ?? '');
  // The dialog's openness follows asked, but its content follows the kept workout, so the text
  // need not vanish at the moment asked becomes undefined.
  const workout = useKeptWhileClosing(asked !== undefined, asked);
  return (
    <Modal open={asked !== undefined} title="Отчёт о тренировке" onClose={() => views.showReport(null)}>
      {workout && (
        <ClientOwnWorkoutView
          workout={workout}
          caption={clientWorkoutSourceLabel(workout, data.programs)}
          onEdit={views.mayRecord(workout.programId) ? () => views.reset({ kind: 'editor', workout }) : undefined}
        />
      )}
    </Modal>
  );
}
