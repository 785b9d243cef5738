/*
 * Covers a booking request over its whole life: what a client may ask, how two copies are merged,
 * which session comes out of it, when it leaves the lists and how it reads to either side. The
 * cases share sample records in which session 'se1' stands on 5 March 2026 at 10:00, and most
 * expected dates and texts derive from it. Changing those samples changes the results all through
 * the suite.
 */
import { describe, expect, it } from 'vitest';
import type { Contract } from '@/model/records/contract';
import type { BookingRequest, BookingStatus } from '@/model/records/schedule';
import type { Session } from '@/model/records/session';
import { bookingSeriesDates } from '@/model/schedule/recurrence';
import { aBookingRequest, aCancelRequest, aClient, aContract, aSession, aState } from '@/model/testing/samples';
import { bookingDeclinedText, clientRequestLine } from './clientRequestTexts';
import {
  bookingSeriesRequests,
  canChangeBeforeStart,
  canRequestMoreBookings,
  lateRequestHours,
  prepaidUnitsCover,
} from './newRequests';
import {
  filterBookingRequests,
  findOpenRequestAt,
  groupBookingSeries,
  isRequestOutdated,
  lastDeclinedChangeRequest,
  requestMonthsNewestFirst,
  requestsAhead,
  requestsInForce,
  requestsWithOffer,
} from './requestLists';
import { sessionFromBookingRequest } from './requestSession';
import { mergeBookingRequestLists } from './requestStatus';
import {
  bookingRequestSummary,
  bookingRequestSummaryParts,
  bookingRequestWhen,
  pairJoinConsentText,
} from './requestSummary';

/**
 * Asks to move 'se1' from 10:00 to 12:00 on the same day. It has an id of its own, so it can stand
 * in a list beside the sample booking.
 */
const aMove: typeof aBookingRequest = (fields) =>
  aBookingRequest({ id: 'br-move', kind: 'reschedule', targetSessionId: 'se1', time: '12:00', ...fields });
/**
 * The other time that the coach proposes, in another month, so that a mix-up with the time first
 * asked for shows up in dates and months alike.
 */
const offer = { counterDate: '2026-04-02', counterTime: '18:00' };
const planned = [aSession()];

let made = 0;
/**
 * Sundays and Thursdays over four weeks, starting on a Thursday: eight dates, from 5 to 29 March.
 */
const dates = bookingSeriesDates('2026-03-05', [0, 4], 4);
/**
 * The whole series gets one creation moment, which is what later holds it together. The
 * milliseconds are there for the test of the server's spelling.
 */
const series = bookingSeriesRequests('c1', { time: '10:00' }, dates, () => `br-${made++}`, '2026-03-02T09:00:00.123Z');

describe('what a client may ask', () => {
  it('counts a series as one of three open requests', () => {
    // The series and the move make two, and the declined booking takes no room. The countered
    // cancellation below is the third, since an offer without an answer is still open.
    const two = [...series, aMove(), aBookingRequest({ status: 'declined' })];
    expect(canRequestMoreBookings(two)).toBe(true);
    expect(canRequestMoreBookings([...two, aCancelRequest({ status: 'countered' })])).toBe(false);
  });

  it('keeps a series together when the server has rewritten its moment', () => {
    // The same moment written with microseconds and an offset. Comparing the texts would split the
    // series; this request has the earliest date and must come first in its group.
    const echoed = aBookingRequest({ date: '2026-03-04', createdAt: '2026-03-02T09:00:00.123000+00:00' });
    expect(groupBookingSeries([...series, aMove(), echoed])).toEqual([[echoed, ...series], [aMove()]]);
  });

  it('takes planned sessions and open bookings off the paid units', () => {
    // 4.5 paid units less 1.5 planned and 2 asked for leave 1, so 1 is covered and 1.5 is not. The
    // move and the withdrawn booking take nothing.
    const requests = [aBookingRequest({ durationHours: 2 }), aMove(), aBookingRequest({ status: 'withdrawn' })];
    const covers = (needed: number) => prepaidUnitsCover(4.5, [aSession({ durationHours: 1.5 })], requests, needed);
    expect([covers(1), covers(1.5)]).toEqual([true, false]);
  });

  // Exactly 24 hours before the start still passes a window of 24, but with a window of 0 the
  // start itself is too late. The times have no offset and are read in the local zone, so the last
  // two rows need one whose clocks change that night.
  it.each([
    [0, '2026-03-29T09:59', true],
    [0, '2026-03-29T10:00', false],
    [24, '2026-03-28T09:00', true],
    // The clocks go forward that night: only 23 hours are left.
    [24, '2026-03-28T10:00', false],
  ])('window %d, at %s: may change is %s', (window, now, allowed) => {
    expect(canChangeBeforeStart(window, '2026-03-29', '10:00', new Date(now))).toBe(allowed);
  });

  it('calls a request late by the moment it was made', () => {
    // The two settings differ only in `lateRequests`; without it no request is called late.
    const closed = { dateISO: '2026-03-05', time: '20:00', hours: 2 };
    const open = { ...closed, lateRequests: true } as const;
    const madeAt = (time: string) => ({ createdAt: new Date(`2026-03-05T${time}`).toISOString() });
    // Made at 08:30 for 10:00, with 1.5 hours left. The result is the limit of 2 hours, not the
    // time that was left.
    expect(lateRequestHours(aBookingRequest(madeAt('08:30')), open)).toBe(2);
    // Exactly two hours ahead is not late yet.
    expect(lateRequestHours(aBookingRequest(madeAt('08:00')), open)).toBeNull();
    expect(lateRequestHours(aBookingRequest(madeAt('08:30')), closed)).toBeNull();
    expect(lateRequestHours(aCancelRequest(madeAt('08:30')), open)).toBeNull();
  });
});

describe('two sides deciding', () => {
  // An answer given here outlives a server copy that is still pending, while a later step on the
  // server replaces the one here.
  it.each<[BookingStatus, BookingStatus, BookingStatus]>([
    ['confirmed', 'pending', 'confirmed'],
    ['countered', 'pending', 'countered'],
    ['countered', 'accepted', 'accepted'],
    ['declined', 'confirmed', 'confirmed'],
  ])('%s here and %s on the server merge to %s', (here, there, status) => {
    const merged = mergeBookingRequestLists(
      [aBookingRequest({ status: here }), aMove()],
      [aBookingRequest({ status: there })],
    );
    // The move exists only here and is gone after the merge: the server's list decides which
    // requests there are.
    expect(merged).toEqual([aBookingRequest({ status })]);
  });
});

describe('the session of a request', () => {
  it('is made at the agreed time under the request’s own id', () => {
    // The id keeps its number and changes its prefix, from 'br-42' to 'se-42', so the session can
    // be traced to its request. The offered date and time replace those first asked for.
    const request = aBookingRequest({ ...offer, id: 'br-42', status: 'accepted', durationHours: 1.5 });
    // toStrictEqual also fails on additional keys that hold undefined, so the session may not
    // carry empty fields that the sample lacks.
    expect(sessionFromBookingRequest(request, aState({ activeContracts: [aContract()] }))).toStrictEqual(
      aSession({ id: 'se-42', date: '2026-04-02', time: '18:00', durationHours: 1.5 }),
    );
  });

  it('names the pair package from the start, for either of the two', () => {
    const state = aState({ activeContracts: [aContract({ pairClientId: 'c2' })] });
    const booked = ['c1', 'c2', 'c3'].map((clientId) =>
      sessionFromBookingRequest(aBookingRequest({ clientId }), state),
    );
    // The package belongs to 'c1' and names 'c2' as the partner; either finds it, a third client
    // does not.
    expect(booked.map((session) => session?.contractId)).toEqual(['ac1', 'ac1', undefined]);
  });

  it('names the next pair package when the present one ends before that day', () => {
    // Both packages fit the service and the pair. With no days of grace the first ends on 4 March,
    // one day before the booking, so only the second can take it.
    const pair = { serviceVariantId: 'sv1', pairClientId: 'c2' };
    const state = aState({
      regulation: { ...aState().regulation, enabledClauses: ['package_expiry_grace'], packageExpiryGraceDays: 0 },
      activeContracts: [aContract({ ...pair, expiryDate: '2026-03-04' }), aContract({ ...pair, id: 'ac2' })],
    });
    expect(sessionFromBookingRequest(aBookingRequest(), state)?.contractId).toBe('ac2');
  });

  it('that joins another client goes on his own package, never on one of a pair', () => {
    const pair = aContract({ id: 'ac2', pairClientId: 'c2' });
    const contractOf = (...activeContracts: Contract[]) =>
      sessionFromBookingRequest(aBookingRequest({ sharedWithSessionId: 'se9' }), aState({ activeContracts }))
        ?.contractId;
    // The pair package comes first in the list, so taking the first match would fail. Without a
    // package of his own the session stays without one.
    expect(contractOf(pair, aContract())).toBe('ac1');
    expect(contractOf(pair)).toBeUndefined();
  });

  // A move changes the time and keeps the length of 2 hours. A cancellation also marks the absence
  // as not charged. A target that is missing or already held gives null, so nothing is written
  // over it.
  it.each<[BookingRequest, Session[], Session | null]>([
    [aMove(), [aSession({ durationHours: 2 })], aSession({ time: '12:00', durationHours: 2 })],
    [aMove(), [], null],
    [aCancelRequest(), planned, aSession({ status: 'cancelled', absenceCharged: false })],
    [aCancelRequest(), [aSession({ status: 'done' })], null],
  ])('changes a planned target only, case %#', (request, sessions, written) => {
    expect(sessionFromBookingRequest(request, aState({ sessions }))).toEqual(written);
  });
});

describe('the client’s list', () => {
  const cancelled = [aSession({ status: 'cancelled' })];

  // An open or declined request is not outdated merely because its session is missing. A confirmed
  // booking or move is, once the session is cancelled or gone. A confirmed cancellation is the
  // reverse: the cancelled session is just what it asked for, while a declined one has been
  // overtaken by it.
  it.each<[BookingRequest, Session[], boolean]>([
    [aMove(), [], false],
    [aBookingRequest({ status: 'declined' }), [], false],
    [aBookingRequest({ status: 'confirmed', sessionId: 'se1' }), planned, false],
    [aBookingRequest({ status: 'confirmed', sessionId: 'se1' }), cancelled, true],
    [aMove({ status: 'confirmed' }), [], true],
    [aCancelRequest({ status: 'confirmed' }), cancelled, false],
    [aCancelRequest({ status: 'declined' }), cancelled, true],
  ])('hides what is outdated, case %#', (request, sessions, outdated) => {
    expect(isRequestOutdated(request, sessions)).toBe(outdated);
  });

  it('counts no request whose session the coach has cancelled or deleted', () => {
    const closed = aMove({ status: 'declined' });
    const booked = aBookingRequest({ ...offer, status: 'countered' });
    const moved = aMove({ ...offer, status: 'accepted' });
    // A cancelled session and a deleted one must have the same effect. The move and the
    // cancellation fall out with their target; the booking has none, and the declined move is
    // already closed.
    for (const sessions of [cancelled, []]) {
      expect(requestsInForce([closed, booked, moved, aCancelRequest()], sessions)).toEqual([closed, booked]);
    }
    // An offer still stands on its own day, 2 April, and is gone on the next.
    expect(requestsWithOffer([closed, booked, moved, aCancelRequest()], planned, '2026-04-02')).toEqual([
      booked,
      moved,
    ]);
    expect(requestsWithOffer([booked], planned, '2026-04-03')).toEqual([]);
  });

  // The clock stands at 11:00 on 5 March. For an offer the offered hour counts, whatever was asked
  // for first; for a cancellation it is the hour of the target session.
  it.each<[string, BookingRequest, boolean]>([
    ['a booking that nobody has answered', aBookingRequest(), false],
    ['a booking of the next hour', aBookingRequest({ time: '11:01' }), true],
    ['an offer for another day', aBookingRequest({ ...offer, status: 'countered' }), true],
    [
      'an offer that has passed',
      aBookingRequest({ date: '2026-04-02', counterDate: '2026-03-04', counterTime: '10:00', status: 'countered' }),
      false,
    ],
    ['a wish to cancel what has begun', aCancelRequest(), false],
    ['a wish to cancel a later session', aCancelRequest({ targetSessionId: 'se2' }), true],
  ])('knows whether the hour is still ahead: %s', (_, request, isAhead) => {
    const sessions = [aSession(), aSession({ id: 'se2', date: '2026-03-06' })];
    expect(requestsAhead([request], sessions, new Date('2026-03-05T11:00'))).toEqual(isAhead ? [request] : []);
  });

  // While the offer is unanswered the request is found under the hour he asked for, 12:00. Once he
  // accepts, it is found only under the offered one.
  it.each([
    ['countered', true, false],
    ['accepted', false, true],
  ] as const)('finds a %s request at the hour that he asks for now', (status, atFirst, atOffer) => {
    const requests = [aMove({ ...offer, status }), aCancelRequest()];
    // The fallback to an empty string is there for the type of an indexed read; the list has an
    // entry.
    expect(findOpenRequestAt(requests, requests[0]?.date ?? '', '12:00') !== undefined).toBe(atFirst);
    expect(findOpenRequestAt(requests, offer.counterDate, offer.counterTime) !== undefined).toBe(atOffer);
  });

  it('files a request under the month of its session', () => {
    // Each request takes its month from another source: the accepted offer gives April, the target
    // session May, and the request's own date March when that session is gone.
    const requests = [
      aBookingRequest({ ...offer, status: 'accepted' }),
      aCancelRequest({ status: 'declined' }),
      aCancelRequest({ targetSessionId: 'gone' }),
    ];
    const sessions = [aSession({ date: '2026-05-01' })];
    expect(requestMonthsNewestFirst(requests, sessions)).toEqual(['2026-05', '2026-04', '2026-03']);
    // An accepted offer still counts as open, as the coach has yet to confirm it.
    expect(filterBookingRequests(requests, sessions, { status: 'open', month: '2026-04' })).toEqual([requests[0]]);
    expect(filterBookingRequests(requests, sessions, { status: 'declined', month: null })).toEqual([requests[1]]);
  });

  it('shows a refusal only while it is the last word', () => {
    // The refusal is the last answer even though an open cancellation was made two days later.
    // Only the request resolved on 3 March, after it, makes the refusal old.
    const refused = aMove({ status: 'declined', resolvedAt: '2026-03-02T09:00:00.000Z' });
    const later = aCancelRequest({ status: 'withdrawn', resolvedAt: '2026-03-03T09:00:00.000Z' });
    expect(lastDeclinedChangeRequest([aCancelRequest({ createdAt: '2026-03-04T09:00:00.000Z' }), refused], 'se1')).toBe(
      refused,
    );
    expect(lastDeclinedChangeRequest([refused, later], 'se1')).toBeUndefined();
  });
});

describe('texts', () => {
  // The session as it stands after the move was carried out, when its former time can no longer be
  // read from it.
  const moved = [aSession({ time: '12:00' })];
  const prior = { priorDate: '2026-03-04', priorTime: '09:00' };

  // An end past midnight wraps to 00:30. An offer is shown only once it is accepted. A confirmed
  // move names the former time if the request has kept it, and otherwise just the new one.
  it.each<[BookingRequest, Session[], string]>([
    [aBookingRequest({ time: '23:00', durationHours: 1.5 }), [], 'Запись: чт 5 марта · 23:00–00:30'],
    [aBookingRequest({ ...offer, status: 'countered' }), [], 'Запись: чт 5 марта · 10:00'],
    [aCancelRequest(), planned, 'Отмена: чт 5 марта · 10:00'],
    [aCancelRequest(), [], 'Отмена: тренировка удалена'],
    [aMove(), planned, 'Перенос: чт 5 марта · 10:00 → 12:00'],
    [aMove({ ...offer, status: 'accepted' }), planned, 'Перенос: чт 5 марта · 10:00 → чт 2 апреля · 18:00'],
    [aMove(), [], 'Перенос: тренировка удалена → чт 5 марта · 12:00'],
    [aMove({ status: 'confirmed' }), moved, 'Перенос: чт 5 марта · 12:00'],
    [aMove({ ...prior, status: 'confirmed' }), moved, 'Перенос: ср 4 марта · 09:00 → чт 5 марта · 12:00'],
  ])('sums up a request, case %#', (request, sessions, text) => {
    expect(bookingRequestSummary(request, sessions)).toBe(text);
  });

  // The year depends on whether the day has passed, not on whether the years differ: late in 2025
  // a day in March 2026 goes without it. The dates with a year have a no-break space after the
  // day, which an ordinary space would not match.
  it.each([
    ['2025-12-30', 'чт 5 марта · 10:00', 'чт 2 апреля · 18:00'],
    ['2027-01-10', 'чт 5\u00a0марта 2026 · 10:00', 'чт 2\u00a0апреля 2026 · 18:00'],
  ])('on %s, a day that has passed with its year names it', (today, from, to) => {
    expect(bookingRequestWhen(aMove({ ...offer, status: 'accepted' }), planned, today)).toEqual({ from, to });
  });

  // The series is passed in reverse, so its text must find the first date itself. In the last row
  // the eight requests of the series count as one, which makes three, and a kind that occurs twice
  // is named once.
  it.each<[BookingRequest[], string]>([
    [[], ''],
    [[aCancelRequest()], '[Просит отменить]: чт 5 марта · 10:00'],
    [[aBookingRequest({ ...offer, status: 'accepted' })], 'Согласился на ваше время: чт 2 апреля · 18:00'],
    [series.toReversed(), '[Просит записаться серией]: чт, вс · 10:00 · 8 тренировок, 5 марта – 29 марта'],
    [[aMove(), ...series, aBookingRequest()], 'Заявок: 3 — [перенос], [запись]'],
  ])('tells the coach in one line, case %#', (requests, line) => {
    const parts = bookingRequestSummaryParts(requests, planned);
    // Parts that carry a kind are put in brackets, so the one line also shows which words are
    // marked.
    expect(parts.map(({ text, kind }) => (kind ? `[${text}]` : text)).join('')).toBe(line);
  });

  it.each<[BookingRequest, string]>([
    [aCancelRequest(), 'Отмена — ждёт подтверждения'],
    [aMove({ ...offer, status: 'countered' }), 'Тренер предлагает: 2 апреля · 18:00'],
    [aMove({ ...offer, status: 'accepted' }), 'Перенос на 2 апреля · 18:00 — тренер внесёт в расписание'],
  ])('tells the client where it stands, case %#', (request, line) => {
    expect(clientRequestLine(request)).toBe(line);
  });

  // A new time on the session's own day is named by the hour alone; on another day the date comes
  // with it.
  it.each<[BookingRequest, string]>([
    [aCancelRequest(), '— тренер отклонил, тренировка 5 марта · 10:00 в силе'],
    [aMove(), 'на 12:00 — тренер отклонил, тренировка остаётся 5 марта · 10:00'],
    [aMove(offer), 'на 2 апреля · 18:00 — тренер отклонил, тренировка остаётся 5 марта · 10:00'],
  ])('tells him what stands after a refusal, case %#', (request, line) => {
    expect(bookingDeclinedText(request, aSession())).toBe(line);
  });

  it('notes the consent to train together', () => {
    const joining = aBookingRequest({ clientId: 'c2', sharedWithSessionId: 'se1' });
    // The verb agrees with the gender of the client. When he is not in the list, a wording without
    // gender takes its place.
    expect(pairJoinConsentText(joining, planned, [aClient({ gender: 'female' })])).toBe(
      'Вдвоём · Анна Смирнова согласна',
    );
    expect(pairJoinConsentText(joining, planned, [])).toBe('Вдвоём · Клиент — согласие есть');
    // The consent was for one session at one time, so the text must say when that session is gone
    // or, as below, stands at another hour.
    expect(pairJoinConsentText(joining, [], [])).toBe('Вдвоём · тренировку второго клиента сняли');
    expect(pairJoinConsentText(joining, [aSession({ time: '12:00' })], [])).toBe(
      'Вдвоём · тренировку второго клиента перенесли: чт 5 марта · 12:00',
    );
    expect(pairJoinConsentText(aBookingRequest(), planned, [])).toBeNull();
  });
});
