import { expect, test } from 'vitest';
import { seedTestBackend } from '../tools/seed/seedTestBackend';
import { firstSave, openAsCoach } from './support/coach';
import { setUpJourneys } from './support/journeys';
import { keepForOffline } from './support/offline';
import { goBack, goTo } from './support/screen';
import { openProfile } from './support/settings';

const app = setUpJourneys();

/** What leads to a screen from the profile, and the screen's heading. */
const BEHIND_PROFILE = [
  [['profile-notes-row'], 'Заметки'],
  [['profile-own-workouts-row'], 'Мои тренировки'],
  [['profile-exercises-row'], 'Упражнения'],
  [['profile-programs-row'], 'Программы'],
  [['profile-equipment-row'], 'Оборудование'],
  [['profile-services-row'], 'Настройки'],
  [['profile-hours-row'], 'Настройки'],
  [['profile-regulation-row'], 'Настройки'],
  [['profile-partner-row'], 'Партнёр'],
  [['profile-settings-row'], 'Настройки'],
  [['profile-settings-row', 'settings-appearance-row'], 'Настройки'],
  [['profile-settings-row', 'settings-nav-notifications'], 'Настройки'],
  [['profile-settings-row', 'settings-nav-rewards'], 'Баллы и награды'],
] as const;

test('after one visit every screen of the coach opens without a server', async () => {
  // Only the backend's own addresses may fail: a script, a font or a picture that is missing fails the test.
  app.expectErrors(/net::ERR_.*\/(rest|auth|storage|api)\//, /Failed to fetch\n/);
  // The fonts that are only offered for headings are not kept; their samples fall back.
  app.expectErrors(/net::ERR_.*\/assets\/(?!inter|exo-2).*\.woff2/);
  const { coach, clients } = await seedTestBackend(app.backend);
  const page = await openAsCoach(app, { user: coach });
  await firstSave(page);
  await keepForOffline(page);
  // Else the browser's own cache could stand in for the worker's.
  await (await page.context().newCDPSession(page)).send('Network.clearBrowserCache');

  await app.backend.stop();
  try {
    await page.reload();
    await page.locator('.home-blocks').waitFor();
    const shows = async (heading: string) => {
      await page.getByRole('heading', { name: heading }).first().waitFor({ state: 'attached' });
      await page.getByText('Загрузка…').first().waitFor({ state: 'detached' });
      expect(await page.getByTestId('screen-load-error').count(), heading).toBe(0);
    };
    for (const tab of ['Календарь', 'Финансы', 'Клиенты']) {
      await goTo(page, tab);
      await shows(tab);
    }
    const name = clients[0]?.card.name ?? '';
    await page.getByText(name).first().click();
    await shows(name);
    await goBack(page);
    for (const [rows, heading] of BEHIND_PROFILE) {
      await openProfile(page, ...rows);
      await shows(heading);
    }
  } finally {
    await page.close();
    await app.backend.restart();
  }
});
