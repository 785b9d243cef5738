/*
 * Decides how the set panel behaves for one tile of an exercise and turns its buttons into writes.
 * A tile that holds a logged set is edited; otherwise the set is either planned ahead or logged as
 * the next one. Plan changes go through the execution edits, new sets through the logging, and
 * corrections and deletions through the workout actions. Most writes then tell the shared console
 * state which target to take next. Typing also sends a request there, so that the target stays
 * where the coach is working.
 */
import { useState, useSyncExternalStore } from 'react';
import { useAuthSessionRef } from '@/core/auth/authContext';
import { isDumbbellExercise } from '@/model/exercises/dumbbellExercises';
import type { PlannedSet, SetPlan } from '@/model/records/setPlan';
import type { WorkoutSet } from '@/model/records/workout';
import { byId } from '@/model/slices/sliceIndex';
import { liveSetHint } from '@/model/workouts/advice/liveSetHint';
import { executionName } from '@/model/workouts/console/coachExecutions';
import {
  editedSetPatch,
  isMeasuredOtherwise,
  isOnlyPlannedSet,
  loggedSetValues,
  moveLaterSets,
  removePlannedSet,
  type SetPanelValues,
  saveIntoPlan,
  unloggedSetValues,
} from '@/model/workouts/console/consoleEdits';
import {
  type ConsoleExerciseRow,
  nextPosition,
  nextSetInitialValues,
  planAsOffered,
  previousSetAt,
  setSubtitle,
} from '@/model/workouts/console/consoleRows';
import { isAddedExerciseAhead, isPlannedAhead, requestAfterDelete } from '@/model/workouts/console/consoleTarget';
import { isRecordedByClient } from '@/model/workouts/session/recordedBy';
import { rowsOfSet } from '@/model/workouts/session/sessionSets';
import { isCardioExercise } from '@/model/workouts/sets/cardio';
import { formatSetText } from '@/model/workouts/sets/setTexts';
import { applyVoicePhraseToPlan } from '@/model/workouts/voice/voiceSetPhrase';
import type { WorkoutRecords } from '@/model/workouts/workoutRecords';
import { useGetWorkoutState, useWorkoutActions } from '@/state/CoachWorkoutScope';
import { useAppSelector } from '@/state/store/storeHooks';
import { Callout } from '@/ui/notices/Callout';
import { type PanelVoice, WorkoutSetPanel } from '@/workouts/marking/WorkoutSetPanel';
import type { ExecutionEdits } from '@/workouts/screen/useExecutionEdits';
import { useExerciseHistory } from '@/workouts/screen/useExerciseHistory';
import { isPanelVoiceEnabled, onPanelVoiceChange } from '@/workouts/settings/consoleSwitches';
import { SafetyAlert } from './SafetyAlert';
import type { ConsoleState } from './useConsoleTarget';
import type { SetLogging } from './useSetLogging';

const ONLY_SET_MESSAGE =
  'Это единственный подход упражнения. Упражнение останется без подходов — убрать его можно крестиком на карточке.';

interface TargetPanelProps {
  readonly row: ConsoleExerciseRow;
  /**
   * Counts from 0 and may point at a place that has no tile, so the tile is checked before use.
   */
  readonly index: number;
  readonly clientId: string;
  readonly history: WorkoutRecords;
  readonly live: ConsoleState;
  readonly logging: SetLogging;
  readonly edits: ExecutionEdits;
}

/** The set panel for the target tile: which mode it is in, and what its buttons write. */
export function TargetPanel({ row, index, clientId, history, live, logging, edits }: TargetPanelProps) {
  const { execution, sets } = row;
  const { id, sessionId, exerciseId, plan, addedDuringWorkout } = execution;
  const { updateWorkoutSet, deleteWorkoutSet } = useWorkoutActions();
  const getState = useGetWorkoutState();
  const auth = useAuthSessionRef();
  const library = useAppSelector((state) => state.exercises);
  const voiceOn = useSyncExternalStore(onPanelVoiceChange, isPanelVoiceEnabled);
  const { previousSets, hint: startHint } = useExerciseHistory(history, { sessionId, clientId, exerciseId });
  // After a plan is saved, or a planned set deleted and another one stands at its position, the panel must start anew.
  const [planRevision, setPlanRevision] = useState(0);
  // Bound to the id of the set, so the notice does not show up on another set that the panel turns
  // to meanwhile.
  const [deletion, setDeletion] = useState<{ readonly setId: string; readonly failed: boolean } | null>(null);

  const exercise = byId(library).get(exerciseId);
  const cardio = isCardioExercise(exercise);
  const tile = row.tiles[index];
  const subtitle = setSubtitle(index, row.planned, previousSetAt(previousSets, index));
  // Identifies what is being entered in the panel. Any part that differs gives a new key; the
  // revision is there for changes that leave exercise, index and mode as they were.
  const keyOf = (mode: string) => [id, exerciseId, index, mode, planRevision].join();
  const common = {
    name: executionName(execution, library),
    rest: logging.rest.view,
    alert: logging.warning && <SafetyAlert {...logging.warning} onDismiss={logging.dismissWarning} />,
    allowDrops: true,
    timedSwitch: true,
    paired: isDumbbellExercise(exercise),
    cardio,
  };

  function correct(set: WorkoutSet, values: SetPanelValues) {
    // No patch means there is nothing to write, and the request is simply dropped.
    const corrected = editedSetPatch(set, values);
    if (!corrected) return live.ask(null);
    // A double of it would otherwise come to light as another set.
    for (const row of rowsOfSet(getState().workoutSets, set)) {
      // The set itself is updated whoever recorded it. Its other rows are updated only if the
      // client did not record them, so a client's own row is not overwritten through its double.
      if (row.id === set.id || !isRecordedByClient(row)) updateWorkoutSet({ ...corrected, id: row.id });
    }
    live.ask(null);
  }

  function deleteLogged(set: WorkoutSet) {
    // Set before the request starts, so the notice shows during the wait. Only a failure changes
    // it afterwards. Success moves the target on, unless another request has overtaken this one.
    setDeletion({ setId: set.id, failed: false });
    deleteWorkoutSet(set.id).then(
      () => live.askUnlessOvertaken(requestAfterDelete(row, index)),
      () => setDeletion({ setId: set.id, failed: true }),
    );
  }

  // From here to the return the place holds a logged set; all code after this block can rely on
  // the place having none.
  if (tile?.set) {
    const { set } = tile;
    // The client has marked the set that the coach was entering: what he typed stays, to be saved or not.
    const markedMeanwhile = live.request?.place === index;
    // The deletion comes first, then the mark made meanwhile, then the safety alert: the panel has
    // room for one alert, and the first that applies wins.
    const deletionNotice = deletion?.setId === set.id && <DeletionNotice failed={deletion.failed} />;
    return (
      <WorkoutSetPanel
        setKey={keyOf(markedMeanwhile ? 'next' : set.id)}
        {...common}
        mode="edit"
        subtitle={subtitle}
        initial={loggedSetValues(set)}
        alert={deletionNotice || (markedMeanwhile && <MarkedMeanwhile set={set} />) || common.alert}
        onSubmit={(values) => correct(set, values)}
        onDelete={() => deleteLogged(set)}
      />
    );
  }

  // Without it, a run that names no minutes yet would be no valid set.
  const asPlanned = (set: PlannedSet): PlannedSet => (cardio && set.reps === 0 ? { cardio: {}, ...set } : set);
  // The plan as the panel offers it, and the base for every save from it. The spread comes last in
  // the helper above, so a planned set that already has cardio values keeps them.
  const offered = { sets: planAsOffered(execution, sets, index).sets.map(asPlanned) };
  // For an exercise added during the workout, the later sets are adjusted too, by comparing with
  // what was offered. Any other exercise gets the new plan unchanged.
  function writePlan(next: SetPlan) {
    edits.change(id, { plan: addedDuringWorkout ? moveLaterSets(next, index, offered) : next });
    live.releasePlace();
  }
  const savePlan = (values: SetPanelValues) => writePlan(saveIntoPlan(offered, index, asPlanned(values)));
  const next = nextPosition(row);
  // Without a shorter plan there is nothing to delete, and the panel gets no delete handler.
  const shorter = removePlannedSet(plan, next, index);
  // With the next set at index 1, a tile at index 3 is further ahead and opens for planning; index
  // 1 itself does not.
  const isFurtherAhead = tile !== undefined && index > next;
  const isAhead =
    isPlannedAhead(live.request, row, index) || isFurtherAhead || isAddedExerciseAhead(live.rows, id, live.groups);
  const voice: PanelVoice = {
    // Read from the ref at the time of the call, so a session renewed since the last render is
    // used.
    accessToken: () => auth.current.accessToken,
    onPhrase(phrase, before) {
      writePlan(applyVoicePhraseToPlan(offered, index, phrase, before));
      // Must follow writePlan, which ends by releasing the place: the request to stay ahead has to
      // be the last one.
      if (isAhead) stayAhead();
      // Undoes the phrase by writing back the whole plan as it stood when this handler was
      // created, not by reversing single values.
      return () => edits.change(id, { plan });
    },
  };
  const initial = nextSetInitialValues(plan, sets, index, addedDuringWorkout);
  const unlogged = {
    ...common,
    initial: unloggedSetValues(initial),
    deleteMessage: isOnlyPlannedSet(plan, sets.length) ? ONLY_SET_MESSAGE : null,
    onVoice: voiceOn ? voice : undefined,
    onDelete: shorter ? () => deletePlanned(shorter) : undefined,
  };

  function stayAhead() {
    live.ask({ executionId: id, planIndex: index, ahead: true });
  }

  function deletePlanned(rest: SetPlan) {
    edits.change(id, { plan: rest });
    // If the middle one of three planned sets goes, the third moves to index 1 and the rest of the
    // key is unchanged. Only the new revision tells the two sets apart.
    setPlanRevision(planRevision + 1);
    live.ask(requestAfterDelete(row, index));
  }

  // Logs the entered values at once. The row passed on is the one from this render, so it still
  // carries the plan from before a save made here.
  function logNow(values: SetPanelValues) {
    // The client reads the plan on his phone: a plank that is held by the clock must not ask him for repetitions.
    if (isMeasuredOtherwise(plan?.sets[index], values)) savePlan(values);
    logging.log(row, values);
  }
  // Submitting here writes to the plan and logs nothing. Only the secondary button of the first
  // set logs directly.
  if (isAhead) {
    return (
      <WorkoutSetPanel
        setKey={keyOf('next')}
        {...unlogged}
        mode="plan"
        subtitle={`План · ${subtitle}`}
        // Only an exercise that was just added can be begun at once: a later set has others before it.
        secondary={
          index > 0 ? undefined : { label: 'Записать подход сейчас', testId: 'wt-set-done-now', onClick: logNow }
        }
        onSubmit={(values) => {
          // The plan is written before the request is dropped, so the target is chosen anew only
          // after the values have been handed over.
          savePlan(values);
          setPlanRevision(planRevision + 1);
          live.ask(null);
        }}
        onTyped={stayAhead}
      />
    );
  }

  // A hint from the history is used only before the first logged set, and only if the live hint
  // has nothing to say. The badge takes the place of the first two characters of its text.
  const openingHint = sets.length === 0 && startHint && { ...startHint, badge: 'Старт', text: startHint.text.slice(2) };
  // Typing pins the target by place. If a logged set then turns up at this index, the edit branch
  // above recognises that request and keeps the same key, which preserves the typed values.
  return (
    <WorkoutSetPanel
      setKey={keyOf('next')}
      {...unlogged}
      mode="next"
      subtitle={subtitle}
      hint={cardio || initial.cardio ? null : (liveSetHint(plan, sets, index) ?? (openingHint || null))}
      onSubmit={logNow}
      onSavePlan={savePlan}
      onTyped={() => live.ask({ executionId: id, place: index })}
    />
  );
}

/** A client's mark goes from the server first, and a bad line takes seconds to say that it is none. */
function DeletionNotice({ failed }: { readonly failed: boolean }) {
  if (!failed) return <Callout testId="wt-deleting">Удаляем подход…</Callout>;
  return (
    <Callout tone="danger" testId="wt-delete-failed">
      Подход не удалился: нет связи с облаком. Проверьте интернет и удалите ещё раз.
    </Callout>
  );
}

function MarkedMeanwhile({ set }: { readonly set: WorkoutSet }) {
  // Non-breaking spaces around the multiplication sign keep the numbers of a set on one line.
  return (
    <Callout testId="wt-marked-meanwhile">
      {isRecordedByClient(set) ? 'Клиент уже отметил этот подход' : 'Этот подход уже отмечен'}:{' '}
      {formatSetText(set).replaceAll(' × ', '\u00a0×\u00a0')}. Сохраните, если верны ваши числа.
    </Callout>
  );
}
