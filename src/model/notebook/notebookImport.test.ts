/*
 * Follows a page from the server's answer to the records that are stored: reading it, matching its
 * names to the library, reviewing it with ticks and building sessions, executions and sets. The
 * review and record cases start from raw page objects that go through parseNotebookAnswer, so they
 * also depend on the notation parser. One fixed `NOW` makes dates without a year predictable.
 */
import { describe, expect, it } from 'vitest';
import { createId } from '@/core/ids/createId';
import { anExecution, anExercise, aSession, aState } from '@/model/testing/samples';
import { parseNotebookAnswer, parseNotebookDate } from './notebookAnswer';
import { learnedNotebookMatches, matchNotebookExercise } from './notebookMatching';
import { buildNotebookRecords } from './notebookRecords';
import { buildNotebookReview, parseNotebookSet, summarizeNotebookReview, tickWorkout } from './notebookReview';

/**
 * Months count from 0, so 11 is December. The parts are local time, so the local day is the 19th
 * in whatever time zone the tests run.
 */
const NOW = new Date(2026, 11, 19, 12);
const pageOf = (...workouts: unknown[]) => parseNotebookAnswer(JSON.stringify({ workouts }), NOW);

describe('the answer of the server', () => {
  // Today's "19,12" stays in 2026, while "25.12" would still be ahead and falls back to 2025.
  // "31.02" fits the pattern but is no day of the calendar; the last row does not fit the pattern
  // at all.
  it.each([
    ['12.03', '2026-03-12'],
    ['19,12', '2026-12-19'],
    ['25.12', '2025-12-25'],
    ['12.03.25', '2025-03-12'],
    ['12/3/2024', '2024-03-12'],
    [' 1.1. ', '2026-01-01'],
    ['31.02', null],
    ['2026-03-12', null],
  ])('the date %s is %s', (text, date) => {
    expect(parseNotebookDate(text, NOW)).toBe(date);
  });

  // The first body is broken JSON. The other two parse well and fail on their shape, hence the
  // other message.
  it.each([
    ['{"workouts": [', 'распознавание прервалось'],
    ['null', 'неожиданный ответ'],
    ['{"workouts": {}}', 'неожиданный ответ'],
  ])('%s is refused', (body, message) => {
    expect(() => parseNotebookAnswer(body, NOW)).toThrow(message);
  });

  it('is cut to its limits, and what is not of its form is dropped', () => {
    // `{ name: 7 }` is a record, but its name becomes empty and it has no sets, so it goes as
    // well. The last name is cut to 200 letters and then equals `full`, which is therefore left
    // out.
    const exercises = [null, { name: 7 }, { sets: '8' }, { name: 'я'.repeat(250), full: 'я'.repeat(200) }];
    const { workouts } = pageOf({ solo: 'true', exercises }, 'day', ...Array(45).fill({}));
    // Of 47 entries the first 40 are taken, and 'day' among them is no record: 39 stay.
    expect(workouts).toHaveLength(39);
    expect(workouts[0]?.solo).toBe(false);
    // The strict comparison also fails on keys that hold undefined, so `full` and `match` must be
    // absent.
    expect(workouts[0]?.exercises).toStrictEqual([
      { name: '', notation: '8', sets: [{ reps: 8 }], unparsed: [] },
      { name: 'я'.repeat(200), notation: '', sets: [], unparsed: [] },
    ]);
  });
});

describe('matching', () => {
  // The id equals the name, so that the table below can name the expected exercise in plain words.
  const builtin = (name: string) => anExercise({ id: name, name, source: 'builtin' });
  // The entries without a `source` take the sample's default. The «присед» row holds only if that
  // is 'custom', since the exercise 'made' would otherwise win as the learned one.
  const library = [
    ...['Жим лежа', 'Жим стоя', 'Грудь в тренажёре', 'Приседания', 'Тяга блока узко', 'Тяга блока широко'].map(builtin),
    anExercise({ id: 'made', name: 'присед' }),
    anExercise({ id: 'махи', name: 'Махи' }),
    anExercise({ id: 'hidden', name: 'Пуловер', hidden: true }),
  ];
  // Later executions overwrite earlier ones, so «жл» leads to «Жим лежа».
  const learned = learnedNotebookMatches([
    anExecution({ notebookName: 'ЖЛ', exerciseId: 'Жим стоя' }),
    anExecution({ notebookName: 'жл.', exerciseId: 'Жим лежа' }),
    anExecution({ notebookName: 'присед', exerciseId: 'made' }),
  ]);

  // «жим» fits two names of two words each, and such a tie is no match. In «тяга бл. ( шир )» the
  // word in brackets breaks the tie between the two pulls. «грудь» begins one name but is also a
  // muscle group, which is too vague to match. «махи» finds the custom exercise of that very name
  // as the last resort.
  it.each([
    [{ name: 'Жим лёж.' }, 'Жим лежа'],
    [{ name: 'жим' }, undefined],
    [{ name: 'жим', match: 'жим стоя' }, 'Жим стоя'],
    [{ name: 'жс', full: 'Жим стоя' }, 'Жим стоя'],
    [{ name: 'жл', match: 'Жим стоя' }, 'Жим лежа'],
    [{ name: 'тяга бл. ( шир )' }, 'Тяга блока широко'],
    [{ name: 'грудь' }, undefined],
    [{ name: 'присед' }, 'Приседания'],
    [{ name: 'махи' }, 'махи'],
    [{ name: 'пуловер' }, undefined],
  ])('%j is taken for %s', (read, id) => {
    expect(matchNotebookExercise(read, library, learned)?.id).toBe(id);
  });

  it('does not take a hyphen for a shorter name', () => {
    // A hyphen separates words, so both names count two words and «присед» alone is a tie.
    const squats = ['Приседания-пистолет', 'Фронтальные приседания'].map(builtin);
    expect(matchNotebookExercise({ name: 'присед' }, squats, new Map())).toBeNull();
    expect(matchNotebookExercise({ name: 'присед пист.' }, squats, new Map())?.id).toBe('Приседания-пистолет');
  });
});

describe('the review', () => {
  // The library is empty, so every written name becomes a new exercise.
  const state = aState({ exercises: [], sessions: [aSession({ date: '2026-03-12' })] });
  const reviewOf = (date: string, ...exercises: unknown[]) =>
    buildNotebookReview(pageOf({ date, exercises }), 'c1', state);
  const allTicked = (review: ReturnType<typeof reviewOf>) =>
    summarizeNotebookReview(
      review.map((workout) => tickWorkout(workout, true)),
      '2026-12-19',
    );

  it.each([
    ['42,5', '10', { weight: 42.5, reps: 10 }],
    [' ', '10', { reps: 10 }],
    ['0', '10', null],
    ['1001', '10', null],
    ['40', '12.5', null],
    ['40', '', null],
  ])('"%s" × "%s" is %j, also as a drop set', (weight, reps, load) => {
    expect(parseNotebookSet({ weight, reps, drops: [] })).toEqual(load);
    // The main set is valid here, so a null can come only from the drop: one bad drop refuses the
    // whole set.
    expect(parseNotebookSet({ weight: '', reps: '1', drops: [{ weight, reps }] })).toEqual(
      load && { reps: 1, drops: [load] },
    );
  });

  it('nothing is saved unticked, without a date or for a day to come; a busy day only warns', () => {
    const review = reviewOf('12.03', { name: 'жим', sets: '60/8' });
    expect(review[0]?.duplicate).toBe(true);
    expect(summarizeNotebookReview(review, '2026-12-19').canSave).toBe(false);
    expect(allTicked(review).canSave).toBe(true);
    // The summary's today is 2026-12-19: that day itself can be saved, the next one can't, and
    // «вторник» leaves the date empty.
    for (const [date, canSave] of [
      ['вторник', false],
      ['19.12.26', true],
      ['20.12.26', false],
    ] as const) {
      expect(allTicked(reviewOf(date, { name: 'жим', sets: '60/8' })).canSave).toBe(canSave);
    }
  });

  it('an exercise written twice is made once, and its sets are numbered on', () => {
    // «Жим лёжа» and «жим лежа.» normalise to one key, and the first spelling names the new
    // exercise. Its 3 sets take the indexes 0 to 2, and the 2 later ones go on with 3 and 4.
    const review = reviewOf(
      '12.03',
      { name: 'Жим лёжа', sets: '60/8×3' },
      { name: 'планка', sets: 'долго' },
      { name: 'жим лежа.', sets: '50/12×2' },
    );
    const { exercises, executions, sets } = buildNotebookRecords(allTicked(review).kept, 'c1', createId);
    expect(exercises.map(({ name }) => name)).toEqual(['Жим лёжа', 'планка']);
    expect(sets.map(({ setIndex, weight }) => `${setIndex}:${weight}`)).toEqual([
      '0:60',
      '1:60',
      '2:60',
      '3:50',
      '4:50',
    ]);
    // «долго» gives no sets, so that execution has no plan and its note shows instead.
    expect(executions.map(({ plan, note }) => plan?.sets.length ?? note)).toEqual([3, 'долго', 2]);
  });
});
