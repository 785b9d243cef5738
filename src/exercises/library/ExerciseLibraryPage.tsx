/*
 * Shows the coach's exercise library with its search bar, list and dialogs. Two queries are in
 * play: the search bar gets the current one, while the list gets a deferred copy, so typing isn't
 * held up by drawing rows. The list is either the full set of sections or the search results, and
 * a press on a row opens its card through the shared dialog record.
 */
import { useCallback, useDeferredValue, useLayoutEffect } from 'react';
import { sameValue } from '@/core/fields';
import { useExerciseQuery } from '@/exercises/picker/useExerciseQuery';
import { ANY_EXERCISE, exerciseMatchesFilter } from '@/model/exercises/exerciseSearch';
import type { Exercise } from '@/model/records/exercise';
import { useAppSelector } from '@/state/store/storeHooks';
import { BackButton } from '@/ui/dialogs/BackButton';
import { useRecordSheet } from '@/ui/dialogs/useRecordSheet';
import { AddFab } from '@/ui/layout/AddFab';
import { EmptyState } from '@/ui/layout/EmptyState';
import { Page, PageHeader } from '@/ui/layout/Page';
import { useCoachNavigation } from '@/ui/navigation/coachNavigation';
import { ExerciseDialogs, type LibraryDialog } from './ExerciseDialogs';
import { LibrarySearchBar } from './LibrarySearchBar';
import { FoundExercises, LibrarySections } from './LibrarySections';

export function ExerciseLibraryPage() {
  const { onBack } = useCoachNavigation();
  const exercises = useAppSelector((state) => state.exercises);
  const search = useExerciseQuery();
  const dialog = useRecordSheet<LibraryDialog>();
  // The lists and rows are memoized, so this function must stay the same between renders.
  // Depending on `dialog.show` rather than on `dialog` keeps it from changing with each opening.
  const openCard = useCallback(({ id }: Exercise) => dialog.show({ kind: 'card', id }), [dialog.show]);
  const create = () => dialog.show({ kind: 'create' });

  // A chip goes away with its last exercise, and must not go on filtering unseen.
  const { chip } = search.query;
  // This sets state during rendering, so the test for 'all' has to stay: it stops the next render
  // from setting it again.
  if (chip !== 'all' && !exercises.some((exercise) => exerciseMatchesFilter(exercise, chip))) search.chooseChip('all');

  // A key is painted first, and the list follows, from its top.
  const listed = useDeferredValue(search.query);
  // Runs before the browser paints, so the new list isn't seen at the old scroll position first.
  useLayoutEffect(() => void window.scrollTo(0, 0), [listed]);

  function list() {
    if (exercises.length === 0) {
      return (
        <EmptyState
          icon="exercises"
          title="Пока нет упражнений"
          description="Добавьте упражнения, чтобы собирать из них программы тренировок."
          actionLabel="Добавить упражнение"
          onAction={create}
        />
      );
    }
    // Uses the deferred query as well, so the switch between sections and results comes together
    // with the scroll to the top.
    if (sameValue(listed, ANY_EXERCISE)) return <LibrarySections exercises={exercises} onOpen={openCard} />;
    return <FoundExercises exercises={exercises} query={listed} onOpen={openCard} />;
  }

  return (
    <Page data-testid="exercise-library">
      <BackButton onClick={() => onBack()} />
      <PageHeader title="Упражнения" />
      <LibrarySearchBar exercises={exercises} {...search} />
      {list()}
      <AddFab aria-label="Добавить упражнение" onClick={create} />
      <ExerciseDialogs exercises={exercises} dialog={dialog} />
    </Page>
  );
}
