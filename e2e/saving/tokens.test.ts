/** What can happen to the sign-in and to the clock between two requests of one save. */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { contentOf, everySlice } from '../../backend/tests/sync/everySlice';
import { LINE_IS_DOWN } from '../support/line';
import { watchForToast } from '../support/screen';
import { allSaved } from '../support/workbench';
import { editInto, setUpSaving, shown, signIn } from './coachAtWork';
import { DAY_MS, HOUR_MS, timePassesOnServer } from './serverClock';

const { app, atWork, agreed, onServer } = setUpSaving();
/**
 * Names a call in the middle of a save, so that requests have gone out before the change and more
 * are to come after it.
 */
const MIDDLE_OF_THE_SAVE = 'POST sessions';
const REFRESH = 'POST token';
const TOKEN_REFUSED = /status of 401/;

/**
 * Prepares a page that holds the first sample state, and hands back the edit to the second one
 * unstarted, so that a test can arrange its disturbance first.
 */
async function aboutToSave() {
  const { before, after } = everySlice();
  const { coach, page, line } = await atWork('snapshot', before);
  // All that was stored long ago: a clock that jumps while an edit waits makes that older than it is.
  await app.backend.sql('delete from typing_times where coach_id = $1', [coach.id]);
  // Collects the status of each renewal of the token, in order. An empty list means that none was
  // asked for.
  const refreshes: number[] = [];
  page.on('response', (response) => {
    if (response.url().includes('grant_type=refresh_token')) refreshes.push(response.status());
  });
  // Compares with what the page and the server agree on, so an edit that stayed only on the device
  // does not pass.
  const expectAllSaved = async () => expect(contentOf(await agreed(coach, page))).toEqual(contentOf(after));
  return { coach, page, line, refreshes, edit: () => editInto(page, after), expectAllSaved };
}

test.each([
  ['the phone sleeps until its token has run out', 2 * HOUR_MS, 2 * HOUR_MS, [200]],
  ['the token runs out, and a slow clock does not know', 2 * HOUR_MS, 0, [200]],
  ['the clock jumps a day ahead', 0, DAY_MS, [200]],
  ['the clock jumps a day back', 0, -DAY_MS, []],
])('%s: the save goes on, with one new token at most', async (_, serverShift, deviceShift, wantedRefreshes) => {
  app.expectErrors(TOKEN_REFUSED);
  const { page, line, refreshes, edit, expectAllSaved } = await aboutToSave();
  line.before(MIDDLE_OF_THE_SAVE, async () => {
    // The device's clock has to be set first. Once the server's clock is moved, Date.now() in this
    // process includes that shift: with two hours on both sides, the device would end up four
    // hours ahead.
    await page.clock.setSystemTime(Date.now() + deviceShift);
    timePassesOnServer(serverShift);
  });
  await edit();
  await expectAllSaved();
  // One status of 200 means a single renewal for the whole save, however many requests met the
  // expired token. A clock put back a day gives no cause for any.
  expect(refreshes).toEqual(wantedRefreshes);
  expect(await page.evaluate(() => workbench.store.saveError.get())).toBeNull();
});

test.each(['before the request', 'before the answer'] as const)(
  'the token runs out and its renewal is cut %s: nobody is signed out, and the save ends when the line is back',
  async (how) => {
    app.expectErrors(TOKEN_REFUSED, LINE_IS_DOWN);
    const { page, line, edit, expectAllSaved } = await aboutToSave();
    line.before(MIDDLE_OF_THE_SAVE, async () => {
      timePassesOnServer(2 * HOUR_MS);
      // Only the renewal is cut; undefined lets other calls pass. Cut before the answer, the
      // server has already handled the request, though the page never hears of it.
      line.onCall = ({ name }) => (name === REFRESH ? how : undefined);
    });
    await edit();
    await shown(page, 'save-failure').waitFor();

    // The cut has to be lifted before the line returns, or the renewal would fail again.
    line.onCall = null;
    await line.comeBack(page);
    await expectAllSaved();
  },
);

test('the session is ended on the server: what was not saved is there after the next sign-in', async () => {
  app.expectErrors(TOKEN_REFUSED, /status of 400.*refresh_token/);
  const { coach, page, line, edit, expectAllSaved } = await aboutToSave();
  line.before(MIDDLE_OF_THE_SAVE, async () => {
    // With its session gone the refresh token is refused with 400, and the shifted clock makes the
    // access token useless too, so only a new sign-in helps.
    await app.backend.sql('delete from auth.sessions where user_id = $1', [coach.id]);
    timePassesOnServer(2 * HOUR_MS);
  });
  await edit();
  // The watch starts before the sign-in, because the toast may come and go before the last
  // comparison is over.
  const toastSeen = await watchForToast(page, /^Восстановлены правки без сети/);
  await signIn(page, coach);
  await expectAllSaved();
  await toastSeen();
});

test('what is typed after the clock has been put back still replaces what was typed before', async () => {
  const { coach, page, line } = await atWork('snapshot');
  // The clock goes back while the first text is being sent, so the second text carries a time a
  // day earlier than the first. It still has to win, since it was typed later on the same device.
  line.before('POST client_exercise_setups', () => page.clock.setSystemTime(Date.now() - DAY_MS));
  await typeSetup(page, 'сиденье 4');
  await allSaved(page);
  await typeSetup(page, 'сиденье 5');
  await allSaved(page);
  expect((await onServer(coach)).exerciseSetups).toMatchObject([{ setup: 'сиденье 5' }]);
});

function typeSetup(page: Page, text: string): Promise<void> {
  return page.evaluate((text) => {
    // Edits the setups that the document already has, so the server must end with one setup and
    // not with a second beside it.
    for (const { clientId, exerciseId } of workbench.store.getState().exerciseSetups) {
      workbench.actions.setExerciseSetup(clientId, exerciseId, text);
    }
  }, text);
}
