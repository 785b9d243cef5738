/*
 * Shows one safety recommendation with the exercise it concerns and a button to acknowledge it.
 * The alert role lets screen readers announce it when it appears.
 */
import type { SetRecommendationCard } from '@/model/workouts/advice/recommendationCard';
import { Button } from '@/ui/controls/Button';
import { ClauseDot } from '@/ui/controls/Phrase';
import { Icon } from '@/ui/icons/Icon';
import './SafetyAlert.css';

interface SafetyAlertProps {
  readonly card: SetRecommendationCard;
  readonly exerciseName: string;
  /**
   * The alert does not hide itself: it stays until the parent, told through this handler, stops
   * rendering it.
   */
  readonly onDismiss: () => void;
}

/** Lower than a callout: it stands in the panel, and takes its room from the list. */
export function SafetyAlert({ card, exerciseName, onDismiss }: SafetyAlertProps) {
  return (
    <div className="wt-safety" role="alert" data-testid="wt-safety">
      <Icon name="warning" size={20} />
      <b>
        {card.title}
        <ClauseDot />
        {exerciseName}
      </b>
      <Button variant="secondary" size="sm" data-testid="wt-safety-ok" onClick={onDismiss}>
        Понятно
      </Button>
      <p>{card.explanation}</p>
    </div>
  );
}
