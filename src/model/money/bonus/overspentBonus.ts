import { toLocalDateFromIso } from '@/core/dates/localDate';
import { eventsOfSession } from '@/model/money/contracts/deductedUnits';
import type { AppState } from '@/model/records/appState';
import type { RewardGrant } from '@/model/records/reward';
import { coachPairBonus } from './pairBonusLedger';

/** The other spend that had left too little of the pair bonus for this one. */
export function spendBefore(spend: RewardGrant, state: AppState): RewardGrant | undefined {
  const { id, clientId, contractId, amount = 0, grantedAt } = spend;
  const day = toLocalDateFromIso(grantedAt);
  const others = state.rewardGrants.filter((grant) => grant.id !== id);
  // What the new package has taken over had earned its bonus on the one before.
  const sessions = state.sessions
    .filter(({ date }) => date <= day)
    .map((session) => {
      if (session.contractId !== contractId) return session;
      const before = eventsOfSession(state.contractEvents, session.id).findLast((it) => it.contractId !== contractId);
      return { ...session, contractId: before?.contractId ?? null };
    });
  const ledger = coachPairBonus({ ...state, sessions, rewardGrants: others }, clientId, day);
  if (!ledger || ledger.available >= amount) return undefined;
  return others.findLast((grant) => grant.kind === 'pair' && grant.clientId === clientId && grant.amount);
}
