import { useCallback } from 'react';
import { type Refreshed, useRefreshed } from '@/client-app/data/useRefreshed';
import { useAuthSessionRef } from '@/core/auth/authContext';
import type { Watched } from '@/core/cell';
import { addDays } from '@/core/dates/localDate';
import type { LocalDate } from '@/model/records/values';
import { LONGEST_BOOKING_SERIES_DAYS } from '@/model/schedule/recurrence';
import type { BusyInterval } from '@/model/schedule/slots/busyIntervals';
import { NONE } from '@/model/slices/sliceIndex';
import { listBusySlots } from '@/persistence/client/myBookings';

/** A series runs on past the month on screen. Always read to the end of the longest, so that its length may change. */
export function useSeriesBusy(
  from: LocalDate | undefined,
  liveTick: Watched<number>,
): Refreshed<readonly BusyInterval[]> {
  const auth = useAuthSessionRef();
  const load = useCallback(
    async () => (from ? listBusySlots(from, addDays(from, LONGEST_BOOKING_SERIES_DAYS - 1), auth.current) : NONE),
    [from, auth],
  );
  return useRefreshed<readonly BusyInterval[]>(load, liveTick);
}
