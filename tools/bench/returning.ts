/*
 * Measures how much a returning device has to fetch, and how long it takes, when the data has
 * changed since its last visit. For each of two sizes a phone starts once from the server, leaves
 * after its offline copy is stored, and starts from that copy. Then the rows are changed in the
 * database and the phone starts again on a slow line. Traffic is counted from the browser's own
 * network events, and the figures go into a limit table whose misses are returned.
 */
import type { BrowserContext, Page } from 'playwright-core';
import { PIECEWISE_COPY_KEY } from '@/persistence/offline/documentCopy';
import { isStored, poll } from '../../e2e/speed/atWork';
import { SLOWDOWN, slowTab } from '../../e2e/speed/slowPhone';
import { startFromCopy } from '../../e2e/speed/starts';
import { returningVisit } from '../../e2e/support/coach';
import { WORKBENCH_PATH } from '../../e2e/support/workbench/buildWorkbench';
import { FULL_SIZE, USUAL_SIZE } from '../seed/sizes';
import { type BenchBrowser, withBenchBrowser } from './benchBrowser';
import { limitTable } from './limitTable';
import type { Section } from './section';

/**
 * Throughput is given in bytes per second and latency in milliseconds: 200,000 bytes are the 1.6
 * Mbit/s named in the title.
 */
const MOBILE_LINE = { offline: false, latency: 150, downloadThroughput: 200_000, uploadThroughput: 94_000 };

/** The rows that the last full day has touched, written anew as another device would. */
const A_DAYS_WORK = `
  with day as (select date from sessions where status = 'done' group by 1 having count(*) > 2 order by 1 desc limit 1),
  held as (update sessions set time = time where date = (table day) returning id, client_id, contract_id),
  sets as (update workout_sets set reps = reps + 1 where session_id in (select id from held)),
  executions as (update exercise_executions set exercise_index = exercise_index where session_id in (select id from held)),
  cards as (update clients set sessions_left = sessions_left where id in (select client_id from held)),
  packages as (update active_contracts set sessions_left = sessions_left where id in (select contract_id from held)),
  charges as (update contract_events set type = type where session_id in (select id from held)),
  paid as (update payments set amount = amount where id = (select id from payments order by created_at desc limit 1))
  update workout_messages set body = body where id = (select id from workout_messages order by created_at desc limit 1)`;

export const returning: Section = {
  name: 'returning',
  title: `a start after a day's work elsewhere, on 1.6 Mbit/s and 150 ms, the processor slowed ${SLOWDOWN} times`,
  async run() {
    const { row, misses } = limitTable();
    for (const [name, size] of Object.entries({ usual: USUAL_SIZE, busy: FULL_SIZE })) {
      const { first, again, fromCopy, quietPoll } = await withBenchBrowser(size, measure);
      row(`${name}: KB of a first start`, first.bytes / 1000);
      // Relative to the first start, so the limit suits both sizes. If the first start takes
      // 1,200,000 bytes and the returning one 24,000, the row shows 2 and stays within 3.
      row(`${name}: per cent of them at a returning start`, (100 * again.bytes) / first.bytes, 3);
      row(`${name}: until it is online`, again.ms);
      // Dividing by the start from the copy takes out much of the speed of the machine, which the
      // bare milliseconds above still contain.
      row(`${name}: that, times the start from the copy (${fromCopy.toFixed(0)})`, again.ms / fromCopy, 1.5);
      row(`${name}: requests of a poll without news`, quietPoll.requests, 1);
      row(`${name}: its KB`, quietPoll.bytes / 1000, 5);
    }
    return misses;
  },
};

async function measure({ backend, seeded, device }: BenchBrowser) {
  // One browser context serves all the starts, so the copy stored by the first is there for the
  // later ones.
  const phone = await device(returningVisit(seeded.coach));
  // The server compresses its answers only for a caller on another machine.
  await phone.setExtraHTTPHeaders({ 'x-forwarded-for': '127.0.0.2' });
  const first = await startOnline(phone, false);
  await leave(first.page);
  const copy = await startFromCopy(phone);
  await copy.page.close();

  // Must follow the start from the copy and precede the next one: the stored copy is then behind
  // the server, and the returning start has something to fetch.
  await backend.exec(A_DAYS_WORK);
  const again = await startOnline(phone, true);
  await again.page.evaluate(() => workbench.store.whenSettled());
  // The last requests of the start itself end while the first poll runs.
  await poll(again.page);
  // The traffic object goes on counting, so its present values are copied. Without the spread both
  // names would mean the same object and the differences below would be 0.
  const before = { ...again.traffic };
  await poll(again.page);
  const quietPoll = { requests: again.traffic.requests - before.requests, bytes: again.traffic.bytes - before.bytes };
  return { first, again, fromCopy: copy.ms, quietPoll };
}

/** Until the document on the screen is the server's. */
async function startOnline(phone: BrowserContext, isOnMobileLine: boolean) {
  const page = await slowTab(phone);
  const session = await phone.newCDPSession(page);
  // Updated by the listeners for as long as the page is open, also after this function has
  // returned. The `bytes` in the result is a plain number and stays at what had arrived by the
  // time of going online.
  const traffic = { requests: 0, bytes: 0 };
  // The event for a finished request carries an id but no address, so the ids of data requests are
  // remembered when they are sent. Scripts and other files are thereby left out.
  const ofData = new Set<string>();
  await session.send('Network.enable');
  // The line and the listeners are set up before the page is opened; otherwise its first requests
  // would escape both.
  if (isOnMobileLine) await session.send('Network.emulateNetworkConditions', MOBILE_LINE);
  session.on(
    'Network.requestWillBeSent',
    ({ requestId, request }) => request.url.includes('/rest/v1/') && ofData.add(requestId),
  );
  // The length is that of the encoded data on the wire, so compression counts. Requests that fail
  // do not end here and are not counted.
  session.on('Network.loadingFinished', ({ requestId, encodedDataLength }) => {
    if (!ofData.has(requestId)) return;
    traffic.requests++;
    traffic.bytes += encodedDataLength;
  });
  await page.goto(WORKBENCH_PATH);
  // The last operand is also the result: once the dashboard is painted and the store is not
  // offline, the wait yields the milliseconds since the page began to load. The check runs every
  // 50 ms, so the figure can be late by about that much.
  const online = await page.waitForFunction(
    () => probe.dashboardPaintedAt && !workbench.store.saveStatus.get().offlineAt && performance.now(),
    null,
    { polling: 50 },
  );
  return { page, traffic, bytes: traffic.bytes, ms: Number(await online.jsonValue()) };
}

/**
 * A page closed too early would leave no complete copy for the next start. The copy is looked for
 * every half second, with no limit on the number of tries, and then the network must come to rest.
 */
async function leave(page: Page): Promise<void> {
  while (!(await isStored(page, PIECEWISE_COPY_KEY))) await page.waitForTimeout(500);
  await page.waitForLoadState('networkidle');
  await page.close();
}
