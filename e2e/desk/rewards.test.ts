/*
 * Takes one coach through his pending rewards on a seeded showcase: the month's winners, a
 * friend's reward and a declined friend request. Grants are counted before and after, so the
 * outcome doesn't depend on how many the seed holds. A reload at the end shows that the settled
 * matters don't come back.
 */
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { todayLocalDate } from '@/core/dates/localDate';
import { seedShowcase } from '../../tools/seed/showcase/seedShowcase';
import { USUAL_SIZE } from '../../tools/seed/sizes';
import { openAsCoach } from '../support/coach';
import { setUpJourneys } from '../support/journeys';
import { tap } from '../support/screen';

const app = setUpJourneys();

test('the coach settles the month’s rewards, rewards a client for her friend and declines another friend', async () => {
  const seed = { ...USUAL_SIZE, sets: 0, today: todayLocalDate(), time: '12:30' };
  const { logins } = await seedShowcase(app.backend, join(app.backend.dataFolder, 'files'), seed);
  // The `user` key is left out altogether when the seed gives no login.
  const page = await openAsCoach(app, { ...(logins[0] && { user: logins[0] }) });
  const grantsOf = async (kind: string) => {
    const [row] = await app.backend.sql('select count(*)::int as count from reward_grants where kind = $1', [kind]);
    return Number(row?.['count']);
  };
  const before = { month: await grantsOf('month'), friend: await grantsOf('friend') };

  await tap(page, 'rewards-due-month');
  const winners = page.getByTestId(/^rewards-winner-/);
  // The winners start out chosen, and this click takes the first one off. With three winners,
  // `chosen` is 2 and two grants are expected.
  await winners.first().click();
  const chosen = (await winners.count()) - 1;
  await tap(page, 'rewards-period-grant');
  await page.getByTestId(/^rewards-due-friend-/).click();
  await tap(page, 'rewards-friend-grant');
  await page.getByTestId(/^friend-request-fr-/).click();
  await tap(page, 'friend-request-decline');
  await tap(page, 'confirm-modal-confirm-btn');
  await page.getByTestId('friend-requests').waitFor({ state: 'detached' });

  // The grants are polled because the page may move on before its writes are stored.
  await expect.poll(() => grantsOf('month')).toBe(before.month + chosen);
  await expect.poll(() => grantsOf('friend')).toBe(before.friend + 1);
  expect(await app.backend.sql(`select name from friend_requests where status = 'declined'`)).toHaveLength(1);
  await page.reload();
  // A count of zero would also hold on a page that is still loading, so the dashboard's toggle is
  // awaited first.
  await page.getByTestId('attention-toggle').waitFor();
  expect(await page.getByTestId(/^(rewards-due-(month|friend)|friend-request)/).count()).toBe(0);
});
