/*
 * Pins down which package a session is charged to and when the coach has to be asked. Each row
 * gives the package named by the session, the packages at hand, the result expected and whether a
 * choice is needed. The two answers are separate: a paused, closed or unknown package can still be
 * returned by its id while the choice is asked for.
 */
import { expect, test } from 'vitest';
import type { Contract } from '@/model/records/contract';
import { aContract, aService, aSession, aVariant } from '@/model/testing/samples';
import { AMBIGUOUS, needsContractSelection, resolveSessionContract } from './contractChoice';

/**
 * The first two belong to one service, so packages on them can follow each other without a
 * question; `otherService` makes the choice ambiguous.
 */
const serviceVariants = [
  aVariant(),
  aVariant({ id: 'sameService' }),
  aVariant({ id: 'otherService', serviceId: 'svc2' }),
  aVariant({ id: 'withdrawn', serviceId: 'old' }),
];
/**
 * Only the archived service is listed. A used-up package on its variant is followed by one of
 * another service, as in the row about a service that was made again.
 */
const catalogue = { services: [aService({ id: 'old', status: 'archived' })], serviceVariants };
const A = { id: 'A', serviceVariantId: 'sv1' };
const B = { id: 'B', serviceVariantId: 'sameService' };
const spent = { sessionsLeft: 0 };
/**
 * It has no variant, and its type sets it apart from a block of the client's own making. Used up,
 * it gives way to a package; with sessions left, it competes with one.
 */
const remainder = { id: 'remainder', sessionTypeSnapshot: 'other' } as const;

// An absent `contractId` leaves the choice to the rules, while null means that no package is to be
// charged. Where no package is named and all of one service are used up, the newest is taken.
// Where a named one is used up and several follow, it is the oldest: `C` comes before `B`, which
// is dated 2 March.
test.each<[string, { contractId?: string | null }, Partial<Contract>[], string | null, boolean]>([
  ['no package', {}, [], null, false],
  ['only a paused one', {}, [{ ...A, status: 'paused' }], null, false],
  ['held without one by choice', { contractId: null }, [A, B], null, false],
  ['the only one, even used up', {}, [{ ...A, ...spent }], 'A', false],
  ["the payer's", {}, [{ ...A, clientId: 'payer' }], 'A', false],
  ['one service, sessions left in one', {}, [{ ...A, ...spent }, B], 'B', false],
  ['one service, sessions left in both', {}, [A, B], AMBIGUOUS, true],
  [
    'one service, both used up: the newest',
    {},
    [
      { ...A, ...spent },
      { ...B, ...spent, createdAt: '2026-03-02T09:00:00.000Z' },
    ],
    'B',
    false,
  ],
  [
    'two services',
    {},
    [
      { ...A, ...spent },
      { ...B, serviceVariantId: 'otherService' },
    ],
    AMBIGUOUS,
    true,
  ],
  ['two blocks of his own making', {}, [{ id: 'A' }, { id: 'B' }], AMBIGUOUS, true],
  ['a remainder that is used up, and a package', {}, [{ ...remainder, ...spent }, B], 'B', false],
  ['a remainder with sessions left, and a package', {}, [remainder, B], AMBIGUOUS, true],
  [
    'a package and a free hour given after it, both used up',
    {},
    [
      { ...B, ...spent },
      { ...remainder, ...spent, priceSnapshot: 0, createdAt: '2026-03-09T10:00:00.000Z' },
    ],
    'B',
    false,
  ],
  [
    'a used-up remainder beside two services',
    {},
    [
      { ...remainder, ...spent },
      { ...A, ...spent },
      { ...B, serviceVariantId: 'otherService' },
    ],
    AMBIGUOUS,
    true,
  ],
  [
    'alone and in a pair',
    {},
    [
      { ...A, ...spent },
      { ...B, pairClientId: 'c2' },
    ],
    AMBIGUOUS,
    true,
  ],
  ['named and usable', { contractId: 'A' }, [A, B], 'A', false],
  ['named and used up', { contractId: 'A' }, [{ ...A, ...spent }, B], 'B', false],
  [
    "a pair's, used up, and the next one bought by the partner",
    { contractId: 'A' },
    [
      { ...A, ...spent, pairClientId: 'c2' },
      { ...B, clientId: 'c2', pairClientId: 'c1' },
    ],
    'B',
    false,
  ],
  [
    "a payer's and his partner's, used up, and the next one bought by the partner",
    { contractId: 'A' },
    [
      { ...A, ...spent, clientId: 'payer', pairClientId: 'c2' },
      { ...B, clientId: 'c2', pairClientId: 'payer' },
    ],
    'A',
    false,
  ],
  [
    'named, and both used up',
    { contractId: 'A' },
    [
      { ...A, ...spent },
      { ...B, ...spent },
    ],
    'A',
    false,
  ],
  [
    'named and used up, and several follow: the oldest',
    { contractId: 'A' },
    [
      { ...A, ...spent },
      { ...B, createdAt: '2026-03-02T09:00:00.000Z' },
      { ...B, id: 'C' },
    ],
    'C',
    false,
  ],
  [
    'named and used up: one of its service before an older block of his own',
    { contractId: 'A' },
    [{ ...A, ...spent }, { id: 'own' }, { ...B, sessionTypeSnapshot: 'online' }],
    'B',
    false,
  ],
  ['a block of his own, used up', { contractId: 'own' }, [{ id: 'own', ...spent }, A, { id: 'next' }], 'next', false],
  ['the same, and only a package follows', { contractId: 'own' }, [{ id: 'own', ...spent }, A], 'A', false],
  [
    'the same, and two services follow',
    { contractId: 'own' },
    [{ id: 'own', ...spent }, A, { ...B, serviceVariantId: 'otherService' }],
    'own',
    false,
  ],
  [
    'of a service that was made again',
    { contractId: 'A' },
    [{ ...A, ...spent, serviceVariantId: 'withdrawn' }, B],
    'B',
    false,
  ],
  [
    'named and closed, the next used up',
    { contractId: 'A' },
    [
      { ...A, status: 'completed' },
      { ...B, ...spent },
    ],
    'B',
    false,
  ],
  ['named and closed, no next', { contractId: 'A' }, [{ ...A, status: 'cancelled' }], 'A', true],
  ['named and paused', { contractId: 'A' }, [{ ...A, status: 'paused' }, B], 'A', true],
  ['named and unknown', { contractId: 'X' }, [A], 'X', true],
])('the package of a session: %s', (_, link, fields, resolved, asks) => {
  const contracts = fields.map(aContract);
  expect(resolveSessionContract(aSession(link), contracts, 'payer', catalogue)).toBe(resolved);
  // Each row that expects `AMBIGUOUS` expects a question too, but a used-up package that is named
  // and has no clear successor is kept without one.
  expect(needsContractSelection(aSession(link), contracts, 'payer', catalogue)).toBe(asks);
  // The same link and packages as above, so the status alone must silence the question, even in
  // the rows where it was just asked.
  expect(needsContractSelection(aSession({ ...link, status: 'solo' }), contracts, 'payer', catalogue)).toBe(false);
});
