/*
 * Checks that history from elsewhere is counted where it belongs and nowhere else. Sessions marked
 * `fromPastCoach` must leave the coach's figures alone, while those marked `fromNotebook` count as
 * work unless they repeat an hour of the calendar. The tests build small practices, run many
 * separate calculations on them and compare the results, so a calculation that treats such
 * sessions differently from the rest shows up here.
 */
import { expect, it } from 'vitest';
import { addDays } from '@/core/dates/localDate';
import { clientAttendanceSummary } from '@/model/client-app/workoutLists';
import { periodTiles } from '@/model/dashboard/periodTiles';
import { exportBooks } from '@/model/export/exportBooks';
import { dayBreakdown, monthDailyEarnings, monthIncomeSeries } from '@/model/money/finance/dailyIncome';
import { coachProfileStats } from '@/model/profile/workSummaries';
import { collectExercisePerformances } from '@/model/progress/performances';
import type { AppState } from '@/model/records/appState';
import type { Session } from '@/model/records/session';
import { clientPointsBalance } from '@/model/rewards/rewardHours';
import { clientRecentRecord } from '@/model/sessions/recentRecord';
import { buildStreetState } from '@/model/street/streetState';
import { aBundle } from '@/model/testing/clientBundle';
import { aPractice, held } from '@/model/testing/practice';
import { aClient, aContract, aPayment, aWorkingRule } from '@/model/testing/samples';
import { firstActivityDate } from './activity';
import { clientAttendance } from './attendance';
import { growthLevers } from './growthLevers';
import { headlineChart, headlinePills } from './headline';
import { metricWhyText } from './metricExplanation';
import { milestones } from './milestones';
import { planForecast } from './monthPlan';
import { computePeriodStats } from './periodStats';
import { daySummary, monthlyTotals, periodTotalsList } from './periodSummaries';
import { serviceBreakdown } from './serviceBreakdown';
import { STAT_METRICS } from './statMetrics';
import { statsInputOf } from './statsInput';
import { buildCustomStatsView, buildStatsView } from './statsView';

/**
 * Passed to every calculation as its today, so the results do not hang on the clock.
 */
const TODAY = '2026-03-12';

/** What the home, the profile, the finances and the statistics tell of the coach's work. */
function allFigures(state: AppState) {
  // The home and the profile read the state itself and the rest mostly this input, so both ways to
  // the sessions are covered.
  const input = statsInputOf(state);
  const views = [
    ...(['week', 'month', 'year'] as const).map((kind) => buildStatsView(input, kind, TODAY, TODAY)),
    buildCustomStatsView(input, '2026-01-01', TODAY, TODAY),
  ];
  return {
    home: periodTiles(state, TODAY),
    profile: coachProfileStats(state, TODAY),
    days: [monthDailyEarnings(input, '2026-03', TODAY), dayBreakdown(input, TODAY), monthIncomeSeries(input, TODAY)],
    views,
    headlines: views.flatMap((view) =>
      STAT_METRICS.map((metric) => {
        // Each metric is paired with each of the four views, so a metric added to `STAT_METRICS`
        // is checked without a change here.
        const source = { metric, view, input, today: TODAY };
        return [headlinePills(source), headlineChart(source), metricWhyText(metric.key, view, input, TODAY)];
      }),
    ),
    totals: [daySummary(input, [], TODAY), periodTotalsList(input, [], 'week', TODAY), monthlyTotals(input, TODAY)],
    levers: growthLevers(input, TODAY, computePeriodStats(input, '2026-03-01', TODAY, TODAY)),
    sections: [milestones(input.sessions, TODAY), planForecast(input, TODAY), serviceBreakdown(input, TODAY, TODAY)],
  };
}

it('a new client who brings two years of history changes none of the figures of his coach', () => {
  const charged = { contractId: 'ac1' };
  // The new client already has a held session today in the base state. Both sides of the
  // comparison therefore know him, and only the brought sessions differ.
  const state = aPractice({
    clients: [aClient(), aClient({ id: 'new' })],
    activeContracts: [aContract({ createdAt: '2026-01-20T10:00:00Z' })],
    availabilityRules: [aWorkingRule()],
    sessions: [held('2026-01-22', charged), held('2026-02-12', charged), held(TODAY, { clientId: 'new' })],
    payments: [aPayment({ paidAt: '2026-01-20' })],
  });
  // Week 0 falls on today itself and week 103 lies 721 days back, on 2024-03-21. The history thus
  // reaches into the current week, month and year as well as into the time before the coach's
  // first package.
  const brought = Array.from({ length: 104 }, (_, week) =>
    held(`${addDays(TODAY, -7 * week)} 18:00`, { clientId: 'new', fromPastCoach: true }),
  );
  // The brought sessions stand in front, so a figure that took the first record of the list for
  // the coach's own would change.
  expect(allFigures({ ...state, sessions: [...brought, ...state.sessions] })).toEqual(allFigures(state));
});

it('workouts copied from the notebooks of two clients are two, though neither has a time', () => {
  // Both copies share date and time and differ only by client, so telling sessions apart by their
  // start alone would merge them into one.
  const sessions = ['c1', 'c2'].map((clientId) => held(`${TODAY} 00:00`, { clientId, fromNotebook: true }));
  const { home, profile, sections } = allFigures(aPractice({ sessions }));
  // Sections 0 and 2 are the milestones and the service breakdown. `toMatchObject` compares just
  // the fields named here, but the lists must have exactly these lengths.
  expect([home.day.done, profile.done, sections[0], sections[2]]).toMatchObject([
    2,
    2,
    [{ best: { count: 2 } }, { best: { count: 2 } }],
    [{ workouts: 2 }],
  ]);
});

// The last number is how many workouts remain. A copy on the day of a calendar session is dropped,
// leaving 1; on another day, or as a solo workout, it stays beside that session, giving 2.
it.each<[string, Partial<Session>, number]>([
  ['an hour of the calendar', {}, 1],
  ['a day without one', { date: '2026-03-11' }, 2],
  ['what she did alone', { status: 'solo' }, 2],
])('a notebook that repeats %s makes no second workout of it, and loses none', (_, fields, count) => {
  // The fields of the case are spread last, so they override the date or status that `held` has
  // set.
  const copy = held(`${TODAY} 00:00`, { fromNotebook: true, ...fields });
  const sessions = [copy, held(TODAY)];
  const { visits } = exportBooks({ ...aBundle({ sessions }), clientId: 'c1' }, { from: null, to: TODAY });
  // Eight calculations reach the sessions by their own ways, and all must arrive at the same
  // count. The two streaks can stand among them because each workout here adds one.
  expect([
    statsInputOf(aPractice({ sessions })).sessions.length,
    clientPointsBalance(sessions, [], 'c1'),
    clientAttendance('c1', sessions, TODAY).done,
    clientAttendanceSummary(sessions, 'c1', TODAY).totalDone,
    clientRecentRecord(sessions, 'c1', TODAY).streak,
    collectExercisePerformances({ ...aPractice({ sessions }), clientId: 'c1', today: TODAY }).workouts.length,
    buildStreetState({ sessions, contractEvents: [], clientStatus: 'active', today: TODAY }).streak,
    visits.length,
  ]).toEqual(Array(8).fill(count));
  // Midnight stands for a copy without a time and must not be exported as an hour. In the first
  // case this also shows that the calendar's session is the one that stays.
  expect(visits.map(({ time }) => time)).not.toContain('00:00');
});

it('the first day of work is none that was copied from a notebook', () => {
  // The copied session is ten months older, so it would win if `firstActivityDate` did not filter
  // it out. `firstWorkDate` does let it count.
  const sessions = [held('2025-05-01', { fromNotebook: true }), held('2026-03-02')];
  expect(firstActivityDate(aPractice({ sessions }))).toBe('2026-03-02');
});
