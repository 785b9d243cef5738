import { compareText } from '@/core/text/compareText';
import { addCarriedSessions } from '@/model/money/contracts/newContract';
import type { Client } from '@/model/records/client';
import type { Contract, ContractEvent } from '@/model/records/contract';
import type { RewardGrant, RewardType } from '@/model/records/reward';
import type { Instant, Money } from '@/model/records/values';

// A gift or a discount waits until the client's next contract absorbs it.

const GIFT_SESSION_REASON = 'Подарочная тренировка';

interface RewardOptions {
  readonly members: readonly string[];
  /** One new id for each of the members' `pendingGiftGrants`. */
  readonly eventIds: readonly string[];
  readonly now: Instant;
  readonly useDiscount: boolean;
}

export interface RewardedContract {
  readonly contract: Contract;
  /** Those that it absorbed: the gifts, then the discount. */
  readonly grants: readonly RewardGrant[];
  readonly events: readonly ContractEvent[];
}

export function applyRewardsToNewContract(
  issued: Contract,
  grants: readonly RewardGrant[],
  { members, eventIds, now, useDiscount }: RewardOptions,
): RewardedContract {
  let contract = issued;
  const absorbedGrants: RewardGrant[] = [];
  const events: ContractEvent[] = [];
  for (const [index, gift] of pendingGiftGrants(grants, members).entries()) {
    const eventId = eventIds[index];
    // A gift whose event would have no id waits for the next contract.
    if (eventId === undefined) break;
    const applied = applyGiftGrant(contract, gift, eventId, now);
    contract = applied.contract;
    absorbedGrants.push(applied.grant);
    events.push(applied.event);
  }

  // Discounts don't add up, and a free contract uses none.
  const discount = useDiscount && contract.priceSnapshot > 0 ? bestDiscountGrant(grants, members) : null;
  if (discount?.percent) {
    contract = { ...contract, priceSnapshot: applyDiscountPercent(contract.priceSnapshot, discount.percent) };
    absorbedGrants.push(absorbed(discount, contract, now));
  }
  return { contract, grants: absorbedGrants, events };
}

function applyGiftGrant(
  contract: Contract,
  grant: RewardGrant,
  eventId: string,
  now: Instant,
): { readonly contract: Contract; readonly grant: RewardGrant; readonly event: ContractEvent } {
  return {
    contract: addCarriedSessions(contract, 1),
    grant: absorbed(grant, contract, now),
    event: {
      id: eventId,
      contractId: contract.id,
      type: 'manual_adjustment',
      createdAt: now,
      delta: 1,
      reason: GIFT_SESSION_REASON,
    },
  };
}

/** To a whole rouble. */
export function applyDiscountPercent(price: Money, percent: number): Money {
  return Math.round((price * (100 - percent)) / 100);
}

/** Whose rewards go into a contract of this client: he, his pair, and those he pays for. */
export function rewardMembers(
  clients: readonly Pick<Client, 'id' | 'payerClientId'>[],
  clientId: string,
  pairClientId?: string | null,
): string[] {
  const paidFor = clients.filter((client) => client.payerClientId === clientId).map(({ id }) => id);
  return [...new Set([clientId, ...(pairClientId ? [pairClientId] : []), ...paidFor])];
}

/** Of equal discounts the oldest. */
export function bestDiscountGrant(grants: readonly RewardGrant[], memberIds: readonly string[]): RewardGrant | null {
  const [best] = pendingGrants(grants, memberIds, 'discount').sort(
    (a, b) => (b.percent ?? 0) - (a.percent ?? 0) || compareText(a.grantedAt, b.grantedAt),
  );
  return best ?? null;
}

export function pendingGiftGrants(grants: readonly RewardGrant[], memberIds: readonly string[]): RewardGrant[] {
  return pendingGrants(grants, memberIds, 'gift');
}

function pendingGrants(
  grants: readonly RewardGrant[],
  memberIds: readonly string[],
  reward: RewardType,
): RewardGrant[] {
  return grants.filter(
    (grant) => grant.reward === reward && grant.appliedAt === null && memberIds.includes(grant.clientId),
  );
}

function absorbed(grant: RewardGrant, contract: Contract, now: Instant): RewardGrant {
  return { ...grant, contractId: contract.id, appliedAt: now };
}
