/*
 * Checks that books merged from two devices settle to one balance and one charge per session,
 * whichever device wrote last. Short strings are turned into event logs, passed through
 * reconcileMergedLog together with a stored balance, and compared with the balance and the charges
 * that should remain. Most tables also feed the result in again, because a second pass that still
 * found something to counter would make the log grow with each load. Books that need no repair
 * must come back as the very same lists.
 */
import { expect, test } from 'vitest';
import { sumOf } from '@/core/arithmetic';
import { createId } from '@/core/ids/createId';
import { CONTRACT_EVENT_TYPES, type Contract, type ContractEvent } from '@/model/records/contract';
import type { Payment } from '@/model/records/payment';
import type { Session } from '@/model/records/session';
import { byId } from '@/model/slices/sliceIndex';
import { aContract, anEvent, aPayment, aSession } from '@/model/testing/samples';
import { applyContractEvent } from './applyContractEvent';
import { MANUAL_CORRECTION_PREFIX } from './contractEvents';
import { eventsOfSession, hasNetDeduction, sessionDeductedUnits, signedUnits } from './deductedUnits';
import { reconcileMergedLog } from './mergedLog';

/**
 * A month later than the events that the log strings produce, so whatever is dated now sorts after
 * them.
 */
const NOW = '2026-04-01T09:00:00.000Z';
const sessions = [aSession({ id: 'a', status: 'done' }), aSession({ id: 'b', status: 'done' }), aSession({ id: 'c' })];

/** "!" activates; "-a" charges session a, "+a" gives it back, "-aL" a long one; "m" is by hand, "x" a deleted session. */
function books(log: string, sessionsLeft: number, sessionsTotal = 10) {
  // The place in the string becomes the minute, which has room for one digit: a log may hold ten
  // entries at most.
  const contractEvents = log.split(' ').map(([sign, what = ''], minute): ContractEvent => {
    const type = sign === '!' ? 'contract_activated' : sign === '-' ? 'session_deducted' : 'session_deduction_reversed';
    // An "x" or a bare sign fits neither branch, and spreading false adds nothing, so such an
    // event gets no session here.
    const details =
      what === 'm' ? { reason: MANUAL_CORRECTION_PREFIX } : /[abc]/.test(what) && { sessionId: what.charAt(0) };
    const length = what.endsWith('L') && { delta: 1.5 };
    return anEvent({ id: createId('ce'), type, createdAt: `2026-03-01T09:0${minute}:00.000Z`, ...details, ...length });
  });
  return { sessions, contractEvents, activeContracts: [aContract({ sessionsTotal, sessionsLeft })], payments: [] };
}

// The number is the stored balance. In the fourth case the log explains only one session taken,
// which would leave 9, but 4 is kept: the gap of 5 is more than the single reversal could account
// for.
test.each([
  ['charges, a reversal and corrections', books('! -a -b +a -m -x', 7)],
  ['overage', books('! -a -b -x +a', 0, 1)],
  ['a session given back by hand and then undone', books('! -a +m +a -b', 9)],
  ['a history from before the log', books('! -a +a -b', 4)],
  ['a package without its activation', books('-a +a', 9)],
])('leaves alone %s', (_, given) => {
  // Identity is compared, not content: an equal copy would already count as a change.
  const { activeContracts, contractEvents } = reconcileMergedLog(given, NOW);
  expect(activeContracts).toBe(given.activeContracts);
  expect(contractEvents).toBe(given.contractEvents);
});

// The event is applied to the balance in the ordinary way, and the reconciled log must then arrive
// at the same number for every event type.
test.each(CONTRACT_EVENT_TYPES)('counts %s as the balance did when it happened', (type) => {
  const { activeContracts, contractEvents: log } = books('! -a', 9);
  // A new charge goes to b, since a second one on a would be countered as a repeat; other types
  // refer to a, which has a charge to act on.
  const event = anEvent({
    id: createId('ce'),
    type,
    createdAt: NOW,
    sessionId: type === 'session_deducted' ? 'b' : 'a',
  });
  const contractEvents = [...log, event];
  const given = activeContracts.map((contract) => applyContractEvent(contract, event, contractEvents));
  const settled = reconcileMergedLog({ ...books('', 0), contractEvents, activeContracts: given }, NOW);
  expect(settled.activeContracts[0]?.sessionsLeft).toBe(given[0]?.sessionsLeft);
});

// After the books come the balance expected and whether session a stays charged. In the first case
// each device wrote 9 after its own charge, but the log holds two charges, so 8 are left.
test.each([
  ['each charged a session', books('! -a -b', 9), 8, true],
  ['one gave back, the other charged', books('! -a +a -b', 8), 9, false],
  ['one made a gift, the other charged', books('! -a +m -b', 8), 9, true],
  ['both charged the same session', books('! -a -a', 9), 9, true],
  ['both gave back the same session, which was then held', books('! -a +a +a -a', 10), 9, true],
  ['both charged a session that one then set back', books('! -c -c +c', 10), 10, false],
  ['both gave back the same session, and one held it before the other had', books('! -a +a +a -b +b', 9), 10, false],
  ['both deleted the same session', books('! -a -x +x +x', 9), 9, true],
])('two devices: %s', (_, given, sessionsLeft, isCharged) => {
  // The result carries no payments, yet the next pass needs them as input, so an empty list is put
  // back.
  const settled = { payments: [], ...reconcileMergedLog(given, NOW) };
  expect(settled.activeContracts).toMatchObject([{ sessionsLeft }]);
  expect(hasNetDeduction(settled.contractEvents, 'a')).toBe(isCharged);
  expect({ payments: [], ...reconcileMergedLog(settled, NOW) }).toEqual(settled);
});

// Minus is a charge and plus gives back. Both rows come to 2.5 units taken; countering the charge
// of 1.5 and one reversal of 1 leaves the last length, 2.
test.each([
  ['one after the other', [-1, 1, -1.5, 1, -2]],
  ['at the same time', [-1, 1, 1, -1.5, -2]],
])('two devices correct the length of a charged session %s: the last length stands', (_, units) => {
  const contractEvents = units.map((change, minute) =>
    anEvent({
      id: createId('ce'),
      type: change < 0 ? 'session_deducted' : 'session_deduction_reversed',
      createdAt: `2026-03-01T09:0${minute}:00.000Z`,
      sessionId: 'a',
      delta: Math.abs(change),
    }),
  );
  const settled = { payments: [], ...reconcileMergedLog({ ...books('!', 8), contractEvents }, NOW) };
  expect(settled.activeContracts).toMatchObject([{ sessionsLeft: 8 }]);
  expect(sessionDeductedUnits(settled.contractEvents, 'a')).toBe(2);
  expect({ payments: [], ...reconcileMergedLog(settled, NOW) }).toEqual(settled);
});

const { id: contractId, clientId } = aContract();
const held = { status: 'done', contractId, clientId } as const;
const partner = { ...held, clientId: 'partner' };

// The columns are the sessions as last written, the log, changes to the contract, and the ids that
// stay charged. Where both halves of a pair are charged equally in one slot, the greater id gives
// way, so a keeps its charge.
test.each<[string, Partial<Session>[], string, Partial<Contract>, string]>([
  ['held, and planned again by a stale device', [{}], '! -a', {}, ''],
  ['set back, and held again by a stale device', [held], '! -a +a', {}, 'a'],
  ['set back, and held again without a package', [{ ...held, contractId: null }], '! -a +a', {}, ''],
  ['set back on a package that has closed', [held], '! -a +a', { status: 'completed' }, ''],
  ['held, and never charged', [held], '!', {}, ''],
  ['a late cancellation and a no-show', [{ status: 'cancelled' }, { status: 'no_show' }], '! -a -b', {}, 'ab'],
  ['held, and cancelled for free by a stale device', [{ status: 'cancelled', absenceCharged: false }], '! -a', {}, ''],
  [
    'set back, and cancelled with a charge',
    [{ ...held, status: 'cancelled', absenceCharged: true }],
    '! -a +a',
    {},
    'a',
  ],
  ['a pair, whose charge has passed to the partner', [held, partner], '! -a +a -b', { pairClientId: 'partner' }, 'b'],
  ['a pair, each half held on its own device', [held, partner], '! -a -b', { pairClientId: 'partner' }, 'a'],
  ['a pair in two slots', [held, { ...partner, time: '20:00' }], '! -a -b', { pairClientId: 'partner' }, 'ab'],
])('the charge follows the session: %s', (_, fields, log, terms, charged) => {
  // Ids go by position, so a row can hold two sessions at most.
  const sessions = fields.map((own, at) => aSession({ ...own, id: 'ab'.charAt(at) }));
  // Each split yields one piece more than there are signs, and the two extra ones cancel out: "!
  // -a +a -b" gives 10 - 3 + 2 = 9.
  const sessionsLeft = 10 - log.split('-').length + log.split('+').length;
  const activeContracts = [aContract({ ...terms, sessionsLeft })];
  const settled = { payments: [], ...reconcileMergedLog({ ...books(log, 0), sessions, activeContracts }, NOW) };
  // The expected string serves twice: its letters name the charged sessions, its length is the
  // number of units taken.
  expect(['a', 'b'].filter((id) => hasNetDeduction(settled.contractEvents, id)).join('')).toBe(charged);
  expect(settled.activeContracts).toMatchObject([{ sessionsLeft: 10 - charged.length }]);
  expect(reconcileMergedLog(settled, NOW).contractEvents).toBe(settled.contractEvents);
});

// The number is what session a still has charged after the merge. Two reversals of one charge
// stand at minus one, so there the release has to add a charge to reach zero. A missed session
// keeps its charge, for only held ones are released.
test.each<[string, Partial<Session>[], string, number, Partial<Contract>, Partial<ContractEvent>, Payment[]]>([
  ['held elsewhere', [held], '! -a', 0, {}, { delta: 0 }, []],
  ['set back and held again elsewhere', [held], '! -a +a +a -a', 0, {}, { delta: 1 }, []],
  ['given back by both', [held], '! -a +a +a', 0, {}, { delta: 1 }, []],
  ['whose length was corrected elsewhere', [held], '! -a +a -aL +a', 0, {}, { delta: 1 }, []],
  ['held by both, longer by one', [held], '! -aL -a', 0, {}, { delta: 0 }, []],
  ['of a pair held elsewhere', [held, partner], '! -a', 0, { pairClientId: 'partner' }, { delta: 0 }, []],
  ['missed elsewhere', [{ ...held, status: 'no_show', absenceCharged: true }], '! -a', 1, {}, { delta: 0 }, []],
  ['held, after a refund', [held], '! -a', 1, {}, { delta: 0 }, [aPayment({ kind: 'refund', contractId })]],
  ['held, when a cancellation released none yet', [held], '! -a', 1, {}, {}, []],
])('a cancelled package with a session %s', (_, fields, log, charged, terms, cancelling, payments) => {
  // Dated after the whole log, as the other device's cancellation came last.
  const cancelled = anEvent({ id: createId('ce'), type: 'contract_cancelled', createdAt: NOW, ...cancelling });
  const given = {
    sessions: fields.map((own, at) => aSession({ ...own, id: 'ab'.charAt(at) })),
    contractEvents: [...books(log, 10).contractEvents, cancelled],
    activeContracts: [aContract({ ...terms, status: 'cancelled' })],
    payments,
  };
  const settled = { payments, ...reconcileMergedLog(given, NOW) };
  const unitsOf = (id: string) => sumOf(eventsOfSession(settled.contractEvents, id), signedUnits);
  // Session b is zero in each row: the partner's half carries no charge of its own, and the
  // release must not invent one.
  expect(['a', 'b'].map(unitsOf)).toEqual([charged, 0]);
  // Ids of counter events are derived from the events they answer. Two that came out alike would
  // fall together in this map and make it smaller than the log.
  expect(byId(settled.contractEvents).size).toBe(settled.contractEvents.length);
  // A released session loses its link to the package along with its charge; one that stays charged
  // keeps it.
  for (const session of settled.sessions) expect(session.contractId).toBe(charged ? contractId : undefined);
  expect(reconcileMergedLog(settled, NOW).contractEvents).toBe(settled.contractEvents);
});
