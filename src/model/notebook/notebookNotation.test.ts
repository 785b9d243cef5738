/*
 * Pins down what the notebook shorthand means, comparing sets as short texts. The first table
 * groups spellings that must read alike, the second lists notations that must come back whole as
 * unparsed, and a generated jumble checks that the numbers of any sets read stay within the
 * limits.
 */
import { expect, it } from 'vitest';
import type { DropSet } from '@/model/records/setPlan';
import { isValidReps, isValidWeight } from './notationToken';
import { parseNotebookNotation } from './notebookNotation';

const loadText = ({ weight, reps }: DropSet) => (weight ? `${weight}/${reps}` : `${reps}`);

// Unparsed texts stand in the order in which they were set aside, not as on the page: remarks
// after an arrow are cut before tokens are read, so «60/8→блин» gives «блин» first and then the
// rest, «60/8→».
it.each<[notations: string[], sets: string, unparsed?: string[]]>([
  [['60/8×3', '60/8 x3', '60 / 8 Х 3', '60/8 (×3)', '60/8 ..', '60/8..', '60/8 · ·'], '60/8 60/8 60/8'],
  [['3×12', '12×3'], '12 12 12'],
  [['25×3'], '25 25 25'],
  [['60/8 7 6', '60/8, 7; 6'], '60/8 60/7 60/6'],
  [['8 7 6'], '8 7 6'],
  [['50/60/70/8×2'], '50/8 60/8 70/8 70/8'],
  [['80/8→60/6→40/6×2'], '80/8>60/6>40/6 80/8>60/6>40/6'],
  [['(100/5→80/5)×2', '2×(100/5→80/5)', '100/5×2→80/5', '100×5→80×5×2'], '100/5>80/5 100/5>80/5'],
  [['60/8 => 50/8', '60/8 ⇒ 50/8', '60/8 ➜➜ 50/8'], '60/8>50/8'],
  [["4×10 (40/45'2)", '4×10 (40/45²)'], '40/10 45/10 45/10 45/10'],
  [['3×8 (50/60/70)'], '50/8 60/8 70/8'],
  [['50/60/8×2 (2-6)'], '50/8 60/8 60/6'],
  [['60/8×3 (1,2-6 3-5)'], '60/6 60/6 60/5'],
  [['60/8,60/6', '60/8, 60/6'], '60/8 60/6'],
  [['7,5/10×2,7,5/8'], '7.5/10 7.5/10 7.5/8'],
  [['50/42,5/10'], '50/10 42.5/10'],
  [['42,5/10×2', '42.5 / 10 x 2;'], '42.5/10 42.5/10'],
  [['60°/8', '60*/8', ':60/8'], '60/8'],
  [['1000/1000'], '1000/1000'],
  [['0×5', ''], ''],
  [['60/8 ......'], '60/8', ['......']],
  [['60/8×2 (1-6 3-6)'], '60/8 60/8', ['(1-6 3-6)']],
  [['(3-6) 60/8'], '60/8', ['(3-6)']],
  [['60/8 (легко)'], '60/8', ['(легко)']],
  [['60/8 → тяжело'], '60/8', ['→ тяжело']],
  [['60/8 → 65'], '60/8', ['→65']],
  [['60/8 → блин 50/8'], '60/8>50/8', ['блин']],
  [['60/8→блин'], '', ['блин', '60/8→']],
  [['60 кг 8'], '60 8', ['кг']],
  [['3×40 сек', '3 × 40сек'], '', ['3×40сек']],
  [['60/8 2 мин, 5 км'], '60/8', ['2мин', '5км']],
  [['7 минус'], '7', ['минус']],
  [['60/8, мин отдых'], '60/8', ['мин', 'отдых']],
])('%j reads as "%s"', (notations, sets, unparsed = []) => {
  for (const notation of notations) {
    const read = parseNotebookNotation(notation);
    const texts = read.sets.map((set) => [set, ...(set.drops ?? [])].map(loadText).join('>'));
    expect([texts.join(' '), read.unparsed], notation).toEqual([sets, unparsed]);
  }
});

// The titles use the row's index, as one text is 100,000 brackets long; it exceeds the length
// limit and never reaches the patterns. In "2×8 (50/60/70)" three weights need three sets, but
// there are two, so the group is refused whole.
it.each(['3×25', '60/8.', '2×8 (50/60/70)', '60/8×21', '60/1001', '1001/8', '1×1000', '1e2/8', '('.repeat(100_000)])(
  '%# stays as it was written',
  (notation) => {
    expect(parseNotebookNotation(notation)).toEqual({ sets: [], unparsed: [notation] });
  },
);

it('any jumble of signs gives only sets within the limits', () => {
  const pieces = [
    '0',
    '5',
    '12',
    '999',
    '×',
    'x',
    '/',
    '/',
    '→',
    '->',
    '(',
    ')',
    ' ',
    ' ',
    '.',
    ',',
    '-',
    "'",
    '²',
    'кг',
  ];
  // A fixed seed gives the same jumble on each run, so a failure can be repeated.
  let seed = 1;
  const nextPiece = () => {
    // The product stays below 2^53, so the arithmetic is exact.
    seed = (seed * 48271) % 2147483647;
    return pieces[seed % pieces.length];
  };
  // Lengths run from 0 to 299 pieces of at most 3 characters. That is 897 at most, so no text is
  // refused for its length alone.
  const loads = Array.from({ length: 3000 }, (_, round) => Array.from({ length: round % 300 }, nextPiece).join(''))
    .flatMap((notation) => parseNotebookNotation(notation).sets)
    .flatMap((set) => [set, ...(set.drops ?? [])]);
  // Without this the next check could pass on an empty list.
  expect(loads.length).toBeGreaterThan(100);
  // A load without a weight counts as 1 here, so that only its repetitions are judged.
  expect(loads.filter(({ reps, weight = 1 }) => !isValidReps(reps) || !isValidWeight(weight))).toEqual([]);
});
