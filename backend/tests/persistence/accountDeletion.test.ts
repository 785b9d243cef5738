/*
 * Runs the application's deleteMyAccount for a client and then for his coach, and counts the users
 * and stored files left in the database after each attempt. One listing request is made to fail in
 * between, to show that the account outlives an incomplete removal and that a second call finishes
 * the work.
 */
import { expect, test } from 'vitest';
import { deleteMyAccount } from '@/persistence/account/deleteMyAccount';
import { must, storeFile } from '../support/steps';
import { authOf, disturb, setUpApplication } from './application';

const application = setUpApplication();

test('an account goes after its files, stays while any of them could not be removed, and stores none afterwards', async () => {
  const { coach, client } = await application.people();
  const count = async (table: string) => (await application.backend().sql(`select 1 from ${table}`)).length;
  const left = async () => ({ users: await count('auth.users'), files: await count('storage.objects') });
  for (const user of [coach, client]) await must(storeFile(user, `avatars/${user.id}/avatar.jpg`));
  for (const bucket of ['body-composition-pdfs', 'body-measurement-photos', 'exercise-photos', 'payment-receipts']) {
    await must(storeFile(coach, `${bucket}/${coach.id}/${client.card.client_id}/file.jpg`));
  }

  await deleteMyAccount(authOf(client), client.id);
  // Of six files only the client's avatar is gone; those about him lie in the coach's folders and
  // stay.
  expect(await left()).toEqual({ users: 1, files: 5 });
  disturb(/list\/exercise-photos/, async () => new Response(null, { status: 500 }));
  await expect(deleteMyAccount(authOf(coach), coach.id)).rejects.toThrow();
  // Three of the coach's five files went before the failure, so the retry starts from a
  // half-emptied store.
  expect(await left()).toEqual({ users: 1, files: 2 });
  await deleteMyAccount(authOf(coach), coach.id);
  for (const user of [coach, client])
    expect((await storeFile(user, `avatars/${user.id}/avatar.jpg`)).fields['statusCode']).toBe('403');
  expect(await left()).toEqual({ users: 0, files: 0 });
});
