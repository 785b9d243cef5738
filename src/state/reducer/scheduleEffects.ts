/*
 * Maintains the coach's calendar events, the weekly availability rules and the booking requests of
 * clients. Saves compare with what is stored where an equal value should count as no change.
 * Answers to a booking request first check that the request can still take them, and a
 * confirmation writes the session and the request's new status in one result.
 */
import { sameValue } from '@/core/fields';
import type { ById } from '@/model/records/action';
import type { AvailabilityRule, BookingRequest, CoachEvent } from '@/model/records/schedule';
import type { Session } from '@/model/records/session';
import type { Instant, LocalDate, TimeOfDay } from '@/model/records/values';
import { isBookingRequestAwaiting, mergeBookingRequestLists } from '@/model/schedule/booking/requestStatus';
import { amendById, appended, findById, removeById, updateById, upsertById, without } from '@/model/slices/listEdits';
import { type Effects, UNCHANGED } from './effect';

interface RequestDecision {
  readonly requestId: string;
  readonly resolvedAt: Instant;
}

export const scheduleEffects = {
  // A changed event is removed and appended, so it moves to the end of the list; an equal one
  // keeps its place.
  SAVE_COACH_EVENT: ({ coachEvents }, event: CoachEvent) =>
    sameValue(findById(coachEvents, event.id), event)
      ? UNCHANGED
      : { coachEvents: appended(removeById(coachEvents, event.id), [event]) },

  REMOVE_COACH_EVENT: ({ coachEvents }, { id }: ById) => ({ coachEvents: removeById(coachEvents, id) }),

  ADD_AVAILABILITY_RULE: ({ availabilityRules }, rule: AvailabilityRule) => ({
    availabilityRules: appended(availabilityRules, [rule]),
  }),

  // The creation time comes from the stored rule, whatever the incoming rule says.
  UPDATE_AVAILABILITY_RULE: ({ availabilityRules }, rule: AvailabilityRule) => ({
    availabilityRules: updateById(availabilityRules, rule.id, ({ createdAt }) => ({ ...rule, createdAt })),
  }),

  REPLACE_DAY_AVAILABILITY: (
    { availabilityRules },
    { weekday, rules }: { weekday: number; rules: readonly AvailabilityRule[] },
  ) => {
    const isOfDay = (rule: AvailabilityRule) => rule.weekday === weekday;
    // Rules get the weekday of the action, whatever they carried, and known ids keep their stored
    // creation time. Without this, the comparison below would see a difference in rules that
    // merely arrived with a new createdAt.
    const day = rules.map((rule) => ({
      ...rule,
      weekday,
      createdAt: (findById(availabilityRules, rule.id) ?? rule).createdAt,
    }));
    // The given rules replace the whole day: with a and b stored and only a sent, b goes. An empty
    // list clears the day. Rules of other days stay and stand before the new ones.
    return sameValue(availabilityRules.filter(isOfDay), day)
      ? UNCHANGED
      : { availabilityRules: appended(without(availabilityRules, isOfDay), day) };
  },

  REMOVE_AVAILABILITY_RULE: ({ availabilityRules }, { id }: ById) => ({
    availabilityRules: removeById(availabilityRules, id),
  }),

  MERGE_BOOKING_REQUESTS: ({ bookingRequests }, incoming: readonly BookingRequest[]) => ({
    bookingRequests: mergeBookingRequestLists(bookingRequests, incoming),
  }),

  CONFIRM_BOOKING_REQUEST: (
    { bookingRequests, sessions },
    { requestId, session, resolvedAt }: RequestDecision & { session: Session },
  ) =>
    awaitsCoach(bookingRequests, requestId)
      ? {
          sessions: upsertById(sessions, session),
          bookingRequests: amendById(bookingRequests, requestId, {
            status: 'confirmed',
            resolvedAt,
            sessionId: session.id,
          }),
        }
      : UNCHANGED,

  DECLINE_BOOKING_REQUEST: ({ bookingRequests }, { requestId, resolvedAt }: RequestDecision) =>
    awaitsCoach(bookingRequests, requestId)
      ? { bookingRequests: amendById(bookingRequests, requestId, { status: 'declined', resolvedAt }) }
      : UNCHANGED,

  // A counter-offer is possible from the pending status alone and sets no resolvedAt, since the
  // request is not settled by it.
  COUNTER_BOOKING_REQUEST: (
    { bookingRequests },
    { requestId, counterDate, counterTime }: { requestId: string; counterDate: LocalDate; counterTime: TimeOfDay },
  ) =>
    findById(bookingRequests, requestId)?.status === 'pending'
      ? { bookingRequests: amendById(bookingRequests, requestId, { status: 'countered', counterDate, counterTime }) }
      : UNCHANGED,
} satisfies Effects;

function awaitsCoach(requests: readonly BookingRequest[], id: string): boolean {
  const request = findById(requests, id);
  return request !== undefined && isBookingRequestAwaiting(request);
}
