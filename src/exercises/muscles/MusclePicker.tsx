/*
 * Lets one muscle be picked on the front and back figures and shows its name with the number of
 * exercises found. The parent holds the choice and the count; a press only reports the new choice
 * through `onChange`.
 */
import { type MuscleId, muscleName } from '@/model/exercises/tables/muscleTable';
import { Button } from '@/ui/controls/Button';
import { MuscleFigurePair } from './MuscleFigure';
import './MusclePicker.css';

interface MusclePickerProps {
  readonly selected: MuscleId | null;
  /** How many exercises work the selected muscle. */
  readonly found: number;
  /**
   * Null clears the choice. It comes from the reset button and from a second press on the selected
   * muscle.
   */
  readonly onChange: (muscle: MuscleId | null) => void;
}

/**
 * With `natural` the figure paints a muscle in its own colour at whatever level it has, so
 * 'primary' here only means selected, and null leaves the others without a tint.
 */
export function MusclePicker({ selected, found, onChange }: MusclePickerProps) {
  return (
    <div className="muscle-picker" data-testid="muscle-picker">
      <MuscleFigurePair
        natural
        levelOf={(muscle) => (muscle === selected ? 'primary' : null)}
        onPick={(muscle) => onChange(muscle === selected ? null : muscle)}
      />
      {selected ? (
        <p className="muscle-picker__caption" data-testid="muscle-picker-selected">
          <strong>{`${muscleName(selected)} · ${found}`}</strong>{' '}
          <Button variant="link" data-testid="muscle-picker-reset" onClick={() => onChange(null)}>
            Сбросить
          </Button>
        </p>
      ) : (
        <p className="muscle-picker__caption small muted">Нажмите на мышцу — покажем упражнения на неё</p>
      )}
    </div>
  );
}
