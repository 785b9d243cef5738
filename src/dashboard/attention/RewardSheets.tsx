/*
 * Holds the sheets in which the coach grants a reward: for points gained, for a friend brought in,
 * and for the best clients of a period. Each sheet takes what is due from its parent, explains the
 * rule and its effect, and ends in the shared GrantButtons. The buttons run the sheet's grant
 * action and close it, or put the reward off and close it. The period sheet alone keeps state,
 * namely the winners whom the coach has unticked.
 */
import { useState } from 'react';
import { formatPercentChange } from '@/core/text/numbers';
import { attentionSnoozeUntil } from '@/model/attention/attentionPrefs';
import { formatRubleAmount } from '@/model/money/amounts';
import { didVerb } from '@/model/profile/personName';
import type { RewardRule } from '@/model/records/reward';
import { toggleInList } from '@/model/regulation/clauseEditing';
import { FRIEND_REWARD_MIN_PAID, type FriendRewardDue, friendRewardSnoozeKey } from '@/model/rewards/friendRewards';
import { type PeriodRewardsDue, type PointsRewardDue, pointsRewardSnoozeKey } from '@/model/rewards/rewardsDue';
import {
  formatHoursShort,
  rewardLabel,
  rewardPeriodPhrase,
  rewardPeriodResultsTitle,
} from '@/model/rewards/rewardTexts';
import { useAppActions } from '@/state/store/storeHooks';
import { Button } from '@/ui/controls/Button';
import { Chip } from '@/ui/controls/Chip';
import { BottomSheet } from '@/ui/dialogs/BottomSheet';
import { Callout } from '@/ui/notices/Callout';
import { PersonRow } from './PersonRow';

/**
 * Due is the record that the sheet explains, so the three sheets share their props and differ in
 * this type.
 */
interface RewardSheetProps<Due> {
  readonly open: boolean;
  readonly due: Due;
  readonly onClose: () => void;
}

export function pointsGainedText({ client: { name, gender }, balance }: PointsRewardDue): string {
  // didVerb is given the masculine form and the client's gender, and fits the verb to it.
  return `${name} ${didVerb('набрал', gender)} ${formatHoursShort(balance)}`;
}

/**
 * The sheet shows what is left after granting as the balance less the threshold: with a balance of
 * 12 and a threshold of 10 it says 2. The snooze key is built from the client alone, so putting
 * off covers this client's points reward and not a particular rule.
 */
export function PointsRewardSheet({ open, due, onClose }: RewardSheetProps<PointsRewardDue>) {
  const { grantPointsReward } = useAppActions();
  const { client, rule, balance } = due;
  return (
    <BottomSheet
      open={open}
      title={rule.reward === 'gift' ? 'Подарочная тренировка' : 'Скидка на блок'}
      onClose={onClose}
    >
      <div className="stack" data-testid="rewards-points-sheet">
        <PersonRow
          client={client}
          title={pointsGainedText(due)}
          note={`Правило: ${formatHoursShort(rule.threshold)} → ${rewardLabel(rule)}`}
        />
        <Callout icon="trophy">
          {rewardEffectText(rule)} Останется {formatHoursShort(balance - rule.threshold)}.
        </Callout>
        <GrantButtons
          name="points"
          label={grantLabel(rule)}
          snoozeKey={pointsRewardSnoozeKey(client.id)}
          onGrant={() => grantPointsReward(client.id, rule)}
          onClose={onClose}
        />
      </div>
    </BottomSheet>
  );
}

/**
 * Two clients take part: the reward goes to the referrer, and the friend's id is passed along to
 * say whom it is for. The snooze key comes from the request, so rewards for two friends of one
 * referrer are put off separately.
 */
export function FriendRewardSheet({ open, due, onClose }: RewardSheetProps<FriendRewardDue>) {
  const { grantFriendReward } = useAppActions();
  const { referrer, friend, rule, paid, request } = due;
  return (
    <BottomSheet open={open} title="Награда за друга" onClose={onClose}>
      <div className="stack" data-testid="rewards-friend-sheet">
        <PersonRow
          client={referrer}
          title={referrer.name}
          note={`Друг: ${friend.name} · первый блок ${formatRubleAmount(paid)}, больше ${formatRubleAmount(FRIEND_REWARD_MIN_PAID)}`}
        />
        <Callout icon="trophy">{rewardEffectText(rule)} Клиент увидит награду у себя.</Callout>
        <GrantButtons
          name="friend"
          label={grantLabel(rule)}
          snoozeKey={friendRewardSnoozeKey(request.id)}
          onGrant={() => grantFriendReward(referrer.id, friend.id, rule)}
          onClose={onClose}
        />
      </div>
    </BottomSheet>
  );
}

export function PeriodRewardsSheet({
  open,
  due: { kind, period, winners },
  onClose,
}: RewardSheetProps<PeriodRewardsDue>) {
  const { grantPeriodRewards } = useAppActions();
  // Keeps those left out, not those chosen. The sheet therefore opens with everyone ticked, and a
  // winner who joins the list later is ticked as well.
  const [passedOver, setPassedOver] = useState<readonly string[]>([]);
  // May be empty. The button then changes its label to say that nothing is given, but still sends
  // the empty list, so the period gets its answer.
  const chosen = winners.filter(({ client }) => !passedOver.includes(client.id));
  return (
    <BottomSheet open={open} title={rewardPeriodResultsTitle(period)} onClose={onClose}>
      <div className="stack" data-testid="rewards-period-sheet">
        <p className="muted">Лучшие по часам {rewardPeriodPhrase(period)} — награда ляжет в следующий блок</p>
        <div>
          {winners.map(({ client, rule, place, hours }) => {
            const on = !passedOver.includes(client.id);
            // The discount is shown as a negative change: a percent of 10 is formatted from -10. A
            // rule without a percent counts as 0.
            const reward = rule.reward === 'gift' ? 'подарок' : formatPercentChange(-(rule.percent ?? 0));
            // The row works as a toggle, told by aria-pressed. It passes the present state to
            // toggleInList: a ticked winner goes onto the passed-over list, and an unticked one
            // comes off it.
            return (
              <PersonRow
                key={client.id}
                client={client}
                title={client.name}
                note={`${place} место · ${formatHoursShort(hours)} · ${rewardLabel(rule)}`}
                trailing={<Chip active={on}>{on ? reward : 'нет'}</Chip>}
                aria-pressed={on}
                data-testid={`rewards-winner-${client.id}`}
                onClick={() => setPassedOver(toggleInList(passedOver, client.id, on))}
              />
            );
          })}
        </div>
        <p className="small muted">Снимите отметку, если кому-то награду давать не нужно. Клиенты увидят её у себя.</p>
        <GrantButtons
          name="period"
          label={chosen.length > 0 ? 'Выдать награды' : 'Не выдавать'}
          onGrant={() =>
            grantPeriodRewards(
              kind,
              period,
              chosen.map(({ client, rule }) => ({ clientId: client.id, rule })),
            )
          }
          onClose={onClose}
        />
      </div>
    </BottomSheet>
  );
}

interface GrantButtonsProps {
  /**
   * Goes into the test ids, as in rewards-points-grant and rewards-points-later.
   */
  readonly name: 'points' | 'friend' | 'period';
  readonly label: string;
  /** With it «Позже» puts the reward off for three days. */
  readonly snoozeKey?: string;
  /**
   * Returns nothing to wait for: the sheet closes right after the call, whatever becomes of the
   * action.
   */
  readonly onGrant: () => void;
  readonly onClose: () => void;
}

function GrantButtons({ name, label, snoozeKey, onGrant, onClose }: GrantButtonsProps) {
  const { snoozeAttentionItem } = useAppActions();
  function grant() {
    onGrant();
    onClose();
  }
  function putOff() {
    // Three days are counted from the press. The period sheet gives no key, so there the button
    // merely closes the sheet and nothing is stored.
    if (snoozeKey) snoozeAttentionItem(snoozeKey, attentionSnoozeUntil('3d', new Date()));
    onClose();
  }
  return (
    <div className="stack stack--tight">
      <Button size="lg" data-testid={`rewards-${name}-grant`} onClick={grant}>
        {label}
      </Button>
      <Button variant="ghost" data-testid={`rewards-${name}-later`} onClick={putOff}>
        Позже
      </Button>
    </div>
  );
}

function grantLabel({ reward }: RewardRule): string {
  // A reward other than 'gift' is treated as a discount, here and in rewardEffectText; a new kind
  // of reward would need a branch in both.
  return reward === 'gift' ? 'Подарить тренировку' : 'Выдать скидку';
}

/**
 * Used by the points and friend sheets, which add a sentence of their own after it, so the text
 * has to end with a full stop.
 */
function rewardEffectText({ reward, percent }: RewardRule): string {
  return reward === 'gift'
    ? '+1 занятие ляжет в следующий блок клиента, оплата блока не меняется.'
    : `Скидка ${percent}% применится к следующему блоку клиента.`;
}
