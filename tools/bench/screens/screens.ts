import { readdirSync } from 'node:fs';
import type { Page } from 'playwright-core';
import { copyForm } from '../../../e2e/saving/deviceStorage';
import { SLOWDOWN, slowTab } from '../../../e2e/speed/slowPhone';
import { returningVisit } from '../../../e2e/support/coach';
import { type CoachSize, FULL_SIZE, SMALL_SIZE, USUAL_SIZE } from '../../seed/sizes';
import { type BenchBrowser, withBenchBrowser } from '../benchBrowser';
import type { Section } from '../section';
import { timingOf } from '../timing';
import type { Scene, Step } from './scene';

const BUDGETS = { tap: 100, open: 300, wait: 2000 };
const MOST_TIMES_USUAL = 2;
const ROUNDS = 5;
/** Long enough for an opening animation to end and for the save that a step may start. */
const PAUSE_MS = 1200;

/** Hears of each figure as soon as it is taken. */
type Report = (name: string, ms: number, budget: number) => void;

export const screens: Section = {
  name: 'screens',
  title: `taps and openings in Chromium until they are painted, the processor slowed ${SLOWDOWN} times`,
  async run({ scenes, small }) {
    const names = readdirSync(import.meta.dirname)
      .flatMap((file) => /^(.+)\.scene\.ts$/.exec(file)?.[1] ?? [])
      .filter((name) => scenes.length === 0 || scenes.includes(name));
    const misses: string[] = [];
    const usual = new Map<string, number>();

    function printUsual(name: string, ms: number): void {
      usual.set(name, ms);
      console.log(row(name, '', ms));
    }
    function printBusy(name: string, ms: number, budget: number): void {
      const usualMs = usual.get(name) ?? Number.NaN;
      const isOver = ms > budget || ms > MOST_TIMES_USUAL * usualMs;
      console.log(`${row(name, ms, usualMs, budget)}${isOver ? '  OVER' : ''}`);
      if (isOver) misses.push(`${name}: ${ms.toFixed(0)} ms, ${usualMs.toFixed(0)} with the usual seed`);
    }

    console.log(row('', 'busy', 'usual', 'budget'));
    await playAll(names, small ? SMALL_SIZE : USUAL_SIZE, misses, printUsual);
    if (!small) await playAll(names, FULL_SIZE, misses, printBusy);
    return misses;
  },
};

function row(name: string, ...figures: readonly (number | string)[]): string {
  const cells = figures.map((figure) => (typeof figure === 'number' ? figure.toFixed(0) : figure).padStart(8));
  return `${name.padEnd(66)}${cells.join('')}`;
}

function playAll(names: readonly string[], size: CoachSize, misses: string[], report: Report): Promise<void> {
  return withBenchBrowser(size, async (bench) => {
    for (const name of names) {
      await play(name, bench, report).catch((error: unknown) => misses.push(`${name} did not end: ${error}`));
    }
  });
}

async function play(name: string, { seeded, device }: BenchBrowser, report: Report): Promise<void> {
  const { scene }: { scene: Scene } = await import(`./${name}.scene.ts`);
  const [client] = seeded.clients;
  if (!client) throw new Error('The seed has no client with a login');
  const phone = await device(scene.role === 'coach' ? returningVisit(seeded.coach) : { user: client });
  try {
    const page = await slowTab(phone);
    await page.goto('/');
    await page.locator('.home-blocks').waitFor();
    await page.waitForLoadState('networkidle');
    // A new device writes its first copy once; the section `save` times the taps meanwhile.
    while (scene.role === 'coach' && !(await copyForm(page))) await page.waitForTimeout(500);
    page.setDefaultTimeout(30_000);
    const timeAs = (budget: number) => async (title: string, step: Step) =>
      report(`${name}: ${title}`, await medianOf(page, step), budget);
    const stopwatch = { tap: timeAs(BUDGETS.tap), open: timeAs(BUDGETS.open), wait: timeAs(BUDGETS.wait) };
    await scene.play(page, stopwatch, seeded);
  } finally {
    await phone.close();
  }
}

async function medianOf(page: Page, step: Step): Promise<number> {
  const times: number[] = [];
  for (let round = 0; round <= ROUNDS; round++) {
    await page.waitForTimeout(PAUSE_MS);
    const watch = await page.evaluateHandle(watchAnswer, step.shows);
    await step.act(round);
    const answer = await page.waitForFunction(({ result }) => result(), watch, { polling: 100 });
    times.push(Number(await answer.jsonValue()));
    await watch.evaluate(({ stop }) => stop());
    await step.undo?.();
  }
  return timingOf(times.slice(1)).median;
}

/** In the page: the time from the last tap or key until the frame that shows its answer is painted. */
function watchAnswer(shows: string | undefined) {
  const listening = new AbortController();
  let latest: { readonly from: number; ms?: number } | undefined;
  function onInput({ timeStamp }: Event) {
    const input: NonNullable<typeof latest> = { from: timeStamp };
    latest = input;
    requestAnimationFrame(function onFrame() {
      if (latest !== input || listening.signal.aborted) return;
      if (shows && !document.querySelector(shows)) return void requestAnimationFrame(onFrame);
      // The first task after a frame runs when that frame is painted.
      const channel = new MessageChannel();
      channel.port1.onmessage = () => Object.assign(input, { ms: performance.now() - input.from });
      channel.port2.postMessage(null);
    });
  }
  for (const kind of ['pointerup', 'click', 'keydown', 'input']) {
    window.addEventListener(kind, onInput, { capture: true, signal: listening.signal });
  }
  return { result: () => latest?.ms, stop: () => listening.abort() };
}
