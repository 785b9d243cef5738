import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { ROOT } from '../packageProgram';
import { importFaults } from './importRules';

/** Prints what breaks the order of the folders, and says whether all is well. */
export function checkRooms(): boolean {
  const folder = join(ROOT, 'src');
  const scripts = readdirSync(folder, { recursive: true, encoding: 'utf8' }).filter((name) => /\.tsx?$/.test(name));
  const pathOf = (name: string) => name.replaceAll('\\', '/').replace(/\.tsx?$/, '');
  const faults = importFaults(new Map(scripts.map((name) => [pathOf(name), readFileSync(join(folder, name), 'utf8')])));
  for (const fault of faults) console.error(fault);
  return faults.length === 0;
}
