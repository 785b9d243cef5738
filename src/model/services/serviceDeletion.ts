/*
 * Decides whether a package, or a service with its packages, can be deleted or must stay as
 * archived. A contract that carries the package's id or an open purchase of it is enough to
 * archive the package, and one such package archives its service. Everything is worked out from
 * the lists passed in, and nothing is changed here.
 */
import { isOpenPackagePurchase } from '@/model/money/shop/packagePurchases';
import type { AppState } from '@/model/records/appState';
import type { Contract } from '@/model/records/contract';
import type { ServiceVariant } from '@/model/records/service';

/** What a contract refers to, or a client has ordered, is only archived, so that both keep its name and service. */
export type DeletionMode = 'delete' | 'archive';

type Contracts = readonly Pick<Contract, 'serviceVariantId'>[];
type Sales = Pick<AppState, 'activeContracts' | 'packagePurchases'>;

export function packageContractCount(packageId: string, contracts: Contracts): number {
  return contracts.filter((contract) => contract.serviceVariantId === packageId).length;
}

export function packageDeletionMode(packageId: string, { activeContracts, packagePurchases }: Sales): DeletionMode {
  // A purchase counts only while `isOpenPackagePurchase` holds, judged against the same contracts;
  // one that is no longer open does not keep the package by itself.
  const isOrdered = packagePurchases.some(
    (purchase) => purchase.variantId === packageId && isOpenPackagePurchase(purchase, activeContracts),
  );
  return isOrdered || packageContractCount(packageId, activeContracts) > 0 ? 'archive' : 'delete';
}

export function servicePackages(serviceId: string, packages: readonly ServiceVariant[]): ServiceVariant[] {
  return packages.filter((variant) => variant.serviceId === serviceId);
}

export function serviceContractCount(
  serviceId: string,
  packages: readonly ServiceVariant[],
  contracts: Contracts,
): number {
  // Packages with 2 and 1 contracts give 3; a service without packages gives 0.
  return servicePackages(serviceId, packages).reduce((count, { id }) => count + packageContractCount(id, contracts), 0);
}

export function serviceDeletionMode(
  serviceId: string,
  { serviceVariants, ...sales }: Sales & Pick<AppState, 'serviceVariants'>,
): DeletionMode {
  // `some` over no packages is false, so a service without any gets 'delete'.
  const isSold = servicePackages(serviceId, serviceVariants).some(
    ({ id }) => packageDeletionMode(id, sales) === 'archive',
  );
  return isSold ? 'archive' : 'delete';
}
