/*
 * Follows a client's session from the bundle to what is shown, edited and ticked off. The shared
 * sample is a leg day with two exercises; `shown` turns a bundle into rows, and `lines` shortens
 * these to strings such as A×3, the name and the number of sets. `edited` finds a shown row, makes
 * a mark change from it and applies that, returning a new bundle, so edits can be nested.
 * Predictable ids and a fixed table of earlier sets let the cases name exact rows and loads.
 */
import { describe, expect, it } from 'vitest';
import type { ProgramExercise } from '@/model/records/program';
import type { Session } from '@/model/records/session';
import type { PlannedSet } from '@/model/records/setPlan';
import type { ExerciseExecution } from '@/model/records/workout';
import { aBundle } from '@/model/testing/clientBundle';
import { anEntry, anExecution, anExercise, aProgram, aSession, aSet } from '@/model/testing/samples';
import { applyClientMarkChange, invertMarkChange, type MarkChange } from '@/model/workouts/marks/markChanges';
import { pickWorkoutExercise } from '@/model/workouts/session/pickWorkoutExercise';
import { formatSetText } from '@/model/workouts/sets/setTexts';
import type { LinkedBundle } from './clientBundle';
import {
  addExerciseEdit,
  addSetEdit,
  type EditedSession,
  removeExerciseEdit,
  replaceExerciseEdit,
  restoreExerciseEdit,
} from './clientPlanEdits';
import { plannedSetsText } from './planTexts';
import { sessionFactView } from './sessionFact';
import { clientSessionPlan, plannedSetAt, planRowFromExecution, programNote } from './sessionPlan';
import { type ShownRow, shownPlan } from './shownPlan';
import { tickedSet } from './tickedSet';

/**
 * The first entry takes its id, sets and reps from `anEntry`. The cases below count on pe1, 3 sets
 * and 10 reps, so other defaults there would change expectations such as A×3.
 */
const days = [
  {
    id: 'd1',
    name: 'Ноги',
    exercises: [
      anEntry({ exerciseId: 'a', weight: 40, note: 'Медленно' }),
      anEntry({ id: 'pe2', exerciseId: 'b', sets: 2 }),
    ],
  },
  { id: 'd2', name: 'Отдых', exercises: [] },
];
const session = aSession({ programId: 'p1', dayId: 'd1' });
/**
 * The mix matters: D uses dumbbells, the run and the bike are of the cardio kind, and the plank is
 * not, although its sets are held for a time.
 */
const library = [
  ...['a', 'b', 'c'].map((id) => anExercise({ id, name: id.toUpperCase() })),
  anExercise({ id: 'd', name: 'D', equipment: 'Гантели' }),
  anExercise({ id: 'run', name: 'Бег', kind: 'cardio' }),
  anExercise({ id: 'bike', name: 'Велотренажёр', kind: 'cardio' }),
  anExercise({ id: 'plank', name: 'Планка' }),
];
/**
 * A field given here replaces the whole default list. Cases that add an earlier session must
 * therefore pass `session` again.
 */
const bundle = (fields: Partial<LinkedBundle> = {}) =>
  aBundle({ programs: [aProgram({ days })], exercises: library, sessions: [session], ...fields });
/**
 * A row as the coach plans it: one set of 8 unless the case says otherwise, which is why such rows
 * read ×1. Its id starts with coach-, so later steps can find or replace it.
 */
const planned = (exerciseId: string, fields: Partial<ExerciseExecution> = {}) =>
  anExecution({ id: `coach-${exerciseId}`, exerciseId, plan: { sets: [{ reps: 8 }] }, ...fields });

/**
 * Without a plan the rows start from an empty list, and `shownPlan` can still add what was done.
 * The plan is always made for the shared `session`, so cases with another one call both functions
 * themselves.
 */
function shown(data: LinkedBundle) {
  const plan = clientSessionPlan(session, data);
  return shownPlan(plan.kind === 'plan' ? plan.exercises : [], session.id, data);
}
const lines = (data: LinkedBundle) => shown(data).rows.map(({ name, tiles }) => `${name}×${tiles.length}`);

/** Edits the row with this name, as the screen does. */
function edited(data: LinkedBundle, name: string, edit: (row: ShownRow, at: EditedSession) => MarkChange) {
  // Looks among the rows as shown now: once A is replaced by C, the next edit must ask for C. A
  // wrong name throws instead of passing as an edit that did nothing.
  const row = shown(data).rows.find((one) => one.name === name);
  if (!row) throw new Error(`No row ${name}`);
  return applyClientMarkChange(data, edit(row, sessionOf(data)));
}
const HELD = { reps: 0, cardio: { durationSec: 45 } };
/**
 * What was done last time, by exercise. The bike has a cardio set without figures, and D has a
 * drop without a weight; A, B, C and the run have no entry and so no history.
 */
const LAST_TIME: Readonly<Record<string, readonly PlannedSet[]>> = {
  plank: [HELD],
  bike: [{ reps: 0, cardio: {} }],
  d: [{ reps: 12, weight: 14, drops: [{ reps: 5 }] }],
};
const sessionOf = ({ exerciseExecutions: executions }: LinkedBundle): EditedSession => ({
  sessionId: session.id,
  executions,
  // Two candidate ids for each exercise: the spare one serves when the first already belongs to a
  // row of the coach.
  idsFor: (id) => [`own-${id}`, `spare-${id}`],
  library,
  lastSetsOf: (id) => LAST_TIME[id] ?? [],
});
const addSet = (row: ShownRow, at: EditedSession) => addSetEdit(row, row.index, row.tiles.length, at);
const replaceBy = (id: string) => (row: ShownRow, at: EditedSession) => replaceExerciseEdit(row, row.index, id, at);
const remove = (row: ShownRow, at: EditedSession) => removeExerciseEdit(row, row.index, at);

describe('which plan the client sees', () => {
  // Each case changes the session, not the bundle: no program at all, a program he does not have,
  // a day missing from it, a day without exercises, and the sample as it is.
  it.each<[Partial<Session>, string]>([
    [{ programId: null, dayId: null }, 'not-planned'],
    [{ programId: 'other' }, 'program-unavailable'],
    [{ dayId: 'gone' }, 'plan-changed'],
    [{ dayId: 'd2' }, 'empty-day'],
    [{}, 'plan'],
  ])('%o is %s', (fields, kind) => {
    expect(clientSessionPlan({ ...session, ...fields }, bundle()).kind).toBe(kind);
  });

  // B disappears although the day lists it, because the coach's rows replace the day's list. A
  // keeps the note of its entry, C has no entry and gets an empty one, and D is inactive.
  it("the coach's own rows win over the day, without those that he took out, and keep its notes", () => {
    const exerciseExecutions = [planned('a'), planned('c'), planned('d', { activeInWorkout: false })];
    expect(clientSessionPlan(session, bundle({ exerciseExecutions }))).toMatchObject({
      dayName: 'Ноги',
      exercises: [
        { name: 'A', sets: 1, note: 'Медленно' },
        { name: 'C', sets: 1, note: '' },
      ],
    });
  });

  // The day has A twice, as pe1 for the warm-up and pe2 for the working sets. ee1 matches no
  // entry, so the first A is taken; `place` counts from 0, so 1 is the second. In the last case
  // pe2 belongs to A and not to C, so its note must not be used.
  it.each([
    ['its own entry', { exerciseId: 'a', entryId: 'pe2' }, 'Рабочие'],
    ['the first entry of the exercise when it was picked by hand', { exerciseId: 'a', entryId: 'ee1' }, 'Разминка'],
    ['the second one where it is the second of the exercise', { exerciseId: 'a', place: 1 }, 'Рабочие'],
    ['nothing when it stands in for another exercise', { exerciseId: 'c', entryId: 'pe2' }, ''],
  ])('a row has the note of %s', (_, row, note) => {
    const exercises = ['Разминка', 'Рабочие'].map((text, at) =>
      anEntry({ id: `pe${at + 1}`, exerciseId: 'a', note: text }),
    );
    expect(programNote({ id: 'd1', name: 'Ноги', exercises }, row)).toBe(note);
  });

  it('an exercise that the coach has added during the workout offers the same as on his phone', () => {
    const sets = [
      { reps: 12, weight: 20 },
      { reps: 10, weight: 50 },
      { reps: 10, weight: 50 },
    ];
    const exerciseExecutions = [planned('c', { plan: { sets }, addedDuringWorkout: true })];
    const plannedSets = (workoutSets: LinkedBundle['workoutSets']) =>
      shown(bundle({ exerciseExecutions, workoutSets })).rows[0]?.plannedSets;
    expect(plannedSets([])).toEqual(sets);
    // The first mark repeats the plan and changes nothing. The second departs from its 10 × 50,
    // and the third set, not done yet, then offers 9 × 55 as well.
    const done = [
      { reps: 12, weight: 20 },
      { reps: 9, weight: 55 },
    ];
    const marked = done.map((set, setIndex) => aSet({ id: `ws${setIndex}`, exerciseId: 'c', setIndex, ...set }));
    expect(plannedSets(marked.slice(0, 1))).toEqual(sets);
    expect(plannedSets(marked)?.[2]).toEqual({ reps: 9, weight: 55 });
  });

  it("shows the program's own sets until she has done the exercise, then what she did", () => {
    const sets = [
      { reps: 12, weight: 40 },
      { reps: 8, weight: 60 },
    ];
    // The entry has both a summary of 2 sets of 8-12 and exact sets. Without history the exact
    // sets are read and offered; after 9 × 50 in the held session, the line takes its weight from
    // there but keeps the range 8-12, while both tiles offer 9 × 50.
    const entry = anEntry({ exerciseId: 'a', sets: 2, reps: '8-12', weight: 40, plan: { sets } });
    const programs = [aProgram({ days: [{ id: 'd1', name: 'Ноги', exercises: [entry] }] })];
    const held = aSession({ id: 'held', date: '2026-03-01', status: 'done' });
    const offered = (workoutSets: LinkedBundle['workoutSets']) => {
      const [row] = shown(bundle({ programs, sessions: [session, held], workoutSets })).rows;
      return row && [plannedSetsText(row), ...row.tiles.map(({ setIndex }) => plannedSetAt(row, setIndex))];
    };
    expect(offered([])).toEqual(['12 × 40 кг, 8 × 60 кг', ...sets]);
    const done = aSet({ sessionId: 'held', exerciseId: 'a', reps: 9, weight: 50 });
    expect(offered([done])).toEqual(['2 × 8-12 · 50 кг', ...Array(2).fill({ reps: 9, weight: 50 })]);
  });

  const minutes = (count: number) => ({ reps: 0, cardio: { durationSec: count * 60 } });
  // The columns are the entry's own fields, the sets of last time, the line she reads and the set
  // that a tick stores. Line and tick may differ in reps, as in 1 × 10 against × 8, but not in
  // kind: neither may show a time where the other shows a count. A planned 30 minutes stands
  // against 20 done.
  it.each<[string, Partial<ProgramExercise>, PlannedSet[], string, string]>([
    ['a time where the program counts', {}, [{ reps: 10 }, { ...HELD, weight: 5 }], '5 кг · 45 с', '5 кг · 45 с'],
    ['a count after a time', {}, [HELD, { reps: 8 }], '1 × 10', '× 10'],
    ['one time after counts', {}, [{ reps: 8 }, { reps: 8 }, HELD], '1 × 10', '× 8'],
    ['nothing in numbers', {}, [{ reps: 0 }], '1 × 10', '× 10'],
    [
      'minutes where the program names none',
      { plan: { sets: [{ reps: 0, cardio: {} }] } },
      [minutes(20)],
      '20 мин',
      '20 мин',
    ],
    [
      'fewer minutes than the program names by now',
      { plan: { sets: [minutes(30)] } },
      [minutes(20)],
      '30 мин',
      '30 мин',
    ],
  ])('after %s, she reads and ticks off the same', (_, fields, lastTime, line, ticked) => {
    const entry = anEntry({ exerciseId: 'plank', sets: 1, ...fields });
    const programs = [aProgram({ days: [{ id: 'd1', name: 'Кор', exercises: [entry] }] })];
    const held = aSession({ id: 'held', date: '2026-03-01', status: 'done' });
    const workoutSets = lastTime.map((set, setIndex) =>
      aSet({ id: `ws${setIndex}`, sessionId: 'held', exerciseId: 'plank', setIndex, ...set }),
    );
    const [row] = shown(bundle({ programs, sessions: [session, held], workoutSets })).rows;
    expect(row && [plannedSetsText(row), formatSetText(tickedSet(row, 0, []))]).toEqual([line, ticked]);
  });

  // The only recorded set, 5 × 90, belongs to the session being planned. Taking it as history
  // would turn the plan's 40 into 90 as soon as it is marked. The empty object stands for the
  // second row, which must exist but is not checked further.
  it('a session that he does alone is no history for its own plan', () => {
    const solo = { ...session, status: 'solo' as const };
    const workoutSets = [aSet({ exerciseId: 'a', reps: 5, weight: 90 })];
    expect(clientSessionPlan(solo, bundle({ sessions: [solo], workoutSets }))).toMatchObject({
      exercises: [{ weight: 40, weightSource: 'plan', targetReps: 10 }, {}],
    });
  });

  // Equal weights fold into one line with the reps as 8/6. A missing weight or a drop forces the
  // form set by set.
  it.each<[PlannedSet[], string]>([
    [
      [
        { reps: 8, weight: 62.5 },
        { reps: 6, weight: 62.5 },
      ],
      '2 × 8/6 · 62,5 кг',
    ],
    [[{ reps: 8, weight: 60 }, { reps: 6 }], '8 × 60 кг, 6'],
    [[{ reps: 8, weight: 60, drops: [{ reps: 6, weight: 40 }] }], '8 × 60 кг ↘ 6 × 40 кг'],
  ])('%j reads «%s»', (sets, text) => {
    expect(plannedSetsText(planRowFromExecution({ ...anExecution(), plan: { sets } }, ''))).toBe(text);
  });
});

describe("the client's edits", () => {
  it('a substitute takes further sets, and removing and restoring it brings the planned exercise back', () => {
    // C takes over the 3 sets of A and gets a fourth. Restoring after the removal gives A×3 and
    // not C×4: both the substitute and its extra set are gone.
    const longer = edited(edited(bundle(), 'A', replaceBy('c')), 'C', addSet);
    expect(lines(longer)).toEqual(['C×4', 'B×2']);
    const without = edited(longer, 'C', remove);
    expect(lines(without)).toEqual(['B×2']);
    const [removed] = shown(without).removed;
    const restored = removed && applyClientMarkChange(without, restoreExerciseEdit(removed, sessionOf(without)));
    expect(restored && lines(restored)).toEqual(['A×3', 'B×2']);
  });

  it('the planned exercise comes back when it is picked in its own place', () => {
    const replaced = edited(edited(bundle(), 'A', replaceBy('c')), 'C', replaceBy('d'));
    const back = edited(replaced, 'D', replaceBy('a'));
    // The empty list matters as much as the rows: going from A to C to D and back to A must leave
    // no row of the client behind.
    expect([lines(back), back.exerciseExecutions]).toEqual([['A×3', 'B×2'], []]);
  });

  // She starts from three sets of 50 and adds a fourth. That one follows the coach's last set: 50
  // when he lowers the second, 45 when he lowers the third. When he plans five sets, hers is
  // absorbed and five are shown, not six.
  it.each<[string, PlannedSet[], number[]]>([
    ['lowers his second set', [50, 45, 50].map((weight) => ({ reps: 8, weight })), [50, 45, 50, 50]],
    ['lowers his last set', [50, 50, 45].map((weight) => ({ reps: 8, weight })), [50, 50, 45, 45]],
    ['plans two sets more', Array(5).fill({ reps: 8, weight: 40 }), Array(5).fill(40)],
  ])('once she has added a set, it still reaches her when the coach %s', (_, sets, weights) => {
    const before = [planned('a', { plan: { sets: Array(3).fill({ reps: 8, weight: 50 }) } })];
    const longer = edited(bundle({ exerciseExecutions: before }), 'A', addSet);
    // Only the coach's row gets the new plan; the client's row stays as her edit left it, as when
    // his change arrives later.
    const changed = longer.exerciseExecutions.map((row) => (row.id === 'coach-a' ? { ...row, plan: { sets } } : row));
    const [row] = shown({ ...longer, exerciseExecutions: changed }).rows;
    expect(row?.tiles.map(({ setIndex }) => plannedSetAt(row, setIndex).weight)).toEqual(weights);
  });

  it('an added exercise stands last, keeps its sets when it is replaced, and leaves nothing when it is removed', () => {
    // Index 2 is the place behind A and B. The new exercise starts with 3 sets, gets a fourth and
    // keeps all 4 when D takes its place.
    const added = applyClientMarkChange(bundle(), addExerciseEdit('c', 2, sessionOf(bundle())));
    const replaced = edited(edited(added, 'C', addSet), 'C', replaceBy('d'));
    expect(lines(replaced)).toEqual(['A×3', 'B×2', 'D×4']);
    expect(edited(replaced, 'D', remove).exerciseExecutions).toEqual([]);
  });

  // D was done last time as 12 with 14 kg and one drop. The first of the 3 planned sets repeats it
  // with the drop, the others without. C has no history, so it gets plain tens and not the 40 kg
  // of A.
  it.each([
    ['as he did it last time, in as many sets as are planned', 'd', ['14 × 12 ↘ × 5', '14 × 12', '14 × 12']],
    ['without the weight of another exercise', 'c', ['× 10', '× 10', '× 10']],
  ])('a substitute is offered %s', (_, id, sets) => {
    const [substitute] = edited(bundle(), 'A', replaceBy(id)).exerciseExecutions;
    expect(substitute?.plan?.sets.map(formatSetText)).toEqual(sets);
  });

  // Sets carry over only where they suit the new exercise. From the run to the bike both timed
  // sets stay, since the bike's own history has no figures. The plank takes its one set of last
  // time even where two were planned. C, without history, falls back to three sets of 10, and the
  // run to one cardio set without figures.
  it.each<[string, PlannedSet[], string, PlannedSet[]]>([
    ['run', [HELD], 'c', Array(3).fill({ reps: 10 })],
    ['a', [{ reps: 8, weight: 40 }], 'run', [{ reps: 0, cardio: {} }]],
    ['plank', [HELD, HELD], 'c', Array(3).fill({ reps: 10 })],
    ['a', [{ reps: 8 }, { reps: 8 }], 'plank', [HELD]],
    ['run', [HELD, HELD], 'plank', [HELD]],
    ['run', [HELD, HELD], 'bike', [HELD, HELD]],
  ])('%s with %j becomes %s with sets of its own kind', (from, sets, to, expected) => {
    const data = bundle({ exerciseExecutions: [planned(from, { plan: { sets } })] });
    const name = library.find(({ id }) => id === from)?.name ?? '';
    // The substitute is added behind the coach's row, so it is the last one.
    expect(edited(data, name, replaceBy(to)).exerciseExecutions.at(-1)?.plan).toEqual({ sets: expected });
  });

  it("the client's substitute stays when the coach adds or replaces another exercise", () => {
    const data = edited(bundle({ exerciseExecutions: [planned('a'), planned('b')] }), 'A', replaceBy('c'));
    // Both calls start from the same data: the first adds D to the rows, the second puts it in the
    // place of B. C must survive either way.
    const picked = (replaced?: string) => pickWorkoutExercise(data, planned('d'), replaced);
    expect(lines(picked())).toEqual(['C×1', 'B×1', 'D×1']);
    expect(lines(picked('coach-b'))).toEqual(['C×1', 'D×1']);
  });

  it('rewrites the row that a mark has left, and a failure puts that row back', () => {
    const data = bundle({ exerciseExecutions: [anExecution({ id: 'own-a', exerciseId: 'a', recordedBy: 'client' })] });
    const [row] = shown(data).rows;
    const change = row && remove(row, sessionOf(data));
    // The new row reuses the id own-a, so the change must name the old row under `remove` as well.
    // Otherwise two rows would share an id, and the inverted change could not bring the old one
    // back.
    expect(change).toMatchObject({ remove: [{ id: 'own-a' }], add: [{ id: 'own-a', skippedReason: 'client' }] });
    const undone = change && applyClientMarkChange(applyClientMarkChange(data, change), invertMarkChange(change));
    expect(undone?.exerciseExecutions).toEqual(data.exerciseExecutions);
  });

  // The coach's row now has the id that the client's edit would use first, so the edit goes to
  // spare-a. Two rows then stand for A: it must still be shown once, with the two done sets and
  // the added one, and appear once among the recorded exercises.
  it('leaves alone a row that the coach has taken over, and the exercise still shows once everywhere', () => {
    const workoutSets = [0, 1].map((setIndex) => aSet({ id: `s${setIndex}`, exerciseId: 'a', setIndex }));
    const data = edited(bundle({ exerciseExecutions: [planned('a', { id: 'own-a' })], workoutSets }), 'A', addSet);
    expect(data.exerciseExecutions.map(({ id }) => id)).toEqual(['own-a', 'spare-a']);
    expect(lines(data)).toEqual(['A×3']);
    expect(sessionFactView(data, session.id)?.exercises).toHaveLength(1);
  });
});

describe('what was done outside the plan', () => {
  const workoutSets = [0, 1].map((setIndex) =>
    aSet({ id: `s${setIndex}`, exerciseId: 'a', setIndex, recordedBy: 'client' }),
  );
  // The client's own row for the exercise, without a plan of the coach; the two marked sets belong
  // to the same exercise.
  const carrier = anExecution({ id: 'own-a', exerciseId: 'a', recordedBy: 'client' });

  it.each([
    ['another plan', [planned('c')], ['C×1', 'A×2']],
    ['no plan', [], ['A×2']],
  ])("the client's marks stay when the coach makes %s", (_, coachRows, expected) => {
    // Without a program the plan comes from the coach's rows alone. What was marked outside it
    // follows at the end, or stands alone when he has planned nothing.
    const free = { ...session, programId: null, dayId: null };
    const data = bundle({ sessions: [free], exerciseExecutions: [...coachRows, carrier], workoutSets });
    const plan = clientSessionPlan(free, data);
    const { rows } = shownPlan(plan.kind === 'plan' ? plan.exercises : [], free.id, data);
    expect(rows.map(({ name, tiles }) => `${name}×${tiles.length}`)).toEqual(expected);
  });

  it('an exercise that the client removed is back once the coach records a set in it', () => {
    const data = edited(bundle({ exerciseExecutions: [planned('a'), planned('b')] }), 'A', remove);
    expect(lines(data)).toEqual(['B×1']);
    const set = aSet({ exerciseId: 'a' });
    // One recorded set outweighs the removal: A returns to its first place, before B.
    expect(lines({ ...data, workoutSets: [set] })).toEqual(['A×1', 'B×1']);
  });
});

// The plan has two sets and the first is done; the tick is for the second. Where no planned set
// has a weight, the weight and reps of the done set are taken, but not its drop. A planned 50
// stands against the 55 just lifted. Where the first set has a weight and the second none, the gap
// is deliberate and 121 is not carried over.
it.each<[string, PlannedSet[], PlannedSet, string]>([
  [
    'the last set where the plan names no weight',
    [{ reps: 10 }, { reps: 10 }],
    { reps: 12, weight: 40, drops: [{ reps: 6, weight: 20 }] },
    '40 × 12',
  ],
  ['the plan where it names one', [50, 50].map((weight) => ({ reps: 8, weight })), { reps: 8, weight: 55 }, '50 × 8'],
  ['the plan where nothing was lifted', [{ reps: 10 }, { reps: 10 }], { reps: 7 }, '× 10'],
  [
    'the plan where only the set before it has a weight',
    [{ reps: 12, weight: 120 }, { reps: 12 }],
    { reps: 12, weight: 121 },
    '× 12',
  ],
])('a tick after a set of the coach stores %s', (_, sets, done, expected) => {
  const row = planRowFromExecution({ ...anExecution(), plan: { sets } }, 'A');
  expect(formatSetText(tickedSet(row, 1, [aSet(done)]))).toBe(expected);
});

describe('the order', () => {
  it("follows the coach's supersets", () => {
    const exerciseExecutions = ['a', 'b', 'c'].map((id) => planned(id));
    // A plus sign joins the members of a superset. The reference to a row that does not exist is
    // skipped, and B, which the order does not name, follows in a group of its own. The index runs
    // on across groups: C0, A1, B2.
    const sessionExerciseOrders = { se1: ['execution:coach-c+execution:gone+execution:coach-a'] };
    const { groups } = shown(bundle({ exerciseExecutions, sessionExerciseOrders }));
    expect(groups.map((group) => group.map(({ name, index }) => name + index))).toEqual([['C0', 'A1'], ['B2']]);
  });

  it('keeps a moved row in its place when it is edited', () => {
    // The order names entries of the program, while the edit makes a row of the client's own. That
    // row must still be found under pe2, or B would lose its place before A.
    const data = bundle({ sessionExerciseOrders: { se1: ['entry:pe2', 'entry:pe1'] } });
    expect(lines(edited(data, 'B', addSet))).toEqual(['B×3', 'A×3']);
  });
});
