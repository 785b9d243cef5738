import type { Browser, BrowserContext, BrowserContextOptions } from 'playwright-core';
import { APP_VERSION } from '@/core/config/buildSettings';
import { WHATS_NEW_SEEN_KEY } from '@/help/whatsNew/seenVersion';
import type { TestBackend, TestUser } from '../../backend/local/testBackend';

export interface Visit {
  /** 390 × 844 with touch (the default), or 1280 × 800 with a mouse. */
  readonly device?: keyof typeof DEVICES;
  readonly theme?: 'midnight' | 'liquid-glass' | 'soft-mint';
  /** Already signed in as this user, with a session of this device's own. */
  readonly user?: Pick<TestUser, 'id' | 'email' | 'password'>;
  readonly path?: string;
  /** What local storage holds before the first load. */
  readonly storage?: Readonly<Record<string, string>>;
  /** Keeps the splash for its full three seconds, as people see it. */
  readonly fullSplash?: boolean;
  /** The notes of this version come up, as they do for people. Otherwise everybody has read them. */
  readonly unreadNews?: boolean;
  /** Anything else about the device: its time zone, permissions, reduced motion. */
  readonly context?: BrowserContextOptions;
}

const DEVICES = {
  phone: { viewport: { width: 390, height: 844 }, deviceScaleFactor: 2, isMobile: true, hasTouch: true },
  desktop: { viewport: { width: 1280, height: 800 } },
} satisfies Record<string, BrowserContextOptions>;

const ACTION_TIMEOUT_MS = 30_000;

/** The record is personal, and who will sign up on this device is not known yet: so it is answered, not stored. */
const NEWS_ARE_READ = `{
  const { getItem } = Storage.prototype;
  Storage.prototype.getItem = function (key) {
    return key.startsWith('${WHATS_NEW_SEEN_KEY}') ? '{"seenVersion":"${APP_VERSION}"}' : getItem.call(this, key);
  };
}`;

/** A device with its own storage. Further pages of the same context are further tabs. */
export async function newDevice(browser: Browser, backend: TestBackend, visit: Visit): Promise<BrowserContext> {
  const storage = {
    ...(visit.theme && { 'kestrova:theme:v2': visit.theme }),
    ...(visit.user && { 'kestrova:auth-session:v1': await storedSession(backend, visit.user) }),
    ...visit.storage,
  };
  const localStorage = Object.entries(storage).map(([name, value]) => ({ name, value }));
  const context = await browser.newContext({
    ...DEVICES[visit.device ?? 'phone'],
    baseURL: backend.url,
    locale: 'ru-RU',
    timezoneId: 'Europe/Moscow',
    storageState: { cookies: [], origins: [{ origin: backend.url, localStorage }] },
    ...visit.context,
  });
  context.setDefaultTimeout(ACTION_TIMEOUT_MS);
  if (!visit.fullSplash) await context.addInitScript('window.__kstSplashMinMs = 0');
  if (!visit.unreadNews) await context.addInitScript(NEWS_ARE_READ);
  await context.addInitScript(stopHolidayDrift);
  return context;
}

/** Without a graphics card the drifting snow keeps a whole core busy, and so a run would be slower on holidays. */
function stopHolidayDrift(): void {
  const sheet = new CSSStyleSheet();
  sheet.replaceSync('#root { --holiday-motion: paused }');
  document.adoptedStyleSheets = [sheet];
}

async function storedSession(
  backend: TestBackend,
  { id, email, password }: NonNullable<Visit['user']>,
): Promise<string> {
  const answer = await backend.anon.request('POST', '/auth/v1/token?grant_type=password', { email, password });
  if (answer.status !== 200) throw new Error(`${email} could not sign in: ${answer.text}`);
  const { access_token: accessToken, refresh_token: refreshToken, expires_at: expiresAt } = answer.fields;
  return JSON.stringify({ accessToken, refreshToken, expiresAt, userId: id, email });
}
