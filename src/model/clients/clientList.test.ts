import { expect, test } from 'vitest';
import type { Client } from '@/model/records/client';
import { aClient } from '@/model/testing/samples';
import {
  type ClientFilter,
  clientListMoneyBadge,
  clientsSummary,
  countClientTabs,
  groupClientsByLetter,
  listedClients,
} from './clientList';

const clients = [
  aClient({ name: 'Анна', status: 'active' }),
  aClient({ name: 'Иван', status: 'paused' }),
  aClient({ name: 'Жанна', status: 'archived' }),
  aClient({ name: 'Алёна', status: 'archived' }),
  aClient({ name: 'Антон', status: 'deleted' }),
];
const hasDebt = ({ name }: Client) => ['Иван', 'Жанна', 'Антон'].includes(name);
const names = (list: readonly Client[]) => list.map(({ name }) => name).join();

test.each<[Partial<ClientFilter>, string]>([
  [{}, 'Анна,Иван'],
  [{ search: '  ' }, 'Анна,Иван'],
  [{ search: ' АН ' }, 'Анна,Иван,Жанна'],
  [{ search: 'ан', tab: 'active' }, 'Анна'],
  [{ search: 'алена' }, ''],
  [{ tab: 'archived', debtOnly: true }, 'Жанна'],
])('the filter %o lists "%s"', (filter, listed) => {
  expect(names(listedClients(clients, hasDebt, { search: '', tab: 'all', debtOnly: false, ...filter }))).toBe(listed);
});

test('the debt filter narrows every chip, and the debt chip counts within the tab', () => {
  expect(countClientTabs(clients, hasDebt, 'active', true)).toEqual({
    tabs: { all: 1, active: 0, paused: 1, finished: 0, archived: 1 },
    debt: 0,
  });
});

test('the summary leaves out the archive and the deleted', () => {
  expect(clientsSummary(clients)).toBe('2 клиента · 1 активный');
  expect(clientsSummary(clients.slice(2))).toBeNull();
});

test('Ё stands under Е, and a blank name under #', () => {
  const groups = groupClientsByLetter(['Яна', 'Ёлкин', ' ', ' елена', 'Ефим'].map((name) => aClient({ name })));
  expect(groups.map((group) => `${group.letter}:${names(group.clients)}`)).toEqual([
    '#: ',
    'Е: елена,Ёлкин,Ефим',
    'Я:Яна',
  ]);
});

test.each([
  [1500, 0, 2, 'Долг 1500\u00a0₽'],
  [19833.33, 0, 0, 'Долг 19833\u00a0₽'],
  [0.33, 0, 0, 'Долг 0,33\u00a0₽'],
  [0, 3000, 2, '2 без оплаты'],
  [0, 3000, 0, 'Предоплата 3000\u00a0₽'],
  [0, 0, 0, undefined],
])('debt %i, prepaid %i, %i unpaid: %s', (debt, prepaid, unpaid, label) => {
  expect(clientListMoneyBadge(debt, prepaid, unpaid)?.label).toBe(label);
});
