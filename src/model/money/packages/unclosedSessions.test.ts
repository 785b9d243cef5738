/*
 * Checks which sessions keep a package waiting before its leftover burns. Each row changes one
 * planned session, or adds a second package, against the same burn date.
 */
import { expect, it } from 'vitest';
import type { Contract } from '@/model/records/contract';
import type { Session } from '@/model/records/session';
import { aClient, aContract, aSession, aState } from '@/model/testing/samples';
import { awaitsUnclosedSession } from './unclosedSessions';

/**
 * Both packages get the same variant, so neither is favoured by its service.
 */
const kind = { serviceVariantId: 'sv1' };

// The burn date is exclusive: the 13th counts, the 14th doesn't.
it.each<[string, Partial<Session>, Contract[], boolean]>([
  ['of its last usable day', { date: '2026-03-13' }, [], true],
  ['of the day on which it burns', { date: '2026-03-14' }, [], false],
  ['from before its term', { date: '2026-02-28' }, [], false],
  ['that is closed', { status: 'no_show' }, [], false],
  ['that no package pays for', { contractId: null }, [], false],
  ['that may also be charged to its successor', {}, [aContract({ id: 'ac2', ...kind })], true],
  ['that names another package', { contractId: 'ac2' }, [aContract({ id: 'ac2', ...kind })], false],
  ['of a stranger', { clientId: 'c3' }, [], false],
  ['of a ward', { clientId: 'c2' }, [], true],
])('a package waits for a session %s: %o %o %s', (_, session, others, waits) => {
  // `c2` has `c1` as payer, which lets the ward's session reach the package; `c3` has no such
  // link.
  const books = aState({
    clients: [aClient(), aClient({ id: 'c2', payerClientId: 'c1' })],
    activeContracts: [aContract(kind), ...others],
    sessions: [aSession({ date: '2026-03-10', ...session })],
  });
  expect(awaitsUnclosedSession({ contractId: 'ac1', burnedFrom: '2026-03-14' }, books)).toBe(waits);
});
