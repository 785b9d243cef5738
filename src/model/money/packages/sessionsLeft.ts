import { isFiniteNumber } from '@/core/narrow';
import { formatDecimalComma } from '@/core/text/numbers';
import { formatTrainingCount } from '@/core/text/plural';
import { contractsAsPartner, contractsOfClient } from '@/model/money/contracts/contractIndex';
import type { Client } from '@/model/records/client';
import type { Contract } from '@/model/records/contract';
import type { Session } from '@/model/records/session';
import { sessionsOfClient } from '@/model/sessions/sessionIndex';
import { NONE } from '@/model/slices/sliceIndex';
import { currentContract, openContractsOfClient } from './packageLists';

type Card = Pick<Client, 'id' | 'sessionsLeft'>;

export interface BalanceLabel {
  readonly label: string;
  readonly value: string;
  readonly unpaid: boolean;
}

export function clientBalanceLabel(
  client: Card,
  contracts: readonly Contract[],
  sessions: readonly Session[],
): BalanceLabel {
  const balance = cardBalance(client);
  return balance < 0 && !clientHasPackages(client.id, contracts, sessions)
    ? { label: 'Не оплачено', value: formatTrainingCount(-balance), unpaid: true }
    : { label: 'Осталось занятий', value: sessionsLeftText(client, contracts), unpaid: false };
}

/** Packages of different services do not add up: with sessions left in several, no number is given. */
export function sessionsLeftText(client: Card, contracts: readonly Contract[]): string {
  const counts = openContractsOfClient(client.id, contracts).map((contract) => contract.sessionsLeft);
  if (counts.length <= 1) return formatDecimalComma(counts[0] ?? legacySessionsLeft(client, contracts));
  const [count = 0, another] = counts.filter((left) => left !== 0);
  return count > 0 && another === undefined ? formatDecimalComma(count) : 'Несколько пакетов';
}

export function contractSessionsLeft(client: Card, contracts: readonly Contract[]): number {
  return currentContract(client.id, contracts)?.sessionsLeft ?? Math.max(0, cardBalance(client));
}

/** The card's own balance, as long as no package has taken its place; his first package carries it over. */
export function legacySessionsLeft(client: Card, contracts: readonly Contract[]): number {
  return clientHasPackages(client.id, contracts) ? 0 : Math.max(0, cardBalance(client));
}

/** A ward has none of his own, but his sessions are bound to his payer's. */
export function clientHasPackages(
  clientId: string,
  contracts: readonly Contract[],
  sessions: readonly Session[] = NONE,
): boolean {
  return (
    contractsOfClient(contracts, clientId).some(isNotCancelled) ||
    contractsAsPartner(contracts, clientId).some(isNotCancelled) ||
    sessionsOfClient(sessions, clientId).some((session) => session.contractId)
  );
}

/** A cancelled package has given back what it took over. */
function isNotCancelled({ status }: Contract): boolean {
  return status !== 'cancelled';
}

function cardBalance({ sessionsLeft }: Card): number {
  return isFiniteNumber(sessionsLeft) ? sessionsLeft : 0;
}
