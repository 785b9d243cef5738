/*
 * Measures how much of the coach's working time is taken, by weekday and part of the day, over a
 * window of up to four calendar weeks. Working hours give the capacity and sessions give the busy
 * hours; both are cut along the same daypart borders, then summed into totals per daypart. The
 * evening clients are picked over the same window as the grid, so the two can be shown together.
 * The remaining functions read a finished grid or word an offer to move to the morning.
 */
import { sumOf } from '@/core/arithmetic';
import { WEEKDAY_SHORT_LOWER } from '@/core/dates/calendarNames';
import { addDays, weekdayOf } from '@/core/dates/localDate';
import { timeToMinutes } from '@/core/dates/timeOfDay';
import { weekStart } from '@/core/dates/weeksAndMonths';
import { roundToHundred } from '@/model/money/amounts';
import { firstNameOf } from '@/model/profile/personName';
import type { Client } from '@/model/records/client';
import type { LocalDate, Money } from '@/model/records/values';
import { groupBy } from '@/model/slices/sliceIndex';
import { firstWorkDate } from './activity';
import { isOnLeave, workdayCounter } from './capacity';
import { daysOfRange } from './periods';
import { groupSessionsBySlot, outsideHeldHours } from './sessionSlots';
import { type StatsInput, sessionsBetween } from './statsInput';

const EVENING_FROM = 16 * 60;

/** In minutes from midnight; the end is not included. */
export const DAYPARTS = [
  { key: 'morning', title: 'Утро', hours: 'до 12', from: 0, to: 12 * 60 },
  { key: 'day', title: 'День', hours: '12–16', from: 12 * 60, to: EVENING_FROM },
  { key: 'evening', title: 'Вечер', hours: 'после 16', from: EVENING_FROM, to: 24 * 60 },
] as const;

type Daypart = (typeof DAYPARTS)[number]['key'];

const MOST_LOAD_WEEKS = 4;
export const WEEKS_PER_MONTH = 4.35;

/**
 * Weekday numbers start from Sunday as 0, so this order puts Sunday last.
 */
const MONDAY_FIRST = [1, 2, 3, 4, 5, 6, 0];

/** In hours. */
export interface LoadCell {
  /** 0 is Sunday. */
  readonly weekday: number;
  readonly daypart: Daypart;
  readonly capacity: number;
  readonly busy: number;
}

interface DaypartTotal {
  readonly capacity: number;
  readonly busy: number;
  readonly load: number;
  readonly freePerWeek: number;
}

export interface LoadGrid {
  readonly weeks: number;
  /** Monday first; only those with working hours. */
  readonly cells: readonly LoadCell[];
  readonly totals: Readonly<Record<Daypart, DaypartTotal>>;
}

/** How full the working hours are over the last weeks, this one included; null without working hours. */
export function buildLoadGrid(input: StatsInput, today: LocalDate): LoadGrid | null {
  const { availabilityRules, coachLeavePeriods } = input;
  if (availabilityRules.length === 0) return null;
  const [from, to] = loadWindow(input, today);
  // The window runs from the first day of a week to the last day of the current one, so days still
  // ahead count too.
  const weeks = daysOfRange(from, to) / 7;
  const workdays = workdayCounter(coachLeavePeriods, from, to);
  // Days of leave are passed to the workday counter as well; sessions on them must go, or they
  // would fill hours measured against other days.
  const sessions = sessionsBetween(input.sessions, from, to).filter(({ date }) => !isOnLeave(coachLeavePeriods, date));
  const slots = groupBy(
    [
      ...groupSessionsBySlot(sessions, from, to, 'done'),
      ...groupSessionsBySlot(outsideHeldHours(sessions), from, to, 'planned'),
    ],
    ({ date }) => weekdayOf(date),
  );

  const cells = MONDAY_FIRST.flatMap((weekday) =>
    DAYPARTS.map((part) => {
      // Length of the overlap with this daypart, in hours. A slot from 11:00 to 13:00 gives 1 to
      // the morning (720 − 660 minutes) and 1 to the day (780 − 720); for the evening the
      // difference is negative and becomes 0.
      const hoursInside = (start: number, end: number) =>
        Math.max(0, Math.min(end, part.to) - Math.max(start, part.from)) / 60;
      // A weekday may have several rules, such as hours before and after a break; their overlaps
      // add up.
      const rules = availabilityRules.filter((rule) => rule.weekday === weekday);
      const perDay = sumOf(rules, (rule) => hoursInside(timeToMinutes(rule.startTime), timeToMinutes(rule.endTime)));
      // Busy hours are matched to the daypart, not to the rules, so they can exceed the capacity.
      // Cells without capacity are dropped afterwards together with their busy hours.
      return {
        weekday,
        daypart: part.key,
        capacity: perDay * workdays(weekday),
        busy: sumOf(slots.get(weekday) ?? [], ({ time, hours }) =>
          hoursInside(timeToMinutes(time), timeToMinutes(time) + hours * 60),
        ),
      };
    }),
  ).filter(({ capacity }) => capacity > 0);
  const totalOf = (daypart: Daypart) => daypartTotal(cells, daypart, weeks);
  return {
    weeks,
    cells,
    totals: { morning: totalOf('morning'), day: totalOf('day'), evening: totalOf('evening') },
  };
}

export function loadPercent(busy: number, capacity: number): number {
  // Capped at 100 because busy hours may exceed the capacity; no capacity reads as 0, not as a
  // division by zero.
  return capacity > 0 ? Math.min(100, Math.round((busy / capacity) * 100)) : 0;
}

/** Those who had more than half of their sessions of the same weeks in the evening. */
export function eveningClients(input: StatsInput, today: LocalDate): readonly Client[] {
  const counted = sessionsBetween(input.sessions, ...loadWindow(input, today)).filter(
    ({ status }) => status === 'done' || status === 'planned',
  );
  // Grouped once here, so the filter below needn't scan all sessions again for each client.
  const byClient = groupBy(counted, ({ clientId }) => clientId);
  return input.clients.filter(({ id, status }) => {
    const own = byClient.get(id) ?? [];
    // Exactly half isn't enough: 2 evening sessions of 4 compare 4 > 4 and fail. A client without
    // sessions fails too, as 0 > 0.
    return status === 'active' && own.filter(({ time }) => timeToMinutes(time) >= EVENING_FROM).length * 2 > own.length;
  });
}

export function isMorningUnderused({ totals: { morning, evening } }: LoadGrid): boolean {
  // Needs at least one free morning hour a week. Without evening capacity there is nothing to
  // compare with, and that hour is enough.
  return morning.freePerWeek >= 1 && (evening.capacity === 0 || evening.load > morning.load);
}

/** «пн», «ср»: the freest first. */
export function freestMorningDays({ cells }: LoadGrid, count = 2): readonly string[] {
  const free = ({ capacity, busy }: LoadCell) => capacity - busy;
  // The filter returns a new array, so sorting leaves the grid's own cells in order. Days with
  // equal free time stay Monday first.
  return cells
    .filter((cell) => cell.daypart === 'morning' && free(cell) > 0)
    .sort((a, b) => free(b) - free(a))
    .slice(0, count)
    .flatMap(({ weekday }) => WEEKDAY_SHORT_LOWER[weekday] ?? []);
}

/** What one more hour a week at this price brings in a month. */
export function monthlyGainOf(pricePerHour: number): Money {
  // At 2 000 an hour this is 2 000 × 4.35 = 8 700.
  return roundToHundred(pricePerHour * WEEKS_PER_MONTH);
}

export function morningOfferMessage(client: Pick<Client, 'name'>, days: readonly string[]): string {
  const when = days.length > 0 ? ` — ${days.join(' и ')}, до 12` : ' до 12';
  return `${greetingFor(client)} У меня есть свободное время утром${when}. Если вам удобно, можем перенести тренировку на утро или добавить ещё одну.`;
}

export function greetingFor({ name }: Pick<Client, 'name'>): string {
  const firstName = firstNameOf(name);
  return firstName ? `Здравствуйте, ${firstName}!` : 'Здравствуйте!';
}

/** Four weeks, or as many as the coach has worked. */
function loadWindow(input: StatsInput, today: LocalDate): readonly [LocalDate, LocalDate] {
  // Both ends are aligned to weeks, which keeps weekdays evenly represented in the window.
  const monday = weekStart(today);
  const firstMonday = weekStart(firstWorkDate(input) ?? today);
  const from = addDays(monday, -7 * (MOST_LOAD_WEEKS - 1));
  // The later start wins: first work two weeks ago gives three weeks, this one included. A first
  // work date in a coming week is ignored and the full four weeks are used.
  return [firstMonday > from && firstMonday <= monday ? firstMonday : from, addDays(monday, 6)];
}

function daypartTotal(cells: readonly LoadCell[], daypart: Daypart, weeks: number): DaypartTotal {
  const own = cells.filter((cell) => cell.daypart === daypart);
  const capacity = sumOf(own, (cell) => cell.capacity);
  const busy = sumOf(own, (cell) => cell.busy);
  // With 40 hours of capacity, 28 busy and 4 weeks, 3 hours are free per week. Overbooked dayparts
  // give 0, not a negative number.
  return {
    capacity,
    busy,
    load: loadPercent(busy, capacity),
    freePerWeek: Math.max(0, (capacity - busy) / weeks),
  };
}
