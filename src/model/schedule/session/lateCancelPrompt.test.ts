/*
 * Checks what the coach is told around a cancelled, missed or restored session: that the free
 * cancellation window has closed, that the client had asked to cancel in time, and what the
 * package gets back. Each table row lays its own fields over a common state and, where time
 * matters, sets the present as a number of hours before the session. A null means that nothing is
 * said.
 */
import { expect, it } from 'vitest';
import type { AppState } from '@/model/records/appState';
import type { Session } from '@/model/records/session';
import { defaultRegulation } from '@/model/regulation/defaultRegulation';
import { aCancelRequest, aClient, aContract, anEvent, aSession, aState } from '@/model/testing/samples';
import { lateCancelLeadText, lateCancelPrompt, missedWishText, restoreSessionMessage } from './lateCancelPrompt';

/**
 * The session starts at 10:00 on 5 March, local time; months count from 0. `Date` carries hours
 * over into other days, so 42 gives 3 March, 16:00, and a negative number gives a time after the
 * start.
 */
const hoursBefore = (hours: number) => new Date(2026, 2, 5, 10 - hours);
const override = (clientId: string, cancellationWindowHours: number) => ({
  clientId,
  overriddenAt: '',
  cancellationWindowHours,
});
/**
 * Rows replace whole lists of this state and merge nothing: a row with its own `activeContracts`
 * loses the usual package.
 */
const usual = aState({
  clients: [aClient()],
  sessions: [aSession()],
  activeContracts: [aContract()],
  regulation: { ...defaultRegulation(), cancellationWindowHours: 24 },
});
const asked = (hours: number, fields = {}) => ({
  bookingRequests: [aCancelRequest({ createdAt: hoursBefore(hours).toISOString(), ...fields })],
});
const chargedBeforeItsEnd = {
  sessions: [aSession({ status: 'done', contractId: 'ac1' })],
  activeContracts: [aContract({ status: 'completed' })],
  contractEvents: [anEvent({ sessionId: 'se1' })],
};
/**
 * The used-up remainder stands first, so the row holds only if the search goes on to the package
 * behind it.
 */
const afterRemainder = [aContract({ id: 'ac0', sessionTypeSnapshot: 'other', sessionsLeft: 0 }), aContract()];
/**
 * The client has no package of his own here; the one that pays belongs to 'c2'.
 */
const ward = { clients: [aClient({ payerClientId: 'c2' })], activeContracts: [aContract({ clientId: 'c2' })] };

// The columns are the name, the hours left, changes to the cancelled session, changes to the
// state, and the expected lead. At exactly 24 hours the cancellation is still free. A wish counts
// by when it was sent: one sent 24 hours ahead keeps it free even after the start, one sent 23
// hours ahead doesn't. In the payer's row 3 hours would be free under the client's window of 1, so
// the prompt proves that the payer's 21 applies.
it.each<[string, number, Partial<Session>, Partial<AppState>, string | null]>([
  ['inside the window', 3, {}, {}, 'До тренировки меньше 24 часов'],
  ['after the start', -1, {}, {}, 'Тренировка уже началась'],
  ['exactly at its edge', 24, {}, {}, null],
  ['without a window', 3, {}, { regulation: defaultRegulation() }, null],
  ['never charged', 3, { contractId: null }, {}, null],
  ['without a package', 3, {}, { activeContracts: [] }, null],
  ['beside a remainder that is used up', 3, {}, { activeContracts: afterRemainder }, 'До тренировки меньше 24 часов'],
  [
    'of an hour that an ended package has paid for',
    -1,
    { contractId: 'ac1' },
    chargedBeforeItsEnd,
    'Тренировка уже началась',
  ],
  ['only moved', 3, { status: 'planned' }, {}, null],
  ['cancelled before', 3, {}, { sessions: [aSession({ status: 'cancelled' })] }, null],
  ['that the client had asked for in time', 3, {}, asked(24), null],
  ['that he had asked for in time, after the start', -1, {}, asked(24), null],
  ['that he had asked for too late', 3, {}, asked(23), 'До тренировки меньше 24 часов'],
  ['that he no longer wants', 3, {}, asked(24, { status: 'withdrawn' }), 'До тренировки меньше 24 часов'],
  ['that somebody else had asked for', 3, {}, asked(24, { clientId: 'c2' }), 'До тренировки меньше 24 часов'],
  ["by the client's own window", 13, {}, { clientPolicyOverrides: [override('c1', 12)] }, null],
  [
    "by the payer's window",
    3,
    {},
    { ...ward, clientPolicyOverrides: [override('c1', 1), override('c2', 21)] },
    'До тренировки меньше 21 часа',
  ],
])('a cancellation %s', (_, hours, change, state, lead) => {
  // The session passed in is the changed one, while the state still holds it as stored. The row
  // 'cancelled before' depends on that difference: a second cancellation asks nothing.
  const prompt = lateCancelPrompt(
    aSession({ status: 'cancelled', ...change }),
    { ...usual, ...state },
    hoursBefore(hours),
  );
  // Both sides fall through to null when there is no prompt, so one comparison serves either
  // outcome.
  expect(prompt && lateCancelLeadText(prompt)).toBe(lead && `${lead} — окно бесплатной отмены закрыто.`);
});

it.each<[string, Partial<Session>, Partial<AppState>, string | null]>([
  ['nobody has asked', { status: 'no_show' }, {}, null],
  ['he has come', { status: 'done' }, asked(42), null],
  ['he had asked too late', { status: 'no_show' }, asked(23), null],
  ['his rules charge no missed session', { status: 'no_show' }, { ...asked(42), regulation: usual.regulation }, null],
  [
    'he had asked in time',
    { status: 'no_show' },
    asked(42),
    'Клиент просил отменить эту тренировку: 3 марта, 16:00. Чтобы занятие не списалось, выберите статус «Отменена».',
  ],
])('before a session counts as missed, the wish to cancel it is told: %s', (_, fields, state, text) => {
  const regulation = { ...usual.regulation, enabledClauses: ['no_show'] };
  // The row's state is spread last, so the row about the rules can put back a regulation without
  // the 'no_show' clause.
  expect(missedWishText(aSession(fields), { ...usual, regulation, ...state }, hoursBefore(-2))).toBe(text);
});

// The promise needs a recorded charge for 'se1'. In the pair row the partner's held session 'se2'
// shares the package and still uses the slot, so nothing would come back. In the other rows the
// package is no pair's, and 'se2' changes nothing.
it.each<[string, Partial<Session>, Partial<AppState>, string]>([
  ['a charged session', { status: 'done' }, {}, ' Списанное занятие будет восстановлено.'],
  ['a charged cancellation', { status: 'cancelled' }, {}, ' Занятие, списанное за позднюю отмену, вернётся в пакет.'],
  ['a session without a charge', { status: 'done' }, { contractEvents: [] }, ''],
  [
    'one of a pair whose partner has trained',
    { status: 'done' },
    { activeContracts: [aContract({ pairClientId: 'c2' })] },
    '',
  ],
])('restoring %s promises what the package gets back', (_, fields, state, promise) => {
  const session = aSession({ contractId: 'ac1', ...fields });
  const sessions = [session, aSession({ id: 'se2', clientId: 'c2', contractId: 'ac1', status: 'done' })];
  const books = { ...usual, contractEvents: [anEvent({ sessionId: 'se1' })], sessions, ...state };
  expect(restoreSessionMessage(session, books)).toBe(`Тренировка вернётся в статус «Запланирована».${promise}`);
});
