/*
 * Runs the benchmark sections named on the command line, or all of them when none is named, and
 * collects the limits they miss. The sections run one after another on one shared subject, and any
 * miss makes the exit code 1.
 */
import { availableParallelism, loadavg } from 'node:os';
import { parseArgs } from 'node:util';
import { todayLocalDate } from '@/core/dates/localDate';
import type { AppState } from '@/model/records/appState';
import { loadedDocument } from '../bench/loadedDocument';
import type { Subject } from '../bench/section';
import { SECTIONS } from '../bench/sections';
import { generateCoach } from '../seed/generateCoach';
import { FULL_SIZE } from '../seed/sizes';

const { positionals: names, values } = parseArgs({
  allowPositionals: true,
  options: { scene: { type: 'string', multiple: true, default: [] }, small: { type: 'boolean', default: false } },
});
const known = SECTIONS.map(({ name }) => name);
const unknown = names.find((name) => !known.includes(name));
// A misspelt name stops the run here, since the filter below would silently skip it.
if (unknown) throw new Error(`There is no section "${unknown}". The sections: ${known.join(', ')}.`);

const now = { today: todayLocalDate(), time: '12:30' };
let document: AppState | undefined;
const subject: Subject = {
  ...now,
  scenes: values.scene,
  small: values.small,
  document() {
    // Generated at the first request and then kept, so sections that don't need it cost nothing
    // and the others share one document.
    document ??= loadedDocument(generateCoach(now).state);
    return document;
  },
};

console.log(`${FULL_SIZE.clients} clients, ${FULL_SIZE.sessions} sessions, ${FULL_SIZE.sets} sets. Times are in ms.`);
console.log(
  `Medians are judged: single runs suffer from other work (load ${loadavg()[0]?.toFixed(1)} on ${availableParallelism()} cores).`,
);

const misses: string[] = [];
// Sections keep the order of SECTIONS, whatever order the names were typed in.
for (const section of SECTIONS.filter(({ name }) => names.length === 0 || names.includes(name))) {
  console.log(`\n── ${section.name}: ${section.title}\n`);
  misses.push(...(await section.run(subject)));
}
console.log(misses.length > 0 ? `\nOver the limit:\n  ${misses.join('\n  ')}` : '\nEverything is within its limit.');
if (misses.length > 0) process.exitCode = 1;
