/*
 * Checks both style rules by the number of faults they return, on sheets and scripts written out
 * as short texts.
 */
import { expect, test } from 'vitest';
import { borrowedStyles, styleFaults } from './styleRules';

// The first sheet defines `.tile` twice, which is no fault, as both definitions have the same
// owner; the number counts only what the second sheet adds.
test.each([
  ['defines it again', '.tile {', 1],
  ['defines it in a list', '.tile,\n.other {', 1],
  ['adjusts it inside a class of its own', '.own .tile {', 0],
])('a second stylesheet that %s', (_, second, faults) => {
  expect(styleFaults(new Map(Object.entries({ first: '.tile {\n}\n.tile {', second })))).toHaveLength(faults);
});

test.each<[string, Record<string, string>, number]>([
  ['imports its sheet', { Row: 'import \'./List.css\';\nclassName="row"' }, 0],
  [
    'has it through a part that it is made of',
    { List: "import './List.css';", Row: 'import { List } from \'./List\';\nclassName="row"' },
    0,
  ],
  ['counts on its parent', { List: "import { Row } from './Row';\nimport './List.css';", Row: 'className="row"' }, 1],
  [
    'counts on what is loaded later',
    {
      List: "import './List.css';",
      Row: "lazyPart(() => import('./List'));\nclassName={classNames('row', big && 'wide')}",
    },
    1,
  ],
])('a component that %s', (_, scripts, faults) => {
  // The key has no ending, while an import of `./List.css` keeps its own; `borrowedStyles` adds
  // `.css` before it compares them.
  const sheets = new Map([['List', '.row {\n}']]);
  expect(borrowedStyles(new Map(Object.entries(scripts)), sheets)).toHaveLength(faults);
});
