import type { Refreshed } from '@/client-app/data/useRefreshed';
import type { RequestAnswers } from '@/client-app/requests/useRequestAnswers';
import type { LinkedBundle } from '@/model/client-app/clientBundle';
import type { BusyInterval } from '@/model/schedule/slots/busyIntervals';
import type { Booking } from './useBooking';
import type { PairJoins } from './usePairJoins';
import type { SlotWatches } from './useSlotWatches';

/** What the sections of the schedule tab share: the data, and all that can be done with a time. */
export interface ScheduleTools {
  readonly data: LinkedBundle;
  readonly booking: Booking;
  readonly answers: RequestAnswers;
  readonly watches: SlotWatches;
  readonly joins: PairJoins;
  /** The busy times of all the weeks that a series from the open day may take. */
  readonly seriesBusy: Refreshed<readonly BusyInterval[]>;
}
