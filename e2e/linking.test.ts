/*
 * Follows the ways in which a client gets linked to a coach: an invite link under /j/, a typed
 * code, a friend's link under /f/ and a move from one coach to another, together with what people
 * read when a link or an account is no longer good. The starting records are mostly made by direct
 * backend calls, the client's own steps are taken in the browser, and the coach's name on the
 * profile tab usually shows the outcome. Tests that wind time forward install the fake clock
 * before the page loads, so that its timers run on it.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import type { TestUser } from '../backend/local/testBackend';
import {
  application,
  type Card,
  newCard,
  newClient,
  newCoach,
  newContract,
  newInvite,
  newSession,
  takeCard,
} from '../backend/tests/support/people';
import { call, day, firstId, insert, must, read } from '../backend/tests/support/steps';
import { refreshUntil } from './client-app/clientAtHome';
import { firstSave, openAsCoach, returningVisit, settledCoach } from './support/coach';
import { setUpJourneys } from './support/journeys';
import { button, goTo, reloadWhenClosed, taken } from './support/screen';

const app = setUpJourneys();

/**
 * The match has to be exact, because names otherwise match by substring and «Перейти» would also
 * find «Перейти к тренеру».
 */
const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();
/**
 * Each call makes a new coach, so a test that needs the same one again has to keep the result.
 */
const anna = () => newCoach(app.backend, 'Анна Орлова');
const boris = () => newCoach(app.backend, 'Борис Ветров');

/**
 * Reads the name from the profile tab and leaves the page there, so a test that goes on elsewhere
 * must change tabs itself. Reading the text waits for the element, which also covers the time the
 * connection takes.
 */
async function shownCoach(page: Page): Promise<string> {
  await page.getByTestId('client-tab-profile').click();
  return page.getByTestId('client-profile-coach').innerText();
}

/**
 * The name is given in lower case with spaces around it on purpose: the first test expects it
 * stored trimmed, with the initials in capitals. Filling replaces whatever the field held before.
 */
async function introduce(page: Page): Promise<void> {
  await page.getByTestId('client-connect-name').fill(' мария лебедева ');
  await page.getByTestId('client-connect-gender-female').click();
  await page.getByTestId('client-connect-consent').check();
}

/** The button may be off the screen, and people scroll to it themselves. */
async function askToMove(page: Page): Promise<void> {
  await page.mouse.wheel(0, 300);
  await press(page, 'Перейти к тренеру');
}

/**
 * The typed text may be a bare code or a whole link that contains one.
 */
async function check(page: Page, typed: string): Promise<void> {
  await page.getByTestId('client-connect-code').fill(typed);
  await press(page, 'Проверить код');
}

/**
 * Publishes one version of a coach's rules for one client's card. The extra numbers are spread
 * last into the policy, so they can add terms such as the grace days or replace the ones set here.
 * The client is asked to accept each new version, and the differences from the former one are what
 * the badges show.
 */
function publishRules(
  coach: TestUser,
  card: Card,
  version: number,
  hours: number,
  enabledClauses: string[],
  numbers: object = {},
) {
  const effective_policy = {
    cancellationWindowHours: hours,
    lateCancellationRule: 'deduct',
    enabledClauses,
    ...numbers,
  };
  return must(insert(coach, 'client_regulation_versions', { ...card, version, effective_policy }));
}

test("a new client follows his coach's link, signs up and is connected, without the coach's code", async () => {
  const coach = await anna();
  const page = await app.blankPage();
  const scripts: string[] = [];
  // The listener is attached before the first navigation, so the scripts of the sign-up page are
  // collected as well.
  page.on('response', (response) => response.url().endsWith('.js') && scripts.push(response.url()));
  await page.goto(`/j/${await newInvite(coach)}`);
  await page.getByTestId('auth-email').fill('maria@example.com');
  await page.getByTestId('auth-password').fill('верная лошадь');
  await page.getByTestId('auth-password-confirm').fill('верная лошадь');
  await page.getByTestId('auth-consent').check();
  await page.getByTestId('auth-submit').click();

  await page.getByText('Общая ссылка тренера.').waitFor();
  await page.getByTestId('client-connect-name').fill('Мария');
  await page.getByTestId('client-connect-gender-female').click();
  // The first attempt leaves the consent unticked and must be refused; introduce then ticks it and
  // the same button works.
  await press(page, 'Подключиться');
  await page.getByText('Без согласия подключиться нельзя.').waitFor();
  await introduce(page);
  await press(page, 'Подключиться');
  expect(await shownCoach(page)).toBe('Анна Орлова');
  // The array has to match in length too, so the refused attempt has left no second card behind.
  expect(await read(coach, 'clients')).toMatchObject([
    { name: 'мария лебедева', initials: 'МЛ', client_gender: 'female' },
  ]);
  const texts = await Promise.all(scripts.map(async (url) => (await fetch(url)).text()));
  // Every script the client's browser loaded is fetched again and searched for names that belong
  // to the coach's side; one hit means that the client downloads code he has no use for.
  expect(texts.filter((text) => /coach-shell|ADD_CLIENT/.test(text))).toHaveLength(0);
  // The invite is gone from the address once it has been used.
  expect(new URL(page.url()).pathname).toBe('/');

  await press(page, 'Настройки');
  await press(page, 'Выйти');
  await page.getByText('Войдите в свою учётную запись').waitFor();
});

test('a stranger with a dead code is told so, and joins only the coach whom he is shown', async () => {
  const [codeOfAnna, codeOfBoris] = [await newInvite(await anna()), await newInvite(await boris())];
  const page = await app.open({ user: await app.backend.signUp('client'), path: '/j/AB12CD34EF' });
  // The code in the path has the full 10 characters and so is looked up and not found, while AB12
  // below is turned down for its length.
  await press(page, 'Проверить код');
  await page.getByText('Такого приглашения нет.').waitFor();
  await check(page, 'AB12');
  await page.getByText('Код состоит из 10 символов.').waitFor();

  // The code has to be picked out of the start parameter, between its prefix and the parameter
  // that follows.
  await check(page, `https://t.me/kestrova_ai_bot?startapp=j-${codeOfAnna}&mode=fullscreen`);
  await page.getByText('Анна Орлова').waitFor();
  await page.getByTestId('client-connect-code').fill(codeOfBoris);
  // A new code in the field withdraws the offer to connect, or he could join Anna while the field
  // names Boris.
  expect(await page.getByTestId('client-connect-submit').count()).toBe(0);

  // The answer about Anna comes when the field already holds the code of Boris.
  const retype = () => page.getByTestId('client-connect-code').fill(codeOfBoris.toLowerCase());
  // Only the first lookup is caught. The field is retyped before the request goes on, which makes
  // the answer about Anna late for certain. The lower case shows too that the case of a code does
  // not matter.
  await page.route(/lookup_invite/, (route) => retype().then(() => route.continue()), { times: 1 });
  // The wait has to start before the check is pressed, or a quick answer could be missed.
  const late = page.waitForResponse(/lookup_invite/);
  await check(page, codeOfAnna);
  await taken(late);
  // The late answer must not count for the new code, so Boris appears only after a check of his
  // own.
  await press(page, 'Проверить код');
  await page.getByText('Борис Ветров').waitFor();
  await introduce(page);
  await press(page, 'Подключиться');
  expect(await shownCoach(page)).toBe('Борис Ветров');
});

test.each([true, false])(
  "a client opens another coach's link and moves to him (history copied: %s)",
  async (copied) => {
    const user = await newClient(app.backend, await anna());
    const page = await app.open({ user, path: `/j/${await newInvite(await boris())}` });
    await page.getByText('Вас приглашает тренер Борис Ветров').waitFor();
    await page.getByText('Расписание составляет Анна Орлова').waitFor();
    // In the second run the move succeeds and only the copying of the history fails, so the client
    // still ends up with Boris.
    if (!copied) {
      app.expectErrors(/status of 500/);
      await page.route(/copy_past_history/, (route) => route.fulfill({ status: 500 }));
    }

    await press(page, 'Принять');
    await introduce(page);
    await page.getByTestId('client-switch-take-history').check();
    await askToMove(page);
    await page.getByText('Новый тренер — Борис Ветров. Перейти?').waitFor();
    await press(page, 'Перейти');
    // The failure is reported in a notice that has to be closed before the profile can be read.
    if (!copied) await page.getByTestId('client-copy-history-failed').getByRole('button').click();
    expect(await shownCoach(page)).toBe('Борис Ветров');
    // The history is asked for in both runs, so the timestamp is set only where the copy went
    // through: copied is true in the first run and false in the second.
    expect(
      await app.backend.sql(
        'select history_copied_at is not null as copied from client_past_links where user_id = $1',
        [user.id],
      ),
    ).toEqual([{ copied }]);
  },
);

test('whoever changes coach reads what he gives up, and both coaches learn what concerns them', async () => {
  const [former, next] = [
    await settledCoach(app.backend, 'Анна Орлова'),
    await settledCoach(app.backend, 'Борис Ветров'),
  ];
  const client = await newClient(app.backend, former, { name: 'Мария', health_notes: 'Колено' }, 'Мария');
  // One session is past and two lie ahead. The client is therefore told below that 2 will be
  // cancelled, while the 4 left on the contract stay with the former coach.
  for (const date of [day(-1), day(1), day(8)]) await newSession(former, client.card, { date });
  await newContract(former, client.card, { sessions_left: 4 });
  const formerPhone = await app.blankPage(returningVisit(former));
  await formerPhone.clock.install();
  await formerPhone.goto('/');
  // The first save is let through before the client moves, so that the change reaches a phone that
  // is already settled.
  await firstSave(formerPhone);

  const page = await app.open({ user: client, path: `/j/${await newInvite(next)}` });
  await press(page, 'Принять');
  await introduce(page);
  await page.getByTestId('client-switch-take-history').check();
  await askToMove(page);
  await page.getByText('Будет отменено без списания 2 занятия').waitFor();
  await page.getByText('У прежнего тренера останется: 4 занятия').waitFor();
  await press(page, 'Перейти');
  expect(await shownCoach(page)).toBe('Борис Ветров');

  // The former coach's phone stays open all the while and learns of the departure on its next
  // refresh, which the fake clock brings on at once.
  await formerPhone.clock.fastForward(30_000);
  await press(formerPhone, 'Развернуть');
  await formerPhone.getByTestId('card-client-left').getByText('Его занятия впереди отменены').waitFor();
  await goTo(formerPhone, 'Календарь');
  // The next day holds the session made for day(1), which must now show as cancelled.
  await button(formerPhone, 'Следующий день').click();
  await formerPhone.getByLabel(/^Мария, 10:00.*Отменена/).waitFor();
  await goTo(formerPhone, 'Клиенты');
  await formerPhone.getByText('Мария').first().click();
  await formerPhone.getByTestId('client-detail-left').waitFor();
  // Opening the client's page acknowledges the departure and clears the mark. The save follows a
  // little later, hence the poll.
  await expect.poll(() => read(former, 'clients')).toMatchObject([{ client_left_at: null }]);

  const nextPhone = await openAsCoach(app, { user: next });
  await press(nextPhone, 'Развернуть');
  // The health note was written on the former coach's card and must reach the new coach for
  // acknowledgement.
  await nextPhone.getByTestId('health-notes-ack-text').getByText('Колено').waitFor();
  // Until then the client may be asked to accept rules that are just being accepted for him.
  await firstSave(nextPhone);

  // This invite is made out for his old card, so he returns to it instead of getting a second one.
  await page.goto(`/j/${await newInvite(former, client.card)}`);
  await press(page, 'Принять');
  await introduce(page);
  await askToMove(page);
  await press(page, 'Перейти');
  expect(await shownCoach(page)).toBe('Анна Орлова');
  await page.getByTestId('client-tab-today').click();
  // The sessions cancelled by his own move do not come back with him.
  await page.getByTestId('client-no-session').waitFor();
  // Those cancellations came from his move and not from the coach, so no change of schedule may be
  // announced. The count does not wait, which is why the empty day is awaited first.
  expect(await page.getByText('Тренер изменил расписание').count()).toBe(0);
});

test('a client and a coach are told what a link that is of no use to them was', async () => {
  const coach = await settledCoach(app.backend);
  const code = await newInvite(coach);
  const page = await app.open({ user: await newClient(app.backend, coach), path: `/j/${code}` });
  await page.getByText('Вы уже подключены к этому тренеру').getByText('попросите тренера объединить').waitFor();
  // The same dead code that a stranger is told does not exist is described to a connected client
  // as used or revoked.
  await page.goto('/j/AB12CD34EF');
  await page.getByText('уже использовано или отозвано').waitFor();

  const coachPage = await openAsCoach(app, { user: coach, path: `/j/${code}` });
  await coachPage.getByText('Вы вошли как тренер').waitFor();
  await press(coachPage, 'Понятно');
  await reloadWhenClosed(coachPage);
  await coachPage.getByTestId('coach-shell').waitFor();
  // The notice must not return after a reload. The shell is awaited first, because a count taken
  // on a page still loading would be 0 anyway.
  expect(await coachPage.getByTestId('coach-stray-invite').count()).toBe(0);
});

test("while a friend's request waits, a coach's link connects at once, and the way to the developer is open", async () => {
  const code = await call(await newClient(app.backend, await anna()), 'friend_code');
  const user = await app.backend.signUp('client');
  // The request is left unanswered, so the client starts on the waiting screen although he has
  // opened a coach's link.
  await call(user, 'friend_request', application(code));
  const page = await app.open({ user, path: `/j/${await newInvite(await boris())}` });
  await page.getByTestId('friend-waiting').waitFor();
  await press(page, 'У меня есть код тренера');

  // Feedback has to be reachable before any coach is connected, and closing it must lead back to
  // the form with the code still in use.
  await press(page, 'Обратная связь');
  await page.getByTestId('assistant-to-developer').click();
  await page.getByTestId('feedback-message').fill('Отзываю согласие');
  await page.getByTestId('feedback-submit').click();
  await page.getByTestId('feedback-success').getByRole('button').click();

  await introduce(page);
  await press(page, 'Подключиться');
  expect(await shownCoach(page)).toBe('Борис Ветров');
});

// The answer is also part of the backend function's name, so the two runs differ in the call made
// for the coach and in what follows it.
test.each(['accept', 'decline'])("a friend's link sends a request, and the coach's answer is to %s", async (answer) => {
  const coach = await anna();
  const code = await call(await newClient(app.backend, coach, {}, 'Игорь Савин'), 'friend_code');
  const page = await app.blankPage({ user: await app.backend.signUp('client') });
  await page.clock.install();
  await page.goto(`/f/${code}`);
  await page.getByText('Вас пригласил(а) Игорь').waitFor();
  await page.getByTestId('friend-connect-name').fill('Ольга Жукова');
  await page.getByTestId('friend-connect-consent').check();
  await page.getByTestId('friend-connect-send').click();
  await page.getByText('Тренер Анна Орлова увидит заявку').waitFor();
  // In the accepted run the client has already turned to the code form when the answer comes, and
  // must still be taken into the app.
  if (answer === 'accept') await press(page, 'У меня есть код тренера');

  await call(coach, `${answer}_friend_request`, { p_id: await firstId(read(coach, 'friend_requests')) });
  // The answer is given behind the page's back, and the page finds it on a refresh within 15
  // seconds of the fake clock.
  await page.clock.fastForward(15_000);
  if (answer === 'accept') {
    expect(await shownCoach(page)).toBe('Анна Орлова');
    return;
  }
  await page.getByTestId('friend-declined').waitFor();
  const codeToBoris = await call(await newClient(app.backend, await boris()), 'friend_code');
  // A refusal counts for the coach who gave it. A friend's link to Boris opens the form as usual,
  // while the old link leads back to the refusal.
  await page.goto(`/f/${codeToBoris}`);
  await page.getByTestId('friend-connect-who').getByText('Борис Ветров').waitFor();
  await page.goto(`/f/${code}`);
  await page.getByTestId('friend-declined').waitFor();
  // A refused request does not close the other way in, which is a code from a coach.
  await press(page, 'Ввести код тренера');
  await page.getByTestId('client-connect-code').waitFor();
});

test('a client whose access was closed reads why, not that another coach has refused him, and links again', async () => {
  const [coach, other] = [await anna(), await boris()];
  const user = await app.backend.signUp('client');
  // The refusal by the other coach comes first and stays on record, so the page has two endings to
  // choose from and must tell the later one.
  await call(user, 'friend_request', application(await call(await newClient(app.backend, other), 'friend_code')));
  await call(other, 'decline_friend_request', { p_id: await firstId(read(other, 'friend_requests')) });
  const card = await newCard(coach);
  await call(user, 'redeem_invite', application(await newInvite(coach, card)));
  // He is connected through a personal invite before the card is taken from him, otherwise there
  // would be no access to close.
  await takeCard(app.backend, coach, card);
  const page = await app.open({ user });
  await page.getByText('Тренер закрыл доступ к вашим данным').waitFor();
  // This code belongs to one card and is announced as personal, unlike the general link in the
  // other tests.
  await check(page, await newInvite(coach, await newCard(coach)));
  await page.getByText('Приглашение выписано лично для вас.').waitFor();
  await introduce(page);
  await press(page, 'Подключиться');
  expect(await shownCoach(page)).toBe('Анна Орлова');
});

test('a client whose coach has deleted his account reads so, and joins another', async () => {
  const coach = await anna();
  const user = await newClient(app.backend, coach);
  // The account goes before the client opens the app, so he meets the lost link on his first
  // screen.
  await call(coach, 'delete_my_account');
  const page = await app.open({ user });
  await page.getByTestId('client-link-lost').getByText('тренер удалил свой аккаунт').waitFor();
  await check(page, await newInvite(await boris()));
  await page.getByText('Общая ссылка тренера.').waitFor();
  await introduce(page);
  await press(page, 'Подключиться');
  expect(await shownCoach(page)).toBe('Борис Ветров');
});

test('a card that is removed and restored takes the home screen away and brings it back', async () => {
  const user = await newClient(app.backend, await anna());
  const page = await app.blankPage({ user });
  await page.clock.install();
  await page.goto('/');
  await page.getByTestId('client-home').waitFor();
  // The order matters: the card is removed first and then restored on the same open page, and each
  // change is picked up by a refresh within 30 seconds of the fake clock.
  for (const [status, text] of [
    ['deleted', 'Тренер убрал вашу карточку'],
    ['active', 'Осталось занятий'],
  ] as const) {
    await app.backend.sql('update clients set status = $1 where id = $2', [status, user.card.client_id]);
    await page.clock.fastForward(30_000);
    await page.getByText(text).waitFor();
  }
});

test("a client accepts his coach's rules, and again when they change, on whichever device", async () => {
  // One version is accepted from two devices below, so a conflict answer from the server is
  // expected and must not fail the test.
  app.expectErrors(/status of 409/);
  const coach = await anna();
  const user = await newClient(app.backend, coach);
  const page = await app.open({ user });
  await page.getByTestId('client-home').waitFor();
  await publishRules(coach, user.card, 1, 24, ['client_lateness']);
  await refreshUntil(page.getByText('Прочитайте, по каким правилам'));
  // The first version has nothing to be compared with, so no clause is marked as new or changed.
  expect(await page.locator('.badge').count()).toBe(0);
  await press(page, 'Согласен');
  await page.getByTestId('client-home').waitFor();

  await publishRules(coach, user.card, 2, 12, ['no_show']);
  await page.reload();
  const secondDevice = await app.open({ user });
  await secondDevice.getByText('Условия занятий изменились').waitFor();
  // Runs of whitespace become single spaces, so that the patterns can reach across headings,
  // badges and texts that stand on separate lines.
  const terms = (await secondDevice.getByTestId('client-consent-screen').innerText()).replace(/\s+/g, ' ');
  // Version 1 allowed free cancellation up to 24 hours before and version 2 up to 12, so that
  // clause is marked as changed. The late cancellation rule is the same in both and carries no
  // mark.
  expect(terms).toMatch(/Бесплатная отмена Изменено за 12 часов Поздняя отмена Автоматически списывается/);
  // Version 2 swaps the clause on lateness for the one on no-shows: the new one gets a badge, and
  // the dropped one is listed as no longer in force.
  expect(terms).toMatch(/Неявка без предупреждения Новое .* Больше не действует Опоздание клиента/);
  // Both devices show version 2. The second accepts what the first has just accepted, and must
  // reach the home screen all the same.
  for (const device of [page, secondDevice]) {
    await press(device, 'Согласен');
    await device.getByTestId('client-home').waitFor();
  }

  // Version 2 had no grace clause, so in version 3 it is new with 3 days. Version 4 keeps the
  // clause and raises it to 14 days, so a change in the number alone must mark it as changed.
  for (const [version, packageExpiryGraceDays] of [
    [3, 3],
    [4, 14],
  ] as const) {
    await publishRules(coach, user.card, version, 12, ['package_expiry_grace'], { packageExpiryGraceDays });
    await page.reload();
    const clause = page.getByTestId('clause-card-package_expiry_grace');
    await clause.getByText(`Отсрочка — ${packageExpiryGraceDays} дн`).waitFor();
    expect(await clause.locator('.badge').innerText()).toBe(version === 3 ? 'Новое' : 'Изменено');
    await press(page, 'Согласен');
    await page.getByTestId('client-home').waitFor();
  }
});
