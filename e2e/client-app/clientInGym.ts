/** Maria of the coach's gym journeys, with her own phone in her hand. */
import type { BrowserContext, Page } from 'playwright-core';
import { createId } from '@/core/ids/createId';
import { toDbId } from '@/core/ids/dbIds';
import type { AppState } from '@/model/records/appState';
import type { Client } from '@/model/records/client';
import { anEntry, aProgram } from '@/model/testing/samples';
import { takeCard } from '../../backend/tests/support/people';
import { tap } from '../support/screen';
import type { Visit } from '../support/visit';
import { card, setUpGym } from '../workouts/gym';

/**
 * Wraps the gym setup for tests that start from the client's side. `clientInGym` prepares the
 * state and her login, `openPhone` then opens her page, and the returned `app` is the one they
 * both work on, so a test announces expected errors and takes screenshots through it.
 */
export function setUpClientInGym() {
  const { app, gym } = setUpGym();

  /** Today's session follows the first day of her program: three sets of squats, two of leg presses. */
  async function clientInGym(switches: Partial<Client> = {}, more = (_: AppState): Partial<AppState> => ({})) {
    const entry = (exerciseId: string, sets: number, note = '') =>
      anEntry({ id: createId('pe'), exerciseId, sets, note });
    const legs = {
      id: createId('d'),
      name: 'Ноги',
      exercises: [entry('bi-squat', 3, 'Спина прямая'), entry('bi-leg-press', 2)],
    };
    // Today's session never uses this day, because its `dayId` points at `legs`.
    const lunges = { id: createId('d'), name: 'Выпады', exercises: [entry('bi-lunge', 2)] };
    const program = aProgram({ id: createId('p'), days: [legs, lunges] });
    const floor = await gym((state) => {
      const clientId = state.clients[0]?.id ?? '';
      const planned: AppState = {
        ...state,
        programs: [program],
        programAssignments: [
          { id: createId('cpa'), clientId, programId: program.id, assignedAt: '2026-03-01T09:00:00Z' },
        ],
        clients: state.clients.map((one, place) => (place === 0 ? { ...one, ...switches } : one)),
        sessions: state.sessions.map((one, place) =>
          place === 0 ? { ...one, programId: program.id, dayId: legs.id } : one,
        ),
      };
      // `more` receives the planned state, and its keys win over that state as a whole: a returned
      // `sessions` replaces the list and is not merged into it.
      return { ...planned, ...more(planned) };
    });
    const own = { coach_id: floor.coach.id, client_id: toDbId(floor.maria.id) };
    const client = await takeCard(app.backend, floor.coach, own);

    async function openPhone(visit: Visit = {}): Promise<Page> {
      const page = await app.blankPage({ ...visit, user: client });
      // The clock goes in before `goto`, so the app reads 10:55 from its first script on, five
      // minutes before the session at 11:00. Tests can move it on with `page.clock`.
      await page.clock.install({ time: new Date('2026-03-05T10:55:00+03:00') });
      await page.goto('/');
      return page;
    }
    return { ...floor, own, client, openPhone };
  }

  return { app, clientInGym };
}

/** Every write to the table fails until the returned function is called. */
export async function failWrites(device: BrowserContext, table: string, status = 503): Promise<() => Promise<void>> {
  const address = new RegExp(`/rest/v1/${table}`);
  // Reads go on to the server, so the screen can still load. A refused write never reaches it, so
  // nothing is stored. The route sits on the context and covers each page of that device.
  await device.route(address, (route) =>
    route.request().method() === 'GET' ? route.fallback() : route.fulfill({ status }),
  );
  return () => device.unroute(address);
}

/** Writes wait until the returned function is called. With a status, it refuses the first, and the others go on. */
export async function holdWrites(page: Page, status?: number): Promise<() => void> {
  // The promise runs its callback at once, so `answer` already holds `resolve` when it is
  // returned.
  let answer = () => {};
  const answered = new Promise<void>((resolve) => {
    answer = resolve;
  });
  let refused = status;
  await page.route(/\/rest\/v1\/(workout_sets|exercise_executions)/, async (route) => {
    if (route.request().method() === 'GET') return route.fallback();
    // One promise holds all the writes. The route stays after the release, but later writes find
    // the promise resolved and go straight on.
    await answered;
    if (!refused) return route.fallback();
    await route.fulfill({ status: refused });
    refused = undefined;
  });
  return answer;
}

export async function chooseInMenu(page: Page, exercise: string, entryTestId: string): Promise<void> {
  await tap(card(page, exercise), 'wt-exercise-menu');
  await tap(page, entryTestId);
}
