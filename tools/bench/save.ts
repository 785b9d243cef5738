/*
 * Measures loading and saving on the real dashboard in one browser context. It starts from the
 * server, taps while the first copy is being made, polls, marks sets, and finally starts from the
 * offline copy several times. Later steps need what the earlier ones leave behind: the reads of
 * the first start, and the copies stored by its page. Where a time depends much on the machine, it
 * is also given as a multiple of a plain transfer or read made on the same one.
 */
import type { BrowserContext } from 'playwright-core';
import { userScopedKey } from '@/core/storage/scopedKeys';
import { COPY_DATABASE } from '@/persistence/cloudDataStore';
import { type Mark, markSets, poll, tapUntilCopied } from '../../e2e/speed/atWork';
import { fullSpeed, SLOWDOWN } from '../../e2e/speed/slowPhone';
import { plainRead, plainTransfer, startFromCopy, startFromServer, storePlainCopy } from '../../e2e/speed/starts';
import { returningVisit } from '../../e2e/support/coach';
import { FULL_SIZE } from '../seed/sizes';
import { withBenchBrowser } from './benchBrowser';
import { limitTable } from './limitTable';
import { LIMITS } from './saveLimits';
import type { Section } from './section';
import { timingOf } from './timing';

/**
 * Repeated so that a median can be taken, since a single start may be disturbed by other work on
 * the machine.
 */
const OFFLINE_STARTS = 3;

export const save: Section = {
  name: 'save',
  title: `loading and saving in Chromium, the real dashboard on screen, the processor slowed ${SLOWDOWN} times`,
  run: () =>
    withBenchBrowser(FULL_SIZE, async ({ seeded: { coach }, device }) =>
      measure(await device(returningVisit(coach)), coach.id),
    ),
};

async function measure(device: BrowserContext, coachId: string): Promise<string[]> {
  const { row, misses } = limitTable();

  // The `reads` are kept for the plain transfer further down, which gives this start something to
  // be compared with.
  const { page, ms, reads } = await startFromServer(device);
  const taps = timingOf(await tapUntilCopied(page));
  row('a tap while the indexes and the first copy are made', taps.median, LIMITS.usualTap);
  row('  the worst of them', taps.worst, LIMITS.worstTap);
  // The dashboard's clock may redraw it during one poll, but not during two.
  const redraws = Math.min((await poll(page)).redraws, (await poll(page)).redraws);
  row('redraws by a poll without news', redraws, LIMITS.redrawsByPoll);

  // These marks are made while the processor is still slowed. The slowdown is lifted only
  // afterwards, for the second series, and is not put back on this page.
  const marks = await markSets(page);
  await fullSpeed(page);
  const unslowed = (await markSets(page)).map(({ work }) => work);
  // Has to happen before the page is closed, and gives the key under which the plain copy is read
  // below.
  const plainCopy = await storePlainCopy(page);
  await page.close();
  // Picks one figure out of all the marks and sums it up, so each row can choose its median, first
  // or worst.
  const of = (figure: (mark: Mark) => number) => timingOf(marks.map(figure));
  row('a mark: action, stash, save, copy and redraws in all', of(({ work }) => work).median, LIMITS.mark);
  row(
    `  the same at full speed, times ${SLOWDOWN} (a crowded machine spoils it less)`,
    timingOf(unslowed).median * SLOWDOWN,
    LIMITS.mark,
  );
  row('  the first after the load', of(({ work }) => work).first);
  row('  the dearest, with what the collector did meanwhile', of(({ work }) => work).worst);
  row('  its longest task, frames included', of(({ longestTask }) => longestTask).median, LIMITS.longestTask);
  row('  the longest task of all marks', of(({ longestTask }) => longestTask).worst);
  row('  its requests', of(({ requests }) => requests.length).median, LIMITS.requestsOfMark);
  row(
    '  besides: frames that the browser draws for the save mark',
    of(({ frames }) => frames).median,
    LIMITS.framesOfMark,
  );
  row('  besides: these frames in all', of(({ drawing }) => drawing).median);

  const transfer = await plainTransfer(device, reads);
  row('the screen from the server', ms);
  // If the plain transfer takes 900 ms and the screen 1500, the row shows about 1.7 and keeps
  // within the limit of 2.
  row(`  times the plain transfer (${transfer.toFixed(0)})`, ms / transfer, LIMITS.fromServer);

  const [starts, plainReads]: [number[], number[]] = [[], []];
  // Starts and plain reads take turns, so a busy spell of the machine falls on both sides of the
  // ratio. Each page is closed before the plain read, to keep its work out of that time.
  while (starts.length < OFFLINE_STARTS) {
    const start = await startFromCopy(device);
    await start.page.close();
    starts.push(start.ms);
    plainReads.push(await plainRead(device, plainCopy));
  }
  const [start, plain] = [timingOf(starts).median, timingOf(plainReads).median];
  row('the screen from the offline copy', start);
  row(`  times reading and parsing it as plain JSON (${plain.toFixed(0)})`, start / plain, LIMITS.fromCopy);
  // Has no limit: it only shows how much of the start goes into reading the texts that the store
  // itself keeps for this coach.
  const packed = await plainRead(device, userScopedKey(COPY_DATABASE, coachId));
  row(`  times reading and parsing its packed texts (${packed.toFixed(0)})`, start / packed);
  return misses;
}
