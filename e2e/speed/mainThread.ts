import type { Page } from 'playwright-core';
import { sumOf } from '@/core/arithmetic';

/** In ms of the thread's own processor time, which other programs on the machine disturb less than the clock's. */
export interface MainThreadUse {
  /** All tasks but the frames: scripts, React's redraws, storage, network, garbage collection. */
  readonly work: number;
  /** The browser's style, layout and paint. Each frame is a task of its own, and a tap is served between them. */
  readonly drawing: number;
  readonly frames: number;
  /** Of either kind: the longest that a tap could have waited. */
  readonly longestTask: number;
}

interface TraceEvent {
  readonly name: string;
  readonly pid: number;
  readonly tid: number;
  /** All in microseconds. */
  readonly ts: number;
  readonly dur?: number;
  readonly tdur?: number;
  readonly args?: { readonly src_file?: string; readonly src_func?: string };
}

/** Frames, and the reports that they were shown, are tasks that the browser's compositor has posted. */
const COMPOSITOR_SOURCES = 'cc/';

/** Counts the tasks from the one in which the page marks "from" up to the one in which it marks "until". */
export async function traceMainThread(page: Page, run: () => Promise<void>): Promise<MainThreadUse> {
  const browser = page.context().browser();
  if (!browser) throw new Error('The page has no browser to trace.');
  await browser.startTracing(page, { categories: ['toplevel', 'blink.user_timing'] });
  let events: readonly TraceEvent[];
  try {
    await run();
  } finally {
    events = JSON.parse((await browser.stopTracing()).toString()).traceEvents;
  }

  const [from, until] = ['from', 'until'].map((mark) => events.find(({ name }) => name === mark));
  if (!from || !until) throw new Error('The trace lacks the marks of the page.');
  const tasks = events.filter(({ name, pid, tid, ts, dur = 0 }) => {
    const isTask = name === 'ThreadControllerImpl::RunTask' && pid === from.pid && tid === from.tid;
    return isTask && ts + dur > from.ts && ts + dur < until.ts;
  });
  const frames = tasks.filter(({ args }) => args?.src_func?.includes('BeginMainFrame'));
  if (frames.length === 0) throw new Error('The trace shows no frame: this browser names its tasks otherwise.');

  const ms = ({ tdur = 0 }: TraceEvent) => tdur / 1000;
  const drawing = sumOf(
    tasks.filter(({ args }) => args?.src_file?.startsWith(COMPOSITOR_SOURCES)),
    ms,
  );
  return { work: sumOf(tasks, ms) - drawing, drawing, frames: frames.length, longestTask: Math.max(...tasks.map(ms)) };
}
