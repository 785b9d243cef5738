/*
 * Takes a client through the profile and the screens reached from it: health notes, rules,
 * invitations, settings, and the history with a former coach. Each test stores what the coach has
 * arranged, opens the profile and works through the screen, then reads the rows as the coach to
 * see what really changed. Two tests change the coach through `switch_coach` before the page
 * opens, so there the former coach's data is already history. The tests share one `app` but create
 * their own people.
 */
import { expect, test } from 'vitest';
import { application, coachWithClient, newCoach, newInvite, newSession } from '../../backend/tests/support/people';
import { add, call, day, insert, must, NOW, patch, read } from '../../backend/tests/support/steps';
import { pressInDialog } from '../support/clients';
import { setUpJourneys } from '../support/journeys';
import { expectAccessible, goBack, tap } from '../support/screen';
import { openAsClient, setRules, textOf } from './clientAtHome';

const app = setUpJourneys();

test('a client writes down his injuries, reads the rules and invites a friend', async () => {
  app.expectErrors(/status of 503/);
  const [coach, client] = await coachWithClient(app.backend);
  // 21 also checks the grammar: it takes the singular "21 час", while the 48 hours in a later test
  // need "48 часов".
  const rules = { cancellation_window_hours: 21, late_cancellation_rule: 'deduct', enabled_clauses: ['no_show'] };
  await setRules(coach, { ...rules, configured_at: NOW, rewards_enabled: true });
  await add(coach, 'reward_rules', {
    coach_id: coach.id,
    kind: 'friend',
    threshold: 1,
    reward: 'gift',
    created_at: NOW,
  });
  // The share button writes to the clipboard and the test reads it back, so the context needs both
  // permissions.
  const page = await openAsClient(app, client, 'profile', {
    context: { permissions: ['clipboard-read', 'clipboard-write'] },
  });

  await tap(page, 'client-health-edit');
  // Seven characters padded with blanks to 2242, which brings up the notice about the limit of
  // 2000. Saving still works, and only the trimmed word is stored.
  await page.getByTestId('client-health-input').fill(' Колено'.padEnd(2242));
  await page.getByText('Больше 2000 символов не поместится').waitFor();
  await expectAccessible(page);
  // Refuses the first save only. The second tap sends the same text, which must not have been lost
  // with the failure.
  await page.route(/set_my_health_notes/, (route) => route.fulfill({ status: 503 }), { times: 1 });
  await tap(page, 'client-health-save');
  await page.getByText('Не удалось сохранить.').waitFor();
  await tap(page, 'client-health-save');
  await page.getByTestId('client-health-text').getByText('Колено').waitFor();
  expect(await read(coach, 'clients')).toMatchObject([{ health_notes: 'Колено' }]);

  await tap(page, 'client-profile-regulation');
  expect(await textOf(page.getByTestId('client-regulation-meaning'))).toContain('за 21 час до начала. Позже — занятие');
  await page.getByTestId('clause-card-no_show').waitFor();
  await expectAccessible(page);
  await goBack(page);

  await tap(page, 'client-friends-row');
  await tap(page, 'client-friends-share');
  await page.getByText('Ссылка скопирована').waitFor();
  await expectAccessible(page);
  expect(await page.evaluate(() => navigator.clipboard.readText())).toContain(`f-${await call(client, 'friend_code')}`);
});

test('whoever changes coach without a connection can go back', async () => {
  app.expectErrors(/ERR_FAILED/);
  const [, client] = await coachWithClient(app.backend);
  const page = await openAsClient(app, client, 'profile');
  // Set up after the profile has opened, so that just the part loaded on demand is missing and the
  // profile itself works.
  await page.route('**/assets/ConnectCoachScreen-*', (route) => route.abort());
  // For a missing part the page is reloaded once, in case it is out of date. This one has just been.
  await page.evaluate(() => localStorage.setItem('kestrova:stale-build-reload:v1', String(Date.now())));
  await page.getByText('Сменить тренера').click();
  await page.getByRole('button', { name: 'Назад' }).click();
  await page.getByTestId('client-home').waitFor();
});

test('he reads the rules made for him alone, sets his switches, and deletes his account; his history stays with the coach', async () => {
  const [coach, client] = await coachWithClient(app.backend);
  await setRules(coach, { shared_slots: true, pair_bonus_percent: 20 });
  await newSession(coach, client.card, { status: 'done', date: day(-3) });
  // Read before any switch is touched, as the values that the flipped columns are compared with.
  const [before] = await read(coach, 'clients');
  // A rule for this client alone, which has to win over the coach's general rules on the screen
  // below.
  await must(insert(coach, 'client_policy_overrides', { ...client.card, cancellation_window_hours: 48 }));
  const page = await openAsClient(app, client, 'profile');
  await tap(page, 'client-profile-regulation');
  expect(await textOf(page.getByTestId('client-regulation-meaning'))).toContain('за 48 часов до начала');
  await goBack(page);
  await tap(page, 'client-settings-btn');
  for (const name of ['training-reminder', 'rebook-reminder', 'join-open', 'bodycomp-reminder']) {
    const mark = page.getByTestId(`client-${name}-toggle`);
    // Flips each switch from whatever state it is in, so the test does not depend on the defaults.
    // Waiting for the new label keeps the next step from overtaking the change.
    const next = (await mark.innerText()) === 'Вкл' ? 'Выкл' : 'Вкл';
    await mark.click();
    await mark.getByText(next, { exact: true }).waitFor();
  }
  await expectAccessible(page);
  // Expects the opposite of the earlier value in three columns. The fourth switch is not among
  // them; its effect is checked at home, where its reminder must be absent.
  const flipped = ['telegram_reminder', 'rebook_reminder', 'join_open'].map((column) => [column, !before?.[column]]);
  expect(await read(coach, 'clients')).toMatchObject([Object.fromEntries(flipped)]);
  await tap(page, 'client-tab-today');
  await page.getByTestId('client-summary').waitFor();
  expect(await page.getByTestId('client-bodycomp-reminder').count()).toBe(0);

  await tap(page, 'client-first-steps-telegram');
  await tap(page, 'client-delete-account-btn');
  await pressInDialog(page, 'Удалить аккаунт');
  await page.getByTestId('auth-form').waitFor();
  // Asks the database directly, since the account lies outside the tables read as the coach. The
  // finished session must outlive it.
  expect(await app.backend.sql('select id from auth.users where id = $1', [client.id])).toEqual([]);
  expect(await read(coach, 'sessions')).toHaveLength(1);
});

test('after a change of coach he looks back at his history and hands it over', async () => {
  const [former, client] = await coachWithClient(app.backend, { self_workouts: true });
  await newSession(former, client.card, { status: 'done', date: day(-3) });
  const exercises = [{ id: 'cwe-1', exerciseId: 'e1', name: 'Планка', sets: [{ reps: 1, done: true }] }];
  await add(client, 'client_workouts', { ...client.card, date: day(-2), exercises });
  const present = await newCoach(app.backend, 'Борис Ветров');
  await call(client, 'switch_coach', application(await newInvite(present)));
  const page = await openAsClient(app, client, 'profile');
  await tap(page, 'client-past-coach-row');
  // The history mixes sessions with the coach and workouts done alone; the filter picks the
  // latter, stored by the client above.
  await page.getByTestId('client-past-workout-row').filter({ hasText: 'Самостоятельно' }).click();
  await page.getByTestId('client-own-workout-set').waitFor();
  await tap(page, 'client-past-fact-back');
  await tap(page, 'client-past-copy-btn');
  await pressInDialog(page, 'Передать');
  await page.getByTestId('client-past-copied').waitFor();
  await expectAccessible(page);
  // The copies keep their original dates, and the session is marked as coming from a past coach.
  // The client's own workout arrives with its exercises unchanged.
  expect(await read(present, 'sessions')).toMatchObject([{ date: day(-3), from_past_coach: true }]);
  expect(await read(present, 'client_workouts')).toMatchObject([{ date: day(-2), exercises }]);

  // Leaving and returning shows that the hand-over is remembered and not just a message on the
  // open screen.
  await tap(page, 'client-past-coach-back');
  await tap(page, 'client-past-coach-row');
  await page.getByTestId('client-past-copied').waitFor();
});

test('a former coach who has deleted the card has nothing left to hand over', async () => {
  const [former, client] = await coachWithClient(app.backend);
  await call(client, 'switch_coach', application(await newInvite(await newCoach(app.backend))));
  // The card is deleted only after the switch. Its row keeps existing with a new status, and the
  // client must see that it is deleted, with neither workouts nor a copy button.
  await must(patch(former, 'clients', client.card.client_id, { status: 'deleted' }));
  const page = await openAsClient(app, client, 'profile');
  await tap(page, 'client-past-coach-row');
  await page.getByTestId('client-past-deleted').waitFor();
  expect(await page.getByTestId(/^client-past-(copy-btn|workouts)$/).count()).toBe(0);
});
