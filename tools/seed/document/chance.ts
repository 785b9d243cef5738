import type { LocalIdPrefix } from '@/core/ids/dbIds';

/** Randomness that repeats: the same seed gives the same draws in the same order. */
export interface Chance {
  /** Both ends included. */
  between(least: number, most: number): number;
  happens(probability: number): boolean;
  pick<T>(choices: readonly T[]): T;
  shuffled<T>(items: readonly T[]): T[];
  uuid(): string;
  id(prefix: LocalIdPrefix): string;
}

const HEX = Array.from({ length: 65_536 }, (_, n) => n.toString(16).padStart(4, '0'));

/** Ids are drawn apart from everything else, so that one history can be told twice under different ids. */
export function createChance(seed: number, idSeed: number): Chance {
  const word = randomWords(seed, 0);
  const idWord = randomWords(idSeed, seed + 1);
  const fraction = () => word() / 2 ** 32;
  const between = (least: number, most: number) => least + Math.floor(fraction() * (most - least + 1));
  const hex = (mask = 0xffff, mark = 0) => HEX[(idWord() & mask) | mark];
  const uuid = () =>
    [hex(), hex(), '-', hex(), '-', hex(0x0fff, 0x4000), '-', hex(0x3fff, 0x8000), '-', hex(), hex(), hex()].join('');

  return {
    between,
    uuid,
    id: (prefix) => [prefix, uuid()].join('-'),
    happens: (probability) => fraction() < probability,
    pick: (choices) => inTurn(choices, word()),
    shuffled: (items) =>
      items
        .map((item) => ({ item, place: word() }))
        .sort((x, y) => x.place - y.place)
        .map(({ item }) => item),
  };
}

/** A small fast counter generator. Its state has 128 bits, so the runs of two seeds never meet. */
function randomWords(seed: number, stream: number): () => number {
  let [a, b, c, d] = [0x9e3779b9 ^ stream, 0x243f6a88, seed | 0, 1];
  function word(): number {
    const result = (a + b + d++) | 0;
    a = b ^ (b >>> 9);
    b = (c + (c << 3)) | 0;
    c = (((c << 21) | (c >>> 11)) + result) | 0;
    return result >>> 0;
  }
  for (let round = 0; round < 16; round++) word();
  return word;
}

/** Goes round the choices. */
export function inTurn<T>(choices: readonly T[], turn: number): T {
  const choice = choices[turn % choices.length];
  if (choice === undefined) throw new RangeError('Nothing to choose from.');
  return choice;
}
