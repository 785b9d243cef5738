import { sumOf } from '@/core/arithmetic';
import { compareText } from '@/core/text/compareText';
import { isRefunded } from '@/model/money/balance/contractCost';
import { contractsOfClient } from '@/model/money/contracts/contractIndex';
import { hasBurntBy } from '@/model/money/packages/packageExpiry';
import {
  compareByPackageStatus,
  compareUsedUp,
  openContractsOfClient,
  packageEndDate,
} from '@/model/money/packages/packageLists';
import { contractSessionsLeft, legacySessionsLeft, packagesToCount } from '@/model/money/packages/sessionsLeft';
import type { Client } from '@/model/records/client';
import type { Contract } from '@/model/records/contract';
import type { Payment } from '@/model/records/payment';
import type { ClientPolicyOverride, Regulation } from '@/model/records/regulation';
import type { LocalDate, Money } from '@/model/records/values';
import { policyOfClient } from '@/model/regulation/effectivePolicy';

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
  return newestSharedFirst(shared).map((pkg) => ({
    pkg,
    variantName: pkg.variantName,
    sessionsLeft: pkg.sessionsLeft,
    sessionsTotal: pkg.sessionsTotal,
    endDate: packageEndDate(pkg),
  }));
}

/** By status. Used-up ones come last, as among his own. */
function newestSharedFirst(shared: readonly SharedPackage[]): readonly SharedPackage[] {
  return shared.toSorted(
    (a, b) =>
      compareByPackageStatus(a, b) || compareUsedUp(a, b) || compareText(b.activatedAt ?? '', a.activatedAt ?? ''),
  );
}

/** Someone who only ever trains on another's package has no account to look at, unless money of his own lies there. */
export function showsOwnBalance(
  clientId: string,
  contracts: readonly Contract[],
  usesAnothers: boolean,
  money: Money,
): boolean {
  return !usesAnothers || money !== 0 || contractsOfClient(contracts, clientId).length > 0;
}

interface ClientSessionsLeft {
  /** Null: his packages are of several kinds. */
  readonly value: number | null;
  readonly fromPairPackage: boolean;
  /** The packages that it was counted on. */
  readonly packages: readonly (Contract | SharedPackage)[];
}

/** The one number of the client's own application, found like the coach's: his packages come before shared ones. */
export function clientSessionsLeft(
  client: Client,
  contracts: readonly Contract[],
  shared: readonly SharedPackage[],
): ClientSessionsLeft {
  const own = openContractsOfClient(client.id, contracts).toSorted(compareByPackageStatus);
  const ofOthers = newestSharedFirst(shared);
  const active = ofOthers.filter(({ status }) => status === 'active');
  const packages = packagesToCount<Contract | SharedPackage>(
    own,
    active.filter(({ family }) => !family),
    active.filter(({ family }) => family),
    ofOthers,
  );
  const fromPairPackage = packages.some((it) => 'contractId' in it);
  const value = fromPairPackage ? unitsLeft(packages) : contractSessionsLeft(client, contracts);
  return { value, fromPairPackage, packages };
}

interface OwnBooks {
  readonly client: Client;
  readonly contracts: readonly Contract[];
  readonly pairPackages: readonly SharedPackage[];
  readonly payments: readonly Payment[];
  readonly regulation: Regulation;
  readonly overrides: readonly ClientPolicyOverride[];
}

/**
 * On everything that he may train on that day, of whatever kind: so much he may ask for where sessions are paid in
 * advance. What he was given back is no longer paid.
 */
export function paidSessionsLeft(
  { client, contracts, pairPackages, payments, regulation, overrides }: OwnBooks,
  date: LocalDate,
): number {
  const own = openContractsOfClient(client.id, contracts);
  if (own.length + pairPackages.length === 0) return legacySessionsLeft(client, contracts);
  const valid = <Package extends Contract | SharedPackage>(packages: readonly Package[], ownerId: string) => {
    const policy = policyOfClient(regulation, overrides, ownerId);
    return packages.filter((it) => !hasBurntBy(date, it, policy));
  };
  const paid = own.filter((it) => !isRefunded(it, payments));
  return unitsLeft([...valid(paid, client.id), ...valid(pairPackages, client.payerClientId ?? client.id)]);
}

function unitsLeft(packages: readonly Pick<Contract, 'sessionsLeft'>[]): number {
  return sumOf(packages, ({ sessionsLeft }) => Math.max(0, sessionsLeft));
}
