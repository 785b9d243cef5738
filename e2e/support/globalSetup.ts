/*
 * Runs once before the test files: it builds the site and hands its folder, the key built into it
 * and the browser's path to `setUpJourneys`, which reads them with `inject`. Vitest calls the
 * returned function after the run, and that deletes the folder.
 */
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { TestProject } from 'vitest/node';
import { newPublishableKey } from '../../backend/local/keys';
import { embeddedSettings } from '../../tools/buildSettings';
import { requireChromium } from '../../tools/chromium';
import { buildSiteWithWorkbench } from './workbench/buildWorkbench';

declare module 'vitest' {
  interface ProvidedContext {
    journeys: { readonly site: string; readonly publishableKey: string; readonly chromium: string };
  }
}

/** Builds the application once a run, into a folder of the run's own: several runs may be under way at once. */
export default async function buildForJourneys(project: TestProject): Promise<() => Promise<void>> {
  const chromium = requireChromium();
  const site = await mkdtemp(join(tmpdir(), 'kestrova-site-'));
  const remove = () => rm(site, { recursive: true, force: true });
  const publishableKey = newPublishableKey();
  try {
    await buildSiteWithWorkbench(site, { ...embeddedSettings(publishableKey), VITE_E2E: 'true' });
  } catch (error) {
    // A setup that throws returns no cleanup function, so a half-built folder has to be removed
    // here.
    await remove();
    throw error;
  }
  project.provide('journeys', { site, publishableKey, chromium });
  return remove;
}
