/*
 * Draws one day of a program: its name with rename, move and delete buttons, and its exercises
 * with controls of their own. The panel itself holds only whether the name is being edited;
 * changes go up through callbacks and come back as a new `day`. While renaming, a separate field
 * keeps the typed text and reports it on blur or page leave, and `rename` drops reports that would
 * change nothing. The same pair of arrows serves the day and its entries.
 */
import { useRef, useState } from 'react';
import { usePageLeave } from '@/core/polling/usePageLeave';
import { isBlank } from '@/core/text/isBlank';
import { ExercisePicture } from '@/exercises/media/ExercisePicture';
import { programEntryLine } from '@/model/programs/programEntry';
import type { Exercise } from '@/model/records/exercise';
import type { ProgramDay, ProgramExercise } from '@/model/records/program';
import type { MoveDirection } from '@/state/reducer/libraryEffects';
import { Button } from '@/ui/controls/Button';
import { Card } from '@/ui/controls/Card';
import { IconButton } from '@/ui/controls/IconButton';
import { RowText } from '@/ui/controls/ListRow';
import { TextInput } from '@/ui/forms/TextInput';
import { Icon } from '@/ui/icons/Icon';
import './ProgramDayPanel.css';

interface ProgramDayPanelProps {
  readonly day: ProgramDay;
  readonly exerciseById: ReadonlyMap<string, Exercise>;
  readonly isFirst: boolean;
  readonly isLast: boolean;
  /**
   * Called only with a trimmed name that isn't blank and differs from the current one.
   */
  readonly onRename: (name: string) => void;
  readonly onDelete: () => void;
  readonly onMove: (direction: MoveDirection) => void;
  readonly onAddExercise: () => void;
  /**
   * Gets the whole entry, since the edit form starts from its values; removing and moving need
   * just the id.
   */
  readonly onEditExercise: (entry: ProgramExercise) => void;
  readonly onRemoveExercise: (entryId: string) => void;
  readonly onMoveExercise: (entryId: string, direction: MoveDirection) => void;
}

export function ProgramDayPanel({ day, exerciseById, isFirst, isLast, ...on }: ProgramDayPanelProps) {
  // Local to this mount. ProgramDays keys the panel by day id, so choosing another tab ends the
  // renaming instead of carrying the open field over to a different day.
  const [renaming, setRenaming] = useState(false);

  // Blank text leaves the old name in place, and "  День 2 " typed over "День 2" is the same name
  // after trimming, so nothing is sent. The field may report the same text on page leave and again
  // on blur; once the stored name has come back in `day`, the second report is ignored.
  function rename(text: string) {
    const name = text.trim();
    if (!isBlank(name) && name !== day.name) on.onRename(name);
  }

  return (
    <Card variant="flat-list" data-testid="program-day">
      <div className="program-day__head">
        {renaming ? (
          <DayNameField name={day.name} onRename={rename} onEnd={() => setRenaming(false)} />
        ) : (
          <h2 className="program-day__name grow">{day.name}</h2>
        )}
        <MoveButtons subject="день" isFirst={isFirst} isLast={isLast} onMove={on.onMove} />
        {!renaming && (
          <IconButton aria-label="Переименовать день" onClick={() => setRenaming(true)}>
            <Icon name="edit" size={18} />
          </IconButton>
        )}
        <IconButton tone="danger" aria-label="Удалить день" onClick={on.onDelete}>
          <Icon name="trash" size={18} />
        </IconButton>
      </div>
      {day.exercises.length === 0 && (
        <p className="program-day__empty small muted">В этот день пока не добавлены упражнения</p>
      )}
      <ul className="program-day__entries">
        {day.exercises.map((entry, at) => {
          // An entry can refer to an exercise that the library lacks. The placeholder keeps its
          // row on screen, so it can still be moved or removed.
          const exercise = exerciseById.get(entry.exerciseId) ?? { id: '', name: 'Упражнение', muscleGroup: '' };
          // Keyed and addressed by the entry's own id, because the same exercise can be added to a
          // day more than once.
          return (
            <li key={entry.id} className="program-entry" data-testid="program-entry">
              <button type="button" className="program-entry__open" onClick={() => on.onEditExercise(entry)}>
                <ExercisePicture exercise={exercise} size={44} />
                <span className="grow">
                  <RowText title={exercise.name} note={programEntryLine(entry)} />
                </span>
              </button>
              <div className="program-entry__actions">
                <MoveButtons
                  subject="упражнение"
                  isFirst={at === 0}
                  isLast={at === day.exercises.length - 1}
                  onMove={(direction) => on.onMoveExercise(entry.id, direction)}
                />
                <IconButton tone="danger" aria-label="Удалить упражнение" onClick={() => on.onRemoveExercise(entry.id)}>
                  <Icon name="close" size={18} />
                </IconButton>
              </div>
            </li>
          );
        })}
      </ul>
      <Button variant="ghost" className="program-day__add" onClick={on.onAddExercise}>
        + Добавить упражнение
      </Button>
    </Card>
  );
}

interface DayNameFieldProps {
  readonly name: string;
  /**
   * Gets the raw text; trimming and comparing are left to the panel.
   */
  readonly onRename: (text: string) => void;
  readonly onEnd: () => void;
}

/** Ends with the typed text, or after Escape with the name as it was. */
function DayNameField({ name, onRename, onEnd }: DayNameFieldProps) {
  // Without a setter this stays the name from when the field appeared, while the `name` prop may
  // change under it. If "Ноги" is typed over "День 1" and page leave stores it, a later Escape
  // still reports "День 1" and so brings it back.
  const [before] = useState(name);
  const [typed, setTyped] = useState(name);
  // A ref and not state, because blur() is called in the same key handler: onBlur runs before a
  // new render and would still see the old state.
  const dropped = useRef(false);
  // Stores the text without ending the edit, for a departure that brings no blur.
  usePageLeave(() => onRename(typed));
  return (
    <TextInput
      size="sm"
      className="grow"
      aria-label="Название дня"
      enterKeyHint="done"
      autoFocus
      value={typed}
      onChange={({ target }) => setTyped(target.value)}
      onFocus={({ target }) => target.select()}
      onBlur={() => {
        // Escape comes through here as well. It has to report the earlier name rather than
        // nothing, since the typed one may already have been stored. onEnd comes last because it
        // removes the field.
        onRename(dropped.current ? before : typed);
        onEnd();
      }}
      onKeyDown={(event) => {
        // Other keys must get past untouched, or preventDefault would stop the typing.
        if (event.key !== 'Enter' && event.key !== 'Escape') return;
        // Or Escape would close the dialog around the editor as well.
        event.preventDefault();
        // Must be set before blur(), which runs onBlur at once. It is assigned for Enter too, so
        // that Enter counts as keeping the text.
        dropped.current = event.key === 'Escape';
        event.currentTarget.blur();
      }}
    />
  );
}

interface MoveButtonsProps extends Pick<ProgramDayPanelProps, 'isFirst' | 'isLast' | 'onMove'> {
  /**
   * A Russian noun in the accusative, placed inside the label: "день" gives "Переместить день
   * выше".
   */
  readonly subject: string;
}

/**
 * A single item is both first and last, so both arrows are disabled. This is what keeps the
 * callers from being asked to move something past either end.
 */
function MoveButtons({ subject, isFirst, isLast, onMove }: MoveButtonsProps) {
  return (
    <>
      <IconButton aria-label={`Переместить ${subject} выше`} disabled={isFirst} onClick={() => onMove('up')}>
        <Icon name="arrowUp" size={18} />
      </IconButton>
      <IconButton aria-label={`Переместить ${subject} ниже`} disabled={isLast} onClick={() => onMove('down')}>
        <Icon name="arrowDown" size={18} />
      </IconButton>
    </>
  );
}
