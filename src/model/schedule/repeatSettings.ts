import { isValidLocalDate, weekdayOf } from '@/core/dates/localDate';
import type { Session } from '@/model/records/session';
import type { LocalDate } from '@/model/records/values';
import { compareByDateTime } from '@/model/sessions/sessionOrder';
import { RECURRENCE_LABELS, type RecurrenceFrequency, WEEKDAY_CHOICES } from './recurrence';

/** A repeat rule while it is edited: both of its ends are kept, so that switching between them loses nothing. */
export interface RepeatSettings {
  readonly freq: RecurrenceFrequency;
  readonly weekdays: readonly number[];
  readonly endMode: 'count' | 'until';
  readonly count: number;
  readonly until: LocalDate;
}

/** Eight times, on the weekday of the start. */
export function weeklyRepeat(start: LocalDate, until: LocalDate): RepeatSettings {
  const weekdays = isValidLocalDate(start) ? [weekdayOf(start)] : [];
  return { freq: 'weekly', weekdays, endMode: 'count', count: 8, until };
}

export function usesWeekdays({ freq }: Pick<RepeatSettings, 'freq'>): boolean {
  return freq === 'weekly' || freq === 'biweekly';
}

export function lacksWeekdays(repeat: RepeatSettings): boolean {
  return usesWeekdays(repeat) && repeat.weekdays.length === 0;
}

export function endsBeforeStart({ endMode, until }: RepeatSettings, start: LocalDate): boolean {
  return endMode === 'until' && until < start;
}

/** «По дням недели: Пн, Ср» */
export function repeatRuleText(repeat: RepeatSettings): string {
  const days = WEEKDAY_CHOICES.filter(({ value }) => repeat.weekdays.includes(value)).map(({ label }) => label);
  return RECURRENCE_LABELS[repeat.freq] + (usesWeekdays(repeat) ? `: ${days.join(', ')}` : '');
}

type SeriesMember = Pick<Session, 'id' | 'date' | 'time' | 'recurrenceGroupId'>;

/** The ids of a session or an event and of the later ones of its series. */
export function seriesFromHere(member: SeriesMember, all: readonly SeriesMember[]): string[] {
  const group = member.recurrenceGroupId;
  if (!group) return [member.id];
  return all
    .filter((other) => other.recurrenceGroupId === group && compareByDateTime(other, member) >= 0)
    .map(({ id }) => id);
}
