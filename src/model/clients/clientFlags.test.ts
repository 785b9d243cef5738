import { expect, test } from 'vitest';
import { aClient } from '@/model/testing/samples';
import { withClientShop, withTelegramBlockNotice, withTelegramReminder } from './clientFlags';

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
