/** Packages that were closed because of their date. The coach can open them again, with what was left on them. */
import { DAY_MS, daysBetween } from '@/core/dates/localDate';
import { isSnoozed } from '@/model/clients/snoozes';
import { isContractExhausted } from '@/model/money/contracts/contractIndex';
import type { AppState } from '@/model/records/appState';
import type { Client } from '@/model/records/client';
import type { Contract, ContractEvent } from '@/model/records/contract';
import type { Instant, LocalDate } from '@/model/records/values';
import { byId } from '@/model/slices/sliceIndex';

/** So long is a closed package news to the coach. */
const NEWS_DAYS = 14;

export type ExpiredContract = Contract & { readonly expiryDate: LocalDate };

export function isClosedByExpiry(contract: Contract): contract is ExpiredContract {
  const { status, completionReason, expiryDate } = contract;
  return (
    status === 'completed' && completionReason === 'expired' && expiryDate !== null && !isContractExhausted(contract)
  );
}

/** An open package is prolonged from its date, a closed one from today. */
export function daysToExtend(contract: Contract, days: number, today: LocalDate): number {
  return isClosedByExpiry(contract) ? days + Math.max(0, daysBetween(contract.expiryDate, today)) : days;
}

export function extensionReason(days: number): string {
  return `Срок продлён на ${days} дн.`;
}

/** As many days as the coach gave. The event of a closed package also holds those that had passed since its end. */
export function extensionDays({ delta = 0, reason }: Pick<ContractEvent, 'delta' | 'reason'>): number {
  const given = Number.parseInt(reason?.match(/\d+/)?.[0] ?? '', 10);
  return reason === extensionReason(given) ? given : delta;
}

interface ExpiryNews {
  readonly contract: ExpiredContract;
  readonly client: Client;
  readonly until: Instant;
  /** Hides it when it is snoozed. */
  readonly snoozeKey: string;
}

export function expiryNews(
  { activeContracts, clients, attentionSnooze }: Pick<AppState, 'activeContracts' | 'clients' | 'attentionSnooze'>,
  now: Date,
): readonly ExpiryNews[] {
  return activeContracts.filter(isClosedByExpiry).flatMap((contract) => {
    const client = byId(clients).get(contract.clientId);
    if (!contract.completedAt || !client || client.status === 'archived' || client.status === 'deleted') return [];
    const until = new Date(Date.parse(contract.completedAt) + NEWS_DAYS * DAY_MS);
    const snoozeKey = `expired_package:${contract.id}:${client.id}`;
    if (until <= now || isSnoozed(attentionSnooze, snoozeKey, now)) return [];
    return { contract, client, until: until.toISOString(), snoozeKey };
  });
}
