/*
 * Builds the calendar blocks of one day from sessions, coach events, own workouts and the
 * partner's items. The memo avoids building them again for unrelated changes, and a comparison by
 * value then keeps the earlier array when the rebuilt one shows the same.
 */
import { useMemo, useState } from 'react';
import { sameValue } from '@/core/fields';
import type { PartnerScheduleItem } from '@/model/records/partner';
import type { LocalDate } from '@/model/records/values';
import { coachWorkoutsOnDate } from '@/model/schedule/calendar/calendarDays';
import {
  type CalendarItem,
  coachEventCalendarItems,
  coachWorkoutCalendarItems,
  partnerColumnItems,
  sessionCalendarItems,
} from '@/model/schedule/calendar/calendarItems';
import { sessionsOnDate } from '@/model/sessions/sessionIndex';
import { byId, NONE } from '@/model/slices/sliceIndex';
import { useAppSelector } from '@/state/store/storeHooks';

/** The same list until something that it shows has changed. */
export function useDayItems(date: LocalDate, partnerItems: readonly PartnerScheduleItem[] = NONE): CalendarItem[] {
  const sessions = useAppSelector((state) => sessionsOnDate(state.sessions, date));
  const coachWorkouts = useAppSelector((state) => coachWorkoutsOnDate(state.coachWorkouts, date));
  // The whole list is selected and filtered by date inside the memo, because a filter in the
  // selector would return a new array at each call.
  const events = useAppSelector((state) => state.coachEvents);
  const clients = useAppSelector((state) => state.clients);
  const items = useMemo(
    () => [
      ...sessionCalendarItems(sessions, byId(clients)),
      ...coachEventCalendarItems(events.filter((event) => event.date === date)),
      ...coachWorkoutCalendarItems(coachWorkouts),
      ...partnerColumnItems(partnerItems, date),
    ],
    [sessions, clients, events, coachWorkouts, partnerItems, date],
  );
  // Every set of an own workout changes its record, and none of them its block.
  const [kept, setKept] = useState(items);
  if (sameValue(kept, items)) return kept;
  // Setting state while rendering makes React run this hook again at once. By then kept is this
  // very list, so the comparison holds and the loop ends.
  setKept(items);
  return items;
}
