/*
 * Checks whether deleting a package or a service removes it or only archives it, and which text
 * explains that. All cases share one state, in which each package is tied to contracts or orders
 * in a different way.
 */
import { expect, it } from 'vitest';
import { aContract, aPackagePurchase, aState, aVariant } from '@/model/testing/samples';
import { packageDeletionMode, serviceContractCount, serviceDeletionMode } from './serviceDeletion';
import { serviceDeletionText } from './serviceDeletionText';

const serviceVariants = [
  aVariant(),
  aVariant({ id: 'sv2' }),
  aVariant({ id: 'sv3', serviceId: 'svc2' }),
  aVariant({ id: 'sv4', serviceId: 'svc4' }),
];
/**
 * A cancelled contract still holds on to `sv2`. The sample one refers to no package of `svc1`,
 * whose count below is 1.
 */
const activeContracts = [aContract(), aContract({ serviceVariantId: 'sv2', status: 'cancelled' })];
/**
 * The first order is waiting and keeps `sv4`; the rejected one doesn't keep `sv3`.
 */
const packagePurchases = [
  aPackagePurchase({ variantId: 'sv4' }),
  aPackagePurchase({ variantId: 'sv3', status: 'rejected' }),
];
const state = aState({ serviceVariants, activeContracts, packagePurchases });

it('archives a package that any contract refers to or a waiting order names', () => {
  const modes = ['sv1', 'sv2', 'sv3', 'sv4'].map((id) => packageDeletionMode(id, state));
  expect(modes).toEqual(['delete', 'archive', 'delete', 'archive']);
});

it.each([
  ['svc1', 2, 'По услуге есть договоры (1) — она уйдёт из выбора, но останется в договорах и отчётах.'],
  ['svc2', 1, 'Услуга и её пакеты (1) будут удалены. Договоров по ним нет.'],
  ['svc3', 0, 'Услуга будет удалена.'],
  ['svc4', 1, 'Пакет этой услуги уже заказан клиентом — услуга уйдёт из выбора, но заказ останется.'],
])('decides on %s by the contracts and orders of its packages', (id, packageCount, text) => {
  const mode = serviceDeletionMode(id, state);
  const contractCount = serviceContractCount(id, serviceVariants, activeContracts);
  expect(serviceDeletionText(mode, packageCount, contractCount)).toBe(text);
});
