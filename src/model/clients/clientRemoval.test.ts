/*
 * These tests pin down which records count as a client's history, what a deleted client's stub
 * keeps, what the clean-up lists, and the exact Russian wording of the warnings before archiving
 * and deletion. Each case builds a state from the sample builders, overrides the fields that
 * matter and passes it to the function under test. The samples belong to client `c1` unless a case
 * says otherwise, so records given `c2` or `c3` check that other people's data is ignored.
 */
import { expect, it } from 'vitest';
import type { AppState } from '@/model/records/appState';
import { plain } from '@/model/testing/practice';
import {
  aBookingRequest,
  aClaim,
  aClient,
  aContract,
  aMeasurement,
  anAnalysis,
  aPayment,
  aSession,
  aState,
} from '@/model/testing/samples';
import { clientCleanup, clientDeletionBlockText, clientHistoryFlags, deletedClientStub } from './clientRemoval';
import { clientArchiveWarning, clientDeletionWarning } from './removalWarnings';

// A cancelled session and another client's held one leave no history, while a contract counts even
// when cancelled and even when `c1` is just its partner. With several kinds present, the text
// lists them in a fixed order, payments before sessions.
it.each<[Partial<AppState>, string | null]>([
  [{ sessions: [aSession({ status: 'cancelled' }), aSession({ clientId: 'c2', status: 'done' })] }, null],
  [{ activeContracts: [aContract({ clientId: 'c2', pairClientId: 'c1', status: 'cancelled' })] }, 'договоры'],
  [{ sessions: [aSession({ status: 'no_show' })] }, 'проведённые тренировки'],
  [{ sessions: [aSession({ status: 'solo' })], payments: [aPayment()] }, 'платежи, проведённые тренировки'],
])('finds the history of a client, case %#', (fields, items) => {
  // A null in the table passes through `&&` as null, so that row expects no text at all.
  expect(clientDeletionBlockText(clientHistoryFlags('c1', aState(fields)))).toBe(
    items && `У клиента есть история — ${items}. Такого клиента можно архивировать.`,
  );
});

it('leaves nothing personal in the stub', () => {
  const client = aClient({
    phone: '+7',
    goal: 'Сила',
    tags: ['a'],
    healthNotes: 'грыжа',
    payerClientId: 'c2',
    sessionsLeft: 2,
  });
  // `toStrictEqual` also tells a missing key from one set to undefined, so the stub has to omit
  // `healthNotes` and `payerClientId` altogether.
  expect(deletedClientStub(client)).toStrictEqual(aClient({ status: 'deleted', sessionsLeft: 2 }));
});

it('cleans up what the client wrote himself only when his card stays as a stub', () => {
  const state = aState({
    clients: [aClient({ healthNotes: 'грыжа' })],
    bodyCompositionAnalyses: [anAnalysis(), anAnalysis({ id: 'own', addedBy: 'client' })],
    bodyMeasurements: [aMeasurement({ clientId: 'c2', addedBy: 'client' })],
  });
  // The same client gives null without history; one payment turns him into a stub and the clean-up
  // appears. The measurement belongs to `c2`, so its list stays empty.
  expect(clientCleanup('c1', state)).toBeNull();
  expect(clientCleanup('c1', { ...state, payments: [aPayment()] })).toEqual({
    healthNotes: true,
    clientAnalysisIds: ['own'],
    clientMeasurementIds: [],
  });
});

it.each([
  ['active', '2026-03-05', 'Внимание: у клиента есть активный договор и запланированные тренировки.'],
  ['active', '2026-03-06', 'Внимание: у клиента есть активный договор.'],
  ['paused', '2026-03-05', 'Внимание: есть запланированные тренировки.'],
  ['paused', '2026-03-06', null],
] as const)('warns before archiving with a contract that is %s on %s', (status, today, warning) => {
  // The zero price keeps a debt sentence out of the result. The planned session still counts on
  // its own day, 2026-03-05, and no longer on the next.
  const state = aState({ activeContracts: [aContract({ status, priceSnapshot: 0 })], sessions: [aSession()] });
  expect(clientArchiveWarning('c1', state, today)).toBe(warning);
});

it('names first a debt that the archive takes out of sight', () => {
  // The contract costs 20 000 and 6 000 is paid, which leaves the 14 000 in the text.
  const state = aState({ activeContracts: [aContract()], payments: [aPayment({ amount: 6000 })] });
  expect(plain(clientArchiveWarning('c1', state, '2026-03-05'))).toBe(
    'Долг 14 000 ₽ останется только в карточке: на главной и в «Финансах» его не будет. Внимание: у клиента есть активный договор.',
  );
});

it('names before archiving what the client waits for', () => {
  // The declined reschedule and the request of `c2` must not show up in the sentence.
  const bookingRequests = [
    { ...aBookingRequest(), kind: 'cancel', date: null, time: null } as const,
    aBookingRequest({ kind: 'reschedule', status: 'declined' }),
    aBookingRequest({ clientId: 'c2' }),
  ];
  const state = aState({ bookingRequests, paymentClaims: [aClaim(), aClaim({ clientId: 'c2' })] });
  expect(clientArchiveWarning('c1', state, '2026-03-05')).toBe(
    'Клиент ждёт вашего ответа: отмена тренировки, подтверждение оплаты. Из архива его заявки о себе не напомнят.',
  );
  expect(clientArchiveWarning('c3', state, '2026-03-05')).toBeNull();
});

const [ward, partner] = [aClient({ id: 'c2', name: 'Вера', payerClientId: 'c1' }), aClient({ id: 'c3', name: 'Олег' })];
/**
 * With a zero price these cases have no debt, so the five remaining sessions can be tested alone.
 */
const free = aContract({ priceSnapshot: 0, sessionsLeft: 5 });

// Sessions left are named when the client's own package is shared. On a partner's package they
// stay with the partner, and an archived ward no longer makes a package shared, so the last row
// expects null.
it.each<[string, Partial<AppState>, string | null]>([
  ['nothing open', { activeContracts: [aContract({ status: 'completed', priceSnapshot: 0 })] }, null],
  ['a debt', { activeContracts: [aContract()] }, 'Пропадёт долг: 20 000 ₽.'],
  [
    'sessions held without a package',
    { sessions: [aSession({ status: 'done' })] },
    'Пропадёт долг: 1 занятие без оплаты.',
  ],
  [
    'a ward and a partner on his package',
    { clients: [aClient(), ward, partner], activeContracts: [{ ...free, pairClientId: 'c3' }] },
    'Без плательщика останется Вера. Без пары останется Олег. На общем пакете осталось 5 занятий.',
  ],
  [
    "a partner's package",
    { clients: [aClient(), partner], activeContracts: [{ ...free, clientId: 'c3', pairClientId: 'c1' }] },
    'Без пары останется Олег.',
  ],
  ['an archived ward', { clients: [aClient(), { ...ward, status: 'archived' }], activeContracts: [free] }, null],
])('names before a deletion what goes with a client who has %s', (_, state, text) => {
  expect(clientDeletionWarning(aClient(), aState(state), '2026-03-05')?.replaceAll('\u00A0', ' ') ?? null).toBe(text);
});
