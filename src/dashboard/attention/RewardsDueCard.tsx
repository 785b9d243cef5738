/*
 * Gathers the client rewards that are waiting to be given into one card, with rows for period
 * results, then paid friends, then points. Pressing a row hands its record to the sheet state of
 * that kind, and the matching sheet below the card is drawn from that record. With nothing due the
 * card is left out, while the sheets are rendered by their own conditions.
 */
import { countWithPlural } from '@/core/text/plural';
import { didVerb } from '@/model/profile/personName';
import type { FriendRewardDue } from '@/model/rewards/friendRewards';
import type { PeriodRewardsDue, PointsRewardDue } from '@/model/rewards/rewardsDue';
import { rewardLabel, rewardPeriodResultsTitle } from '@/model/rewards/rewardTexts';
import { ListRow, RowChevron, RowText } from '@/ui/controls/ListRow';
import { useRecordSheet } from '@/ui/dialogs/useRecordSheet';
import { ProfileRowIcon } from '@/ui/layout/ProfileRowIcon';
import { SectionCard } from '@/ui/layout/SectionCard';
import { PersonRow } from './PersonRow';
import { FriendRewardSheet, PeriodRewardsSheet, PointsRewardSheet, pointsGainedText } from './RewardSheets';
import { useRewardsDue } from './useRewardsDue';

/**
 * The note of a period row has a separate sentence for one winner because the verb changes along
 * with the noun: 1 winner reads "получает 1 клиент", while 3 read "получают" with the noun chosen
 * by countWithPlural.
 */
export function RewardsDueCard() {
  const { points, periods, friends, count } = useRewardsDue();
  // Each kind of reward has its own state because the three records differ in type and open
  // different sheets. A sheet is mounted once its record is set, and open is passed separately, so
  // a closed sheet can still have a record to draw.
  const periodSheet = useRecordSheet<PeriodRewardsDue>();
  const friendSheet = useRecordSheet<FriendRewardDue>();
  const pointsSheet = useRecordSheet<PointsRewardDue>();
  // The sheets stand outside the count condition: if the last reward due goes away while its sheet
  // is open, the card disappears but the sheet stays mounted. The period sheet also takes a key,
  // and a changed key makes React mount it afresh, without state left from the previous record.
  return (
    <>
      {count > 0 && (
        <SectionCard icon="trophy" title="Награды клиентам" count={count} testId="rewards-due">
          {periods.map((due) => (
            <ListRow
              key={due.kind}
              leading={<ProfileRowIcon name="trophy" tone="warning" size={18} />}
              trailing={<RowChevron />}
              data-testid={`rewards-due-${due.kind}`}
              onClick={() => periodSheet.show(due)}
            >
              <RowText
                title={rewardPeriodResultsTitle(due.period)}
                note={
                  due.winners.length === 1
                    ? 'Награду получает 1 клиент — лучший по часам'
                    : `Награду получают ${countWithPlural(due.winners.length, 'клиент', 'клиента', 'клиентов')} — лучшие по часам`
                }
              />
            </ListRow>
          ))}
          {friends.map((due) => (
            <PersonRow
              key={due.request.id}
              client={due.friend}
              title={`${due.friend.name} ${didVerb('оплатил', due.friend.gender)} первый блок`}
              note={`${didVerb('Пригласил', due.referrer.gender)}: ${due.referrer.name} · ${rewardLabel(due.rule)}`}
              data-testid={`rewards-due-friend-${due.referrer.id}`}
              onClick={() => friendSheet.show(due)}
            />
          ))}
          {points.map((due) => (
            <PersonRow
              key={due.client.id}
              client={due.client}
              title={pointsGainedText(due)}
              note={`Можно выдать: ${rewardLabel(due.rule)}`}
              data-testid={`rewards-due-points-${due.client.id}`}
              onClick={() => pointsSheet.show(due)}
            />
          ))}
        </SectionCard>
      )}
      {periodSheet.record && (
        <PeriodRewardsSheet
          key={periodSheet.key}
          open={periodSheet.open}
          due={periodSheet.record}
          onClose={periodSheet.close}
        />
      )}
      {friendSheet.record && (
        <FriendRewardSheet open={friendSheet.open} due={friendSheet.record} onClose={friendSheet.close} />
      )}
      {pointsSheet.record && (
        <PointsRewardSheet open={pointsSheet.open} due={pointsSheet.record} onClose={pointsSheet.close} />
      )}
    </>
  );
}
