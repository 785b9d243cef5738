/*
 * Builds workout messages for the linked clients from the sessions already in the state. A share
 * of the done sessions get one whole talk, already read; the nearest planned sessions get a single
 * client message with no readAt, which leaves it unread. Both kinds go through the same local
 * builder, which links a message to its session and client.
 */
import type { AppState } from '@/model/records/appState';
import type { Client } from '@/model/records/client';
import type { MessageAuthor, WorkoutMessage } from '@/model/records/message';
import type { Session } from '@/model/records/session';
import { compareByDateTime } from '@/model/sessions/sessionOrder';
import { byId } from '@/model/slices/sliceIndex';
import { inTurn } from './chance';
import { instantAt, type Scene } from './scene';

/** The client begins, and they take turns. */
const TALKS = [
  ['Задержусь минут на пять, пробки', 'Хорошо. Начните с дорожки, как придёте'],
  ['После прошлого раза до сих пор болят ноги', 'Так и должно быть. Сегодня разомнёмся подольше', 'Спасибо!'],
  ['Можно сегодня без прыжков? Тянет колено', 'Конечно, заменим на велотренажёр'],
  ['Что лучше съесть перед тренировкой?', 'Банан или кашу за час. И возьмите воду', 'Принято 👍'],
  ['Попробуем сегодня прибавить вес?', 'Да, если разминка пойдёт легко'],
];

/**
 * The length of this list also limits the unread messages: two texts, so at most two sessions are
 * taken, written 18 and 11 minutes ago.
 */
const UNREAD = ['Сегодня всё в силе?', 'Возьму с собой свежие замеры, посмотрите?'];

export function chats(scene: Scene, linked: readonly Client[], state: AppState): Pick<AppState, 'workoutMessages'> {
  const { chance } = scene;
  const isLinked = ({ clientId }: Session) => byId(linked).has(clientId);
  const message = (session: Session, author: MessageAuthor, body: string, createdAt: string): WorkoutMessage => {
    return {
      id: chance.id('wm'),
      sessionId: session.id,
      clientId: session.clientId,
      author,
      kind: 'text',
      body,
      createdAt,
    };
  };

  // The draw stands last in the condition, so a session that fails the other checks uses up no
  // random number. Moving it would change what the same seed gives from here on.
  const read = state.sessions
    .filter((session) => session.status === 'done' && isLinked(session) && chance.happens(0.3))
    .flatMap((session) =>
      chance.pick(TALKS).map((body, turn) => {
        // Turns are four minutes apart: the third line of a talk has turn 2, so it is written at
        // -25 + 8 = -17 minutes from the session's start and read at -15.
        const at = (minutes: number) => instantAt(session.date, session.time, minutes + turn * 4);
        return { ...message(session, turn % 2 === 0 ? 'client' : 'coach', body, at(-25)), readAt: at(-23) };
      }),
    );
  // On some days none of them trains.
  const unread = state.sessions
    .filter((session) => session.status === 'planned' && session.date >= scene.today && isLinked(session))
    .sort(compareByDateTime)
    .slice(0, UNREAD.length)
    .map((session, turn) => message(session, 'client', inTurn(UNREAD, turn), scene.minutesAgo(18 - turn * 7)));
  return { workoutMessages: [...read, ...unread] };
}
