import { isOpenPackagePurchase } from '@/model/money/shop/packagePurchases';
import type { AppState } from '@/model/records/appState';
import type { Contract } from '@/model/records/contract';
import type { ServiceVariant } from '@/model/records/service';

/** What a contract refers to, or a client has ordered, is only archived, so that both keep its name and service. */
type DeletionMode = 'delete' | 'archive';

export const HIDDEN_FOR_GOOD = 'Вернуть в выбор будет нельзя.';

type Contracts = readonly Pick<Contract, 'serviceVariantId'>[];
type Sales = Pick<AppState, 'activeContracts' | 'packagePurchases'>;

export function packageContractCount(packageId: string, contracts: Contracts): number {
  return contracts.filter((contract) => contract.serviceVariantId === packageId).length;
}

export function packageDeletionMode(packageId: string, { activeContracts, packagePurchases }: Sales): DeletionMode {
  const isOrdered = packagePurchases.some(
    (purchase) => purchase.variantId === packageId && isOpenPackagePurchase(purchase, activeContracts),
  );
  return isOrdered || packageContractCount(packageId, activeContracts) > 0 ? 'archive' : 'delete';
}

/** Without a contract, what is archived has been ordered. */
export function packageDeletionText(mode: DeletionMode, contractCount: number): string {
  if (mode === 'delete') return 'Пакет будет удалён. Договоров по нему нет.';
  return contractCount > 0
    ? `По пакету есть договоры (${contractCount}) — он уйдёт из выбора, но останется в договорах и отчётах.`
    : 'Пакет уже заказан клиентом — он уйдёт из выбора, но заказ останется.';
}

export function servicePackages(serviceId: string, packages: readonly ServiceVariant[]): ServiceVariant[] {
  return packages.filter((variant) => variant.serviceId === serviceId);
}

export function serviceContractCount(
  serviceId: string,
  packages: readonly ServiceVariant[],
  contracts: Contracts,
): number {
  return servicePackages(serviceId, packages).reduce((count, { id }) => count + packageContractCount(id, contracts), 0);
}

export function serviceDeletionMode(
  serviceId: string,
  { serviceVariants, ...sales }: Sales & Pick<AppState, 'serviceVariants'>,
): DeletionMode {
  const isSold = servicePackages(serviceId, serviceVariants).some(
    ({ id }) => packageDeletionMode(id, sales) === 'archive',
  );
  return isSold ? 'archive' : 'delete';
}

export function serviceDeletionText(mode: DeletionMode, packageCount: number, contractCount: number): string {
  if (mode === 'archive') {
    return contractCount > 0
      ? `По услуге есть договоры (${contractCount}) — она уйдёт из выбора, но останется в договорах и отчётах.`
      : 'Пакет этой услуги уже заказан клиентом — услуга уйдёт из выбора, но заказ останется.';
  }
  return packageCount > 0
    ? `Услуга и её пакеты (${packageCount}) будут удалены. Договоров по ним нет.`
    : 'Услуга будет удалена.';
}
