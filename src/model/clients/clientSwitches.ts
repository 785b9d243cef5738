import type { Client, ClientSwitches } from '@/model/records/client';

/** Every switch of the card: one that is off here is to be off on the other card too. */
export function clientSwitchesOf(card: Client): {
  readonly [Name in keyof ClientSwitches]-?: ClientSwitches[Name] | undefined;
} {
  return {
    selfWorkouts: card.selfWorkouts,
    clientEditSets: card.clientEditSets,
    clientEditExercises: card.clientEditExercises,
    telegramReminder: card.telegramReminder,
    telegramReminderTime: card.telegramReminderTime,
    telegramBlockNoticeOff: card.telegramBlockNoticeOff,
    shopEnabled: card.shopEnabled,
    shopHiddenVariantIds: card.shopHiddenVariantIds,
  };
}
