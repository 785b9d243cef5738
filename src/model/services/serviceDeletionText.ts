/*
 * Builds the Russian texts that tell the coach what will become of a package or a service. The
 * mode chooses the wording first; the counts then fill it in or tell a contract from a mere order.
 */
import type { DeletionMode } from './serviceDeletion';

export const HIDDEN_FOR_GOOD = 'Вернуть в выбор будет нельзя.';

/** Without a contract, what is archived has been ordered. */
export function packageDeletionText(mode: DeletionMode, contractCount: number): string {
  // The count is not read here, though the text denies any contracts, so mode and count must come
  // from the same data.
  if (mode === 'delete') return 'Пакет будет удалён. Договоров по нему нет.';
  return contractCount > 0
    ? `По пакету есть договоры (${contractCount}) — он уйдёт из выбора, но останется в договорах и отчётах.`
    : 'Пакет уже заказан клиентом — он уйдёт из выбора, но заказ останется.';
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
