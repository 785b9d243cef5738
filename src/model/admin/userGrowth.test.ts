/*
 * Checks the running totals for each kind of period and the refusal of malformed answers.
 */
import { expect, it } from 'vitest';
import { parseUserCounts, parseUserGrowthRows } from './userAnswers';
import { userGrowth } from './userGrowth';

const rowsOn = (...days: string[]) => days.map((day) => ({ day, coaches: 1, clients: 10 }));

// The row of 6 March lies after today and adds nothing. February has no new accounts and still
// gets a bar, repeating the total of January. 1 March is a Sunday, so it belongs to the week of 23
// February.
it.each([
  ['month', rowsOn('2026-01-31', '2026-03-05', '2026-03-06'), 'янв 1, фев 1, мар 2', 'Тренеров 2 · +2 за всё время'],
  ['week', rowsOn('2026-03-01', '2026-03-03'), '23.02 1, 2.03 2', 'Тренеров 2 · +2 за всё время'],
  ['year', rowsOn('2024-05-01', '2026-01-01'), '2024 1, 2025 1, 2026 2', 'Тренеров 2 · +2 за всё время'],
] as const)('running totals by %s end today', (step, rows, bars, summary) => {
  const growth = userGrowth(rows, step, 'coaches', '2026-03-05');
  expect([growth.bars.map(({ label, value }) => `${label} ${value}`).join(', '), growth.summary]).toEqual([
    bars,
    summary,
  ]);
});

// Twelve months back from March 2026 begin on 1 April 2025. The row of 31 March counts in the
// total of 20 but not in the gain of 10.
it('a long history shows its last twelve months', () => {
  const { bars, summary } = userGrowth(rowsOn('2025-03-31', '2025-04-01'), 'month', 'clients', '2026-03-05');
  expect([bars.length, summary]).toEqual([12, 'Клиентов 20 · +10 за 12 месяцев']);
});

it('an answer that makes no sense is none', () => {
  expect(parseUserGrowthRows([{ day: '2026-03-05', coaches: 1.5, clients: 0 }])).toBeNull();
  expect(parseUserCounts({ coaches_total: 1, coaches_active: -1, clients_total: 0, clients_active: 0 })).toBeNull();
});
