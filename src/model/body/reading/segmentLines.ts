import { isValidSegmentMass } from '@/model/body/segmentMass';
import { BODY_SEGMENT_SIDES, type SegmentSide, type SegmentTissue, segmentKey } from '@/model/body/segments';
import type { BodySegmentKey, MeasuredValues } from '@/model/records/body';
import { anyOf, NO_LETTER_AFTER, NO_LETTER_BEFORE, pattern, printedNumber } from './sheetPatterns';

type SegmentMasses = MeasuredValues<BodySegmentKey>;

const PART_NAMES: Readonly<Record<SegmentSide, string>> = {
  RightArm: anyOf('прав… рук…', 'right arm'),
  LeftArm: anyOf('лев… рук…', 'left arm'),
  RightLeg: anyOf('прав… ног…', 'right leg'),
  LeftLeg: anyOf('лев… ног…', 'left leg'),
  Trunk: anyOf('корпус', 'туловищ…', 'trunk'),
};

export const ANY_BODY_PART = anyOf(...Object.values(PART_NAMES));

const SEGMENT_PARTS = BODY_SEGMENT_SIDES.map((side) => ({ side, name: pattern(PART_NAMES[side]) }));
const NAMES_A_PART = pattern(ANY_BODY_PART);
const PART_FOLLOWS = pattern(String.raw`^\s*[:·—-]?\s*${ANY_BODY_PART}`);

const HEADINGS = {
  lean: pattern(anyOf('segmental lean', 'анализ (?:тощ|безжиров)… масс… по сегмент')),
  fat: pattern(anyOf('segmental fat', 'анализ (?:жира|жиров… масс…) по сегмент')),
};
const LABELS = {
  lean: pattern(NO_LETTER_BEFORE + anyOf('lean mass', 'lean body mass', 'безжиров… масс…', 'тощ… масс…')),
  fat: pattern(NO_LETTER_BEFORE + anyOf('fat mass', 'жиров… масс…')),
};
const TABLE_END = pattern(anyOf('история', 'history', 'impedance', 'импеданс', 'анализ ожирения', 'segmental water'));

const MASS = String.raw`(\d{1,3}(?:[.,]\d+)?)`;
/** «3,12 кг» or «(kg) 3.12». A signed number is a change, not a mass. */
const KILOGRAMS = pattern(
  String.raw`(?<![\d.,%+−-])${MASS}\s*(?:кг|kg)${NO_LETTER_AFTER}|\(\s*(?:кг|kg)\s*\)\s*${MASS}(?![\d.,%])`,
  'g',
);

/** The lean and the fat mass of arms, legs and trunk. A mass that is read with two values is dropped. */
export function parseSegmentLines(lines: readonly string[]): SegmentMasses {
  const masses: { [Key in BodySegmentKey]?: number } = {};
  const conflicting = new Set<BodySegmentKey>();
  let table: SegmentTissue | null = null;
  for (const [index, line] of lines.entries()) {
    // Two tables side by side: from the text alone, nobody can tell whose a number is.
    if (HEADINGS.lean.test(line) && HEADINGS.fat.test(line)) {
      table = null;
      continue;
    }
    table = TABLE_END.test(line) ? null : (segmentHeadingTissue(line) ?? table);
    const tissue = inlineSegmentTissue(line) ?? table;
    if (!tissue || (LABELS.lean.test(line) && LABELS.fat.test(line))) continue;
    for (const { side, text } of partTexts(line, lines[index + 1] ?? '')) {
      const key = segmentKey(tissue, side);
      const mass = segmentKgValue(text);
      if (mass === null) continue;
      if ((masses[key] ?? mass) !== mass) conflicting.add(key);
      masses[key] = mass;
    }
  }
  for (const key of conflicting) delete masses[key];
  return masses;
}

/** What follows each part's name. A lone name may have its mass on the next line. */
function partTexts(line: string, nextLine: string): { side: SegmentSide; text: string }[] {
  const found = SEGMENT_PARTS.flatMap(({ side, name }) => {
    const match = name.exec(line);
    return match ? { side, start: match.index, end: match.index + match[0].length } : [];
  }).sort((a, b) => a.start - b.start);
  return found.map(({ side, end }, index) => {
    const text = line.slice(end, found[index + 1]?.start);
    const goesOn = found.length === 1 && !/\d/.test(text) && !beginsSomethingElse(nextLine);
    return { side, text: goesOn ? `${text} ${nextLine}` : text };
  });
}

function beginsSomethingElse(line: string): boolean {
  return NAMES_A_PART.test(line) || segmentHeadingTissue(line) !== null || TABLE_END.test(line);
}

/** Null unless the text holds exactly one mass. */
function segmentKgValue(text: string): number | null {
  const [match, another] = text.matchAll(KILOGRAMS);
  if (!match || another || /^\s*%/.test(text.slice(match.index + match[0].length))) return null;
  const mass = printedNumber(match[1] ?? match[2] ?? '');
  return isValidSegmentMass(mass) ? mass : null;
}

export function segmentHeadingTissue(line: string): SegmentTissue | null {
  if (HEADINGS.lean.test(line)) return 'lean';
  return HEADINGS.fat.test(line) ? 'fat' : null;
}

/** The tissue of a line such as «Fat mass: Right Arm 1.2 kg», which needs no table around it. */
function inlineSegmentTissue(line: string): SegmentTissue | null {
  const isNamed = (tissue: SegmentTissue) => {
    const label = LABELS[tissue].exec(line);
    return label !== null && PART_FOLLOWS.test(line.slice(label.index + label[0].length));
  };
  if (isNamed('lean')) return 'lean';
  return isNamed('fat') ? 'fat' : null;
}

/** Tables cut out by position are trusted more than flat lines, of which only those that name their tissue still count. */
export function mergeSegmentSources(flatLines: readonly string[], cutLines: readonly string[]): SegmentMasses {
  if (cutLines.length === 0) return parseSegmentLines(flatLines);
  const selfContained = flatLines.filter((line) => inlineSegmentTissue(line) && !segmentHeadingTissue(line));
  return { ...parseSegmentLines(selfContained), ...parseSegmentLines(cutLines) };
}
