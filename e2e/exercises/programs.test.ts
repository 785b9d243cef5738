/*
 * Takes training programs through their whole life: built by hand, sold, given to a client from a
 * template, replaced, taken back and refunded. `coachWithClient` stores a coach and a client and
 * returns readers for the tables, and `openClientCard` leads to that client. The pages are driven
 * as a coach would use them, and the results are polled in the database, because the editor stores
 * changes in the background. Purchases are put straight into the database.
 */
import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { createId } from '@/core/ids/createId';
import { toDbId } from '@/core/ids/dbIds';
import { aClient } from '@/model/testing/samples';
import { toClientRow } from '@/persistence/rows/clientRows';
import { closeDialogs } from '../support/clients';
import { openAsCoach, settledCoach } from '../support/coach';
import { setUpJourneys } from '../support/journeys';
import { storeRows } from '../support/rows';
import { button, expectAccessible, goBack, goTo, tap } from '../support/screen';
import { confirmWith, openProfile } from '../support/settings';

const app = setUpJourneys();

async function coachWithClient() {
  const coach = await settledCoach(app.backend);
  const anna = aClient({ id: createId('c') });
  await storeRows(coach, 'clients', [toClientRow(anna, coach.id)]);
  // Returns a function and not the rows, so that `expect.poll` can call it repeatedly; a single
  // read therefore needs a second pair of brackets.
  const rows = (table: string) => () => app.backend.sql(`select * from ${table} where coach_id = $1`, [coach.id]);
  const entries = async () => {
    const found = await app.backend.sql(
      `select concat_ws(' ', d.name || ':', x.name, e.sets || '×' || e.reps, e.weight, e.rest_sec || 's') as line
       from programs p join program_days d on d.program_id = p.id join program_day_exercises e on e.day_id = d.id
       join exercises x on x.coach_id = p.coach_id and x.id = e.exercise_id
       where p.coach_id = $1 order by d.position, e.position`,
      [coach.id],
    );
    return found.map(({ line }) => line);
  };
  return { coach, anna, rows, entries };
}

async function openClientCard(page: Page) {
  await goTo(page, 'Клиенты');
  await page.getByRole('button', { name: 'Анна Смирнова' }).click();
}

it('a program is built by hand, reordered, put on sale and deleted', async () => {
  const { coach, rows, entries } = await coachWithClient();
  const page = await openAsCoach(app, { user: coach });
  await openProfile(page, 'profile-programs-row');
  const create = () => button(page, 'Добавить программу').last().click();

  await create();
  // A new program that is left untouched must not stay in the list.
  await button(page, 'Назад: Программы').click();
  await page.getByText('Пока нет программ').waitFor();

  await create();
  // Types without choosing a field, so the name must have the focus as soon as the program is
  // created.
  await page.keyboard.type('Сила');
  // The page goes while the name is still being typed.
  await page.reload();
  await openProfile(page, 'profile-programs-row');
  // Finding the program by its name proves that the typed text was stored although the page was
  // reloaded without any saving step.
  await page.getByTestId('program-card-open').filter({ hasText: 'Сила' }).click();
  await button(page, '+ Добавить упражнение').click();
  await page.getByTestId('picker-search').fill('лежа штанги');
  await tap(page, 'picker-item-bi-bench-press');
  // Clearing the search must not lose the exercise that was picked under it; the program is
  // expected to hold both.
  await page.getByTestId('picker-search').fill('');
  await tap(page, 'picker-item-bi-squat');
  await expectAccessible(page);
  await page.getByTestId('picker-search').fill('Санки');
  await button(page, '+ Создать новое упражнение').click();
  // The new exercise has a name from the search but no section yet, so the first submit is refused
  // and the second, after the choice, goes through.
  await tap(page, 'ex-submit');
  await page.getByText('Выберите раздел').waitFor();
  await button(page.getByTestId('picker-create'), 'Кроссфит').click();
  await tap(page, 'ex-submit');

  // Counts from 0 in the order of picking: bench press, squat, then the new exercise.
  const entry = (at: number) => page.getByTestId('program-entry').nth(at);
  // Moves the squat above the bench press, so it becomes entry 0, which the next step opens.
  await button(entry(1), 'Переместить упражнение выше').click();
  await entry(0).getByText('Приседания со штангой').click();
  await page.getByTestId('wt-tile').first().click();
  // One repetition less turns the usual 3×10 into the 3×9 that is expected below.
  await tap(page, 'wt-reps-minus');
  await tap(page, 'wt-set-save');
  // A negative rest is refused. The 120 that replaces it becomes `120s`, while the exercises that
  // weren't touched keep `60s`.
  await page.getByLabel('Отдых, сек').fill('-5');
  await button(page, 'Сохранить').click();
  await page.getByText('Введите отдых в секундах').waitFor();
  await expectAccessible(page);
  await page.getByLabel('Отдых, сек').fill('120');
  await button(page, 'Сохранить').click();

  await button(page, '+ День').click();
  await button(page, 'Переименовать день').click();
  await page.getByLabel('Название дня').fill('Разминка');
  await page.keyboard.press('Enter');
  // The new day is moved before «День 1» and stays the open one, so the pull-ups added next belong
  // to it and come first in the result.
  await button(page, 'Переместить день выше').click();
  await button(page, '+ Добавить упражнение').click();
  await tap(page, 'picker-item-bi-pullup');
  await tap(page, 'picker-add-many');
  await expect
    .poll(entries)
    .toEqual([
      expect.stringMatching(/^Разминка: Подтягивания.* 3×10 60s$/),
      'День 1: Приседания со штангой 3×9 120s',
      'День 1: Жим штанги лёжа 3×10 60s',
      'День 1: Санки 3×10 60s',
    ]);
  await expectAccessible(page);

  await tap(page, 'program-editor-sale');
  await tap(page, 'program-sale-row');
  // An exact match, since the label's text could also be part of a longer label.
  const client = page.getByLabel('Клиент', { exact: true });
  await client.selectOption('Анна Смирнова');
  await page.getByText('Увидит только Анна Смирнова').waitFor();
  // Choosing no client again takes back the limit that the line above has just confirmed, so the
  // program is sold without being tied to Anna.
  await client.selectOption('Без привязки');
  // A price with a fraction is refused, while the space in «2 900» is ignored and 2900 is stored.
  await page.getByTestId('program-sale-price').fill('12,5');
  await button(page, 'Сохранить').click();
  await page.getByText('Укажите цену').waitFor();
  await expectAccessible(page);
  await page.getByTestId('program-sale-price').fill('2 900');
  await button(page, 'Сохранить').click();
  await expect.poll(rows('programs')).toMatchObject([{ name: 'Сила', on_sale: true, sale_price: '2900' }]);

  // The phone's back gesture takes the focus from no field.
  await button(page, 'Переименовать день').click();
  // No Enter follows this time, unlike at the first renaming, so going back has to store the name
  // by itself.
  await page.getByLabel('Название дня').fill('Разогрев');
  await goBack(page);
  await page.getByTestId('program-sale-tag').waitFor();
  await expect.poll(entries).toContainEqual(expect.stringMatching(/^Разогрев: /));
  await expectAccessible(page);
  await button(page, 'Удалить программу').click();
  await confirmWith(page, 'Удалить программу');
  await expect.poll(rows('programs')).toEqual([]);
});

it("from a client's card a template is given, replaced by a new program, and taken back", async () => {
  const { coach, rows, entries } = await coachWithClient();
  const page = await openAsCoach(app, { user: coach });
  // Gives the names of the programs that are assigned now. An assignment whose program no longer
  // exists would give undefined and fail the comparison.
  const given = async () => {
    const [programs, assignments] = await Promise.all([rows('programs')(), rows('client_program_assignments')()]);
    return assignments.map(({ program_id }) => programs.find(({ id }) => id === program_id)?.['name']);
  };
  await openClientCard(page);
  await tap(page, 'client-programs-assign');
  await tap(page, 'client-programs-template');
  const template = page.getByTestId('program-template').filter({ hasText: 'Сила 5 × 5' });
  await template.waitFor();
  await expectAccessible(page);
  await button(template, 'Взять').click();
  await tap(page, 'program-editor-assign');
  // Taking a template makes a program of the coach's own, which is why its name and its exercises
  // can be read from the coach's rows.
  await expect.poll(given).toEqual(['Сила 5 × 5']);
  expect((await entries()).at(-1)).toMatch(/^День Б: Становая тяга.* 1×5 180s$/);

  // Switches on own workouts from the program's section, and the client's row must show it.
  await tap(page, 'client-programs-enable-self');
  await expect.poll(rows('clients')).toMatchObject([{ self_workouts: true }]);

  await tap(page, 'client-program-replace');
  await tap(page, 'client-programs-new');
  // The new program has no exercises yet, so it can't be given to the client.
  expect(await page.getByTestId('program-editor-assign').isDisabled()).toBe(true);
  await button(page, '+ Добавить упражнение').click();
  await tap(page, 'picker-item-bi-squat');
  await tap(page, 'picker-add-many');
  await page.getByTestId('program-editor-name').fill('Для дома');
  await tap(page, 'program-editor-assign');
  // Exactly one name is expected: the new program takes the place of the template and isn't added
  // beside it.
  await expect.poll(given).toEqual(['Для дома']);

  await closeDialogs(page);
  await openProfile(page, 'profile-programs-row');
  await button(page.locator('.program-card', { hasText: 'Для дома' }), 'Удалить программу').click();
  // The warning counts the clients who have the program. Cancelling keeps it, so there is still an
  // assignment to take back from the card.
  await confirmWith(page, 'Отмена', 'назначена 1 клиенту');
  await openClientCard(page);
  await tap(page, 'client-program-unassign');
  // The program was given and not bought, so the client loses it; the bought one in the next
  // journey stays with her.
  await confirmWith(page, 'Забрать', 'пропадёт у клиента');
  await expect.poll(given).toEqual([]);
});

it('a program that was bought is only taken off sale and keeps a day, until it is refunded', async () => {
  app.expectErrors(/status of 500/);
  const { coach, anna, rows } = await coachWithClient();
  // These rows are written by hand without a `to…Row` function, so the ids have to be turned into
  // the database's form here.
  const id = toDbId(createId('p'));
  await storeRows(coach, 'programs', [
    { id, coach_id: coach.id, name: 'Масса', duration_weeks: 8, on_sale: true, sale_price: 900 },
  ]);
  await app.backend.sql(
    `insert into program_purchases (id, coach_id, client_id, program_id, program_name, price)
     values (gen_random_uuid(), $1, $2, $3, 'Масса', 900)`,
    [coach.id, toDbId(anna.id), id],
  );
  // Two days, so that one can be deleted and the other is then the last. The index in the list
  // becomes the position.
  const days = ['Ноги', 'Спина'].map((name, position) => ({
    id: toDbId(createId('d')),
    program_id: id,
    name,
    position,
  }));
  await storeRows(coach, 'program_days', days);
  await storeRows(coach, 'client_program_assignments', [
    { id: toDbId(createId('cpa')), coach_id: coach.id, client_id: toDbId(anna.id), program_id: id },
  ]);
  const page = await openAsCoach(app, { user: coach });
  await openProfile(page, 'profile-programs-row');
  await page.getByText('Масса').click();
  await button(page, 'Удалить день').click();
  // The purchase brings a warning with the buyer's name but doesn't prevent the deletion while
  // another day is left.
  await confirmWith(page, 'Удалить день', 'Программу купили: Анна Смирнова.');
  await page.getByRole('tab', { name: 'Ноги' }).waitFor({ state: 'detached' });
  await button(page, 'Удалить день').click();
  // With one day left the dialog only informs, and the day must still be there afterwards.
  await confirmWith(page, 'Понятно', 'единственный день');
  await page.getByRole('tab', { name: 'Спина' }).waitFor();
  await button(page, 'Назад: Программы').click();
  await button(page, 'Удалить программу').click();
  await confirmWith(page, 'Снять с продажи', 'уже куплена — 1 клиент.');
  // A bought program can't be deleted, so its row stays with the price it had and is merely off
  // sale.
  await expect.poll(rows('programs')).toMatchObject([{ on_sale: false, sale_price: '900' }]);

  await openClientCard(page);
  await tap(page, 'client-program-unassign');
  // Taking back the assignment doesn't undo the purchase, so the refund is still open for the
  // steps below.
  await confirmWith(page, 'Забрать', 'останется у клиента');
  // `times: 1` makes the first refund alone fail; the second request reaches the backend.
  await page.route('**/rpc/refund_program_purchase', (route) => route.fulfill({ status: 500 }), { times: 1 });
  // The same two taps are made twice: first they must end in the error, then in an empty list of
  // programs.
  for (const outcome of ['client-program-refund-error', 'client-programs-empty']) {
    await tap(page, 'client-program-refund');
    await confirmWith(page, 'Вернуть', 'вернутся на его счёт');
    // Waits for the element before it scrolls, so this is also the check that the outcome has
    // come.
    await page.getByTestId(outcome).scrollIntoViewIfNeeded();
    await app.screenshot(page, outcome);
  }
  // The purchase isn't removed by the refund; its row stays and changes its status.
  expect(await rows('program_purchases')()).toMatchObject([{ status: 'refunded' }]);
});
