/*
 * Draws one exercise as a pressable list row with its picture, name and equipment, plus marks for
 * the coach's own and edited exercises. It is memoized, so in a long list a row is drawn again
 * only when its exercise object or `onOpen` changes.
 */
import { memo } from 'react';
import { ListPicture } from '@/exercises/media/ListPicture';
import { equipmentDisplayName } from '@/model/exercises/equipment';
import type { Exercise } from '@/model/records/exercise';
import { ListRow, RowChevron, RowText } from '@/ui/controls/ListRow';
import { Icon } from '@/ui/icons/Icon';
import './ExerciseRow.css';

interface ExerciseRowProps {
  readonly ex: Exercise;
  /**
   * Receives the exercise, so one function can serve all rows. A closure made for each row would
   * change on each render and defeat the memo.
   */
  readonly onOpen: (exercise: Exercise) => void;
}

export const ExerciseRow = memo(function ExerciseRow({ ex, onOpen }: ExerciseRowProps) {
  return (
    <ListRow
      className="exercise-row"
      data-testid="ex-row"
      data-source={ex.source}
      leading={<ListPicture exercise={ex} size={48} drawn />}
      trailing={
        <>
          {ex.source === 'custom' && (
            <span className="exercise-row__mark" role="img" aria-label="Моё упражнение" title="Моё упражнение">
              <Icon name="own" size={16} />
            </span>
          )}
          {ex.customized && (
            <span
              className="exercise-row__mark"
              role="img"
              aria-label="Изменено вами"
              title="Изменено вами"
              data-testid="ex-edited-mark"
            >
              <Icon name="edit" size={16} />
            </span>
          )}
          <RowChevron />
        </>
      }
      onClick={() => onOpen(ex)}
    >
      <RowText title={ex.name} note={equipmentDisplayName(ex.equipment)} />
    </ListRow>
  );
});
