/*
 * Checks how many days a coach's leave adds to a package's term, and how those days interact with
 * grace days, pauses and leaves already recorded. Books are built by inMay and passed to
 * leaveExpiryExtensions, whose days are compared in the order of the leaves. The later tests first
 * write events with leaveExtensionEvents and feed them back, since those events are what keeps a
 * day from being given twice.
 */
import { afterEach, expect, test, vi } from 'vitest';
import type { ContractEvent } from '@/model/records/contract';
import type { LocalDate } from '@/model/records/values';
import { aContract, anEvent, aStamp, aState } from '@/model/testing/samples';
import { leaveExpiryExtensions, leaveExtensionEvents, pauseDaysWithoutLeaves } from './leaveExtensions';
import { pausedTermText } from './pausedTerm';

// The time zone test below stubs TZ; without this reset its last zone would leak into the tests
// after it.
afterEach(() => vi.unstubAllEnvs());

/**
 * The grace clause is absent, so a leave must begin no later than the expiry date itself until a
 * test adds that clause.
 */
const regulation = { ...aState().regulation, enabledClauses: ['coach_leave_extends_expiry'] };

/** Leaves in May 2026, by their first and last days. */
function inMay(...leaves: readonly (readonly [string, string])[]) {
  // The leaves keep the order they are passed in, so a test can list a later one first and depend
  // on the sorting by start date.
  const coachLeavePeriods = leaves.map(([from, to], i) => ({
    id: `cl${i}`,
    startDate: `2026-05-${from}`,
    endDate: `2026-05-${to}`,
    reason: '',
    createdAt: '',
  }));
  return aState({ regulation, coachLeavePeriods });
}

// Seen on 5 May, the leave has 5 to 10 May ahead, hence 6 days. A package ending on 1 May meets
// its first day and gets all 10; one ending on 30 April misses it. On 11 May the leave is over and
// gives nothing.
test.each([
  ['2026-05-05', '2026-05-08', [6]],
  ['2026-04-20', '2026-06-01', [10]],
  ['2026-04-20', '2026-05-01', [10]],
  ['2026-04-20', '2026-04-30', []],
  ['2026-05-11', '2026-06-01', []],
])('a leave of 1–10 May, seen on %s, extends a package ending on %s by %j', (today, expiryDate, days) => {
  // One number in the result for two packages means that the paused one is extended and the
  // completed one is not.
  const contracts = [aContract({ expiryDate, status: 'paused' }), aContract({ expiryDate, status: 'completed' })];
  expect(leaveExpiryExtensions(contracts, inMay(['01', '10']), today).map((it) => it.days)).toEqual(days);
  const clientPolicyOverrides = [{ clientId: 'c1', overriddenAt: '', enabledClauses: [] }];
  expect(leaveExpiryExtensions(contracts, { ...inMay(['01', '10']), clientPolicyOverrides }, today)).toEqual([]);
});

// In the first case 5 to 10 May adds 6 days and moves the end from the 6th to the 12th, just
// reaching the leave that starts then. In the overlap, 1 to 7 May gives 7 days, and the second
// leave adds just the 8th to the 10th. A leave inside another adds 0 days and yields no entry.
test.each<[string, ReturnType<typeof inMay>, LocalDate, number[]]>([
  ['one carries it into the next', inMay(['12', '14'], ['05', '10']), '2026-05-06', [6, 3]],
  ['none reaches it', inMay(['12', '14'], ['08', '10']), '2026-05-06', []],
  ['they overlap', inMay(['05', '10'], ['01', '07']), '2026-05-06', [7, 3]],
  ['one lies in the other', inMay(['01', '10'], ['03', '04']), '2026-05-06', [10]],
])('of several leaves each day counts once: %s', (_, books, expiryDate, days) => {
  const extensions = leaveExpiryExtensions([aContract({ expiryDate })], books, '2026-04-20');
  expect(extensions.map((it) => it.days)).toEqual(days);
});

// An end on the 5th plus 3 grace days reaches a leave starting on the 8th, but not on the 9th. The
// leave of the 7th and 8th moves the end to the 7th, whose grace reaches the 10th. For a leave
// already begun, today counts as its start: an end on the 2nd lasts to the 5th, one on the 1st
// does not.
test.each<[string, ReturnType<typeof inMay>, LocalDate, number[]]>([
  ['begins on the last of them', inMay(['08', '10']), '2026-05-05', [3]],
  ['begins when the rest has burnt', inMay(['09', '10']), '2026-05-05', []],
  ['carries it into the grace days before the next', inMay(['07', '08'], ['10', '12']), '2026-05-05', [2, 3]],
  ['has begun, and some are left today', inMay(['01', '10']), '2026-05-02', [6]],
  ['has begun, and all had burnt today', inMay(['01', '10']), '2026-05-01', []],
])('with three days of grace, a leave that %s', (_, books, expiryDate, days) => {
  const enabledClauses = [...regulation.enabledClauses, 'package_expiry_grace'];
  const withGrace = { ...books, regulation: { ...regulation, enabledClauses, packageExpiryGraceDays: 3 } };
  const extensions = leaveExpiryExtensions([aContract({ expiryDate })], withGrace, '2026-05-05');
  expect(extensions.map((it) => it.days)).toEqual(days);
});

// Each instant falls on 7 May in its own zone, while in UTC it may be the 6th or the 8th. The
// results must not depend on that difference.
test.each([
  ['Europe/London', '2026-05-07T09:00:00Z'],
  ['Europe/Moscow', '2026-05-06T22:00:00Z'],
  ['Asia/Vladivostok', '2026-05-06T23:00:00Z'],
  ['Pacific/Honolulu', '2026-05-08T06:00:00Z'],
])('what a package has got for a leave it does not get again, in a longer leave or in a pause: %s', (zone, now) => {
  vi.stubEnv('TZ', zone);
  const contract = aContract({ expiryDate: '2026-05-20', status: 'paused', pausedAt: '2026-05-03T12:00:00Z' });
  const books = inMay(['05', '10']);
  const contractEvents: readonly ContractEvent[] = [
    anEvent(),
    ...leaveExtensionEvents([contract], books, '2026-05-07', aStamp(now)),
  ];
  // The event covers 7 to 10 May, the part still ahead when it was written. The old leave
  // therefore adds nothing more, and the new one adds just the 11th and 12th.
  const longer = { ...inMay(['05', '10'], ['08', '12']), contractEvents };
  expect(leaveExpiryExtensions([contract], longer, '2026-05-07').map((it) => it.days)).toEqual([2]);

  // Pause days run from 3 May to the day before today, less the recorded 7 to 10 May. By the 13th
  // that leaves the 3rd to the 6th, the 11th and the 12th: 6 days. Without the event all 10 count.
  const pauseUntil = (today: LocalDate) => pauseDaysWithoutLeaves(contract, { ...books, contractEvents }, today);
  expect(['2026-05-03', '2026-05-06', '2026-05-09', '2026-05-13'].map(pauseUntil)).toEqual([0, 3, 4, 6]);
  expect(pauseDaysWithoutLeaves(contract, books, '2026-05-13')).toBe(10);
});

// Six pause days, 3 to 8 May, carry the end from the 8th to the 14th, five days from today. A
// leave starting on the 14th meets that end and adds its three days.
test.each<[string, ReturnType<typeof inMay>, LocalDate, string]>([
  ['as many as on its first day', inMay(), '2026-05-09', 'Осталось 5 дней · срок стоит на паузе'],
  ['those of a leave that it then reaches', inMay(['14', '16']), '2026-05-09', 'Осталось 8 дней · срок стоит на паузе'],
])('a pause since 3 May of a package ending on the 8th leaves %s', (_, books, today, text) => {
  const contract = aContract({ expiryDate: '2026-05-08', status: 'paused', pausedAt: '2026-05-03T12:00:00Z' });
  expect(pausedTermText(contract, books, today)).toBe(text);
});
