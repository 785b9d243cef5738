import { sumOf } from '@/core/arithmetic';
import { patched } from '@/core/fields';
import { isRefunded } from '@/model/money/balance/contractCost';
import type { Stamp } from '@/model/money/stamp';
import type { AppState } from '@/model/records/appState';
import type { Contract, ContractEvent } from '@/model/records/contract';
import type { RewardGrant } from '@/model/records/reward';
import type { Session } from '@/model/records/session';
import { byId, NONE } from '@/model/slices/sliceIndex';
import { reversalEvent } from './contractEvents';
import { sessionsOfContract } from './contractIndex';
import { contractUnitsDeducted, eventsOfContract, sessionChargesOfContract } from './deductedUnits';

/** What a cancelled package gives back. */
interface Cancellation {
  /** The held sessions, which wait for another package now. */
  readonly released: readonly { readonly session: Session; readonly contractReversal?: ContractEvent }[];
  /** Units that it had taken over and not used, for the client's own balance. */
  readonly carriedBack: number;
  readonly grants: readonly RewardGrant[];
}

/**
 * A package that was never refunded counts as never sold: all that it took over is as it was before. After a refund that
 * is so only where nothing was used: what was held has been paid for with the money that it has kept.
 */
export function cancellationOf(
  contract: Contract,
  { sessions, contractEvents, payments, rewardGrants }: CancelBooks,
  stamp: Stamp,
): Cancellation {
  const { id, carriedSessions = 0 } = contract;
  const charges = sessionChargesOfContract(contractEvents, id);
  const charged = [...charges.keys()].flatMap((sessionId) => byId(sessions).get(sessionId) ?? NONE);
  const held = [...new Set([...charged, ...sessionsOfContract(sessions, id)])].filter(
    ({ status }) => status === 'done',
  );
  const used = contractUnitsDeducted(contract, contractEvents);
  if ((used > 0 || held.length > 0) && isRefunded(contract, payments)) {
    return { released: NONE, carriedBack: 0, grants: NONE };
  }
  const stillUsed = used - sumOf(held, (session) => charges.get(session.id) ?? 0);

  const staying = new Set([...charges.keys()].filter((sessionId) => byId(sessions).get(sessionId)?.status !== 'done'));
  const applied = wasUsed(contract, staying, contractEvents)
    ? NONE
    : rewardGrants.filter(({ contractId }) => contractId === id);
  // A gift is one of the carried sessions, and must not come back twice.
  const gifts = applied.filter(({ reward }) => reward === 'gift').length;
  return {
    released: held.map((session) => {
      const units = charges.get(session.id);
      return {
        session: patched(session, { contractId: undefined }),
        ...(units && { contractReversal: reversalEvent(id, session.id, units, stamp) }),
      };
    }),
    carriedBack: Math.max(0, carriedSessions - gifts - Math.max(0, stillUsed)),
    grants: applied.map(freedGrant),
  };
}

/**
 * A package that was cancelled so keeps no held session, also none that another device has charged to it meanwhile. In
 * older histories a cancellation released none, and their charges stand.
 */
export function hasReleasedItsSessions(
  contract: Contract,
  { contractEvents, payments }: Pick<AppState, 'contractEvents' | 'payments'>,
): boolean {
  return (
    contract.status === 'cancelled' &&
    !isRefunded(contract, payments) &&
    eventsOfContract(contractEvents, contract.id).some(
      ({ type, delta }) => type === 'contract_cancelled' && delta !== undefined,
    )
  );
}

type CancelBooks = Pick<AppState, 'sessions' | 'contractEvents' | 'payments' | 'rewardGrants'>;

/** By sessions that stay charged. Those that it took over when it was issued, in the same moment, were due before. */
function wasUsed({ id, createdAt }: Contract, staying: ReadonlySet<string>, events: readonly ContractEvent[]): boolean {
  return eventsOfContract(events, id).some(
    (event) =>
      event.type === 'session_deducted' &&
      event.sessionId !== undefined &&
      staying.has(event.sessionId) &&
      Date.parse(event.createdAt) > Date.parse(createdAt),
  );
}

/** The grant of a pair bonus is the record of what was spent; the others wait for the next package again. */
function freedGrant(grant: RewardGrant): RewardGrant {
  return grant.kind === 'pair' ? { ...grant, amount: 0 } : { ...grant, contractId: null, appliedAt: null };
}
