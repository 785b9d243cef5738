/** What the open dashboard does while the coach taps, marks sets and waits. Times are in ms. */
import type { Page, Request } from 'playwright-core';
import { isRecord, listOf } from '@/core/narrow';
import { MARKS_PER_COPY } from '@/persistence/offline/deviceMemory';
import { PIECEWISE_COPY_KEY } from '@/persistence/offline/documentCopy';
import { type MainThreadUse, traceMainThread } from './mainThread';

export interface Mark extends MainThreadUse {
  /** Such as "POST notes × 1". */
  readonly requests: readonly string[];
}

export interface Poll {
  readonly redraws: number;
  readonly changed: boolean;
}

/** Two of them also write the copy. */
const MARKS = 2 * MARKS_PER_COPY + 1;
/** So many marks fit between two polls. */
const MARKS_IN_A_ROW = 11;

/** Taps from the first screen on, while the indexes are built, until the first copy is written. Gives their delays. */
export async function tapUntilCopied(page: Page): Promise<number[]> {
  const chips = [];
  for (const period of ['month', 'day']) chips.push(await page.getByTestId(`tiles-period-${period}`).boundingBox());
  while (!(await isStored(page, PIECEWISE_COPY_KEY))) {
    for (const chip of chips) {
      if (chip) await page.touchscreen.tap(chip.x + chip.width / 2, chip.y + chip.height / 2);
      await page.waitForTimeout(250);
    }
  }
  return page.evaluate(() => probe.tapDelays.splice(0));
}

/** Asks for the clients' news as a page does that comes back into view. The next poll is then half a minute away. */
export function poll(page: Page): Promise<Poll> {
  return page.evaluate(async () => {
    const send = window.fetch;
    const [commits, state] = [probe.commits, workbench.store.getState()];
    let [open, answered] = [0, 0];
    window.fetch = async (address, options) => {
      open++;
      const answer = await send(address, options);
      await answer.clone().arrayBuffer();
      open--;
      answered++;
      return answer;
    };
    for (let seen = 0; seen === 0 || open > 0 || seen !== answered; ) {
      // Not heard while a poll of the page's own is under way.
      if (open + answered === 0) document.dispatchEvent(new Event('visibilitychange'));
      seen = answered;
      await new Promise((resolve) => setTimeout(resolve, 700));
    }
    window.fetch = send;
    return { redraws: probe.commits - commits, changed: workbench.store.getState() !== state };
  });
}

/** Always the same number, and none is left out. */
export async function markSets(page: Page): Promise<Mark[]> {
  const marks: Mark[] = [];
  while (marks.length < MARKS) {
    // A poll puts off the next, which would count as a mark's work.
    if (marks.length % MARKS_IN_A_ROW === 0) await poll(page);
    marks.push(await markSet(page));
  }
  return marks;
}

/** In the page: one more set of the last exercise done, until it is kept, saved, and "Сохранено" has popped up. */
export async function addSet(): Promise<void> {
  const { actions, store } = workbench;
  const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));
  const last = store.getState().workoutSets.at(-1);
  if (!last) throw new Error('The document has no sets');
  const { recordedBy, ...set } = last;
  await pause(0);

  performance.mark('from');
  actions.addWorkoutSet({ ...set, id: `ws-${crypto.randomUUID()}`, setIndex: set.setIndex + 1 });
  await store.whenSettled();
  await pause(500);
  performance.mark('until');
}

async function markSet(page: Page): Promise<Mark> {
  const traced = traceMainThread(page, () => page.evaluate(addSet));
  const requests = await requestsOf(page, () => traced);
  return { ...(await traced), requests };
}

/** What the page asked of the database meanwhile. */
export async function requestsOf(page: Page, work: () => Promise<unknown>): Promise<string[]> {
  const requests: Request[] = [];
  // The usage counters leave by a timer of their own.
  const note = (request: Request) => /\/rest\/v1\/(?!rpc\/usage_bump)/.test(request.url()) && requests.push(request);
  page.on('request', note);
  await work();
  page.off('request', note);
  return requests.map(describe);
}

function describe(request: Request): string {
  const table = new URL(request.url()).pathname.replace('/rest/v1/', '');
  const body: unknown = request.postDataJSON();
  return `${request.method()} ${table} × ${listOf(isRecord(body) ? body['p_rows'] : body).filter(isRecord).length}`;
}

export function isStored(page: Page, prefix: string): Promise<boolean> {
  return page.evaluate((start) => Object.keys(localStorage).some((key) => key.startsWith(start)), prefix);
}
