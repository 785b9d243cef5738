/*
 * Tries the application's forms with awkward input: numbers and dates that must be refused, ways
 * out of a filled form, clicks in the middle of typing, and a double tap on a delete button. Each
 * test opens a coach's page of its own and works through the interface alone. Where nothing may
 * happen, it checks that the typed text or the remaining rows are still there.
 */
import { expect, test } from 'vitest';
import { openAsCoach } from './support/coach';
import { pointOf } from './support/finger';
import { setUpJourneys } from './support/journeys';
import { button, expectAccessible, goBack, goTo, tap } from './support/screen';
import { openProfile } from './support/settings';

const app = setUpJourneys();

test('a package: a comma is a comma, and a refused number says why at its field', async () => {
  const page = await openAsCoach(app);
  await openProfile(page, 'profile-services-row', 'service-add-btn');
  // A zero-width space looks like an empty field, but trim() does not remove it, so the form has
  // to recognise such a name as empty by other means.
  await page.getByTestId('new-service-name').fill('\u200b');
  await tap(page, 'new-service-submit');
  await page.getByText('Укажите название услуги').waitFor();
  await page.getByTestId('new-service-name').fill('Силовая');
  await tap(page, 'new-service-submit');

  await tap(page, 'package-add');
  await page.getByTestId('variant-sessions').fill('99 999 999 999');
  // 25.000 could mean 25 or 25 thousand, so the form must ask, and it does so while the price is
  // being entered, before any submit.
  await page.getByTestId('variant-price').fill('25.000');
  await page.getByText('Тысячи пишите без точки и запятой').waitFor();
  await page.getByTestId('variant-price').fill('');
  // Typed key by key, so the field also passes through the unfinished 12500, on its way and must
  // not lose the comma.
  await page.getByTestId('variant-price').pressSequentially('12500,5');
  await tap(page, 'variant-submit');
  // Both messages must come from the same submit: a missing name doesn't hide the number that is
  // too large.
  await page.getByText('Укажите название варианта').waitFor();
  await page.getByText('Не больше 9 999').waitFor();
  await app.screenshot(page, 'form-errors');

  await page.getByTestId('variant-name').fill('Десять');
  await page.getByTestId('variant-sessions').fill('10');
  // Beside the form: the first tap only hides the keyboard, and what was typed stays after the others too.
  for (const _slip of [1, 2, 3]) await page.touchscreen.tap(195, 5);
  await tap(page, 'variant-submit');
  // 12500,5 is rounded up to whole roubles. Had the comma been dropped, the price would be 125
  // 005.
  await page.getByTestId('package-detail').getByText('12 501 ₽').waitFor();
  await expectAccessible(page);
});

test('a year typed with two digits is refused, and is typed again', async () => {
  const page = await openAsCoach(app, { device: 'desktop' });
  await goTo(page, 'Клиенты');
  await tap(page, 'clients-add-btn');
  await page.getByLabel('Имя клиента').fill('Мария');
  await page.getByTestId('client-birth-date').focus();
  // Day and month are both 12, so the order in which the field takes them doesn't matter. The year
  // gets only 85, which is the year 85 and lies before 1900.
  await page.keyboard.type('121285');
  await page.keyboard.press('Enter');
  await page.getByText('Не раньше 01.01.1900').waitFor();
  // There is no click before this: the refusal must leave the focus where the year can be typed
  // over at once.
  await page.keyboard.type('1985');
  await page.keyboard.press('Enter');
  await page.getByTestId('client-form').waitFor({ state: 'detached' });
});

test('the ways out close an empty form, and ask about a filled one', async () => {
  const page = await openAsCoach(app);
  const back = () => goBack(page);
  await goTo(page, 'Клиенты');
  await expectAccessible(page);
  await tap(page, 'clients-add-btn');
  await back();
  await page.getByTestId('client-form').waitFor({ state: 'detached' });

  await tap(page, 'clients-add-btn');
  await page.getByLabel('Имя клиента').fill('Мария');
  // A date too far ahead makes the save fail, so the ways out are tried on a form that is filled
  // and also shows an error.
  await page.getByTestId('client-birth-date').fill('2999-01-01');
  await button(page.getByRole('dialog'), 'Добавить клиента').click();
  await page.getByText('Не позже').waitFor();
  const cross = () => button(page.getByRole('dialog', { name: 'Новый клиент' }), 'Закрыть').click();
  // Each way out must raise the question, and staying must keep the name. The question has to be
  // gone before the next round, or the next way out would act on it instead of the form.
  for (const close of [back, cross, () => page.keyboard.press('Escape')]) {
    await close();
    await button(page, 'Остаться').click();
    await page.getByRole('dialog', { name: 'Закрыть без сохранения?' }).waitFor({ state: 'detached' });
    expect(await page.getByLabel('Имя клиента').inputValue()).toBe('Мария');
  }
  await back();
  await tap(page, 'confirm-modal-confirm-btn');
  await page.getByTestId('client-form').waitFor({ state: 'detached' });
});

test('the tab bar asks about a filled form, too, and a save that succeeds leads where he wanted to go', async () => {
  const page = await openAsCoach(app);
  await openProfile(page, 'profile-edit-btn');
  // A locator looks its element up at each use, so this one still works after the form is closed
  // and opened again below.
  const motto = page.getByLabel('Девиз');
  await motto.fill('Без спешки');
  // The second tab is the one he is already on; tapping it would also lose the form, so it must
  // ask as well.
  for (const tab of ['Клиенты', 'Профиль']) {
    await goTo(page, tab);
    await button(page, 'Остаться').click();
    await page.getByRole('dialog').waitFor({ state: 'detached' });
    expect(await motto.inputValue()).toBe('Без спешки');
  }
  await goTo(page, 'Клиенты');
  await tap(page, 'confirm-modal-confirm-btn');
  await page.getByTestId('clients-add-btn').waitFor();

  await openProfile(page, 'profile-edit-btn');
  await motto.fill('Без спешки');
  // The empty function satisfies the type checker. The Promise constructor runs its callback at
  // once, so the real resolve is in place before any request is held.
  let answer = () => {};
  const answered = new Promise<void>((resolve) => {
    answer = resolve;
  });
  // Requests to this table wait until answer() is called, which keeps the save under way while the
  // coach tries to leave.
  await page.route(/rest\/v1\/coaches/, (route) => answered.then(() => route.continue()));
  await tap(page, 'profile-coach-name-save');
  await goTo(page, 'Клиенты');
  await page.getByRole('dialog', { name: 'Закрыть, не дождавшись?' }).waitFor();
  // No button is pressed in the dialog: once the save succeeds, the dialog must go by itself and
  // the tab he asked for must open.
  answer();
  await page.getByTestId('clients-add-btn').waitFor();
  await page.getByRole('dialog').waitFor({ state: 'detached' });
});

test('a click into a note in the middle of typing interrupts nothing', async () => {
  const page = await openAsCoach(app, { device: 'desktop' });
  await openProfile(page, 'profile-notes-row');
  await button(page, 'Добавить запись').click();
  const note = page.getByLabel('Текст');
  const { x, y } = await pointOf(note);
  await page.mouse.click(x, y);
  await page.keyboard.type('Позвонить ');
  // The second click hits the same point as the first. If it moved the caret or took the focus
  // away, the next word would not land after the space.
  await page.mouse.click(x, y);
  await page.keyboard.type('Анне');
  expect(await note.inputValue()).toBe('Позвонить Анне');
});

test('a double tap on a bin deletes one note', async () => {
  const page = await openAsCoach(app);
  await openProfile(page, 'profile-notes-row');
  for (const text of ['Первая', 'Вторая', 'Третья']) {
    await button(page, 'Добавить запись').click();
    await page.getByLabel('Текст').fill(text);
    await button(page.getByRole('dialog'), 'Добавить').click();
    await page.getByRole('dialog').waitFor({ state: 'detached' });
  }
  await expectAccessible(page);

  // Both taps are made in the page, so that a slow machine can't put the guard's whole time between them.
  await button(page, 'Удалить')
    .first()
    .evaluate(async (bin) => {
      // The taps go to a point, not to an element: after a deletion the list may close up and
      // bring the next note's bin under the finger. Three notes therefore become two, where an
      // unguarded list would be left with one.
      const { x, y, width, height } = bin.getBoundingClientRect();
      const [clientX, clientY] = [x + width / 2, y + height / 2];
      for (let taps = 0; taps < 2; taps++) {
        const tap = new MouseEvent('click', { bubbles: true, detail: 1, clientX, clientY });
        document.elementFromPoint(clientX, clientY)?.dispatchEvent(tap);
        // Gives the page a turn to redraw between the taps, so the second one meets the updated
        // list.
        await new Promise((resolve) => setTimeout(resolve));
      }
    });
  expect(await page.getByTestId('task-row').count()).toBe(2);
  // The guard must also let go: a later, separate tap deletes as usual.
  await button(page, 'Удалить').first().click();
  await expect.poll(() => page.getByTestId('task-row').count()).toBe(1);
});
