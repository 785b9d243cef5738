import { ANY_BODY_PART, segmentHeadingTissue } from './segmentLines';
import { anyOf, blanks, NO_LETTER_BEFORE, pattern, standalone } from './sheetPatterns';

const TISSUE = anyOf('lean mass', 'lean body mass', 'fat mass', 'безжиров… масс…', 'жиров… масс…');
const BODY_PART = pattern(ANY_BODY_PART, 'g');
const TISSUE_LABEL = pattern(NO_LETTER_BEFORE + TISSUE, 'g');
const TISSUE_OF_PART = pattern(
  String.raw`${TISSUE}(?=\s*${anyOf('right', 'left', 'прав', 'лев', 'корпус', 'туловищ', 'trunk')})`,
  'g',
);
const HEADING = pattern(anyOf('segmental (?:lean|fat)', 'анализ (?:тощ|безжиров|жиров|жира)'), 'g');
const METRIC_WORD = pattern(
  standalone(
    'pbf',
    'body fat(?! mass)',
    'percent (?:of )?body fat',
    'процент… (?:содержани… )?жира',
    'псж',
    'weight',
    'body weight',
    'вес',
    'масса тела',
    'smm',
    'skeletal muscle mass',
    'muscle mass',
    'масса скелетн… мускулатуры',
    'мышечная масса',
    'tbw',
    'total body water',
    'общее количество воды',
    'water',
    'вода',
    'bmi',
    'имт',
    'индекс массы тела',
    'bmr',
    'basal metabolic rate',
    'основной обмен',
    'висцеральн… жир…',
    'visceral fat',
  ),
  'g',
);

/**
 * The numbers of a segment table must not be taken for those of the whole body. They are blanked up to the next name
 * of a metric, which may stand in the sheet's other column; the line keeps its length.
 */
export function blankSegmentText(line: string): string {
  const placesOf = (wanted: RegExp) => Array.from(line.matchAll(wanted), ({ index }) => index);
  const starts = [
    ...placesOf(BODY_PART),
    ...(segmentHeadingTissue(line) ? placesOf(HEADING) : []),
    ...placesOf(TISSUE_OF_PART),
  ];
  if (starts.length === 0) return line;
  const first = Math.min(...starts);
  const metricWords = placesOf(METRIC_WORD);
  return [...starts, ...placesOf(TISSUE_LABEL).filter((place) => place < first)].reduce((text, start) => {
    const end = metricWords.find((place) => place > start) ?? line.length;
    return text.slice(0, start) + blanks(text.slice(start, end)) + text.slice(end);
  }, line);
}
