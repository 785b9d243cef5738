import { expect, it } from 'vitest';
import type { AppState } from '@/model/records/appState';
import { aClient, aContract, aMeasurement, anAnalysis, aPayment, aSession, aState } from '@/model/testing/samples';
import { clientCleanup, clientDeletionBlockText, clientHistoryFlags, deletedClientStub } from './clientRemoval';
import { clientArchiveWarning, packageSharersText } from './removalWarnings';

it.each<[Partial<AppState>, string | null]>([
  [{ sessions: [aSession({ status: 'cancelled' }), aSession({ clientId: 'c2', status: 'done' })] }, null],
  [{ activeContracts: [aContract({ clientId: 'c2', pairClientId: 'c1', status: 'cancelled' })] }, 'договоры'],
  [{ sessions: [aSession({ status: 'no_show' })] }, 'проведённые тренировки'],
  [{ sessions: [aSession({ status: 'solo' })], payments: [aPayment()] }, 'платежи, проведённые тренировки'],
])('finds the history of a client, case %#', (fields, items) => {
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
  expect(deletedClientStub(client)).toStrictEqual(aClient({ status: 'deleted', sessionsLeft: 2 }));
});

it('cleans up what the client wrote himself only when his card stays as a stub', () => {
  const state = aState({
    clients: [aClient({ healthNotes: 'грыжа' })],
    bodyCompositionAnalyses: [anAnalysis(), anAnalysis({ id: 'own', addedBy: 'client' })],
    bodyMeasurements: [aMeasurement({ clientId: 'c2', addedBy: 'client' })],
  });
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
  expect(clientArchiveWarning('c1', { activeContracts: [aContract({ status })], sessions: [aSession()] }, today)).toBe(
    warning,
  );
});

it.each([
  [{ sessionsLeft: 5 }, 'По пакету занимается Вера: осталось 5 занятий.'],
  [{ sessionsLeft: 1, pairClientId: 'c3' }, 'По пакету занимаются Вера и Олег: осталось 1 занятие.'],
  [{ sessionsLeft: 0, pairClientId: 'c3' }, null],
  [{ sessionsLeft: 5, status: 'cancelled' }, null],
  [{ sessionsLeft: 5, clientId: 'c3', pairClientId: 'c1' }, null],
] as const)('names before a deletion who else trains on the package, case %#', (contract, text) => {
  const clients = [
    aClient(),
    aClient({ id: 'c2', name: 'Вера', payerClientId: 'c1' }),
    aClient({ id: 'c3', name: 'Олег' }),
    aClient({ id: 'c4', status: 'archived', payerClientId: 'c1' }),
  ];
  expect(packageSharersText('c1', { clients, activeContracts: [aContract(contract)] })).toBe(text);
});
