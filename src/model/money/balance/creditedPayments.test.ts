/*
 * Checks through the client's account balance that a forgiven debt closes what was owed at that
 * moment and still stands, and nothing else. Each case adds to or replaces part of the same books:
 * a used-up package, one session beyond it and the gift that forgave it. The hour of each entry
 * decides the outcome, since charges are weighed by whether they came before or after the gift.
 */
import { expect, test } from 'vitest';
import type { AppState } from '@/model/records/appState';
import { aContract, anEvent, aPayment, aState } from '@/model/testing/samples';
import { moneyOnAccount } from './balanceSummary';

const at = (hour: number) => `2026-03-05T${10 + hour}:00:00.000Z`;
/**
 * The hour is part of the id, so a session that is charged again after a reversal gets an entry of
 * its own.
 */
const charge = (sessionId: string, hour: number) =>
  anEvent({ id: `${sessionId} ${hour}`, sessionId, createdAt: at(hour) });
const back = (sessionId: string, hour: number) =>
  anEvent({ ...charge(sessionId, hour), type: 'session_deduction_reversed' });

// Paid and used up; the debt for one more session is forgiven in the second hour.
const usedUp = aContract({ sessionsTotal: 2, sessionsLeft: 0, priceSnapshot: 6000 });
const log = [charge('a', 0), charge('b', 0), charge('beyond', 1)];
const paid = aPayment({ amount: 6000 });
const forgiven = aPayment({ id: 'gift', kind: 'forgiven', amount: 3000, contractId: 'ac1', createdAt: at(2) });

// Two sessions for 6000 make 3000 each, so the one beyond brings the cost to 9000, met by 6000
// paid and 3000 forgiven. A later session raises it to 12000 and leaves -3000. With 8000 paid,
// just 1000 was owed at the time, so the gift counts as 1000 and the balance is 0, not 2000.
test.each<[string, Partial<AppState>, number]>([
  ['closes the debt', {}, 0],
  ['is no money once its session is deleted', { contractEvents: [...log, back('beyond', 3)] }, 0],
  ['pays for no later session', { contractEvents: [...log, charge('later', 3)] }, -3000],
  [
    'pays for none in the place of a deleted one either',
    { contractEvents: [...log, back('beyond', 3), charge('later', 4)] },
    -3000,
  ],
  [
    'stands when its session was undone by mistake',
    { contractEvents: [...log, back('beyond', 3), charge('beyond', 4)] },
    0,
  ],
  [
    'pays for no later package',
    { activeContracts: [usedUp, aContract({ id: 'ac2', createdAt: at(3), priceSnapshot: 500 })] },
    -500,
  ],
  [
    'leaves what is paid afterwards to the client',
    { payments: [paid, forgiven, aPayment({ amount: 700, createdAt: at(3) })] },
    700,
  ],
  ['is less when more had been paid', { payments: [{ ...paid, amount: 8000 }, forgiven] }, 0],
])('a forgiven debt %s', (_, fields, money) => {
  const books = aState({ activeContracts: [usedUp], contractEvents: log, payments: [paid, forgiven], ...fields });
  expect(moneyOnAccount('c1', books)).toBe(money);
});
