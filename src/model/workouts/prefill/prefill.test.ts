/*
 * Pins down how today's plan comes about, from the program entry through history, overrides and
 * advice to the repair of sessions begun without a plan. Most cases build a state out of past
 * trainings, run one prefill function for a session of today, and compare the sets as short text
 * such as «60 × 9, 60 × 9». The advice cases call the adjustment and the hint with the same input,
 * so the two are held to the same change.
 */
import { describe, expect, test } from 'vitest';
import { BUILTIN_EXERCISES } from '@/model/exercises/builtinExercises';
import type { ProgramExercise } from '@/model/records/program';
import type { PlannedSet } from '@/model/records/setPlan';
import type { SessionExerciseOverride, WorkoutSet } from '@/model/records/workout';
import { anEntry, anExecution, aSession, aSet, aState } from '@/model/testing/samples';
import { afterTrainings, TODAY } from '@/model/testing/trainings';
import type { ExerciseAdvice } from '@/model/workouts/advice/exerciseAdvice';
import { formatSetText } from '@/model/workouts/sets/setTexts';
import { adjustPlanByAdvice, countPlanHints, planHintText } from './planAdjustment';
import { addedExercisePlan, prefillFromProgramDay, repairSessionPlans } from './planPrefill';

/**
 * The default covers a missing plan: optional chaining then passes undefined, and the result is an
 * empty text rather than an exception.
 */
const text = (sets: readonly PlannedSet[] = []) => sets.map(formatSetText).join(', ');
const dayOf = (...exercises: ProgramExercise[]) => ({ id: 'd1', name: '', exercises });
/**
 * One set with a drop, while the table's entries ask for two sets. This tells the entry's own plan
 * apart from one built out of equal sets.
 */
const plan = { sets: [{ reps: 5, weight: 100, drops: [{ reps: 3 }] }] };
/**
 * Effort 1 at a weight that matches the planned repetitions is what makes the advice raise the
 * load, here from 60 to 62.5.
 */
const easy = { reps: 9, weight: 60, effort: 1 } as const;
const cardio = { exerciseId: 'bi-elliptical' };
const run = { sets: [{ reps: 0, cardio: { durationSec: 1200 } }] };
/**
 * Zero repetitions with a duration: history that has to be read from the cardio values and not
 * from the count.
 */
const timed = { reps: 0, cardio: { durationSec: 50 } };

// The columns are the case, the fields of the entry, the sets of one past training, the override
// for today and the expected text. An override of restSec alone changes neither load nor count, so
// the entry's plan and the advice both stay in force. «8-12» is planned as 10, and words without a
// number as 1.
test.each<[string, Partial<ProgramExercise>, Partial<WorkoutSet>[], Partial<SessionExerciseOverride>, string]>([
  ['its own plan at first', { plan }, [], { restSec: 30 }, '100 × 5 ↘ × 3'],
  ['the history later', { plan }, [{ reps: 9, weight: 60 }], {}, '60 × 9, 60 × 9'],
  ['the middle of the range', { reps: '8-12' }, [], {}, '× 10, × 10'],
  ['one repetition for words', { reps: 'макс.', weight: 5 }, [], {}, '5 × 1, 5 × 1'],
  ['an overridden count drops the own plan', { plan }, [], { sets: 1 }, '× 10'],
  ['advice moves the weight', {}, [easy], { restSec: 30 }, '62,5 × 9, 62,5 × 9'],
  ['no advice over overridden repetitions', {}, [easy], { reps: '9' }, '60 × 9, 60 × 9'],
  ['no advice over an overridden weight', {}, [easy], { weight: 50 }, '50 × 9, 50 × 9'],
  ["an assisted machine keeps last time's help", { exerciseId: 'bi-assisted-dip' }, [easy], {}, '60 × 9, 60 × 9'],
  ["last time's duration", { reps: '30 с' }, [timed], {}, '50 с, 50 с'],
  ['an overridden duration', { reps: '30 с' }, [timed], { reps: '40 с' }, '40 с, 40 с'],
  ['a cardio plan that was ticked off without values', { ...cardio, plan: run }, [{ reps: 0 }], {}, '20 мин'],
  ['cardio of which nothing is known', { ...cardio, reps: '20 мин' }, [{ reps: 0 }], {}, 'кардио, кардио'],
  ["last time's cardio", { ...cardio, plan: run }, [timed], {}, '50 с, 50 с'],
  ['repetitions in place of a duration', { reps: '30 с' }, [timed], { reps: '12' }, '× 12, × 12'],
])('prefill: %s', (_, fields, sets, override, expected) => {
  // Two sets unless the case says otherwise, hence the doubled texts in the table.
  const entry = anEntry({ sets: 2, ...fields });
  // The past training is recorded under the entry's own exercise, so that it counts as its
  // history. The override is bound to today's session and to the entry id pe1; an empty one must
  // behave like none.
  const state = {
    ...afterTrainings({ sets, execution: { exerciseId: entry.exerciseId } }),
    exercises: BUILTIN_EXERCISES,
    sessionExerciseOverrides: [{ sessionId: 'today', programExerciseId: 'pe1', ...override }],
  };
  expect(text(prefillFromProgramDay(state, TODAY, dayOf(entry))[0]?.plan.sets)).toBe(expected);
});

// The columns are the advice, the last set, the adjusted plan and the hint. The last set has 10
// repetitions unless stated. In the second row −2.5 takes a set of 2 below zero, and it ends up
// shown without a weight. The last two rows have no change: the same weight as last time, and a
// kept load even though the suggested weight differs.
test.each<[Partial<ExerciseAdvice>, Partial<WorkoutSet>, string, string | null]>([
  [
    { kind: 'increase', suggestedWeight: 82.5 },
    { weight: 80, effort: 1 },
    '82,5 × 10, 4,5 × 2, × 5',
    '↑ +2,5 кг: в прошлый раз 80 × 10 — легко',
  ],
  [
    { kind: 'reduce', suggestedWeight: 13.6 },
    { weight: 16.1, effort: 3 },
    '77,5 × 10, × 2, × 5',
    '↓ −2,5 кг: в прошлый раз 16,1 × 10 — на пределе',
  ],
  [{ kind: 'adjustReps' }, { reps: 12 }, '80 × 8, 2 × 1, × 3', '↓ −2 повт.: в прошлый раз 12 повт.. Причина.'],
  [{ kind: 'increase', suggestedWeight: 80 }, { weight: 80 }, '80 × 10, 2 × 2, × 5', null],
  [{ kind: 'keep', suggestedWeight: 82.5 }, { weight: 80, effort: 1 }, '80 × 10, 2 × 2, × 5', null],
])('the advice %j after %j', (fields, last, sets, hint) => {
  // Starts from 'keep', so a row has to name the kind of advice that causes a change.
  const advice = { kind: 'keep' as const, suggestedReps: 10, explanation: 'Причина.', ...fields };
  // Three unlike sets, the last without weight, show that each moves from its own value and that a
  // missing weight stays missing.
  const planned = { sets: [{ reps: 10, weight: 80 }, { reps: 2, weight: 2 }, { reps: 5 }] };
  expect(text(adjustPlanByAdvice(planned, advice, aSet(last)).sets)).toBe(sets);
  expect(planHintText(advice, aSet(last))).toBe(hint);
});

// The trainings are listed oldest first and the newest has 9 repetitions in all rows but the
// second. If its weight is missing, the share of workouts with weight decides: 1 of 3 is too few,
// 3 of 5 is enough. At 1 of 2 the oldest workout breaks the tie, so 60 is taken over.
test.each<[string, PlannedSet[], string]>([
  ['was tried once', [{ reps: 10 }, { reps: 3, weight: 5 }, { reps: 9 }], '× 9'],
  ['is new', [{ reps: 10 }, { reps: 3, weight: 5 }], '5 × 3'],
  ['was once not written', [{ reps: 10, weight: 60 }, { reps: 9 }], '60 × 9'],
  ['is usual', [{ reps: 10 }, ...Array(3).fill({ reps: 10, weight: 60 }), { reps: 9 }], '60 × 9'],
  ['was a slip in the first workout', [{ reps: 10, weight: 1 }, { reps: 10 }, { reps: 9 }], '× 9'],
])('a weight that %s', (_, done, expected) => {
  // Each set becomes a training of its own, because the rule counts workouts and not sets.
  const state = afterTrainings(...done.map((set) => ({ sets: [set] })));
  expect(text(prefillFromProgramDay(state, TODAY, dayOf(anEntry({ sets: 1 })))[0]?.plan.sets)).toBe(expected);
});

test('an entry does not inherit the load of the exercise that stood in for it', () => {
  // Both trainings belong to entry pe1, but the second was done as a leg press. History is looked
  // up by the entry's exercise, so the older 40 × 8 is found and 120 × 15 is passed over.
  const state = afterTrainings(
    { sets: [{ reps: 8, weight: 40 }], execution: { programExerciseId: 'pe1' } },
    { sets: [{ reps: 15, weight: 120 }], execution: { programExerciseId: 'pe1', exerciseId: 'leg-press' } },
  );
  expect(text(prefillFromProgramDay(state, TODAY, dayOf(anEntry({ sets: 1 })))[0]?.plan.sets)).toBe('40 × 8');
});

test('an added exercise repeats last time set by set, as advised', () => {
  const state = afterTrainings({ sets: [{ weight: 50 }, { weight: 60, effort: 1 }] });
  // The advice compares with the last set, 60, and suggests 62.5. The same +2.5 goes to the first
  // set, which keeps the step between the two.
  expect(text(addedExercisePlan(state, { ...TODAY, exerciseId: 'e1' }, false).sets)).toBe('52,5 × 10, 62,5 × 10');
  expect(text(addedExercisePlan(state, { ...TODAY, exerciseId: 'e2' }, false).sets)).toBe('× 10, × 10, × 10');
  // Only e1 has a last set to compare with; e2 has no history and therefore no hint.
  expect(countPlanHints(state, TODAY, ['e1', 'e2'])).toBe(1);
});

describe('repair', () => {
  const session = { sessionId: 'se1', clientId: 'c1' };
  const day = dayOf(anEntry({ sets: 1 }), anEntry({ id: 'pe2', exerciseId: 'e2' }));
  // Three rows that cover two set indexes, on an execution recorded by the client: the session has
  // sets but counts as not planned.
  const marked = aState({
    exerciseExecutions: [anExecution({ recordedBy: 'client' })],
    workoutSets: [aSet({ recordedBy: 'client' }), aSet({ recordedBy: 'client', setIndex: 1 }), aSet()],
  });

  test('plans as many sets as were done, and adds the missing exercises', () => {
    // ee1 gets two sets although the entry asks for one, since two were done. Nothing was begun
    // for pe2, so it is to be added.
    expect(repairSessionPlans(marked, session, day)).toMatchObject({
      add: [{ programExerciseId: 'pe2' }],
      update: [{ executionId: 'ee1', plan: { sets: [{ reps: 10 }, { reps: 10 }] } }],
    });
  });

  // The last column holds the additional updates expected. A replaced or removed exercise is left
  // out of the match, so pe2 is added beside the client's row. A row with merely more sets is
  // matched, and its four sets set the length of the plan.
  test.each([
    ['replaced', { exerciseId: 'e9', substitutedForExerciseId: 'e2', plan }, {}],
    ['taken out', { exerciseId: 'e2', skippedReason: 'client' }, {}],
    ['given more sets', { exerciseId: 'e2', plan: { sets: Array(4).fill({ reps: 10 }) } }, { ee2: 4 }],
  ])('an exercise that the client has %s is planned all the same', (_, fields, updated) => {
    const edit = anExecution({ id: 'ee2', programExerciseId: 'pe2', recordedBy: 'client', ...fields });
    const edited = { ...marked, exerciseExecutions: [...marked.exerciseExecutions, edit] };
    const { add, update } = repairSessionPlans(edited, session, day);
    const sets = update.map(({ executionId, plan }) => [executionId, plan.sets.length]);
    // ee1 is updated in each case, whatever happened to the other exercise.
    expect(Object.fromEntries(sets)).toEqual({ ee1: 2, ...updated });
    expect(add.map(({ programExerciseId }) => programExerciseId)).toEqual('ee2' in updated ? [] : ['pe2']);
  });

  test('what the client did alone is not taken for the plan', () => {
    // A solo session counts as held, so its 90 × 5 would pass for history if the session were not
    // taken out of its own past.
    const solo = { ...marked, sessions: [aSession({ status: 'solo' })], workoutSets: [aSet({ reps: 5, weight: 90 })] };
    expect(repairSessionPlans(solo, session, day).update).toEqual([
      { executionId: 'ee1', plan: { sets: [{ reps: 10 }] } },
    ]);
  });

  // The two ways out of the repair: no sets at all, or an execution that already carries a plan
  // not recorded by the client.
  test.each([{ workoutSets: [] }, { exerciseExecutions: [anExecution({ plan })] }])('leaves alone %j', (change) => {
    expect(repairSessionPlans({ ...marked, ...change }, session, day)).toEqual({ add: [], update: [] });
  });
});
