/*
 * Checks the figures worked out from a coach's sessions, contracts, payments and leaves, and the
 * words, pills and bars made of them. The helpers build a state from the fields that matter to a
 * test, and that state goes through the real calculations down to the text. Today is always passed
 * in, so the expected values do not depend on the day on which the tests run. `MARCH` is shared:
 * tests that need another practice spread it into a new object and leave the original as it is.
 */
import { expect, it } from 'vitest';
import { aPractice, held, plain, usedUp } from '@/model/testing/practice';
import { aClaim, aClient, aContract, aPayment, aState, aWorkingRule } from '@/model/testing/samples';
import { lapsedClients } from './activity';
import { headlineChart, headlinePills } from './headline';
import { formulaSummaryText } from './incomeFormula';
import { metricWhyText } from './metricExplanation';
import { milestones, milestoneText } from './milestones';
import { computePeriodStats } from './periodStats';
import { daySummary, periodChangeText, periodTotalsList } from './periodSummaries';
import { renewalsBetween } from './renewals';
import { serviceBreakdown } from './serviceBreakdown';
import { metricComparison, statMetricByKey } from './statMetrics';
import { statsInputOf } from './statsInput';
import { buildCustomStatsView, buildStatsView } from './statsView';

/**
 * Spread into a session to book it on a contract. In `MARCH` such a session earns 2000 an hour,
 * while one without it earns nothing.
 */
const charged = { contractId: 'ac1' };
const leave = (startDate: string, endDate: string) => ({ id: 'l', startDate, endDate, reason: '', createdAt: '' });

/** Today is Thursday, 12 March. A session costs 2000, and the coach works twelve hours on Thursdays. */
const TODAY = '2026-03-12';
/**
 * Two clients share the hour of 5 March and so make one slot. Of the two cancellations only the
 * one on the contract is charged. The session still planned for today is neither held nor ahead,
 * and the pending payment is dated after today but inside the month.
 */
const MARCH = aPractice({
  activeContracts: [aContract({ variantName: 'Старые — 10 занятий' }), aContract({ id: 'ac2', status: 'cancelled' })],
  availabilityRules: [aWorkingRule()],
  sessions: [
    held('2026-02-10'),
    held('2026-03-05 10:00', { clientId: 'c2' }),
    held('2026-03-05 10:00', { ...charged, durationHours: 1.5 }),
    held('2026-03-06', { ...charged, status: 'cancelled' }),
    held('2026-03-07', { status: 'cancelled' }),
    held('2026-03-08', { ...charged, status: 'no_show' }),
    held('2026-03-09', { clientId: 'c3' }),
    held(TODAY, { status: 'planned' }),
    held('2026-03-19', { status: 'planned' }),
  ],
  payments: [
    aPayment({ amount: 9000 }),
    aPayment({ amount: 1000, kind: 'refund' }),
    aPayment({ amount: 500, kind: 'forgiven' }),
    aPayment({ amount: 300, status: 'pending', paidAt: '2026-03-20' }),
  ],
  paymentClaims: [aClaim({ amount: 700 }), aClaim({ status: 'rejected' })],
});

it('counts a running month: a pair once, what is held up to today, what is booked from tomorrow', () => {
  // Hours are 1.5 for the pair and 1 for 9 March. Three Thursdays up to the planned 19 March give
  // 36 working hours, and (2.5 + 1) / 36 is 10 %. Earned is 3000 for the long session plus 2000
  // each for the charged cancellation and the no-show, and 7000 / 2 workouts is 3500. Pending is
  // 300 + 700. Three visits of three clients in 12 / 7 weeks make 0.6 a week. `c1` is not new,
  // because he already came in February.
  expect(computePeriodStats(MARCH, '2026-03-01', '2026-03-31', TODAY)).toMatchObject({
    to: TODAY,
    workouts: 2,
    visits: 3,
    hours: 2.5,
    plannedWorkouts: 1,
    capacity: 36,
    load: 10,
    received: 8000,
    pending: 1000,
    earned: 7000,
    pricePerWorkout: 3500,
    sales: { count: 1, avg: 20_000 },
    activeClients: ['c2', 'c1', 'c3'],
    newClients: ['c2', 'c3'],
    cancelled: 2,
    cancelledCharged: 1,
    noShow: 1,
    chargedSum: 4000,
    frequency: 0.6,
  });
  // The pair counts once, under the package of the client who has one. The charges for the missed
  // sessions go to that package too, so its 7000 comes from a single workout.
  expect(serviceBreakdown(MARCH, '2026-03-01', TODAY)).toEqual([
    { key: 'name:Старые', name: 'Старые', workouts: 1, earned: 7000 },
    { key: 'none', name: 'Без пакета', workouts: 1, earned: 0 },
  ]);
});

// Without `c2` the unpriced workout of `c3` on 9 March is left, so the note appears. Without `c3`
// the only unpriced session is the second half of the pair, whose slot already has a price.
it.each([
  ['c2', true],
  ['c3', false],
])('says that workouts without a price count as 0 ₽, and the second of a pair is none (without %s)', (id, says) => {
  const input = { ...MARCH, sessions: MARCH.sessions.filter(({ clientId }) => clientId !== id) };
  const why = metricWhyText('price', buildStatsView(input, 'month', TODAY, TODAY), input, TODAY);
  expect(why?.includes('Часть тренировок без цены')).toBe(says);
});

// Both coaches have no working hours in the week of 9–15 March, but only the first can mend that
// by entering them. The leave covers the whole week from Monday to Sunday.
it.each([
  ['has none', { availabilityRules: [] }, 'Задайте рабочие часы'],
  ['is on leave all week', { coachLeavePeriods: [leave('2026-03-09', '2026-03-15')] }, undefined],
])('asks for working hours only a coach who has none: one who %s', (_, fields, says) => {
  const input = { ...MARCH, ...fields };
  const why = metricWhyText('load', buildStatsView(input, 'week', TODAY, TODAY), input, TODAY);
  // The first 20 characters are exactly «Задайте рабочие часы», so the rest of the sentence may
  // change freely.
  expect(why?.slice(0, 20)).toBe(says);
});

it('keeps its figures while other slices change, and only then', () => {
  const statsOf = (state: typeof MARCH) => computePeriodStats(statsInputOf(state), '2026-03-01', TODAY, TODAY);
  // `toBe` compares identity: the very same object must come back, which proves that nothing was
  // computed again. Equal figures in a new object would fail here.
  expect(statsOf({ ...MARCH, workoutSets: [] })).toBe(statsOf(MARCH));
  expect(statsOf({ ...MARCH, payments: [] }).received).toBe(0);
});

// From 1 February to 2 March 29 days have passed, and on 3 March it is 30, which ends the wait.
// Five days of leave move that end to 8 March, so 7 March still waits. A package bought on 3
// March, the 30th day, is a renewal, and one bought a day later is not.
it.each([
  ['is deciding for 30 days', '2026-03-02', null, [], 'waiting'],
  ['is lost after them', '2026-03-03', null, [], 'lost'],
  ['gets the days of a leave on top', '2026-03-07', null, [leave('2026-03-01', '2026-03-05')], 'waiting'],
  ['has renewed on the last of them', '2026-04-01', '2026-03-03', [], 'renewed'],
  ['has not renewed by a later package', '2026-04-01', '2026-03-04', [], 'lost'],
])('a client whose package ran out on 1 February %s', (_, today, boughtOn, coachLeavePeriods, outcome) => {
  const next = boughtOn ? [aContract({ createdAt: `${boughtOn}T10:00:00Z` })] : [];
  const state = aPractice({ activeContracts: [usedUp('2026-01-01', '2026-02-01'), ...next], coachLeavePeriods });
  const outcomes = renewalsBetween(state, '2026-02-01', '2026-02-28', today);
  // A renewal is looked at first, then the wait, and what is neither is lost. Comparing with a
  // list of one also proves that the used-up package yields a single outcome.
  expect(outcomes.map((it) => (it.renewedBy ? 'renewed' : it.waiting ? 'waiting' : 'lost'))).toEqual([outcome]);
});

// The new package was bought nine days after the old one ran out, well within the time for a
// renewal, so its status alone decides.
it('does not take a package that was cancelled for a renewal', () => {
  const cancelled = aContract({ createdAt: '2026-02-10T10:00:00Z', status: 'cancelled' });
  const state = aPractice({ activeContracts: [usedUp('2026-01-01', '2026-02-01'), cancelled] });
  expect(renewalsBetween(state, '2026-02-01', '2026-02-28', TODAY)).toMatchObject([{ renewedBy: null }]);
});

// On 12 March `c1` is at 20 days and `c2` at 21. The booking of `c2` for today does not save him,
// while that of `c3` for tomorrow does. `c4` has no sessions and is not listed.
it('calls a client lapsed from the 21st day, unless he is booked after today', () => {
  const state = aPractice({
    clients: ['c1', 'c2', 'c3', 'c4'].map((id) => aClient({ id })),
    activeContracts: [aContract({ clientId: 'c4', pairClientId: 'c2', sessionsLeft: 2.5 })],
    sessions: [
      held('2026-02-20'),
      held('2026-02-19', { clientId: 'c2' }),
      held(TODAY, { clientId: 'c2', status: 'planned' }),
      held('2026-01-01', { clientId: 'c3' }),
      held('2026-03-13', { clientId: 'c3', status: 'planned' }),
    ],
  });
  // The 2.5 sessions left are on the contract of `c4`, which `c2` shares as the second of the
  // pair. An array given to `toMatchObject` must also match in length, so another lapsed client
  // would fail the test.
  expect(lapsedClients(state, TODAY)).toMatchObject([{ client: { id: 'c2' }, days: 21, sessionsLeft: 2.5 }]);
});

// Nothing is said against an earlier zero of income. Load is already a percentage, so its old
// value is shown instead of a change in per cent. The fall from 1000 to 999 workouts is 0.1 % and
// rounds to no change.
it.each([
  ['received', 'week', { received: 30_000 }, { received: 0 }, undefined],
  ['received', 'week', { received: 30_000 }, { received: 20_000 }, 'было 20 000 ₽ neutral'],
  ['load', 'month', { load: 105 }, { load: 100 }, 'было 100 % good'],
  ['price', 'week', { pricePerWorkout: 1800 }, { pricePerWorkout: 2000 }, '↓ 10 % bad'],
  ['workouts', 'month', { workouts: 999 }, { workouts: 1000 }, 'без изменений neutral'],
  ['renewals', 'month', { renewed: 1 }, {}, undefined],
] as const)('compares %s of a %s: %j against %j', (key, kind, now, before, expected) => {
  // The figures of an empty state fill all the fields, and each row overrides only those that it
  // compares.
  const none = computePeriodStats(aState(), TODAY, TODAY, TODAY);
  const result = metricComparison(statMetricByKey(key), { ...none, ...now }, { ...none, ...before }, kind);
  expect(plain(result && `${result.text} ${result.tone}`)).toBe(expected);
});

// October starts with its payment on the 15th, yet its 90 000 remains the record. On 31 January no
// record is named yet. On 12 March the 3000 of this month stand against the 2000 of 1–12 February,
// hence 50 %.
it('knows a record from three whole months on, never one below a higher month, and charts a leave as no bar', () => {
  const paid = { '2025-10-15': 90_000, '2025-11-05': 5000, '2025-12-05': 5000, '2026-02-05': 2000, '2026-03-05': 3000 };
  const input = aState({
    payments: Object.entries(paid).map(([paidAt, amount]) => aPayment({ paidAt, amount })),
    coachLeavePeriods: [leave('2026-01-01', '2026-01-31')],
  });
  const sourceOn = (today: string) => ({
    metric: statMetricByKey('received'),
    view: buildStatsView(input, 'month', today, today),
    input,
    today,
  });
  const pillsOn = (today: string) => headlinePills(sourceOn(today)).map(({ text }) => plain(text));
  expect(pillsOn('2026-01-31')).toEqual(['↓ 100 % к дек 2025']);
  expect(pillsOn(TODAY)).toEqual(['↑ 50 % к 1–12 фев', 'рекорд — октябрь 2025: 90 000 ₽']);
  const { data, avg } = headlineChart(sourceOn(TODAY));
  // (5000 + 5000 + 2000) / 3, from November, December and February. The coach's incomplete first
  // month, the month of leave and the running month stay out of the average.
  expect(avg).toBe(4000);
  // A note takes the place of the label, and a bar that is empty without a note shows as an empty
  // string, as September does before the first payment.
  expect(data.slice(-7).map(({ label, empty, note }) => note ?? (empty ? '' : label))).toEqual([
    '',
    'окт',
    'ноя',
    'дек',
    'отпуск',
    'фев',
    'мар',
  ]);
});

// The contract of 20 January 2025 marks the beginning, so 2024 is never offered. Of 1 January – 12
// March 2025 the coach was there for 52 days out of 71, more than half, and the year is compared.
// One hour on 6 March 2025 is 8 % of the 12 hours up to 12 March, but 2 % of the 48 hours of that
// whole month.
it.each([
  ['received', 'year', '2026-03-12', '↑ 100 % к 1 янв – 12 мар 2025'],
  ['received', 'year', '2025-12-31', undefined],
  ['received', 'month', '2026-03-12', '↑ 100 % к 1–12 мар 2025'],
  ['load', 'month', '2026-03-12', 'было 0 % за фев 2026, было 8 % за 1–12 мар 2025'],
  ['load', 'month', '2025-04-30', 'было 2 % за мар 2025'],
  ['load', 'week', '2026-01-04', 'было 0 % за 22–28 дек 2025'],
] as const)('names the time with which %s of the %s of %s is compared, none before the coach began', (...question) => {
  const [key, kind, anchor, expected] = question;
  const input = aPractice({
    activeContracts: [aContract({ createdAt: '2025-01-20T10:00:00Z', priceSnapshot: 0 })],
    availabilityRules: [aWorkingRule()],
    sessions: [held('2025-03-06')],
    payments: [aPayment({ paidAt: '2025-03-06' }), aPayment({ paidAt: '2026-03-05', amount: 40_000 })],
  });
  const source = {
    metric: statMetricByKey(key),
    view: buildStatsView(input, kind, anchor, TODAY),
    input,
    today: TODAY,
  };
  // Pills with other keys, such as the one for a record, would get mixed into the expected text.
  const pills = headlinePills(source).filter((pill) => pill.key.startsWith('delta'));
  // With no comparison the joined text is empty, and `||` turns it into the `undefined` of the
  // table.
  expect(plain(pills.map(({ text }) => text).join(', ')) || undefined).toBe(expected);
});

// He began on 6 March 2025, so he was there for 7 of the 71 days up to 12 March: too few for a
// year, which needs half. A month needs only one day, and March 2025 stays.
it('compares no year with the last days of the one in which the coach began', () => {
  const input = aPractice({ sessions: [held('2025-03-06'), held('2026-02-05'), held('2026-03-05')] });
  const views = (['year', 'month'] as const).map((kind) => buildStatsView(input, kind, TODAY, TODAY));
  expect(views.map(({ prev, lastYear }) => [prev?.from, lastYear?.from])).toEqual([
    [undefined, undefined],
    ['2026-02-01', '2025-03-01'],
  ]);
});

it("measures a coach's first month from the day on which he began", () => {
  const input = aPractice({ availabilityRules: [aWorkingRule()], sessions: [held('2026-03-05'), held('2026-03-06')] });
  const { weeks, capacity, load } = computePeriodStats(input, '2026-01-01', '2026-12-31', TODAY);
  // 5–12 March is 8 days with two Thursdays, so capacity is 24 and 2 hours are 8 %. Counted from 1
  // January, the Thursdays before he began would press the load down. Rounding the days removes
  // the fraction left by dividing by 7.
  expect({ weeks: Math.round(weeks * 7), capacity, load }).toEqual({ weeks: 8, capacity: 24, load: 8 });
});

it('counts only the days of a free range in its first and last bar', () => {
  const { series } = buildCustomStatsView(MARCH, '2026-03-06', '2026-03-09', TODAY);
  // The bars are weeks: the first keeps Friday to Sunday of its own, with the charges of 6 and 8
  // March, and the second only Monday the 9th.
  expect(series.map(({ label, stats }) => [label, stats.earned, stats.to])).toEqual([
    ['6.03', 4000, '2026-03-08'],
    ['9.03', 0, '2026-03-09'],
  ]);
});

// Without working hours or enough past sessions, Monday to Friday are the working days. Two held
// Sundays replace them: on 27 February Sunday 1 March is still ahead in the week, but it lies
// outside the month. In the last row Thursday the 26th keeps February open.
it.each([
  ['Thursday', '2026-02-26', {}, []],
  ['the last Friday of a month', '2026-02-27', {}, ['week', 'month']],
  ['a Friday before a booked Saturday', '2026-02-27', { sessions: [held('2026-02-28', { status: 'planned' })] }, []],
  ['a Friday before a usual Sunday', '2026-02-27', { sessions: [held('2026-02-08'), held('2026-02-22')] }, ['month']],
  ['Thursday, the only working day', '2026-02-19', { availabilityRules: [aWorkingRule()] }, ['week']],
])('%s closes the periods in which no work is left', (_, today, fields, kinds) => {
  expect(daySummary(aPractice(fields), [], today).periods.map(({ kind }) => kind)).toEqual(kinds);
});

it('lists the finished weeks that had workouts', () => {
  const days = ['2026-02-10', '2026-02-24', '2026-02-25', '2026-03-03', '2026-03-10'];
  const state = aPractice({ activeContracts: [aContract()], sessions: days.map((day) => held(day, charged)) });
  // The week of 9 March is still running and is left out, and the week of 16 February had no
  // workouts. One workout against two gives -50 %. The other rows follow a week without income, so
  // there is no change to name.
  expect(
    periodTotalsList(state, [], 'week', '2026-03-09').map((week) => [week.period.start, periodChangeText(week)]),
  ).toEqual([
    ['2026-03-02', '▼ -50% к прошлой неделе'],
    ['2026-02-23', null],
    ['2026-02-09', null],
  ]);
});

// The current factors come first, the earlier ones second: 8 to 10 clients is +25 %, 5 to 4
// workouts each is −20 %. The equal price is not mentioned.
it('names what drove the income and what fell', () => {
  const factors = (clients: number, perClient: number) => ({ clients, perClient, price: 2000, earned: 0 });
  expect(plain(formulaSummaryText(factors(10, 4), factors(8, 5)))).toBe(
    'Рост дали: клиенты +25 %. Просело: тренировок на клиента −20 %.',
  );
});

it('tells of the last milestone, and of the later of two equally good months', () => {
  // Ten sessions an hour apart, from 10:00 to 19:00.
  const fullDay = (date: string) => Array.from({ length: 10 }, (_, hour) => held(`${date} 1${hour}:00`));
  // The extra client in January shares the slot of 10:00. Counted as a workout of his own he would
  // lift January to 11, and it would win over March instead of being its equal.
  const sessions = [...fullDay('2026-03-02'), ...fullDay('2026-01-12'), held('2026-01-12 10:00', { clientId: 'c2' })];
  expect(milestones(sessions, TODAY).map((milestone) => plain(milestoneText(milestone, TODAY)))).toEqual([
    '2 раза · последний — 2 марта',
    'лучший месяц — 10 · март 2026',
  ]);
});
