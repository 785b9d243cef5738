/*
 * Derives what clients have asked for from a state that must already hold sessions, payments,
 * prices and working hours. Answered requests are worked out backwards from sessions and payments
 * that exist, so the two sides agree. Open ones go to particular active clients and are simply
 * left out when no client, session or free hour fits. The state is only read; new records are
 * returned.
 */
import { addDays, weekdayOf } from '@/core/dates/localDate';
import { minutesToTime, timeToMinutes } from '@/core/dates/timeOfDay';
import { moneyOnAccount } from '@/model/money/balance/balanceSummary';
import { sessionUnits } from '@/model/money/sessionUnits';
import type { AppState } from '@/model/records/appState';
import type { Client } from '@/model/records/client';
import type { PackagePurchase, PaymentClaim } from '@/model/records/payment';
import type { BookingRequest, BookingRequestFields } from '@/model/records/schedule';
import type { Session } from '@/model/records/session';
import { sessionsOfClient, sessionsOnDate } from '@/model/sessions/sessionIndex';
import { byId } from '@/model/slices/sliceIndex';
import { instantAt, type Scene } from './scene';

type Requests = Pick<AppState, 'bookingRequests' | 'paymentClaims' | 'packagePurchases'>;
type Slot = Pick<Session, 'date' | 'time'>;

/** What clients have sent from their application: much that was answered long ago, and a little that waits. */
export function requests(scene: Scene, linked: readonly Client[], state: AppState): Requests {
  // The order matters: openBookings picks its clients by position, and the claim and the purchase
  // go to the first who qualifies.
  const active = linked.filter(({ status }) => status === 'active');
  return {
    bookingRequests: [...answeredBookings(scene, linked, state), ...openBookings(scene, active, state)],
    paymentClaims: [...confirmedClaims(linked, state), ...openClaims(scene, active, state)],
    packagePurchases: openPurchases(scene, active, state),
  };
}

/**
 * Invents a request for about 15 in 100 of the linked clients' held sessions: sent two days before
 * the session at 19:10 and confirmed at 20:00. The session's own date, time and id are copied, so
 * the request leads to exactly that session.
 */
function answeredBookings(scene: Scene, linked: readonly Client[], { sessions }: AppState): BookingRequest[] {
  return sessions
    .filter(({ clientId, status }) => status === 'done' && byId(linked).has(clientId) && scene.chance.happens(0.15))
    .map(({ id, clientId, date, time, durationHours }) => ({
      ...pending(scene, clientId, instantAt(addDays(date, -2), '19:10')),
      ...(durationHours && { durationHours }),
      kind: 'book',
      date,
      time,
      status: 'confirmed',
      resolvedAt: instantAt(addDays(date, -2), '20:00'),
      sessionId: id,
    }));
}

/** One of each kind: a new booking, a move, a cancellation, and a booking to which the coach offered another time. */
function openBookings(scene: Scene, active: readonly Client[], state: AppState): BookingRequest[] {
  // There may be fewer than four free days; a missing slot is undefined, and the request that
  // needs it is skipped.
  const [first, second, third, fourth] = freeSlots(scene, state);
  // Takes the clients at positions 0, 1, 4 and 5. With a shorter list the later names are
  // undefined and their requests drop out.
  const [booker, mover, , , canceller, haggler] = active;
  // Looks for a session later than tomorrow. Dates compare correctly as text because they are
  // written year first.
  const coming = (client?: Client) =>
    client && sessionsOfClient(state.sessions, client.id).find(({ date }) => date > scene.day(1));
  const [moved, cancelled] = [coming(mover), coming(canceller)];
  const sent = (clientId: string, minutes: number) => pending(scene, clientId, scene.minutesAgo(minutes));

  // Filled from the oldest request to the newest: 1100, 200, 95 and 25 minutes ago.
  const open: BookingRequest[] = [];
  if (haggler && third && fourth) {
    const offer = { counterDate: fourth.date, counterTime: fourth.time };
    // The fields after sent must stay after it, since it brings the status pending and empty
    // counter fields that they replace.
    open.push({ ...sent(haggler.id, 1100), kind: 'book', ...third, status: 'countered', ...offer });
  }
  if (cancelled) {
    open.push({
      ...sent(cancelled.clientId, 200),
      kind: 'cancel',
      date: null,
      time: null,
      targetSessionId: cancelled.id,
    });
  }
  if (moved && second)
    open.push({ ...sent(moved.clientId, 95), kind: 'reschedule', ...second, targetSessionId: moved.id });
  if (booker && first) open.push({ ...sent(booker.id, 25), kind: 'book', ...first });
  return open;
}

/**
 * The common base of a booking request, unanswered in every respect. Callers spread it first and
 * then override what their case needs.
 */
function pending({ chance }: Scene, clientId: string, createdAt: string): BookingRequestFields {
  const unanswered = { resolvedAt: null, sessionId: null, counterDate: null, counterTime: null };
  return { id: chance.id('br'), clientId, targetSessionId: null, status: 'pending', createdAt, ...unanswered };
}

/** The last free hour of each of the coming days. */
function freeSlots(scene: Scene, { availabilityRules, sessions }: AppState): Slot[] {
  // The method can be passed on bare because createScene makes it an arrow function of one
  // argument, which ignores the index that map adds. The result has at most one slot a day, in
  // order of date.
  return [2, 3, 4, 5, 6, 7, 8].map(scene.day).flatMap((date) => {
    const isFree = (start: number) =>
      sessionsOnDate(sessions, date).every((session) => {
        // Minutes from the session's start to the hour in question. A session of two units at
        // 10:00 blocks 10:00 (0) and 11:00 (60), while 12:00 (120) is free again.
        const passed = start - timeToMinutes(session.time);
        return passed < 0 || passed >= sessionUnits(session) * 60;
      });
    // The last free hour is the latest one only if the rules of a weekday come in order of time,
    // as workingWeek makes them, morning before afternoon.
    const start = availabilityRules
      .filter(({ weekday }) => weekday === weekdayOf(date))
      .flatMap(({ startTime, endTime }) => {
        const opens = timeToMinutes(startTime);
        // Hours from 14:00 to 21:00 give seven starts, 14:00 to 20:00, so the last one still ends
        // within the working time.
        return Array.from({ length: (timeToMinutes(endTime) - opens) / 60 }, (_, hour) => opens + hour * 60);
      })
      .findLast(isFree);
    // A day off or a fully booked day adds nothing to the list.
    return start === undefined ? [] : [{ date, time: minutesToTime(start) }];
  });
}

/** A claim and the payment that confirming it has made share their id. */
function confirmedClaims(linked: readonly Client[], { payments }: AppState): PaymentClaim[] {
  // Only transfers have a claim behind them. It is dated and resolved at the moment the payment
  // was created.
  return payments
    .filter(({ clientId, kind, method }) => kind === 'payment' && method === 'transfer' && byId(linked).has(clientId))
    .map(({ id, clientId, amount, paidAt, createdAt }) => ({
      id: id.replace(/^pay/, 'pcl'),
      clientId,
      amount,
      paidOn: paidAt,
      receiptPath: null,
      status: 'confirmed',
      createdAt,
      resolvedAt: createdAt,
    }));
}

/** The first debtor says that he has paid. */
function openClaims(scene: Scene, active: readonly Client[], state: AppState): PaymentClaim[] {
  // A negative balance is a debt; the claim turns the sign, so -3500 becomes a claim for 3500, the
  // whole sum.
  const debtor = active.find(({ id }) => moneyOnAccount(id, state) < 0);
  if (!debtor) return [];
  return [
    {
      id: scene.chance.id('pcl'),
      clientId: debtor.id,
      amount: -moneyOnAccount(debtor.id, state),
      paidOn: scene.day(-1),
      receiptPath: null,
      status: 'pending',
      createdAt: scene.minutesAgo(50),
      resolvedAt: null,
    },
  ];
}

/** Who has paid ahead spends it in the shop. */
function openPurchases(scene: Scene, active: readonly Client[], state: AppState): PackagePurchase[] {
  const service = state.services.find(({ sessionType }) => sessionType === 'online');
  const variant = state.serviceVariants.find(({ serviceId }) => serviceId === service?.id);
  // A balance equal to the price is enough. With the online package at 8000, the first client with
  // 8000 or more buys it.
  const buyer = variant && active.find(({ id }) => moneyOnAccount(id, state) >= variant.price);
  if (!service || !variant || !buyer) return [];
  // Name, price, session count and expiry are copied from the variant, so the purchase carries its
  // own terms.
  return [
    {
      id: scene.chance.id('pp'),
      clientId: buyer.id,
      variantId: variant.id,
      variantName: variant.name,
      sessionsCount: variant.sessionsCount,
      price: variant.price,
      expiryDays: variant.expiryDays,
      sessionType: service.sessionType,
      status: 'pending',
      contractId: null,
      createdAt: scene.minutesAgo(140),
      resolvedAt: null,
    },
  ];
}
