/**
 * The promises of speed, on the full seeded coach. Other work on the machine can only add time, so a figure that misses
 * its limit is taken again a few times and the best counts; `npm run bench -- save` shows the medians.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { timingOf } from '../../tools/bench/timing';
import { cachedSeed } from '../../tools/seed/cachedSeed';
import { FULL_SIZE } from '../../tools/seed/sizes';
import { returningVisit } from '../support/coach';
import { setUpJourneys } from '../support/journeys';
import { markSet, poll, tapUntilCopied } from './atWork';
import { LIMITS } from './limits';
import { fullSpeed, SLOWDOWN } from './slowPhone';
import { plainRead, plainTransfer, startFromCopy, startFromServer } from './starts';

const SLOWED_MARKS = 10;

const seed = cachedSeed();
const app = setUpJourneys({ openData: seed.openData });

test('a busy coach on a slow phone: opens from the server, marks sets, opens again without a network', async () => {
  const { coach } = await seed.signIn(app.backend);
  let opened: Page | undefined;

  const { page, sets } = await withinLimits('first start', 4, async () => {
    await opened?.context().close();
    const blank = await app.blankPage(returningVisit(coach, { context: { serviceWorkers: 'block' } }));
    const start = await startFromServer(blank.context());
    opened = start.page;
    const taps = await tapUntilCopied(start.page);
    expect(taps.length, 'taps while the copy was being written').toBeGreaterThan(0);
    const { median, worst } = timingOf(taps);
    const fromServer = start.ms / (await plainTransfer(blank.context(), start.reads));
    return { ...start, figures: { fromServer, usualTap: median, worstTap: worst } };
  });
  expect(sets).toBeGreaterThan(0.9 * FULL_SIZE.sets);

  // The dashboard's clock redraws it once a minute, which may fall into a poll.
  await withinLimits('poll', 3, async () => {
    const { redraws, changed } = await poll(page);
    expect(changed, 'the document after a poll without news').toBe(false);
    return { figures: { redrawsByPoll: redraws } };
  });

  let marked = 0;
  await withinLimits('mark', 30, async () => {
    // A poll puts off the next, which would count as the mark's work.
    if (++marked % 8 === 0) await poll(page);
    // The browser slows a thread by the clock, so on a crowded machine it counts every wait for a core four times over.
    // When that spoils all of the first marks, the thread's own time at full speed is multiplied instead.
    const factor = marked > SLOWED_MARKS ? SLOWDOWN : 1;
    if (marked === SLOWED_MARKS + 1) await fullSpeed(page);
    const { work, longestTask, frames, requests } = await markSet(page);
    expect(requests.filter((request) => request.includes('workout_sets'))).toEqual(['POST workout_sets × 1']);
    return {
      figures: {
        mark: work * factor,
        longestTask: longestTask * factor,
        framesOfMark: frames,
        requestsOfMark: requests.length,
      },
    };
  });
  await page.close();

  await withinLimits('offline start', 6, async () => {
    const start = await startFromCopy(page.context());
    await start.page.close();
    expect(start.sets).toBe(sets + marked);
    return { figures: { fromCopy: start.ms / (await plainRead(page.context(), coach.id)) } };
  });
});

type Figures = Partial<Record<keyof typeof LIMITS, number>>;

/** Measures until all figures of one attempt keep their limits. Gives the last attempt. */
async function withinLimits<T extends { figures: Figures }>(
  title: string,
  attempts: number,
  measure: () => Promise<T>,
) {
  for (let attempt = 1; ; attempt++) {
    const result = await measure();
    const figures = Object.entries(result.figures).map(([name, value]) => {
      const limit: number = Reflect.get(LIMITS, name);
      return { text: `${name} ${Number(value.toFixed(2))} of ${limit}`, isKept: value <= limit };
    });
    console.log(`${title}: ${figures.map(({ text }) => text).join(', ')}`);
    const missed = figures.filter(({ isKept }) => !isKept).map(({ text }) => text);
    if (missed.length > 0 && attempt < attempts) continue;
    expect.soft(missed, `${title}: over the limit in each of ${attempts} attempts`).toEqual([]);
    return result;
  }
}
