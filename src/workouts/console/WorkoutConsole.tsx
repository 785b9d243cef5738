/*
 * Runs a whole workout on one screen: the list of exercise cards, the panel for the current set,
 * and the dialogs. The shared target state says which set is current, and the panel, the folded
 * bar and the highlighted card all follow it. Cards do not write anything themselves but send
 * commands to one handler, which edits the exercise, asks for another target or opens a dialog.
 * Before any of this is shown, the plan of the session has to be repaired.
 */
import { useMemo, useState } from 'react';
import { useStableCallback } from '@/core/useStableCallback';
import type { Session } from '@/model/records/session';
import type { ExerciseExecution } from '@/model/records/workout';
import { executionName } from '@/model/workouts/console/coachExecutions';
import { planWithOneMoreSet } from '@/model/workouts/console/consoleEdits';
import { type ConsoleExerciseRow, nextPosition, setSubtitle } from '@/model/workouts/console/consoleRows';
import { isPlannedAhead, requestOfTile, rowOfExecution } from '@/model/workouts/console/consoleTarget';
import { remindersFor, remindersOfSession } from '@/model/workouts/session/reminders';
import { useWorkoutActions, useWorkoutSelector } from '@/state/CoachWorkoutScope';
import { Button } from '@/ui/controls/Button';
import { SessionExerciseList } from '@/workouts/list/SessionExerciseList';
import { useClientProgress } from '@/workouts/progress/useClientProgress';
import { TrainingReminderList } from '@/workouts/reminders/TrainingReminderList';
import { AddExerciseButton } from '@/workouts/screen/AddExerciseButton';
import { PlanNameEditor } from '@/workouts/screen/PlanNameEditor';
import { useExecutionEdits } from '@/workouts/screen/useExecutionEdits';
import { useHistoryRecords } from '@/workouts/screen/useSessionExercises';
import { WorkoutScreen } from '@/workouts/screen/WorkoutScreen';
import { type CardCommand, ConsoleCard } from './ConsoleCard';
import { type ConsoleDialog, ConsoleDialogs, useAddReminder } from './ConsoleDialogs';
import { ConsoleHead } from './ConsoleHead';
import { ConsoleLayout } from './ConsoleLayout';
import { ExerciseProgressDialog } from './ExerciseProgressDialog';
import { FinishedPanel } from './FinishedPanel';
import { TargetPanel } from './TargetPanel';
import { useConsoleTarget } from './useConsoleTarget';
import { useLiveSync } from './useLiveSync';
import { usePlanRepair } from './usePlanRepair';
import { useSetLogging } from './useSetLogging';
import './WorkoutConsole.css';

interface WorkoutConsoleProps {
  readonly session: Session;
  /** Leaves without finishing. */
  readonly onClose: () => void;
  readonly onFinish: () => void;
  /** Says that the session goes beyond the client's package. */
  readonly deductionNotice?: string | null | undefined;
  /** The session is held, and is being corrected. */
  readonly editing?: boolean | undefined;
}

/** Runs one session set by set. */
export function WorkoutConsole(props: WorkoutConsoleProps) {
  // The workout is mounted only once the repair reports that it is done, so its hooks never start
  // on an unrepaired plan. The key discards folding, dialogs and the typed note when another
  // session is opened.
  const isRepaired = usePlanRepair(props.session);
  return (
    <WorkoutScreen label="Тренировка" testId="wt-conduct" className="wt-conduct" onClose={props.onClose}>
      {isRepaired && <LiveWorkout key={props.session.id} {...props} />}
    </WorkoutScreen>
  );
}

function LiveWorkout({ session, onClose, onFinish, deductionNotice, editing = false }: WorkoutConsoleProps) {
  const { id: sessionId, clientId } = session;
  const { acknowledgeTrainingReminder } = useWorkoutActions();
  const library = useWorkoutSelector((state) => state.exercises);
  const allReminders = useWorkoutSelector((state) => state.trainingReminders);
  const history = useHistoryRecords(sessionId);
  const progress = useClientProgress(history, clientId, session.date);
  const reminders = useMemo(
    () => remindersOfSession(allReminders, history.sessions, session),
    [allReminders, history.sessions, session],
  );

  // The target state comes first because the logging below takes it, together with the edits, and
  // works on the same objects as the panel.
  const live = useConsoleTarget(sessionId, editing);
  const { current } = live;
  const edits = useExecutionEdits(sessionId, clientId);
  const logging = useSetLogging(session, live, edits, editing);
  const addReminder = useAddReminder(sessionId);
  useLiveSync(sessionId);

  const [dialog, setDialog] = useState<ConsoleDialog | null>(null);
  const [progressOf, setProgressOf] = useState<string | null>(null);
  const [folded, setFolded] = useState(false);
  const [nextTimeNote, setNextTimeNote] = useState('');
  // A count and not a flag, since several cards can have their setup open: with two open, closing
  // one leaves 1 and the panel stays hidden. Each card has to report every opening and closing
  // once, or the panel stays away or returns too early.
  const [openSetups, setOpenSetups] = useState(0);

  // Serves both the finished panel and the dialogs, so a note typed earlier is kept as well when
  // the coach goes back and then finishes early.
  function finish() {
    addReminder(nextTimeNote);
    // The finish may lead back here, when a package has to be chosen: the note must not be stored twice.
    setNextTimeNote('');
    onFinish();
  }

  const onCommand = useStableCallback((row: ConsoleExerciseRow, command: CardCommand) => {
    const { execution } = row;
    const executionId = execution.id;
    switch (command.kind) {
      case 'tile':
        // Comes before the check below, so tapping the tile that is already being planned still
        // brings a folded panel back.
        setFolded(false);
        // What he has typed there stays.
        if (isPlannedAhead(live.request, row, command.index)) return;
        return live.ask(requestOfTile(row, command.index));
      case 'addSet':
        // The manual completion is cleared along with the longer plan, as the exercise has a set
        // to do again. The request names no index and leaves the choice of the set to the target
        // state.
        edits.change(executionId, { plan: planWithOneMoreSet(execution.plan, row.sets), completedManually: undefined });
        setFolded(false);
        return live.ask({ executionId });
      case 'finish':
        edits.change(executionId, { completedManually: !execution.completedManually });
        // The execution here is still the one from before the edit. If it was marked complete, the
        // tap has reopened it and the next open position is asked for; if not, it has just been
        // completed and the target is left to the automatic choice.
        return live.ask(execution.completedManually ? { executionId, planIndex: nextPosition(row) } : null);
      case 'note':
      case 'remove':
        return setDialog({ kind: command.kind, execution });
      case 'replace':
        // Once sets are logged, replacing goes through a dialog that is told how many are done.
        // With none logged, the exercise picker opens directly.
        return setDialog(
          row.sets.length > 0
            ? { kind: 'replaceBegun', execution, done: row.sets.length }
            : { kind: 'picker', request: { replace: execution } },
        );
      case 'reminder':
        return setDialog({ kind: 'reminder', execution, reminder: command.reminder });
      case 'progress':
        return setProgressOf(execution.exerciseId);
      case 'setup':
        // Computed from the previous count, so reports from two cards in the same update are both
        // counted.
        return setOpenSetups((count) => count + (command.open ? 1 : -1));
    }
  });

  function renderCard({ id, exerciseId }: ExerciseExecution) {
    // An execution without a row gets no card. The row is compared with the current one by
    // identity below, so both have to come from the same rows, or no tile would be marked as the
    // target.
    const row = rowOfExecution(live.rows, id);
    if (!row) return null;
    return (
      <ConsoleCard
        session={session}
        row={row}
        targetIndex={current?.row === row ? current.index : null}
        editing={editing}
        progress={progress.get(exerciseId)}
        reminders={reminders}
        onCommand={onCommand}
      />
    );
  }

  const panel = current ? (
    <TargetPanel {...current} clientId={clientId} history={history} live={live} logging={logging} edits={edits} />
  ) : (
    <FinishedPanel
      hasExercises={live.rows.length > 0}
      editing={editing}
      note={nextTimeNote}
      onNote={setNextTimeNote}
      onFinish={finish}
    />
  );
  // Null when no set is left, and then the layout does not fold: the finished panel stays in sight
  // even if the set panel was folded before.
  const peek = current && {
    name: executionName(current.row.execution, library),
    subtitle: setSubtitle(current.index, current.row.planned),
  };

  // The follow key joins the current exercise, the start of the running rest and the number of
  // sets. A change in any of them scrolls the current card into view, for example when a logged
  // set raises the count from 4 to 5. The progress dialog is closed by clearing its exercise id,
  // after which the lookup is meant to find no progress.
  return (
    <>
      <ConsoleHead session={session} live={live} onClose={onClose} onMenu={() => setDialog({ kind: 'menu' })} />
      <ConsoleLayout
        panel={panel}
        peek={peek}
        folded={folded}
        onFold={setFolded}
        panelHidden={openSetups > 0}
        followKey={[current?.row.execution.id, logging.rest.running?.startedAt, live.sets.length].join()}
      >
        {!session.programId && <PlanNameEditor session={session} testIdPrefix="wt-conduct-plan-name" />}
        <TrainingReminderList
          {...remindersFor(reminders)}
          testId="wt-session-reminders"
          onDismiss={acknowledgeTrainingReminder}
          onEdit={(reminder) => setDialog({ kind: 'reminder', reminder })}
        />
        <SessionExerciseList
          sessionId={sessionId}
          executions={live.executions}
          renderCard={renderCard}
          // The automatic target follows the order, and a moved superset must not take it along.
          onBeforeGroupMove={() => current && live.ask(live.request ?? requestOfTile(current.row, current.index))}
        />
        <AddExerciseButton
          usage="tap:workout.add-exercise"
          onClick={() => setDialog({ kind: 'picker', request: {} })}
        />
        {deductionNotice && !editing && (
          <p className="small muted" data-testid="workout-debt-hint">
            {deductionNotice}
          </p>
        )}
        {current && !editing && (
          <Button
            variant="secondary"
            size="lg"
            data-testid="wt-finish-early-btn"
            data-usage="tap:workout.finish-early"
            onClick={() => setDialog({ kind: 'finish' })}
          >
            Завершить тренировку
          </Button>
        )}
      </ConsoleLayout>
      <ConsoleDialogs
        dialog={dialog}
        onDialog={setDialog}
        sessionId={sessionId}
        editing={editing}
        live={live}
        edits={edits}
        onFinish={finish}
      />
      <ExerciseProgressDialog
        clientId={clientId}
        progress={progress.get(progressOf ?? '')}
        onClose={() => setProgressOf(null)}
      />
    </>
  );
}
