/*
 * Checks that one row refused by the database does not hold up the rest of a save. A trigger
 * rejects new sessions at 10:30, and a page then adds three sessions, of which the middle one hits
 * it, and writes a note. The page has to name the refused session, store its neighbours and keep
 * the set that belongs to it, both at once and after a reload. Moving the session to a free hour
 * then lets everything through.
 */
import { expect, test } from 'vitest';
import { createId } from '@/core/ids/createId';
import { toDbId } from '@/core/ids/dbIds';
import { anExecution, aSession, aSet } from '@/model/testing/samples';
import { documentOf, loadWorkbench } from '../support/workbench';
import { noteTexts, setUpSaving, shown, writeNote } from './coachAtWork';
import { FORMS } from './deviceStorage';

// The application lets nothing through that the schema refuses, so this database has one rule more.
const { app, atWork, agreed, onServer } = setUpSaving({
  extraSql: `
    create function public.refuse_taken_time() returns trigger language plpgsql as $$
      begin raise exclusion_violation; end $$;
    create trigger taken_time before insert on public.sessions
      for each row when (new.time::text like '10:30%') execute function public.refuse_taken_time();`,
});

test.each(FORMS)(
  'a session that the server refuses is named, the rest is saved, and so is it once mended (%s)',
  async (form) => {
    // The refused request shows up in the browser's console, which would otherwise count against
    // the test.
    app.expectErrors(/status of 4\d\d.*\/sessions/);
    const { coach, page, start } = await atWork(form);
    const at = (time: string) =>
      aSession({ ...start.sessions[0], id: createId('se'), date: '2026-03-05', time, status: 'planned' });
    // The refused session stands between two good ones, so saving that stops at the first refusal
    // would lose the 15:00 one.
    const [first, refused, last] = [at('08:00'), at('10:30'), at('15:00')];
    // The execution and the set hang on the refused session, so they cannot be stored before it
    // is.
    const execution = anExecution({ ...start.exerciseExecutions[0], id: createId('ee'), sessionId: refused.id });
    const set = aSet({ ...start.workoutSets[0], id: createId('ws'), sessionId: refused.id });

    await page.evaluate(
      ({ sessions, execution, set }) => {
        workbench.actions.addSessions(sessions);
        workbench.actions.addExerciseExecution(execution);
        workbench.actions.addWorkoutSet(set);
      },
      { sessions: [first, refused, last], execution, set },
    );
    // An edit of another kind, made after the refused one, shows that later work still gets
    // through.
    await writeNote(page, 'после отказа');

    // The second pass shows that the refusal and the unsaved rows outlive the page, not just its
    // memory.
    for (const moment of ['at once', 'after a reload']) {
      if (moment === 'after a reload') await loadWorkbench(page);
      expect(await shown(page, 'save-error-record').innerText(), moment).toBe(
        'Сервер не принял: Анна Смирнова, 5 марта 10:30',
      );
      expect(await shown(page, 'save-error-summary').innerText(), moment).toBe(
        'тренировки · время занято · HTTP 400 · 23P01',
      );
      await expect.poll(async () => noteTexts(await onServer(coach))).toEqual(['после отказа']);
      const rows = await app.backend.sql<{ id: string }>(
        `select id from sessions where coach_id = $1 and date = '2026-03-05' order by time`,
        [coach.id],
      );
      // Ordered by time, the rows are those of 08:00 and 15:00. Ids are converted because the
      // database writes them in its own form.
      expect(
        rows.map(({ id }) => id),
        moment,
      ).toEqual([first.id, last.id].map(toDbId));
      expect((await documentOf(page)).workoutSets, moment).toContainEqual(set);
    }
    await app.screenshot(page, 'saving-refused-row');

    // The trigger looks only at inserts at 10:30. The row was never stored, so at 12:00 it goes in
    // as new, and the set waiting for it can follow.
    await page.evaluate((session) => workbench.actions.updateSession(session), { ...refused, time: '12:00' });
    expect((await agreed(coach, page)).workoutSets).toContainEqual(set);
    await shown(page, 'save-failure').waitFor({ state: 'hidden' });
  },
);
