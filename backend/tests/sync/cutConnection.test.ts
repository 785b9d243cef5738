/** A save that needs every step, with the connection cut at each of its requests in turn. */
import { expect, test } from 'vitest';
import type { AppState } from '@/model/records/appState';
import type { CloudTable } from '@/persistence/save/cloudTable';
import { TABLES } from '@/persistence/save/cloudTables';
import { setUpApplication } from '../persistence/application';
import { type Cut, coachWith, onServer, watchLine } from './devices';
import { contentOf, everySlice } from './everySlice';

const app = setUpApplication();

/**
 * First where the connection breaks, then what happens next. With a cut before the answer the
 * server may have done the work although the page sees a failure.
 */
const CASES: [Cut, 'goes on' | 'is reopened' | 'takes the edit back'][] = [
  ['before the request', 'is reopened'],
  ['before the answer', 'is reopened'],
  ['before the answer', 'goes on'],
  ['before the answer', 'takes the edit back'],
];

test.each(CASES)('cut %s, the page %s: device and server agree', { timeout: 300_000 }, async (how, then) => {
  const line = watchLine();
  let calls: string[] = [];
  // Each round starts with fresh data and cuts one request later. The loop ends with the first
  // save that succeeds: if a save makes 5 requests and each cut fails it, rounds 0 to 4 fail and
  // round 5 finishes.
  for (let at = 0, finished = false; !finished; at++) {
    const { before, after } = everySlice();
    const edited = then === 'takes the edit back' ? revocable(before, after) : after;
    const { coach, device, page } = await coachWith(app.backend(), before);
    line.restore();
    // Set after the account has been filled, so the cut falls into the save under test and not
    // into the preparation.
    line.cut = { at, how };
    finished = await page.save(edited).then(
      () => true,
      () => false,
    );
    calls = line.writes().map(({ call }) => call);
    line.restore();

    const wanted = then === 'takes the edit back' ? before : edited;
    const next = then === 'is reopened' ? device.open() : page;
    // A reopened page has to load, so it shows what the device and the server kept. A page that
    // goes on is given the wanted state directly.
    const shown = next === page ? wanted : await next.load();
    await next.save(shown);
    expect(contentOf(shown), `on the device, request ${at}`).toEqual(contentOf(wanted));
    expect(contentOf(await onServer(coach)), `on the server, request ${at}`).toEqual(contentOf(wanted));
    expect([...device.items.keys()].join(), `request ${at}`).not.toContain('unsaved-edits');
  }

  const deletable = Object.values<CloudTable>(TABLES).filter((table) => table.deletion);
  // The calls are those of the last round, which ran through. Asking for a POST and a DELETE on
  // each deletable table proves that the sample edit reaches them, and so that the cuts did too.
  expect(calls).toEqual(expect.arrayContaining(deletable.flatMap(({ name }) => [`POST ${name}`, `DELETE ${name}`])));
});

/** Without the records that the server keeps for good, or keeps when they are newer. */
function revocable(before: AppState, after: AppState): AppState {
  // These parts are taken from the state before the edit, so that going back to it asks nothing of
  // the server that it would refuse.
  const { contractEvents, attentionSnooze, exerciseSetups } = before;
  return { ...after, contractEvents, attentionSnooze, exerciseSetups: exerciseSetups.slice(0, 1) };
}
