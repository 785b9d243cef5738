/*
 * Draws one exercise as a row with its picture, name and muscle group, and a mark if it is ticked
 * or already added. The row is one button, unless a technique callback is given: then the picture
 * becomes a second button beside it. No state is kept here; a click passes the exercise up, and
 * the tick comes back as a prop.
 */
import { memo } from 'react';
import { ListPicture } from '@/exercises/media/ListPicture';
import type { Exercise } from '@/model/records/exercise';
import { classNames } from '@/ui/classNames';
import './PickerRow.css';

interface PickerRowProps {
  readonly exercise: Exercise;
  /**
   * Disables the choice button only; the technique button does not get the attribute.
   */
  readonly disabled: boolean;
  /** Undefined where only one is chosen. */
  readonly picked: boolean | undefined;
  /**
   * Receives the exercise, so that one function can serve all rows. A closure made for each row
   * would differ on every drawing and defeat the memo.
   */
  readonly onChoose: (exercise: Exercise) => void;
  readonly onTechnique: ((exercise: Exercise) => void) | undefined;
}

const PICTURE_SIZE = 52;

export const PickerRow = memo(function PickerRow({
  exercise,
  disabled,
  picked,
  onChoose,
  onTechnique,
}: PickerRowProps) {
  // Made once for either of two places: the technique button, or the choice button when there is
  // no other.
  const picture = <ListPicture exercise={exercise} size={PICTURE_SIZE} />;
  // A list box may hold nothing but options, so beside a second button the row is a plain button.
  const state = onTechnique ? { 'aria-pressed': picked } : { role: 'option', 'aria-selected': picked ?? false };
  return (
    <div className={classNames('picker-row', picked && 'is-selected', disabled && 'is-disabled')}>
      {onTechnique && (
        <button
          type="button"
          className="picker-row__technique"
          aria-label={`Как выполнять: ${exercise.name}`}
          data-testid="picker-item-technique"
          onClick={() => onTechnique(exercise)}
        >
          {picture}
        </button>
      )}
      <button
        type="button"
        className="picker-row__choice"
        disabled={disabled}
        data-testid={`picker-item-${exercise.id}`}
        onClick={() => onChoose(exercise)}
        {...state}
      >
        {!onTechnique && picture}
        <span className="picker-row__text">
          <span className="picker-row__name">{exercise.name}</span>
          <span className="small muted truncate">{exercise.muscleGroup}</span>
        </span>
        {disabled && <span className="picker-row__added">Уже добавлено</span>}
        {picked !== undefined && !disabled && (
          <span className="picker-row__check" aria-hidden="true">
            {picked && '✓'}
          </span>
        )}
      </button>
    </div>
  );
});
