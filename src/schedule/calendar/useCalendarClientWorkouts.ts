/*
 * Loads the clients' own workouts for the range around a month and derives from them the list to
 * show and the set of its dates. The load function is rebuilt only when the month or the action
 * changes, and useLoaded works from it.
 */
import { useEffect, useMemo } from 'react';
import { useLoaded } from '@/core/loading/useLoaded';
import type { ClientWorkout } from '@/model/records/clientWorkout';
import type { LocalDate } from '@/model/records/values';
import { clientWorkoutsRange, shownClientWorkouts } from '@/model/schedule/calendar/calendarDays';
import { NONE } from '@/model/slices/sliceIndex';
import { useAppActions, useAppSelector } from '@/state/store/storeHooks';

interface CalendarClientWorkouts {
  readonly workouts: readonly ClientWorkout[];
  readonly dates: ReadonlySet<LocalDate>;
  readonly loading: boolean;
  readonly failed: boolean;
  reload(): void;
}

/**
 * What the clients did on their own around a month; without a month nothing is asked.
 * It is no part of the document, and is asked for again on return.
 */
export function useCalendarClientWorkouts(monthStart: LocalDate | null, today: LocalDate): CalendarClientWorkouts {
  const { loadCalendarClientWorkouts } = useAppActions();
  const clients = useAppSelector((state) => state.clients);
  // Null when there is no month or the store offers no such action; loading then stays false.
  const load = useMemo(() => {
    if (!monthStart || !loadCalendarClientWorkouts) return null;
    const { from, to } = clientWorkoutsRange(monthStart);
    return () => loadCalendarClientWorkouts(from, to);
  }, [loadCalendarClientWorkouts, monthStart]);
  const { value, failed, reload } = useLoaded(load);

  useEffect(() => {
    const listening = new AbortController();
    const reloadIfVisible = () => document.visibilityState === 'visible' && reload();
    // The controller itself serves as the options object: addEventListener reads its signal, so
    // one abort removes all three listeners.
    window.addEventListener('focus', reloadIfVisible, listening);
    window.addEventListener('online', reloadIfVisible, listening);
    document.addEventListener('visibilitychange', reloadIfVisible, listening);
    return () => listening.abort();
  }, [reload]);

  const shown = useMemo(() => {
    const workouts = shownClientWorkouts(value ?? NONE, clients, today);
    return { workouts, dates: new Set(workouts.map(({ date }) => date)) };
  }, [value, clients, today]);
  // Loading is true only until the first value or failure. A reload with a value at hand leaves it
  // false, so the shown workouts need not give way.
  return { ...shown, loading: Boolean(load) && !value && !failed, failed, reload };
}
