/*
 * Checks what doubleRewards tells when a reward went into one package on this device and into
 * another in the stored state. The tests share one state, in which Anna has an older contract and
 * the packages `here` and `there`, sold at the same moment. Each case hands the device's grants
 * and the stored ones to told() and compares only the resulting texts.
 */
import { expect, test } from 'vitest';
import { pairSpendGrant } from '@/model/money/bonus/pairBonusTerms';
import type { RewardGrant } from '@/model/records/reward';
import { aBookingRequest, aClient, aContract, aGrant, anEvent, aSession, aState } from '@/model/testing/samples';
import { doubleRewards } from './doubleRewards';

const soldAt = '2026-03-05T09:00:00Z';

/** Anna has earned 625 on each of two sessions with Boris, before two packages were sold to her on two devices. */
const state = aState({
  regulation: { ...aState().regulation, pairBonusPercent: 25 },
  clients: [aClient({ name: 'Анна' }), aClient({ id: 'c2' })],
  activeContracts: [
    aContract({ carriedSessions: 2 }),
    aContract({ id: 'here', variantName: 'Утро', priceSnapshot: 0, createdAt: soldAt }),
    aContract({ id: 'there', variantName: 'Вечер', createdAt: soldAt }),
  ],
  sessions: ['2026-03-01', '2026-03-02'].flatMap((date) => [
    aSession({ id: `own ${date}`, date, status: 'done', contractId: 'ac1' }),
    aSession({ id: `his ${date}`, date, status: 'done', clientId: 'c2' }),
  ]),
  bookingRequests: ['2026-03-01', '2026-03-02'].map((date) =>
    aBookingRequest({
      clientId: 'c2',
      status: 'confirmed',
      sessionId: `his ${date}`,
      sharedWithSessionId: `own ${date}`,
    }),
  ),
});

/**
 * The grants in `here` play the late edits of this device, and those in `stored` replace the
 * grants of the state. No-break spaces become plain ones, so that the expected texts can be typed
 * normally.
 */
function told(here: readonly RewardGrant[], stored: readonly RewardGrant[], books = state) {
  const overtaken = here.map((record) => ({ record, deleted: false, late: true }));
  return doubleRewards(overtaken, { ...books, rewardGrants: stored }).map(({ text }) => text.replaceAll('\u00a0', ' '));
}

const spend = (contractId: string, amount: number) => pairSpendGrant(contractId, 'c1', contractId, amount, soldAt);
const packages =
  '«Вечер» от 5 марта и «Утро» от 5 марта. Если так не задумано, отмените один из них и продайте заново.';

// Two grants that share the same pair of packages make one text, in the order of the grants. The
// same package on both sides is no double use, and neither is a grant of this device that is tied
// to no package.
test('rewards that went into two packages are told together', () => {
  const grants = [aGrant(), aGrant({ id: 'rg2', reward: 'discount', percent: 10 })];
  const into = (contractId: string | null) => grants.map((grant) => ({ ...grant, contractId }));
  expect(told(into('here'), into('there'))).toEqual([
    `Анна: подарочная тренировка, скидка 10% на блок — сразу в пакетах ${packages}`,
  ]);
  expect(told(into('here'), into('here'))).toEqual([]);
  expect(told(into(null), into('there'))).toEqual([]);
});

test('the pair bonus is told where it was not enough for both', () => {
  // Anna has earned 2 × 625 = 1250. Spending 625 here and 700 there makes 1325, which is too much
  // and is told; 625 and 625 make exactly 1250, which still fits.
  const both = (there: number) => told([spend('here', 625)], [spend('there', there), spend('here', 625)]);
  expect(both(700)).toEqual([`Анна: бонус за тренировки вдвоём — сразу в пакетах ${packages}`]);
  expect(both(625)).toEqual([]);

  // The new package has taken over a session, whose bonus counts by that package's price from now on.
  const sessions = state.sessions.map((it) => (it.id === 'own 2026-03-02' ? { ...it, contractId: 'here' } : it));
  // Both contracts, first ac1 and then `here`, have an event that deducts the same session. The
  // two spends of 625 are those that fitted above, and the session's change of contract must not
  // turn them into a double use.
  const contractEvents = ['ac1', 'here'].map((contractId) =>
    anEvent({ id: contractId, contractId, type: 'session_deducted', sessionId: 'own 2026-03-02' }),
  );
  const books = { ...state, sessions, contractEvents };
  expect(told([spend('here', 625)], [spend('there', 625), spend('here', 625)], books)).toEqual([]);
});
