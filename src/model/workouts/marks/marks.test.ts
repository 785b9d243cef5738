/*
 * Checks the path of a client's marks: tiles are derived from sets, the next open tile is chosen,
 * a change is built, applied and inverted, and rows fetched from the server are merged in. The
 * fixtures are shared and rely on the defaults of `aSet` and `anExecution`, so a change to those
 * samples alters what the cases mean. Tests derive new rows by spreading and leave the fixtures as
 * they are.
 */
import { describe, expect, test } from 'vitest';
import type { ExerciseExecution, WorkoutSet } from '@/model/records/workout';
import { anExecution, aSet } from '@/model/testing/samples';
import { buildClientMarkedSet } from './clientRows';
import {
  applyClientMarkChange,
  editChange,
  invertMarkChange,
  isMarkChangeHeld,
  type MarkChange,
  markChange,
  unmarkChange,
} from './markChanges';
import { formatMarkedSet, markFailureText, planDifferenceLabel } from './markTexts';
import { countMarkedTiles, nextUnmarkedSet, setTileStates } from './setTiles';
import { replaceSessionSideMarks } from './sideMarks';

const client = { recordedBy: 'client' } as const;
/**
 * Has the same session, exercise and index as a plain `aSet()`, which counts as the coach's, so
 * the two compete for one tile.
 */
const mark = aSet({ id: 'mark', weight: 40, ...client });
const carrier = anExecution({ id: 'carrier', ...client });
const rows = (workoutSets: readonly WorkoutSet[], exerciseExecutions: readonly ExerciseExecution[] = [carrier]) => ({
  workoutSets,
  exerciseExecutions,
});

describe('tiles', () => {
  test("the coach's set wins, and a skipped one is neither marked nor offered", () => {
    // Index 0 holds a set of each side, index 1 a skipped one, index 2 nothing and index 3 the
    // client's. Two tiles therefore count as marked, and the open one is at 2.
    const sets = [mark, aSet(), aSet({ setIndex: 1, completionStatus: 'skipped' }), aSet({ setIndex: 3, ...client })];
    const tiles = setTileStates(sets, 'se1', 'e1', 4);
    expect(tiles.map(({ state }) => state)).toEqual(['coach', 'coach-skipped', 'none', 'client']);
    expect(countMarkedTiles([tiles])).toEqual({ marked: 2, total: 4 });
    expect(nextUnmarkedSet([tiles])).toEqual({ exercise: 0, set: 2 });
  });

  test('two sets to which two devices of the coach gave one number are two, and the next mark takes a free one', () => {
    // Two sets share index 0, so `second` moves from its stored index 1 to place 2. The first open
    // tile is at 3, and a mark with that index fills the fourth tile without hiding another set.
    const sets = [aSet({ weight: 15 }), aSet({ id: 'other', weight: 17 }), aSet({ id: 'second', setIndex: 1 })];
    const tiles = setTileStates(sets, 'se1', 'e1', 4);
    expect(tiles.map(({ setId }) => setId)).toEqual(['ws1', 'other', 'second', null]);
    const all = [...sets, { ...mark, setIndex: nextUnmarkedSet([tiles])?.set ?? 0 }];
    expect(countMarkedTiles([setTileStates(all, 'se1', 'e1', 4)])).toEqual({ marked: 4, total: 4 });
  });

  test('a superset is marked in rounds', () => {
    let sets: WorkoutSet[] = [];
    // Tiles are derived again from the grown list on each call. With 3 and 2 sets in one group,
    // the third round finds only exercise 0 open, which gives `02` last.
    const next = () =>
      nextUnmarkedSet(
        [3, 2].map((count, id) => setTileStates(sets, 'se1', `${id}`, count)),
        [[0, 1]],
      );
    for (let tile = next(); tile; tile = next())
      sets = [...sets, aSet({ exerciseId: `${tile.exercise}`, setIndex: tile.set })];
    expect(sets.map((set) => set.exerciseId + set.setIndex)).toEqual(['00', '10', '01', '11', '02']);
  });

  // The columns are the sets done per exercise, the position of the latest mark and the expected
  // tile. Each exercise has two tiles, and positions 1 and 2 form a superset. In the second row
  // exercise 1 is full, so its partner's set 1 comes next, before the untouched exercise 0.
  test.each([
    ['the exercise that is under way', [1, 0, 0, 1], 3, [3, 1]],
    ['the other member of its superset', [0, 2, 1, 0], 1, [2, 1]],
    ['the first open one, once it is complete', [1, 0, 0, 2], 3, [0, 1]],
    ['the first open one, once it is no longer in the workout', [0, 0, 0, 0], -1, [0, 0]],
  ])('the next mark goes to %s', (_, done, latest, [exercise, set]) => {
    const tiles = done.map((count, id) =>
      setTileStates(
        Array.from({ length: count }, (_, setIndex) => aSet({ exerciseId: `${id}`, setIndex })),
        'se1',
        `${id}`,
        2,
      ),
    );
    expect(nextUnmarkedSet(tiles, [[0], [1, 2], [3]], latest)).toEqual({ exercise, set });
  });
});

describe('changes', () => {
  test('a marked set holds only what was given', () => {
    const set = buildClientMarkedSet(
      mark,
      { reps: 8, weight: null, drops: [] },
      { reps: 10, weight: null },
      mark.completedAt,
    );
    // Strict equality also fails on keys that hold undefined: a null weight and empty drops must
    // leave no key behind, nor may the 40 kg of `mark` come through.
    expect(set).toStrictEqual(
      aSet({ id: 'mark', reps: 8, plannedReps: 10, approximateTiming: true, completionStatus: 'completed', ...client }),
    );
  });

  // The execution goes along only if the client recorded it, no other set needs it, and it has
  // neither a plan nor a substitution to preserve.
  test.each<[string, ReturnType<typeof rows>, ExerciseExecution | null]>([
    ['its only set', rows([mark]), carrier],
    ['one of two sets', rows([mark, aSet()]), null],
    ['a planned exercise', rows([mark], [{ ...carrier, plan: { sets: [{ reps: 1 }] } }]), null],
    ['a substitute', rows([mark], [{ ...carrier, substitutedForExerciseId: 'e2' }]), null],
    ["the coach's exercise", rows([mark], [anExecution()]), null],
  ])('the execution that goes with unmarking %s', (_, state, execution) => {
    expect(unmarkChange(state, 'mark')).toEqual({ kind: 'unmark', set: mark, execution });
  });

  test("nothing to do: the coach's set, a missing one, the same values", () => {
    const dropped = { ...mark, drops: [{ reps: 5 }] };
    const state = rows([dropped, aSet()]);
    expect([unmarkChange(state, 'ws1'), unmarkChange(state, 'none'), editChange(state, 'ws1', { reps: 1 })]).toEqual([
      null,
      null,
      null,
    ]);
    expect(editChange(state, 'mark', { reps: 10, weight: 40, drops: [{ reps: 5 }] })).toBeNull();
    // An edit replaces the values as a whole: the omitted weight and the empty drops clear the old
    // ones. `previous` keeps the full row for the inverse.
    expect(editChange(state, 'mark', { reps: 10, drops: [] })).toStrictEqual({
      kind: 'edit',
      set: aSet({ id: 'mark', ...client }),
      previous: dropped,
    });
  });

  const before = rows([mark]);
  // Spread over both the set and its execution, so that this mark has to bring a new exercise with
  // it; the mark before it uses the carrier already present.
  const elsewhere = { id: 'new', exerciseId: 'e2' };
  test.each<MarkChange | null>([
    markChange(before, { ...mark, id: 'new', setIndex: 1 }, carrier),
    markChange(before, { ...mark, ...elsewhere }, { ...carrier, ...elsewhere }),
    unmarkChange(before, 'mark'),
    editChange(before, 'mark', { reps: 10, weight: 40, drops: [{ reps: 5 }] }),
    { kind: 'exercises', remove: [carrier], add: [{ ...carrier, skippedReason: 'client' }] },
  ])('the inverse undoes $kind', (change) => {
    if (!change) throw new Error('No change was made');
    const after = applyClientMarkChange(before, change);
    // Without this, a change that did nothing would pass the undo check below.
    expect(after).not.toEqual(before);
    expect([before, after].map((state) => isMarkChangeHeld(state, change))).toEqual([false, true]);
    expect(applyClientMarkChange(after, invertMarkChange(change))).toEqual(before);
  });
});

describe("one side's rows from the server", () => {
  const second = { ...mark, id: 'second', setIndex: 1 };
  const past = { ...mark, id: 'past', sessionId: 'se0' };
  // `approximateTiming` and `completedManually` are fields that the server does not keep; `past`
  // belongs to another session and must survive each merge.
  const state = rows(
    [past, { ...mark, approximateTiming: true }, aSet(), second],
    [{ ...carrier, completedManually: true }],
  );

  test('the same rows in another order, without the fields that the server lacks, are no news', () => {
    // `toBe` asks for the very same object, as equal contents in a new one would still count as a
    // change.
    expect(replaceSessionSideMarks(state, 'se1', rows([{ ...second }, mark]), 'client')).toBe(state);
  });

  test("the client's are changed, removed and added; foreign rows and sets without an exercise are not taken", () => {
    const edited = { ...mark, reps: 7 };
    const added = { ...mark, id: 'added' };
    // Refused in turn: the coach's row, a client's row under the id of a coach's set, a row of
    // another session, and a set whose exercise has no execution.
    const foreign = [
      aSet({ id: 'coach' }),
      { ...mark, id: 'ws1' },
      { ...past, reps: 1 },
      { ...mark, id: 'orphan', exerciseId: 'e2' },
    ];
    const next = replaceSessionSideMarks(state, 'se1', rows([added, edited, ...foreign]), 'client');
    // `edited` keeps the place of `mark`, `second` is gone because the server no longer sent it,
    // and `added` goes to the end.
    expect(next.workoutSets).toEqual([past, edited, aSet(), added]);
    expect(next.exerciseExecutions).toBe(state.exerciseExecutions);
  });

  test("the coach's leave the client's in place, except one that he took over", () => {
    // The same id without `recordedBy` makes the row the coach's. His own `ws1` is missing from
    // the answer and goes, while the client's `second` stays.
    const takenOver = aSet({ id: 'mark' });
    expect(replaceSessionSideMarks(state, 'se1', rows([takenOver], []), 'coach').workoutSets).toEqual([
      past,
      takenOver,
      second,
    ]);
  });
});

test('texts', () => {
  expect([formatMarkedSet(8, 12.5), formatMarkedSet(15)]).toEqual(['12,5 кг × 8', '15 повт.']);
  const planned = { ...mark, plannedReps: 10, plannedWeight: 40 };
  // The last set differs from its plan too, but is the coach's, so it gets no label.
  expect([{ ...planned, reps: 8 }, planned, aSet({ plannedReps: 5 })].map(planDifferenceLabel)).toEqual([
    'план 40 кг × 10',
    null,
    null,
  ]);
  expect(markFailureText(Object.assign(new Error('refused'), { status: 403 }))).toContain('нет доступа');
  expect(markFailureText(new TypeError('offline'))).toContain('проверьте связь');
});
