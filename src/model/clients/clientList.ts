/** Which clients the coach's list shows, in what order, and what it says of their money. */

import { countWithPlural, formatClientCount } from '@/core/text/plural';
import { sortedByName } from '@/core/text/sortedByName';
import { formatBadgeRubles } from '@/model/money/amounts';
import { computeClientFinance } from '@/model/money/balance/clientFinance';
import { clientUncoveredSessions, type UncoveredBooks } from '@/model/money/charges/uncoveredSessions';
import type { AppState } from '@/model/records/appState';
import type { Client, ClientStatus } from '@/model/records/client';
import type { LocalDate, Money } from '@/model/records/values';
import type { StatusLabel } from '@/model/sessions/statusLabels';

export const CLIENT_STATUS_TABS = [
  { id: 'all', label: 'Все' },
  { id: 'active', label: 'Активные' },
  { id: 'paused', label: 'На паузе' },
  { id: 'finished', label: 'Завершённые' },
  { id: 'archived', label: 'Архив' },
] as const;

type ClientStatusTab = (typeof CLIENT_STATUS_TABS)[number]['id'];

export interface ClientFilter {
  readonly search: string;
  readonly tab: ClientStatusTab;
  readonly debtOnly: boolean;
}

export interface LetterGroup {
  readonly letter: string;
  readonly clients: readonly Client[];
}

export interface MoneyBadge extends StatusLabel {
  readonly kind: 'debt' | 'unpaid' | 'prepaid';
}

export type ClientBooks = UncoveredBooks & Pick<AppState, 'clients' | 'payments' | 'programPurchases'>;

type HasDebt = (client: Client) => boolean;

export function listedClients(clients: readonly Client[], hasDebt: HasDebt, filter: ClientFilter): readonly Client[] {
  const searching = filter.search.trim() !== '';
  return clients.filter(
    (client) =>
      clientMatchesStatusTab(client.status, filter.tab, searching) &&
      clientNameMatches(client.name, filter.search) &&
      (!filter.debtOnly || hasDebt(client)),
  );
}

/** The numbers on the chips. They don't follow the search. */
export function countClientTabs(clients: readonly Client[], hasDebt: HasDebt, tab: ClientStatusTab, debtOnly: boolean) {
  const count = (id: ClientStatusTab, debtors = debtOnly) =>
    listedClients(clients, hasDebt, { search: '', tab: id, debtOnly: debtors }).length;
  const tabs: Readonly<Record<ClientStatusTab, number>> = {
    all: count('all'),
    active: count('active'),
    paused: count('paused'),
    finished: count('finished'),
    archived: count('archived'),
  };
  return { tabs, debt: count(tab, true) };
}

/** «12 клиентов · 9 активных» */
export function clientsSummary(clients: readonly Client[]): string | null {
  const { all, active } = countClientTabs(clients, () => false, 'all', false).tabs;
  if (all === 0) return null;
  return `${formatClientCount(all)} · ${countWithPlural(active, 'активный', 'активных', 'активных')}`;
}

export function groupClientsByLetter(clients: readonly Client[]): readonly LetterGroup[] {
  const groups: { letter: string; clients: Client[] }[] = [];
  for (const client of sortedByName(clients)) {
    const [first = '#'] = client.name.trim();
    const letter = first.toUpperCase().replace('Ё', 'Е');
    const last = groups.at(-1);
    if (last?.letter === letter) last.clients.push(client);
    else groups.push({ letter, clients: [client] });
  }
  return groups;
}

/** By client id; a client with nothing to say of his money has no entry. */
export function clientMoneyBadges(books: ClientBooks, today: LocalDate): ReadonlyMap<string, MoneyBadge> {
  const { activeContracts, payments, contractEvents, programPurchases } = books;
  const badges = new Map<string, MoneyBadge>();
  for (const { id, payerClientId } of books.clients) {
    const finance = computeClientFinance(id, activeContracts, payments, contractEvents, programPurchases);
    const unpaid = clientUncoveredSessions(id, today, books, payerClientId);
    const badge = clientListMoneyBadge(finance.debtAmount, finance.prepaidAmount, unpaid.length);
    if (badge) badges.set(id, badge);
  }
  return badges;
}

export function clientListMoneyBadge(debt: Money, prepaid: Money, unpaidCount: number): MoneyBadge | null {
  if (debt > 0) return { kind: 'debt', label: `Долг ${formatBadgeRubles(debt)}`, variant: 'danger' };
  if (unpaidCount > 0) return { kind: 'unpaid', label: `${unpaidCount} без оплаты`, variant: 'danger' };
  return prepaid > 0
    ? { kind: 'prepaid', label: `Предоплата ${formatBadgeRubles(prepaid)}`, variant: 'success' }
    : null;
}

/** A search under «Все» looks into the archive too: the coach may have forgotten that he put somebody there. */
function clientMatchesStatusTab(status: ClientStatus, tab: ClientStatusTab, searching: boolean): boolean {
  if (tab !== 'all') return status === tab;
  return status !== 'deleted' && (searching || status !== 'archived');
}

function clientNameMatches(name: string, query: string): boolean {
  return name.toLowerCase().includes(query.trim().toLowerCase());
}
