/** A coach on the gym floor, on Thursday, 5 March 2026, at 10:55, and what he does in the console. */
import type { Locator, Page } from 'playwright-core';
import { beforeAll, expect } from 'vitest';
import { pointAtBackend } from '@/core/config/backendSettings';
import { createId } from '@/core/ids/createId';
import { toDbId } from '@/core/ids/dbIds';
import { normalizeAppState } from '@/model/document/normalizeAppState';
import { BUILTIN_EXERCISES } from '@/model/exercises/builtinExercises';
import type { AppState } from '@/model/records/appState';
import type { Session } from '@/model/records/session';
import type { WorkoutSet } from '@/model/records/workout';
import { aClient, aContract, anExecution, aPayment, aSession, aSet, aState } from '@/model/testing/samples';
import { formatSetText } from '@/model/workouts/sets/setTexts';
import type { TestBackendOptions } from '../../backend/local/testBackend';
import { newDevice } from '../../backend/tests/sync/devices';
import { returningVisit, settledCoach } from '../support/coach';
import { setUpJourneys } from '../support/journeys';
import { tap } from '../support/screen';
import type { Visit } from '../support/visit';

export const SQUAT = 'Приседания со штангой';
export const PRESS = 'Жим ногами';
export const LUNGE = 'Выпады с гантелями';

/**
 * Sets by exercise id. The order of the keys becomes the order of the exercises in the workout.
 */
type Done = Readonly<Record<string, readonly Partial<WorkoutSet>[]>>;

const LAST_TIME: Done = {
  'bi-squat': [
    { weight: 60, reps: 10 },
    { weight: 65, reps: 8 },
    { weight: 65, reps: 8 },
  ],
  'bi-leg-press': [
    { weight: 120, reps: 12 },
    { weight: 120, reps: 12 },
  ],
  'bi-lunge': [
    { weight: 12.5, reps: 10 },
    { weight: 12.5, reps: 10, effort: 1 },
  ],
};

/**
 * To be called at the top level of a test file, because it registers a hook. The backend exists
 * only once the hooks of `setUpJourneys` have run, hence `beforeAll` and not a direct call.
 */
export function setUpGym(options?: TestBackendOptions) {
  const app = setUpJourneys(options);
  beforeAll(() => pointAtBackend(app.backend));

  /** Maria trains at 11:00 and has 8 sessions left; she last did so on 2 March. Oleg comes at the same hour. */
  async function gym(more: (state: AppState) => Partial<AppState> = () => ({})) {
    // Ids are made anew on each call, so the records of one test are not taken for those of
    // another.
    const maria = aClient({ id: createId('c'), name: 'Мария Лебедева', initials: 'МЛ' });
    const oleg = aClient({ id: createId('c'), name: 'Олег Белов', initials: 'ОБ' });
    const contract = aContract({ id: createId('ac'), clientId: maria.id, sessionsTotal: 8, sessionsLeft: 8 });
    // The fields come last and win over the defaults, which is how the other client's session gets
    // its own `clientId`.
    const session = (fields: Partial<Session>) => aSession({ id: createId('se'), clientId: maria.id, ...fields });
    const held = session({ date: '2026-03-02', status: 'done', contractId: null });
    const today = session({ time: '11:00' });
    const olegs = session({ clientId: oleg.id, time: '11:00', contractId: null });
    const state = aState({
      clients: [maria, oleg],
      exercises: BUILTIN_EXERCISES,
      activeContracts: [contract],
      payments: [aPayment({ id: createId('pay'), clientId: maria.id, contractId: contract.id, amount: 15000 })],
      sessions: [today, olegs, held],
      ...workoutRows(held.id, LAST_TIME),
    });
    const coach = await settledCoach(app.backend);
    // The records go to the server as if from another device, before any page opens. What `more`
    // returns replaces whole lists, so a test that adds a session must spread the existing ones as
    // well.
    await newDevice(coach)
      .open()
      .save({ ...state, ...more(state) });

    // Each call opens another device and loads from the server, so the answer doesn't rest on what
    // the page under test believes.
    const onServer = async () => normalizeAppState(await newDevice(coach).open().load());
    return {
      coach,
      maria,
      held,
      today,
      olegs,
      onServer,
      async open(visit: Visit = {}): Promise<Page> {
        const page = await app.blankPage(returningVisit(coach, visit));
        // The clock is set before the first load, so the application starts at 10:55 in Moscow,
        // five minutes before the session. It belongs to the whole browser context, so a later tab
        // of the same device shares it, and it runs on from there.
        await page.clock.install({ time: new Date('2026-03-05T10:55:00+03:00') });
        await page.goto(visit.path ?? '/');
        return page;
      },
      /** «bi-squat 60 × 10» for each set that the server holds, in the order in which they were done. */
      async storedSets({ id }: Session = today): Promise<string[]> {
        // Ids are compared in their database form on both sides. Sets that were completed at the
        // same moment fall back on their index.
        return (await onServer()).workoutSets
          .filter((set) => toDbId(set.sessionId) === toDbId(id))
          .sort((a, b) => Date.parse(a.completedAt) - Date.parse(b.completedAt) || a.setIndex - b.setIndex)
          .map((set) => `${set.exerciseId} ${formatSetText(set)}`);
      },
    };
  }

  return { app, gym };
}

function workoutRows(sessionId: string, done: Done) {
  const exercises = Object.entries(done);
  return {
    exerciseExecutions: exercises.map(([exerciseId], exerciseIndex) =>
      anExecution({ id: createId('ee'), sessionId, exerciseId, exerciseIndex }),
    ),
    workoutSets: exercises.flatMap(([exerciseId, sets], place) =>
      sets.map((set, setIndex) => {
        // Minutes are put together from two digits: the second set of the first exercise is done
        // at 07:11, the first set of the third at 07:30. This holds for up to five exercises of
        // ten sets, as a larger number would no longer be a valid minute.
        const completedAt = `2026-03-02T07:${place + 1}${setIndex}:00.000Z`;
        return aSet({ id: createId('ws'), sessionId, exerciseId, setIndex, completedAt, ...set });
      }),
    ),
  };
}

/**
 * Several matches are joined with « | », and no match gives an empty string. Line breaks and
 * non-breaking spaces become plain spaces, so expected texts can be typed plainly. Neighbouring
 * elements inside one match are joined without a space.
 */
export const expectText = (locator: Locator) =>
  expect.poll(async () => (await locator.allTextContents()).join(' | ').replace(/\s+/g, ' '));

export const card = (page: Page, name: string) => page.getByTestId('wt-exercise-card').filter({ hasText: name });

/** As a screen reader says them. */
export const expectTiles = (page: Page, name: string) =>
  expect.poll(() =>
    card(page, name)
      .getByTestId('wt-tile')
      .evaluateAll((tiles) => tiles.map((tile) => tile.ariaLabel?.replace(/^Подход \d+: /, '').replace(/\s/g, ' '))),
  );

export const panelOf = (page: Page, name: string) => page.getByRole('region', { name: `Подход: ${name}` });

/** From the dashboard: the next session has its button on the large card, any other in its row. */
export async function openWorkout(page: Page, { id }: Session): Promise<void> {
  // `getAttribute` waits for the row, so the choice between the two buttons is made on a dashboard
  // that is already drawn.
  const row = page.getByTestId(`day-row-${id}`);
  if (await row.getAttribute('aria-current')) await tap(page, 'next-session-open');
  else await row.getByRole('button', { name: /Открыть|Продолжить/ }).click();
}

/** Past the brief, with last time's workout as the plan. */
export async function startLikeLastTime(page: Page, session: Session): Promise<void> {
  await openWorkout(page, session);
  await tap(page, 'psb-start-btn');
  await tap(page, 'wt-source-previous');
  await tap(page, 'wt-start-btn');
  // The squats come first in `LAST_TIME`, so their panel is the sign that the workout has begun.
  await panelOf(page, SQUAT).waitFor();
}

export async function pickExercise(page: Page, id: string, search: string): Promise<void> {
  await page.getByTestId('picker-search').fill(search);
  await tap(page, `picker-item-${id}`);
}

/** Holds the panel's button until the recorder has had something to hear. */
export async function speak(page: Page): Promise<void> {
  // `mouse.down` presses wherever the pointer stands, so it has to be brought over the button
  // first.
  await page.getByTestId('wt-voice-mic').hover();
  await page.mouse.down();
  await expectText(page.getByTestId('wt-voice-text')).toContain('Слушаю…');
  // The wait runs in the page and so on the page's installed clock, not on that of Node.
  await page.evaluate(() => new Promise((resolve) => setTimeout(resolve, 700)));
  await page.mouse.up();
}

/**
 * Returns right after the confirming tap. What comes next depends on the workout, a summary or a
 * choice of package, and the caller waits for it.
 */
export async function finishEarly(page: Page): Promise<void> {
  await tap(page, 'wt-header-menu');
  await tap(page, 'wt-header-finish');
  await tap(page, 'confirm-modal-confirm-btn');
}
