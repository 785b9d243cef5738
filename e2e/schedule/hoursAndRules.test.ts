/*
 * Drives a coach's settings in a real page: his working hours, the rules of his practice and the
 * rules of one client. Each test seeds its own coach through coachWith, opens the app on the fixed
 * Sunday and acts by taps, strokes and filled fields. What follows is checked twice, in the text
 * on the screen and in the rows that stored reads from the database. Saving runs behind the
 * screen, so the rows are mostly polled and not read once. The steps within a test build on each
 * other and cannot be reordered.
 */
import { expect, test } from 'vitest';
import { defaultRegulation } from '@/model/regulation/defaultRegulation';
import { drag, pointOf } from '../support/finger';
import { setUpJourneys } from '../support/journeys';
import { button, expectAccessible, goTo, tap } from '../support/screen';
import { openProfile } from '../support/settings';
import { coachWith, openOnThatDay, people, stored } from './practice';

const app = setUpJourneys();

test('the coach paints his hours with a break, and moves its edges on the track', async () => {
  const coach = await coachWith(app, {});
  const page = await openOnThatDay(app, coach);
  // One text for each stretch of work, such as "1 07:30-15:00". A break has no row of its own: it
  // is the gap between two rows of the same weekday.
  const hours = stored(app, coach, 'coach_availability', `weekday || ' ' || start_time || '-' || end_time`);
  // Measured anew at each call, because putting away the note or scrolling the page moves the
  // rows.
  const cell = (hour: number) => pointOf(page.locator(`[data-weekday="1"][data-hour="${hour}"]`));
  const monday = () => page.locator('[data-testid="working-day-label"][data-weekday="1"]').innerText();
  await openProfile(page);
  const row = await pointOf(page.getByTestId('profile-hours-row'));
  // A double tap, whose second one finds an hour of Tuesday under the finger.
  await page.clock.install();
  // With the page's clock stopped, no time passes for the app between the two taps, however slow
  // the machine is.
  await page.clock.pauseAt(Date.now() + 1000);
  await page.touchscreen.tap(row.x, row.y);
  await page.getByTestId('working-hours-empty').waitFor();
  await page.touchscreen.tap(row.x, row.y);
  await page.clock.resume();
  // The notice for an empty week still stands, so the second tap has painted no hour.
  expect(await page.getByTestId('working-hours-empty').count()).toBe(1);

  // A stroke, too, puts away the text that lies over the hours.
  await tap(page, 'availability-info');
  const note = page.getByRole('note');
  await drag(page, await pointOf(note, 0.8), await pointOf(note, 0.2));
  await note.waitFor({ state: 'detached' });
  // A cell stands for the whole hour that begins there, so a stroke from 9 to 20 ends at 21:00.
  await drag(page, await cell(9), await cell(20));
  await expect.poll(monday).toBe('09:00–21:00');
  // A stroke that starts and ends in one painted cell clears it: hour 13 becomes the break
  // 13:00–14:00.
  await drag(page, await cell(13), await cell(13));
  await expect.poll(monday).toBe('09:00–21:00 · перерыв 13:00–14:00');

  // A thumb that scrolls up over the rows.
  const [from, to] = [await cell(10), await pointOf(page.getByTestId('working-week'), 0.5, 0)];
  const scrolled = () => page.evaluate('scrollY');
  const before = await scrolled();
  // The finger keeps its x and goes straight up, to 200 pixels above the top of the week. That
  // must scroll the page and leave the painted hours as they were.
  await drag(page, from, { ...from, y: to.y - 200 });
  await expect.poll(scrolled).toBeGreaterThan(Number(before));
  expect(await monday()).toBe('09:00–21:00 · перерыв 13:00–14:00');

  const track = page.getByTestId('working-day-track');
  await track.evaluate((line) => line.scrollIntoView({ block: 'center' }));
  // The track spans 24 hours, so a fraction of its width is a time. The start is taken at 9/24 and
  // let go at 7.5/24, which is 07:30.
  await drag(page, await pointOf(track, 9 / 24), await pointOf(track, 7.5 / 24));
  // Taken in its middle, at 13:30, the break moves as a whole: two hours to the right make it
  // 15:00–16:00.
  await drag(page, await pointOf(track, 13.5 / 24), await pointOf(track, 15.5 / 24));
  // One press of the arrow takes a quarter of an hour off the end, from 21:00 to 20:45.
  await page.getByTestId('working-day-end').press('ArrowLeft');
  await expect.poll(monday).toBe('07:30–20:45 · перерыв 15:00–16:00');
  // From 07:30 to 20:45 are 13.25 hours, less one of break 12.25. Slots are counted on each side
  // of the break: 7 fit before 15:00 and 4 after 16:00.
  expect(await page.getByTestId('working-day-total').innerText()).toBe('12,25 ч · 11 слотов по 60 мин');

  await button(page, 'Вт').click();
  await tap(page, 'working-day-copy');
  await expect.poll(hours).toEqual(['1 07:30-15:00', '1 16:00-20:45', '2 07:30-15:00', '2 16:00-20:45']);
  await app.screenshot(page, 'hours');
  await expectAccessible(page);

  // He has tapped on the row, and presses its other end as it changes: that is a click, too.
  const pairs = page.getByTestId('settings-shared-slots-row');
  await pairs.click({ position: { x: 20, y: 20 } });
  await pairs.getByText('Вкл', { exact: true }).waitFor();
  await pairs.hover({ position: { x: 200, y: 20 } });
  await page.mouse.down();
  // The row changes while the mouse button is down, and the 100 ms let the page react before the
  // release. The click counts only if press and release still meet on the same row.
  await pairs.evaluate((row) => {
    row.ariaLabel = 'Вдвоём';
    return new Promise((resolve) => setTimeout(resolve, 100));
  });
  await page.mouse.up();
  await pairs.getByText('Выкл', { exact: true }).waitFor();
});

test('the wizard sets the rules, and a leave extends a package', async () => {
  const coach = await coachWith(app, people().base);
  const page = await openOnThatDay(app, coach, { theme: 'soft-mint' });
  await openProfile(page, 'profile-regulation-row');
  await button(page, 'Настроить').click();
  await button(page, 'Свой вариант').click();
  await page.getByPlaceholder('Количество часов').fill('48');
  await app.screenshot(page, 'rules-wizard');
  await expectAccessible(page);
  await button(page, 'Сохранить').click();

  await page.getByText('48 часов · на усмотрение тренера').waitFor();
  expect(await page.getByTestId('policy-custom-hours-input').inputValue()).toBe('48');
  await app.screenshot(page, 'rules');
  // A look at a number of his own takes the rule of the tile away from nobody.
  await button(page, '12 часов').click();
  // The tap that puts an explanation away chooses nothing that lies under it.
  const covered = await pointOf(button(page, '24 часа'));
  await tap(page, 'hint-cancellation-window');
  await page.getByRole('note').waitFor();
  // A raw touch at the point measured before. A locator's click would wait until the note no
  // longer covers the button.
  await page.touchscreen.tap(covered.x, covered.y);
  await page.getByRole('note').waitFor({ state: 'detached' });
  await button(page, 'Свой вариант').click();
  await tap(page, 'late-cancel-rule-deduct');
  for (const code of ['coach_leave_extends_expiry', 'package_expiry_grace', 'booking_adjacency']) {
    await tap(page, `clause-tile-${code}`);
  }
  // A decimal comma is accepted, and 2.6 days are stored as 3, as the row below shows.
  await page.getByTestId('clause-package-expiry-grace-days').fill('2,6');
  await tap(page, 'clause-booking-max-gap-2');
  await app.screenshot(page, 'rules-params');
  const rules = `concat_ws(' ', cancellation_window_hours, late_cancellation_rule, package_expiry_grace_days, booking_max_gap_hours)`;
  // The 12 shows that opening the field for an own number has not replaced the tile chosen before
  // it.
  await expect.poll(stored(app, coach, 'trainer_regulation', rules)).toEqual(['12 deduct 3 2']);

  await page.getByTestId('coach-leave-start').fill('2026-04-10');
  await page.getByTestId('coach-leave-end').fill('2026-04-09');
  await tap(page, 'coach-leave-add');
  await page.getByText('Последний день не может быть раньше первого').waitFor();
  await page.getByTestId('coach-leave-end').fill('2026-04-12');
  // The page's date is 29 March, so a leave from 10 April brings no notice about the past, while
  // one from 20 February does.
  expect(await page.getByTestId('coach-leave-past').count()).toBe(0);
  await page.getByTestId('coach-leave-start').fill('2026-02-20');
  await page.getByTestId('coach-leave-past').waitFor();
  await page.getByTestId('coach-leave-start').fill('2026-04-10');
  await tap(page, 'coach-leave-add');
  await page.getByTestId('coach-leave-row').getByText('10 апреля — 12 апреля').waitFor();
  // Both ends of the leave count: 10 to 12 April are three days, and the package moves from 30
  // April to 3 May.
  await expect.poll(stored(app, coach, 'active_contracts', 'expiry_date')).toEqual(['2026-05-03']);
  await app.screenshot(page, 'rules-leave');
  await expectAccessible(page);
});

test('tiles are rearranged by a long press and a drag, and a client gets rules of his own in that order', async () => {
  const regulation = {
    ...defaultRegulation(),
    configuredAt: '2026-03-01T09:00:00Z',
    enabledClauses: ['no_show', 'client_pause'],
    clientPauseMaxDays: 10,
  };
  const coach = await coachWith(app, { ...people().base, regulation });
  const page = await openOnThatDay(app, coach);
  const tile = (code: string) => page.getByTestId(`clause-tile-${code}`);
  const firstTile = () => page.getByTestId('clause-grid').getByRole('button').first().getAttribute('data-testid');
  await openProfile(page, 'profile-regulation-row');

  await tile('no_show').evaluate((element) => element.scrollIntoView({ block: 'center' }));
  const [first, second] = [await pointOf(tile('client_lateness')), await pointOf(tile('no_show'))];
  // The first stroke goes nowhere: it holds the tile until the hint appears. After that the second
  // stroke can move it without another hold.
  await drag(page, second, second, () => page.getByText('Тащите плитку на новое место').waitFor());
  await drag(page, second, first);
  await expect.poll(firstTile).toBe('clause-tile-no_show');
  // Neither the hold nor the drag has counted as a tap, which would have switched the clause off.
  expect(await tile('no_show').getAttribute('aria-pressed')).toBe('true');

  await goTo(page, 'Клиенты');
  await page.getByRole('button', { name: 'Анна Смирнова' }).first().click();
  await tap(page, 'client-regulation-edit-btn');
  expect(await firstTile()).toBe('clause-tile-no_show');
  await tile('no_show').click();
  const overrides = stored(
    app,
    coach,
    'client_policy_overrides',
    `to_json(enabled_clauses)::text || client_pause_max_days`,
  );
  // The client's row holds the whole outcome and not just the change: no_show is gone from the
  // list, and the 10 days come from the coach's rules.
  await expect.poll(overrides).toEqual(['["client_pause"]10']);
  await app.screenshot(page, 'rules-client');
  await button(page, 'Сбросить к шаблону тренера').click();
  // Going back to the coach's template removes the row, so from then on nothing of the client's
  // own is stored.
  await expect.poll(overrides).toEqual([]);
});
