/*
 * Shows the reward a client has earned and the goals still ahead of him, as two separate cards.
 * The rewardsView helper works everything out from the rewards, the sessions and the day, and the
 * components here only choose what to draw. Either card may be missing, and with neither there is
 * nothing on the screen.
 */
import type { LinkedBundle } from '@/model/client-app/clientBundle';
import { type RewardGoal, rewardsView } from '@/model/client-app/rewardsView';
import type { LocalDate } from '@/model/records/values';
import { formatHoursShort } from '@/model/rewards/rewardTexts';
import { Badge } from '@/ui/controls/Badge';
import { phrase } from '@/ui/controls/Phrase';
import { ProgressBar } from '@/ui/controls/ProgressBar';
import { Icon } from '@/ui/icons/Icon';
import { NoticeCard } from './NoticeCard';
import './ClientRewardsCard.css';

/**
 * Points are compared with null, so a balance of zero still gets its badge and only null drops it.
 * Rows are keyed by goal kind, so a kind must not occur twice in goals.
 */
export function ClientRewardsCard({ data, today }: { readonly data: LinkedBundle; readonly today: LocalDate }) {
  const { earned, points, goals } = rewardsView(data.rewards, data.sessions, data.client.id, today);
  return (
    <>
      {earned && (
        <NoticeCard
          icon="zap"
          tone="success"
          title={earned.title}
          badge={<Badge variant="success">ваша</Badge>}
          testId="client-rewards-earned"
        >
          <p className="muted">{earned.note}</p>
        </NoticeCard>
      )}
      {goals.length > 0 && (
        <NoticeCard
          icon="trophy"
          tone="warning"
          title="Баллы и награды"
          badge={points !== null && <Badge variant="accent">{formatHoursShort(points)}</Badge>}
          testId="client-rewards"
        >
          {goals.map((goal) => (
            <RewardsGoalRow key={goal.kind} goal={goal} />
          ))}
          <p className="small muted">Час тренировки — 1 балл. Награды выдаёт тренер.</p>
        </NoticeCard>
      )}
    </>
  );
}

/**
 * An undefined percent means there is no progress to draw. A percent of 0 is different: it still
 * draws the bar.
 */
function RewardsGoalRow({ goal: { kind, title, note, percent } }: { readonly goal: RewardGoal }) {
  // Used for the points goal only; a goal of another kind gets the flame whatever its percent.
  const pointsIcon = percent === undefined ? 'check' : 'target';
  return (
    <div className="rewards-goal" data-testid={`client-rewards-${kind}`}>
      <Icon name={kind === 'points' ? pointsIcon : 'flame'} size={20} className="rewards-goal__icon" />
      <div className="rewards-goal__text">
        <b className="rewards-goal__title">{title}</b>
        <p className="small muted">{phrase(note)}</p>
        {percent !== undefined && <ProgressBar percent={percent} />}
      </div>
    </div>
  );
}
