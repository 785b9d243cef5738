/*
 * Checks the coach's home screen on a fixed day: its figures, tasks and notes, the arrangement of
 * its blocks and the welcome of a new coach. Three of the tests start from one prepared working
 * day, whose rows are stored before the page opens and whose clock is set by hand, so that sums,
 * countdowns and dates can be compared exactly. The last test begins with a coach who has no
 * records. Helpers here return a polling expectation, so a matcher has to be called on them and
 * awaited.
 */
import type { Locator } from 'playwright-core';
import { expect, it } from 'vitest';
import { createId } from '@/core/ids/createId';
import { toDbId } from '@/core/ids/dbIds';
import type { Row } from '@/core/rest/selectAll';
import { aClient, aContract, anEvent, aPayment, aSession } from '@/model/testing/samples';
import { toClientRow } from '@/persistence/rows/clientRows';
import { toContractEventRow, toContractRow } from '@/persistence/rows/contractRows';
import { toPaymentRow } from '@/persistence/rows/paymentRows';
import { toSessionRow } from '@/persistence/rows/sessionRows';
import { APPEARANCE_STORAGE_KEY } from '@/ui/theme/appearanceOverrides';
import { closeDialogs, fillNewClient } from './support/clients';
import { openAsCoach, returningVisit, settledCoach } from './support/coach';
import { setUpJourneys } from './support/journeys';
import { storeRows } from './support/rows';
import { button, goBack, goTo } from './support/screen';

const journeys = setUpJourneys();

/**
 * Has to equal the key the app writes: the null expected after a reset would also come from a key
 * that nobody uses.
 */
const LAYOUT_KEY = 'kestrova:dashboard-layout:v1';

/**
 * Line breaks and non-breaking spaces both match \s and become one plain space, so an amount can
 * be written here as '5 000 ₽'.
 */
const textOf = async (locator: Locator) => (await locator.innerText()).replace(/\s+/g, ' ');
const expectText = (locator: Locator) => expect.poll(() => textOf(locator));

/** Thursday, 5 March 2026, 10:35. Anna has 7 of 10 sessions left at 2000 ₽ each, and has paid 15 000 of 20 000 ₽. */
async function openWorkingDay() {
  const coach = await settledCoach(journeys.backend);
  const anna = aClient({ id: createId('c') });
  const oleg = aClient({ id: createId('c'), name: 'Олег Белов' });
  // Seven left of ten agrees with the three held sessions below; the figures of the first test
  // rest on this.
  const contract = aContract({ id: createId('ac'), clientId: anna.id, sessionsLeft: 7 });
  const ofAnna = (date: string, time: string) =>
    aSession({ id: createId('se'), clientId: anna.id, date, time, status: 'done', contractId: contract.id });
  const morning = ofAnna('2026-03-05', '09:00');
  // One session falls in February and two in March, so the month earns 2 × 2000 and the day 1 ×
  // 2000.
  const held = [ofAnna('2026-02-27', '09:00'), ofAnna('2026-03-02', '09:00'), morning];
  // An hour and a half from 11:00 gives the 12:30 shown in the row. Oleg has no contract, hence
  // «без пакета».
  const next = aSession({ id: createId('se'), clientId: oleg.id, time: '11:00', durationHours: 1.5 });
  // The cancelled session must not be counted anywhere. The one on 9 March adds to the month's
  // plan but not to the day's.
  const others = [
    aSession({ id: createId('se'), clientId: oleg.id, time: '18:00', status: 'cancelled' }),
    aSession({ id: createId('se'), clientId: anna.id, date: '2026-03-09' }),
  ];
  const paid = (amount: number, paidAt: string) =>
    aPayment({ id: createId('pay'), clientId: anna.id, contractId: contract.id, amount, paidAt });
  // Ties the held sessions to the contract they were charged to. When one is deleted, the package
  // is expected to get that session back.
  const charges = held.map(({ id }) => anEvent({ id: createId('ce'), contractId: contract.id, sessionId: id }));

  const rowsOf = <T>(records: readonly T[], toRow: (record: T, coachId: string) => Row) =>
    records.map((record) => toRow(record, coach.id));
  // Clients go in first, then contracts, sessions, events and payments, so that a row is stored
  // after those whose ids it carries.
  await storeRows(coach, 'clients', rowsOf([anna, oleg], toClientRow));
  await storeRows(coach, 'active_contracts', rowsOf([contract], toContractRow));
  await storeRows(coach, 'sessions', rowsOf([...others, next, ...held], toSessionRow));
  await storeRows(coach, 'contract_events', rowsOf(charges, toContractEventRow));
  // 12 000 on the first and 3000 today make 15 000 for the month; the package costs 20 000, which
  // leaves a debt of 5000.
  await storeRows(coach, 'payments', rowsOf([paid(12000, '2026-03-01'), paid(3000, '2026-03-05')], toPaymentRow));

  const page = await journeys.blankPage(returningVisit(coach));
  // Set before the page is opened, so that the app's first reading of the time is already 10:35 in
  // Moscow. The clock goes on running from there.
  await page.clock.install({ time: new Date('2026-03-05T10:35:00+03:00') });
  await page.goto('/');
  return { page, coach, contract, morning, next };
}

it("a working day's figures, as the minutes pass and after a held session is deleted", async () => {
  const { page, contract, morning, next } = await openWorkingDay();
  const tile = (name: string) => expectText(page.getByTestId(`tile-${name}`));
  const row = ({ id }: { id: string }) => page.getByTestId(`day-row-${id}`);

  await expectText(page.getByTestId('dashboard-coach')).toBe('Алексей Корнев Четверг, 5 марта · 2 тренировки');
  // The held session at 09:00 is the 1, the coming one at 11:00 is the +1, and the cancelled one
  // at 18:00 is neither.
  await tile('today').toBe('1 Тренировки +1 в плане');
  // Earned and received are separate: one session held at 2000, and 3000 paid today.
  await tile('income').toBe('2 000 Заработано получено 3 000 ₽');
  await tile('debt').toBe('5 000 ₽ Долги');
  await expectText(row(morning)).toMatch(/^09:00 .*Анна Смирнова Проведена осталось 7 Отчёт$/);
  // 11:00 is 25 minutes away at 10:35. The running clock may have taken one off by the time the
  // row is read, so 24 passes too.
  await expectText(row(next)).toMatch(/^11:00 до 12:30 .*Олег Белов Через 2[45] мин без пакета$/);

  await page.getByTestId('tiles-period-month').click();
  // The month holds the sessions of 2 and 5 March and still plans those of 5 and 9 March. The one
  // of 27 February stays out.
  await tile('today').toBe('2 Тренировки +2 в плане');
  await tile('income').toBe('4 000 Заработано получено 15 000 ₽');

  await button(row(morning), 'Удалить тренировку').click();
  await page.getByTestId('confirm-modal-confirm-btn').click();
  await row(morning).waitFor({ state: 'detached' });
  // Deleting the session takes its 2000 off the earnings, while the money received doesn't change.
  await tile('income').toBe('2 000 Заработано получено 15 000 ₽');
  // The deleted session returns to the package, 7 + 1 = 8, and that has to be true on the server
  // as well.
  await expect
    .poll(() =>
      journeys.backend.sql('select sessions_left::float from active_contracts where id = $1', [toDbId(contract.id)]),
    )
    .toEqual([{ sessions_left: 8 }]);

  // The format is minutes and seconds. It is now about 10:56, a few minutes before the start, and
  // the row must already say that the session is on.
  await page.clock.fastForward('21:00');
  await expectText(row(next)).toContain('Сейчас');
  // Fourteen hours lead past midnight to Friday. The heading and the empty day have to follow
  // without a reload.
  await page.clock.fastForward('14:00:00');
  await expectText(page.getByTestId('dashboard-today')).toBe(
    'Сегодня Пятница, 6 марта На сегодня тренировок не запланировано',
  );
});

it('tasks and notes are added, ticked off and deleted, and are the same after a reload', async () => {
  const { page, coach } = await openWorkingDay();
  const rows = page.getByTestId('task-row');
  const listed = () =>
    expect.poll(async () => Promise.all((await rows.locator('.task-row__content').all()).map(textOf)));
  const form = page.getByTestId('note-form');
  // Runs fill after the text is typed and before the form is sent, so fill may replace the text.
  // The double click must store a single entry; the exact lists below would show a second one.
  async function add(text: string, fill?: () => Promise<unknown>) {
    await button(page, 'Добавить запись').click();
    await form.getByLabel('Текст').fill(text);
    await fill?.();
    await button(form, 'Добавить').dblclick();
    await form.waitFor({ state: 'detached' });
  }

  await page.getByTestId('notes-quick-btn').click();
  // Here fill sends the blank form itself, waits for the message and then corrects the text. The
  // spaces around it must not be kept.
  await add('   ', async () => {
    await button(form, 'Добавить').click();
    await form.getByText('Введите текст заметки или задачи').waitFor();
    await form.getByLabel('Текст').fill('  Позвонить  ');
    await form.getByLabel('Клиент').selectOption({ label: 'Олег Белов' });
    await form.getByLabel('Срок').fill('2026-03-04');
  });
  await add('Купить магнезию', () => form.getByLabel('Срок').fill('2026-03-05'));
  await add('Лишняя');
  await add('Код от зала', async () => {
    // The date is given while the entry is still a task. Turned into a note it loses the date, so
    // the list shows «Код от зала» with none.
    await form.getByLabel('Срок').fill('2026-03-01');
    await button(form, 'Заметка').click();
  });
  await button(rows.filter({ hasText: 'Лишняя' }), 'Удалить').click();
  // The newest entry comes first. A task due today, 5 March, is not overdue yet, but one due on
  // the fourth is.
  await listed().toEqual([
    'Код от зала Общее',
    'Купить магнезию Общее · до 5 марта',
    'Позвонить Олег Белов · до 4 марта (просрочено)',
  ]);

  await goBack(page);
  // The home screen leaves out the note and shows the tasks without their dates. A click on one
  // there ticks it off and takes it from the list.
  await listed().toEqual(['Купить магнезию', 'Позвонить Олег Белов']);
  await rows.getByText('Позвонить').click();
  await listed().toEqual(['Купить магнезию']);
  // Ordered by creation, so the first entry is first here. The deleted one has no row left.
  await expect
    .poll(() =>
      journeys.backend.sql('select text, done from notes where coach_id = $1 order by created_at', [coach.id]),
    )
    .toEqual([
      { text: 'Позвонить', done: true },
      { text: 'Купить магнезию', done: false },
      { text: 'Код от зала', done: false },
    ]);

  await page.reload();
  await page.getByTestId('notes-quick-btn').click();
  await button(page, 'Задачи').click();
  // The finished task is listed again, with its date but no longer marked as overdue.
  await listed().toEqual(['Купить магнезию Общее · до 5 марта', 'Позвонить Олег Белов · до 4 марта']);
});

it('the home screen keeps its arrangement after a reload, and says when a photo was not taken', async () => {
  const { page } = await openWorkingDay();
  const blocks = () =>
    expect.poll(() =>
      page.locator('[data-block]:visible').evaluateAll((all) => all.map((it) => it.getAttribute('data-block'))),
    );
  const background = (id: string) =>
    page.getByTestId(`dash-block-${id}`).evaluate((block) => getComputedStyle(block).backgroundImage);
  // The file is called a PNG whatever its bytes are, so a wrong one gets as far as being opened
  // and fails there.
  const choosePhoto = (buffer: Buffer) =>
    page.getByTestId('dle-photo-file').setInputFiles({ name: 'gym.png', mimeType: 'image/png', buffer });

  await page.getByTestId('dashboard-welcome-hide').click();
  // A screenshot is a real PNG and serves as the valid photo, which spares the test a picture
  // file.
  const photo = await page.screenshot();
  await page.getByTestId('dashboard-layout-btn').click();
  await page.getByTestId('dle-empty-firstSteps').waitFor();
  expect(await page.getByTestId(/^dle-row-/).count()).toBe(9);
  // From coach, tiles, next, today, attention, tasks, this moves today above next, and the
  // following line hides tiles. The order expected after the reload is the result of the two.
  await page.getByTestId('dle-up-today').click();
  await page.getByTestId('dle-visible-tiles').click();
  await page.getByTestId('dle-bg-coach').click();
  await choosePhoto(Buffer.from('not a picture'));
  await expectText(page.getByTestId('dle-error')).toContain('Не удалось открыть фото');
  await choosePhoto(photo);
  await page.getByTestId('dle-error').waitFor({ state: 'detached' });

  // Own light blocks on the dark theme, too: a light block under the next session gives it dark letters.
  await page.getByTestId('dle-bg-next').click();
  await page.getByTestId('dle-swatch-next-#fde8ef').click();
  await page.evaluate((key) => localStorage.setItem(key, '{"surface":"#ffffff"}'), APPEARANCE_STORAGE_KEY);

  await page.reload();
  await blocks().toEqual(['coach', 'today', 'next', 'attention', 'tasks']);
  // The photo was given as a PNG and is kept as a JPEG inside the style itself.
  expect(await background('coach')).toContain('data:image/jpeg');
  const next = page.getByTestId('next-session');
  expect(await next.evaluate((card) => getComputedStyle(card).color)).toBe('rgb(21, 26, 36)');

  await page.getByTestId('dashboard-layout-btn').click();
  await page.getByTestId('dle-bg-today').click();
  await page.evaluate(() => {
    // Fills the storage with ever smaller pieces, from 4 194 304 characters down to 1024. A size
    // that doesn't fit is skipped and its half is tried, so little room is left at the end, too
    // little for a photo.
    for (let size = 2 ** 22; size > 1000; size /= 2) {
      try {
        localStorage.setItem(`filler-${size}`, 'x'.repeat(size));
      } catch {
        // The next, smaller one may still fit.
      }
    }
  });
  await choosePhoto(photo);
  await expectText(page.getByTestId('dle-error')).toContain('Не хватило памяти телефона');
  // A photo that could not be stored must not be shown either, as it would vanish with the next
  // reload.
  expect(await background('today')).toBe('none');

  // Taking an entry away needs no free space, so the reset has to work even with the storage still
  // full.
  await page.getByTestId('dashboard-layout-reset').click();
  await blocks().toEqual(['coach', 'tiles', 'next', 'today', 'attention', 'tasks']);
  expect(await page.evaluate((key) => localStorage.getItem(key), LAYOUT_KEY)).toBeNull();
});

it('the first day shows where to begin, and leads there', async () => {
  const page = await openAsCoach(journeys);
  await expectText(page.getByTestId('dashboard-welcome-count')).toBe('0 из 8');
  // count() doesn't wait; the welcome text above has already shown that the screen is drawn.
  expect(await page.locator('[data-block]:visible').count()).toBe(2);
  await page.getByTestId('dashboard-add-client-btn').click();
  await page.getByRole('dialog', { name: 'Новый клиент' }).waitFor();
  await fillNewClient(page, 'Мария Лебедева');
  await closeDialogs(page);
  await goTo(page, 'Сегодня');
  // The step has to lead to the card of the client just added, where she can be invited.
  await page.getByTestId('dashboard-welcome-invite').click();
  await page.getByRole('dialog', { name: 'Мария Лебедева' }).getByTestId('client-invite-btn').waitFor();
});
