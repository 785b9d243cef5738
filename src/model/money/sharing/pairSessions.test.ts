/*
 * Follows a pair's two session records through their life: a mirror is created for the partner,
 * later changes are carried over to it, and planned ones are handed to a new partner. The tests
 * share one package, owned by c1 with c2 as partner, and one state, which single cases override
 * with other packages or sessions. The functions return new records or null and leave storing them
 * to the caller, so the tests compare return values only.
 */
import { describe, expect, test } from 'vitest';
import type { Contract } from '@/model/records/contract';
import type { Session } from '@/model/records/session';
import { aClient, aContract, aProgram, aSession, aState } from '@/model/testing/samples';
import {
  isPairContractSession,
  pairMirrorForNewSession,
  partnerFutureSessionsOnContract,
  reassignSessionsToClient,
  syncPairPartnerSession,
} from './pairSessions';

const pair = aContract({ pairClientId: 'c2' });
const days = ['d1', 'd2'].map((id) => ({ id, name: id, exercises: [] }));
const state = aState({
  clients: [
    aClient(),
    aClient({ id: 'c2', programId: 'p1' }),
    aClient({ id: 'ward', payerClientId: 'c1' }),
    ...(['paused', 'finished', 'archived', 'deleted'] as const).map((status) => aClient({ id: status, status })),
  ],
  programs: [aProgram({ days })],
  activeContracts: [pair],
});
/**
 * The differing id matters: a session is never its own slot neighbour, so a partner's record with
 * the same id would not be found.
 */
const partners = (fields: Partial<Session> = {}) =>
  aSession({ id: 'se2', clientId: 'c2', contractId: 'ac1', ...fields });

describe('the mirror of a new session', () => {
  test("takes the slot and the length, and the partner's own program", () => {
    const session = aSession({ durationHours: 1.5, recurrenceGroupId: 'g', comment: 'Колено' });
    // The comment is not copied, since it belongs to one client. The program and day come from
    // c2's own card, not from the session that is mirrored.
    expect(pairMirrorForNewSession(session, state, 'se2')).toStrictEqual(
      partners({ programId: 'p1', dayId: 'd1', durationHours: 1.5, recurrenceGroupId: 'g', completedExerciseIds: [] }),
    );
  });

  // A second package without a partner, to make the choice ambiguous. With no contractId, the pair
  // package is taken only if it is the single fit; an explicit null means no package and stops the
  // search.
  const personal = aContract({ id: 'ac2' });
  test.each<[string, Partial<Session>, Contract[], Session[], string | undefined]>([
    ["the partner's session gives one to the owner", { clientId: 'c2' }, [pair], [], 'c1'],
    ["a ward on his payer's package", { clientId: 'ward' }, [pair], [], undefined],
    ['held without a package', { contractId: null }, [pair], [], undefined],
    ['already held', { status: 'done' }, [pair], [], undefined],
    ['two packages and no choice', {}, [pair, personal], [], undefined],
    ['two packages, one of them used up', {}, [{ ...personal, sessionsLeft: 0 }, pair], [], 'c2'],
    ['two packages and the pair one chosen', { contractId: 'ac1' }, [personal, pair], [], 'c2'],
    ['a paused package', { contractId: 'ac1' }, [{ ...pair, status: 'paused' }], [], undefined],
    ['the partner is there already', {}, [pair], [partners({ status: 'done' })], undefined],
    ['the partner pauses', {}, [{ ...pair, pairClientId: 'paused' }], [], 'paused'],
    ['the partner has finished', {}, [{ ...pair, pairClientId: 'finished' }], [], undefined],
    ['the partner is in the archive', {}, [{ ...pair, pairClientId: 'archived' }], [], undefined],
    ['the partner is deleted', {}, [{ ...pair, pairClientId: 'deleted' }], [], undefined],
    ['the partner cancelled that slot', {}, [pair], [partners({ status: 'cancelled' })], 'c2'],
  ])('%s', (_, fields, activeContracts, sessions, clientId) => {
    // A refused mirror is null, which optional chaining turns into the undefined of the table. A
    // cancelled partner session doesn't occupy the slot, so that case still yields c2.
    expect(pairMirrorForNewSession(aSession(fields), { ...state, activeContracts, sessions }, 'new')?.clientId).toBe(
      clientId,
    );
  });
});

describe("the partner's session", () => {
  const before = aSession({ contractId: 'ac1', durationHours: 1.5 });
  // Both records must share date, time and package before the change, because the partner is
  // looked up by the slot of the old version.
  const books = { ...state, sessions: [before, partners({ durationHours: 1.5 })] };

  test.each<[string, Session, Session | null]>([
    ['follows a move', { ...before, time: '12:00' }, partners({ time: '12:00', durationHours: 1.5 })],
    [
      'follows a cancellation',
      { ...before, status: 'cancelled' },
      partners({ status: 'cancelled', durationHours: 1.5 }),
    ],
    ['shrinks to an hour', aSession({ contractId: 'ac1' }), partners()],
    ['ignores a comment', { ...before, comment: 'Опоздает' }, null],
  ])('%s', (_, after, partner) => {
    // Shrinking from 1.5 hours to one must remove durationHours from the partner, not set it to 1.
    // A comment changes neither slot, length, status nor package, so nothing is to be written.
    expect(syncPairPartnerSession(before, after, books)).toStrictEqual(partner);
  });

  test('stays once it was held', () => {
    // Only a planned partner session is updated; one marked done keeps its time even when the
    // other is moved.
    const sessions = [before, partners({ status: 'done' })];
    expect(syncPairPartnerSession(before, { ...before, time: '12:00' }, { ...state, sessions })).toBeNull();
  });
});

test("a new partner gets the old one's planned sessions from that day on", () => {
  // The later session stands first, so the expected order also proves the sorting. The other three
  // fall out by date, status and package in turn.
  const sessions = [
    partners({ id: 'later', date: '2026-03-09' }),
    partners({ id: 'today' }),
    partners({ id: 'past', date: '2026-03-04' }),
    partners({ id: 'held', status: 'done' }),
    partners({ id: 'elsewhere', contractId: 'ac2' }),
  ];
  expect(
    reassignSessionsToClient(partnerFutureSessionsOnContract(pair, sessions, '2026-03-05'), 'c3', state),
  ).toMatchObject([
    { id: 'today', clientId: 'c3' },
    { id: 'later', clientId: 'c3' },
  ]);
});

test("a payer's package is shared, but not a pair's", () => {
  // With an empty contract list the answer can come from the shared packages alone, as in the
  // partner's own application.
  const shared = { ...aContract(), contractId: 'ac1' };
  expect(isPairContractSession(partners(), [], [shared])).toBe(true);
  expect(isPairContractSession(partners(), [], [{ ...shared, family: true }])).toBe(false);
  expect(isPairContractSession(partners(), [pair])).toBe(true);
});
