/*
 * Checks the dashboard's figures against small made-up books. One state serves all the tests of
 * the tiles, and each of its records is there to be counted or left out for a reason of its own,
 * so changing one moves several expected numbers. The later tests build their own records for
 * workouts in progress, start labels and payment hints.
 */
import { describe, expect, it } from 'vitest';
import type { AppState } from '@/model/records/appState';
import { aClient, aContract, anEvent, aPayment, aSession, aSet, aState } from '@/model/testing/samples';
import { dayWorkoutCount, inProgressSessionsToday, nextSessionOfDay, sessionStartLabel } from './dayAgenda';
import { debtTile } from './debts';
import { periodTiles } from './periodTiles';
import { sessionPaymentHint } from './sessionPaymentHint';

const TODAY = '2026-03-05';

describe('the tiles', () => {
  // A package of 3 sessions for 10000 earns 3333 a session, and the three contract events use it
  // up. 'pair' and 'partner' share one hour, 'copy' comes from a notebook, and c4 has a package
  // but is deleted.
  const state = aState({
    clients: [aClient(), aClient({ id: 'c2' }), aClient({ id: 'c3' }), aClient({ id: 'c4', status: 'deleted' })],
    sessions: [
      aSession({ id: 'february', date: '2026-02-28', status: 'done' }),
      aSession({ id: 'first', date: '2026-03-01', status: 'done' }),
      aSession({ id: 'never held', date: '2026-03-02' }),
      aSession({ id: 'evening', time: '19:00' }),
      aSession({ id: 'noon', time: '12:00' }),
      aSession({ id: 'pair', status: 'done' }),
      aSession({ id: 'partner', clientId: 'c3', status: 'done' }),
      aSession({ id: 'copy', time: '00:00', status: 'done', fromNotebook: true }),
      aSession({ id: 'cancelled', time: '08:00', status: 'cancelled' }),
      aSession({ id: 'last', date: '2026-03-31' }),
      aSession({ id: 'april', date: '2026-04-01' }),
    ],
    activeContracts: [aContract({ sessionsTotal: 3, priceSnapshot: 10000 }), aContract({ id: 'ac4', clientId: 'c4' })],
    contractEvents: ['february', 'first', 'pair'].map((sessionId) => anEvent({ sessionId })),
    payments: [
      aPayment({ amount: 8000 }),
      aPayment({ amount: 500, paidAt: TODAY, kind: 'refund' }),
      aPayment({ amount: 700, paidAt: TODAY, status: 'pending' }),
      aPayment({ clientId: 'c2', amount: 9000, paidAt: '2026-02-20' }),
    ],
  });

  it('count a pair once, and no copy in a notebook, nothing cancelled and nothing left planned in the past', () => {
    // Today the pair is the one workout done, noon and evening are ahead, and the refund alone
    // gives -500. The month adds 'first' to the done ones and 'last' to the planned ones. Its two
    // charged sessions earn 6667, and its income is 8000 - 500 = 7500, without the pending 700 and
    // the payment of February.
    expect(periodTiles(state, TODAY)).toEqual({
      day: { done: 1, planned: 2, earned: 3333, income: -500 },
      month: { done: 2, planned: 3, earned: 6667, income: 7500 },
    });
    // The pair's hour, noon and evening; the cancelled session and the copy add no hour.
    expect(dayWorkoutCount(state.sessions, TODAY)).toBe(3);
    // The evening session stands before noon in the state, so this also proves the sorting.
    expect(nextSessionOfDay(state.sessions, TODAY)?.id).toBe('noon');
  });

  it('count the hour once when only one of a pair is finished', () => {
    // The partner is still planned at the same hour, and that hour must not be counted as ahead as
    // well.
    const sessions = [aSession({ status: 'done' }), aSession({ id: 'partner', clientId: 'c3' })];
    expect(periodTiles({ ...state, sessions }, TODAY).day).toMatchObject({ done: 1, planned: 0 });
  });

  it("count neither another client's advance against a debt, nor the debt of a deleted client", () => {
    // Three charged sessions cost 10000 and 8000 - 500 was paid, which leaves 2500. The 9000 that
    // c2 paid does not lower it.
    expect(debtTile(state, TODAY).debt).toBe(2500);
    // This client has paid money but has no package, so the session held counts as unpaid.
    const alone = aSession({ id: 'alone', clientId: 'c2', date: '2026-03-03', status: 'done' });
    expect(debtTile({ ...state, sessions: [alone] }, TODAY).unpaidSessions).toBe(1);
  });

  it('are the same objects until their slices or the day change', () => {
    // Neither tile reads bookingRequests, so a new array there must not lead to new objects; toBe
    // compares identity.
    const polled = { ...state, bookingRequests: [] };
    expect(periodTiles(polled, TODAY)).toBe(periodTiles(state, TODAY));
    expect(debtTile(polled, TODAY)).toBe(debtTile(state, TODAY));
    // Another day gives other figures from the same slices: one session done on the 1st and the
    // payment of 8000.
    expect(periodTiles(state, '2026-03-01').day).toEqual({ done: 1, planned: 0, earned: 3333, income: 8000 });
  });
});

it('a workout is in progress while it is planned and has a set: today, or as the live one of another day', () => {
  // 'abandoned' differs from 'live' only in not being the active workout, and that alone keeps it
  // out.
  const sessions = [
    aSession({ id: 'begun' }),
    aSession({ id: 'untouched' }),
    aSession({ id: 'finished', status: 'done' }),
    aSession({ id: 'live', date: '2026-03-04' }),
    aSession({ id: 'abandoned', date: '2026-03-04' }),
  ];
  const workoutSets = ['begun', 'finished', 'live', 'abandoned'].map((sessionId) => aSet({ sessionId }));
  const found = inProgressSessionsToday({ sessions, workoutSets, activeWorkoutSessionId: 'live' }, TODAY);
  // The live one comes first because its date is a day earlier.
  expect(found.map(({ id }) => id)).toEqual(['live', 'begun']);
});

// The rows stand on both sides of each limit: 120 minutes before, 5 minutes before and 30 minutes
// after the start.
it.each([
  ['08:59', null],
  ['09:00', 'Через 120 мин'],
  ['10:54', 'Через 6 мин'],
  ['10:55', 'Сейчас'],
  ['11:30', 'Сейчас'],
  ['11:31', null],
])('at %s a session of 11:00 is labelled %s', (now, label) => {
  // A date and time without a zone is read as local time, so the test does not depend on the
  // machine's zone.
  expect(sessionStartLabel({ date: TODAY, time: '11:00' }, new Date(`${TODAY}T${now}`))).toBe(label);
});

describe('sessionPaymentHint', () => {
  const own = (sessionsLeft: number) => [aContract({ sessionsLeft })];
  const online = aContract({ id: 'online', sessionTypeSnapshot: 'online' });
  const payers = (sessionsLeft: number) => [aContract({ clientId: 'payer', sessionsLeft })];

  // The number at the end is the client's own balance, 0 unless given. A balance of -2 reads as
  // unpaid when there is no package, but as a finished package when a completed one exists. Own
  // packages of one kind add up, 1 + 8 = 9, while a second kind hides the number until the current
  // package is down to its last session.
  it.each<[string, string, AppState['activeContracts'], number?]>([
    ['danger', 'не оплачено: 2 тренировки', [], -2],
    ['danger', 'закончились · платит Олег', payers(0)],
    ['warning', 'последнее · платит Олег', payers(1)],
    ['muted', 'платит Олег', payers(2)],
    ['danger', 'пакет закончился', [aContract({ status: 'completed' })], -2],
    ['warning', 'без пакета', [aContract({ status: 'pending' })]],
    ['danger', 'занятия закончились', own(0)],
    ['warning', 'последнее занятие', own(1)],
    ['muted', 'осталось 9', [...own(1), aContract({ id: 'next', sessionsLeft: 8 })]],
    ['muted', 'несколько пакетов', [...own(5), online]],
    ['warning', 'последнее занятие', [...own(1), online]],
    ['muted', 'осталось 1,5', [...own(1.5), ...payers(5)]],
    ['muted', 'осталось 7', [aContract({ clientId: 'deleted', pairClientId: 'c1', sessionsLeft: 7 })]],
  ])('%s: %s', (tone, text, activeContracts, sessionsLeft = 0) => {
    // The payer is set in every row, so the rows with own packages also show that those are used
    // before the payer's.
    const client = aClient({ sessionsLeft, payerClientId: 'payer' });
    const payer = aClient({ id: 'payer', name: 'Олег Смирнов' });
    const clients = [client, payer, aClient({ id: 'deleted', status: 'deleted' })];
    const state = aState({ clients, activeContracts });
    expect(sessionPaymentHint({ date: TODAY }, client, state)).toEqual({ tone, text });
    // A session with a null contractId charges nothing, and that outranks whatever the row
    // expects.
    expect(sessionPaymentHint({ date: TODAY, contractId: null }, client, state).text).toBe('без списания');
  });
});
