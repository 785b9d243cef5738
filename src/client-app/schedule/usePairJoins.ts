/*
 * Reads two lists for training in pairs, the slots open to joining between `first` and `last` and
 * the client's own requests, and offers one write to ask and one to withdraw. Both lists are read
 * through `useRefreshed` with the same `liveTick`, and both writes run through the `write` that
 * the caller hands in, whose flag is passed on as `busy`. Neither write edits a list in place:
 * once the server call resolves, both lists are read again.
 */
import { useCallback } from 'react';
import type { ClientWrite } from '@/client-app/data/useClientWrite';
import { useRefreshed } from '@/client-app/data/useRefreshed';
import { useAuthSessionRef } from '@/core/auth/authContext';
import type { Watched } from '@/core/cell';
import type { LocalDate, TimeOfDay } from '@/model/records/values';
import { type JoinableSlot, type JoinRequest, joinRequestErrorText } from '@/model/schedule/booking/joinRequests';
import { NONE } from '@/model/slices/sliceIndex';
import { notifyJoinEvent } from '@/persistence/client/coachNotices';
import {
  createJoinRequest,
  listJoinableSlots,
  listMyJoinRequests,
  withdrawJoinRequest,
} from '@/persistence/client/myJoins';

/** The client's requests to train together with whoever has booked a time. */
export interface PairJoins {
  /** Of the shown month. */
  readonly slots: readonly JoinableSlot[];
  readonly requests: readonly JoinRequest[];
  readonly busy: boolean;
  ask(date: LocalDate, from: TimeOfDay, to: TimeOfDay): void;
  withdraw(request: JoinRequest): void;
}

export function usePairJoins(
  first: LocalDate,
  last: LocalDate,
  liveTick: Watched<number>,
  write: ClientWrite,
): PairJoins {
  const auth = useAuthSessionRef();
  // The session is taken from the ref when the loader runs, not when it is made. The loader
  // therefore changes only with the range of dates.
  const slots = useRefreshed(
    useCallback(() => listJoinableSlots(first, last, auth.current), [first, last, auth]),
    liveTick,
  );
  const requests = useRefreshed(
    useCallback(() => listMyJoinRequests(auth.current), [auth]),
    liveTick,
  );
  // Only the server knows what has become of the request, and which times are still open to him.
  const readAgain = () => Promise.all([slots.reload(), requests.reload()]);

  // A list that has not arrived is handed out as empty, so callers need no check for undefined.
  return {
    slots: slots.value ?? NONE,
    requests: requests.value ?? NONE,
    busy: write.busy,
    ask: (date, from, to) =>
      write.run({
        failureText: joinRequestErrorText,
        async send(session) {
          // The request is awaited as an argument, so the notice goes out only for one that was
          // created, and carries what the creation returned. The notice itself is not awaited.
          notifyJoinEvent('join-created', await createJoinRequest(date, from, to, session), session.accessToken);
          await readAgain();
        },
      }),
    withdraw: ({ id }) =>
      write.run({
        failureText: 'Не удалось отозвать просьбу — проверьте связь и попробуйте ещё раз.',
        async send(session) {
          // Comes before the notice and the reload: when it rejects, neither of them runs.
          await withdrawJoinRequest(id, session);
          notifyJoinEvent('join-withdrawn', id, session.accessToken);
          await readAgain();
        },
      }),
  };
}
