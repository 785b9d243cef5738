import { DAY_MS, daysBetween } from '@/core/dates/localDate';
import { compareText } from '@/core/text/compareText';
import { expiryAfterActivation } from '@/model/money/contracts/applyContractEvent';
import {
  contractsAsPartner,
  contractsOfClient,
  isClosedContract,
  isContractExhausted,
  isRunningContract,
} from '@/model/money/contracts/contractIndex';
import type { Contract, ContractStatus } from '@/model/records/contract';
import type { LocalDate } from '@/model/records/values';

export interface PackageView {
  readonly contract: Contract;
  readonly variantName: string;
  readonly sessionsLeft: number;
  readonly isExhausted: boolean;
  readonly endDate: LocalDate | null;
  readonly daysLeft: number | null;
  readonly expiring: boolean;
  /** It has no link to the catalogue. */
  readonly isLegacy: boolean;
}

const PACKAGE_STATUS_ORDER: Readonly<Record<ContractStatus, number>> = {
  active: 0,
  paused: 1,
  pending: 2,
  completed: 9,
  cancelled: 9,
};

export const EXPIRING_SOON_DAYS = 7;

const SINGLE_YIELDS_MS = 90 * DAY_MS;

/** Active, then paused, then pending. Among equals those with sessions left come first, and of these the newest. */
export function clientOpenPackages(
  clientId: string,
  contracts: readonly Contract[],
  today: LocalDate,
): readonly PackageView[] {
  return openContractsOfClient(clientId, contracts)
    .toSorted((a, b) => compareByPackageStatus(a, b) || compareUsedUp(a, b) || compareText(b.createdAt, a.createdAt))
    .map((contract) => openPackageView(contract, today));
}

/** The one that ended last stands first. */
export function clientFinishedPackages(clientId: string, contracts: readonly Contract[]): readonly PackageView[] {
  const endedAt = (contract: Contract) => contract.completedAt ?? contract.cancelledAt ?? contract.createdAt;
  return contractsOfClient(contracts, clientId)
    .filter(isClosedContract)
    .sort((a, b) => compareText(endedAt(b), endedAt(a)))
    .map(packageView);
}

export function currentPackage(clientId: string, contracts: readonly Contract[], today: LocalDate): PackageView | null {
  const contract = currentContract(clientId, contracts);
  return contract ? openPackageView(contract, today) : null;
}

/** The package that he is working through: the oldest that can still be used, failing that the nearest to it. */
export function currentContract(clientId: string, contracts: readonly Contract[]): Contract | undefined {
  const open = openContractsOfClient(clientId, contracts).toSorted(compareByPackageStatus);
  return open.find((contract) => contract.status === 'active' && !isContractExhausted(contract)) ?? open[0];
}

export function openContractsOfClient(clientId: string, contracts: readonly Contract[]): readonly Contract[] {
  return usedUpLast(contractsOfClient(contracts, clientId).filter(isOpen));
}

export function pairPartnerPackages(clientId: string, contracts: readonly Contract[]): readonly Contract[] {
  return usedUpLast(contractsAsPartner(contracts, clientId).filter(isOpen));
}

/** Nobody closes a package that is used up. Where nothing else is left, the newest of them speaks for its client. */
export function usedUpLast(contracts: readonly Contract[]): readonly Contract[] {
  return contracts.toSorted(compareUsedUp);
}

export function packageEndDate(
  contract: Pick<Contract, 'status' | 'expiryDate' | 'expiryDays' | 'activatedAt'>,
): LocalDate | null {
  const { status, expiryDate, expiryDays, activatedAt } = contract;
  if (expiryDate) return expiryDate;
  return status === 'active' && activatedAt ? expiryAfterActivation(activatedAt, expiryDays) : null;
}

/** 0 on the last day, negative after it. */
function daysUntilExpiry({ expiryDate }: Pick<Contract, 'expiryDate'>, today: LocalDate): number | null {
  return expiryDate ? daysBetween(today, expiryDate) : null;
}

/** A package that is past its date and still running counts too. */
function isExpiringSoon(contract: Contract, today: LocalDate, limitDays = EXPIRING_SOON_DAYS): boolean {
  const days = daysUntilExpiry(contract, today);
  return isRunningContract(contract) && days !== null && days <= limitDays;
}

export function compareByPackageStatus(a: Pick<Contract, 'status'>, b: Pick<Contract, 'status'>): number {
  return PACKAGE_STATUS_ORDER[a.status] - PACKAGE_STATUS_ORDER[b.status];
}

type Sold = Pick<Contract, 'sessionsLeft' | 'sessionsTotal' | 'activatedAt'> &
  Partial<Pick<Contract, 'createdAt' | 'priceSnapshot'>>;

/** Used-up ones come last, the newest of them first, and what was given for nothing after those that were sold. */
export function compareUsedUp(a: Sold, b: Sold): number {
  const isUsedUp = isContractExhausted(a);
  if (isUsedUp !== isContractExhausted(b)) return isUsedUp ? 1 : -1;
  if (!isUsedUp) return 0;
  return Number(a.priceSnapshot === 0) - Number(b.priceSnapshot === 0) || soldAt(b) - soldAt(a);
}

/** A single session counts as sold earlier: a trial hour beside ten others would speak for them. */
function soldAt({ sessionsTotal, createdAt, activatedAt }: Sold): number {
  const sold = Date.parse(createdAt ?? activatedAt ?? '') || 0;
  return sessionsTotal === 1 ? sold - SINGLE_YIELDS_MS : sold;
}

function isOpen(contract: Contract): boolean {
  return !isClosedContract(contract);
}

export function openPackageView(contract: Contract, today: LocalDate): PackageView {
  return {
    ...packageView(contract),
    daysLeft: daysUntilExpiry(contract, today),
    expiring: isExpiringSoon(contract, today),
  };
}

function packageView(contract: Contract): PackageView {
  return {
    contract,
    variantName: contract.variantName,
    sessionsLeft: contract.sessionsLeft,
    isExhausted: isContractExhausted(contract),
    endDate: packageEndDate(contract),
    daysLeft: null,
    expiring: false,
    isLegacy: contract.serviceVariantId === null,
  };
}
