/*
 * Checks the load grid, the growth suggestions and the month forecast against small made-up
 * practices. Each test builds a state from sample records, runs the calculation as of one fixed
 * day and compares sums, dates and Russian texts. Because that day is fixed, the expected dates
 * and amounts can be worked out by hand from the sample data. Small helpers reduce the results to
 * tuples or short strings, so a failure shows just the fields that matter.
 */
import { expect, it } from 'vitest';
import type { Contract } from '@/model/records/contract';
import { aPractice, held, plain, usedUp } from '@/model/testing/practice';
import { aClaim, aClient, aContract, anEvent, aPayment, aState, aVariant, aWorkingRule } from '@/model/testing/samples';
import { growthLevers, lastPriceRiseDate } from './growthLevers';
import { buildLoadGrid, eveningClients } from './loadGrid';
import { planForecast, renewalOfferMessage, renewalsNeeded } from './monthPlan';
import { computePeriodStats } from './periodStats';

/** A Thursday. */
const TODAY = '2026-03-12';

/**
 * Takes the statistics of 1–12 March as the month so far. The notes contain non-breaking spaces,
 * so they go through plain before being compared with the expected text.
 */
const leversOf = (state: ReturnType<typeof aState>) =>
  growthLevers(state, TODAY, computePeriodStats(state, '2026-03-01', TODAY, TODAY)).map(({ key, value, note }) => [
    key,
    value,
    plain(note),
  ]);

it('splits working hours and workouts at the borders of the parts of the day', () => {
  const state = aPractice({
    availabilityRules: [aWorkingRule({ startTime: '10:00', endTime: '14:00' })],
    coachLeavePeriods: [{ id: 'l', startDate: '2026-02-19', endDate: '2026-02-19', reason: '', createdAt: '' }],
    sessions: [
      held('2026-02-19 10:00'),
      held('2026-03-05 11:30'),
      held('2026-03-05 11:30', { clientId: 'c2' }),
      held('2026-03-12 15:00', { status: 'planned', durationHours: 2 }),
      held('2026-03-06 10:00'),
    ],
  });
  // Six hours are three Thursdays of two hours each, as the one on leave gives none. The 11:30
  // workout is split at noon, half an hour to each side, and its two clients fill that time once.
  // The Friday workout has no working hours to belong to and makes no cell.
  expect(buildLoadGrid(state, TODAY)?.cells).toEqual([
    { weekday: 4, daypart: 'morning', capacity: 6, busy: 0.5 },
    { weekday: 4, daypart: 'day', capacity: 6, busy: 1.5 },
  ]);
  expect(buildLoadGrid(aState(), TODAY)).toBeNull();
  // A practice whose first workout was this Tuesday is measured over one week, not diluted by the
  // empty weeks before it. Nobody came on Thursday morning, so both hours are free.
  const begunThisWeek = aPractice({ availabilityRules: state.availabilityRules, sessions: [held('2026-03-10')] });
  expect(buildLoadGrid(begunThisWeek, TODAY)).toMatchObject({ weeks: 1, totals: { morning: { freePerWeek: 2 } } });
});

it('suggests the free mornings, the pair hour and the uncharged cancellations, the largest gain first', () => {
  const pair = aContract({ id: 'pair', clientId: 'c2', sessionTypeSnapshot: 'pair', priceSnapshot: 30_000 });
  const state = aPractice({
    clients: [aClient(), aClient({ id: 'c2' })],
    activeContracts: [aContract({ priceSnapshot: 22_000 }), pair],
    availabilityRules: [aWorkingRule()],
    sessions: [
      held('2026-03-05 18:00', { contractId: 'ac1' }),
      held('2026-03-05 16:00', { clientId: 'c2', contractId: 'pair' }),
      held('2026-03-13 09:00', { clientId: 'c2', status: 'planned' }),
      held('2026-03-06', { status: 'cancelled' }),
    ],
  });
  // The second client also has a booking at 09:00, and just the first is expected among the
  // evening clients.
  expect(eveningClients(state, TODAY).map(({ id }) => id)).toEqual(['c1']);
  // The sums follow from 2,200 for the personal hour and 3,000 for the pair hour. Their mean of
  // 2,600 is what one uncharged cancellation costs, and weekly over a month it makes 11,300. The
  // difference of 800, weekly over a month, makes 3,500.
  expect(leversOf(state)).toEqual([
    ['morning', 11_300, 'Утром свободно ≈ 3 ч в неделю · чт'],
    ['split', 3500, 'Тот же час — двое клиентов'],
    ['cancels', 2600, 'Не списаны · 1–12 марта'],
  ]);
});

it('points at who left after his first package, and at a price rise that cost no clients', () => {
  const sold = { serviceVariantId: 'sv1' };
  // The same catalogue package is sold again for more on 10 December, which is the price rise. The
  // first client's November package ends before it and the second one ends in February, so there
  // is a renewal to judge on each side.
  const [before, after] = [
    usedUp('2025-11-01', '2025-12-01', sold),
    usedUp('2025-12-10', '2026-02-10', { ...sold, priceSnapshot: 25_000 }),
  ];
  const books = {
    clients: [aClient(), aClient({ id: 'c2' })],
    activeContracts: [before, usedUp('2025-11-02', '2025-12-02', { clientId: 'c2' }), after],
    sessions: [
      held('2025-11-05', { contractId: before.id }),
      ...['05', '06', '07'].map((day) => held(`2026-01-${day}`, { contractId: after.id })),
    ],
    payments: [aPayment({ paidAt: '2026-01-05', amount: 21_000 })],
  };
  // January's 21,000 came from one active client. Averaged over three months, two of them empty,
  // it makes 7,000.
  const first = ['first', 7000, '1 из 2 не продлил первый пакет'];
  expect(leversOf(aPractice(books))).toEqual([first]);
  // With the lost client deleted there is nobody to write to, so the suggestion disappears.
  expect(leversOf(aPractice({ ...books, clients: [aClient(), aClient({ id: 'c2', status: 'deleted' })] }))).toEqual([]);
  // One more contract renews the package that ended in February and lifts the rate after the rise
  // to 100 %. Three workouts over three months average one a month, and one workout at 100 more
  // gives the gain of 100.
  const renewed = aPractice({ ...books, activeContracts: [...books.activeContracts, aContract()] });
  expect(leversOf(renewed)).toEqual([first, ['price', 100, 'Продления 50 % → 100 % — клиенты не ушли']]);
});

it.each([
  [[3000, 3500, 3500], '2026-01-02'],
  [[3500, 3000, 3500], '2026-01-03'],
  [[3500, 3000, 0], null],
])('finds the last rise among the prices %j', (prices, date) => {
  // The index sets the day of the sale, so the order of the prices is the order of the sales. Each
  // price is compared with the one just before it: repeating 3,500 is no new rise, while going
  // back up to 3,500 after 3,000 is one.
  const contracts = prices.map((priceSnapshot, day) =>
    aContract({ priceSnapshot, serviceVariantId: 'sv1', createdAt: `2026-01-0${day + 1}T10:00:00Z` }),
  );
  expect(lastPriceRiseDate(contracts)).toBe(date);
});

/**
 * The day goes into the date unpadded, so it needs two digits.
 */
const booked = (day: number, fields = {}) =>
  held(`2026-03-${day}`, { status: 'planned', contractId: 'ac1', ...fields });
const namingNone = (day: number) => held(`2026-03-${day}`, { status: 'planned' });
/**
 * Eight workouts over the last four weeks make a pace of two a week, although they fall on
 * consecutive days. Four sessions left then last two weeks, from 12 to 26 March, and six last
 * until April.
 */
const twiceAWeek = [1, 2, 3, 4, 5, 6, 7, 8].map((day) => held(`2026-03-0${day}`));

it.each([
  ['on its last booked session', 2, [booked(27), booked(20)], ['planned 2026-03-27']],
  ['on a long session', 2, [booked(20, { durationHours: 2 })], ['planned 2026-03-20']],
  ['at the pace of its client', 4, twiceAWeek, ['pace 2026-03-26']],
  ['not this month at that pace', 6, twiceAWeek, []],
  ['not while its bookings leave something', 4, [...twiceAWeek, booked(20)], []],
  ['on a booked session that names no package', 2, [booked(20), namingNone(27)], ['planned 2026-03-27']],
  ['at the pace of a client who books from week to week', 4, [...twiceAWeek, namingNone(20)], ['pace 2026-03-26']],
])('a package ends %s', (_, sessionsLeft, sessions, endings) => {
  // Only the sessions left and the calendar differ between the cases. A two-hour booking uses up
  // two sessions, and a booking that names no package can still be the one that finishes it.
  const state = aPractice({ clients: [aClient()], activeContracts: [aContract({ sessionsLeft })], sessions });
  expect(planForecast(state, TODAY).endings.map(({ how, date }) => `${how} ${date}`)).toEqual(endings);
});

it('asks for a renewal of a package until the next one is sold', () => {
  const used = aContract({ createdAt: '2026-01-01T10:00:00Z', sessionsTotal: 2, sessionsLeft: 0 });
  const ending = aContract({ id: 'ac2', sessionsLeft: 1 });
  const next = aContract({ id: 'ac3', createdAt: '2026-03-05T10:00:00Z' });
  // The package holds two sessions, so the second charge, on 2 March, is the day it ended. The
  // third charge must not move that date.
  const charges = ['2026-02-20T10:00:00Z', '2026-03-02T10:00:00Z', '2026-03-09T10:00:00Z'];
  const contractEvents = charges.map((createdAt, i) => anEvent({ id: `ce${i}`, sessionId: `se${i}`, createdAt }));
  const state = aState({ clients: [aClient()], sessions: [booked(20, { contractId: ending.id })], contractEvents });
  const endings = (...activeContracts: Contract[]) =>
    planForecast({ ...state, activeContracts }, TODAY).endings.map(({ how, date }) => `${how} ${date}`);
  expect([endings(used), endings(ending)]).toEqual([['ended 2026-03-02'], ['planned 2026-03-20']]);
  // A package sold on 5 March already continues both the finished package and the one about to
  // finish, so neither asks for a renewal.
  expect([endings(used, next), endings(ending, next)]).toEqual([[], []]);
  // A cancelled sale does not count as the next package.
  expect(endings(used, { ...next, status: 'cancelled' })).toEqual(['ended 2026-03-02']);
  const gone = { ...state, clients: [aClient({ hasLeft: true })], activeContracts: [used, ending] };
  expect(planForecast(gone, TODAY).endings).toEqual([]);
});

it('offers a renewal without a price when the package is no longer sold', () => {
  const state = aPractice({
    clients: [aClient()],
    serviceVariants: [aVariant({ status: 'archived' })],
    activeContracts: [usedUp('2026-01-01', '2026-03-02', { serviceVariantId: 'sv1' })],
  });
  expect(planForecast(state, TODAY).endings.map(renewalOfferMessage)).toEqual([
    'Здравствуйте, Анна! Пакет «10 занятий» закончился. Продлим?',
  ]);
});

it("counts the renewals that close a goal, at today's prices and after the money that is on its way", () => {
  const ids = ['c2', 'c3', 'c4'];
  const forecast = planForecast(
    aPractice({
      clients: ['c1', ...ids].map((id) => aClient({ id })),
      serviceVariants: [aVariant()],
      activeContracts: [
        aContract({ sessionsTotal: 1, priceSnapshot: 15_000 }),
        ...ids.map((clientId) =>
          usedUp('2026-01-01', '2026-03-02', { clientId, serviceVariantId: 'sv1', priceSnapshot: 1 }),
        ),
      ],
      payments: [aPayment({ clientId: 'c2', amount: 60_000 })],
      paymentClaims: [aClaim({ amount: 10_000 })],
    }),
    TODAY,
  );
  expect(forecast).toMatchObject({ pending: 10_000, outstanding: 5000, renewalsSum: 60_000 });
  // Received, pending and outstanding money make 60,000 + 10,000 + 5,000 = 75,000, so that goal
  // needs no renewals. A goal of 100,000 lacks 25,000 and takes two. All three reach 135,000
  // exactly, and one ruble more is out of reach.
  expect([75_000, 100_000, 135_000, 135_001].map((goal) => renewalsNeeded(forecast, goal))).toEqual([0, 2, 3, null]);
  expect(forecast.endings.map((ending) => plain(renewalOfferMessage(ending)))[0]).toBe(
    'Здравствуйте, Анна! Пакет «10 занятий» закончился. Продлим? Тот же пакет сейчас стоит 20 000 ₽.',
  );
});
