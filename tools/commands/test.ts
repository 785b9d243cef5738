/*
 * Runs the checks and test projects in turn, or only the tests that the arguments choose, and ends
 * with one summary. Each step gives an Outcome and does not throw for an ordinary failure, so the
 * later steps still run. The totals, the list of broken steps and the exit code are all read off
 * these outcomes.
 */
import { existsSync, mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { JsonTestResults } from 'vitest/reporters';
import { installChromiumIfMissing } from '../chromium';
import { runProgram } from '../packageProgram';
import { checkRooms } from '../rooms/checkRooms';

interface Outcome {
  readonly title: string;
  readonly passed: number;
  /** Failed tests; a step that fails without one counts as one. */
  readonly failed: number;
  readonly skipped: number;
}

installChromiumIfMissing();
const paths = process.argv.slice(2);
// One after another, and each whatever became of the one before: one run shows all that is wrong.
const outcomes =
  paths.length > 0
    ? [await runTests(paths.join(' '), paths)]
    : [
        await check('Types', () => runProgram('tsc', [])),
        await check('Lint', async () =>
          [await runProgram('biome', ['check', '--error-on-warnings']), checkRooms()].every(Boolean),
        ),
        await runTests('Rules', ['--project', 'rules']),
        await runTests('Backend', ['--project', 'backend']),
        // Each file keeps a database and a browser busy, and with a file for every core the pages wait too long.
        await runTests('Journeys', ['--project', 'journeys', '--maxWorkers=60%']),
      ];
const sum = (count: 'passed' | 'failed' | 'skipped') => outcomes.reduce((total, outcome) => total + outcome[count], 0);
/**
 * Relies on each failed step having a failed count of at least 1, which check and runTests both
 * see to.
 */
const broken = outcomes.filter(({ failed }) => failed > 0).map(({ title }) => title.toLowerCase());
console.log(broken.length > 0 ? `\nNot in order: ${broken.join(', ')}.` : '\nAll is well.');
console.log(
  `${sum('passed')} passed, ${sum('failed')} failed${sum('skipped') > 0 ? `, ${sum('skipped')} skipped` : ''}`,
);
// Setting the code instead of calling process.exit lets pending output be written first.
process.exitCode = broken.length > 0 ? 1 : 0;

/**
 * A step without tests of its own adds nothing to the passed total, even when it succeeds.
 */
async function check(title: string, run: () => Promise<boolean>): Promise<Outcome> {
  console.log(`\n── ${title}`);
  const succeeded = await run();
  if (succeeded) console.log('In order.');
  return { title, passed: 0, failed: succeeded ? 0 : 1, skipped: 0 };
}

async function runTests(title: string, chosen: readonly string[]): Promise<Outcome> {
  console.log(`\n── ${title}`);
  const folder = mkdtempSync(join(tmpdir(), 'kestrova-report-'));
  const file = join(folder, 'report.json');
  // The default reporter writes to the terminal; the JSON one writes the counts to a file.
  const reporters = ['--reporter=default', '--reporter=json', `--outputFile.json=${file}`];
  const succeeded = await runProgram('vitest', ['run', ...chosen, ...reporters]);
  // There is no file when vitest stops before it reports. The counts then fall back to 0.
  const report: Partial<JsonTestResults> = existsSync(file) ? JSON.parse(readFileSync(file, 'utf8')) : {};
  rmSync(folder, { recursive: true });
  const { numPassedTests = 0, numFailedTests = 0, numPendingTests = 0, numTodoTests = 0 } = report;
  // A run that breaks without a failed test gives max(0, 1) = 1; one with three failed tests gives
  // max(3, 1) = 3.
  const failed = Math.max(numFailedTests, succeeded ? 0 : 1);
  return { title, passed: numPassedTests, failed, skipped: numPendingTests + numTodoTests };
}
