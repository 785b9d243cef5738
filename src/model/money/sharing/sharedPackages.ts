import { contractsOfClient } from '@/model/money/contracts/contractIndex';
import { compareByPackageStatus, currentContract, packageEndDate } from '@/model/money/packages/packageLists';
import { contractSessionsLeft } from '@/model/money/packages/sessionsLeft';
import type { Client } from '@/model/records/client';
import type { Contract } from '@/model/records/contract';
import type { LocalDate } from '@/model/records/values';

/** What a client is told of a package that he uses without owning it: his pair partner's or his family payer's. */
export interface SharedPackage
  extends Pick<
    Contract,
    'variantName' | 'sessionsTotal' | 'sessionsLeft' | 'status' | 'expiryDays' | 'activatedAt' | 'expiryDate'
  > {
  readonly contractId: string;
  readonly family?: true;
}

export interface SharedPackageView {
  readonly pkg: SharedPackage;
  readonly variantName: string;
  readonly sessionsLeft: number;
  readonly sessionsTotal: number;
  readonly endDate: LocalDate | null;
}

export function sharedPackagesView(shared: readonly SharedPackage[]): readonly SharedPackageView[] {
  return shared.toSorted(compareByPackageStatus).map((pkg) => ({
    pkg,
    variantName: pkg.variantName,
    sessionsLeft: pkg.sessionsLeft,
    sessionsTotal: pkg.sessionsTotal,
    endDate: packageEndDate(pkg),
  }));
}

/** Someone who only ever trains on another's package has no account of his own to look at. */
export function showsOwnBalance(
  clientId: string,
  contracts: readonly Contract[],
  shared: readonly SharedPackage[],
): boolean {
  return shared.length === 0 || contractsOfClient(contracts, clientId).length > 0;
}

/** The one number of the client's own application: his package comes before a shared one. */
export function clientSessionsLeft(
  client: Client,
  contracts: readonly Contract[],
  shared: readonly SharedPackage[],
): { readonly value: number; readonly fromPairPackage: boolean } {
  const borrowed = currentContract(client.id, contracts) ? undefined : sharedPackagesView(shared)[0];
  return borrowed
    ? { value: borrowed.sessionsLeft, fromPairPackage: true }
    : { value: contractSessionsLeft(client, contracts), fromPairPackage: false };
}
