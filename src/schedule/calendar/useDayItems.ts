import { useMemo } from 'react';
import type { PartnerScheduleItem } from '@/model/records/partner';
import type { LocalDate } from '@/model/records/values';
import { ownWorkoutsOnDate } from '@/model/schedule/calendar/calendarDays';
import {
  type CalendarItem,
  coachEventCalendarItems,
  ownWorkoutCalendarItems,
  partnerColumnItems,
  sessionCalendarItems,
} from '@/model/schedule/calendar/calendarItems';
import { sessionsOnDate } from '@/model/sessions/sessionIndex';
import { byId, NONE } from '@/model/slices/sliceIndex';
import { useAppSelector } from '@/state/store/storeHooks';

/** The same list until something that it shows has changed. */
export function useDayItems(date: LocalDate, partnerItems: readonly PartnerScheduleItem[] = NONE): CalendarItem[] {
  const sessions = useAppSelector((state) => sessionsOnDate(state.sessions, date));
  const ownWorkouts = useAppSelector((state) => ownWorkoutsOnDate(state.coachWorkouts, date));
  const events = useAppSelector((state) => state.coachEvents);
  const clients = useAppSelector((state) => state.clients);
  return useMemo(
    () => [
      ...sessionCalendarItems(sessions, byId(clients)),
      ...coachEventCalendarItems(events.filter((event) => event.date === date)),
      ...ownWorkoutCalendarItems(ownWorkouts),
      ...partnerColumnItems(partnerItems, date),
    ],
    [sessions, clients, events, ownWorkouts, partnerItems, date],
  );
}
