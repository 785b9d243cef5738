/*
 * Walks through the calendar as a coach uses it: booking, series, moving, cancelling and deleting,
 * on a phone, on a wide screen and without a network. Each test seeds its own practice on the
 * Sunday that practice.ts fixes, so dates, hours and package counts are known beforehand. Actions
 * go through the page, and their outcome is polled in the database or on the grid, since both
 * follow a moment later. Many steps wait for a dialog to go or for TAP_GUARD_MS to pass, because a
 * touch that comes sooner may be taken for the rest of the one before. Points on the screen are
 * measured right before the layout can change, and some are kept on purpose to touch the same
 * place later.
 */
import type { Locator } from 'playwright-core';
import { expect, test } from 'vitest';
import { createId } from '@/core/ids/createId';
import { defaultRegulation } from '@/model/regulation/defaultRegulation';
import { aMessage, aSet } from '@/model/testing/samples';
import { TAP_GUARD_MS } from '@/ui/dialogs/tapGuard';
import { firstSave } from '../support/coach';
import { drag, pointOf, touchBoth } from '../support/finger';
import { setUpJourneys } from '../support/journeys';
import { button, expectAccessible, goTo, tap } from '../support/screen';
import { confirmWith } from '../support/settings';
import {
  block,
  carry,
  coachWith,
  noDialog,
  openCalendar,
  openOnThatDay,
  people,
  shownDay,
  slot,
  stored,
  TODAY,
} from './practice';

const app = setUpJourneys();
/**
 * Gives texts like "2026-03-29 11:30". The rows are sorted as text, which for this form is also
 * the order in time.
 */
const WHEN = `date || ' ' || time`;
/** Somewhat longer than a finger must stay on a session to hold it. */
const LONG_PRESS_MS = 500;

test('a tap on an hour books a weekly series; one session is edited, and goes with "this and the following"', async () => {
  const coach = await coachWith(app, people().base);
  const page = await openCalendar(app, coach);
  const sessions = stored(app, coach, 'sessions', WHEN);

  // A touch on the empty lane chooses the hour: the form below already reckons from 11:30 to
  // 12:30.
  const { x, y } = await pointOf(slot(page, '11:30'));
  await page.touchscreen.tap(x, y);
  await page.getByText('Осталось занятий: 10').waitFor();
  await app.screenshot(page, 'calendar-pick');
  await expectAccessible(page);
  await page.getByTestId('cal2-pick-client-row').filter({ hasText: 'Анна' }).click();
  await page.getByTestId('session-duration-hint').getByText('до 12:30 · спишется 1 тренировка').waitFor();
  await app.screenshot(page, 'session-form');
  await page.getByTestId('session-repeat-toggle').check();
  await page.getByTestId('session-repeat-count').fill('4');
  await app.screenshot(page, 'session-repeat');
  await expectAccessible(page);
  await button(page, 'Далее →').click();
  await page.getByText('По дням недели: Вс · 11:30').waitFor();
  await app.screenshot(page, 'session-series');
  // A form takes a second submit that comes sooner for the rest of a double tap.
  await page.waitForTimeout(TAP_GUARD_MS);
  await button(page, 'Создать 4 тренировки').click();
  // Four in all, the first included: 29 March and the three Sundays after it.
  await expect.poll(sessions).toEqual(['03-29', '04-05', '04-12', '04-19'].map((day) => `2026-${day} 11:30`));

  await tap(page, 'cal2-month-btn');
  await page.getByTestId('cal2-upcoming-row').filter({ hasText: '12 апреля' }).click();
  await block(page, 'Анна Смирнова, 11:30').click();
  await button(page, 'Редактировать').click();
  // Only the hour is changed. The minutes stay, so 11:30 becomes 13:30.
  await page.getByTestId('session-time-hour').selectOption('13');
  await button(page, 'Сохранить').click();
  await expect.poll(sessions).toContain('2026-04-12 13:30');
  // The strip can be dragged only once no dialog lies over it.
  await noDialog(page);

  const strip = page.getByTestId('cal2-date-strip');
  // A stroke to the right leafs the strip back a week, from the one with 12 April to the one with
  // 5 April.
  await drag(page, await pointOf(strip, 0.3), await pointOf(strip, 0.8));
  await button(strip, 'Вс 5').click();
  await block(page, 'Анна Смирнова, 11:30').click();
  await tap(page, 'cal2-delete-session-btn');
  await tap(page, 'cal2-recurring-delete-this-and-following');
  // Counted from 5 April on: the 5th, the 12th and the 19th. The one moved to 13:30 still belongs
  // to the series, and 29 March lies before the cut.
  await page.getByText('Удалено тренировок: 3').waitFor();
  await expect.poll(sessions).toEqual([`${TODAY} 11:30`]);
});

test('whoever deletes in a series is told which of its sessions were held, and that a partner loses his too', async () => {
  const { base, boris, session } = people();
  const dates = [TODAY, '2026-04-05', '2026-04-12'];
  const sessions = dates.map((date) => session({ date, time: '10:00', status: 'done', recurrenceGroupId: 'rg1' }));
  // With a second client on the contract the package belongs to a pair, and the series below has
  // sessions of both.
  const activeContracts = base.activeContracts.map((contract) => ({ ...contract, pairClientId: boris.id }));
  const ofPartner = session({ clientId: boris.id, date: '2026-04-19', time: '10:00', recurrenceGroupId: 'rg1' });
  // She has trained alone in both.
  const alone = [session({ time: '12:00' }), { ...ofPartner, id: createId('se'), date: '2026-04-26' }];
  const coach = await coachWith(app, {
    ...base,
    activeContracts,
    sessions: [...sessions, ofPartner, ...alone],
    workoutSets: alone.map(({ id }) => aSet({ id: createId('ws'), sessionId: id, exerciseId: 'bi-squat' })),
    workoutMessages: alone.map(({ id, clientId }) => aMessage({ id: createId('wm'), sessionId: id, clientId })),
  });
  const page = await openCalendar(app, coach);

  await block(page, 'Анна Смирнова, 10:00').click();
  await tap(page, 'cal2-delete-session-btn');
  const question = page.getByRole('dialog').filter({ hasText: 'входит в серию повторений' });
  await question.getByText('Проведённая тренировка будет удалена.').waitFor();
  // The count takes in the session that was tapped: those of 29 March, 5 April and 12 April are
  // done. The partner's of 19 April is not, and adds nothing.
  await question.getByText('Из последующих уже проведено: 3.').waitFor();
  await question.getByText('удалит их и у второго участника пары').waitFor();
  await app.screenshot(page, 'session-delete-in-series');
  await tap(page, 'cal2-recurring-delete-only-this');
  await noDialog(page);
  await block(page, 'Анна Смирнова, 12:00').click();
  await tap(page, 'cal2-delete-session-btn');
  // Two sessions have a recorded set each, but the question counts just the one that goes with
  // this session.
  const lost = 'Вместе с ней пропадут отмеченные подходы: 1. Это действие нельзя отменить. Переписка с клиентом тоже';
  await confirmWith(page, 'Удалить', lost);
  // Both sessions of 29 March are gone, the one of the series and the one at 12:00. Everything
  // later stands, the partner's too, because only this one was chosen.
  await expect.poll(stored(app, coach, 'sessions', 'date')).toEqual([...dates.slice(1), ofPartner.date, '2026-04-26']);
});

test('a held finger opens a session or carries it to another hour, a tap beside it books one more, and a swipe leafs the day', async () => {
  const { base, session } = people();
  // The second session lies on the next day, late in the evening. The swipes at the end of the
  // test need it there.
  const sessions = [session({ time: '10:00' }), session({ date: '2026-03-30', time: '22:00', status: 'done' })];
  const coach = await coachWith(app, { ...base, sessions });
  const page = await openCalendar(app, coach);
  // The height of the block on the screen, to tell whether a move that was refused has put it
  // back.
  const top = async () => (await block(page, 'Анна Смирнова').boundingBox())?.y;
  const before = await top();

  const { x, y: middle } = await pointOf(block(page, 'Анна Смирнова'));
  // Two ways to the same sheet: a hold that is let go in place, carried by 0 hours, and a plain
  // tap.
  for (const press of [() => carry(page, 'Анна Смирнова', 0), () => page.touchscreen.tap(x, middle)]) {
    await press();
    await page.getByTestId('cal2-details').waitFor();
    await page.keyboard.press('Escape');
    await noDialog(page);
    // Without this pause the next press could pass for the second half of a double tap.
    await page.waitForTimeout(TAP_GUARD_MS);
  }
  // Carried down an hour and 100 pixels aside as well. The question asks about the hour alone, and
  // saying no must bring the block back to its old height.
  await carry(page, 'Анна Смирнова', 1, -100);
  await confirmWith(page, 'Отмена', 'Анна Смирнова: 29 марта, 10:00 → 11:00');
  await expect.poll(top).toBe(before);
  // Two and a half hours are five half-hour lanes, from 10:00 to 12:30.
  await carry(page, 'Анна Смирнова', 2.5);
  await confirmWith(page, 'Перенести', '10:00 → 12:30');
  await block(page, 'Анна Смирнова, 12:30').waitFor();
  await expect.poll(stored(app, coach, 'sessions', WHEN)).toEqual([`${TODAY} 12:30`, '2026-03-30 22:00']);

  // At 1.07 of its width the point lies just past the right edge of the block, and at 0.2 of its
  // height still in its first half hour. So the tap meets the free lane at 12:30.
  const beside = await pointOf(block(page, 'Анна Смирнова, 12:30'), 1.07, 0.2);
  await page.touchscreen.tap(beside.x, beside.y);
  await page.getByTestId('cal2-pick-client-row').filter({ hasText: 'Анна' }).click();
  await page.getByText('У клиента уже есть тренировка в это время').waitFor();
  // Pressed while the clash is shown, it books nothing and leaves the form open, so another client
  // can be chosen in it. The three rows below prove that no session was made for Анна.
  await button(page, 'Создать тренировку').click();
  await page.getByTestId('session-client').selectOption('Борис Орлов');
  await button(page, 'Создать тренировку').click();
  await block(page, 'Борис Орлов, 12:30').waitFor();
  await expect.poll(stored(app, coach, 'sessions', 'time')).toEqual(['12:30', '12:30', '22:00']);
  await noDialog(page);

  // Dropped among the hours' names it is back at once, also where people want no motion.
  const next = await pointOf(block(page, 'Борис Орлов, 12:30'));
  await page.emulateMedia({ reducedMotion: 'reduce' });
  // The next finger may be quicker than the grid, which tells a moment later that this one has let go.
  await page.getByTestId('cal2-grid').evaluate((grid) => {
    // This stands in for the next finger: as soon as the touch ends, the grid gets another primary
    // press. It fires once, so later touches are not disturbed.
    const press = () => grid.dispatchEvent(new PointerEvent('pointerdown', { bubbles: true, isPrimary: true }));
    window.addEventListener('touchend', press, { once: true });
  });
  await carry(page, 'Анна Смирнова, 12:30', 0, -110);
  // The block must have let go before the next tap, or the tap could still belong to the drag.
  await page.locator('.fc-event-selected').first().waitFor({ state: 'detached' });
  await page.touchscreen.tap(next.x, next.y);
  await page.getByTestId('cal2-details').getByText('Борис Орлов').waitFor();
  await page.keyboard.press('Escape');
  await noDialog(page);

  // Two fingers that touch two sessions for a moment take neither along to another day.
  await touchBoth(page, next, await pointOf(block(page, 'Анна Смирнова, 12:30')));
  // Long enough for a hold to take effect, had either finger been counted as one.
  await page.waitForTimeout(LONG_PRESS_MS);

  const { y } = await pointOf(slot(page, '15:00'));
  // A stroke that begins by the left edge leafs nothing. Had it gone back to the 28th, the next
  // one would only have returned to the 29th and not reached the 30th.
  await drag(page, { x: 20, y }, { x: 200, y });
  await drag(page, { x: 300, y }, { x: 150, y });
  await expect.poll(shownDay(page)).toBe('2026-03-30');
  const bottomOf = async (target: Locator) => {
    const box = await target.boundingBox();
    return (box?.y ?? 0) + (box?.height ?? 0);
  };
  const gridBottom = await bottomOf(page.getByTestId('cal2-grid'));
  // The whole block at 22:00 must lie above the lower edge of the grid, so the new day has
  // scrolled down to its session by itself.
  await expect.poll(() => bottomOf(block(page, 'Анна Смирнова, 22:00'))).toBeLessThan(gridBottom);
  // The swipe back begins on the mark inside a session that is done. A stroke that starts on a
  // block must leaf the day as well.
  const tick = await pointOf(block(page, 'Анна Смирнова, 22:00').locator('svg'));
  await drag(page, tick, { x: 300, y: tick.y });
  await expect.poll(shownDay(page)).toBe(TODAY);
  // The keyboard opens a session too, and the count below makes sure that it opens only one sheet.
  await block(page, 'Анна Смирнова, 12:30').press('Enter');
  await page.getByTestId('cal2-details').waitFor();
  expect(await page.getByRole('dialog').count()).toBe(1);
});

test('a double tap on the home screen opens the calendar and books nothing under the finger, which can swipe at once', async () => {
  const page = await openOnThatDay(app, await coachWith(app, people().base));
  // The point is taken on the home screen and used again after the calendar has replaced it. What
  // lies there by then is the day grid.
  const { x, y } = await pointOf(page.getByTestId('dashboard-today-calendar'));
  // However busy the machine is, the second tap comes at once.
  await page.clock.install();
  await page.clock.pauseAt(Date.now() + 1000);
  await page.touchscreen.tap(x, y);
  await page.getByTestId('cal2-grid').waitFor();
  await page.touchscreen.tap(x, y);
  // Time moves on by half the guard: enough for a dialog to show if the second tap had asked for
  // one, while the guard still holds.
  await page.clock.runFor(TAP_GUARD_MS / 2);
  expect(await page.getByRole('dialog').count()).toBe(0);
  // The guard keeps back taps alone. A swipe from the same point leafs to the next day while it
  // still runs.
  await drag(page, { x, y }, { x: x - 150, y });
  await expect.poll(shownDay(page)).toBe('2026-03-30');
  await page.clock.resume();
  // The same point opens a dialog now, so the second tap did nothing because of its moment and not
  // because of its place.
  await page.touchscreen.tap(x, y);
  await page.getByRole('dialog').waitFor();
});

test('a pair is moved by both names, and nobody onto an hour that he has already', async () => {
  const { boris, base, session } = people();
  const activeContracts = base.activeContracts.map((contract) => ({ ...contract, pairClientId: boris.id }));
  // Both clients' sessions at 10:00 share this contract and hour, which makes them one training of
  // a pair. Анна's session at 12:00 has no contract and stands apart.
  const ofPair = { contractId: activeContracts[0]?.id ?? null, time: '10:00' };
  const sessions = [
    session(ofPair),
    session({ ...ofPair, clientId: boris.id }),
    session({ time: '12:00', contractId: null }),
  ];
  const coach = await coachWith(app, { ...base, activeContracts, sessions });
  const page = await openCalendar(app, coach);

  // Two hours down is 12:00, where Анна has a session of her own. The move is refused with a
  // message, and the block is back at 10:00 for the next try.
  await carry(page, 'Анна Смирнова, 10:00', 2);
  await page.getByText('У клиента уже есть тренировка в это время').waitFor();
  await carry(page, 'Анна Смирнова, 10:00', 1);
  await confirmWith(page, 'Перенести', 'Анна Смирнова, Борис Орлов: 29 марта, 10:00 → 11:00');
  // One drag of Анна's block has moved two rows, hers and the partner's. The one at 12:00 has not
  // stirred.
  await expect.poll(stored(app, coach, 'sessions', 'time')).toEqual(['11:00', '11:00', '12:00']);
});

test('another day opens at its first session, and later where he has scrolled it', async () => {
  const { base, session } = people();
  const times = ['07:00', '12:00', '22:00'];
  const coach = await coachWith(app, { ...base, sessions: times.map((time) => session({ date: '2026-03-30', time })) });
  const page = await openCalendar(app, coach);
  const grid = page.getByTestId('cal2-grid');
  // Lists the hours whose block has its upper edge inside the visible grid. Both boxes are in
  // screen coordinates, so scrolling changes the result, and a block cut off below still counts.
  const inSight = async () => {
    const hours = await grid.boundingBox();
    const tops = await Promise.all(times.map((time) => block(page, `Анна Смирнова, ${time}`).boundingBox()));
    return times.filter((_, at) => hours && tops[at] && tops[at].y > hours.y && tops[at].y < hours.y + hours.height);
  };
  await button(page, 'Следующий день').click();
  // The day opens at 07:00, from where 12:00 is still in sight and 22:00 is not.
  await expect.poll(inSight).toEqual(['07:00', '12:00']);
  // The browser stops at the end by itself, so the full height is more than enough to bring the
  // last hours into view.
  await grid.locator('.fc-scroller').evaluate((hours) => hours.scrollTo({ top: hours.scrollHeight }));
  await expect.poll(inSight).toEqual(['22:00']);
  await button(page, 'Следующий день').click();
  await button(page, 'Предыдущий день').click();
  // Leafing away and back keeps the place: it does not start again from the first session.
  await expect.poll(inSight).toEqual(['22:00']);
});

test('a calendar that is left open on today shows the new day in the morning, and an open form keeps its own', async () => {
  const page = await openCalendar(app, await coachWith(app, people().base));
  const strip = page.getByTestId('cal2-date-strip');
  // Plays the morning after: the page's date is set to seven o'clock and the page is told that it
  // is visible again. It waits until the strip marks the new day as today, and only then gives the
  // day that the grid shows.
  async function wakeOn(day: string, label: string) {
    await page.clock.setSystemTime(`${day}T07:00:00+02:00`);
    await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
    await strip.locator(`[aria-label="${label}, сегодня"]`).waitFor();
    return shownDay(page)();
  }

  await button(page, 'Добавить тренировку').click();
  await page.getByTestId('cal2-pick-client-row').filter({ hasText: 'Анна' }).click();
  await page.getByTestId('session-duration-hint').waitFor();
  // The grid was on today, so it goes along to the 30th. The open form beneath this check keeps
  // the 29th, the date with which it was begun.
  expect(await wakeOn('2026-03-30', 'Пн 30')).toBe('2026-03-30');
  expect(await page.getByLabel('Дата', { exact: true }).inputValue()).toBe(TODAY);
  // Choosing his own training puts another form in place of this one. The date must survive the
  // change.
  await page.getByTestId('session-client').selectOption('Моя тренировка');
  expect(await page.getByTestId('coach-workout-form').getByLabel('Дата', { exact: true }).inputValue()).toBe(TODAY);
  await button(page.getByTestId('coach-workout-form'), 'Отмена').click();
  await noDialog(page);

  // A day that he has chosen stays, and once it is today it goes on, too.
  await button(strip, 'Ср 1').click();
  // He has chosen 1 April while today was 30 March, so waking on the 31st leaves him there.
  expect(await wakeOn('2026-03-31', 'Вт 31')).toBe('2026-04-01');
  // Today has caught up with the chosen day. From here on the grid follows the date again, as the
  // last wake shows.
  expect(await wakeOn('2026-04-01', 'Ср 1')).toBe('2026-04-01');
  // The strip is leafed on to the week of 6 April, while the grid stays on the 1st. Waking on the
  // 2nd must bring back both.
  await drag(page, await pointOf(strip, 0.8), await pointOf(strip, 0.3));
  await button(strip, 'Пн 6').waitFor();
  expect(await wakeOn('2026-04-02', 'Чт 2')).toBe('2026-04-02');
});

test('on a wide screen a mouse moves a session and opens its workout, and the month stands beside the day', async () => {
  const { base, session } = people();
  // The second session lies two days back and is still planned, so the month marks its day as
  // having one that is not closed.
  const sessions = [session({ time: '10:00' }), session({ date: '2026-03-27', time: '04:30' })];
  const coach = await coachWith(app, { ...base, sessions });
  const page = await openCalendar(app, coach, { device: 'desktop' });

  // The block is taken a quarter of an hour below its top, and the middle of a half-hour lane is
  // as far below its own. So the top lands on 14:00 exactly.
  const [from, to] = [await pointOf(block(page, 'Анна Смирнова'), 0.5, 0.25), await pointOf(slot(page, '14:00'))];
  await page.mouse.move(from.x, from.y);
  await page.mouse.down();
  // Several small moves, because a single jump would give the grid little to recognise as a drag.
  await page.mouse.move(to.x, to.y, { steps: 5 });
  // The copy under the mouse already names the new hour. Releasing sooner could drop the block
  // before the grid has followed.
  await page.locator('.fc-event-mirror').getByText('14:00').waitFor();
  await page.mouse.up();
  await confirmWith(page, 'Перенести', '10:00 → 14:00');

  await block(page, 'Анна Смирнова, 14:00').click();
  await tap(page, 'cal2-start-session-btn');
  // Either screen will do: what matters is that the workout opens from the session.
  await page.getByTestId('pre-session-brief').or(page.getByTestId('wt-create')).waitFor();
  await page.keyboard.press('Escape');
  await noDialog(page);

  await button(page, 'Следующий месяц').click();
  await page.getByText('Апрель 2026').waitFor();
  // Leafing through the months only looks ahead: the day beside it stays until a date is clicked.
  expect(await shownDay(page)()).toBe(TODAY);
  await button(page, 'Предыдущий месяц').click();
  await button(page, '27 марта 2026, есть незакрытая тренировка').click();
  await block(page, 'Анна Смирнова, 04:30').click();
  await page.getByTestId('cal2-details').getByText('27 марта · 04:30').waitFor();
});

test('the package follows a late cancellation, with and without a charge, and a session that is returned', async () => {
  const { base, session } = people();
  // At 09:20 both sessions are a few hours off, well within 24 hours, so each cancellation is a
  // late one.
  const regulation = { ...defaultRegulation(), cancellationWindowHours: 24 };
  const sessions = [session({ time: '11:00' }), session({ time: '13:00' })];
  const coach = await coachWith(app, { ...base, regulation, sessions });
  const page = await openCalendar(app, coach, { theme: 'soft-mint' });
  // The cast makes a whole number read as "9", without decimals that a numeric column might print.
  const left = stored(app, coach, 'active_contracts', 'sessions_left::float');
  const statuses = stored(app, coach, 'sessions', `time || ' ' || status`);

  await block(page, 'Анна Смирнова, 11:00').click();
  await app.screenshot(page, 'session-details');
  await expectAccessible(page);
  await tap(page, 'cal2-cancel-session-btn');
  await page.getByText('До тренировки меньше 24 часов').waitFor();
  await app.screenshot(page, 'session-late');
  await tap(page, 'late-cancel-charge-btn');
  // The package starts with 10, and the charge for the first cancellation takes one.
  await expect.poll(left).toEqual(['9']);

  await block(page, 'Анна Смирнова, 13:00').click();
  await button(page, 'Редактировать').click();
  // Cancelling through the form must raise the same question as the button on the sheet.
  await page.getByTestId('session-status').selectOption('cancelled');
  await button(page, 'Сохранить').click();
  await tap(page, 'late-cancel-no-charge-btn');
  await expect.poll(statuses).toEqual(['11:00 cancelled', '13:00 cancelled']);
  // One reading is enough here: the poll before it has seen the second cancellation stored, and no
  // charge has come with it.
  expect(await left()).toEqual(['9']);

  await block(page, 'Анна Смирнова, 13:00, Отменена').click();
  await button(page, 'Редактировать').click();
  await page.getByTestId('session-status').selectOption('done');
  await button(page, 'Сохранить').click();
  // A cancelled session that did take place after all costs one like any other: 9 becomes 8.
  await expect.poll(left).toEqual(['8']);

  // Each session has taken one from the package for a different reason, the first for a late
  // cancellation and the second for being held. The question has to name the right one.
  for (const [time, promise] of [
    ['11:00', 'Занятие, списанное за позднюю отмену, вернётся в пакет.'],
    ['13:00', 'Списанное занятие будет восстановлено.'],
  ]) {
    await block(page, `Анна Смирнова, ${time}`).click();
    await tap(page, 'cal2-restore-session-btn');
    await confirmWith(page, 'Вернуть', promise);
  }
  // Both units are back: 8 and 2 make the 10 of the beginning.
  await expect.poll(left).toEqual(['10']);
  await expect.poll(statuses).toEqual(['11:00 planned', '13:00 planned']);
});

test('a sheet or a question over a session touches nobody to whom another device gives the hour', async () => {
  const { base, session } = people();
  const coach = await coachWith(app, { ...base, sessions: [session({ time: '10:00' })] });
  // Two devices of the same coach. The laptop makes the changes, and the phone has something open
  // over the session meanwhile.
  const [phone, laptop] = [await openCalendar(app, coach), await openCalendar(app, coach, { device: 'desktop' })];
  // The name is looked up by the session's client, so the text shows at once who has the hour and
  // in what state.
  const stands = stored(app, coach, 'sessions', `(select name from clients where id = client_id) || ' ' || status`);
  // Hands the hour to the other client on the laptop, waits until the server has it, then wakes
  // the phone. It returns only when the phone's grid shows the new name, so the next step acts on
  // what the phone already knows.
  async function giveTo(name: string) {
    await laptop.locator('.fc-event').click();
    await button(laptop, 'Редактировать').click();
    await laptop.getByTestId('session-client').selectOption(name);
    await button(laptop, 'Сохранить').click();
    await expect.poll(stands).toEqual([`${name} planned`]);
    await phone.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
    await phone.locator('.fc-event').getByText(name).waitFor();
  }

  await block(phone, 'Анна Смирнова, 10:00').click();
  await phone.getByTestId('cal2-details').waitFor();
  await giveTo('Борис Орлов');
  // The sheet was about Анна and goes by itself once the hour is no longer hers.
  await noDialog(phone);

  await block(phone, 'Борис Орлов, 10:00').click();
  await tap(phone, 'cal2-cancel-session-btn');
  await giveTo('Анна Смирнова');
  // The question was put about Борис and is still open. Saying yes to it must not cancel the
  // session that by now is Анна's.
  await confirmWith(phone, 'Отменить тренировку', 'Занятие не спишется');
  await phone.getByText('Тренировка изменилась').waitFor();
  await noDialog(phone);
  // Read once, after the phone has said that the session changed: it is still planned.
  expect(await stands()).toEqual(['Анна Смирнова planned']);
});

test("the list page shows the same day, and an archived client's session keeps its client", async () => {
  const { anna, boris, base, session } = people();
  const sessions = [session({ time: '08:00', status: 'no_show' }), session({ clientId: boris.id, time: '12:00' })];
  const coach = await coachWith(app, { ...base, clients: [anna, { ...boris, status: 'archived' }], sessions });
  // The stored switch turns the newer calendar off, so the list page opens. openCalendar waits for
  // either of the two.
  const page = await openCalendar(app, coach, { storage: { 'kestrova:feature:calendar-v2': 'false' } });
  const rows = page.getByTestId('cal-session-row');

  // The list is laid out by weeks from Monday, and the fixed Sunday is the last day of this one.
  await page.getByRole('heading', { name: '23–29 марта 2026' }).waitFor();
  await expectAccessible(page);
  await button(page, 'Вс 29').click();
  await tap(page, 'restore-session-btn');
  await confirmWith(page, 'Вернуть');
  await button(rows.filter({ hasText: 'Борис Орлов' }), 'Редактировать').click();
  // An archived client must still be chosen in the form. Otherwise saving a new status could give
  // the session to somebody else.
  expect(await page.getByTestId('session-client').inputValue()).toBe(boris.id);
  await page.getByTestId('session-status').selectOption('cancelled');
  await button(page, 'Сохранить').click();
  await expect
    .poll(stored(app, coach, 'sessions', `time || ' ' || status`))
    .toEqual(['08:00 planned', '12:00 cancelled']);

  await button(page, 'Отменённые').click();
  // The session at 08:00 is planned again, so the one just cancelled is the only row left under
  // this filter.
  await expect.poll(() => rows.count()).toBe(1);
  await expectAccessible(page);
});

test('without a network the calendar shows the day and takes a session, which is sent later', async () => {
  app.expectErrors(/ERR_FAILED/);
  const { base, session } = people();
  const coach = await coachWith(app, { ...base, sessions: [session({ time: '12:00' })] });
  const page = await openCalendar(app, coach);
  // This has to come before the network goes: after the reload the page can show only what the
  // device itself holds.
  await firstSave(page);
  // Only calls for data fail. The page itself still loads, which the reload below needs.
  await page.route('**/rest/v1/**', (route) => route.abort());
  await page.reload();
  await page.getByTestId('offline-plaque').waitFor();
  await goTo(page, 'Календарь');

  await block(page, 'Анна Смирнова, 12:00').waitFor();
  await page.getByTestId('cal2-own-error').waitFor();
  await button(page, 'Добавить тренировку').click();
  await page.getByTestId('cal2-pick-client-row').filter({ hasText: 'Борис' }).click();
  // Борис has no package. The form says so but still lets the session be made.
  await page.getByTestId('contract-no-package-hint').waitFor();
  await button(page, 'Создать тренировку').click();
  // No hour was chosen: at 09:20 the form proposes 10:00, the next full hour.
  await block(page, 'Борис Орлов, 10:00').waitFor();
  await app.screenshot(page, 'calendar-offline');

  await page.unrouteAll();
  // The requests get through again, and the tap on the plaque sends what was kept. Its label is
  // matched by pattern because it contains the time of the data.
  await page.getByRole('button', { name: /^Нет сети — данные на \d\d:\d\d · Повторить$/ }).click();
  // The session made without a network has reached the server, beside the one that was there
  // before.
  await expect.poll(stored(app, coach, 'sessions', 'time')).toEqual(['10:00', '12:00']);
});
