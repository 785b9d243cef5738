import { toLocalDateFromIso } from '@/core/dates/localDate';
import { compareText } from '@/core/text/compareText';
import type { Contract, ContractStatus } from '@/model/records/contract';
import type { Session } from '@/model/records/session';
import type { LocalDate } from '@/model/records/values';
import { memoized } from '@/model/slices/memoized';
import { byId, NONE, sliceIndex } from '@/model/slices/sliceIndex';

// Every list here keeps the order of the slice, which is the order of creation.

/** The statuses in which a package enters its client's sums. */
const COUNTED_CONTRACT_STATUSES: readonly ContractStatus[] = ['active', 'paused', 'completed'];

const contractsByClient = sliceIndex((contract: Contract) => contract.clientId);
const contractsByPartner = sliceIndex((contract: Contract) => contract.pairClientId);
const sessionsByContract = sliceIndex((session: Session) => session.contractId);

export function findContract(contracts: readonly Contract[], id: string | null | undefined): Contract | undefined {
  return id ? byId(contracts).get(id) : undefined;
}

/** The packages that he owns, in any status. */
export function contractsOfClient(contracts: readonly Contract[], clientId: string): readonly Contract[] {
  return contractsByClient(contracts).get(clientId) ?? NONE;
}

/** The packages of others that name him as the pair partner, in any status. */
export function contractsAsPartner(contracts: readonly Contract[], clientId: string): readonly Contract[] {
  return contractsByPartner(contracts).get(clientId) ?? NONE;
}

/** Those that he owns, then those of others that name him. */
export function contractsWithClient(contracts: readonly Contract[], clientId: string): readonly Contract[] {
  return [...contractsOfClient(contracts, clientId), ...contractsAsPartner(contracts, clientId)];
}

export function countedContractsOfClient(contracts: readonly Contract[], clientId: string): readonly Contract[] {
  return contractsOfClient(contracts, clientId).filter(isCountedContract);
}

/** The few of a long history that sessions can still be charged to, now or after a pause. */
export const runningContracts = memoized((contracts: readonly Contract[]): readonly Contract[] =>
  contracts.filter(isRunningContract),
);

export function newestContract(contracts: readonly Contract[]): Contract | undefined {
  return contracts.toSorted((a, b) => compareText(b.createdAt, a.createdAt))[0];
}

export function oldestContract(contracts: readonly Contract[]): Contract | undefined {
  return contracts.toSorted((a, b) => compareText(a.createdAt, b.createdAt))[0];
}

/** The day on which the coach sold it, on his own calendar. */
export function contractStartDate({ activatedAt, createdAt }: Contract): LocalDate {
  return toLocalDateFromIso(activatedAt ?? createdAt);
}

export function sessionsOfContract(sessions: readonly Session[], contractId: string): readonly Session[] {
  return sessionsByContract(sessions).get(contractId) ?? NONE;
}

export function isCountedContract({ status }: Pick<Contract, 'status'>): boolean {
  return COUNTED_CONTRACT_STATUSES.includes(status);
}

export function isRunningContract({ status }: Pick<Contract, 'status'>): boolean {
  return status === 'active' || status === 'paused';
}

/** From these two only a package returns that was closed because of its date. */
export function isClosedContract({ status }: Pick<Contract, 'status'>): boolean {
  return status === 'completed' || status === 'cancelled';
}

export function isContractExhausted(contract: Pick<Contract, 'sessionsLeft'>): boolean {
  return contract.sessionsLeft <= 0;
}
