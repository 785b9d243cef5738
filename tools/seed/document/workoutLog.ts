/*
 * Fills held sessions with exercises and sets until the number asked for is used up. Sessions must
 * come oldest first and already have their program day, because the latest are chosen and the day
 * supplies the exercises. For each one a quota is worked out and shared among the exercises, and
 * the client's form on that date turns the program's figures into weights and repetitions. The
 * sessions are returned as a new list with the completed exercises filled in.
 */
import { clamp } from '@/core/arithmetic';
import { daysBetween } from '@/core/dates/localDate';
import { localDateTime } from '@/core/dates/timeOfDay';
import { ASSISTED_EXERCISE_IDS } from '@/model/progress/assistedExercises';
import type { AppState } from '@/model/records/appState';
import type { ProgramExercise } from '@/model/records/program';
import type { Session } from '@/model/records/session';
import type { ExerciseExecution, OrderKey, WorkoutSet } from '@/model/records/workout';
import { byId } from '@/model/slices/sliceIndex';
import { executionOrderKey, joinSupersetKey } from '@/model/workouts/order/orderKeys';
import type { Chance } from './chance';
import type { Person } from './people';
import type { Scene } from './scene';

type WorkoutLog = Pick<AppState, 'sessions' | 'exerciseExecutions' | 'workoutSets' | 'sessionExerciseOrders'>;

/** How a client stands on the day of a workout. */
interface Form {
  /**
   * The person's fixed factor; progress over time is kept apart in growth.
   */
  readonly strength: number;
  /** From 0 on his first day towards 1, fast at first. */
  readonly growth: number;
  /** Repetitions climb through their range for four weeks, then begin again. */
  readonly wave: number;
}

/**
 * Decides how many sessions are logged, not how many sets each must have: the quota may round to
 * 14.
 */
const FEWEST_SETS = 15;
const MOST_SETS = 32;
const SET_NOTES = ['Последний повтор с помощью', 'Колени уходят внутрь', 'Можно прибавлять', 'Медленнее вниз'];

/** The sets asked for are spread over the held sessions; when they are too few for all, over the latest ones. */
export function workoutLog(scene: Scene, persons: readonly Person[], state: AppState): WorkoutLog {
  const { chance, size } = scene;
  // Sessions know only the client's id, while strength and joining date sit on the person.
  const personsById = new Map(persons.map((person) => [person.card.id, person]));
  const days = byId(state.programs.flatMap((program) => program.days));
  const isCardio = ({ exerciseId }: ProgramExercise) => byId(state.exercises).get(exerciseId)?.kind === 'cardio';
  const held = state.sessions.filter(({ status }) => status === 'done' || status === 'solo');
  // For 100 sets, 100 / 15 rounds up to 7, so the last seven held sessions are logged.
  const logged = held.slice(Math.max(0, held.length - Math.ceil(size.sets / FEWEST_SETS)));

  const exerciseExecutions: ExerciseExecution[] = [];
  const workoutSets: WorkoutSet[] = [];
  const sessionExerciseOrders: Record<string, readonly OrderKey[]> = {};
  // Keyed by the session object itself, so the final pass must go over the same objects of
  // state.sessions, not copies.
  const completed = new Map<Session, readonly string[]>();

  logged.forEach((session, index) => {
    const person = personsById.get(session.clientId);
    const entries = days.get(session.dayId ?? '')?.exercises;
    if (!person || !entries) return;
    const form = formOf(person, session);
    // Recomputed from what is left, so rounding and skipped sessions even out: 100 sets over seven
    // sessions go 14, 14, 14, 15, 14, 15, 14. The upper limit wins over the total asked for.
    const quota = Math.min(MOST_SETS, Math.round((size.sets - workoutSets.length) / (logged.length - index)));
    const counts = shareOut(quota, entries.map(isCardio));
    // Exercises that got no set are dropped. They can only be at the end, because sets are dealt
    // from the front, so positions in done still match those in counts.
    const done = entries.filter((_, place) => counts[place]);
    const start = localDateTime(session.date, session.time).getTime();
    let passed = 0;

    const keys = done.map((entry, exerciseIndex) => {
      const { exerciseId } = entry;
      const id = chance.id('ee');
      const sessionId = session.id;
      exerciseExecutions.push({
        id,
        sessionId,
        exerciseId,
        exerciseIndex,
        programExerciseId: entry.id,
        activeInWorkout: true,
      });
      const count = counts[exerciseIndex] ?? 0;
      for (let setIndex = 0; setIndex < count; setIndex++) {
        // Spreads the sets evenly over 55 minutes, counting on across exercises: with a quota of
        // 22 one ends every 150 seconds.
        const completedAt = new Date(start + Math.round((++passed * 3300) / quota) * 1000).toISOString();
        const base = { id: chance.id('ws'), sessionId, exerciseId, setIndex, completedAt };
        workoutSets.push(isCardio(entry) ? cardioSet(base, form) : strengthSet(chance, base, entry, form, count));
      }
      return executionOrderKey(id);
    });
    completed.set(
      session,
      done.map(({ id }) => id),
    );
    // Joins the fourth and fifth exercises into a superset, hence the need for more than four. Six
    // keys become five entries.
    if (keys.length > 4 && chance.happens(0.3)) {
      sessionExerciseOrders[session.id] = [...keys.slice(0, 3), joinSupersetKey(keys.slice(3, 5)), ...keys.slice(5)];
    }
  });

  const sessions = state.sessions.map((session) => {
    const completedExerciseIds = completed.get(session);
    return completedExerciseIds ? { ...session, completedExerciseIds } : session;
  });
  return { sessions, exerciseExecutions, workoutSets, sessionExerciseOrders };
}

/** One set to each exercise in turn; cardio is done once. */
function shareOut(sets: number, isCardio: readonly boolean[]): number[] {
  const counts = isCardio.map(() => 0);
  for (let turn = 0, left = sets; left > 0; turn++) {
    const place = turn % counts.length;
    // Cardio takes part in the first round only, and a skipped turn uses up no set. Six sets for
    // two strength exercises and one cardio end as 3, 2, 1. Sets beyond the first round need a
    // strength exercise to go to.
    if (isCardio[place] && turn >= counts.length) continue;
    counts[place] = (counts[place] ?? 0) + 1;
    left--;
  }
  return counts;
}

function formOf({ card, strength }: Person, { date }: Session): Form {
  // Growth moves in blocks of four weeks while the wave climbs within the block. Week 9 counts as
  // 8 for growth, about 0.125, and has a wave of 1/3.
  const weeks = Math.floor(daysBetween(card.joinedAt, date) / 7);
  return { strength, growth: 1 - Math.exp(-(weeks - (weeks % 4)) / 60), wave: (weeks % 4) / 3 };
}

type SetBase = Pick<WorkoutSet, 'id' | 'sessionId' | 'exerciseId' | 'setIndex' | 'completedAt'>;

function cardioSet(base: SetBase, { growth }: Form): WorkoutSet {
  // Runs from 10 minutes and 1.4 km towards 20 minutes and 3.6 km; a growth of 0.5 gives 15
  // minutes and 2.5 km.
  const cardio = { durationSec: 600 + Math.round(growth * 10) * 60, distanceKm: Math.round(14 + growth * 22) / 10 };
  return { ...base, reps: 0, effort: 2, techniqueStatus: 'good', completionStatus: 'completed', cardio };
}

function strengthSet(chance: Chance, base: SetBase, entry: ProgramExercise, form: Form, count: number): WorkoutSet {
  // "8-10" gives 8 and 10; a single "12" serves as both ends, so the wave has no effect on it.
  const [least = 10, most = least] = entry.reps.split('-').map(Number);
  const weight = workingWeight(entry, form);
  // Without a weight to increase, progress shows as up to five more repetitions.
  const plannedReps = Math.round(least + (most - least) * form.wave + (weight ? 0 : form.growth * 5));
  // Only the last set of an exercise can be hard; it may fall up to two repetitions short of the
  // plan.
  const isHard = base.setIndex === count - 1 && chance.happens(0.45);
  const set: WorkoutSet = {
    id: base.id,
    sessionId: base.sessionId,
    exerciseId: base.exerciseId,
    setIndex: base.setIndex,
    completedAt: base.completedAt,
    reps: plannedReps - (isHard ? chance.between(0, 2) : 0),
    effort: isHard ? 3 : base.setIndex === 0 && chance.happens(0.4) ? 1 : 2,
    techniqueStatus: isHard && chance.happens(0.08) ? 'issue' : 'good',
    completionStatus: 'completed',
    restActual: entry.restSec + chance.between(-15, 30),
    plannedReps,
    ...(weight && { weight, plannedWeight: weight }),
  };
  return chance.happens(0.004) ? { ...set, note: chance.pick(SET_NOTES) } : set;
}

function workingWeight({ exerciseId, weight }: ProgramExercise, { strength, growth }: Form): number | undefined {
  if (weight === undefined) return undefined;
  // On an assisted machine the weight is help, so it shrinks with growth: 40 at a growth of 0.5
  // gives 24, rounded to 25. Elsewhere 60 at strength 1 rises to 81, rounded to 80.
  const exact = ASSISTED_EXERCISE_IDS.has(exerciseId)
    ? weight * (1 - growth * 0.8)
    : weight * strength * (1 + growth * 0.7);
  // The step follows the program's weight, not the result, so an exercise keeps one step
  // throughout.
  const step = weight <= 20 ? 1 : 2.5;
  // The lower limit of one step keeps the result above zero, which strengthSet would take for no
  // weight at all.
  return clamp(Math.round(exact / step) * step, step, 400);
}
