/*
 * Plays out what happens when two devices of one coach change the same data, often while one of
 * them is offline. Each test opens both devices on one stored document, lets them edit apart,
 * brings them together and looks at what the server and the pages agree on. Edits to different
 * records must all survive, the later of two edits to one field wins, and clashes that cannot be
 * merged are told to the coach. Clocks are moved on purpose, since the time of an edit decides the
 * outcome. The helpers at the end make the edits through the application's own actions.
 */
import type { Page } from 'playwright-core';
import { describe, expect, test } from 'vitest';
import { createId } from '@/core/ids/createId';
import type { AppState } from '@/model/records/appState';
import { aClient, aGrant, aPayment, aSession, aSet, aState } from '@/model/testing/samples';
import { AT, household, joined } from '../../backend/tests/sync/everySlice';
import { LINE_IS_DOWN } from '../support/line';
import { button, goTo, tap, watchForToast } from '../support/screen';
import { openProfile } from '../support/settings';
import { allSaved, documentOf, loadWorkbench } from '../support/workbench';
import { noteTexts, setUpSaving, shown, startOffline, trySaving, writeNote } from './coachAtWork';
import { FORMS } from './deviceStorage';
import { DAY_MS, HOUR_MS, timePassesOnServer } from './serverClock';

const { app, atWork, blankDevice, coachWith, deviceOf, agreed } = setUpSaving();

describe.each(FORMS)('with the copy as %s', (form) => {
  test.each(['starts anew twice', 'stays open'])(
    'a tablet that %s without a network for a day keeps its edits and those of the phone',
    async (tabletDoes) => {
      // A read that is being repeated when the line returns still carries yesterday's token.
      app.expectErrors(LINE_IS_DOWN, /status of 401/);
      const document = joined(household()(9));
      const { coach, start, ...tablet } = await atWork(form, document);
      // Either only tries to save in the page that stays open, or starts the application again
      // from its offline copy. It runs once after the line is cut and once more the next day.
      const restartTablet = () => (tabletDoes === 'stays open' ? trySaving(tablet.page) : startOffline(tablet));
      // From here until the line comes back, all the tablet's work stays on the device.
      tablet.line.cut();
      await restartTablet();
      // The number of repetitions marks the device: 11 for the tablet, 22 for the phone.
      await holdSession(tablet.page, start, '08:00', 11);
      await tablet.page.evaluate((id) => workbench.actions.deletePayment(id), start.payments[0]?.id ?? '');
      await writeNote(tablet.page, 'утром на планшете');
      // An edit that is taken back is no edit: it must not undo the phone's.
      await tablet.page.evaluate(() => {
        const { store, actions } = workbench;
        for (const card of store.getState().clients) {
          actions.updateClient({ ...card, phone: '+70000000000' });
          actions.updateClient(card);
        }
      });

      // Opened only now, the phone starts from the server's document and knows nothing of the
      // tablet's morning.
      const phone = await deviceOf(coach);
      await holdSession(phone.page, start, '12:00', 22);
      await writeNote(phone.page, 'днём на телефоне');
      await phone.page.evaluate(
        (payment) => {
          const { store, actions } = workbench;
          // The same field that the tablet changed and put back, so the phone's number has to be
          // the one that stays.
          for (const card of store.getState().clients) actions.updateClient({ ...card, phone: '+79990001122' });
          actions.addPayment(payment);
        },
        aPayment({ id: createId('pay'), clientId: start.clients[0]?.id ?? '', amount: 777, createdAt: AT }),
      );
      await allSaved(phone.page);
      // Nothing is left to the phone's page after this; its work reaches the tablet through the
      // server alone.
      await phone.page.close();

      // The server moves first, so that Date.now() in the next line already includes the day and
      // both clocks show the same moment.
      timePassesOnServer(DAY_MS);
      await tablet.page.clock.setSystemTime(Date.now());
      await restartTablet();
      await writeNote(tablet.page, 'назавтра на планшете');
      await tablet.line.comeBack(tablet.page);
      await shown(tablet.page, 'offline-plaque').waitFor({ state: 'hidden' });
      await allSaved(tablet.page);

      // A page learns of the other device's work when it loads.
      if (tabletDoes === 'stays open') await loadWorkbench(tablet.page);
      const stored = await agreed(coach, tablet.page);
      expect(noteTexts(stored)).toEqual(['днём на телефоне', 'назавтра на планшете', 'утром на планшете']);
      // Arrays have to match in length too, so the single payment of 777 shows both that the
      // tablet's deletion held and that the phone's payment arrived. Two held sessions, one from
      // each device, account for the two more contract events and the two more sets.
      expect(stored).toMatchObject({
        clients: [{ phone: '+79990001122' }],
        payments: [{ amount: 777 }],
        activeContracts: [{ sessionsLeft: 7 }],
        contractEvents: { length: start.contractEvents.length + 2 },
        workoutSets: { length: start.workoutSets.length + 2 },
      });
      const held = stored.sessions.filter(({ date, status }) => date === '2026-03-05' && status === 'done');
      expect(held.map(({ time }) => time).sort()).toEqual(['08:00', '12:00']);
      // The sets must be in the tablet's own document as well, one from each device.
      expect((await documentOf(tablet.page)).workoutSets.filter(({ reps }) => reps === 11 || reps === 22)).toHaveLength(
        2,
      );
    },
  );
});

test('a phone that has slept since the morning leaves what the laptop wrote at noon, and says so', async () => {
  app.expectErrors(LINE_IS_DOWN);
  const coach = await coachWith(joined(household()(1)));
  const { page, line } = await blankDevice(coach);
  // Set before the application loads, so that the morning's edit is stamped nine hours before the
  // laptop's.
  await page.clock.setSystemTime(Date.now() - 9 * HOUR_MS);
  await allSaved(await loadWorkbench(page));
  line.cut();
  await setGoal(page, 'утро');
  const laptop = await deviceOf(coach);
  // Made later but saved first. The phone's goal reaches the server second, and has to lose by its
  // time and not win by its arrival.
  await setGoal(laptop.page, 'полдень');
  await allSaved(laptop.page);

  await page.clock.setSystemTime(Date.now());
  // Watching has to begin before the line returns, or the toast could be missed.
  const toastSeen = await watchForToast(page, /^Оставлена более поздняя правка с другого устройства · /);
  await line.comeBack(page);
  await toastSeen();
  expect(await agreed(coach, page)).toMatchObject({ clients: [{ goal: 'полдень' }] });
});

test('an hour and a discount that phone and laptop have both given away are told when the phone is back', async () => {
  app.expectErrors(LINE_IS_DOWN);
  const [first, second] = [
    aClient({ id: createId('c'), name: 'Игорь' }),
    aClient({ id: createId('c'), name: 'Ирина' }),
  ];
  const discount = aGrant({ id: createId('rg'), clientId: first.id, reward: 'discount', percent: 10 });
  const coach = await coachWith(joined(aState({ clients: [first, second], rewardGrants: [discount] })));
  const phone = await blankDevice(coach);
  // Twenty seconds behind, the phone's booking and sale count as earlier than those of the laptop.
  await phone.page.clock.setSystemTime(Date.now() - 20_000);
  await allSaved(await loadWorkbench(phone.page));
  // The same date and hour for whichever client is given, so two calls with different clients
  // collide.
  const book = (page: Page, clientId: string) =>
    page.evaluate(
      (session) => workbench.actions.addSession(session),
      aSession({ id: createId('se'), clientId, date: '2030-12-31', time: '10:00' }),
    );
  // Both devices sell to the first client, who has one discount of 10%, so each uses up the same
  // grant.
  const sell = (page: Page) =>
    page.evaluate((clientId) => {
      const terms = { service: null, variant: null, sessions: 8, price: 1000, expiryDays: null } as const;
      workbench.actions.issueContract(clientId, { ...terms, sessionType: 'personal' });
    }, first.id);
  phone.line.cut();
  await book(phone.page, first.id);
  await sell(phone.page);
  const laptop = await deviceOf(coach);
  await book(laptop.page, second.id);
  await sell(laptop.page);
  await allSaved(laptop.page);

  await phone.page.clock.setSystemTime(Date.now());
  // The notice names both sides: Игорь was booked offline on the phone, Ирина meanwhile on the
  // laptop.
  const notice = phone.page.getByText('Записано без сети: Игорь, 31 декабря 10:00. В это время: Ирина.');
  // A save that was failing at this moment would wait for its next turn.
  await expect.poll(() => phone.line.comeBack(phone.page).then(() => notice.count()), { interval: 500 }).toBe(1);
  await app.screenshot(phone.page, 'saving-hour-given-twice');
  // The two messages are shown in turn: the one about the discount is awaited after the calendar
  // has been opened from the first.
  await button(phone.page, 'Открыть календарь').click();
  await phone.page.locator('[data-screen="calendar"]').waitFor();
  await phone.page.getByText(/^Игорь: скидка 10% на блок — сразу в пакетах/).waitFor();
  await app.screenshot(phone.page, 'saving-discount-given-twice');
  await button(phone.page, 'Открыть карточку').click();
  await phone.page.getByRole('heading', { name: 'Игорь' }).waitFor();
});

test('a laptop that stays open shows what the phone has saved, but not under a form, and stays where it was', async () => {
  const coach = await coachWith(joined(household()(1)));
  const [{ page }, phone] = [await deviceOf(coach), await deviceOf(coach)];
  // Skips the client whom the form is about to add, so it reads the household's own client before
  // and after.
  const goal = async () => (await documentOf(page)).clients.find(({ name }) => name !== 'Мария')?.goal;
  // Stands in for the coach returning to the tab, which makes the page ask the server for news.
  const comeToFront = () => page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
  await goTo(page, 'Клиенты');
  await tap(page, 'clients-add-btn');
  await page.getByLabel('Имя клиента').fill('Мария');
  await setGoal(phone.page, 'марафон');
  await allSaved(phone.page);
  // The wait is set up before the event that causes the request, so a quick answer is not missed.
  const polled = page.waitForResponse(/read_digests/);
  await comeToFront();
  await polled;
  // Nothing visible marks an update that is held back, so the page gets time to show the goal
  // wrongly before the check that it has not.
  await page.waitForTimeout(1500);
  expect([await goal(), await page.getByLabel('Имя клиента').inputValue()]).toEqual(['', 'Мария']);
  await button(page.getByRole('dialog'), 'Добавить клиента').click();
  // Once the form is submitted, the update that was waiting comes through.
  await expect.poll(goal).toBe('марафон');
  expect(await agreed(coach, page)).toMatchObject({ clients: { length: 2 } });
  await button(page.getByRole('dialog'), 'Закрыть').click();

  await page.getByRole('dialog').waitFor({ state: 'detached' });
  await goTo(page, 'Сегодня');
  // A screen opens at its top.
  await page.getByTestId('dashboard-page').waitFor();
  // Scrolls and reads the position in one step, and repeats until the page is tall enough to stay
  // at 300.
  await expect.poll(() => page.evaluate(() => [window.scrollTo(0, 300), window.scrollY][1])).toBe(300);
  await setGoal(phone.page, 'ультрамарафон');
  await allSaved(phone.page);
  await comeToFront();
  await expect.poll(goal).toBe('ультрамарафон');
  // The new goal has arrived by now, so the position shows that the update did not throw the
  // screen back to its top.
  expect(await page.evaluate(() => window.scrollY)).toBe(300);

  // An own workout is stored as one value, so the laptop has to know the phone's set before it adds one.
  await openProfile(page, 'profile-own-workouts-row');
  await button(page, 'История').click();
  await tap(page, 'coach-workout-row');
  await button(page, 'Продолжить тренировку').click();
  await page.getByTestId('wt-conduct').waitFor();
  await addOwnSet(phone.page, 1);
  await allSaved(phone.page);
  await comeToFront();
  // The laptop must hold the phone's set before adding its own. Otherwise it would write the
  // workout with two sets instead of three and the phone's would be gone.
  await expect.poll(async () => (await documentOf(page)).coachWorkouts[0]?.sets.length).toBe(2);
  await addOwnSet(page, 2);
  expect(await agreed(coach, page)).toMatchObject({ coachWorkouts: [{ sets: { length: 3 } }] });
});

function addOwnSet(page: Page, setIndex: number): Promise<void> {
  return page.evaluate(
    (payload) => {
      // Takes the first own workout from the page's state, as the device knows it at that moment.
      const [own] = workbench.store.getState().coachWorkouts;
      const set = { ...payload, sessionId: own?.id ?? '' };
      workbench.actions.dispatchCoachWorkoutAction(set.sessionId, { type: 'ADD_WORKOUT_SET', payload: set });
    },
    aSet({ id: createId('ws'), setIndex }),
  );
}

function setGoal(page: Page, goal: string): Promise<void> {
  return page.evaluate((goal) => {
    // Sets the goal on each client card that the page holds, which in the tests with one client is
    // a single edit.
    for (const card of workbench.store.getState().clients) workbench.actions.updateClient({ ...card, goal });
  }, goal);
}

/** A session with one set, charged to the client's package. */
async function holdSession(page: Page, start: AppState, time: string, reps: number): Promise<void> {
  // Records are copied from the starting document under new ids, so the two devices never write
  // the same session, set or execution.
  const session = aSession({ ...start.sessions[0], id: createId('se'), date: '2026-03-05', time, status: 'planned' });
  const set = aSet({ ...start.workoutSets[0], id: createId('ws'), sessionId: session.id, reps });
  const execution = start.exerciseExecutions.map((one) => ({ ...one, id: createId('ee'), sessionId: session.id }));
  await page.evaluate(
    ({ session, execution, set }) => {
      const { actions } = workbench;
      actions.addSession(session);
      for (const one of execution) actions.addExerciseExecution(one);
      actions.addWorkoutSet(set);
      // The session is added as planned and marked done only after its exercises and its set are
      // there, so it goes through the step that charges the package.
      actions.updateSession({ ...session, status: 'done' });
    },
    { session, execution, set },
  );
}
