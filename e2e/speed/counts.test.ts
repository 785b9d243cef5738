/** What can be counted of the application's speed. The times are `npm run bench`'s. */
import { expect, test } from 'vitest';
import { PIECEWISE_COPY_KEY } from '@/persistence/offline/documentCopy';
import { seedTestBackend } from '../../tools/seed/seedTestBackend';
import { returningVisit } from '../support/coach';
import { setUpJourneys } from '../support/journeys';
import { allSaved, documentOf, loadWorkbench } from '../support/workbench';
import { addSet, isStored, poll, requestsOf } from './atWork';
import { installProbe } from './slowPhone';
import { startFromCopy } from './starts';

const app = setUpJourneys();

test('a poll without news redraws nothing, a mark is one row, and an offline start brings everything back', async () => {
  const { coach } = await seedTestBackend(app.backend);
  const page = await app.blankPage(returningVisit(coach, { context: { serviceWorkers: 'block' } }));
  await page.addInitScript(installProbe);
  await loadWorkbench(page);
  await allSaved(page);
  await expect.poll(() => isStored(page, PIECEWISE_COPY_KEY)).toBe(true);

  // The dashboard's clock redraws it once a minute, which may fall into a poll; a poll that redraws does so each time.
  await expect.poll(() => poll(page), { timeout: 60_000 }).toEqual({ redraws: 0, changed: false });

  const requests = await requestsOf(page, () => page.evaluate(addSet));
  expect(requests.filter((request) => !request.startsWith('GET '))).toEqual(['POST rpc/make_rows × 1']);

  const { workoutSets, sessions, clients } = await documentOf(page);
  await page.close();
  const offline = await startFromCopy(page.context());
  expect(await documentOf(offline.page)).toMatchObject({ workoutSets, sessions, clients });
});
