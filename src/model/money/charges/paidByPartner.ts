import { contractsWithClient, isCountedContract } from '@/model/money/contracts/contractIndex';
import { hasNetDeduction } from '@/model/money/contracts/deductedUnits';
import { pairSlotPartnerSessions } from '@/model/money/sharing/pairSessions';
import type { AppState } from '@/model/records/appState';
import type { Session } from '@/model/records/session';
import { NONE } from '@/model/slices/sliceIndex';

/**
 * Of a client's sessions that wait for a package, those that would take something from one. His pair pays once for its
 * hour: where the other half has been charged, nothing is left to settle. A cancelled package has paid for nothing.
 */
export function withoutPaidByPartner(
  clientId: string,
  waiting: readonly Session[],
  { sessions, activeContracts, contractEvents }: Pick<AppState, 'sessions' | 'activeContracts' | 'contractEvents'>,
): readonly Session[] {
  if (waiting.length === 0) return waiting;
  const ofPairs = contractsWithClient(activeContracts, clientId).filter(
    (it) => it.pairClientId && isCountedContract(it),
  );
  const isPaid = (session: Session) =>
    ofPairs.some((contract) =>
      pairSlotPartnerSessions(session, contract, sessions, { clients: NONE, contractEvents }).some(({ id }) =>
        hasNetDeduction(contractEvents, id),
      ),
    );
  return waiting.filter((session) => !isPaid(session));
}
