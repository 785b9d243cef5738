/*
 * Checks both limits of the pause clause: the number of pauses for an active package, the length
 * for a paused one. Each row lays its rules over the default regulation and compares the whole
 * warning text.
 */
import { expect, test } from 'vitest';
import type { Contract } from '@/model/records/contract';
import type { Regulation } from '@/model/records/regulation';
import { defaultRegulation } from '@/model/regulation/defaultRegulation';
import { effectiveClientPolicy } from '@/model/regulation/effectivePolicy';
import { aContract, anEvent } from '@/model/testing/samples';
import { pauseLimitWarning } from './pauseLimits';

/**
 * From 1 March to the 11th, the day passed below, makes 10 days.
 */
const paused: Partial<Contract> = { status: 'paused', pausedAt: '2026-03-01T09:00:00Z' };
/**
 * Two pauses already taken, so the next would be the third.
 */
const events = [anEvent({ type: 'contract_paused' }), anEvent({ id: 'ce2', type: 'contract_paused' })];

// A limit that is just met gives no warning: 10 days of 10 pass, 10 of 9 don't.
test.each<[Partial<Contract>, Partial<Regulation>, string | null]>([
  [{}, { clientPauseMaxTimesPerPackage: 3 }, null],
  [{}, { clientPauseMaxTimesPerPackage: 2 }, 'Это будет 3-я пауза, а по правилам за пакет — не больше 2 пауз.'],
  [paused, { clientPauseMaxDays: 10 }, null],
  [paused, { clientPauseMaxDays: 9 }, 'Пауза длится 10 дней, а по правилам — не дольше 9 дней.'],
  [paused, { clientPauseMaxDays: 9, enabledClauses: [] }, null],
])('a package %j under %j', (fields, rules, warning) => {
  // `rules` is spread last, so a row can switch the clause off again.
  const policy = effectiveClientPolicy({ ...defaultRegulation(), enabledClauses: ['client_pause'], ...rules });
  expect(pauseLimitWarning(aContract(fields), events, policy, '2026-03-11')).toBe(warning);
});
