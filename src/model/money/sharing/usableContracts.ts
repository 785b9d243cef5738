import { sumOf } from '@/core/arithmetic';
import {
  contractsAsPartner,
  isContractExhausted,
  runningContracts,
  sessionsOfContract,
} from '@/model/money/contracts/contractIndex';
import { sessionDeductedUnits } from '@/model/money/contracts/deductedUnits';
import {
  compareByPackageStatus,
  openContractsOfClient,
  pairPartnerPackages,
} from '@/model/money/packages/packageLists';
import { packagesToCount } from '@/model/money/packages/sessionsLeft';
import type { Client } from '@/model/records/client';
import type { Contract, ContractEvent } from '@/model/records/contract';
import type { Session } from '@/model/records/session';
import { byId, NONE } from '@/model/slices/sliceIndex';
import { familyPayerIdOf } from './familyLinks';

export function isContractOfClient(contract: Pick<Contract, 'clientId'>, clientId: string | null | undefined): boolean {
  return !!clientId && contract.clientId === clientId;
}

/** As its owner or as the pair partner. */
export function contractIncludesClient(contract: Contract, clientId: string): boolean {
  return contract.clientId === clientId || contract.pairClientId === clientId;
}

/** Couples take turns in buying. */
export function isForSamePeople(a: Contract, b: Contract): boolean {
  return a.clientId === b.clientId
    ? a.pairClientId === b.pairClientId
    : a.clientId === b.pairClientId && a.pairClientId === b.clientId;
}

/** He belongs to the package, or it is his family payer's. */
export function mayUseContract(contract: Contract, clientId: string, payerId?: string): boolean {
  return contractIncludesClient(contract, clientId) || isContractOfClient(contract, payerId);
}

/** His session may pass from one package to the next. A ward's stays with his payer, whoever has bought that one. */
export function mayFollowFor(clientId: string, contract: Contract, next: Contract): boolean {
  return next.clientId === contract.clientId || contractIncludesClient(next, clientId);
}

export function activeContractsForClient(
  clientId: string,
  contracts: readonly Contract[],
  payerId?: string,
): readonly Contract[] {
  return runningContracts(contracts).filter(
    (contract) => isActive(contract) && mayUseContract(contract, clientId, payerId),
  );
}

/** He can go on training on these, after a pause at the latest. */
export function contractsWithSessionsLeft(
  clientId: string,
  contracts: readonly Contract[],
  payerId?: string,
): readonly Contract[] {
  return runningContracts(contracts).filter(
    (contract) => !isContractExhausted(contract) && mayUseContract(contract, clientId, payerId),
  );
}

/** What else the owners of his pair packages hold: the coach may charge a session there by hand. */
export function pairPartnersOtherContracts(clientId: string, contracts: readonly Contract[]): readonly Contract[] {
  const shared = contractsAsPartner(contracts, clientId).filter(isActive);
  const owners = new Set(shared.map((contract) => contract.clientId));
  return runningContracts(contracts).filter(
    (contract) => isActive(contract) && owners.has(contract.clientId) && contract.pairClientId !== clientId,
  );
}

export interface FamilyPayerSummary {
  /** Null: he has been deleted, and the package is left to his pair partner. */
  readonly payer: Client | null;
  /** The first of the packages on which `left` was counted. */
  readonly contract: Contract;
  readonly left: number;
}

/** Who pays for a client without sessions of his own, and how many are left there. */
export function familyPayerSummary(
  clients: readonly Client[],
  contracts: readonly Contract[],
  clientId: string,
): FamilyPayerSummary | undefined {
  const ofPartners = pairPartnerPackages(clientId, contracts);
  const payerId = familyPayerIdOf(clients, clientId);
  const ofPayer = meantForWards(payerId ? openContractsOfClient(payerId, contracts) : NONE);
  const [first, ...others] = packagesToCount(
    openContractsOfClient(clientId, contracts),
    ofPartners.filter(isActive),
    ofPayer.filter(isActive),
    // Whoever trains with his own payer finds their package in both.
    [...new Set([...ofPartners, ...ofPayer])].sort(compareByPackageStatus),
  );
  if (!first || first.clientId === clientId) return undefined;
  const payer = byId(clients).get(first.clientId);
  return (
    payer && {
      payer: payer.status === 'deleted' ? null : payer,
      contract: first,
      left: sumOf([first, ...others], (contract) => Math.max(0, contract.sessionsLeft)),
    }
  );
}

/** On his partner's package or his payer's. */
export function trainsOnAnothers({ id, payerClientId }: Client, contracts: readonly Contract[]): boolean {
  const ofPayer = payerClientId ? openContractsOfClient(payerClientId, contracts) : NONE;
  return pairPartnerPackages(id, contracts).length + ofPayer.length > 0;
}

interface UnitsUsedByClient {
  readonly clientId: string;
  readonly units: number;
}

/** What the wards took from their payer's package. */
export function contractUnitsUsedByOthers(
  contract: Contract,
  sessions: readonly Session[],
  events: readonly ContractEvent[],
): readonly UnitsUsedByClient[] {
  const used = new Map<string, number>();
  for (const { id, clientId } of sessionsOfContract(sessions, contract.id)) {
    const units = contractIncludesClient(contract, clientId) ? 0 : sessionDeductedUnits(events, id);
    if (units > 0) used.set(clientId, (used.get(clientId) ?? 0) + units);
  }
  return Array.from(used, ([clientId, units]) => ({ clientId, units }));
}

/** A pair package is meant for the payer's partner: it counts for a ward only when there is no other. The server, too. */
function meantForWards(ofPayer: readonly Contract[]): readonly Contract[] {
  const personal = ofPayer.filter((contract) => !contract.pairClientId);
  return personal.length > 0 ? personal : ofPayer;
}

function isActive(contract: Contract): boolean {
  return contract.status === 'active';
}
