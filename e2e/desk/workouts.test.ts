/*
 * Walks through the coach's home screen and then through a client's own workouts, from the
 * permission to the coach's correction. Both journeys start from `morning`, which supplies the
 * people, a `store` for rows and an `open` for the page. What the first screen must show is stored
 * before `open`; the client's own workout is written later, while the coach's page is already
 * open.
 */
import { it } from 'vitest';
import { createId } from '@/core/ids/createId';
import { toDbId } from '@/core/ids/dbIds';
import { aCoachWorkout, aSession } from '@/model/testing/samples';
import { clientWorkoutToRow } from '@/persistence/rows/clientWorkoutRows';
import { toCoachWorkoutRow } from '@/persistence/rows/coachWorkoutRows';
import { toSessionRow } from '@/persistence/rows/sessionRows';
import { refreshUntil } from '../client-app/clientAtHome';
import { closeDialogs } from '../support/clients';
import { setUpJourneys } from '../support/journeys';
import { storeRows } from '../support/rows';
import { button, expectAccessible, goTo, tap } from '../support/screen';
import { expectText, morning } from './morning';

const app = setUpJourneys();

it('every control of the home screen leads somewhere', async () => {
  const { oleg, store, open } = await morning(app);
  // The finished session at 08:00 and the later one at 18:00 stand on both sides of Anna's at
  // 15:00, which must still be named as the next one.
  const held = aSession({ id: createId('se'), clientId: oleg.id, time: '08:00', status: 'done' });
  await store('sessions', toSessionRow, held, aSession({ id: createId('se'), clientId: oleg.id, time: '18:00' }));
  await store('coach_workouts', toCoachWorkoutRow, aCoachWorkout({ id: createId('cw'), time: '20:00' }));
  const page = await open();
  await expectText(page.getByTestId('next-session')).toContain('Следующая тренировка Анна Смирнова 15:00');
  await expectText(page.getByTestId('coach-brief')).toContain('Олег Белов Запросить оплату Долг 20 000 ₽');
  await expectAccessible(page);

  await tap(page, 'next-session-open');
  // Several buttons open the same kind of dialog, so the client's name in it tells whether the
  // right session was opened.
  await expectText(page.getByTestId('psb-client-name')).toContain('Анна');
  await closeDialogs(page);
  await button(page, 'Открыть').click();
  await expectText(page.getByTestId('psb-client-name')).toContain('Олег');
  await closeDialogs(page);
  await button(page, 'Отчёт').click();
  await tap(page, 'dashboard-report-edit-btn');
  await page.getByTestId('wt-conduct').waitFor();
  await closeDialogs(page);
  await button(page, 'Моя тренировка').click();
  await page.getByTestId('wt-create').waitFor();
  await closeDialogs(page);

  // The controls are on the home screen, so each round goes back there first. Oleg's card has to
  // stay the last pair, because the check after the loop reads the brief on the card that it
  // leaves open.
  for (const [control, screen] of [
    ['tile-today', 'Календарь'],
    ['dashboard-today-calendar', 'Календарь'],
    ['tile-income', 'Финансы'],
    ['dashboard-welcome-telegram', 'Настройки'],
    [`coach-brief-open-client-${oleg.id}`, 'Клиенты'],
  ] as const) {
    await goTo(page, 'Сегодня');
    await tap(page, control);
    await page.getByRole('main', { name: screen }).waitFor();
  }
  await expectText(page.getByTestId('client-brief')).toBe('Запросить оплату — Долг 20 000 ₽');
});

it('the client is allowed to train on his own, and the coach reads and corrects what he did', async () => {
  // The aborted request below makes the browser log this error, which would otherwise be
  // unexpected.
  app.expectErrors(/ERR_FAILED/);
  const { coach, anna, annaUser, store, stored, open } = await morning(app);
  // Four sessions on 1 to 4 February give the history more entries than it shows at first.
  const past = [1, 2, 3, 4].map((day) =>
    aSession({ id: createId('se'), clientId: anna.id, date: `2026-02-0${day}`, status: 'solo' }),
  );
  await store('sessions', toSessionRow, ...past);
  const page = await open();
  await tap(page, 'next-session-client');
  await page.getByTestId('client-own-workouts-loading').waitFor({ state: 'detached' });
  // The first tap on the switch fails here and must show an error. Once the routes are gone, the
  // same switch is tapped again and has to work.
  await page.route('**/rest/v1/clients?id=*', (route) => route.abort());
  await tap(page, 'client-own-workouts-switch');
  await page.getByTestId('client-own-workouts-toggle-error').waitFor();
  await page.unrouteAll();
  await tap(page, 'client-own-workouts-switch');
  await page.getByTestId('client-own-workouts-empty').waitFor();

  const press = {
    id: 'r1',
    exerciseId: 'bi-leg-press',
    name: 'Жим ногами',
    sets: [{ reps: 10, weight: 60, done: true }],
  };
  const workout = { id: createId('cw'), clientId: anna.id, date: '2026-03-03', exercises: [press] };
  // Written as the client and not with the coach's `store`, after the switch has allowed her to
  // train on her own.
  await storeRows(annaUser, 'client_workouts', [clientWorkoutToRow(workout, coach.id)]);
  // The row went past the open page, so the page must load again before its history can show it.
  await refreshUntil(page.getByTestId('client-history-own'));
  // The six are the four February sessions, the workout of 3 March and the planned session of 5
  // March, which the full list shows last.
  await expectText(page.getByTestId('client-history-list')).toMatch(
    /^3 марта Провела сама · Жим ногами Выполнена 4 февраля .* Показать все \(6\)$/,
  );
  await tap(page, 'show-all-history-btn');
  await expectText(page.getByTestId('client-history-list')).toMatch(/5 марта · 15:00 Запланирована$/);
  await expectAccessible(page);

  await tap(page, 'client-history-own');
  await tap(page, 'client-own-workout-edit');
  // The workout was stored with one set, so one more makes the two that the dialog and the stored
  // JSON must both show.
  await tap(page, 'wt-add-set');
  await tap(page, 'own-editor-save');
  await expectText(page.getByRole('dialog', { name: '3 марта' })).toContain('из 2');
  await stored(`client_id, jsonb_array_length(exercises->0->'sets') as sets`, 'client_workouts').toEqual([
    { client_id: toDbId(anna.id), sets: 2 },
  ]);
});
