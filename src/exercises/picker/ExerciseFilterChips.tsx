/*
 * Draws a row of filter chips: the muscle choice, all exercises, own ones, the muscle groups and
 * the hidden ones. The chips for own and hidden exercises appear only when the list has some to
 * show. The host holds the choice, and a click merely reports it.
 */
import { memo, type ReactNode } from 'react';
import { MuscleGroupIcon } from '@/exercises/media/MuscleGroupIcon';
import { type ExerciseChip, visibleExercises, visibleMuscleGroups } from '@/model/exercises/exerciseSearch';
import type { Exercise } from '@/model/records/exercise';
import { Chip } from '@/ui/controls/Chip';
import { Icon } from '@/ui/icons/Icon';

interface ExerciseFilterChipsProps {
  /**
   * Has to include the hidden exercises, since the chip for them is drawn only if one is found
   * here.
   */
  readonly exercises: readonly Exercise[];
  readonly value: ExerciseChip;
  readonly onChange: (chip: ExerciseChip) => void;
  /** The name of the chosen muscle. */
  readonly muscleLabel: string | null;
  readonly onMuscle: () => void;
  readonly withHidden?: boolean | undefined;
  readonly testId: string;
}

/**
 * The memo pays off only while the host passes the same list and callbacks; ExercisePicker wraps
 * its callbacks in `useCallback` for that.
 */
export const ExerciseFilterChips = memo(function ExerciseFilterChips(props: ExerciseFilterChipsProps) {
  const { exercises, value, onChange, muscleLabel, onMuscle, withHidden = false, testId } = props;
  // Choosing a muscle sets the chip back to 'all', so without the extra condition both that chip
  // and the muscle's would look active.
  const chip = (id: ExerciseChip, label: string, icon?: ReactNode) => (
    <Chip key={id} icon={icon} active={value === id && !(id === 'all' && muscleLabel)} onClick={() => onChange(id)}>
      <span className="truncate">{label}</span>
    </Chip>
  );
  return (
    <div className="chip-row" data-testid={testId}>
      <Chip
        icon={<Icon name="figure" size={18} />}
        active={Boolean(muscleLabel)}
        data-testid="ex-chip-muscle"
        onClick={() => onMuscle()}
      >
        {muscleLabel ?? 'Мышца'}
      </Chip>
      {chip('all', 'Все')}
      {visibleExercises(exercises).some(({ source }) => source === 'custom') &&
        chip('mine', 'Мои', <Icon name="own" size={18} />)}
      {visibleMuscleGroups(exercises).map((group) => chip(`group:${group}`, group, <MuscleGroupIcon group={group} />))}
      {withHidden && exercises.some(({ hidden }) => hidden) && chip('hidden', 'Скрытые')}
    </div>
  );
});
