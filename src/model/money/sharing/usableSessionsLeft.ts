/*
 * Builds the text for the sessions a client has left. usableBalanceLabel starts from the label
 * made of contracts and sessions, lets anything unpaid win, and otherwise puts in the number from
 * familyPayerSummary where there is one. leftAndPayerText turns such a summary into a number with
 * the payer's first name.
 */
import { formatDecimalComma } from '@/core/text/numbers';
import { formatTrainingCount } from '@/core/text/plural';
import { clientUncoveredSessions, type UncoveredBooks } from '@/model/money/charges/uncoveredSessions';
import { type BalanceLabel, clientBalanceLabel } from '@/model/money/packages/sessionsLeft';
import { firstNameOf } from '@/model/profile/personName';
import type { AppState } from '@/model/records/appState';
import type { Client } from '@/model/records/client';
import type { LocalDate } from '@/model/records/values';
import { type FamilyPayerSummary, familyPayerSummary } from './usableContracts';

/** What is left of the packages that the client trains on, whoever pays for them, or what he has trained without one. */
export function usableBalanceLabel(
  client: Client,
  books: UncoveredBooks & Pick<AppState, 'clients'>,
  today: LocalDate,
): BalanceLabel {
  const { clients, activeContracts, sessions } = books;
  const balance = clientBalanceLabel(client, activeContracts, sessions);
  const uncovered = clientUncoveredSessions(client.id, today, books, client.payerClientId).length;
  // An unpaid label found here keeps its own wording; the uncovered count is a second ground for
  // one.
  if (balance.unpaid) return balance;
  if (uncovered > 0) return { label: 'Не оплачено', value: formatTrainingCount(uncovered), unpaid: true };
  const shared = familyPayerSummary(clients, activeContracts, client.id);
  // Only the value is replaced, so the label still comes from balance.
  return shared ? { ...balance, value: formatDecimalComma(shared.left) } : balance;
}

/** «10 · платит Мария» */
export function leftAndPayerText({ left, payer }: FamilyPayerSummary): string {
  return formatDecimalComma(left) + (payer ? ` · платит ${firstNameOf(payer.name)}` : '');
}
