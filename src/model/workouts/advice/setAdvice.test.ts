/*
 * Pins down the advice between sets in two forms: the short hint from liveSetHint while an
 * exercise is under way, and the card from recommendForSets. Tables of done sets, filled out by
 * setsOf, go through each function, and the badge, the Russian text or some fields of the card are
 * compared.
 */
import { expect, it } from 'vitest';
import { ASSISTED_EXERCISE_IDS } from '@/model/progress/assistedExercises';
import type { WorkoutSet } from '@/model/records/workout';
import { aSet } from '@/model/testing/samples';
import { liveSetHint } from './liveSetHint';
import { recommendForSets } from './recommendationCard';

/**
 * Sets are numbered by their place; a row that names its own setIndex would win, as it is spread
 * last.
 */
const setsOf = (sets: readonly Partial<WorkoutSet>[]) => sets.map((set, setIndex) => aSet({ setIndex, ...set }));
const [ASSISTED = ''] = ASSISTED_EXERCISE_IDS;

it.each<[Partial<WorkoutSet>[], string | null]>([
  [[], null],
  [[{ weight: 80, effort: 1 }], 'Вес ↑ 82,5 кг × 10 — подход выполнен легко'],
  [[{ weight: 80, reps: 7 }], 'Вес ↓ Повторений меньше плана'],
  [[{ weight: 80 }], 'Повтор План по повторениям выполнен'],
  [[{ effort: 1 }], 'Повторы ↑ Подход выполнен легко'],
  [[{ weight: 80, effort: 3, techniqueStatus: 'issue' }], 'Вес ↓ 77,5 кг × 10 — замечание по технике'],
  [[{ weight: 20, effort: 1, exerciseId: ASSISTED }], null],
  [[{ weight: 60, effort: 1, techniqueStatus: 'issue' }], 'Вес ↓ Замечание по технике'],
  [[{}, {}, {}], null],
])('the hint after %j', (done, text) => {
  // Three sets of 10 are planned each time, so the row with three done sets has none left to
  // advise on and expects null.
  const hint = liveSetHint({ sets: Array(3).fill({ reps: 10 }) }, setsOf(done), done.length);
  expect(hint && `${hint.badge} ${hint.text}`).toBe(text);
});

it.each([
  [[12, 10, 8], 1],
  [[12, 10, 8], 2],
  [[8, 10, 12], 1],
  [[8, 10, 12], 2],
])('a pyramid of %j that goes to plan keeps its weights (%i done)', (reps, count) => {
  const sets = reps.map((one) => ({ reps: one, weight: 60 }));
  expect(liveSetHint({ sets }, setsOf(sets.slice(0, count)), count)?.badge).toBe('Повтор');
});

// The override's count beats the plan's 2 sets: two done of 2 give a card, two done of 3 give
// null. A suggested weight stops at zero: 2 kg less a step of 2.5 is expected as 0.
it.each<[Partial<WorkoutSet>[], number, object | null]>([
  [
    [{ completionStatus: 'skipped' }, { weight: 2, techniqueStatus: 'issue' }],
    4,
    { recommendationId: 'se1:e1:0:technique_warning', suggestedWeight: 0, basedOn: { triggerSetIndex: 1 } },
  ],
  [
    [{}, {}],
    2,
    { explanation: 'Выполнено 2 из 2 запланированных подходов. Минимальный план по повторениям (8) выполнен.' },
  ],
  [[{}, {}], 3, null],
  [[{ effort: 1 }, { effort: 1, reps: 12, weight: 60 }], 4, { type: 'increase_weight', suggestedWeight: 62.5 }],
  [[{ effort: 2 }, { effort: 1, reps: 12, weight: 60 }], 4, null],
])('the card after %j of %i sets', (done, sets, card) => {
  const found = recommendForSets({
    session: { id: 'se1' },
    exercise: { id: 'e1' },
    currentSets: setsOf(done),
    plannedEntry: { sets: 2, reps: '8-12', restSec: 0 },
    override: { sets },
  });
  if (card) expect(found).toMatchObject(card);
  else expect(found).toBeNull();
});
