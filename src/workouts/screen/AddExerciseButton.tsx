import { Button } from '@/ui/controls/Button';
import { Icon } from '@/ui/icons/Icon';
import './AddExerciseButton.css';

export function AddExerciseButton({ usage, onClick }: { readonly usage: string; readonly onClick: () => void }) {
  return (
    <Button
      variant="ghost"
      size="lg"
      className="wt-add-exercise"
      data-testid="wt-add-exercise"
      data-usage={usage}
      onClick={() => onClick()}
    >
      <Icon name="plus" size={20} />
      Добавить упражнение
    </Button>
  );
}
