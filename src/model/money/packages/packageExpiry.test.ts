/*
 * Checks when a package warns about its end, how the warning is worded, and on which day its
 * sessions burn. The warning and the burning are tested against the same rules, so both must agree
 * on the burn day: with 3 grace days, an end on 10 March burns on the 14th.
 */
import { expect, test } from 'vitest';
import { aContract, aState } from '@/model/testing/samples';
import { expiredPackagesToBurn, expiryBurnReason } from './burntPackages';
import { packageExpiryWarning, packageExpiryWarningText } from './packageExpiry';

const regulation = { ...aState().regulation, enabledClauses: ['package_expiry_grace'], packageExpiryGraceDays: 3 };
/**
 * An override with an empty clause list, which switches burning off for this client while the
 * general rules keep it on.
 */
const without = [{ clientId: 'c1', overriddenAt: '', enabledClauses: [] }];
const expiring = aContract({ variantName: 'Блок', expiryDate: '2026-03-10' });

// Eight days before the end there is no warning yet, seven days before there is. It stops on the
// 14th, the burn day itself, and never appears with no sessions left. The counts 1, 1.5, 21 and 11
// exercise the Russian number forms.
test.each([
  ['2026-03-02', 2, null],
  ['2026-03-03', 1, 'Пакет «Блок» действует до 10_марта, осталось 1 занятие. Оно сгорит 14_марта.'],
  ['2026-03-10', 1.5, 'Пакет «Блок» действует до 10_марта, осталось 1,5 занятия. Они сгорят 14_марта.'],
  ['2026-03-11', 21, 'Срок вышел 10_марта — 21 занятие сгорит 14_марта.'],
  ['2026-03-13', 11, 'Срок вышел 10_марта — 11 занятий сгорят 14_марта.'],
  ['2026-03-13', 0, null],
  ['2026-03-14', 2, null],
])('the warning on %s with %d left', (today, sessionsLeft, text) => {
  const warning = packageExpiryWarning([{ ...expiring, sessionsLeft }], 'c1', regulation, today);
  // Non-breaking spaces become underscores, so the expected texts show where they stand.
  expect(warning && packageExpiryWarningText(warning).text.replaceAll('\u00a0', '_')).toBe(text);
});

test.each([
  ['2026-03-08', 'first'],
  ['2026-03-13', 'first'],
  // It still waits for a session that was never closed.
  ['2026-03-14', 'second'],
  ['2026-03-16', null],
])('of several packages the warning on %s is about the %s to burn', (today, id) => {
  // Listed in reverse, so the right answer depends on sorting. The second burns on the 16th, and
  // then the last is still too far off to warn about.
  const contracts = [
    aContract({ id: 'last', expiryDate: '2026-06-01' }),
    aContract({ id: 'second', expiryDate: '2026-03-12' }),
    aContract({ id: 'first', expiryDate: '2026-03-10' }),
  ];
  expect(packageExpiryWarning(contracts, 'c1', regulation, today)?.contract.id ?? null).toBe(id);
});

test('sessions burn the day after the grace days, and only in active packages', () => {
  const contracts = [{ ...expiring, sessionsLeft: 2.5 }, { ...expiring, status: 'paused' as const }, aContract()];
  expect(expiredPackagesToBurn(contracts, regulation, [], '2026-03-13')).toEqual([]);
  expect(expiredPackagesToBurn(contracts, regulation, [], '2026-03-14').map(expiryBurnReason)).toEqual([
    'Срок пакета истёк 2026-03-10, отсрочка 3 дн. Занятий сгорело: 2,5.',
  ]);
  // A null grace period counts as zero days: burning moves to the 11th and the text drops its
  // grace part.
  const noGrace = { ...regulation, packageExpiryGraceDays: null };
  expect(expiredPackagesToBurn(contracts, noGrace, [], '2026-03-11').map(expiryBurnReason)).toEqual([
    'Срок пакета истёк 2026-03-10. Занятий сгорело: 2,5.',
  ]);
});

test("without the clauses in the client's rules nothing warns or burns", () => {
  expect(packageExpiryWarning([expiring], 'c1', { ...regulation, enabledClauses: [] }, '2026-03-10')).toBeNull();
  expect(expiredPackagesToBurn([expiring], regulation, without, '2026-04-01')).toEqual([]);
});
