import { expect, test } from 'vitest';
import { styleFaults } from './styleRules';

test.each([
  ['defines it again', '.tile {', 1],
  ['defines it in a list', '.tile,\n.other {', 1],
  ['adjusts it inside a class of its own', '.own .tile {', 0],
])('a second stylesheet that %s', (_, second, faults) => {
  expect(styleFaults(new Map(Object.entries({ first: '.tile {\n}\n.tile {', second })))).toHaveLength(faults);
});
