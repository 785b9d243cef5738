/*
 * Makes what the clients get and do on their own side: news, polls with answers, and workouts done
 * alone. News and polls are walked month by month from the oldest to the newest, then a last round
 * is dated yesterday. The workouts are copied from sessions and sets in the state, so those must
 * be filled in before the call.
 */
import { addDays } from '@/core/dates/localDate';
import { defined } from '@/core/fields';
import type { AppState } from '@/model/records/appState';
import type { Client } from '@/model/records/client';
import type { ClientWorkout } from '@/model/records/clientWorkout';
import type { Announcement, ClientPoll } from '@/model/records/poll';
import { sessionsOfClient } from '@/model/sessions/sessionIndex';
import { byId, groupBy } from '@/model/slices/sliceIndex';
import { setRowsOfSession } from '@/model/workouts/workoutIndex';
import { inTurn } from './chance';
import { instantAt, type Scene } from './scene';

export interface ClientSide {
  readonly ownWorkouts: readonly ClientWorkout[];
  readonly announcements: readonly Announcement[];
  readonly polls: readonly ClientPoll[];
}

const NEWS = [
  'В зале появились новые тренажёры для спины. Опробуем на ближайшей тренировке!',
  'На следующей неделе делаем контрольные замеры. Приходите на десять минут раньше.',
  'Напоминаю: отменить тренировку без списания можно за 12 часов.',
];

const POLL = { question: 'Когда вам удобнее заниматься?', options: ['Утром', 'Днём', 'Вечером'], allowOwn: true };

/** The clients' own workouts, a piece of news each month and an answered poll each quarter; yesterday's poll is open. */
export function clientSide(scene: Scene, linked: readonly Client[], state: AppState): ClientSide {
  const { chance } = scene;
  const announcements: Announcement[] = [];
  const polls: ClientPoll[] = [];
  // A month is 30 days counted back from today. With daysBack at 100 the loop runs for 3, 2 and 1,
  // that is for days -90, -60 and -30.
  for (let month = Math.floor(scene.daysBack / 30); month > 0; month--) {
    const date = scene.day(-30 * month);
    const createdAt = instantAt(date, '12:00');
    // One poll goes to many clients as separate rows: the rows differ in id and share this pollId,
    // which ties the answers together. It is drawn in months without a poll too.
    const pollId = chance.uuid();
    // Dates compare as text here, and a client who joined later than the date gets neither the
    // news nor the poll of that month.
    for (const { id: clientId } of linked.filter(({ joinedAt }) => joinedAt <= date)) {
      announcements.push({ id: chance.uuid(), clientId, body: inTurn(NEWS, month), createdAt });
      // The news is pushed before this check, so it goes out in months without a poll as well.
      if (month % 3 !== 0) continue;
      // An index into the three options of POLL, both ends included. A change in the number of
      // options needs a change of this range.
      const answer = { choice: chance.between(0, 2), ownText: null, answeredAt: instantAt(date, '19:00') };
      polls.push({ id: chance.uuid(), pollId, clientId, createdAt, ...POLL, ...answer });
    }
  }
  const latest = { createdAt: instantAt(scene.day(-1), '12:00'), pollId: chance.uuid() };
  for (const { id: clientId } of linked) {
    announcements.push({ id: chance.uuid(), clientId, body: inTurn(NEWS, 0), createdAt: latest.createdAt });
    polls.push({ id: chance.uuid(), clientId, ...latest, ...POLL, choice: null, ownText: null, answeredAt: null });
  }
  const ownWorkouts = linked.filter((card) => card.selfWorkouts).flatMap((card) => ownWorkoutsOf(scene, card, state));
  return { ownWorkouts, announcements, polls };
}

/** Now and then he repeats the first half of a workout by himself, two days later. */
function ownWorkoutsOf({ chance, day }: Scene, { id: clientId }: Client, state: AppState): ClientWorkout[] {
  // The copy is dated two days after the session, so the session must be older than two days: one
  // from three days ago gives a workout yesterday, while one from two days ago would land on today
  // at 19:00, perhaps still ahead.
  return sessionsOfClient(state.sessions, clientId)
    .filter(
      ({ id, date }) => date < day(-2) && setRowsOfSession(state.workoutSets, id).length > 0 && chance.happens(0.2),
    )
    .map((session) => {
      const date = addDays(session.date, 2);
      // Sets are gathered by exercise and at most three exercises are kept; a session with two
      // gives two.
      const repeated = [...groupBy(setRowsOfSession(state.workoutSets, session.id), (set) => set.exerciseId)].slice(
        0,
        3,
      );
      return {
        id: chance.id('cw'),
        clientId,
        date,
        startedAt: instantAt(date, '19:00'),
        completedAt: instantAt(date, '19:40'),
        exercises: repeated.map(([exerciseId, sets]) => ({
          id: chance.uuid(),
          exerciseId,
          name: byId(state.exercises).get(exerciseId)?.name ?? '',
          sets: sets.map(({ reps, weight, effort }) => defined({ reps, weight, effort, done: true })),
        })),
      };
    });
}
