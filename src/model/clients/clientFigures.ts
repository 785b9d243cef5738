/** What the top of a client's card says in numbers. */

import { formatDayMonth, formatDaysAgo } from '@/core/dates/dateTexts';
import { daysBetween, splitLocalDate } from '@/core/dates/localDate';
import { daysWord } from '@/core/text/plural';
import { formatRubleAmount } from '@/model/money/amounts';
import { hasUnpaidSessions } from '@/model/money/balance/balanceSummary';
import { computeClientFinance } from '@/model/money/balance/clientFinance';
import { isAllRefunded } from '@/model/money/balance/contractCost';
import { isContractExhausted } from '@/model/money/contracts/contractIndex';
import { currentPackage, openContractsOfClient } from '@/model/money/packages/packageLists';
import { CONTRACT_STATUS_BADGES, formatExpiryShort } from '@/model/money/packages/packageTexts';
import { clientBalanceLabel } from '@/model/money/packages/sessionsLeft';
import { familyPayerSummary } from '@/model/money/sharing/usableContracts';
import { leftAndPayerText } from '@/model/money/sharing/usableSessionsLeft';
import { formatAge } from '@/model/profile/age';
import type { Client } from '@/model/records/client';
import type { Session } from '@/model/records/session';
import type { LocalDate } from '@/model/records/values';
import { heldSessionsNewestFirst } from '@/model/sessions/heldSessions';
import { clientAttendance } from '@/model/statistics/attendance';
import type { ClientBooks } from './clientList';

export interface ClientFigure {
  readonly id: 'sessions-left' | 'money' | 'package-state' | 'attendance-rate' | 'last-held';
  readonly label: string;
  readonly value: string;
  readonly tone?: 'warning' | 'danger' | 'success' | undefined;
}

export function clientFigures(client: Client, books: ClientBooks, today: LocalDate): readonly ClientFigure[] {
  return [
    sessionsLeftFigure(client, books),
    moneyFigure(client.id, books),
    packageFigure(client, books, today),
    attendanceFigure(client.id, books.sessions, today),
    lastHeldFigure(client.id, books.sessions, today),
  ].filter((figure) => figure !== null);
}

/** «34 года · карточка с 5 марта 2024» */
export function clientBirthLine({ birthDate, joinedAt }: Client, today: LocalDate): string {
  const since = `карточка с ${formatDayMonth(joinedAt)} ${splitLocalDate(joinedAt).year}`;
  if (!birthDate || birthDate > today) return since;
  return `${formatAge(birthDate, today)} · ${since}`;
}

function sessionsLeftFigure(client: Client, { clients, activeContracts, sessions }: ClientBooks): ClientFigure {
  const shared = familyPayerSummary(clients, activeContracts, client.id);
  if (shared) {
    return { id: 'sessions-left', label: 'Осталось занятий', value: leftAndPayerText(shared) };
  }
  const { label, value, unpaid } = clientBalanceLabel(client, activeContracts, sessions);
  return { id: 'sessions-left', label, value, tone: unpaid ? 'danger' : undefined };
}

function moneyFigure(clientId: string, books: ClientBooks): ClientFigure | null {
  const { activeContracts, payments, contractEvents, programPurchases } = books;
  const finance = computeClientFinance(clientId, activeContracts, payments, contractEvents, programPurchases);
  const figure = (value: string, tone: ClientFigure['tone']) =>
    ({ id: 'money', label: 'Оплата', value, tone }) as const;
  if (finance.debtAmount > 0) return figure(`Долг ${formatRubleAmount(finance.debtAmount)}`, 'danger');
  if (finance.prepaidAmount > 0) return figure(`Аванс ${formatRubleAmount(finance.prepaidAmount)}`, 'success');
  const isPaid =
    openContractsOfClient(clientId, activeContracts).length > 0 &&
    !hasUnpaidSessions(clientId, books) &&
    !isAllRefunded(clientId, activeContracts, payments);
  return isPaid ? figure('Оплачено', 'success') : null;
}

function packageFigure(client: Client, { clients, activeContracts }: ClientBooks, today: LocalDate): ClientFigure {
  const figure = (label: string, value: string, needsLook: boolean) =>
    ({ id: 'package-state', label, value, tone: needsLook ? 'warning' : undefined }) as const;
  const own = currentPackage(client.id, activeContracts, today);
  if (!own) {
    const another = familyPayerSummary(clients, activeContracts, client.id)?.contract;
    if (!another) return figure('Блок', 'Не оформлен', true);
    if (isContractExhausted(another)) return figure('Блок', 'Закончился', true);
    const isActive = another.status === 'active';
    return figure('Блок', isActive ? 'Действует' : CONTRACT_STATUS_BADGES[another.status].label, false);
  }
  const label = `Блок «${own.variantName}»`;
  if (own.isExhausted) return figure(label, 'Закончился', true);
  if (own.contract.status === 'paused') return figure(label, CONTRACT_STATUS_BADGES.paused.label, false);
  const value =
    own.expiring && own.daysLeft !== null ? formatPackageExpiry(own.daysLeft) : formatExpiryShort(own.endDate, today);
  return figure(label, value, own.expiring);
}

function formatPackageExpiry(daysLeft: number): string {
  if (daysLeft < 0) return 'Истёк';
  return daysLeft === 0 ? 'Истекает сегодня' : `Истекает через ${daysLeft} ${daysWord(daysLeft)}`;
}

function attendanceFigure(clientId: string, sessions: readonly Session[], today: LocalDate): ClientFigure | null {
  const { rate, done, total } = clientAttendance(clientId, sessions, today);
  if (total === 0) return null;
  return { id: 'attendance-rate', label: 'Посещаемость, 60 дн.', value: `${rate}% · ${done} из ${total}` };
}

function lastHeldFigure(clientId: string, sessions: readonly Session[], today: LocalDate): ClientFigure | null {
  const last = heldSessionsNewestFirst(sessions, clientId).find(({ date }) => date <= today);
  if (!last) return null;
  const days = daysBetween(last.date, today);
  return { id: 'last-held', label: 'Последняя тренировка', value: ['Сегодня', 'Вчера'][days] ?? formatDaysAgo(days) };
}
