/**
 * The speed of the full seeded coach. Other work on the machine can only add time, so what misses its limit is taken
 * again a few times; `npm run bench -- save` measures the same without a second chance.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { timingOf } from '../../tools/bench/timing';
import { cachedSeed } from '../../tools/seed/cachedSeed';
import { FULL_SIZE } from '../../tools/seed/sizes';
import { returningVisit } from '../support/coach';
import { setUpJourneys } from '../support/journeys';
import { type Mark, markSets, poll, tapUntilCopied } from './atWork';
import { LIMITS } from './limits';
import { plainRead, plainTransfer, startFromCopy, startFromServer, storePlainCopy } from './starts';

const seed = cachedSeed();
const app = setUpJourneys({ openData: seed.openData });

test('a busy coach on a slow phone: opens from the server, marks sets, opens again without a network', async () => {
  const { coach } = await seed.signIn(app.backend);
  // Kept outside the measurement so that a retry can close the whole previous context and start on
  // a device without a copy; the last one stays open for the steps below.
  let opened: Page | undefined;

  const { page, sets } = await withinLimits('first start', 3, async () => {
    await opened?.context().close();
    const blank = await app.blankPage(returningVisit(coach, { context: { serviceWorkers: 'block' } }));
    const start = await startFromServer(blank.context());
    opened = start.page;
    const taps = await tapUntilCopied(start.page);
    // No taps would mean that the copy was there before the first one, leaving no delay to judge.
    expect(taps.length, 'taps while the copy was being written').toBeGreaterThan(0);
    const { median, worst } = timingOf(taps);
    // A ratio, not a time: 6000 ms against 2000 ms for the bare requests gives 3, so a slower
    // machine weighs on both sides.
    const fromServer = start.ms / (await plainTransfer(blank.context(), start.reads));
    return { ...start, figures: { fromServer, usualTap: median, worstTap: worst } };
  });
  expect(sets).toBeGreaterThan(0.9 * FULL_SIZE.sets);

  // The dashboard's clock redraws it once a minute, which may fall into a poll.
  await withinLimits('poll', 3, async () => {
    const { redraws, changed } = await poll(page);
    // This expect throws out of withinLimits at once; only figures over their limit are measured
    // again.
    expect(changed, 'the document after a poll without news').toBe(false);
    return { figures: { redrawsByPoll: redraws } };
  });

  // Summed over all attempts, since the sets of a failed one stay in the document: two attempts of
  // 21 marks would add 42 to what the offline start must show.
  let marked = 0;
  await withinLimits('the median mark', 5, async () => {
    const marks = await markSets(page);
    marked += marks.length;
    for (const { requests } of marks) {
      expect(requests.filter((request) => request.includes('workout_sets'))).toEqual(['POST workout_sets × 1']);
    }
    const medianOf = (figure: (mark: Mark) => number) => timingOf(marks.map(figure)).median;
    return {
      figures: {
        mark: medianOf(({ work }) => work),
        longestTask: medianOf(({ longestTask }) => longestTask),
        framesOfMark: medianOf(({ frames }) => frames),
        requestsOfMark: medianOf(({ requests }) => requests.length),
      },
    };
  });
  // Comes after the marks because it lifts the page's slowdown, and before the close because it
  // reads the page's document. The context outlives the page and keeps both copies for the offline
  // start.
  const plainCopy = await storePlainCopy(page);
  await page.close();

  await withinLimits('offline start', 2, async () => {
    const start = await startFromCopy(page.context());
    await start.page.close();
    expect(start.sets).toBe(sets + marked);
    return { figures: { fromCopy: start.ms / (await plainRead(page.context(), plainCopy)) } };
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
      // The unrounded value is judged: 2.004 against a limit of 2 is a miss, though it prints as
      // "2 of 2".
      return { text: `${name} ${Number(value.toFixed(2))} of ${limit}`, isKept: value <= limit };
    });
    console.log(`${title}: ${figures.map(({ text }) => text).join(', ')}`);
    const missed = figures.filter(({ isKept }) => !isKept).map(({ text }) => text);
    // With 3 attempts, a miss in the first or second measures again; the third falls through to
    // the soft expect, which records the failure but lets the later measurements run.
    if (missed.length > 0 && attempt < attempts) continue;
    expect.soft(missed, `${title}: over the limit in each of ${attempts} attempts`).toEqual([]);
    return result;
  }
}
