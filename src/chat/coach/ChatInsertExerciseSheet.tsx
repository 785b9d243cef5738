/*
 * Lets the coach pick an exercise for a chat card from two lists that one search field narrows
 * together. Rows of the session's plan come first and keep their parameters through
 * draftFromPlanRow; the rest comes from the library through draftFromLibrary. A pick only hands a
 * draft to onPick: closing the sheet and sending the card are left to the caller.
 */
import { useState } from 'react';
import { compareNames } from '@/core/text/compareText';
import { ExerciseThumbnail } from '@/exercises/media/ExercisePicture';
import { formatExercisePlanShort } from '@/model/chat/chatExercise';
import { type ChatExerciseDraft, type ChatPlanRow, draftFromLibrary, draftFromPlanRow } from '@/model/chat/chatPlan';
import { equipmentDisplayName, exerciseEquipmentLabel } from '@/model/exercises/equipment';
import { exerciseMuscleGroupLabel } from '@/model/exercises/exerciseMedia';
import { exerciseNameMatches } from '@/model/exercises/exerciseSearch';
import type { Exercise } from '@/model/records/exercise';
import { ListRow, RowText } from '@/ui/controls/ListRow';
import { Modal } from '@/ui/dialogs/Modal';
import { SearchField } from '@/ui/forms/SearchField';

/**
 * Applies to the library list alone; the plan's rows are all shown if they match.
 */
const CHAT_INSERT_LIBRARY_LIMIT = 6;

interface ChoicesProps {
  readonly plan: readonly ChatPlanRow[];
  readonly exercises: readonly Exercise[];
  readonly onPick: (draft: ChatExerciseDraft) => void;
}

/**
 * The search text lives in Choices, inside the modal, so it lasts just as long as the modal keeps
 * its content mounted.
 */
export function ChatInsertExerciseSheet({
  open,
  onClose,
  ...choices
}: ChoicesProps & { readonly open: boolean; readonly onClose: () => void }) {
  return (
    <Modal open={open} title="Вставить упражнение" onClose={onClose}>
      <Choices {...choices} />
    </Modal>
  );
}

function Choices({ plan, exercises, onPick }: ChoicesProps) {
  const [search, setSearch] = useState('');
  // Trimmed for matching, while the field keeps what was typed. It also picks the text for an
  // empty library list: with a query nothing was found, without one there is nothing further to
  // offer.
  const query = search.trim();
  // In the plan's order, not by name. The rows are keyed by entryId, so an exercise that is
  // planned twice can appear twice, each time with its own parameters.
  const planned = plan.filter(({ name }) => exerciseNameMatches(name, query));
  // Hidden exercises are left out, and so are those in the plan, which would otherwise be offered
  // a second time without their parameters. That test looks at the whole plan rather than at the
  // rows that match the query. The sort works on the new array that filter returns, so the list in
  // the props keeps its order. Cutting comes after sorting: of nine matches, the first six by name
  // remain, and the other three need a narrower search.
  const others = exercises
    .filter(
      ({ id, name, hidden }) =>
        !hidden && !plan.some((row) => row.exerciseId === id) && exerciseNameMatches(name, query),
    )
    .sort((a, b) => compareNames(a.name, b.name))
    .slice(0, CHAT_INSERT_LIBRARY_LIMIT);
  // Takes the id alone because plan rows and library exercises share no shape; the thumbnail gets
  // the whole library to look it up in.
  const picture = (exerciseId: string) => <ExerciseThumbnail exerciseId={exerciseId} exercises={exercises} size={40} />;

  return (
    <div className="stack" data-testid="wc-insert-sheet">
      <SearchField
        value={search}
        placeholder="Поиск по библиотеке"
        aria-label="Поиск упражнения"
        data-testid="wc-insert-search"
        onChange={setSearch}
      />
      {planned.length > 0 && (
        <section>
          <h3 className="section-title">В этой тренировке</h3>
          {planned.map((row) => (
            <ListRow
              key={row.entryId}
              leading={picture(row.exerciseId)}
              data-testid="wc-insert-session-exercise"
              onClick={() => onPick(draftFromPlanRow(row))}
            >
              <RowText title={row.name} note={formatExercisePlanShort(row)} />
            </ListRow>
          ))}
        </section>
      )}
      <section>
        <h3 className="section-title">Из библиотеки</h3>
        {others.map((exercise) => (
          <ListRow
            key={exercise.id}
            leading={picture(exercise.id)}
            data-testid="wc-insert-library-exercise"
            onClick={() => onPick(draftFromLibrary(exercise))}
          >
            <RowText
              title={exercise.name}
              note={[exerciseMuscleGroupLabel(exercise), equipmentDisplayName(exerciseEquipmentLabel(exercise))]
                .filter(Boolean)
                .join(' · ')}
            />
          </ListRow>
        ))}
        {others.length === 0 && (
          <ListRow className="muted">
            {query ? 'Ничего не нашлось — попробуйте другое слово.' : 'В библиотеке нет других упражнений.'}
          </ListRow>
        )}
      </section>
    </div>
  );
}
