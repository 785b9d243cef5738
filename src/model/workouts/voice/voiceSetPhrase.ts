import { defined } from '@/core/fields';
import type { DropSet, SetPlan } from '@/model/records/setPlan';
import { formatSetCount, formatSetWeight } from '@/model/workouts/sets/setTexts';

/** What was said of a set; at least one of the three. */
export interface VoicePhrase {
  readonly weight?: number;
  readonly reps?: number;
  readonly sets?: number;
}

const UNITS = 'ноль один два три четыре пять шесть семь восемь девять';
const TEENS =
  'десять одиннадцать двенадцать тринадцать четырнадцать пятнадцать шестнадцать семнадцать восемнадцать девятнадцать';
const TENS = 'двадцать тридцать сорок пятьдесят шестьдесят семьдесят восемьдесят девяносто';
const HUNDREDS = 'сто двести триста четыреста пятьсот';

const counted = (words: string, first: number, step: number) =>
  words.split(' ').map((word, index) => [word, first + index * step] as const);

const NUMBER_WORDS = new Map<string, number>([
  ...counted(`${UNITS} ${TEENS}`, 0, 1),
  ...counted(TENS, 20, 10),
  ...counted(HUNDREDS, 100, 100),
  ['одна', 1],
  ['одну', 1],
  ['две', 2],
]);

const COMMAND_WORD = /^(добавь|поставь|запиши|положи|сделай)$/;
const FILLER_WORD = /^(кг|килограмм.*|кило|раза?|повтор.*|еще)$/;

const NUMBER = String.raw`\d+(?:\.\d+)?`;
// Told by the unit alone, which is dropped before the patterns are tried: «по 40» are repetitions.
const KILOGRAMS_OF_SETS = new RegExp(`(подход[а-я]*) по (${NUMBER}) ?(?:кг|килограмм[а-я]*|кило)$`);
// Tried in this order; what one has taken, the next no longer sees. A fraction is taken whole, and refused later.
const PATTERNS = [
  `(?<sets>${NUMBER}) подход[а-я]*`,
  `с весом (?<weight>${NUMBER})`,
  `(?<weight>${NUMBER}) на (?<reps>${NUMBER})`,
  `(?:^| )(?:на|по) (?<reps>${NUMBER})`,
].map((source) => new RegExp(source));

/** Understands «80 на 8», «восемьдесят два с половиной на восемь», «ещё 4 подхода по 10». */
export function parseVoiceSetPhrase(spoken: string): VoicePhrase | null {
  let text = withDigits(wordsOf(spoken))
    .filter((word) => !COMMAND_WORD.test(word))
    .join(' ')
    .replace(/(?<![\d.])(\d+) с половиной/g, '$1.5')
    .replace(KILOGRAMS_OF_SETS, '$1 с весом $2')
    .split(' ')
    .filter((word) => !FILLER_WORD.test(word))
    .join(' ');

  const found: Record<string, number> = {};
  for (const pattern of PATTERNS) {
    for (const [name, digits] of Object.entries(pattern.exec(text)?.groups ?? {})) found[name] = Number(digits);
    text = text.replace(pattern, ' ');
  }
  const { weight, reps, sets } = found;
  const isCount = (value: number | undefined, most: number) =>
    value === undefined || (Number.isInteger(value) && value >= 1 && value <= most);
  const isValid = (weight === undefined || (weight > 0 && weight <= 999)) && isCount(reps, 100) && isCount(sets, 20);
  return isValid && Object.keys(found).length > 0 ? defined({ weight, reps, sets }) : null;
}

export function voicePhraseLabel({ weight, reps, sets }: VoicePhrase): string {
  const repsText = reps && (weight ? `× ${reps}` : `${reps} повт.`);
  const load = [weight && formatSetWeight(weight), repsText].filter(Boolean).join(' ');
  return [sets && formatSetCount(sets), load].filter(Boolean).join(' по ');
}

/** A phrase that names a number of sets says how the exercise ends; any other changes one set. */
export function applyVoicePhraseToPlan(
  plan: SetPlan | undefined,
  index: number,
  phrase: VoicePhrase,
  current: DropSet,
): SetPlan {
  const planned = plan?.sets ?? [];
  const spoken = defined({ reps: phrase.reps ?? current.reps, weight: phrase.weight ?? current.weight });
  const filler = planned.slice(0, index).at(-1) ?? spoken;
  const before = Array.from({ length: index }, (_, position) => planned[position] ?? filler);
  const after = phrase.sets === undefined ? planned.slice(index + 1) : [];
  return { sets: [...before, ...Array.from({ length: phrase.sets ?? 1 }, () => spoken), ...after] };
}

function wordsOf(spoken: string): string[] {
  return spoken
    .toLowerCase()
    .replaceAll('ё', 'е')
    .replace(/(\d),(?=\d)/g, '$1.')
    .replace(/[^а-яa-z\d.]|\.(?!\d)/g, ' ')
    .split(' ')
    .filter(Boolean);
}

/** «сто двадцать пять» is one number, «двадцать двенадцать» are two. */
function withDigits(words: readonly string[]): string[] {
  const result: string[] = [];
  // A number word below this goes on with the number that stands last in the result.
  let room = 0;
  for (const word of words) {
    const value = NUMBER_WORDS.get(word);
    if (value === undefined) result.push(word);
    else result.push(String(value < room ? Number(result.pop()) + value : value));
    room = roomAfter(value ?? 0);
  }
  return result;
}

function roomAfter(value: number): number {
  if (value >= 100) return 100;
  return value >= 20 ? 10 : 0;
}
