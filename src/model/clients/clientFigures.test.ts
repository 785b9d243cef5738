import { expect, test } from 'vitest';
import type { AppState } from '@/model/records/appState';
import type { Client } from '@/model/records/client';
import type { Contract } from '@/model/records/contract';
import { aClient, aContract, aPayment, aSession, aState } from '@/model/testing/samples';
import { clientBirthLine, clientFigures } from './clientFigures';

const TODAY = '2026-03-10';
const client = aClient({ sessionsLeft: 0 });
const payer = aClient({ id: 'c-payer', name: 'Игорь Савин' });
const deleted = aClient({ id: 'c-deleted', status: 'deleted' });
const withPackage = (fields: Partial<Contract>) => ({
  activeContracts: [aContract({ clientId: client.id, variantName: 'Десять', priceSnapshot: 20_000, ...fields })],
});
const paid = (amount: number) => ({ ...withPackage({}), payments: [aPayment({ clientId: client.id, amount })] });
const heldOn = (...dates: string[]) => ({
  sessions: dates.map((date) => aSession({ id: date, clientId: client.id, date, status: 'done' })),
});
const payersPackage = withPackage({ clientId: payer.id, sessionsLeft: 4.5 });

test.each<[string, Partial<AppState>, Partial<Client>?]>([
  ['Блок: Не оформлен (warning)', {}],
  ['Не оплачено: 2 тренировки (danger)', {}, { sessionsLeft: -2 }],
  ['Осталось занятий: 4,5 · платит Игорь', payersPackage, { payerClientId: payer.id }],
  ['Осталось занятий: 7', withPackage({ clientId: deleted.id, pairClientId: client.id, sessionsLeft: 7 })],
  ['Блок: Действует', payersPackage, { payerClientId: payer.id }],
  ['Блок: Закончился (warning)', withPackage({ clientId: payer.id, pairClientId: client.id, sessionsLeft: 0 })],
  ['Блок: На паузе', withPackage({ clientId: payer.id, status: 'paused' }), { payerClientId: payer.id }],
  ['Блок: Не оформлен (warning)', withPackage({ clientId: payer.id, pairClientId: client.id, status: 'completed' })],
  ['Блок «Десять»: На паузе', withPackage({ expiryDate: '2026-03-01', status: 'paused' })],
  ['Блок «Десять»: Истекает через 3 дня (warning)', withPackage({ expiryDate: '2026-03-13' })],
  ['Блок «Десять»: До 13\u00a0апреля', withPackage({ expiryDate: '2026-04-13' })],
  ['Блок «Десять»: До 10\u00a0марта 2027', withPackage({ expiryDate: '2027-03-10' })],
  ['Блок «Десять»: Закончился (warning)', withPackage({ sessionsLeft: 0 })],
  ['Оплата: Долг 1\u00a0500\u00a0₽ (danger)', paid(18_500)],
  ['Оплата: Оплачено (success)', paid(20_000)],
  ['Оплата: Аванс 500\u00a0₽ (success)', paid(20_500)],
  ['Последняя тренировка: Вчера', heldOn('2026-03-09', '2026-03-12')],
  ['Последняя тренировка: 5 дней назад', heldOn('2026-03-05')],
])('the card says "%s"', (line, slices, fields = {}) => {
  const card = { ...client, ...fields };
  const figures = clientFigures(card, aState({ clients: [card, payer, deleted], ...slices }), TODAY);
  expect(figures.map(({ label, value, tone }) => `${label}: ${value}${tone ? ` (${tone})` : ''}`)).toContain(line);
});

const givenBack = aPayment({ id: 'back', contractId: 'ac1', kind: 'refund' });
test.each<[string, Partial<AppState>]>([
  ['while a session waits for its package', { ...paid(20_000), ...heldOn('2026-01-05') }],
  ['once he has his money back', { ...withPackage({}), payments: [aPayment(), givenBack] }],
])('nobody has paid for all %s', (_, slices) => {
  const figures = clientFigures(client, aState({ clients: [client], ...slices }), TODAY);
  expect(figures.map(({ id }) => id)).not.toContain('money');
});

test.each([
  ['1995-03-10', '31 год'],
  ['1995-03-11', '30 лет'],
])('born on %s is %s old', (birthDate, age) => {
  expect(clientBirthLine(aClient({ birthDate, joinedAt: '2024-03-05' }), TODAY)).toBe(
    `${age} · карточка с 5 марта 2024`,
  );
});
