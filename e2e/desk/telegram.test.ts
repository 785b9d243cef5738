/*
 * Drives the application as if Telegram had opened it, and checks the bot's notices and the
 * phone's back gesture. `openInTelegram` puts a fake bridge into the page before the application's
 * own scripts run, with start data signed for a chat id. The journeys then tap through the page,
 * and `linksOf` reads from the database whether a user's chat is linked. Each journey takes a chat
 * id of its own.
 */
import { expect, it } from 'vitest';
import { signStartData } from '../../backend/local/api/telegramStartData';
import type { TestUser } from '../../backend/local/testBackend';
import { seedTestBackend } from '../../tools/seed/seedTestBackend';
import { returningVisit, settledCoach } from '../support/coach';
import { setUpJourneys } from '../support/journeys';
import { expectAccessible, goTo, tap } from '../support/screen';
import { openSettings } from '../support/settings';
import type { Visit } from '../support/visit';
import { expectText } from './morning';

/**
 * The backend's set-up and `signStartData` get the same token, so the signed start data matches
 * the bot that the set-up was told of.
 */
const BOT_TOKEN = 'a token for journeys';
const app = setUpJourneys({ telegramBotToken: BOT_TOKEN });

/**
 * A bridge whose user refuses the bot's messages the first time that he is asked. `window.pressBack` is there while the
 * phone's back gesture doesn't close the application.
 */
async function openInTelegram(visit: Visit, chatId: number) {
  const page = await app.blankPage(visit);
  // An empty script answers for telegram.org, so the journey needs no outside network and nothing
  // overwrites the bridge that is set below.
  await page.route('https://telegram.org/**', (route) => route.fulfill({ contentType: 'text/javascript', body: '' }));
  // This must come before `goto`, since an init script runs only in pages that load after it is
  // added. The function runs in the browser and can't see this module, so the signed data goes in
  // as an argument.
  await page.addInitScript(
    (initData) => {
      let asked = 0;
      // The first request compares 0 > 0 and is refused, the second compares 1 > 0 and is granted.
      // A reload starts the count again.
      const requestWriteAccess = (answer: (granted: boolean) => void) => answer(asked++ > 0);
      const pressed = new EventTarget();
      const BackButton = {
        onClick: (handler: () => void) => pressed.addEventListener('press', handler),
        show: () => Reflect.set(window, 'pressBack', () => pressed.dispatchEvent(new Event('press'))),
        hide: () => Reflect.deleteProperty(window, 'pressBack'),
      };
      Reflect.set(window, 'Telegram', { WebApp: { initData, platform: 'android', requestWriteAccess, BackButton } });
    },
    signStartData(chatId, BOT_TOKEN),
  );
  await page.goto('/');
  return page;
}

/**
 * Returns an unawaited poll, so the matcher that a caller adds is retried until the link's row has
 * come or gone.
 */
const linksOf = ({ id }: TestUser) =>
  expect.poll(() => app.backend.sql('select 1 from client_telegram where user_id = $1', [id]));

it("the coach switches the bot's messages on and off", async () => {
  const coach = await settledCoach(app.backend);
  const page = await openInTelegram(returningVisit(coach), 101);
  const row = page.getByTestId('client-telegram-notices');
  await openSettings(page, 'settings-nav-notifications');
  await row.getByText('Включить уведомления в Telegram').click();
  await expectText(page.getByTestId('client-telegram-notices-error')).toContain(
    'Без разрешения бот не сможет вам писать',
  );
  // The refusal has used up the first answer, so this second try is granted.
  await row.click();
  await linksOf(coach).toHaveLength(1);
  await row.getByText('нажмите, чтобы выключить').click();
  await linksOf(coach).toHaveLength(0);
});

it('a client is offered them when he first opens the application in Telegram', async () => {
  const [client] = (await seedTestBackend(app.backend)).clients;
  if (!client) throw new Error('the seed has no client with a login');
  const page = await openInTelegram({ user: client }, 102);
  await tap(page, 'client-telegram-prompt-enable');
  await page.getByTestId('client-telegram-prompt-error').waitFor();
  await expectAccessible(page);
  await app.screenshot(page, 'desk-telegram-prompt');
  await tap(page, 'client-telegram-prompt-enable');
  await page.getByTestId('client-telegram-prompt').waitFor({ state: 'detached' });
  await page.getByTestId('client-first-steps-telegram').getByText('готово').waitFor();
  await linksOf(client).toHaveLength(1);
});

it("the phone's back gesture closes what is open, and the application only at home", async () => {
  const page = await openInTelegram(returningVisit(await settledCoach(app.backend)), 103);
  // The string runs in the page and throws when `pressBack` is gone, so a step back also proves
  // that the application still shows its back button.
  const goBack = () => page.evaluate('pressBack()');
  await goTo(page, 'Клиенты');
  await tap(page, 'clients-add-btn');
  await page.getByLabel('Имя клиента').fill('Мария');
  // A name has been typed, so going back asks for confirmation before the form closes.
  await goBack();
  await tap(page, 'confirm-modal-confirm-btn');
  await page.getByRole('dialog', { name: 'Новый клиент' }).waitFor({ state: 'detached' });
  await goBack();
  await page.locator('[data-screen="dashboard"]').waitFor();
  await page.waitForFunction('!window.pressBack');
});
