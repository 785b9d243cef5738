/*
 * Tells a person's age in whole years, in Russian, from two dates.
 */
import { splitLocalDate } from '@/core/dates/localDate';
import { countWithPlural } from '@/core/text/plural';
import type { LocalDate } from '@/model/records/values';

/** «34 года». The new year counts from the birthday itself. */
export function formatAge(birthDate: LocalDate, today: LocalDate): string {
  // The «MM-DD» ends are compared as text: for 1990-05-20, 2024-05-19 is still before the
  // birthday, so 34 less 1 gives 33.
  const beforeBirthday = today.slice(5) < birthDate.slice(5);
  const age = splitLocalDate(today).year - splitLocalDate(birthDate).year - Number(beforeBirthday);
  return countWithPlural(age, 'год', 'года', 'лет');
}
