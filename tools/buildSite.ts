/*
 * Runs Vite in a separate process, either unconditionally or only when a stored hash no longer
 * matches. The hash covers the settings, the current revision and the listed sources, and lies in
 * the output folder beside the build it describes.
 */
import { createHash } from 'node:crypto';
import { existsSync, readdirSync, readFileSync, statSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { type BuildSettings, currentRevision } from './buildSettings';
import { ROOT, runProgram } from './packageProgram';

const SOURCES = ['src', 'public', 'index.html', 'vite.config.ts', 'tsconfig.json', 'package-lock.json'];

/** A production build of the application, in a process of its own. */
export async function buildSite(folder: string, settings: BuildSettings, config = 'vite.config.ts'): Promise<void> {
  const args = ['build', '--config', config, '--outDir', folder, '--emptyOutDir', '--logLevel', 'warn'];
  // The given settings win over the inherited environment, and NODE_ENV wins over both.
  if (!(await runProgram('vite', args, { env: { ...process.env, ...settings, NODE_ENV: 'production' } }))) {
    throw new Error('The application could not be built: see above.');
  }
}

export async function buildSiteIfChanged(folder: string, settings: BuildSettings): Promise<void> {
  const stampFile = join(folder, '.stamp');
  const stamp = createHash('sha256')
    .update(JSON.stringify([settings, currentRevision(), SOURCES.flatMap(describeFiles)]))
    .digest('hex');
  if (existsSync(stampFile) && readFileSync(stampFile, 'utf8') === stamp) return;
  console.log('Building the application…');
  await buildSite(folder, settings);
  // Written only after success, so a failed build is never recorded as current.
  writeFileSync(stampFile, stamp);
}

function describeFiles(path: string): readonly string[] {
  const info = statSync(join(ROOT, path), { throwIfNoEntry: false });
  // Size and modification time stand in for the contents. A missing path still yields a line, so
  // its later appearance changes the stamp.
  if (!info?.isDirectory()) return [`${path} ${info?.size} ${info?.mtimeMs}`];
  return readdirSync(join(ROOT, path)).flatMap((name) => describeFiles(join(path, name)));
}
