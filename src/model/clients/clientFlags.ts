import { patched } from '@/core/fields';
import type { Client } from '@/model/records/client';
import type { TimeOfDay } from '@/model/records/values';

/** The switches of a card. One that is off is not stored. */
export type ClientFlag =
  | 'selfWorkouts'
  | 'clientEditSets'
  | 'clientEditExercises'
  | 'telegramReminder'
  | 'telegramBlockNoticeOff'
  | 'shopEnabled';

export function withClientFlag(client: Client, flag: ClientFlag, on: boolean): Client {
  return patched(client, { [flag]: on || undefined });
}

export function withSelfWorkouts(client: Client, on: boolean): Client {
  return withClientFlag(client, 'selfWorkouts', on);
}

export function withClientEditSets(client: Client, on: boolean): Client {
  return withClientFlag(client, 'clientEditSets', on);
}

export function withClientEditExercises(client: Client, on: boolean): Client {
  return withClientFlag(client, 'clientEditExercises', on);
}

export function withTelegramReminder(client: Client, on: boolean, time?: TimeOfDay | null): Client {
  return patched(withClientFlag(client, 'telegramReminder', on), { telegramReminderTime: time || undefined });
}

/** These notices are on unless the card says otherwise. */
export function withTelegramBlockNotice(client: Client, on: boolean): Client {
  return withClientFlag(client, 'telegramBlockNoticeOff', !on);
}

export function withClientShop(client: Client, on: boolean, hiddenVariantIds: readonly string[]): Client {
  const shopHiddenVariantIds = hiddenVariantIds.length > 0 ? hiddenVariantIds : undefined;
  return patched(withClientFlag(client, 'shopEnabled', on), { shopHiddenVariantIds });
}

export function withoutJoinedMark(client: Client): Client {
  return patched(client, { clientJoinedAt: undefined });
}
