/*
 * Checks the regulation's functions on plain values: clause lists and their texts, the comparison
 * of accepted rules with the latest ones, the policy of one client, the verdict on a late
 * cancellation and the editing helpers. Many cases start from two shared fixtures, a strict
 * regulation and an override for client c1, and spread their own changes over a copy, so that no
 * case affects another. The expected texts are Russian and include the plural forms.
 */
import { describe, expect, it } from 'vitest';
import type { ClientPolicyOverride, Regulation } from '@/model/records/regulation';
import { normalizePolicyClauses, normalizeRegulationClauses } from './clauseCodes';
import { moveListItem, parseWholeNumberInput, toggleClause, toggleInList } from './clauseEditing';
import { orderedClauseCatalogue, REGULATION_CLAUSES } from './clauses';
import { clauseText } from './clauseTexts';
import { defaultRegulation } from './defaultRegulation';
import { effectiveClientPolicy, isNoShowClauseOn } from './effectivePolicy';
import { formatHoursLimit, lateCancellationVerdict } from './lateCancellation';
import { policySnapshot } from './policyVersions';
import { diffRegulation, regulationChanged } from './regulationChanges';

/**
 * The window of 24, the 14 days and the one clause differ from the defaults, so a case can tell an
 * inherited value from an overridden or missing one.
 */
const strict: Regulation = {
  ...defaultRegulation(),
  cancellationWindowHours: 24,
  lateCancellationRule: 'deduct',
  enabledClauses: ['no_show'],
  clientPauseMaxDays: 14,
  bookingLateRequests: false,
};
/**
 * Sets no rule by itself, so it inherits everything until a case adds fields.
 */
const override: ClientPolicyOverride = { clientId: 'c1', overriddenAt: '2026-03-01T09:00:00.000Z' };

describe('clauses', () => {
  it.each([
    [
      ['no_show', 'trainer_initiated_transfer', 'constructor', 7, 'trainer_unavailable'],
      ['no_show', 'trainer_unavailable'],
    ],
    [['refund_on_termination_coach', 'refund_on_termination_client'], ['refund_on_termination_client']],
  ])('heals %j', (stored, healed) => {
    // In the first list the superseded code turns into `trainer_unavailable`, which makes the last
    // item a repetition. A plain object would find `constructor` on its prototype; the lookup in a
    // Map doesn't.
    expect(normalizeRegulationClauses(stored)).toEqual(healed);
  });

  it('gives no list to an override that inherits the coach’s', () => {
    // `toBe` compares identity: without a list the very same object comes back.
    expect(normalizePolicyClauses(override)).toBe(override);
    // A list of unknown codes only becomes empty but stays a list, so it still overrides the
    // coach's.
    expect(normalizePolicyClauses({ ...override, enabledClauses: ['gone'] }).enabledClauses).toEqual([]);
  });

  it('lays out a stored order first and the rest as in the catalogue', () => {
    const all = REGULATION_CLAUSES.map(({ code }) => code);
    const codes = orderedClauseCatalogue(['booking_lead_time', 'gone', 'client_lateness']).map(({ code }) => code);
    // `booking_lead_time` is the last of eleven codes, so the first ten are what remains, and
    // `client_lateness` leads them already.
    expect(codes).toEqual(['booking_lead_time', ...all.slice(0, 10)]);
  });
});

it.each([
  ['client_pause', { clientPauseMaxDays: 21 }, 'сам не может. Одна пауза — не дольше 21 дня.'],
  ['client_pause', { clientPauseMaxTimesPerPackage: 2 }, 'сам не может. За один пакет — не больше 2 пауз.'],
  ['client_pause', {}, 'сам не может.'],
  [
    'package_expiry_grace',
    { packageExpiryGraceDays: 3 },
    'продлить. Отсрочка — 3 дня после срока, затем остаток сгорает.',
  ],
  ['package_expiry_grace', {}, 'продлить. Остаток сгорает сразу после срока.'],
  ['booking_lead_time', { bookingLeadHours: 6 }, 'на решение. Указанное время — 6 часов.'],
  ['booking_lead_time', {}, 'на решение. Указанное время — 2 часа.'],
])('the text of %s names %j', (code, numbers, ending) => {
  const clause = REGULATION_CLAUSES.find((it) => it.code === code);
  // Each ending begins with the description's last words, so the case also fails if a sentence
  // slips in between. Without pause limits the text has to stop at «сам не может.».
  expect(clause && clauseText(clause, { ...defaultRegulation(), ...numbers }).endsWith(ending)).toBe(true);
});

it.each<[string, Partial<Regulation>, boolean]>([
  ['the same', {}, false],
  ['another window', { cancellationWindowHours: 12 }, true],
  ['a clause more', { enabledClauses: ['no_show', 'client_pause'] }, true],
  ['a clause less', { enabledClauses: [] }, true],
  ['days of a clause that is off', { packageExpiryGraceDays: 7 }, false],
])('who has accepted the rules is asked again only when they read differently: %s', (_, change, asked) => {
  // A snapshot keeps the deferral days even while their clause is off, so in the last row it is
  // the comparison that has to overlook them.
  const [accepted, latest] = [strict, { ...strict, ...change }].map(policySnapshot);
  expect(accepted && latest && regulationChanged(diffRegulation(accepted, latest))).toBe(asked);
});

it('marks a clause whose days have changed', () => {
  const enabledClauses = ['package_expiry_grace', 'client_pause'];
  const accepted = policySnapshot({ ...strict, enabledClauses, packageExpiryGraceDays: 3 });
  // Both sides hold the same two clauses and differ only in 3 days against 7, so the clause counts
  // as changed, neither added nor removed.
  const changes = diffRegulation(accepted, { ...accepted, packageExpiryGraceDays: 7 });
  expect(changes).toMatchObject({ addedClauses: [], changedClauses: ['package_expiry_grace'], removedClauses: [] });
});

describe('the policy of one client', () => {
  it('takes 0 and an empty list from the override, but not null', () => {
    const fields = { cancellationWindowHours: 0, enabledClauses: [], clientPauseMaxDays: null };
    const policy = effectiveClientPolicy(strict, { ...override, ...fields });
    // `clientPauseMaxDays` stands after the spread, so the inherited 14 replaces the null from
    // `fields` in the expectation.
    expect(policy).toMatchObject({
      ...fields,
      clientPauseMaxDays: 14,
      lateCancellationRule: 'deduct',
      hasOverride: true,
    });
    // The regulation has false here, and the policy must drop the field instead of carrying false
    // over.
    expect(policy).not.toHaveProperty('bookingLateRequests');
    expect(policy).not.toHaveProperty('bookingMaxGapHours');
  });

  it('switches the no-show clause off for that client alone', () => {
    const overrides = [{ ...override, enabledClauses: [] }];
    // The empty list of c1 replaces the coach's; c2 has no override and keeps `no_show`.
    expect(['c1', 'c2'].map((id) => isNoShowClauseOn(strict, overrides, id))).toEqual([false, true]);
  });

  it.each([
    [0, 'deduct', -1, 'no_deduct'],
    [24, 'deduct', 24, 'no_deduct'],
    [24, 'deduct', 23.9, 'deduct'],
    [24, 'deduct', -1, 'deduct'],
    [24, 'trainer_decides', 2, 'trainer_decides'],
  ] as const)(
    'window %d, rule %s, %d hours before: %s',
    (cancellationWindowHours, lateCancellationRule, hours, verdict) => {
      // With a window of 0 even -1, an hour after the start, is free, because 0 is checked before
      // the hours are compared. With 24, exactly 24 hours is still free and 23.9 is not.
      expect(lateCancellationVerdict({ cancellationWindowHours, lateCancellationRule }, hours)).toBe(verdict);
    },
  );

  it('words the window', () => {
    // 11 takes «часов» although it ends in 1, while 21 takes the singular.
    expect([0, 11, 21, 22].map(formatHoursLimit)).toEqual(['Без ограничений', '11 часов', '21 час', '22 часа']);
  });
});

describe('editing', () => {
  it('reads a number field', () => {
    const typed = ['', '  ', '-1', '-0.2', 'три', 'Infinity', '2.5', '0'];
    // '-0.2' is refused before rounding could turn it into zero, and blank texts are caught early
    // because `Number('')` is 0.
    expect(typed.map(parseWholeNumberInput)).toEqual([null, null, null, null, null, null, 3, 0]);
  });

  it('begins a deferral with a week, and keeps the days that the coach has set', () => {
    const grace = (days: number | null) => ({ ...strict, packageExpiryGraceDays: days });
    const toggled = ([null, 0] as const).map((days) => toggleClause(grace(days), 'package_expiry_grace', true));
    const enabledClauses = ['no_show', 'package_expiry_grace'];
    // Only null receives the week. A 0 was set by the coach, so the second result doesn't mention
    // the days and leaves them as they are.
    expect(toggled).toEqual([{ enabledClauses, packageExpiryGraceDays: 7 }, { enabledClauses }]);
  });

  it('moves what is switched on again to the end', () => {
    expect(toggleInList(['a', 'b'], 'a', true)).toEqual(['b', 'a']);
    expect(toggleInList(['a', 'b'], 'a', false)).toEqual(['b']);
  });

  it('moves an item either way', () => {
    // The target index counts in the list without the moved item: taking out 'a' leaves ['b',
    // 'c'], and index 2 is its end.
    expect(moveListItem(['a', 'b', 'c'], 0, 2)).toEqual(['b', 'c', 'a']);
    expect(moveListItem(['a', 'b', 'c'], 2, 1)).toEqual(['a', 'c', 'b']);
  });
});
