/*
 * Draws the library's exercises in titled sections, either all of them or those a query finds. The
 * full view shows frequent exercises first, then the coach's own, then the built-in ones by muscle
 * group, while a search gives one section with a count. Both views are memoized and share
 * `Section`, which turns a list into rows.
 */
import { memo, type ReactNode, useDeferredValue } from 'react';
import { MuscleGroupIcon } from '@/exercises/media/MuscleGroupIcon';
import {
  type ExerciseQuery,
  findExercises,
  groupExercisesByMuscleGroup,
  visibleExercises,
} from '@/model/exercises/exerciseSearch';
import { frequentExerciseIds } from '@/model/exercises/frequentExercises';
import type { AppState } from '@/model/records/appState';
import type { Exercise } from '@/model/records/exercise';
import { byId } from '@/model/slices/sliceIndex';
import { useAppSelector } from '@/state/store/storeHooks';
import { Card } from '@/ui/controls/Card';
import { Icon } from '@/ui/icons/Icon';
import { ExerciseRow } from './ExerciseRow';
import './LibrarySections.css';

interface ListProps {
  readonly exercises: readonly Exercise[];
  readonly onOpen: (exercise: Exercise) => void;
}

/**
 * A group not listed here yields undefined, and React then leaves the attribute out.
 */
const GROUP_TEST_IDS: ReadonlyMap<string, string> = new Map([
  ['Кроссфит', 'ex-group-crossfit'],
  ['Растяжка', 'ex-group-stretch'],
  ['МФР', 'ex-group-mfr'],
]);

/**
 * Defined once outside the component, so the store hook gets the same selector on each render.
 */
const selectFrequentIds = (state: AppState) => frequentExerciseIds(state.workoutSets);

/** The whole library, when nothing is searched for. */
export const LibrarySections = memo(function LibrarySections({ exercises, onOpen }: ListProps) {
  const visible = visibleExercises(exercises);
  // Keeps the order of the ids and drops those without a visible exercise: for a, b, c with b
  // hidden, the result is a, c. These exercises also stay in their own sections below.
  const frequent = useAppSelector(selectFrequentIds).flatMap((id) => byId(visible).get(id) ?? []);
  // Own exercises are listed together whatever their muscle group; only built-in ones go on to be
  // grouped.
  const own = visible.filter(({ source }) => source === 'custom');
  const groups = groupExercisesByMuscleGroup(visible.filter(({ source }) => source === 'builtin'));
  // The first group fills the screen; the others follow once that is painted.
  const groupsDrawn = useDeferredValue(Number.POSITIVE_INFINITY, 1);
  // On mounting, `groupsDrawn` is 1 and the slice gives one group. The deferred render then has
  // infinity, which takes them all, and later renders keep it.
  return (
    <>
      {frequent.length > 0 && (
        <Section exercises={frequent} onOpen={onOpen}>
          <Icon name="flame" size={20} />
          Часто
        </Section>
      )}
      {own.length > 0 && (
        <Section exercises={own} onOpen={onOpen}>
          <Icon name="own" size={20} />
          Мои
        </Section>
      )}
      {groups.slice(0, groupsDrawn).map(({ group, items }) => (
        <Section key={group} exercises={items} titleTestId="ex-group-title" onOpen={onOpen}>
          <MuscleGroupIcon group={group} />
          <span className="truncate" data-testid={GROUP_TEST_IDS.get(group)}>
            {group}
          </span>
        </Section>
      ))}
    </>
  );
});

export const FoundExercises = memo(function FoundExercises(props: ListProps & { readonly query: ExerciseQuery }) {
  // Searches the full list, hidden exercises included, because the chips can ask for those.
  // Filtering to visible ones here would leave that choice empty.
  const found = findExercises(props.exercises, props.query);
  return (
    <Section exercises={found} onOpen={props.onOpen}>
      {found.length > 0 ? `Найдено · ${found.length}` : 'Ничего не найдено'}
    </Section>
  );
});

interface SectionProps extends ListProps {
  readonly titleTestId?: string;
  /** The title. */
  readonly children: ReactNode;
}

/**
 * An empty list leaves just the title, which is how a search without results appears. Rows are
 * keyed by id, so a list must not hold the same exercise twice.
 */
function Section({ exercises, onOpen, titleTestId, children }: SectionProps) {
  return (
    <section className="stack stack--tight">
      <h2 className="library-section__title" data-testid={titleTestId}>
        {children}
      </h2>
      {exercises.length > 0 && (
        <Card variant="flat-list" className="library-section__rows">
          {exercises.map((exercise) => (
            <ExerciseRow key={exercise.id} ex={exercise} onOpen={onOpen} />
          ))}
        </Card>
      )}
    </section>
  );
}
