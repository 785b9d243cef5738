import { sumOf } from '@/core/arithmetic';
import { isFiniteNumber } from '@/core/narrow';
import { formatDecimalComma } from '@/core/text/numbers';
import { formatTrainingCount } from '@/core/text/plural';
import { contractsAsPartner, contractsOfClient, isContractExhausted } from '@/model/money/contracts/contractIndex';
import type { Client } from '@/model/records/client';
import type { Contract } from '@/model/records/contract';
import type { Session } from '@/model/records/session';
import { sessionsOfClient } from '@/model/sessions/sessionIndex';
import { NONE } from '@/model/slices/sliceIndex';
import { areOfOneKind } from './packageKinds';
import { openContractsOfClient } from './packageLists';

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

function sessionsLeftText(client: Card, contracts: readonly Contract[]): string {
  return formatSessionsLeft(contractSessionsLeft(client, contracts));
}

/** Null stands for packages that do not add up. */
export function formatSessionsLeft(left: number | null): string {
  return left === null ? 'Несколько пакетов' : formatDecimalComma(left);
}

/** On the client's own packages, or on his card while he has none. Null: they are of several kinds. */
export function contractSessionsLeft(client: Card, contracts: readonly Contract[]): number | null {
  const counted = packagesToCount(openContractsOfClient(client.id, contracts));
  if (counted.length === 0) return legacySessionsLeft(client, contracts);
  return areOfOneKind(counted) ? sumOf(counted, ({ sessionsLeft }) => sessionsLeft) : null;
}

/**
 * The packages whose sessions are told as what is left: all of the first group that has any. Used-up ones stand for
 * themselves only when there is nothing else.
 */
export function packagesToCount<Package extends Pick<Contract, 'sessionsLeft'>>(
  ...groups: readonly (readonly Package[])[]
): readonly Package[] {
  const withSessions = groups.map((group) => group.filter((it) => !isContractExhausted(it)));
  return withSessions.find((group) => group.length > 0) ?? groups.flat().slice(0, 1);
}

/** The card's own balance, as long as no package has taken its place; his first package carries it over. */
export function legacySessionsLeft(client: Card, contracts: readonly Contract[]): number {
  return clientHasPackages(client.id, contracts) ? 0 : Math.max(0, cardBalance(client));
}

/** A ward has none of his own, but his sessions are bound to his payer's. */
function clientHasPackages(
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
