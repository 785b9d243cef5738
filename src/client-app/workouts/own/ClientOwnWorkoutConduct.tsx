/*
 * Runs a client's own workout on screen: the exercise cards, the panel for the current set, the
 * rest timer and the finish. The draft keeper owns the workout. Edits go in through keeper.change,
 * the store subscription brings the new draft back, and the position of the current set is worked
 * out again on each render. Leaving, editing the plan and finishing first wait for keeper.settle,
 * so they go on from a saved workout. A poll brings in news from other devices.
 */
import { useState, useSyncExternalStore } from 'react';
import type { BundleProps } from '@/client-app/shell/places';
import { ConductFrame, FinishBlock } from '@/client-app/workouts/conduct/ConductFrame';
import { useTypedSet } from '@/client-app/workouts/conduct/useTypedSet';
import { PlanNote } from '@/client-app/workouts/plan/PlanNote';
import { formatDayMonth } from '@/core/dates/dateTexts';
import { nowInstant } from '@/core/dates/instant';
import { usePoll } from '@/core/polling/usePoll';
import { createBrowserStorage } from '@/core/storage/keyValueStorage';
import { programNote } from '@/model/client-app/sessionPlan';
import type { ClientWorkout, ClientWorkoutExercise } from '@/model/records/clientWorkout';
import { findById, upsertById } from '@/model/slices/listEdits';
import { programDayLabel } from '@/model/workouts/client/clientWorkoutLabels';
import { clientWorkoutTimes, summarizeClientWorkout } from '@/model/workouts/client/clientWorkoutTexts';
import {
  addClientWorkoutSet,
  CLIENT_WORKOUT_LIMITS,
  moveClientWorkoutExercise,
  removeClientWorkoutSet,
} from '@/model/workouts/client/composeClientWorkout';
import {
  type ClientSetPosition,
  completeClientWorkout,
  findClientWorkoutSet,
  firstUndoneSet,
  markClientWorkoutSet,
  restAfterMark,
  rowProgress,
} from '@/model/workouts/client/conductClientWorkout';
import { type SetPanelValues, unloggedSetValues } from '@/model/workouts/console/consoleEdits';
import { loadOf, setSubtitle } from '@/model/workouts/console/consoleRows';
import { exerciseTraits } from '@/model/workouts/console/exerciseTraits';
import { formatSetCount } from '@/model/workouts/sets/setTexts';
import { SESSION_MARKS_POLL_MS } from '@/persistence/client/myMarks';
import { Button } from '@/ui/controls/Button';
import { IconButton } from '@/ui/controls/IconButton';
import { ClauseDot } from '@/ui/controls/Phrase';
import { useConfirm } from '@/ui/dialogs/useConfirm';
import { Icon } from '@/ui/icons/Icon';
import { useToast } from '@/ui/notices/ToastProvider';
import { CardList } from '@/workouts/list/CardList';
import { useRestTimer } from '@/workouts/marking/useRestTimer';
import { WorkoutExerciseCard } from '@/workouts/marking/WorkoutExerciseCard';
import { WorkoutSetPanel } from '@/workouts/marking/WorkoutSetPanel';
import { AddExerciseButton } from '@/workouts/screen/AddExerciseButton';
import { DraftNotices } from './DraftNotices';
import { createDraftKeeper } from './draftKeeper';
import { OwnWorkoutFinished } from './OwnWorkoutFinished';
import { useOwnWorkoutDialogs } from './useOwnWorkoutDialogs';
import { useOwnWorkoutWrites } from './useOwnWorkoutWrites';

interface ClientOwnWorkoutConductProps extends BundleProps {
  /** Read once: from then on the screen's own version is the newest. */
  readonly workout: ClientWorkout;
  readonly onBack: () => void;
  /**
   * Gets the version that keeper.settle returned, not the one on screen.
   */
  readonly onEditPlan: (workout: ClientWorkout) => void;
}

/** The console in which a client does a workout of his own, set by set. */
export function ClientOwnWorkoutConduct(props: ClientOwnWorkoutConductProps) {
  const { data, onBack } = props;
  const { showToast } = useToast();
  const writes = useOwnWorkoutWrites(props);
  // The initializer keeps one keeper for the life of the screen. Later renders with another
  // props.workout don't replace the draft, which would lose marks not yet saved.
  const [keeper] = useState(() =>
    createDraftKeeper({
      workout: props.workout,
      storage: createBrowserStorage(),
      key: writes.draftKeyOf(props.workout),
      send: writes.saveMarks,
      load: writes.readNews,
      onStored: writes.show,
    }),
  );
  // keeper.state.get must return the same object until something changes, or React would keep
  // rendering again.
  const draft = useSyncExternalStore(keeper.state.subscribe, keeper.state.get);
  const { workout, closing } = draft;
  // «На время» or a number may have been a slip: a correction finds here what the later sets of that exercise were.
  const [beforeMark, setBeforeMark] = useState(workout);
  // Null means no choice by hand: the panel then follows the first undone set.
  const [selected, setSelected] = useState<ClientSetPosition | null>(null);
  // The exercise of his last mark. Which it was before the screen was opened is not known: one that is begun, then.
  const [underWay, setUnderWay] = useState(() => workout.exercises.findLast(isHalfDone)?.id);
  const typed = useTypedSet();
  const [folded, setFolded] = useState(false);
  const [finished, setFinished] = useState(false);
  const rest = useRestTimer();
  const { ask, dialog: question } = useConfirm();
  const { openMenu, openPicker, dialogs } = useOwnWorkoutDialogs(
    workout,
    data.exercises,
    keeper.change,
    select,
    addSet,
  );

  // The chosen set may have gone, removed here or on another device. It is looked up again on each
  // render, and if it isn't found the panel falls back to firstUndoneSet, which is told the
  // exercise under way.
  const position = selected && findClientWorkoutSet(workout, selected) ? selected : firstUndoneSet(workout, underWay);
  const found = position && findClientWorkoutSet(workout, position);
  // Falsy when no set is left to do and none is chosen. The panel's place then goes to the finish
  // block, if the workout has sets at all.
  const current = position && found && { ...position, ...found };
  // Undefined when the program or the day isn't found in the bundle. The screen's title then falls
  // back to the general one.
  const day = findById(findById(data.programs, workout.programId ?? '')?.days ?? [], workout.dayId ?? '');
  const traitsOf = ({ name, exerciseId }: ClientWorkoutExercise) => ({
    name,
    ...exerciseTraits(data.exercises, exerciseId),
  });

  // An outcome other than done is treated as a workout deleted elsewhere: its local trace is
  // forgotten before leaving. The abort is checked after the wait, because the screen may have
  // closed while the refresh was running.
  usePoll(async (stopped) => {
    const outcome = await keeper.refresh();
    if (outcome === 'done' || stopped.aborted) return;
    showToast('Эту тренировку удалили на другом устройстве');
    writes.forget(workout.id);
    onBack();
  }, SESSION_MARKS_POLL_MS);

  // Any change of set drops what was typed for the earlier one and unfolds the panel, so that the
  // newly chosen set is in sight.
  function select(next: ClientSetPosition | null) {
    setSelected(next);
    typed.forget();
    setFolded(false);
  }

  function addSet(row: ClientWorkoutExercise) {
    // The change doesn't alter row, which is still the exercise without the new set, so the
    // progress below is the one from before. With 2 of 3 done the current set stays. With 3 of 3
    // done the exercise becomes the one under way, so that the panel can go to its fourth set.
    keeper.change((latest) => addClientWorkoutSet(latest, row.id));
    const { done, total } = rowProgress(row);
    if (done < total) return;
    select(null);
    setUnderWay(row.id);
  }

  // When settle returns nothing the action is dropped and the screen stays as it is, with the
  // draft's notices still in sight.
  async function onceSaved(act: (saved: ClientWorkout) => void) {
    const saved = await keeper.settle();
    if (saved) act(saved);
  }

  function close() {
    // Without a problem, leaving waits for the save. With one, waiting might not end in a save, so
    // he is asked whether to give up the last marks.
    if (!draft.problem) return void onceSaved(() => onBack());
    ask({
      variant: 'danger',
      title: 'Выйти без сохранения?',
      message: 'Последние отметки не дошли до облака. Если выйти сейчас, их не будет ни у вас, ни у тренера.',
      confirmLabel: 'Выйти',
      onConfirm() {
        // The draft is discarded before leaving, as he has just agreed to lose it.
        keeper.discard();
        onBack();
      },
    });
  }

  function finish() {
    // The completion is an edit like the others and goes through the keeper. The finished screen
    // waits until it has been saved.
    keeper.change((latest) => completeClientWorkout(latest, nowInstant()));
    void onceSaved(() => setFinished(true));
  }

  // Example: with 9 of 12 sets done the button passes 3, and those three stay unmarked.
  function askToFinish(openSets: number) {
    ask({
      title: 'Завершить тренировку?',
      message: `По плану осталось ${formatSetCount(openSets)}. В отчёте они останутся без отметки.`,
      confirmLabel: 'Завершить',
      onConfirm: finish,
    });
  }

  function renderCard(row: ClientWorkoutExercise) {
    const { done, total } = rowProgress(row);
    // Compared by reference, so findClientWorkoutSet has to return the row object itself and not a
    // copy. A done set that is current is one opened for correction: its tile keeps the done
    // status and is shown as selected.
    const currentIndex = current?.exercise === row ? current.index : null;
    // An exercise may stand in the workout more than once. This is its turn among the rows with
    // the same exerciseId: if rows 0 and 3 share one, row 3 gets place 1. programNote needs it to
    // tell them apart.
    const place = workout.exercises.filter(({ exerciseId }) => exerciseId === row.exerciseId).indexOf(row);
    return (
      <WorkoutExerciseCard
        {...traitsOf(row)}
        tiles={row.sets.map((set, index) => ({
          ...loadOf(set),
          status: set.done ? 'done' : index === currentIndex ? 'current' : 'next',
          selected: set.done && index === currentIndex,
          limit: set.effort === 3,
        }))}
        state={done === total ? 'done' : currentIndex === null ? 'next' : 'current'}
        count={`${done} из ${total}`}
        aboveTiles={<PlanNote note={programNote(day, { ...row, place })} testId="own-conduct-note" />}
        onTileClick={(index) => select({ rowId: row.id, index })}
        onAddSet={total < CLIENT_WORKOUT_LIMITS.setsPerExercise ? () => addSet(row) : undefined}
        onMenu={() => openMenu(row.id)}
      />
    );
  }

  function renderPanel({ rowId, index, exercise, set }: NonNullable<typeof current>) {
    const traits = traitsOf(exercise);
    function mark(values: SetPanelValues) {
      // For a cardio exercise an empty cardio record is put in first and the panel's values are
      // spread over it, so a record in the values wins. The result serves both as the new draft
      // and for the decision about rest below.
      const marked = markClientWorkoutSet(
        workout,
        { rowId, index },
        traits.cardio ? { cardio: {}, ...values } : values,
        beforeMark,
      );
      // Keeps this exercise as it was just before an open set was marked. Correcting a done set
      // doesn't overwrite it, or the values from before the slip would be gone. The other
      // exercises keep their earlier copies.
      if (!set.done && !set.cardio)
        setBeforeMark({ ...beforeMark, exercises: upsertById(beforeMark.exercises, exercise) });
      keeper.change(() => marked);
      select(null);
      // A correction leaves the exercise under way as it was, so after mending an older set the
      // panel returns to where he was working.
      if (!set.done) setUnderWay(rowId);
      // A first mark either starts the rest or ends one that is running. A correction that calls
      // for no rest leaves the timer alone.
      if (restAfterMark(set.done, marked)) rest.start({ startedAt: Date.now() });
      else if (!set.done) rest.end();
    }
    // Offered for a done set while the exercise has more than one, so deleting from here doesn't
    // leave an exercise without sets.
    function remove() {
      keeper.change((latest) => removeClientWorkoutSet(latest, rowId, index));
      select(null);
    }
    // A set with no reps shows those it had before the mark: 0 now and 8 in beforeMark gives 8. If
    // neither has any, it is 0.
    const reps = set.reps || (findClientWorkoutSet(beforeMark, { rowId, index })?.set.reps ?? 0);
    const shown = [rowId, exercise.exerciseId].join();
    // Example: row r1 with exercise e5, third set, not done, gives r1,e5,2,false. Marking the set
    // changes the key, and so does putting another exercise in the row. Once he has typed,
    // typed.keyOf holds on to the key he typed under while row and exercise stay the same.
    const setKey = [shown, index, set.done].join();
    return (
      <WorkoutSetPanel
        setKey={typed.keyOf(shown, setKey)}
        onTyped={() => typed.keep(shown, setKey)}
        {...traits}
        timedSwitch
        subtitle={setSubtitle(index, exercise.sets.length)}
        mode={set.done ? 'edit' : 'next'}
        initial={{ ...unloggedSetValues({ ...set, reps }), effort: set.effort ?? 2 }}
        showTechnique={false}
        rest={rest.view}
        onSubmit={mark}
        onDelete={set.done && exercise.sets.length > 1 ? remove : undefined}
      />
    );
  }

  // Has to stay below the hooks: React needs the same hooks in the same order on each render, also
  // on the one that finishes.
  if (finished) return <OwnWorkoutFinished data={data} workout={workout} onClose={onBack} />;

  // With no planned sets there is neither a panel nor a finish block. The early finish shows just
  // between the ends: at 0 of 12 and 12 of 12 it is absent, at 5 of 12 it is there.
  const { doneSets, plannedSets } = summarizeClientWorkout(workout);
  const programLabel = programDayLabel(workout, data.programs);
  const { start } = clientWorkoutTimes(workout);
  const finishBlock = (
    <FinishBlock text="Все подходы отмечены — тренер увидит тренировку в вашей карточке." testId="own-conduct-finish">
      <Button size="lg" disabled={closing} data-testid="own-conduct-done" onClick={finish}>
        {closing ? 'Сохраняем…' : 'Завершить тренировку'}
      </Button>
    </FinishBlock>
  );

  // The strip's share is done sets by all sets, so 2 of 4 gives 0.5, and the floor of 1 keeps an
  // exercise without sets at 0 instead of dividing by zero. followKey changes with the current set
  // and also when a rest starts.
  return (
    <ConductFrame
      label="Своя тренировка"
      testId="client-own-conduct"
      head={{
        title: day?.name ?? 'Своя тренировка',
        subtitle: `${formatDayMonth(workout.date)} · подходов ${doneSets} из ${plannedSets}`,
        subtitleTestId: 'own-conduct-sub',
        onBack: close,
        action: (
          <IconButton
            aria-label="Изменить план"
            title="Изменить план"
            disabled={closing}
            data-testid="own-conduct-edit"
            onClick={() => onceSaved(props.onEditPlan)}
          >
            <Icon name="edit" size={20} />
          </IconButton>
        ),
      }}
      strip={workout.exercises.map((row) => ({
        key: row.id,
        share: rowProgress(row).done / Math.max(1, row.sets.length),
        current: row === current?.exercise,
      }))}
      notices={<DraftNotices draft={draft} onRetry={keeper.retry} />}
      panel={current ? renderPanel(current) : plannedSets > 0 && finishBlock}
      peek={
        current && { name: current.exercise.name, subtitle: setSubtitle(current.index, current.exercise.sets.length) }
      }
      folded={folded}
      onFold={setFolded}
      panelHidden={plannedSets === 0}
      followKey={[current?.rowId, current?.index, rest.running?.startedAt].join()}
      dialogs={
        <>
          <span className="visually-hidden" role="status">
            {draft.saving && 'Сохраняем тренировку…'}
          </span>
          {dialogs}
          {question}
        </>
      }
    >
      {(programLabel || start) && (
        <div className="small muted">
          {programLabel && (
            <p data-testid="own-conduct-program">
              {programLabel}
              <ClauseDot />
              изменения только в этой тренировке
            </p>
          )}
          {start && (
            <p data-testid="own-conduct-started">
              Самостоятельная
              <ClauseDot />
              начало: {start}
            </p>
          )}
        </div>
      )}
      <CardList
        groups={workout.exercises.map((row) => [{ key: row.id, card: renderCard(row) }])}
        onMove={(rowId, index) => keeper.change((latest) => moveClientWorkoutExercise(latest, rowId, index))}
        testIdPrefix="own-conduct"
      />
      {workout.exercises.length < CLIENT_WORKOUT_LIMITS.exercises && (
        <AddExerciseButton testId="own-conduct-add-exercise" onClick={openPicker} />
      )}
      {doneSets > 0 && doneSets < plannedSets && (
        <Button
          variant="secondary"
          size="lg"
          disabled={closing}
          data-testid="own-conduct-finish-early"
          onClick={() => askToFinish(plannedSets - doneSets)}
        >
          Завершить тренировку
        </Button>
      )}
    </ConductFrame>
  );
}

/**
 * True for 2 of 4, false for 0 of 4 and 4 of 4. An exercise without sets isn't half done either,
 * as 0 > 0 fails.
 */
function isHalfDone(row: ClientWorkoutExercise): boolean {
  const { done, total } = rowProgress(row);
  return done > 0 && done < total;
}
