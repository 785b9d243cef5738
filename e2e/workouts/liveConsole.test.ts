/*
 * Drives the workout console through whole sessions in a browser and compares what the page shows
 * with what the server holds. Each test asks `gym` for a coach with stored records, opens a page
 * at 10:55 and works through the console's buttons. Screen texts are polled, and the server is
 * read through a separate device, so saving in the background has time to arrive. The sets of the
 * last workout, 60 × 10, 65 × 8 and 65 × 8 for the squats, serve as the plan behind many of the
 * expected numbers.
 */
import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { createId } from '@/core/ids/createId';
import { toDbId } from '@/core/ids/dbIds';
import type { ExerciseExecution } from '@/model/records/workout';
import { aContract, anEntry, anExecution, aProgram, aSession, aSet } from '@/model/testing/samples';
import { toExerciseExecutionRow, toWorkoutSetRow } from '@/persistence/rows/workoutRows';
import { firstSave } from '../support/coach';
import { keepForOffline } from '../support/offline';
import { storeRows } from '../support/rows';
import { button, expectAccessible, tap } from '../support/screen';
import {
  card,
  expectText,
  expectTiles,
  finishEarly,
  openWorkout,
  PRESS,
  panelOf,
  SQUAT,
  setUpGym,
  startLikeLastTime,
} from './gym';

const { app, gym } = setUpGym();

it('goes on without a network after the page was killed, and nothing is lost or doubled', async () => {
  app.expectErrors(/ERR_INTERNET_DISCONNECTED|ERR_FAILED|Failed to fetch/);
  const { open, today, storedSets, onServer } = await gym();
  const first = await open();
  // The context outlives its pages. What the first page stored is there for the second, as on a
  // phone where only the application was killed.
  const device = first.context();
  await firstSave(first);
  // Has to be finished before the network goes, since the second page is loaded without one.
  await keepForOffline(first);
  await startLikeLastTime(first, today);
  await tap(first, 'wt-set-done');
  // This set is known to be on the server before the network goes. The later sets exist only on
  // the device until it returns.
  await expect.poll(storedSets).toEqual(['bi-squat 60 × 10']);
  await device.setOffline(true);
  // The second set is planned as 65 × 8, so one tap on plus makes it 65 × 9, the record that the
  // tile shows below.
  await tap(first, 'wt-panel-reps-plus');
  await tap(first, 'wt-set-done');
  await expectText(first.getByTestId('wt-panel-sub')).toContain('Подход 3 из 3');
  await tap(first, 'wt-conduct-plan-name-add');
  await first.keyboard.type('Ноги');
  // Closed straight after the last key, without leaving the field, so the name has to be kept
  // while it is typed.
  await first.close();

  const page = await device.newPage();
  await page.goto('/');
  await openWorkout(page, today);
  await expectTiles(page, SQUAT).toEqual([
    '60 кг, 10 повторов, сделан',
    '65 кг, 9 повторов, сделан, ★ рекорд',
    '65 кг, 8 повторов, сейчас',
  ]);
  await expectText(page.getByTestId('wt-conduct-plan-name')).toBe('Ноги');
  await app.screenshot(page, 'workout-offline');
  await tap(page, 'wt-set-done');
  await panelOf(page, PRESS).waitFor();
  await finishEarly(page);
  // The device itself takes one session off the 8 while it is still offline.
  await expectText(page.getByTestId('summary-sessions-left')).toBe('Осталось занятий: 7');

  await device.setOffline(false);
  await expect.poll(async () => (await onServer()).activeContracts[0]?.sessionsLeft).toBe(7);
  // The full list in its order is the proof: a lost set would shorten it, and one sent twice would
  // lengthen it.
  await expect.poll(storedSets).toEqual(['bi-squat 60 × 10', 'bi-squat 65 × 9', 'bi-squat 65 × 8']);
  // The worker first fetches the whole application.
}, 180_000);

it("shows what the client marks meanwhile, and keeps the coach's changes to it", async () => {
  const entry = anEntry({ id: createId('pe'), exerciseId: 'bi-leg-curl', sets: 2, weight: 30 });
  const day = { id: createId('d'), name: 'День A', exercises: [entry] };
  const program = aProgram({ id: createId('p'), days: [day] });
  const evening = aSession({ id: createId('se'), time: '19:00', programId: program.id, dayId: day.id });
  // `gym` makes the client's id itself, so the evening session can get it only inside this
  // callback.
  const { open, coach, maria, today, storedSets, onServer } = await gym(({ sessions, clients }) => ({
    programs: [program],
    sessions: [...sessions, { ...evening, clientId: clients[0]?.id ?? '' }],
  }));
  const client = await app.backend.signUp('client');
  await app.backend.sql(
    `insert into client_accounts (user_id, coach_id, client_id, self_name) values ($1, $2, $3, 'Мария')`,
    [client.id, coach.id, toDbId(maria.id)],
  );
  await app.backend.sql('update clients set client_edit_exercises = true, client_edit_sets = true');
  const page = await open();
  await startLikeLastTime(page, today);

  // `addRow` and `mark` read this variable when they are called, so assigning it anew further down
  // moves all later rows to the evening session.
  let byClient = { sessionId: today.id, recordedBy: 'client' } as const;
  // The plan's three exercises have the indexes 0 to 2, so 5 puts an added one behind them unless
  // the fields say otherwise.
  const addRow = (fields: Partial<ExerciseExecution>) =>
    storeRows(client, 'exercise_executions', [
      toExerciseExecutionRow(anExecution({ id: createId('ee'), ...byClient, exerciseIndex: 5, ...fields }), coach.id),
    ]);
  // Each mark carries a plan of 60 × 10. With 8 repetitions the tile names the plan as well, with
  // 10 it doesn't.
  const mark = (exerciseId: string, reps: number) => {
    const set = aSet({
      id: createId('ws'),
      ...byClient,
      exerciseId,
      reps,
      weight: 60,
      plannedReps: 10,
      plannedWeight: 60,
    });
    return storeRows(client, 'workout_sets', [toWorkoutSetRow(set, coach.id)]);
  };
  // A set more for the squats is an edit of the plan, not a second card.
  await addRow({ exerciseId: 'bi-squat', plan: { sets: [{ reps: 10 }] } });
  await mark('bi-squat', 8);
  await addRow({ exerciseId: 'bi-bench-press' });
  await mark('bi-bench-press', 10);
  await expectTiles(page, 'Жим штанги лёжа').toEqual(['60 кг, 10 повторов, сделан, клиент']);
  await expectTiles(page, SQUAT).toContain('60 кг, 8 повторов, сделан, клиент · план 60 кг × 10');
  expect(await card(page, SQUAT).count()).toBe(1);
  await app.screenshot(page, 'workout-client-marks');

  await tap(card(page, 'Жим штанги лёжа'), 'wt-exercise-note');
  await page.getByTestId('wt-exercise-note-input').fill('Хват шире');
  await tap(page, 'wt-exercise-note-save');
  await card(page, SQUAT).getByTestId('wt-tile').first().click();
  await tap(page, 'wt-panel-reps-plus');
  await tap(page, 'wt-panel-save');
  // One tap on plus turns the client's 8 repetitions into 9. Sorting leaves the order of
  // completion out of the comparison.
  await expect.poll(async () => (await storedSets()).sort()).toEqual(['bi-bench-press 60 × 10', 'bi-squat 60 × 9']);
  await expect.poll(async () => (await onServer()).exerciseExecutions.map(({ note }) => note)).toContain('Хват шире');

  // A later mark proves that a pull has come and gone.
  await mark('bi-leg-press', 10);
  await expectTiles(page, PRESS).toContain('60 кг, 10 повторов, сделан, клиент');
  await expectText(page.getByTestId('wt-exercise-note-text')).toBe('Хват шире');
  // The whole label has to match, so it also shows that the tile no longer says «клиент» once the
  // coach has changed the set.
  await expectTiles(page, SQUAT).toContain('60 кг, 9 повторов, сделан');

  // In the evening she begins before he has planned anything: the program day becomes the plan, and what she has added
  // at home comes after it.
  byClient = { ...byClient, sessionId: evening.id };
  await addRow({ exerciseId: 'bi-lunge', exerciseIndex: 1, plan: { sets: [{ reps: 10 }] } });
  await addRow({ exerciseId: 'bi-leg-curl' });
  await mark('bi-leg-curl', 7);
  await page.reload();
  await openWorkout(page, evening);
  // The 30 kg come from the program's entry, while the client's marks carry 60.
  await expectTiles(page, 'Сгибание ног лёжа').toContain('30 кг, 10 повторов, сейчас');
  // The field offers the planned 10 repetitions, not the 7 that the client has just marked.
  expect(await page.getByTestId('wt-panel-reps').inputValue()).toBe('10');
});

it('two clients in one hour: a copy of the plan, one finish, and on to the other with a choice of package', async () => {
  // A second package for the same client is what makes finishing her workout ask which one to
  // charge.
  const { open, today, olegs, storedSets, onServer } = await gym(({ activeContracts, clients }) => ({
    activeContracts: [
      ...activeContracts,
      aContract({
        id: createId('ac'),
        clientId: clients[0]?.id ?? '',
        variantName: 'Онлайн',
        sessionTypeSnapshot: 'online',
      }),
    ],
  }));
  const page = await open();
  await openWorkout(page, today);
  await tap(page, 'psb-skip-btn');
  await tap(page, 'wt-source-previous');
  await page.getByTestId('wt-slot-option').filter({ hasText: 'Олег' }).click();
  await page.getByTestId('wt-empty').waitFor();
  await tap(page, 'wt-copy-open');
  // The name and «в этот час» stand in neighbouring elements, so their texts run together here.
  await expectText(page.getByTestId('wt-copy-client')).toBe('Мария Лебедевав этот час');
  await tap(page, 'wt-copy-client');
  await expectAccessible(page);
  await page.getByTestId('wt-copy-session').first().click();
  await expectText(page.getByTestId('wt-source-note')).toBe(
    'Копия: Мария Лебедева, 5 марта. Вес — как в той тренировке.',
  );
  await tap(page, 'wt-start-btn');
  // One set only, then an early finish: this is the single `bi-squat 60 × 10` expected for him at
  // the end.
  await tap(page, 'wt-set-done');
  await finishEarly(page);
  await expectText(page.getByTestId('summary-client-name')).toBe('Олег Белов');
  await app.screenshot(page, 'workout-summary-plain');

  await tap(page, 'summary-next-session-btn');
  await expectText(page.getByTestId('wt-create')).toContain('Мария Лебедева · 5 марта · 11:00');
  await tap(page, 'wt-start-btn');
  await finishEarly(page);
  await page.getByTestId('finish-contract-select').selectOption({ label: 'Онлайн · 10 ост. · Мария Лебедева' });
  await expectAccessible(page);
  await app.screenshot(page, 'workout-block-choice');
  // Looked up inside the dialog, so a button of the same name elsewhere on the page can't be
  // meant.
  await button(page.getByRole('dialog', { name: 'Выберите блок для списания' }), 'Завершить тренировку').click();
  await page.getByTestId('pws-day-summary').waitFor();

  const left = async () => (await onServer()).activeContracts.map(({ sessionsLeft }) => sessionsLeft).sort();
  // The chosen package goes from 10 to 9 and the other keeps its 8. Charging the wrong one would
  // leave 10 and 7. The default sort compares as text, which is right for these single digits.
  await expect.poll(left).toEqual([8, 9]);
  expect(await storedSets(olegs)).toEqual(['bi-squat 60 × 10']);
});

it('a program day with its own rest, a reminder and a setup; then the held workout is corrected', async () => {
  const day = {
    id: createId('d'),
    name: 'День A',
    exercises: [anEntry({ id: createId('pe'), exerciseId: 'bi-bench-press', sets: 2, weight: 40, restSec: 120 })],
  };
  const program = aProgram({ id: createId('p'), days: [day] });
  // Only planned sessions get the program day; the held one has the status `done` and stays as it
  // was.
  const { open, today, storedSets, onServer } = await gym(({ sessions }) => ({
    programs: [program],
    sessions: sessions.map((one) =>
      one.status === 'planned' ? { ...one, programId: program.id, dayId: day.id } : one,
    ),
  }));
  const page = await open({ device: 'desktop', theme: 'soft-mint' });
  await openWorkout(page, today);
  await tap(page, 'psb-start-btn');
  await expectTiles(page, 'Жим штанги лёжа').toEqual(Array(2).fill('40 кг, 10 повторов, дальше'));
  await tap(page, 'wt-start-btn');

  // The second click of a double one lands on the next set's button.
  await page.getByTestId('wt-set-done').dblclick({ delay: 20 });
  // The entry's rest of 120 seconds starts at 2:00, and the pattern allows for the seconds that
  // pass before the look.
  await expectText(page.getByTestId('wt-rest-time')).toMatch(/^(2:00|1:\d\d)$/);
  await tap(page, 'wt-setup-line');
  await button(page, '+ Седло').click();
  // Typed without naming a field, so it relies on the focus being in the new setting after the
  // click.
  await page.keyboard.type('4');
  await page.keyboard.press('Enter');
  await expectText(page.getByTestId('wt-setup-value')).toBe('Седло 4');
  await tap(page, 'wt-header-menu');
  await tap(page, 'wt-header-remind-exercise');
  await page.getByTestId('wfs-reminder-input').fill('Лопатки свести\nЛокти ниже');
  await tap(page, 'wfs-reminder-save');
  await expectText(page.getByTestId('wt-reminder-new')).toBe('Лопатки свести Локти нижек следующему разу');
  // `expectText` turns the line break into a space, so the break itself is checked on the raw
  // text.
  expect(await page.getByTestId('wt-reminder-edit').innerText()).toBe('Лопатки свести\nЛокти ниже');
  await expectAccessible(page);
  await app.screenshot(page, 'workout-wide');
  await tap(page, 'wt-set-done');
  await tap(page, 'wt-finish-btn');
  await tap(page, 'summary-ok-btn');

  await page.getByTestId(`day-row-${today.id}`).getByRole('button', { name: 'Отчёт' }).click();
  await button(page, 'Изменить').click();
  // The last tile is the second set. After its deletion the panel stands at the first, whose
  // weight then goes from 40 to 41.
  await page.getByTestId('wt-tile').last().click();
  await tap(page, 'wt-panel-delete');
  await tap(page, 'confirm-modal-confirm-btn');
  await expectText(page.getByTestId('wt-panel-sub')).toBe('Подход 1 из 2');
  await tap(page, 'wt-panel-weight-plus');
  await tap(page, 'wt-panel-save');
  await tap(page, 'wt-edit-done-btn');
  await page.getByTestId('wt-conduct').waitFor({ state: 'detached' });
  await expect.poll(storedSets).toEqual(['bi-bench-press 41 × 10']);
  // Finishing took one session off the 8, and the correction afterwards took no other.
  expect((await onServer()).activeContracts[0]?.sessionsLeft).toBe(7);
});

/** Gives a function that names the parts which React has drawn anew since: it keeps an element's properties on it. */
async function watchRedraws(page: Page) {
  const watcher = await page.evaluateHandle(() => {
    // React keeps an element's current properties under a key that begins with `__reactProps` and
    // ends differently on each load, so it is found by its beginning.
    const propsOf = (element: Element) => Object.entries(element).find(([key]) => key.startsWith('__reactProps'))?.[1];
    const before = new Map([...document.querySelectorAll('body *')].map((element) => [element, propsOf(element)]));
    // The heading of a card wins over the names of the larger areas, which are tried in this
    // order. An element outside them all gives an empty list, which `flatMap` drops.
    const partOf = (element: Element) =>
      element.closest('.wt-card')?.querySelector('h2')?.textContent ??
      ['wt-rest', 'wt-conduct', 'home-blocks'].find((name) => element.closest(`.${name}`)) ??
      [];
    // Properties are compared by identity, since a new drawing brings a new object even with equal
    // values. Elements that were added after the snapshot are not in the map and are not reported.
    return () => [
      ...new Set([...before].flatMap(([element, props]) => (propsOf(element) === props ? [] : partOf(element)))),
    ];
  });
  return () => watcher.evaluate((redrawn) => redrawn().sort());
}

it('a mark redraws one card, and the seconds and an empty pull redraw only the timer', async () => {
  const { open, today, storedSets, onServer } = await gym();
  const page = await open();
  await firstSave(page);
  await startLikeLastTime(page, today);
  const sinceMark = await watchRedraws(page);
  await tap(page, 'wt-set-done');
  // Waits until the server has the set, so redraws during the saving count as well.
  await expect.poll(storedSets).toHaveLength(1);
  // The other two exercises are missing from the list, which shows that their cards were left
  // alone.
  expect(await sinceMark()).toEqual(['wt-conduct', SQUAT]);

  const sinceRest = await watchRedraws(page);
  const pull = () => page.waitForResponse((answer) => /workout_sets\?.*recorded_by/.test(answer.url()));
  await pull();
  // The first answer may belong to a request from before the snapshot. Waiting for another also
  // gives the page time to take in the first.
  await pull();
  expect(await sinceRest()).toEqual(['wt-rest']);

  // The next mark ends the rest, and its length stays with the set before it. A key that is held marks one set only.
  await page.getByTestId('wt-set-done').focus();
  // Pressing again without a release in between is sent as a repeat of a held key.
  for (let repeat = 0; repeat < 3; repeat++) await page.keyboard.down('Enter');
  await page.keyboard.up('Enter');
  await expect.poll(storedSets).toHaveLength(2);
  const marks = (await onServer()).workoutSets.filter(({ sessionId }) => toDbId(sessionId) === toDbId(today.id));
  // Only the first set has a rest behind it that has ended; the second has just begun its own. The
  // sets of the workout held on 2 March are filtered out above.
  expect(marks.filter(({ restActual }) => restActual).map(({ setIndex }) => setIndex)).toEqual([0]);
});
