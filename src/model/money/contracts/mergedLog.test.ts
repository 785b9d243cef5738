import { expect, test } from 'vitest';
import { createId } from '@/core/ids/createId';
import type { ContractEvent } from '@/model/records/contract';
import { aContract, anEvent, aSession } from '@/model/testing/samples';
import { MANUAL_CORRECTION_PREFIX } from './contractEvents';
import { hasNetDeduction } from './deductedUnits';
import { reconcileMergedLog } from './mergedLog';

const NOW = '2026-04-01T09:00:00.000Z';
const sessions = [aSession({ id: 'a', status: 'done' }), aSession({ id: 'b', status: 'done' }), aSession({ id: 'c' })];

/** "!" activates; "-a" charges session a, "+a" gives it back; "m" is by hand, "x" a session that has been deleted. */
function books(log: string, sessionsLeft: number, sessionsTotal = 10) {
  const contractEvents = log.split(' ').map(([sign, what = ''], minute): ContractEvent => {
    const type = sign === '!' ? 'contract_activated' : sign === '-' ? 'session_deducted' : 'session_deduction_reversed';
    const details = what === 'm' ? { reason: MANUAL_CORRECTION_PREFIX } : /[abc]/.test(what) && { sessionId: what };
    return anEvent({ id: createId('ce'), type, createdAt: `2026-03-01T09:0${minute}:00.000Z`, ...details });
  });
  return { sessions, contractEvents, activeContracts: [aContract({ sessionsTotal, sessionsLeft })] };
}

test.each([
  ['charges, a reversal and corrections', books('! -a -b +a -m -x', 7)],
  ['overage', books('! -a -b -c +a', 0, 1)],
  ['a session given back by hand and then undone', books('! -a +m +a -b', 9)],
  ['a history from before the log', books('! -a +a -b', 4)],
  ['a package without its activation', books('-a +a', 9)],
])('leaves alone %s', (_, given) => {
  const { activeContracts, contractEvents } = reconcileMergedLog(given, NOW);
  expect(activeContracts).toBe(given.activeContracts);
  expect(contractEvents).toBe(given.contractEvents);
});

test.each([
  ['each charged a session', books('! -a -b', 9), 8, true],
  ['one gave back, the other charged', books('! -a +a -b', 8), 9, false],
  ['one made a gift, the other charged', books('! -a +m -b', 8), 9, true],
  ['both charged the same session', books('! -a -a', 9), 9, true],
  ['both gave back the same session, which was then held', books('! -a +a +a -a', 10), 9, true],
  ['both charged a session that one then set back', books('! -c -c +c', 10), 10, false],
  ['both deleted the same session', books('! -a -x +x +x', 9), 9, true],
])('two devices: %s', (_, given, sessionsLeft, isCharged) => {
  const settled = { sessions, ...reconcileMergedLog(given, NOW) };
  expect(settled.activeContracts).toMatchObject([{ sessionsLeft }]);
  expect(hasNetDeduction(settled.contractEvents, 'a')).toBe(isCharged);
  expect({ sessions, ...reconcileMergedLog(settled, NOW) }).toEqual(settled);
});
