/*
 * Keeps the client's list of watched times and tells, slot by slot, whether it is on that list. A
 * slot and a watch are matched by `find`, on which both `isWatched` and `toggle` rely. A toggle
 * writes to the server first and then edits the loaded list, so no second read is needed unless
 * the list never came. A separate read of the Telegram link feeds `needsTelegram`.
 */
import { useCallback } from 'react';
import { closedFailure } from '@/client-app/data/closedFailure';
import type { ClientWrite } from '@/client-app/data/useClientWrite';
import { useRefreshed } from '@/client-app/data/useRefreshed';
import { useAuthSessionRef } from '@/core/auth/authContext';
import type { Watched } from '@/core/cell';
import { todayLocalDate } from '@/core/dates/localDate';
import { randomUuid } from '@/core/ids/createId';
import type { LinkedBundle } from '@/model/client-app/clientBundle';
import type { LocalDate } from '@/model/records/values';
import type { DaySlot } from '@/model/schedule/slots/daySlots';
import { removeById } from '@/model/slices/listEdits';
import { deleteSlotWatch, insertSlotWatch, listSlotWatches } from '@/persistence/client/mySlotWatches';
import { fetchClientTelegramLinked } from '@/persistence/services/telegramLink';

export interface SlotWatches {
  /** He waits for a time, and the bot has no way to tell him. */
  readonly needsTelegram: boolean;
  isWatched(date: LocalDate, slot: DaySlot): boolean;
  toggle(date: LocalDate, slot: DaySlot): void;
}

const NOT_REMOVED = 'Не удалось снять уведомление — проверьте связь и нажмите ещё раз.';
const NOT_ADDED =
  'Не удалось поставить уведомление — проверьте связь и нажмите ещё раз. Ждать можно не больше 30 времён сразу.';

export function useSlotWatches(data: LinkedBundle, liveTick: Watched<number>, write: ClientWrite): SlotWatches {
  const auth = useAuthSessionRef();
  const watches = useRefreshed(
    useCallback(() => listSlotWatches(auth.current), [auth]),
    liveTick,
  );
  const telegram = useRefreshed(
    useCallback(() => fetchClientTelegramLinked(auth.current, auth.current.userId), [auth]),
    liveTick,
  );
  // Date and start time make the match; the end time plays no part. While the list is undefined
  // nothing matches, so every slot reads as not watched.
  const find = (date: LocalDate, { startTime }: DaySlot) =>
    watches.value?.find((watch) => watch.date === date && watch.startTime === startTime);

  function toggle(date: LocalDate, slot: DaySlot) {
    // Looked up once, before the write starts, so that the failure text and the branch inside
    // `send` follow the same answer.
    const watched = find(date, slot);
    void write.run({
      failureText: watched ? NOT_REMOVED : closedFailure(NOT_ADDED),
      async send(session) {
        if (watched) {
          await deleteSlotWatch(watched.id, session);
          return watches.change((list) => removeById(list, watched.id));
        }
        // The id is made here, so the watch can join the local list, and later be removed by that
        // id, without reading the list again. The end time goes to the server only, as `find` has
        // no use for it.
        const watch = { id: randomUuid(), date, startTime: slot.startTime };
        const owner = { coachId: data.coachUserId, clientId: data.client.id };
        await insertSlotWatch({ ...watch, endTime: slot.endTime }, owner, session);
        // A list that never came can't be added to.
        return watches.value ? watches.change((list) => [...list, watch]) : watches.reload();
      },
    });
  }

  // The strict `=== false` keeps the hint hidden while the link's state is unknown. Watches of
  // past days don't count; one dated today still does.
  return {
    needsTelegram: telegram.value === false && Boolean(watches.value?.some(({ date }) => date >= todayLocalDate())),
    isWatched: (date, slot) => find(date, slot) !== undefined,
    toggle,
  };
}
