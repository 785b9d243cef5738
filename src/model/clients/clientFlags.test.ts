import { expect, test } from 'vitest';
import { aClient } from '@/model/testing/samples';
import {
  keepClientFlags,
  keepClientsPart,
  withClientShop,
  withTelegramBlockNotice,
  withTelegramReminder,
} from './clientFlags';

test('a switch that is off is not stored', () => {
  const on = withClientShop(withTelegramReminder(aClient(), true, '09:00'), true, ['sv1']);
  expect(on).toStrictEqual(
    aClient({
      telegramReminder: true,
      telegramReminderTime: '09:00',
      shopEnabled: true,
      shopHiddenVariantIds: ['sv1'],
    }),
  );
  expect(withClientShop(withTelegramReminder(on, false), false, [])).toStrictEqual(aClient());
  expect(withTelegramBlockNotice(aClient(), false).telegramBlockNoticeOff).toBe(true);
});

test('an edit of the card turns no switch and leaves what the client has done', () => {
  const stored = aClient({ selfWorkouts: true, telegramReminderTime: '09:00', ownEntries: { phone: '2' } });
  const edited = aClient({ name: 'Аня', shopEnabled: true, shopHiddenVariantIds: ['sv1'], clientJoinedAt: 'then' });
  expect(keepClientsPart(stored, keepClientFlags(stored, edited))).toStrictEqual({ ...stored, name: 'Аня' });
});
