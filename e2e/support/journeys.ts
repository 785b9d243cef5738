import { join } from 'node:path';
import { type Browser, chromium, type Page } from 'playwright-core';
import { afterAll, afterEach, beforeAll, beforeEach, expect, inject } from 'vitest';
import { startTestBackend, type TestBackend, type TestBackendOptions } from '../../backend/local/testBackend';
import { CHROMIUM_ARGS } from '../../tools/chromium';
import { ROOT } from '../../tools/packageProgram';
import { newDevice, type Visit } from './visit';

export interface Journeys {
  /** This file's own backend, which also serves the application. */
  readonly backend: TestBackend;
  /** Opens the application on a new device. Devices are closed after each test. */
  open(visit?: Visit): Promise<Page>;
  /** The same device with an empty tab, to set a clock or routes before `page.goto('/')`. */
  blankPage(visit?: Omit<Visit, 'path'>): Promise<Page>;
  /** Lets matching errors pass in this test. A refused request reads "… status of 400 … <address>". */
  expectErrors(...patterns: readonly RegExp[]): void;
  /** Writes `.cache/screenshots/<name>.png` once the splash has left, and gives its path. */
  screenshot(page: Page, name: string): Promise<string>;
}

const SCREENSHOTS = join(ROOT, '.cache', 'screenshots');

/** Called once at the top of a file of journeys. Any error in a page's console fails the test unless it is expected. */
export function setUpJourneys(options: TestBackendOptions = {}): Journeys {
  let backend: TestBackend;
  let browser: Browser;
  let errors: string[] = [];
  let expected: RegExp[] = [];
  let running = 0;

  beforeAll(async () => {
    const { site, publishableKey, chromium: executablePath } = inject('journeys');
    await Promise.all([
      chromium.launch({ executablePath, args: CHROMIUM_ARGS }).then((launched) => {
        browser = launched;
      }),
      startTestBackend({ site, publishableKey, ...options }).then((started) => {
        backend = started;
      }),
    ]);
  });

  beforeEach(() => void running++);

  afterEach(async ({ task }) => {
    // Tests that run side by side share the devices and the errors: the last one to end answers for them.
    if (--running > 0) return;
    const unexpected = errors.filter((error) => !expected.some((pattern) => pattern.test(error)));
    try {
      if (task.result?.state === 'fail' || unexpected.length > 0) await photographFailure(browser, task.name);
    } finally {
      await Promise.all(browser.contexts().map((context) => context.close()));
      errors = [];
      expected = [];
    }
    expect(unexpected, 'errors in the browser').toEqual([]);
  });

  afterAll(() => Promise.all([browser?.close(), backend?.close()]));

  async function blankPage(visit: Visit = {}): Promise<Page> {
    const device = await newDevice(browser, backend, visit);
    device.on('weberror', (failure) => errors.push(failure.error().stack ?? failure.error().message));
    device.on('console', (message) => {
      if (message.type() === 'error') errors.push(`${message.text()} ${message.location().url}`);
    });
    return device.newPage();
  }

  return {
    get backend() {
      return backend;
    },
    blankPage,
    async open(visit = {}) {
      const page = await blankPage(visit);
      await page.goto(visit.path ?? '/');
      return page;
    },
    expectErrors: (...patterns) => void expected.push(...patterns),
    async screenshot(page, name) {
      const path = join(SCREENSHOTS, `${name}.png`);
      await page.locator('#kst-splash').waitFor({ state: 'detached' });
      await page.screenshot({ path, animations: 'disabled' });
      return path;
    },
  };
}

async function photographFailure(browser: Browser, testName: string): Promise<void> {
  const name = testName.replace(/[^\p{L}\d]+/gu, '-').slice(0, 80);
  for (const [index, page] of browser
    .contexts()
    .flatMap((context) => context.pages())
    .entries()) {
    const path = join(SCREENSHOTS, 'failed', `${name}-${index + 1}.png`);
    // A page that hangs can't be photographed, and that must not hide the failure itself.
    const outcome = await page.screenshot({ path, timeout: 3000 }).then(
      () => path,
      () => 'could not be taken',
    );
    console.log(`Picture of the screen at the failure: ${outcome}`);
  }
}
