/*
 * Loads the partner's schedule for the window around a date and polls for news. The effect puts a
 * loader for the present api and window into a ref and runs it at once; the poll later runs
 * whichever loader the ref then holds. Answers and failures alike are merged with the last state
 * by `afterAnswer`.
 */
import { useEffect, useRef, useState } from 'react';
import { sameValue } from '@/core/fields';
import { useLiveRefresh } from '@/core/polling/useLiveRefresh';
import { partnerScheduleWindow } from '@/model/partner/partnerSchedule';
import type { PartnerSchedule } from '@/model/records/partner';
import type { LocalDate } from '@/model/records/values';
import type { PartnerApi } from '@/persistence/services/partnerApi';

export interface LoadedPartnerSchedule {
  readonly schedule: PartnerSchedule | undefined;
  readonly failed: boolean;
}

const NOT_LOADED: LoadedPartnerSchedule = { schedule: undefined, failed: false };

/** The partner's four weeks around the date, kept fresh while `api` is given. Another window is never shown. */
export function usePartnerSchedule(api: PartnerApi | undefined, date: LocalDate): LoadedPartnerSchedule {
  const { from, to } = partnerScheduleWindow(date);
  const [loaded, setLoaded] = useState({ from: '', ...NOT_LOADED });
  const refresh = useRef(async () => true);

  useEffect(() => {
    if (!api) return;
    // Goes false when the api or window changes or the component unmounts, so a late answer is
    // dropped.
    let wanted = true;
    refresh.current = async () => {
      const answer = await api.schedule(from, to).catch(() => undefined);
      // The state of another window counts as not loaded, so a failed first load cannot carry its
      // items over under the new `from`.
      if (wanted) setLoaded((last) => ({ from, ...afterAnswer(last.from === from ? last : NOT_LOADED, answer) }));
      // False for a failure and for a cached answer: only a reply from the server counts as a
      // successful refresh.
      return answer?.fromCache === false;
    };
    void refresh.current();
    return () => {
      wanted = false;
    };
  }, [api, from, to]);
  useLiveRefresh(() => refresh.current(), api !== undefined);

  return loaded.from === from ? loaded : NOT_LOADED;
}

/** A poll without news keeps the list itself, so that the grid is not drawn again. */
function afterAnswer({ schedule }: LoadedPartnerSchedule, answer: PartnerSchedule | undefined): LoadedPartnerSchedule {
  // The schedule loaded before stays beside the failure flag, so losing the connection does not
  // empty the grid.
  if (!answer) return { schedule, failed: true };
  const items = schedule && sameValue(schedule.items, answer.items) ? schedule.items : answer.items;
  return { schedule: { ...answer, items }, failed: false };
}
