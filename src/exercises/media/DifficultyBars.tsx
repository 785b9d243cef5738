/*
 * Draws an exercise's difficulty as three rising bars, and offers the levels as toggles that carry
 * those bars beside their labels. No selection is kept here: the parent passes in the chosen
 * levels and hears of each press, so it decides whether a press adds a level or takes it away.
 */
import { EXERCISE_DIFFICULTIES, type ExerciseDifficulty } from '@/model/records/exercise';
import { DIFFICULTY_LABELS } from '@/model/sessions/statusLabels';
import { ToggleOption } from '@/ui/controls/ToggleOption';
import './DifficultyBars.css';

export function DifficultyBars({ level, size = 16 }: { readonly level: ExerciseDifficulty; readonly size?: number }) {
  // The place in `EXERCISE_DIFFICULTIES` is the number of the last solid bar, so reordering that
  // list changes the picture. Index 1 leaves bars 0 and 1 solid and bar 2 at 0.25.
  const reached = EXERCISE_DIFFICULTIES.indexOf(level);
  return (
    <svg className="icon" width={size} height={size} viewBox="0 0 14 14" fill="currentColor" aria-hidden="true">
      {[0, 1, 2].map((bar) => (
        <rect
          key={bar}
          x={1 + 4.5 * bar}
          y={9 - 3.5 * bar}
          width={3}
          height={4 + 3.5 * bar}
          rx={1}
          opacity={bar <= reached ? 1 : 0.25}
        />
      ))}
    </svg>
  );
}

interface DifficultyOptionsProps {
  readonly chosen: readonly ExerciseDifficulty[];
  readonly onPress: (level: ExerciseDifficulty) => void;
}

export function DifficultyOptions({ chosen, onPress }: DifficultyOptionsProps) {
  return (
    <fieldset className="difficulty-options" aria-label="Уровень">
      {EXERCISE_DIFFICULTIES.map((level) => (
        <ToggleOption key={level} size="sm" selected={chosen.includes(level)} onClick={() => onPress(level)}>
          <DifficultyBars level={level} />
          {DIFFICULTY_LABELS[level].label}
        </ToggleOption>
      ))}
    </fieldset>
  );
}
