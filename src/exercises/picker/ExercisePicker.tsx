/*
 * Shows a panel for finding and choosing one exercise or several, with a form for making a new
 * one. The query decides what is listed: the visible exercises are filtered by it, and the result
 * is drawn in two steps to keep typing quick. `mode` switches between the list and the form; the
 * query and the ticks are held above both and survive the switch. A choice leaves through a
 * callback, and closing is left to the host.
 */
import { useCallback, useDeferredValue, useEffect, useLayoutEffect, useMemo, useRef, useState } from 'react';
import { preloadWhenIdle } from '@/core/loading/lazyPart';
import { MusclePicker } from '@/exercises/muscles/MusclePicker';
import {
  type ExerciseChip,
  type ExerciseQuery,
  exercisesForMuscle,
  findExercises,
  preferMuscleGroup,
  visibleExercises,
  visibleMuscleGroups,
} from '@/model/exercises/exerciseSearch';
import { muscleName } from '@/model/exercises/tables/muscleTable';
import type { Exercise } from '@/model/records/exercise';
import { findById, removeById } from '@/model/slices/listEdits';
import { Button } from '@/ui/controls/Button';
import { SearchField } from '@/ui/forms/SearchField';
import { lazyBlock } from '@/ui/layout/lazyBlock';
import { EquipmentFilterSelect } from './EquipmentFilterSelect';
import { ExerciseFilterChips } from './ExerciseFilterChips';
import { FilterButton } from './FilterButton';
import { PickerPanel } from './PickerPanel';
import { PickerRow } from './PickerRow';
import { useExerciseQuery } from './useExerciseQuery';
import './ExercisePicker.css';

const ExerciseForm = lazyBlock(async () => (await import('@/exercises/form/ExerciseForm')).ExerciseForm, 420);

const FIRST_ROWS = 12;

/**
 * If both callbacks for a choice are given, `onSelectMany` wins: rows are then ticked, and the
 * form hands over through it as well.
 */
interface ExercisePickerProps {
  readonly exercises: readonly Exercise[];
  /** Shown as already added. */
  readonly disabledIds?: ReadonlySet<string> | undefined;
  /** An exercise that was made here is not in the library yet: the host adds it. */
  readonly onSelect?: ((exercise: Exercise) => void) | undefined;
  /** In place of `onSelect`: several are ticked, and handed over in that order. */
  readonly onSelectMany?: ((exercises: readonly Exercise[]) => void) | undefined;
  readonly onClose: () => void;
  readonly focusSearch?: boolean | undefined;
  /** Its exercises come first. */
  readonly preferredGroup?: string | null | undefined;
  readonly title?: string | undefined;
  readonly allowCreate?: boolean | undefined;
  /** Makes each row's picture a button. */
  readonly onTechnique?: ((exercise: Exercise) => void) | undefined;
}

/** Open for as long as it is drawn; after a choice the host takes it away. */
export function ExercisePicker(props: ExercisePickerProps) {
  const { exercises, disabledIds, onSelect, onSelectMany, onClose, preferredGroup, onTechnique } = props;
  const { focusSearch = true, title = 'Добавить упражнение', allowCreate = true } = props;
  const { query, refine, chooseChip, chooseMuscle } = useExerciseQuery();
  const [equipmentOpen, setEquipmentOpen] = useState(false);
  const [musclesOpen, setMusclesOpen] = useState(false);
  // 'returned' shows the same list as 'opened', but the search field no longer takes the focus, so
  // coming back from the form does not call up the keyboard.
  const [mode, setMode] = useState<'opened' | 'creating' | 'returned'>('opened');
  // In the order of ticking. Whole exercises are kept, so one that a later search filters out is
  // still handed over.
  const [picked, setPicked] = useState<readonly Exercise[]>([]);
  const scroller = useRef<HTMLDivElement>(null);

  const library = visibleExercises(exercises);
  // The preferred group counts only while no muscle is chosen.
  const found = useMemo(
    () => findExercises(query.muscle ? library : preferMuscleGroup(library, preferredGroup), query),
    [library, query, preferredGroup],
  );
  // The opening and every key are answered with a screenful; the other rows follow once that is painted.
  const isPainted = useDeferredValue<ExerciseQuery | null>(query, null) === query;
  // After a key the deferred value is still the former query, so the comparison by identity fails
  // and at most 12 rows are drawn. React then renders again with the new value, and the rest
  // appear. The initial null does the same for the first drawing. The count and the empty message
  // go by the full `found`.
  const drawn = isPainted ? found : found.slice(0, FIRST_ROWS);

  // What `preloadWhenIdle` returns is given to React as the clean-up of the effect.
  useEffect(() => (allowCreate ? preloadWhenIdle(ExerciseForm.part) : undefined), [allowCreate]);
  // Another list, and the figure above it, start at the top.
  useLayoutEffect(() => void scroller.current?.scrollTo(0, 0), [query, musclesOpen]);

  // A chip clears the chosen muscle, so the figure is put away along with it.
  const onChip = useCallback(
    (chip: ExerciseChip) => {
      chooseChip(chip);
      setMusclesOpen(false);
    },
    [chooseChip],
  );
  const toggleMuscles = useCallback(() => setMusclesOpen((open) => !open), []);
  // The updater reads the current list itself, so the callback needs no dependencies and keeps its
  // identity. Otherwise each tick would redraw all the memoized rows instead of the one that
  // changed.
  const togglePicked = useCallback(
    (exercise: Exercise) =>
      setPicked((list) => (findById(list, exercise.id) ? removeById(list, exercise.id) : [...list, exercise])),
    [],
  );

  // Takes an exercise from the form, new or existing. Where several may be chosen, it goes out at
  // once together with the ticked ones, and stands last. Removing it first prevents a double: with
  // A and B ticked, taking A from the form hands over B, A.
  function handOver(exercise: Exercise) {
    if (onSelectMany) onSelectMany([...removeById(picked, exercise.id), exercise]);
    else onSelect?.(exercise);
  }

  // The form takes the place of the whole list, and starts with the search text as its name, so a
  // fruitless search need not be typed again.
  if (mode === 'creating') {
    return (
      <PickerPanel title="Новое упражнение" onBack={() => setMode('returned')} onClose={onClose}>
        <div className="picker-scroller modal-body" data-testid="picker-create">
          <ExerciseForm
            initialName={query.text.trim()}
            muscleGroups={visibleMuscleGroups(exercises)}
            library={library}
            useExistingLabel="Добавить"
            // What is already added must not get in a second time by way of the form.
            onUseExisting={(exercise) => (disabledIds?.has(exercise.id) ? setMode('returned') : handOver(exercise))}
            onSubmit={handOver}
          />
        </div>
      </PickerPanel>
    );
  }

  // Has to agree with the roles in PickerRow, which depend on `onTechnique` in the same way.
  const listRole = onTechnique ? 'group' : 'listbox';
  return (
    <PickerPanel title={title} onBack={undefined} onClose={onClose}>
      <div className="picker-filters stack stack--tight">
        <div className="row">
          <SearchField
            className="grow"
            placeholder="Поиск по библиотеке..."
            aria-label="Поиск упражнения"
            data-testid="picker-search"
            autoFocus={focusSearch && mode === 'opened'}
            value={query.text}
            onChange={(text) => refine({ text })}
          />
          <FilterButton
            count={query.equipment ? 1 : 0}
            aria-label="Оборудование"
            aria-expanded={equipmentOpen}
            data-testid="picker-equipment-toggle"
            onClick={() => setEquipmentOpen(!equipmentOpen)}
          />
        </div>
        {(equipmentOpen || query.equipment) && (
          <EquipmentFilterSelect
            exercises={library}
            testId="picker-equipment"
            value={query.equipment}
            onChange={(equipment) => refine({ equipment })}
          />
        )}
        <ExerciseFilterChips
          exercises={exercises}
          value={query.chip}
          onChange={onChip}
          muscleLabel={query.muscle && muscleName(query.muscle)}
          onMuscle={toggleMuscles}
          testId="picker-chips"
        />
      </div>
      <div ref={scroller} className="picker-scroller">
        {musclesOpen && (
          <MusclePicker
            selected={query.muscle}
            found={query.muscle ? exercisesForMuscle(library, query.muscle).length : 0}
            onChange={(muscle) => {
              chooseMuscle(muscle);
              // A chosen muscle closes the figure to make room for the list; clearing the muscle
              // leaves the figure open for another choice.
              setMusclesOpen(muscle === null);
            }}
          />
        )}
        {found.length === 0 ? (
          <p className="picker-nothing muted" role="status">
            Упражнения не найдены
          </p>
        ) : (
          <div
            {...{ role: listRole, 'aria-label': 'Упражнения', 'aria-multiselectable': onSelectMany && !onTechnique }}
          >
            {drawn.map((exercise) => (
              <PickerRow
                key={exercise.id}
                exercise={exercise}
                disabled={disabledIds?.has(exercise.id) ?? false}
                picked={onSelectMany && findById(picked, exercise.id) !== undefined}
                onChoose={onSelectMany || !onSelect ? togglePicked : onSelect}
                onTechnique={onTechnique}
              />
            ))}
          </div>
        )}
      </div>
      {(allowCreate || picked.length > 0) && (
        <div className="picker-actions">
          {allowCreate && (
            <Button variant="ghost" onClick={() => setMode('creating')}>
              + Создать новое упражнение
            </Button>
          )}
          {picked.length > 0 && (
            <Button size="lg" data-testid="picker-add-many" onClick={() => onSelectMany?.(picked)}>
              {`Добавить: ${picked.length}`}
            </Button>
          )}
        </div>
      )}
    </PickerPanel>
  );
}
