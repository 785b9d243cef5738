/*
 * Fills the coach's own desk from the clients, sessions, sets and payments in the state, so it has
 * to run after those are made. Payments of the last 30 days set the money goal, and the first set
 * of each client's last done session leads to a reminder and, where it has a weight, to a goal.
 * Tasks and remarks are built apart from this in a helper and share the same scene.
 */
import { sumSignedAmounts } from '@/model/money/payments/paymentSums';
import type { AppState } from '@/model/records/appState';
import type { Note } from '@/model/records/note';
import type { TrainingReminder } from '@/model/records/workout';
import { sessionsOfClient } from '@/model/sessions/sessionIndex';
import { setRowsOfSession } from '@/model/workouts/workoutIndex';
import { inTurn } from './chance';
import { instantAt, type Scene } from './scene';

type Desk = Pick<
  AppState,
  | 'notes'
  | 'coachEvents'
  | 'coachLeavePeriods'
  | 'coachMonthGoals'
  | 'trainingReminders'
  | 'exerciseSetups'
  | 'exerciseGoals'
  | 'rewardRules'
>;

/**
 * dueIn counts days from today: -1 was due yesterday, 0 is due today, and null leaves the task
 * without a date.
 */
const TASKS: readonly (readonly [text: string, dueIn: number | null, done: boolean, isAboutClient: boolean])[] = [
  ['Обновить программу на следующий месяц', 0, false, true],
  ['Напомнить об оплате', -1, false, true],
  ['Заказать резинки и магнезию', 3, false, false],
  ['Сделать замеры и фото', 5, false, true],
  ['Записаться на семинар по реабилитации', null, false, false],
  ['Оплатить аренду зала', -4, true, false],
];

const CLIENT_NOTES = [
  'Не любит бег, кардио лучше на эллипсе',
  'Часто в командировках, время подтверждать накануне',
  'Лучше всего работает с чёткой целью на месяц',
  'Следить за поясницей в тягах',
];

const REWARDS = [
  { kind: 'points', threshold: 250, reward: 'gift', percent: null },
  { kind: 'month_place', threshold: 1, reward: 'discount', percent: 10 },
  { kind: 'month_place', threshold: 2, reward: 'discount', percent: 5 },
] as const;

const EVENTS = [
  ['Обед с коллегой', 0],
  ['Массаж', 2],
  ['Собрание тренеров клуба', 6],
] as const;

/** What the coach keeps for himself: tasks and notes, his own calendar, goals and reminders. */
export function desk(scene: Scene, state: AppState): Desk {
  const { chance, openedAt } = scene;
  const lastWeek = instantAt(scene.day(-6), '21:00');
  const lastMonth = sumSignedAmounts(state.payments.filter(({ paidAt }) => paidAt > scene.day(-30)));
  // Ten percent over the last month, rounded up to a full ten thousand and never below 50,000. For
  // 183,000 that is 201,300, so the goal becomes 210,000.
  const amount = Math.max(50_000, Math.ceil((lastMonth * 1.1) / 10_000) * 10_000);

  // The first exercise of each client's last workout.
  const leads = state.clients.flatMap(({ id: clientId }) => {
    // A client with no done session, or whose last one has no sets, gives an empty list and so
    // drops out of the reminders and goals. Taking the last match relies on the sessions coming
    // oldest first.
    const session = sessionsOfClient(state.sessions, clientId).findLast(({ status }) => status === 'done');
    const set = session && setRowsOfSession(state.workoutSets, session.id).at(0);
    return set ? [{ ...set, clientId }] : [];
  });

  // In exerciseGoals the target is a quarter above the last weight, rounded up to a multiple of
  // five: 60 gives 15 * 5 = 75, and 50 gives 12.5, rounded to 13, so 65. A missing or zero weight
  // gives no goal. Reminders take the time of the set as their own, so they are never older than
  // the work they speak of.
  return {
    notes: notes(scene, state, lastWeek),
    // In the lunch break, where they meet no session.
    coachEvents: EVENTS.map(([title, offset]) => {
      return {
        id: chance.id('cev'),
        title,
        date: scene.day(offset),
        time: '13:00',
        durationMin: 60,
        createdAt: lastWeek,
      };
    }),
    coachLeavePeriods: [
      { id: chance.id('cl'), startDate: scene.day(40), endDate: scene.day(49), reason: 'Отпуск', createdAt: lastWeek },
    ],
    coachMonthGoals: [{ month: scene.today.slice(0, 7), amount, updatedAt: lastWeek }],
    trainingReminders: leads.map(
      ({ sessionId, exerciseId, completedAt }, turn): TrainingReminder => ({
        id: chance.id('tr'),
        sessionId,
        scope: 'exercise',
        exerciseId,
        type: turn % 2 === 0 ? 'permanent' : 'once',
        text: turn % 2 === 0 ? 'Не задерживать дыхание' : 'Снять технику на видео',
        createdAt: completedAt,
      }),
    ),
    exerciseSetups: state.clients.map(({ id }) => {
      // The same machine for all clients; only the drawn number from 2 to 5 differs.
      return { clientId: id, exerciseId: 'bi-leg-press', setup: `Спинка ${chance.between(2, 5)}`, updatedAt: openedAt };
    }),
    exerciseGoals: leads.flatMap(({ clientId, exerciseId, weight, completedAt }) =>
      weight && exerciseId !== 'bi-assisted-pullup'
        ? [{ clientId, exerciseId, metric: 'weight', value: Math.ceil(weight / 4) * 5, updatedAt: completedAt }]
        : [],
    ),
    rewardRules: REWARDS.map((rule) => ({ ...rule, id: chance.id('rr'), createdAt: openedAt })),
  };
}

function notes({ chance, day }: Scene, { clients }: AppState, createdAt: string): Note[] {
  // The turn counts all tasks, also those about no client. The client tasks stand at 0, 1 and 3,
  // so with four or more clients they go to the first, second and fourth. With no clients at all
  // inTurn throws.
  const tasks = TASKS.map(
    ([text, dueIn, done, isAboutClient], turn): Note => ({
      id: chance.id('n'),
      kind: 'task',
      text,
      done,
      clientId: isAboutClient ? inTurn(clients, turn).id : null,
      dueDate: dueIn === null ? null : day(dueIn),
      createdAt,
    }),
  );
  // Every second client gets a remark, dated on the evening he joined. The turn counts those who
  // are left after the filter, so clients 0, 2 and 4 get remarks 0, 1 and 2 and no text is
  // skipped.
  const remarks = clients
    .filter((_, index) => index % 2 === 0)
    .map(
      ({ id, joinedAt }, turn): Note => ({
        id: chance.id('n'),
        kind: 'note',
        text: inTurn(CLIENT_NOTES, turn),
        done: false,
        clientId: id,
        dueDate: null,
        createdAt: instantAt(joinedAt, '21:00'),
      }),
    );
  return [...tasks, ...remarks];
}
