import type { Contract } from '@/model/records/contract';
import type { ServiceVariant } from '@/model/records/service';

/** What a contract refers to is only archived, so that the reports keep its name. */
type DeletionMode = 'delete' | 'archive';

export const HIDDEN_FOR_GOOD = 'Вернуть в выбор будет нельзя.';

type Contracts = readonly Pick<Contract, 'serviceVariantId'>[];

export function packageContractCount(packageId: string, contracts: Contracts): number {
  return contracts.filter((contract) => contract.serviceVariantId === packageId).length;
}

export function packageDeletionMode(packageId: string, contracts: Contracts): DeletionMode {
  return packageContractCount(packageId, contracts) > 0 ? 'archive' : 'delete';
}

export function packageDeletionText(mode: DeletionMode, contractCount: number): string {
  return mode === 'archive'
    ? `По пакету есть договоры (${contractCount}) — он уйдёт из выбора, но останется в договорах и отчётах.`
    : 'Пакет будет удалён. Договоров по нему нет.';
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
  packages: readonly ServiceVariant[],
  contracts: Contracts,
): DeletionMode {
  return serviceContractCount(serviceId, packages, contracts) > 0 ? 'archive' : 'delete';
}

export function serviceDeletionText(mode: DeletionMode, packageCount: number, contractCount: number): string {
  if (mode === 'archive') {
    return `По услуге есть договоры (${contractCount}) — она уйдёт из выбора, но останется в договорах и отчётах.`;
  }
  return packageCount > 0
    ? `Услуга и её пакеты (${packageCount}) будут удалены. Договоров по ним нет.`
    : 'Услуга будет удалена.';
}
