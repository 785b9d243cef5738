import { type SpawnOptions, spawn } from 'node:child_process';
import { once } from 'node:events';
import { fileURLToPath } from 'node:url';

export const ROOT = fileURLToPath(new URL('..', import.meta.url));

const PROGRAMS = {
  biome: 'node_modules/@biomejs/biome/bin/biome',
  tsc: 'node_modules/typescript/bin/tsc',
  vite: 'node_modules/vite/bin/vite.js',
  vitest: 'node_modules/vitest/vitest.mjs',
};

/** Runs a program of an installed package in the repository's root, on this terminal; true when it succeeded. */
export async function runProgram(
  name: keyof typeof PROGRAMS,
  args: readonly string[],
  options: SpawnOptions = {},
): Promise<boolean> {
  const child = spawn(process.execPath, [PROGRAMS[name], ...args], { cwd: ROOT, stdio: 'inherit', ...options });
  const [code] = await once(child, 'exit');
  return code === 0;
}
