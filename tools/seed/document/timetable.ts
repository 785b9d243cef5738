import { weekdayOf } from '@/core/dates/localDate';
import { timeToMinutes } from '@/core/dates/timeOfDay';
import { defined } from '@/core/fields';
import { sessionUnits } from '@/model/money/sessionUnits';
import type { AppState } from '@/model/records/appState';
import type { Program } from '@/model/records/program';
import type { LongDuration, Session, SessionStatus } from '@/model/records/session';
import { compareByDateTime } from '@/model/sessions/sessionOrder';
import { byId } from '@/model/slices/sliceIndex';
import { inTurn } from './chance';
import type { Person, PersonKind } from './people';
import type { Scene } from './scene';
import { type WeeklySlot, workingWeek } from './workingWeek';

/** A standing weekly time of one client or of a pair. */
interface Habit extends WeeklySlot {
  readonly members: readonly Person[];
  /** He trains on his own: a coach has fewer hours in a week than a full list of clients has workouts. */
  readonly isSolo: boolean;
  readonly durationHours: LongDuration | undefined;
  readonly seriesId: string;
}

/** Who comes together: one client, or a pair. */
interface Group extends Pick<Habit, 'members' | 'durationHours'> {
  /** Those on which they have a habit already. */
  readonly weekdays: number[];
  isAway(offset: number): boolean;
}

interface Visit {
  readonly habit: Habit;
  /** In days from today. */
  readonly offset: number;
}

const DURATIONS: Partial<Record<PersonKind, LongDuration>> = { ninetyMinutes: 1.5, twoHours: 2 };
const SOLO_TIMES = ['07:30', '08:30', '12:30', '18:30', '19:30', '20:30'];
const COMMENTS = [
  'Хорошее самочувствие, добавили вес',
  'Мало сна, работали легче',
  'Разбирали технику',
  'Опоздание 10 минут',
];

/** Exactly the sessions asked for, oldest first, each with the status that it ended in. Nothing is charged yet. */
export function timetable(
  scene: Scene,
  persons: readonly Person[],
  programs: readonly Program[],
): Pick<AppState, 'sessions' | 'availabilityRules'> {
  const week = workingWeek(scene);
  const groups: readonly Group[] = persons
    .filter(({ kind }) => kind !== 'partner')
    .map((first) => ({
      members: [first, ...persons.filter(({ kind, ownerId }) => kind === 'partner' && ownerId === first.card.id)],
      durationHours: DURATIONS[first.kind],
      weekdays: [],
      isAway: holidays(scene),
    }));

  // Everybody gets one more weekly time in turn, until the history is long enough.
  const visits: Visit[] = [];
  let count = 0;
  for (let turn = 0; count < scene.size.sessions || turn < groups.length; turn++) {
    const { members, durationHours, weekdays, isAway } = inTurn(groups, turn);
    const slot = week.take(weekdays, durationHours);
    const habit: Habit = {
      ...(slot ?? soloSlot(scene, weekdays)),
      members,
      isSolo: !slot,
      durationHours: slot && durationHours,
      seriesId: scene.chance.uuid(),
    };
    weekdays.push(habit.weekday);
    const offsets = daysOf(scene, habit).filter((offset) => !isAway(offset));
    visits.push(...offsets.map((offset) => ({ habit, offset })));
    count += offsets.length * members.length;
  }

  const sessions = missSome(scene, visits, count - scene.size.sessions)
    .flatMap((visit) => sessionsOf(scene, visit))
    .sort(compareByDateTime)
    .slice(0, scene.size.sessions);
  return { sessions: withProgramDays(sessions, programs), availabilityRules: week.rules };
}

function soloSlot({ chance }: Scene, taken: readonly number[]): WeeklySlot {
  const weekday = chance.pick([0, 1, 2, 3, 4, 5, 6].filter((day) => !taken.includes(day)));
  return { weekday, time: chance.pick(SOLO_TIMES) };
}

/** Two weeks in every year, never the last ones. */
function holidays({ chance }: Scene): (offset: number) => boolean {
  const back = chance.between(25, 340);
  return (offset) => -offset >= back && (-offset - back) % 365 < 14;
}

function daysOf(scene: Scene, { members, weekday, isSolo }: Habit): number[] {
  const { from, until } = inTurn(members, 0);
  const last = isSolo ? Math.min(until, -1) : until;
  const offsets: number[] = [];
  for (let offset = from + ((weekday - weekdayOf(scene.day(from)) + 7) % 7); offset <= last; offset += 7) {
    offsets.push(offset);
  }
  return offsets;
}

/** The surplus goes out of the past; today's sessions go last. */
function missSome({ chance }: Scene, visits: readonly Visit[], surplus: number): readonly Visit[] {
  const dearness = ({ offset }: Visit) => (offset < 0 ? 0 : offset > 0 ? 1 : 2);
  let left = surplus;
  return chance
    .shuffled(visits)
    .sort((a, b) => dearness(a) - dearness(b))
    .filter(({ habit }) => {
      if (habit.members.length > left) return true;
      left -= habit.members.length;
      return false;
    });
}

function sessionsOf(scene: Scene, visit: Visit): Session[] {
  const { chance } = scene;
  const { members, time, durationHours, seriesId } = visit.habit;
  const status = outcome(scene, visit);
  return members.map(({ card }) =>
    defined({
      id: chance.id('se'),
      clientId: card.id,
      programId: card.programId,
      dayId: null,
      date: scene.day(visit.offset),
      time,
      status,
      comment: status === 'done' && chance.happens(0.06) ? chance.pick(COMMENTS) : '',
      sessionType: null,
      completedExerciseIds: [],
      recurrenceGroupId: visit.offset >= 0 ? seriesId : undefined,
      durationHours,
    }),
  );
}

function outcome({ chance, time }: Scene, { habit, offset }: Visit): SessionStatus {
  if (habit.isSolo) return 'solo';
  if (offset > 0) return 'planned';
  if (offset === 0) {
    const end = timeToMinutes(habit.time) + sessionUnits(defined({ durationHours: habit.durationHours })) * 60;
    return end <= timeToMinutes(time) ? 'done' : 'planned';
  }
  if (chance.happens(0.06)) return 'cancelled';
  return chance.happens(0.015) ? 'no_show' : 'done';
}

/** A client goes through the days of his program in turn; a missed day comes again. */
function withProgramDays(sessions: readonly Session[], programs: readonly Program[]): Session[] {
  const turns = new Map<string, number>();
  return sessions.map((session) => {
    const program = byId(programs).get(session.programId ?? '');
    const turn = turns.get(session.clientId) ?? 0;
    if (session.status !== 'cancelled' && session.status !== 'no_show') turns.set(session.clientId, turn + 1);
    return program ? { ...session, dayId: inTurn(program.days, turn).id } : session;
  });
}
