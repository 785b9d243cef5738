/*
 * Pins down how the console of a running workout picks the next set, which numbers it offers and
 * what an edit does to plan, sets and exercises. The order cases send sample executions and sets
 * through buildConsoleRows, and the rows then answer for target, rest or remaining sets. The
 * number cases feed plans and done sets straight to the functions that offer or save values.
 * Samples share a default session and exercise, so a case names what it varies.
 */
import { describe, expect, it } from 'vitest';
import type { PlannedSet } from '@/model/records/setPlan';
import type { ExerciseExecution, WorkoutSet } from '@/model/records/workout';
import { anExecution, aSet } from '@/model/testing/samples';
import { setTileStates } from '@/model/workouts/marks/setTiles';
import { pickWorkoutExercise } from '@/model/workouts/session/pickWorkoutExercise';
import { finalPlaces, nextSetIndex } from '@/model/workouts/session/sessionSets';
import { planOfSets } from '@/model/workouts/sets/normalizePlan';
import { applyVoicePhraseToPlan } from '@/model/workouts/voice/voiceSetPhrase';
import { changedByCoach, conductedExecutions, exercisesRemovedByClient } from './coachExecutions';
import {
  editedSetPatch,
  loggedSetValues,
  momentOfForgottenSet,
  moveLaterSets,
  planWithOneMoreSet,
  saveIntoPlan,
} from './consoleEdits';
import {
  buildConsoleRows,
  exerciseCountText,
  nextPosition,
  nextSetInitialValues,
  planAsOffered,
  remainingPlannedSets,
} from './consoleRows';
import {
  isAddedExerciseAhead,
  nextConsoleTarget,
  requestAfterDelete,
  resolveConsoleRequest,
  shouldStartRest,
} from './consoleTarget';

/**
 * The id doubles as the exercise id, so targets, which name an execution, and sets, which name an
 * exercise, can be compared by the same letter.
 */
const planned = (id: string, count: number, more: Partial<ExerciseExecution> = {}) =>
  anExecution({ id, exerciseId: id, plan: { sets: Array(count).fill({ reps: 10, weight: 50 }) }, ...more });
const PLANK = { reps: 0, cardio: { durationSec: 45 } };

it('what the client has removed asks for nothing, until a set of it is done after all', () => {
  const executions = [planned('A', 2), planned('B', 3)];
  // The removal is a row of its own with another id; it reaches the coach's row through the shared
  // exerciseId A.
  const removal = anExecution({ id: 'C', exerciseId: 'A', recordedBy: 'client', skippedReason: 'client' });
  const rowsWith = (sets: readonly WorkoutSet[]) =>
    buildConsoleRows(executions, sets, undefined, exercisesRemovedByClient([...executions, removal]));
  const rows = rowsWith([]);
  expect(rows.map(exerciseCountText)).toEqual(['убрал клиент', '']);
  // A has two open sets but counts as finished, so 0 + 3 remain. One done set of A lifts the
  // removal: 1 + 3 = 4.
  expect([remainingPlannedSets(rows), nextConsoleTarget(rows, [], [])?.executionId]).toEqual([3, 'B']);
  expect(remainingPlannedSets(rowsWith([aSet({ exerciseId: 'A' })]))).toBe(4);
});

describe('the order of a workout', () => {
  it('goes through a superset in turns, resting after each round, and then on in the list', () => {
    const executions = [planned('A', 3), planned('B', 2), planned('C', 1)];
    const groups = [[0, 1]];
    const sets: WorkoutSet[] = [];
    const rows = () => buildConsoleRows(executions, sets);
    const steps: string[] = [];
    for (
      let target = nextConsoleTarget(rows(), sets, groups);
      target;
      target = nextConsoleTarget(rows(), sets, groups)
    ) {
      const { executionId, index } = target;
      // The set goes in before the rest is asked for, so that shouldStartRest is given rows with
      // that set done. Rising minutes keep it clear which set was the latest.
      sets.push(aSet({ exerciseId: executionId, setIndex: index, completedAt: `2026-03-05T09:1${sets.length}:00Z` }));
      steps.push(
        `${executionId}${index + 1}${shouldStartRest(rows(), sets, groups, executionId, index) ? ' rest' : ''}`,
      );
    }
    // B has two sets, so A3 closes the third round alone and rests at once.
    expect(steps).toEqual(['A1', 'B1 rest', 'A2', 'B2 rest', 'A3 rest', 'C1 rest']);
  });

  it('finishes a superset before it turns back to an exercise above it', () => {
    const executions = [planned('above', 2), planned('A', 1), planned('B', 1)];
    const sets = [aSet({ exerciseId: 'A' })];
    const groups = [[1, 2]];
    // The exercise above still has two open sets, yet B comes first, since its partner A was done
    // last.
    expect(nextConsoleTarget(buildConsoleRows(executions, sets), sets, groups)?.executionId).toBe('B');
    const both = [...sets, aSet({ exerciseId: 'B', completedAt: '2026-03-05T23:00:00Z' })];
    expect(nextConsoleTarget(buildConsoleRows(executions, both), both, groups)?.executionId).toBe('above');
  });

  it('stays with the exercise of the latest set, and offers to plan one that was added meanwhile', () => {
    const executions = [planned('A', 2), planned('B', 2), planned('C', 2, { addedDuringWorkout: true })];
    const sets = [aSet({ exerciseId: 'B' })];
    const rows = buildConsoleRows(executions, sets);
    expect(nextConsoleTarget(rows, sets, [])).toEqual({ executionId: 'B', index: 1 });
    expect(isAddedExerciseAhead(rows, 'C', [])).toBe(true);
    expect(isAddedExerciseAhead(rows, 'C', [[1, 2]])).toBe(false);
  });

  it.each([
    ['the next set', {}, null],
    ['a set that was ahead', { planIndex: 0 }, null],
    ['one more set than planned', { planIndex: 1 }, { executionId: 'A', index: 1 }],
  ])('once all sets are done, a request for %s leads to %s', (_, request, target) => {
    const rows = buildConsoleRows([planned('A', 1)], [aSet({ exerciseId: 'A' })]);
    expect(resolveConsoleRequest(rows, { executionId: 'A', ...request })).toEqual(target);
  });

  it('keeps the rows that a mark does not touch', () => {
    const executions = [planned('A', 2), planned('B', 2)];
    const [, before] = buildConsoleRows(executions, []);
    // toBe compares identity: B gets the same execution object and no sets in both calls, so the
    // memoized row has to come back.
    expect(buildConsoleRows(executions, [aSet({ exerciseId: 'A' })])[1]).toBe(before);
  });

  it.each([
    [3, 0, 0, { planIndex: 0 }],
    [3, 1, 0, { planIndex: 0 }],
    [3, 1, 1, { setId: 'ws0' }],
    [1, 0, 0, {}],
  ])('of %i planned and %i done, deleting tile %i leads to %o', (count, done, position, request) => {
    const sets = Array.from({ length: done }, (_, setIndex) =>
      aSet({ id: `ws${setIndex}`, exerciseId: 'A', setIndex }),
    );
    // The row is the state before the deletion. Deleting a done tile reopens its place, a planned
    // tile behind a done one leads back to that set, and the sole planned tile leaves no place to
    // name.
    const [row] = buildConsoleRows([planned('A', count)], sets);
    expect(row && requestAfterDelete(row, position)).toEqual({ executionId: 'A', ...request });
  });
});

// Columns are the plan, the done sets, carry and the expected offer; a done set without reps has
// 10. The shift is lifted minus planned: 55 for 50 turns the next 60 into 65, and 5 for 20 takes
// 15 from 10, which leaves no weight. With carry, an equal plan repeats the done set whole: 10 ×
// 55 replaces 8 × 50. In the twice-heavier case the second set had no planned weight, so the shift
// is 42.5 − 0 and the third set gets 42.5.
it.each<[string, PlannedSet[], Partial<WorkoutSet>[], boolean, PlannedSet]>([
  [
    'heavier than planned',
    [
      { reps: 10, weight: 50 },
      { reps: 8, weight: 60 },
    ],
    [{ weight: 55 }],
    false,
    { reps: 8, weight: 65 },
  ],
  [
    'carried to the same again',
    Array(2).fill({ reps: 8, weight: 50 }),
    [{ weight: 55 }],
    true,
    { reps: 10, weight: 55 },
  ],
  [
    'carried to other numbers',
    [
      { reps: 12, weight: 20 },
      { reps: 8, weight: 50 },
    ],
    [{ weight: 25 }],
    true,
    { reps: 8, weight: 55 },
  ],
  [
    'carried after a first one that was left out',
    [
      { reps: 6, weight: 100 },
      { reps: 8, weight: 90 },
    ],
    [{ reps: 8, weight: 90 }],
    true,
    { reps: 8, weight: 90 },
  ],
  [
    'shifted to nothing',
    [
      { reps: 10, weight: 20 },
      { reps: 8, weight: 10 },
    ],
    [{ weight: 5 }],
    false,
    { reps: 8 },
  ],
  [
    'timed, with more weight',
    [
      { ...PLANK, weight: 15 },
      { ...PLANK, weight: 15 },
    ],
    [{ ...PLANK, weight: 20 }],
    false,
    { ...PLANK, weight: 20 },
  ],
  [
    'with the first weight, before a number written ahead',
    [{ reps: 10 }, { reps: 10, weight: 42.5 }],
    [{ weight: 40 }],
    false,
    { reps: 10, weight: 42.5 },
  ],
  [
    'heavier than planned, before one without a weight',
    [{ reps: 12, weight: 120 }, { reps: 12 }],
    [{ weight: 121 }],
    false,
    { reps: 12 },
  ],
  [
    'heavier than planned, twice, though only the first had a weight',
    [{ reps: 10, weight: 40 }, { reps: 10 }, { reps: 10 }],
    [{ weight: 42.5 }, { setIndex: 1, weight: 42.5 }],
    false,
    { reps: 10, weight: 42.5 },
  ],
  ['timed as planned, before repetitions', [PLANK, { reps: 10 }], [PLANK], false, { reps: 10 }],
  ['timed though planned in repetitions', [{ reps: 10 }, { reps: 10 }], [PLANK], false, PLANK],
  ['beyond the plan', [], [{ reps: 7 }, { setIndex: 1, completionStatus: 'skipped' }], false, { reps: 7 }],
  ['with nothing to go by', [], [], false, { reps: 10 }],
])('the next set after one %s', (_, sets, done, carry, values) => {
  // The number of done sets is the place asked for, as the samples leave no gap. Strict equality
  // also rejects a weight key that holds undefined, so a dropped weight must be absent.
  expect(
    nextSetInitialValues(
      { sets },
      done.map((set) => aSet(set)),
      done.length,
      carry,
    ),
  ).toStrictEqual(values);
});

// The plan has to be brought up to the offered numbers before writing. With 51 done for 50 it
// becomes 51, 51, 51, and 52 is written at place 1; the next offer finds no shift and returns 52.
// Written into the old plan, the shift of 1 kg would apply again and give 53.
it.each<[string, PlannedSet[] | undefined, Partial<WorkoutSet>[], PlannedSet, PlannedSet[]]>([
  [
    'after a heavier set',
    Array(3).fill({ reps: 10, weight: 50 }),
    [{ weight: 51 }],
    { reps: 10, weight: 52 },
    [
      { reps: 10, weight: 52 },
      { reps: 10, weight: 51 },
    ],
  ],
  [
    'after a set so light that nothing is left for the others',
    [{ reps: 10, weight: 20 }, ...Array(2).fill({ reps: 8, weight: 10 })],
    [{ weight: 5 }],
    { reps: 8, weight: 3 },
    [{ reps: 8, weight: 3 }, { reps: 8 }],
  ],
  ['without a plan', undefined, [{ weight: 50 }, { weight: 55 }], { reps: 10, weight: 40 }, [{ reps: 10, weight: 40 }]],
  [
    'back in repetitions after a set by the clock',
    Array(3).fill({ reps: 10 }),
    [PLANK],
    { reps: 9 },
    [{ reps: 9 }, { reps: 9 }],
  ],
])('a number that is saved %s is offered as it was saved', (_, plan, done, saved, offered) => {
  const sets = done.map((set, setIndex) => aSet({ id: `ws${setIndex}`, setIndex, ...set }));
  const execution = anExecution(plan && { plan: { sets: plan } });
  const next = saveIntoPlan(planAsOffered(execution, sets, sets.length), sets.length, saved);
  expect(next.sets.slice(sets.length).map((_, at) => nextSetInitialValues(next, sets, sets.length + at))).toEqual(
    offered,
  );
});

// The 5 kg step keeps the planned repetitions where sets differ: after 85 × 8 the planned 80 × 7
// becomes 85 × 7. Where the plan repeats itself, the set before is taken over whole, so 85 × 8
// said for the second set makes the third 85 × 8 as well.
it.each([
  ['the first set', 0, { reps: 8, weight: 85 }, ['85 × 8', '85 × 7', '85 × 7']],
  ['the second set', 1, { reps: 8, weight: 85 }, ['80 × 8', '85 × 8', '85 × 8']],
  ['three sets', 0, { reps: 8, weight: 85, sets: 3 }, ['85 × 8', '85 × 8', '85 × 8']],
])('in an exercise added during the workout, a number said for %s moves the later ones', (_, place, phrase, texts) => {
  const offered = { sets: [8, 7, 7].map((reps) => ({ reps, weight: 80 })) };
  const written = applyVoicePhraseToPlan(offered, place, phrase, { reps: 8 });
  // moveLaterSets tells untouched places by object identity with the offered plan; sets that the
  // phrase itself wrote are other objects and stay as they are.
  expect(moveLaterSets(written, place, offered).sets.map((set) => `${set.weight} × ${set.reps}`)).toEqual(texts);
});

it('in an exercise added during the workout, whoever leaves a warm-up set out is offered no step from it', () => {
  const plan = { sets: [20, 40, 60, 60].map((weight) => ({ reps: 8, weight })) };
  // 40 is nearer to the second planned weight than to 20, so the second set repeats it and the
  // rest follow the plan. A step of 20 from the warm-up would have offered 60, 80, 80.
  const { sets } = planAsOffered(anExecution({ plan, addedDuringWorkout: true }), [aSet({ reps: 8, weight: 40 })]);
  expect(sets.map(({ weight }) => weight)).toEqual([40, 40, 60, 60]);
});

// Without carry, the plan itself must look like a warm-up: the next weight at least 1.4 times the
// first, and the one after it no higher. Then 61 against 60 moves the rest by 1. In the pyramid 80
// follows 60, so the shift is counted from 40 and is 20. And 60 is less than 1.4 × 50, so 56 for
// 50 adds 6.
it.each([
  ['a warm-up was left out', [20, 60, 60], 60, [60, 60]],
  ['it was, and a kilogram is on top', [20, 60, 60, 40], 61, [61, 61, 41]],
  ['a pyramid was begun a step higher', [40, 60, 80, 100], 60, [80, 100, 120]],
  ['it was just heavier', [50, 60, 60], 56, [66, 66]],
])('the sets after one in which %s', (_, planned, weight, offered) => {
  const plan = { sets: planned.map((kilograms) => ({ reps: 8, weight: kilograms })) };
  const { sets } = planAsOffered(anExecution({ plan }), [aSet({ reps: 8, weight })]);
  expect(sets.map((set) => set.weight)).toEqual([weight, ...offered]);
});

describe('after a deleted set', () => {
  const plan = { sets: [60, 65, 70].map((weight) => ({ reps: 10, weight })) };
  const left = [aSet({ weight: 60 }), aSet({ setIndex: 2, weight: 70 })];

  it('the coach does it again in its old place, with the numbers planned for it', () => {
    const [row] = buildConsoleRows([anExecution({ plan })], left);
    expect(row?.tiles.map(({ status }) => status)).toEqual(['done', 'next', 'done']);
    expect(row && nextPosition(row)).toBe(1);
    // Sets after the asked place have no say: 60 was done as planned, so there is no shift, and 65
    // comes back unchanged.
    expect(nextSetInitialValues(plan, left, 1)).toEqual(plan.sets[1]);
    expect(nextSetIndex(left)).toBe(1);
  });

  it('a superset goes back to it, and rests after it when the round is complete', () => {
    const executions = [planned('A', 3), planned('B', 3)];
    // Each string is taken apart by character: A2 is exercise A at index 2. A1 is the one left
    // out, and the order in the list gives the times.
    const sets = ['A0', 'B0', 'B1', 'A2', 'B2'].map(([exerciseId = '', setIndex], order) =>
      aSet({ exerciseId, setIndex: Number(setIndex), completedAt: `2026-03-05T09:1${order}:00Z` }),
    );
    expect(nextConsoleTarget(buildConsoleRows(executions, sets), sets, [[0, 1]])).toEqual({
      executionId: 'A',
      index: 1,
    });
    const all = [...sets, aSet({ exerciseId: 'A', setIndex: 1, completedAt: '2026-03-05T09:20:00Z' })];
    expect(shouldStartRest(buildConsoleRows(executions, all), all, [[0, 1]], 'A', 1)).toBe(true);
  });

  it('a workout that is over shows what was done without a gap', () => {
    // finalPlaces closes the gap: the set with index 2 moves to the second tile, and the open one
    // goes last.
    const [row] = buildConsoleRows([anExecution({ plan })], left, finalPlaces);
    expect(row?.tiles.map(({ set }) => set?.setIndex)).toEqual([0, 2, undefined]);
  });

  it.each([
    ['is asked for what is still planned', 3, ['coach', 'none', 'coach']],
    ['is asked for nothing when enough is done', 2, ['coach', 'coach']],
  ])('the client %s', (_, planned, states) => {
    expect(setTileStates(left, 'se1', 'e1', planned).map(({ state }) => state)).toEqual(states);
  });
});

it('timed sets survive a plan that is extended and saved', () => {
  // Saving at place 2 without a plan needs two sets before it. They copy the timed values, and
  // planOfSets must keep them although they have 0 repetitions.
  const saved = saveIntoPlan(undefined, 2, PLANK);
  expect(planOfSets(saved.sets).sets).toEqual([PLANK, PLANK, PLANK]);
  expect(planWithOneMoreSet(undefined, [aSet(PLANK), aSet(PLANK)]).sets).toEqual([PLANK, PLANK, PLANK]);
});

it('a switch to time, or back, holds for the sets that follow', () => {
  const loads = { sets: [{ reps: 12 }, { reps: 10 }, { reps: 8 }] };
  const onTime = saveIntoPlan(loads, 1, PLANK);
  expect(onTime.sets).toEqual([{ reps: 12 }, PLANK, PLANK]);
  expect(saveIntoPlan(onTime, 1, { reps: 9 }).sets).toEqual([{ reps: 12 }, { reps: 9 }, { reps: 9 }]);
  // Both sides count repetitions here, so nothing is switched and the third set keeps its 8.
  expect(saveIntoPlan(loads, 1, { reps: 9 }).sets).toEqual([{ reps: 12 }, { reps: 9 }, { reps: 8 }]);
});

it("a client's set becomes the coach's only when he changes it", () => {
  const set = aSet({ weight: 40, drops: [{ reps: 8 }], recordedBy: 'client', restActual: 50 });
  expect(editedSetPatch(set, loggedSetValues(set))).toBeNull();
  // The weight, drops and client mark must be gone as keys, not just undefined; the rest time
  // stays, since the panel doesn't edit it.
  expect(editedSetPatch(set, { reps: 10, effort: 2, techniqueIssue: false })).toStrictEqual(aSet({ restActual: 50 }));
});

// The later time stands first, so the maximum counts, not the order. Microseconds are cut to 123
// ms, and one more gives 124. Without sets the maximum is −Infinity, and the given moment is
// returned.
it.each([
  [['2026-03-05T10:50:00.123456+00:00', '2026-03-05T10:00:00Z'], '2026-03-05T10:50:00.124Z'],
  [[], 'now'],
])('a forgotten set is entered later and counts as the last one of the workout: %j', (times, expected) => {
  const sets = times.map((completedAt) => aSet({ completedAt }));
  expect(momentOfForgottenSet(sets, 'now')).toBe(expected);
});

it("the client's edits of the plan are no exercises, and a row of his can be taken out", () => {
  const byClient = (id: string, exerciseId: string, more = {}) =>
    anExecution({ id, exerciseId, recordedBy: 'client', ...more });
  const added = byClient('added', 'C');
  const others = [planned('A', 2), byClient('more sets', 'A'), byClient('removed', 'B', { skippedReason: 'client' })];
  const shown = (last: ExerciseExecution) => conductedExecutions([...others, last], 'se1').map(({ id }) => id);
  // The client's second row for A gives way to the coach's, the skipped B is dropped, and C stays
  // because the coach has no row for it.
  expect(shown(added)).toEqual(['A', 'added']);
  expect(changedByCoach(others, added, { activeInWorkout: false }).flatMap(shown)).toEqual(['A']);
});

describe("the coach and the client's substitute", () => {
  const own = ['A', 'B'].map((id) => planned(id, 2, { activeInWorkout: true }));
  const choice = anExecution({ id: 'C', exerciseId: 'C', substitutedForExerciseId: 'A', recordedBy: 'client' });
  // Merges the changed rows back by id, since changedByCoach may also return the row of the
  // replaced exercise.
  const change = (rows: readonly ExerciseExecution[], changedId: string, patch: Partial<ExerciseExecution>) => {
    const changed = rows.filter(({ id }) => id === changedId).flatMap((row) => changedByCoach(rows, row, patch));
    return rows.map((row) => changed.find(({ id }) => id === row.id) ?? row);
  };
  const shown = (rows: readonly ExerciseExecution[]) =>
    conductedExecutions(rows, 'se1')
      .map(({ exerciseId }) => exerciseId)
      .sort()
      .join('');

  it('what it replaced stays away when he changes, replaces or removes it', () => {
    // Touching the substitute clears the client's mark, so A is set to inactive and C to active in
    // the same step.
    const exerciseExecutions = change([...own, choice], 'C', { note: 'Легко' });
    expect(shown(exerciseExecutions)).toBe('BC');
    const state = { exerciseExecutions, workoutSets: [], sessionExerciseOrders: {} };
    const next = pickWorkoutExercise(state, anExecution({ id: 'D', exerciseId: 'D' }), 'C');
    expect(shown(next.exerciseExecutions)).toBe('BD');
    expect(shown(change([...own, choice], 'C', { activeInWorkout: false }))).toBe('B');
  });

  it('an exercise that he puts back in its place, or in that of another, is there', () => {
    const undecided = [planned('A', 2), planned('B', 2), choice];
    // The row now holds A, the exercise it stood in for, so its substitute mark is cleared, and A
    // must show up once.
    expect(shown(change(undecided, 'C', { exerciseId: 'A' }))).toBe('AB');
    const withoutChoice = change(undecided, 'C', { activeInWorkout: false });
    // C's own row stays behind as inactive. That makes decidedToBeIn answer true, so the row that
    // takes over exercise C is marked active.
    expect(shown(change(withoutChoice, 'B', { exerciseId: 'C' }))).toBe('C');
  });
});
