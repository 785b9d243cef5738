import { useState } from 'react';
import { isValidLocalDate } from '@/core/dates/localDate';
import type { LocalDate } from '@/model/records/values';
import { type RepeatSettings, weeklyRepeat } from '@/model/schedule/repeatSettings';

/** A repeat rule whose weekday and last day follow the date of the form, until the coach sets them himself. */
export function useRepeat(start: LocalDate, usualEnd: (start: LocalDate) => LocalDate) {
  const [chosen, setChosen] = useState<Partial<RepeatSettings>>({});
  const repeat: RepeatSettings = { ...weeklyRepeat(start, isValidLocalDate(start) ? usualEnd(start) : ''), ...chosen };
  const changeRepeat = (change: Partial<RepeatSettings>) => setChosen({ ...chosen, ...change });
  return { repeat, changeRepeat };
}
