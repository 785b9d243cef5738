/*
 * Benchmarks the drawing of exercise animations in a slowed Chromium and puts the timings in a
 * table. The page script is bundled in memory, injected into a tab and run there; the times it
 * returns are then summarised. The section returns the misses that the table has collected.
 */
import { join } from 'node:path';
import { chromium } from 'playwright-core';
import { build } from 'vite';
import { SLOWDOWN, slowTab } from '../../../e2e/speed/slowPhone';
import { CHROMIUM_ARGS, requireChromium } from '../../chromium';
import { frameTable } from '../frameTable';
import type { Section } from '../section';
import { timingOf } from '../timing';
import type { FrameTimes } from './inPage';

const ROWS = 5;

export const animation: Section = {
  name: 'animation',
  title: `a frame of every exercise's animation on a 3× display, the processor slowed ${SLOWDOWN} times`,
  async run() {
    const times = await timeInBrowser();
    const table = frameTable();
    // Ranks exercises by the median of the chosen figure, slowest first, and keeps the top five.
    const slowest = (figures: 'drawn' | 'rasterised') =>
      times
        .map((exercise) => ({ name: exercise.exerciseId, timing: timingOf(exercise[figures]) }))
        .sort((a, b) => b.timing.median - a.timing.median)
        .slice(0, ROWS);
    // Frames are pooled, so an exercise with more shots weighs more in this row.
    table.row('all frames', timingOf(times.flatMap(({ drawn }) => drawn)));
    for (const { name, timing } of slowest('drawn')) table.row(`slowest of ${times.length}: ${name}`, timing);
    for (const { name, timing } of slowest('rasterised')) {
      table.row(`with its pixels: ${name}`, timing, 'no graphics processor here');
    }
    return table.misses;
  },
};

async function timeInBrowser(): Promise<FrameTimes[]> {
  // Bundled as an immediately run script, since it is injected as plain text, and `write: false`
  // keeps it off the disk.
  const built = await build({
    configFile: false,
    logLevel: 'error',
    resolve: { tsconfigPaths: true },
    build: { write: false, lib: { entry: join(import.meta.dirname, 'inPage.ts'), formats: ['iife'], name: 'bench' } },
  });
  // Vite may return one result or an array; flattening handles both.
  const [result] = [built].flat();
  if (!result || !('output' in result)) throw new Error('The animation could not be built.');

  const browser = await chromium.launch({ executablePath: requireChromium(), args: CHROMIUM_ARGS });
  try {
    const page = await slowTab(await browser.newContext());
    await page.addScriptTag({ content: result.output[0].code });
    // A player draws sixty frames a second, so it is the compiled code that counts.
    await page.evaluate(() => timeEveryExercise());
    // The first run's times are discarded; it only warms up the code.
    return await page.evaluate(() => timeEveryExercise());
  } finally {
    await browser.close();
  }
}
