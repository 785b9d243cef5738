/*
 * Draws the button for adding an exercise and calls onClick without the click event, so a handler
 * with optional parameters does not take the event for its first argument.
 */
import { Button } from '@/ui/controls/Button';
import { Icon } from '@/ui/icons/Icon';
import './AddExerciseButton.css';

interface AddExerciseButtonProps {
  readonly usage?: string;
  readonly testId?: string;
  readonly onClick: () => void;
}

export function AddExerciseButton({ usage, testId = 'wt-add-exercise', onClick }: AddExerciseButtonProps) {
  return (
    <Button
      variant="ghost"
      size="lg"
      className="wt-add-exercise"
      data-testid={testId}
      data-usage={usage}
      onClick={() => onClick()}
    >
      <Icon name="plus" size={20} />
      Добавить упражнение
    </Button>
  );
}
