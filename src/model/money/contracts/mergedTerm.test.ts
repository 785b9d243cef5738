/*
 * Checks that withTermByLog works out a package's status and expiry date from its log alike on
 * every device. One group of cases starts from a package closed for its date and adds what another
 * device did meanwhile; the others move the process between time zones. A contract that already
 * agrees with its log must come back as the same object.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { createId } from '@/core/ids/createId';
import { expiryBurnReason } from '@/model/money/packages/burntPackages';
import type { Contract, ContractEvent } from '@/model/records/contract';
import type { Instant, LocalDate } from '@/model/records/values';
import { aContract, anEvent, aStamp } from '@/model/testing/samples';
import { applyContractEvent } from './applyContractEvent';
import { withTermByLog } from './mergedTerm';
import { createIssuedContract } from './newContract';

// The zone is stubbed inside the tests, and a failed assertion would otherwise leave it set for
// the next one.
afterEach(() => vi.unstubAllEnvs());

function event(createdAt: Instant, type: ContractEvent['type'], details: Partial<ContractEvent> = {}): ContractEvent {
  return anEvent({ id: createId('ce'), createdAt, type, ...details });
}

function burnt(day: LocalDate, expiredOn: LocalDate, graceDays: number): ContractEvent {
  // The expiry date and the days of grace reach the event only through this text.
  const reason = expiryBurnReason({
    expiredOn,
    graceDays,
    sessionsLost: 3,
    burnedFrom: day,
    contractId: '',
    clientId: '',
  });
  return event(`${day}T09:00:00Z`, 'contract_completed', { completionReason: 'expired', reason });
}

const SOLD = event('2026-03-01T09:00:00Z', 'contract_activated');
/**
 * Sold on 1 March for 30 days, it ran out on 31 March and was closed on 5 April.
 */
const CLOSED = aContract({
  status: 'completed',
  completionReason: 'expired',
  completedAt: '2026-04-05T09:00:00Z',
  expiryDays: 30,
  expiryDate: '2026-03-31',
});

// The number is the days of grace. 14 days more move the end to 14 April, past the closing, so the
// package is active again; 4 days reach only 4 April and it stays closed, unless 3 days of grace
// carry it to 7 April.
test.each<[string, ContractEvent[], number, Partial<Contract>]>([
  ['nothing', [], 0, CLOSED],
  ['a pause before', [event('2026-04-02T09:00:00Z', 'contract_paused')], 0, { status: 'paused', completedAt: null }],
  ['a pause after', [event('2026-04-10T09:00:00Z', 'contract_paused')], 0, { status: 'paused', completedAt: null }],
  [
    'a pause that had ended',
    [event('2026-03-10T09:00:00Z', 'contract_paused'), event('2026-03-12T09:00:00Z', 'contract_resumed', { delta: 2 })],
    0,
    { status: 'completed', expiryDate: '2026-04-02' },
  ],
  ['14 days more', [extended('2026-03-30', 14)], 0, { status: 'active', expiryDate: '2026-04-14' }],
  ['14 days more after', [extended('2026-04-10', 14)], 0, { status: 'active', expiryDate: '2026-04-14' }],
  ['4 days more, which had passed', [extended('2026-03-30', 4)], 0, { status: 'completed', expiryDate: '2026-04-04' }],
  ['4 days more, and 3 of grace', [extended('2026-03-30', 4)], 3, { status: 'active', expiryDate: '2026-04-04' }],
  [
    'its end by hand',
    [event('2026-03-30T09:00:00Z', 'contract_completed', { completionReason: 'manual' })],
    0,
    { status: 'completed', completionReason: 'manual' },
  ],
  ['its cancellation', [event('2026-03-30T09:00:00Z', 'contract_cancelled')], 0, { status: 'cancelled' }],
])('one device closes a package for its date, another brings %s', (_, edits, graceDays, expected) => {
  // The edits stand behind the closing even when they are dated before it, so the outcome must not
  // hang on the order of the list.
  const log = [SOLD, burnt('2026-04-05', '2026-03-31', graceDays), ...edits];
  const settled = withTermByLog(CLOSED, log);
  expect(settled).toMatchObject(expected);
  expect(withTermByLog(settled, log)).toBe(settled);
});

// The extension undoes the closing of 5 April, but not that of 15 April, which comes after the new
// end.
test('a package that has run out after all is closed once more, and stays so', () => {
  const log = [SOLD, burnt('2026-04-05', '2026-03-31', 0), extended('2026-03-30', 14)];
  const again = { ...CLOSED, expiryDate: '2026-04-14' };
  expect(withTermByLog(again, [...log, burnt('2026-04-15', '2026-04-14', 0)])).toBe(again);
});

/**
 * Has to stay a function declaration: the table above calls it while the module loads, before this
 * line is reached.
 */
function extended(day: LocalDate, delta: number): ContractEvent {
  return event(`${day}T09:00:00Z`, 'contract_expiry_extended', { delta });
}

const ZONES = ['Pacific/Honolulu', 'Europe/Kaliningrad', 'Europe/Moscow', 'Asia/Vladivostok'];

// Each instant falls on 1 March by the local clock: 21:00 in Moscow, 09:00 in Vladivostok, 20:00
// in Honolulu.
test.each([
  ['Europe/Moscow', '2026-03-01T18:00:00Z'],
  ['Asia/Vladivostok', '2026-02-28T23:00:00Z'],
  ['Pacific/Honolulu', '2026-03-02T06:00:00Z'],
])('a term that began on the first of March in %s has the same days everywhere', (zone, soldAt) => {
  vi.stubEnv('TZ', zone);
  const terms = {
    service: null,
    variant: null,
    sessions: 10,
    price: 0,
    expiryDays: 30,
    sessionType: 'personal',
  } as const;
  const { contract, event: activation } = createIssuedContract('c1', terms, aStamp(soldAt));
  const day = event('2026-03-10T09:00:00Z', 'contract_expiry_extended', { contractId: contract.id, delta: 1 });
  const sold = applyContractEvent(contract, activation);
  expect(sold.expiryDate).toBe('2026-03-31');
  // The contract with the extra day must be left alone in each zone, and the one without it must
  // gain exactly that day.
  for (const elsewhere of ZONES) {
    vi.stubEnv('TZ', elsewhere);
    const prolonged = applyContractEvent(sold, day);
    expect(withTermByLog(prolonged, [activation, day])).toBe(prolonged);
    expect(withTermByLog(sold, [activation, day]).expiryDate).toBe('2026-04-01');
  }
});

// The resumption has no delta, so the length comes from the two times. By local dates the pause
// spans two days in Moscow but three in Vladivostok, where it ends on 13 March; the stored 2 April
// must hold in both.
test('a pause from an older log adds no day elsewhere', () => {
  const log = [
    SOLD,
    event('2026-03-10T10:00:00Z', 'contract_paused'),
    event('2026-03-12T20:00:00Z', 'contract_resumed'),
  ];
  const resumed = { ...CLOSED, status: 'active', expiryDate: '2026-04-02' } as const;
  for (const zone of ZONES) {
    vi.stubEnv('TZ', zone);
    expect(withTermByLog(resumed, log)).toBe(resumed);
  }
});
