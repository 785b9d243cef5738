/*
 * Reads the scripts and the stylesheets below `src/` into two maps, runs the import rules over the
 * one and the style rules over both, and prints the joined list of faults as errors.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { ROOT } from '../packageProgram';
import { importFaults } from './importRules';
import { borrowedStyles, styleFaults } from './styleRules';

/** Prints what breaks the order of the folders or takes another's class name, and says whether all is well. */
export function checkRooms(): boolean {
  const scripts = sourcesEndingIn(/\.tsx?$/);
  const sheets = sourcesEndingIn(/\.css$/);
  const faults = [...importFaults(scripts), ...styleFaults(sheets), ...borrowedStyles(scripts, sheets)];
  for (const fault of faults) console.error(fault);
  return faults.length === 0;
}

/**
 * Backslashes of a Windows path become slashes and the ending goes, so `money\A.tsx` is kept as
 * `money/A`, the form in which the rules look up folders and targets.
 */
function sourcesEndingIn(ending: RegExp): Map<string, string> {
  const folder = join(ROOT, 'src');
  const names = readdirSync(folder, { recursive: true, encoding: 'utf8' }).filter((name) => ending.test(name));
  const pathOf = (name: string) => name.replaceAll('\\', '/').replace(ending, '');
  return new Map(names.map((name) => [pathOf(name), readFileSync(join(folder, name), 'utf8')]));
}
