/*
 * Turns a Russian phrase into a command object by trying an ordered list of regular expressions.
 * voiceCommand reads the text from the request and works out today's date in Moscow; commandOf
 * tidies the phrase and passes the named groups of the first match to the reader paired with that
 * form. Dates are handled as YYYY-MM-DD text throughout, which lets them be sliced and compared as
 * strings.
 */
import { ApiError, type ApiRequest, readFields, trimmed } from './apiRequest';

type Command = { readonly type: string } & Readonly<Record<string, unknown>>;
/**
 * An optional group that took no part in the match is undefined, so readers must allow for it.
 */
type Words = Readonly<Record<string, string | undefined>>;

const LONGEST_BODY = 4096;

/** The first form that fits wins. */
const FORMS: readonly (readonly [RegExp, (words: Words, today: string) => Command])[] = [
  [
    /^запиши (?<name>.+) на (?<day>сегодня|завтра|\d\d?\.\d\d)(?: в (?<hour>\d\d?)(?::(?<minute>\d\d))?)?$/i,
    createSession,
  ],
  [/^(?:добавь|запиши) (?<name>.+?) (?:(?<weight>\d+(?:[.,]\d+)?) на )?(?<reps>\d+)$/i, addSet],
  [/^открой (?<name>.+)$/i, ({ name }) => ({ type: 'NAVIGATE_CLIENT', clientName: name })],
  [/^сколько занятий у (?<name>.+)$/i, queryClient('sessions_left')],
  [/^баланс (?<name>.+)$/i, queryClient('balance')],
  [/^последняя тренировка (?<name>.+)$/i, queryClient('last_session')],
  [/^что сегодня$/i, () => ({ type: 'QUERY_TODAY', queryField: 'schedule' })],
  [/^сколько тренировок сегодня$/i, () => ({ type: 'QUERY_TODAY', queryField: 'count' })],
  [/^кто следующий$/i, () => ({ type: 'QUERY_TODAY', queryField: 'next' })],
  [/^начни тренировку(?: со? (?<name>.+))?$/i, ({ name }) => ({ type: 'START_SESSION', clientName: name })],
  [/^продолжи тренировку$/i, () => ({ type: 'CONTINUE_WORKOUT' })],
  [/^закончи тренировку$/i, () => ({ type: 'END_SESSION' })],
];

const NOT_UNDERSTOOD: Command = {
  type: 'QUERY_TODAY',
  queryField: 'schedule',
  confidence: 0,
  needsClarification: true,
  clarificationReason: 'Не понял команду. Скажите иначе.',
};

export async function voiceCommand({ call, requestId }: ApiRequest): Promise<object> {
  const started = Date.now();
  const text = trimmed((await readFields(call, LONGEST_BODY))['text']);
  if (!text) throw new ApiError(400, 'EMPTY_TEXT', 'Команда пустая');
  // The Swedish locale writes dates as YYYY-MM-DD, the form that dateOf relies on.
  const today = new Date().toLocaleDateString('sv', { timeZone: 'Europe/Moscow' });
  return { command: commandOf(text, today), requestId, processingMs: Date.now() - started };
}

export function commandOf(text: string, today: string): Command {
  // The forms contain single blanks and are anchored at the end, so longer gaps and closing
  // punctuation would keep them from matching.
  const phrase = text.replace(/\s+/g, ' ').replace(/[ .,!?…]+$/, '');
  for (const [form, read] of FORMS) {
    const match = form.exec(phrase);
    // The reader's fields come last, so that a reader returning NOT_UNDERSTOOD replaces the full
    // confidence set here.
    if (match) return { confidence: 1, needsClarification: false, ...read(match.groups ?? {}, today) };
  }
  return NOT_UNDERSTOOD;
}

function queryClient(queryField: string): (words: Words) => Command {
  return ({ name }) => ({ type: 'QUERY_CLIENT', clientName: name, queryField });
}

function addSet({ name, weight, reps }: Words): Command {
  // Number would give NaN for "62,5", so the comma becomes a point first; without a weight the
  // result is null, not 0.
  const weightKg = weight ? Number(weight.replace(',', '.')) : null;
  return { type: 'ADD_WORKOUT_SET', exerciseName: name, weightKg, reps: Number(reps) };
}

/** The application stores date and time unchecked, so what is not a real one must not get out. */
function createSession({ name, day = '', hour, minute = '00' }: Words, today: string): Command {
  // The forms ignore case, so the day may arrive as "Завтра", which dateOf would not recognise.
  const date = dateOf(day.toLowerCase(), today);
  // Without a time, hour is undefined and Number gives NaN; NaN > 23 is false, so the phrase
  // passes and time stays undefined.
  if (!date || Number(hour) > 23 || Number(minute) > 59) return NOT_UNDERSTOOD;
  return { type: 'CREATE_SESSION', clientName: name, date, time: hour && `${hour.padStart(2, '0')}:${minute}` };
}

/** A day and month mean the next time that they come round. */
function dateOf(day: string, today: string): string | null {
  if (day === 'сегодня') return today;
  // A bare date is parsed as UTC midnight and toISOString writes UTC too, so 2026-12-31 gives
  // exactly 2027-01-01 in any server time zone.
  if (day === 'завтра') return new Date(Date.parse(today) + 86_400_000).toISOString().slice(0, 10);
  // "5.01" is padded to "05.01" and turned round to "01-05", which compares correctly as text with
  // the end of today's date.
  const monthAndDay = day.padStart(5, '0').split('.').reverse().join('-');
  // With today at 2026-12-31, "01-05" is smaller than "12-31" and gets 2027, while "12-31" itself
  // is not and stays in 2026.
  const date = `${Number(today.slice(0, 4)) + (monthAndDay < today.slice(5) ? 1 : 0)}-${monthAndDay}`;
  // The round trip finds days that do not exist: 02-30 gives either an invalid date, whose toJSON
  // is null, or one in March, and neither starts with the text that went in.
  return new Date(date).toJSON()?.startsWith(date) ? date : null;
}
