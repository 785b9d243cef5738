// The shorthand of a coach's notebook: "60/8×3" is three sets of 8 at 60 kg, "80/8→60/6" a set with a drop set,
// "4×10 (40/45'2)" four sets of 10 with their weights, "60/8×3 (3-6)" corrects the third set to 6 repetitions.
import { sumOf } from '@/core/arithmetic';
import type { PlannedSet } from '@/model/records/setPlan';
import { isValidReps, readNotationToken } from './notationToken';

export interface ParsedNotation {
  readonly sets: readonly PlannedSet[];
  /** What was not understood, as it was written. */
  readonly unparsed: readonly string[];
}

/** No line of a notebook is this long, and on a text without end the patterns below would take as long. */
const LONGEST_NOTATION = 1000;

const TIMES = '[×xXхХ*]';
const NUMBER = String.raw`\d+(?:[.,]\d+)?`;
const CHAIN = String.raw`\(([^()→]*→[^()]*)\)`;

const CHAIN_THEN_COUNT = new RegExp(String.raw`${CHAIN}\s*${TIMES}\s*(${NUMBER})`, 'g');
const COUNT_THEN_CHAIN = new RegExp(String.raw`(${NUMBER})\s*${TIMES}\s*${CHAIN}`, 'g');
const COUNT_IN_BRACKETS = new RegExp(String.raw`\(\s*${TIMES}\s*(${NUMBER})\s*\)`, 'g');
const WEIGHT_GROUP = new RegExp(String.raw`(^|\s)(\d+)\s*${TIMES}\s*(\d+)\s*\(([^)]*)\)`, 'g');
const GROUP_ITEM = new RegExp(String.raw`^(${NUMBER})[°º˚]?(?:'(\d+))?$`);
const WEIGHT_AT_END = new RegExp(String.raw`→\s*(${NUMBER})[°º˚]?\s*$`);
const TIMES_BETWEEN_DIGITS = new RegExp(String.raw`(\d)\s*${TIMES}\s*(?=\d)`, 'g');

/** Never fails: what it can't read goes to `unparsed`. */
export function parseNotebookNotation(notation: string): ParsedNotation {
  if (notation.length > LONGEST_NOTATION) return { sets: [], unparsed: [notation] };
  const unparsed: string[] = [];
  const text = cutNotes(expandWeightGroups(unifyArrows(notation), unparsed), unparsed);

  let sets: readonly PlannedSet[] = [];
  /** Where the repeated sets of the last token begin: a correction counts from there. */
  let groupStart: number | null = null;
  for (const token of tokensOf(text)) {
    const last = sets.at(-1);
    const read = readNotationToken(token);
    if (read) {
      groupStart = sets.length + read.groupStart;
      // A bare number after a weighed set is the next set at the same weight.
      const weight = /^\d+$/.test(token) ? last?.weight : undefined;
      sets = [...sets, ...read.sets.map((set) => (weight ? { ...set, weight } : set))];
    } else if (last && /^[·.•]{1,5}$/.test(token)) {
      sets = [...sets, ...Array.from(token, () => last)];
    } else {
      const corrected: readonly PlannedSet[] | null = groupStart === null ? null : correctReps(sets, groupStart, token);
      if (corrected) sets = corrected;
      else unparsed.push(token);
    }
  }
  return { sets, unparsed };
}

function unifyArrows(text: string): string {
  return text
    .replace(/[-–—=]+>|[⟶⇒⟹➝➞➔➜➡↦↘⤵»>]/g, '→')
    .replace(/→(?:\s*→)+/g, '→')
    .replace(CHAIN_THEN_COUNT, '$1×$2')
    .replace(COUNT_THEN_CHAIN, '$2×$1')
    .replace(COUNT_IN_BRACKETS, '×$1');
}

/** "4×10 (40/45'2)" becomes "40/10×1 45/10×3": the last weight takes the sets that are left. */
function expandWeightGroups(text: string, unparsed: string[]): string {
  const unified = text
    .replace(/[’ʼ`´]/g, "'")
    .replaceAll('²', "'2")
    .replaceAll('³', "'3");
  return unified.replace(WEIGHT_GROUP, (place, before: string, total: string, reps: string, inside: string) => {
    const items = inside
      .replace(/\s/g, '')
      .split('/')
      .map((item) => {
        const [, weight, count = 1] = item.match(GROUP_ITEM) ?? [];
        return { weight, count: Number(count) };
      });
    const left = Number(total) - sumOf(items, ({ count }) => count);
    if (left < 0 || items.some(({ weight }) => weight === undefined)) {
      unparsed.push(place.trim());
      return before;
    }
    const tokens = items.map(
      ({ weight, count }, at) => `${weight}/${reps}×${at < items.length - 1 ? count : count + left}`,
    );
    return before + tokens.join(' ');
  });
}

/** After an arrow may stand a remark in place of a drop set: «блин», words, or the weight for the next time. */
function cutNotes(text: string, unparsed: string[]): string {
  const cut = (note: string, rest = '') => {
    unparsed.push(note);
    return rest;
  };
  return text
    .replace(/→\s*блин/i, () => cut('блин', '→ '))
    .replace(/→\s*([^\d\s→][^\d→]*)$/, (_, words: string) => cut(`→ ${words.trim()}`))
    .replace(WEIGHT_AT_END, (_, weight: string) => cut(`→${weight}`));
}

/** A group in brackets is one token. */
function tokensOf(text: string): string[] {
  return text
    .split(/(\([^)]*\))/)
    .flatMap((piece, at) => (at % 2 === 1 ? piece : cleanPiece(piece).split(/\s+/)))
    .filter(Boolean);
}

function cleanPiece(piece: string): string {
  return (
    piece
      .replace(/[°º˚]/g, '')
      .replace(/\*\s*\//g, '/')
      // Seconds, minutes and kilometres are no repetitions. After a comma, a remark begins: «мин. отдых».
      .replace(/(\d)\s+(?=(?:сек|мин|км)(?![а-яё])|секунд|минут)/gi, '$1')
      .replace(/[,;]+(?=\s|$)/g, ' ')
      .replace(TIMES_BETWEEN_DIGITS, '$1×')
      .replace(/\s*([/→])\s*/g, '$1')
      .replace(/^→/, '')
      // "60/8,60/6" are two sets, but "50/42,5/10" is a set at 50 and one at 42.5 kg.
      .replace(/([/×]\d+),(?=(?:\d{2,}|\d+[.,]\d+)\/)/g, '$1 ')
      .replace(/(\d),(?=\d)/g, '$1.')
      // In a chain of drop sets, "100×5" is a weight and its repetitions.
      .replace(/\S+/g, (word) =>
        word.includes('→') && !word.includes('/') ? word.replace(/(\d)×(\d+)/g, '$1/$2') : word,
      )
      .replace(/(×\d+)((?:→[\d./]+)+)/g, '$2$1')
      .replace(/(^|\s):(?=\d)/g, '$1')
      .replace(/(\d)([·•]+|\.{2,})(?=\s|$)/g, '$1 $2')
  );
}

/** "(1,2-6 3-5)": sets 1 and 2 had 6 repetitions, set 3 had 5. All of it is applied, or nothing. */
function correctReps(sets: readonly PlannedSet[], groupStart: number, token: string): readonly PlannedSet[] | null {
  const inside = token.match(/^\((.*)\)$/)?.[1];
  if (inside === undefined) return null;
  const corrected = [...sets];
  for (const item of inside.trim().split(/\s+/)) {
    const [, numbers, reps] = item.match(/^(\d+(?:,\d+)*)-(\d+)$/) ?? [];
    if (!numbers || !isValidReps(Number(reps))) return null;
    for (const number of numbers.split(',').map(Number)) {
      const at = groupStart + number - 1;
      const set = corrected[at];
      if (number < 1 || !set) return null;
      corrected[at] = { ...set, reps: Number(reps) };
    }
  }
  return corrected;
}
