// The entry of every npm command: `node tools/run.js start` runs tools/commands/start.ts.
// Plain JavaScript without packages, because on a fresh clone this is what installs them.
import { spawnSync } from 'node:child_process';
import { existsSync, readFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';

process.chdir(fileURLToPath(new URL('..', import.meta.url)));
const [name] = process.argv.splice(2, 1);
const manifest = readJson('package.json');

try {
  checkNode();
  if (!existsSync(`tools/commands/${name}.ts`)) throw new Error(`There is no command "${name}".`);
  if (!Object.entries({ ...manifest.dependencies, ...manifest.devDependencies }).every(isInstalled)) install();
  const { register } = await import('tsx/esm/api');
  register();
  await import(`./commands/${name}.ts`);
} catch (error) {
  // Errors of the language itself are faults in the code; all others carry a message written for a person.
  const isFault = [ReferenceError, SyntaxError, RangeError, TypeError].some(
    (kind) => error instanceof kind && !error.code,
  );
  console.error(`\n${isFault ? error.stack : error.message}`);
  process.exit(1);
}

function checkNode() {
  const [major, minor] = process.versions.node.split('.').map(Number);
  if (major > 22 || (major === 22 && minor >= 12) || (major === 20 && minor >= 19)) return;
  throw new Error(`Kestrova needs Node.js ${manifest.engines.node}; this is ${process.versions.node}.`);
}

function isInstalled([packageName, version]) {
  const file = `node_modules/${packageName}/package.json`;
  return existsSync(file) && readJson(file).version === version;
}

function install() {
  console.log('Installing packages…');
  const command = `npm ${existsSync('node_modules') ? 'install' : 'ci'} --include=dev --loglevel=error`;
  if (spawnSync(command, { shell: true, stdio: 'inherit' }).status === 0) return;
  throw new Error('The packages could not be installed. Check the connection and try again.');
}

function readJson(file) {
  return JSON.parse(readFileSync(file, 'utf8'));
}
