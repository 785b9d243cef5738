/*
 * Runs `renewalsOf` on a sold package and one candidate at a time, and asks only whether the
 * candidate is accepted. The rows vary its service, session type, people, status and sessions
 * left.
 */
import { expect, test } from 'vitest';
import type { Contract } from '@/model/records/contract';
import { aContract, aService, aVariant } from '@/model/testing/samples';
import { renewalsOf } from './renewal';

/**
 * `sv1` and `sv2` share a service, `sv3` has another, and `sv4` belongs to the archived one.
 */
const serviceVariants = [
  aVariant(),
  aVariant({ id: 'sv2' }),
  aVariant({ id: 'sv3', serviceId: 'sr2' }),
  aVariant({ id: 'sv4', serviceId: 'old' }),
];
/**
 * Only the archived service is listed. One that isn't found counts as on offer, so `sv3` is
 * refused even though its session type matches.
 */
const catalogue = { services: [aService({ id: 'old', status: 'archived' })], serviceVariants };
const sold = aContract({ serviceVariantId: 'sv1', sessionsLeft: 1 });

// Type decides once either side has no service on offer: `sv4` is accepted with the same type and
// refused as online.
test.each<[string, Partial<Contract>, boolean]>([
  ['another package of the service', { serviceVariantId: 'sv2' }, true],
  ['one from before the service got another type', { serviceVariantId: 'sv2', sessionTypeSnapshot: 'online' }, true],
  ["a block of the coach's own", {}, true],
  ['a remainder', { sessionTypeSnapshot: 'other' }, true],
  ['a package of another service', { serviceVariantId: 'sv3' }, false],
  ['a package of a service in the archive', { serviceVariantId: 'sv4' }, true],
  ['one of another type', { serviceVariantId: 'sv4', sessionTypeSnapshot: 'online' }, false],
  ['a block of another type', { sessionTypeSnapshot: 'online' }, false],
  ['a package with a partner', { serviceVariantId: 'sv1', pairClientId: 'c2' }, false],
  ['a used-up package', { serviceVariantId: 'sv1', sessionsLeft: 0 }, false],
  ['a paused package', { serviceVariantId: 'sv1', status: 'paused' }, false],
  ["somebody else's package", { serviceVariantId: 'sv1', clientId: 'c2' }, false],
])('%s renews a package: %j', (_, fields, renews) => {
  // `sold` is in the list too and must not renew itself; it is left out by its id.
  expect(renewalsOf(sold, [sold, aContract({ id: 'ac2', ...fields })], catalogue).length > 0).toBe(renews);
});
