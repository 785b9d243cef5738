/*
 * Lets a client accept the coach's counter-offer or withdraw a request, and reports which of the
 * two is running. Both go through the write object passed in, which supplies the busy state and
 * takes the failure text. Each action calls the server first, then tells the coach, then changes
 * the local list, so a rejected call leaves the list as it was and sends no notice.
 */
import { type ClientWrite, useTellCoach } from '@/client-app/data/useClientWrite';
import type { BundleProps } from '@/client-app/shell/places';
import { nowInstant } from '@/core/dates/instant';
import { counterAcceptedNoticeLine, withdrawnRequestNoticeLine } from '@/model/notices/requestNotices';
import type { BookingRequest } from '@/model/records/schedule';
import { updateById } from '@/model/slices/listEdits';
import { markBookingRequestWithdrawn, rpcAcceptCounterOffer } from '@/persistence/client/myBookings';
import { answeredFailure } from './answeredFailure';

/** What a client can do with a request that he has sent. */
export interface RequestAnswers {
  readonly busy: boolean;
  isAccepting(request: BookingRequest): boolean;
  isWithdrawing(request: BookingRequest): boolean;
  accept(request: BookingRequest): void;
  /** Also refuses the coach's counter-offer. */
  withdraw(request: BookingRequest): void;
}

/** Both fail when the coach has decided meanwhile; the next refresh then shows his decision. */
export function useRequestAnswers(
  { data, updateData }: BundleProps,
  write: ClientWrite,
  { silentWithdrawal = false } = {},
): RequestAnswers {
  const tellCoach = useTellCoach(data.coachUserId);

  // The change is applied to the bundle as it is at that moment, not to the one captured when the
  // request was sent, so updates that arrived during the call are kept.
  function store(id: string, outcome: Partial<Pick<BookingRequest, 'status' | 'resolvedAt'>>) {
    updateData((now) => ({
      ...now,
      bookingRequests: updateById(now.bookingRequests, id, (request) => ({ ...request, ...outcome })),
    }));
  }

  return {
    busy: write.busy,
    // The key joins the action and the id, as in "accept-42" and "withdraw-42", so the two actions
    // on one request are told apart. It must match the key given to write.run below.
    isAccepting: ({ id }) => write.busyKey === `accept-${id}`,
    isWithdrawing: ({ id }) => write.busyKey === `withdraw-${id}`,
    accept: (request) =>
      write.run({
        key: `accept-${request.id}`,
        failureText: answeredFailure('Не удалось принять предложение. Проверьте связь и попробуйте ещё раз.'),
        async send(session) {
          await rpcAcceptCounterOffer(request.id, session);
          tellCoach(counterAcceptedNoticeLine(request));
          store(request.id, { status: 'accepted' });
        },
      }),
    withdraw: (request) =>
      write.run({
        key: `withdraw-${request.id}`,
        failureText: answeredFailure('Не удалось отозвать заявку. Проверьте связь и попробуйте ещё раз.'),
        untracked: silentWithdrawal,
        async send(session) {
          // Taken once before the call, so that the server and the local copy get the same moment.
          const resolvedAt = nowInstant();
          await markBookingRequestWithdrawn(request.id, resolvedAt, session);
          tellCoach(withdrawnRequestNoticeLine(request, data.sessions));
          store(request.id, { status: 'withdrawn', resolvedAt });
        },
      }),
  };
}
