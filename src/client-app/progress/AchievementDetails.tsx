/*
 * Draws the content of a medal's sheet from two sources: the card texts, which describe the medal
 * itself, and the step, which describes what is left to do. It keeps no state and takes the date
 * from its caller, so the same block serves both the achievements screen and the popup for a new
 * medal.
 */
import { AchievementMedal } from '@/body/progress/AchievementMedal';
import type { Achievement } from '@/model/achievements/achievementRules';
import { achievementStep } from '@/model/achievements/achievementSteps';
import { achievementCard, earnedDateLabel } from '@/model/achievements/achievementTexts';
import type { ProgressLog } from '@/model/progress/performances';
import type { LocalDate } from '@/model/records/values';
import { Callout } from '@/ui/notices/Callout';
import './AchievementDetails.css';

interface AchievementDetailsProps {
  readonly achievement: Achievement;
  readonly log: ProgressLog;
  readonly today: LocalDate;
}

/** One medal: when it was earned, what comes next, and its rule. */
export function AchievementDetails({ achievement, log, today }: AchievementDetailsProps) {
  const { earned, earnedOn, badge, icon, progress, label, rule } = achievementCard(achievement, today);
  // May be empty, and then the line is left out. For an earned medal the text names the next level
  // before the remaining part; for an unearned one the remaining part stands alone, since the
  // medal on show is itself the goal.
  const step = achievementStep(achievement, log, today);
  return (
    <div className="stack" data-testid="achievement-details">
      <div className="achievement-details__head">
        <AchievementMedal size={96} earned={earned} badge={badge} icon={icon} progress={progress} />
        <h3 className="achievement-details__label">{label}</h3>
        {earnedOn && <p className="muted">Получено {earnedDateLabel(earnedOn, today)}</p>}
        {step && <p>{earned ? `Дальше — ${step.next}: ${step.sub}` : step.sub}</p>}
      </div>
      <Callout>{rule}</Callout>
    </div>
  );
}
