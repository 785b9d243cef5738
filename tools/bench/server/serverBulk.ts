import type { AppState } from '@/model/records/appState';
import { toClientRow } from '@/persistence/rows/clientRows';
import { toSessionRow } from '@/persistence/rows/sessionRows';
import { toWorkoutSetRow } from '@/persistence/rows/workoutRows';
import { startTestBackend, type TestUser } from '../../../backend/local/testBackend';
import type { Row } from '../../../backend/local/testRequests';
import { call, must, upsert } from '../../../backend/tests/support/steps';
import type { Section } from '../section';
import { elapsedUntilDone } from '../timing';

export const serverBulk: Section = {
  name: 'server-bulk',
  title: 'whole tables into and out of the embedded backend, under all row rules (single runs, no limit)',
  async run(subject) {
    const backend = await startTestBackend();
    try {
      const coach = await backend.signUp('coach');
      await measureSaving(coach, subject.document());
      await backend.exec('vacuum analyze');
      await measureLoading(coach);
      await timed('Deleting all his data', () => call(coach, 'reset_coach_data'));
      return [];
    } finally {
      await backend.close();
    }
  },
};

/** A backup file saved into an empty account, while the planner knows nothing of any table. */
async function measureSaving(coach: TestUser, state: AppState): Promise<void> {
  const save = (title: string, table: string, list: readonly Row[]) =>
    timed(`${title}: ${list.length} ${table}`, () => must(upsert(coach, table, list)));
  const sessions = state.sessions.map((session) => toSessionRow(session, coach.id));
  const sets = state.workoutSets.map((set) => toWorkoutSetRow(set, coach.id));
  await save(
    'Saving new',
    'clients',
    state.clients.map((client) => toClientRow(client, coach.id)),
  );
  await save('Saving new', 'sessions', sessions);
  await save('Saving unchanged', 'sessions', sessions);
  await save('Saving new', 'workout_sets', sets);
  await save(
    'Saving changed',
    'workout_sets',
    sets.slice(0, 10_000).map((set) => ({ ...set, reps: 31 })),
  );
  await save('Saving changed', 'workout_sets', sets.slice(0, 1));
}

/** In one answer, as the local server gives them, and in the pages of a hosted project set up as it should be. */
async function measureLoading(coach: TestUser): Promise<void> {
  const path = `workout_sets?coach_id=eq.${coach.id}&order=set_index.asc,id.asc`;
  await timed('Loading all sets at once', () => must(coach.rest('GET', path, undefined, { prefer: 'count=exact' })));
  await timed('Loading all sets in pages of 100 000', async () => {
    for (const offset of [0, 100_000, 200_000]) await must(coach.rest('GET', `${path}&limit=100000&offset=${offset}`));
  });
}

async function timed(title: string, work: () => Promise<unknown>): Promise<void> {
  console.log(`${(await elapsedUntilDone(work)).toFixed(0).padStart(7)} ms  ${title}`);
}
