/*
 * Runs `importFaults` on small invented source trees and expects of each either no fault or
 * exactly one that matches the pattern.
 */
import { expect, test } from 'vitest';
import { importFaults } from './importRules';

/**
 * Spread over several lines, because `importsOf` has to find the specifier behind a line break
 * too.
 */
const uses = (specifier: string) => `import {\n  a,\n} from '${specifier}';`;
/**
 * The store's script must be in the map, since unknown targets are skipped; `Home` makes
 * `body/Card` reachable from the client's application.
 */
const STORE = { 'state/hooks': '', 'client-app/Home': uses('@/body/Card') };

test.each<[string, Record<string, string>, RegExp | null]>([
  ['down', { 'clients/A': uses('@/money/B') }, null],
  ['up', { 'money/A': uses('@/clients/B') }, /not below/],
  ['up, lazily', { 'money/A': "lazyPart(() => import('@/clients/B'));" }, /not below/],
  ['up, a type', { 'model/a': "import type { B } from '@/ui/B';" }, /not below/],
  ['sideways', { 'money/A': uses('@/body/B') }, /not below/],
  ['around the alias', { 'money/a/A': uses('../../clients/B') }, /by @/],
  ['an unknown folder', { 'utils/a': '' }, /no place/],
  ['the store in a card of the coach', { ...STORE, 'body/Card': '', 'body/Own': uses('@/state/hooks') }, null],
  [
    'the store in a card of both roles',
    { ...STORE, 'body/Card': uses('./Row'), 'body/Row': uses('@/state/hooks') },
    /Home → body\/Card → body\/Row → state\/hooks/,
  ],
])('%s', (_, files, fault) => {
  expect(importFaults(new Map(Object.entries(files)))).toEqual(fault ? [expect.stringMatching(fault)] : []);
});
