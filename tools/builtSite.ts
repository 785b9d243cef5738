/*
 * Builds the site into a temporary folder, starts a backend that serves it, launches Chromium and
 * hands both to the caller's work. Everything is taken down afterwards, whether the work succeeds
 * or throws.
 */
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { type Browser, chromium } from 'playwright-core';
import { newPublishableKey } from '../backend/local/keys';
import { startTestBackend, type TestBackend, type TestBackendOptions } from '../backend/local/testBackend';
import { buildSiteWithWorkbench } from '../e2e/support/workbench/buildWorkbench';
import { embeddedSettings } from './buildSettings';
import { CHROMIUM_ARGS, requireChromium } from './chromium';

/** A fresh build of the application on a backend of its own, and a browser, for as long as the work takes. */
export async function withBuiltSite<T>(
  options: TestBackendOptions,
  work: (backend: TestBackend, browser: Browser) => Promise<T>,
): Promise<T> {
  const site = await mkdtemp(join(tmpdir(), 'kestrova-site-'));
  // Each resource adds its closer at the front once it has started, so the browser closes first,
  // then the backend, then the folder goes. A failure halfway closes just what exists.
  const closers: (() => Promise<void>)[] = [() => rm(site, { recursive: true, force: true })];
  try {
    // The build and the backend must share this key.
    const publishableKey = newPublishableKey();
    await buildSiteWithWorkbench(site, embeddedSettings(publishableKey));
    const backend = await startTestBackend({ ...options, site, publishableKey });
    closers.unshift(() => backend.close());
    const browser = await chromium.launch({ executablePath: requireChromium(), args: CHROMIUM_ARGS });
    closers.unshift(() => browser.close());
    // The `await` keeps the cleanup from starting before the work ends.
    return await work(backend, browser);
  } finally {
    for (const close of closers) await close();
  }
}
