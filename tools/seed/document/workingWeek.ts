import { weekdayOf } from '@/core/dates/localDate';
import { minutesToTime } from '@/core/dates/timeOfDay';
import type { AvailabilityRule } from '@/model/records/schedule';
import type { LongDuration } from '@/model/records/session';
import type { TimeOfDay } from '@/model/records/values';
import type { Scene } from './scene';

export interface WeeklySlot {
  readonly weekday: number;
  readonly time: TimeOfDay;
}

export interface WorkingWeek {
  readonly rules: readonly AvailabilityRule[];
  /** Gives a standing time away, on none of the weekdays named; undefined when the week is as full as he lets it get. */
  take(notOn: readonly number[], durationHours?: LongDuration): WeeklySlot | undefined;
}

/** The rest stays open for booking. */
const FULLEST = 0.88;
/** Today's hours are given away first, on both sides of noon, so that even a small practice has a lively day. */
const FIRST_HOURS_TODAY = [15, 9, 18, 11, 19];

export function workingWeek(scene: Scene): WorkingWeek {
  const { chance } = scene;
  const today = weekdayOf(scene.today);
  const stretches = [1, 2, 3, 4, 5, 6, 0].flatMap((weekday) =>
    hoursOf(weekday, today, scene.size.clients > 30).map(([from = 0, to = 0]) => ({ weekday, from, to })),
  );
  const hours = stretches.flatMap(({ weekday, from, to }) =>
    Array.from({ length: to - from }, (_, passed) => ({ weekday, hour: from + passed })),
  );
  const free = new Set([
    ...FIRST_HOURS_TODAY.flatMap((hour) => hours.filter((it) => it.weekday === today && it.hour === hour)),
    ...chance.shuffled(hours),
  ]);

  return {
    rules: stretches.map(({ weekday, from, to }) => ({
      id: chance.id('av'),
      weekday,
      startTime: minutesToTime(from * 60),
      endTime: minutesToTime(to * 60),
      slotDurationMinutes: 60,
      createdAt: scene.openedAt,
    })),
    take(notOn, durationHours) {
      if (free.size <= hours.length * (1 - FULLEST)) return undefined;
      for (const first of free) {
        if (notOn.includes(first.weekday)) continue;
        const second = [...free].find(({ weekday, hour }) => weekday === first.weekday && hour === first.hour + 1);
        if (durationHours && !second) continue;
        free.delete(first);
        if (durationHours && second) free.delete(second);
        return { weekday: first.weekday, time: minutesToTime(first.hour * 60) };
      }
      return undefined;
    },
  };
}

/** Everybody has lunch from 13 to 14. The day off is never today; a crowded practice has none. */
function hoursOf(weekday: number, today: number, isCrowded: boolean): readonly (readonly number[])[] {
  if (!isCrowded && weekday === (today === 0 ? 6 : 0)) return [];
  const isWeekend = weekday === 0 || weekday === 6;
  const [opens, closes] = isWeekend ? [9, 20] : isCrowded ? [6, 23] : [8, 21];
  return [
    [opens, 13],
    [14, closes],
  ];
}
