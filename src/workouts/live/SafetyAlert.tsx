/*
 * Shows one recommendation as a warning about the named exercise; its button just calls onDismiss,
 * so the caller has to take the alert away.
 */
import type { SetRecommendationCard } from '@/model/workouts/advice/recommendationCard';
import { Button } from '@/ui/controls/Button';
import { Callout } from '@/ui/notices/Callout';

interface SafetyAlertProps {
  readonly card: SetRecommendationCard;
  readonly exerciseName: string;
  readonly onDismiss: () => void;
}

export function SafetyAlert({ card, exerciseName, onDismiss }: SafetyAlertProps) {
  const dismiss = (
    <Button variant="ghost" size="sm" data-testid="wt-safety-ok" onClick={onDismiss}>
      Понятно
    </Button>
  );
  // The alert role lets a screen reader announce the text when it appears.
  return (
    <div role="alert" data-testid="wt-safety">
      <Callout tone="warning" action={dismiss}>
        <b>
          {card.title} · {exerciseName}
        </b>
        <p className="small">{card.explanation}</p>
      </Callout>
    </div>
  );
}
