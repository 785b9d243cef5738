import type { Client, ClientSwitches } from '@/model/records/client';

/**
 * The switches of two cards that become one. All are off on a new card, so whatever is on was the coach's decision, on
 * either of them. Where both are on, the client goes on with the terms of the card that he uses now.
 */
export function unitedSwitches(
  inUse: Client,
  other: Client,
): { readonly [Name in keyof ClientSwitches]-?: ClientSwitches[Name] | undefined } {
  return {
    selfWorkouts: inUse.selfWorkouts ?? other.selfWorkouts,
    clientEditSets: inUse.clientEditSets ?? other.clientEditSets,
    clientEditExercises: inUse.clientEditExercises ?? other.clientEditExercises,
    telegramReminder: inUse.telegramReminder ?? other.telegramReminder,
    telegramReminderTime: (inUse.telegramReminder ? inUse : other).telegramReminderTime,
    telegramBlockNoticeOff: inUse.telegramBlockNoticeOff ?? other.telegramBlockNoticeOff,
    shopEnabled: inUse.shopEnabled ?? other.shopEnabled,
    shopHiddenVariantIds: (inUse.shopEnabled ? inUse : other).shopHiddenVariantIds,
  };
}
