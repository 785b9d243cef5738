/*
 * Checks one client's money from several sides: the lines of the account, the totals of
 * `computeClientFinance`, and the short balance with its explanation. The main rule is that the
 * lines and the balance, which are computed along different paths, agree to the kopeck. The first
 * block shares one state and one list of moves among its tests; the later cases state only what
 * differs from the samples. In those samples the client is `c1` and his package `ac1`.
 */
import { describe, expect, test } from 'vitest';
import { sumOf } from '@/core/arithmetic';
import { roundMoney } from '@/model/money/amounts';
import type { AppState } from '@/model/records/appState';
import { aClient, aContract, anEvent, aPayment, aProgramPurchase, aSession, aState } from '@/model/testing/samples';
import { clientAccountMoves, filterLedgerMoves, shortVariantName } from './accountMoves';
import { balanceExplanation, clientBalanceSummary } from './balanceSummary';
import { computeClientFinance } from './clientFinance';

/**
 * Decides which sessions without a package are recent enough to be counted.
 */
const TODAY = '2026-03-20';

describe('an account with some of everything', () => {
  // The pending and cancelled packages, the one `c1` merely shares, and the pending payment must
  // leave no trace. The session `undone` is deducted and then reversed, so it nets to nothing.
  // `deleted` has an event but no session, so its day comes from the event: 23:30 UTC on the 1st,
  // which is already the 2nd in local time.
  const state = aState({
    activeContracts: [
      aContract({ variantName: 'Утро — 3 занятия', sessionsTotal: 3, sessionsLeft: 0, priceSnapshot: 1000 }),
      aContract({ id: 'pending', status: 'pending' }),
      aContract({ id: 'cancelled', status: 'cancelled' }),
      aContract({ id: 'partners', clientId: 'c2', pairClientId: 'c1' }),
    ],
    sessions: [
      aSession({ id: 'long', date: '2026-03-04', durationHours: 2, status: 'done', sessionType: 'online' }),
      aSession({ id: 'late', date: '2026-03-03', status: 'cancelled' }),
    ],
    contractEvents: [
      anEvent({ sessionId: 'long', delta: 2 }),
      anEvent({ sessionId: 'late' }),
      anEvent({ sessionId: 'deleted', createdAt: '2026-03-01T23:30:00Z' }),
      anEvent({ sessionId: 'undone' }),
      anEvent({ sessionId: 'undone', type: 'session_deduction_reversed' }),
      anEvent({ reason: 'Поправка остатка: Другое' }),
    ],
    payments: [
      aPayment({ contractId: 'ac1', amount: 1000.1 }),
      aPayment({ id: 'back', kind: 'refund', amount: 0.2, paidAt: '2026-03-06' }),
      aPayment({ id: 'gift', kind: 'forgiven', amount: 100, paidAt: '2026-03-07' }),
      aPayment({ id: 'unseen', status: 'pending' }),
    ],
    programPurchases: [
      aProgramPurchase({ createdAt: '2026-02-02T09:00:00Z' }),
      aProgramPurchase({
        id: 'prp2',
        createdAt: '2026-02-01T09:00:00Z',
        status: 'refunded',
        refundedAt: '2026-03-08T09:00:00Z',
      }),
    ],
  });
  const moves = clientAccountMoves('c1', state);

  test('its sums', () => {
    const { activeContracts, payments, contractEvents, programPurchases } = state;
    // Charged are 1000 for the package, 333.33 for one unit beyond it and 3000 for the program
    // that was not refunded, 4333.33 together. Less 999.9 paid and 100 forgiven, the debt is
    // 3233.43. The refund without a package makes the unassigned balance -0.2; the forgiven sum
    // does not enter it.
    expect(computeClientFinance('c1', activeContracts, payments, contractEvents, programPurchases)).toMatchObject({
      contracts: [{ contractId: 'ac1' }],
      totalPaid: 999.9,
      programsCharged: 3000,
      totalCharged: 4333.33,
      debtAmount: 3233.43,
      prepaidAmount: 0,
      sessionsUsedTotal: 3,
      lastPaymentDate: '2026-03-06',
      unassignedBalance: -0.2,
    });
  });

  test('its moves, which add up to the same', () => {
    // The two earlier sessions take units 1 and 2 of 3. The long one needs 2 more, so one unit
    // goes beyond the package at 333.33, and the line has no `used`.
    expect(
      moves.map(({ date, title, money, sessions, pkg }) => [date.slice(5), title, money, sessions, pkg?.used]),
    ).toEqual([
      ['03-08', 'Возврат: Программа «Сила»', 3000, undefined, undefined],
      ['03-07', 'Долг прощён', 100, undefined, undefined],
      ['03-06', 'Возврат', -0.2, undefined, undefined],
      ['03-04', 'Тренировка · сверх пакета', -333.33, -2, undefined],
      ['03-03', 'Поздняя отмена', undefined, -1, 2],
      ['03-02', 'Тренировка', undefined, -1, 1],
      ['03-01', 'Поправка остатка: Другое', undefined, -1, undefined],
      ['03-01', 'Утро — 3 занятия', -1000, 3, undefined],
      ['03-01', 'Оплата', 1000.1, undefined, undefined],
      ['02-02', 'Программа «Сила»', -3000, undefined, undefined],
      ['02-01', 'Программа «Сила»', -3000, undefined, undefined],
    ]);
    // The lines contain both the refunded program and its refund, which the totals above leave
    // out; the sum must still be the same -3233.43.
    expect(roundMoney(sumOf(moves, (move) => move.money ?? 0))).toBe(clientBalanceSummary('c1', TODAY, state).money);
  });

  // Both bounds include their own day. The refund has no package, so a filter by package would
  // miss it. Only the long session is online, because a session's own type goes before that of its
  // package.
  test.each([
    [{ from: '2026-03-04', to: '2026-03-06' }, ['p:back', 's:ac1:long']],
    [{ contractId: 'ac1', to: '2026-03-01' }, ['a:ce1', 'c:ac1', 'p:pay1']],
    [{ sessionType: 'online' as const }, ['s:ac1:long']],
  ])('filtered by %j', (filter, ids) => {
    expect(filterLedgerMoves(moves, filter).map(({ id }) => id)).toEqual(ids);
  });
});

test.each([
  ['Персональные — 10 занятий', 'Персональные'],
  ['Онлайн-ведение - месяц', 'Онлайн-ведение'],
  ['Сплит (утро)', 'Сплит'],
  ['[акция] 5', '[акция] 5'],
])('«%s» is «%s» for short', (name, short) => {
  expect(shortVariantName(name)).toBe(short);
});

/**
 * One session for 900, so every unit beyond the package costs another 900.
 */
const one = {
  activeContracts: [aContract({ variantName: 'Блок', sessionsTotal: 1, sessionsLeft: 1, priceSnapshot: 900 })],
};
const paid = aPayment({ amount: 900 });
const forgiven = aPayment({ kind: 'forgiven', amount: 50 });
/**
 * The events come to 2.5 units against a package of one: 1.5 beyond it, or 1350. `sessionsLeft` in
 * the sample stays 1, and so does the expected count, as the summary reads that field and does not
 * derive it from the events.
 */
const beyond = { contractEvents: [anEvent({ sessionId: 'se1' }), anEvent({ sessionId: 'se2', delta: 1.5 })] };
const UNPAID = 'Занятия без оплаты — прошли без пакета или сверх бесплатного.';

test.each<[Partial<AppState>, [number, number, number], string]>([
  [{}, [0, 0, 0], 'Долга нет.'],
  [one, [1, -900, 0], 'Пакет «Блок» стоит 900\u00a0₽, оплачено 0\u00a0₽.'],
  [
    {
      activeContracts: [
        aContract({ priceSnapshot: 300, status: 'completed' }),
        aContract({ priceSnapshot: 400, status: 'paused' }),
      ],
    },
    [10, -700, 0],
    'Пакеты — 700\u00a0₽, оплачено 0\u00a0₽.',
  ],
  [{ ...one, payments: [paid] }, [1, 0, 0], 'Пакеты оплачены, долга нет.'],
  [{ ...one, payments: [aPayment({ amount: 899.67 })] }, [1, 0, 0], 'Пакеты оплачены, долга нет.'],
  [
    { ...one, payments: [aPayment({ amount: 899 })] },
    [1, -1, 0],
    'Пакет «Блок» стоит 900\u00a0₽, оплачено 899\u00a0₽.',
  ],
  [{ ...one, payments: [paid, aPayment({ ...paid, kind: 'refund', contractId: 'ac1' })] }, [1, 0, 0], 'Долга нет.'],
  [
    { ...one, ...beyond, payments: [paid] },
    [1, -1350, 0],
    'Пакеты оплачены (900\u00a0₽), не оплачены занятия сверх пакета.',
  ],
  [
    { ...one, ...beyond, payments: [aPayment({ amount: 1000 }), forgiven] },
    [1, -1200, 0],
    'Пакет «Блок» стоит 900\u00a0₽, занятия сверх пакета — 1\u00a0350\u00a0₽, оплачено 1\u00a0000\u00a0₽. Прощено 50\u00a0₽.',
  ],
  [
    { ...one, payments: [aPayment({ amount: 3000 })], programPurchases: [aProgramPurchase()] },
    [1, -900, 0],
    'Пакет «Блок» стоит 900\u00a0₽, программа «Сила» — 3\u00a0000\u00a0₽, оплачено 3\u00a0000\u00a0₽.',
  ],
  [{ ...one, payments: [aPayment({ amount: 850 }), forgiven] }, [1, 0, 0], 'Долга нет. Прощено 50\u00a0₽.'],
  [
    { ...one, payments: [{ ...paid, createdAt: '2026-03-02T09:00:00Z' }, forgiven] },
    [1, 50, 0],
    'Деньги внесены вперёд и уйдут в оплату следующего пакета. Прощено 50\u00a0₽.',
  ],
  [
    { activeContracts: [aContract({ sessionsTotal: 1, sessionsLeft: 0, priceSnapshot: 0 })], ...beyond },
    [0, 0, 1.5],
    UNPAID,
  ],
  [{ activeContracts: [aContract({ clientId: 'c2' })], sessions: [aSession({ status: 'done' })] }, [0, 0, 1], UNPAID],
  [{ sessions: [aSession({ status: 'done', date: '2025-12-05' })] }, [0, 0, 0], UNPAID],
])('the short balance and its explanation %#', (fields, [sessions, money, unpaidSessions], text) => {
  const state = aState(fields);
  const summary = clientBalanceSummary('c1', TODAY, state);
  // In the last case a session from December is too old for the count, which is 0, yet the text
  // still mentions it: the explanation looks at sessions of any age.
  expect(summary).toEqual({ sessions, money, unpaidSessions });
  expect(balanceExplanation(summary, 'c1', state)).toBe(text);
});

test('half units beyond packages leave no kopeck between the moves and the balance', () => {
  // 333,33\u00a0₽ a session; the first package is overdrawn by 1,5 twice, the other two by a half each.
  const charges = Object.entries({ a: [2, 1, 1.5, 1.5], b: [2, 1.5], c: [2, 1.5] });
  // There are no sessions in this state, so the charges are dated by their events alone.
  const state = aState({
    activeContracts: charges.map(([id]) => aContract({ id, sessionsTotal: 3, sessionsLeft: 0, priceSnapshot: 1000 })),
    contractEvents: charges.flatMap(([contractId, units]) =>
      units.map((delta, index) => anEvent({ contractId, sessionId: `${contractId}${index}`, delta })),
    ),
  });
  // Beyond its price, package `a` owes 3 units at 333.33, which is 999.99, and `b` and `c` owe
  // 166.67 each; with three packages at 1000 that makes 4333.33. Were the two charges of `a`
  // rounded separately, they would come to 500 each and the lines would be a kopeck over.
  const byMoves = roundMoney(sumOf(clientAccountMoves('c1', state), ({ money = 0 }) => money));
  expect([byMoves, clientBalanceSummary('c1', TODAY, state).money]).toEqual([-4333.33, -4333.33]);
});

test("a charge tells whose session it was when it is a ward's, and that he did not come", () => {
  // The package belongs to `c1` and names `friend` as the partner, while `son` trains on it
  // without being named. Each id serves as client, session and event at once, so a title can be
  // looked up by the person.
  const state = aState({
    clients: [aClient(), aClient({ id: 'son', name: 'Артём Смирнов' }), aClient({ id: 'friend', name: 'Борис' })],
    activeContracts: [aContract({ pairClientId: 'friend', priceSnapshot: 0 })],
    sessions: ['son', 'friend', 'c1'].map((clientId, i) =>
      aSession({ id: clientId, clientId, contractId: 'ac1', status: i === 1 ? 'done' : 'no_show', time: `1${i}:00` }),
    ),
    contractEvents: ['son', 'friend', 'c1'].map((sessionId) => anEvent({ id: sessionId, sessionId })),
  });
  // The line of the package has no session and lands under the key undefined, which the check
  // below does not read.
  const titles = new Map(clientAccountMoves('c1', state).map(({ sessionId, title }) => [sessionId, title]));
  // Only the ward is named. The partner came, so his title is the plain one, and the owner's
  // absence is told without a name.
  expect(['son', 'friend', 'c1'].map((id) => titles.get(id))).toEqual(['Неявка · Артём', 'Тренировка', 'Неявка']);
});
