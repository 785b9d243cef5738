/** Whether the bot may write to a user. */
import { eqFilter } from '@/core/rest/filters';
import type { RestSession } from '@/core/rest/restRequest';
import { selectAll } from '@/core/rest/selectAll';
import { deleteByColumn } from '@/core/rest/writeRows';
import { getTelegramWebApp } from '@/core/telegram/webApp';
import { callClientTelegramApi, type TelegramCallOptions } from './telegramApi';

export async function fetchClientTelegramLinked(session: RestSession, userId: string): Promise<boolean> {
  const rows = await selectAll('client_telegram', `select=linked_at&${eqFilter('user_id', userId)}&limit=1`, session);
  return rows.length > 0;
}

/** `initData` is the signed start data of the mini-app, which proves whose chat it is. */
export async function linkClientTelegram(initData: string, token: string, options?: TelegramCallOptions) {
  await callClientTelegramApi({ action: 'link', initData }, token, options);
}

export function unlinkClientTelegram(session: RestSession, userId: string): Promise<void> {
  return deleteByColumn('client_telegram', 'user_id', userId, session);
}

/** Lets Telegram ask the person whether the bot may write to him. */
export function askWriteAccess(): Promise<boolean> {
  const app = getTelegramWebApp();
  return new Promise((resolve) => {
    try {
      if (app?.requestWriteAccess) app.requestWriteAccess(resolve);
      else resolve(true);
    } catch {
      // An old Telegram client has the method and throws at it: the same as having none.
      resolve(true);
    }
  });
}
