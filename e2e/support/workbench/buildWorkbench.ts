import { cp, mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { BuildSettings } from '../../../tools/buildSettings';
import { buildSite } from '../../../tools/buildSite';

export const WORKBENCH_PATH = '/workbench.html';

/** Builds the application, and beside it the workbench's page with files of its own. */
export async function buildSiteWithWorkbench(site: string, settings: BuildSettings): Promise<void> {
  const apart = await mkdtemp(join(tmpdir(), 'kestrova-workbench-'));
  try {
    const config = join(import.meta.dirname, 'vite.config.ts');
    // The workbench also has the voice screen, which the application has only when a build asks for it.
    await Promise.all([
      buildSite(site, settings),
      buildSite(apart, { ...settings, VITE_VOICE_SCREEN: 'true' }, config),
    ]);
    await cp(join(apart, 'assets'), join(site, 'assets'), { recursive: true });
    await cp(join(apart, 'index.html'), join(site, WORKBENCH_PATH));
  } finally {
    await rm(apart, { recursive: true, force: true });
  }
}
