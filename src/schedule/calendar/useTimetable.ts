import { useMemo } from 'react';
import type { Timetable } from '@/model/schedule/calendar/calendarDays';
import { useAppSelector } from '@/state/store/storeHooks';

/** The same object until a session or an own workout changes. */
export function useTimetable(): Timetable {
  const sessions = useAppSelector((state) => state.sessions);
  const coachWorkouts = useAppSelector((state) => state.coachWorkouts);
  return useMemo(() => ({ sessions, coachWorkouts }), [sessions, coachWorkouts]);
}
