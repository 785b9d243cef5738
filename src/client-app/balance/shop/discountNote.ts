/*
 * Words the client's best discount as a sentence for the shop, or gives a falsy value when he has
 * no discount grant.
 */
import type { LinkedBundle } from '@/model/client-app/clientBundle';
import { bestDiscountGrant } from '@/model/rewards/contractRewards';

/** What he buys himself costs its full price. */
export function discountNote({ client, rewards }: Pick<LinkedBundle, 'client' | 'rewards'>): string | null {
  const discount = bestDiscountGrant(rewards.grants, [client.id]);
  return discount && `Скидку ${discount.percent}% применит тренер, если оформит блок сам.`;
}
