import { expect, it } from 'vitest';
import { aContract, aVariant } from '@/model/testing/samples';
import { packageDeletionMode, serviceContractCount, serviceDeletionMode, serviceDeletionText } from './serviceDeletion';

const packages = [aVariant(), aVariant({ id: 'sv2' }), aVariant({ id: 'sv3', serviceId: 'svc2' })];
const contracts = [aContract(), aContract({ serviceVariantId: 'sv2', status: 'cancelled' })];

it('archives a package that any contract refers to', () => {
  expect(['sv1', 'sv2'].map((id) => packageDeletionMode(id, contracts))).toEqual(['delete', 'archive']);
});

it.each([
  ['svc1', 2, 'По услуге есть договоры (1) — она уйдёт из выбора, но останется в договорах и отчётах.'],
  ['svc2', 1, 'Услуга и её пакеты (1) будут удалены. Договоров по ним нет.'],
  ['svc3', 0, 'Услуга будет удалена.'],
])('decides on %s by the contracts of its packages', (id, packageCount, text) => {
  const mode = serviceDeletionMode(id, packages, contracts);
  expect(serviceDeletionText(mode, packageCount, serviceContractCount(id, packages, contracts))).toBe(text);
});
