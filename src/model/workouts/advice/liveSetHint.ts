/*
 * Tells the person training, during a workout, how the next set should differ from the last.
 * `liveSetHint` puts the sets done so far on their places in the plan and takes the last performed
 * one; `progressionHint` asks `recommendNextSet` for a verdict and turns it into wording, a
 * suggested load and the reasons behind it. The result is then cut down to a tone, a badge and one
 * line of text. No hint appears before the first performed set, once the exercise is finished, or
 * on an assisted machine.
 */
import { defined } from '@/core/fields';
import type { SetPlan } from '@/model/records/setPlan';
import type { DecisionMode, WorkoutSet } from '@/model/records/workout';
import { inSetOrder } from '@/model/workouts/console/consoleRows';
import { isSetNotSkipped, setPlaces } from '@/model/workouts/session/sessionSets';
import { positiveWeight } from '@/model/workouts/sets/normalizePlan';
import { formatSetWeight } from '@/model/workouts/sets/setTexts';
import { type AdviceKind, takesLoadAdvice } from './exerciseAdvice';
import { type NextSetDecisionType, type NextSetVerdict, type PriorityReason, recommendNextSet } from './nextSet';
import type { ScoreEntry, ScoreReason } from './nextSetScores';
import { suggestNextSetByEffort } from './suggestNextSet';

type Signal = PriorityReason | ScoreReason;
/**
 * Finishing gives no hint, so the wording and tones needn't cover it.
 */
type Verdict = Exclude<NextSetDecisionType, 'finishExercise'>;

export interface LiveSetHint {
  readonly tone: 'keep' | 'up' | 'down';
  readonly badge: string;
  readonly text: string;
}

interface ProgressionHintInput {
  readonly lastSet: WorkoutSet;
  /** What the plan asked of the last set. */
  readonly plannedReps?: number | undefined;
  /** What it asks of the next one. */
  readonly targetReps?: number | undefined;
  readonly targetRepsMax?: number | undefined;
  /** 0 without a plan. */
  readonly plannedSets: number;
  readonly completedSetsCount: number;
  /** The sets before the last one. */
  readonly currentExerciseSets: readonly WorkoutSet[];
  /** The plan asked for fewer repetitions than in the set before, so the two are not compared. */
  readonly fewerPlanned?: boolean;
  readonly restPlannedSec?: number | undefined;
}

interface ProgressionHint {
  readonly kind: AdviceKind;
  readonly title: string;
  readonly explanation: string;
  readonly badge: string;
  readonly suggestedWeight?: number;
  readonly suggestedReps: number;
  readonly repsRange?: string;
  readonly reasonCode: Verdict;
  readonly confidence: number;
  /** At most one. */
  readonly signalPhrases: readonly string[];
  /**
   * All the reasons, including those without a phrase, in the order `signalPhrases` picks from.
   */
  readonly firedSignals: readonly Signal[];
  readonly decisionMode: DecisionMode;
}

/**
 * An empty phrase marks a reason that isn't shown; the next strongest one with a phrase takes its
 * place.
 */
const SIGNAL_PHRASES: Readonly<Record<Signal, string>> = {
  techniqueIssue: 'Сохраняем нагрузку для контроля техники',
  suspiciousSetData: '',
  plannedSetsCompleted: '',
  exceededPlanMax: 'Достигнута верхняя граница повторений',
  historyEffortImproved: 'Подход дался легче прошлого',
  historyEffortWorsened: 'Подход дался тяжелее прошлого',
  historyRepsOk: 'Повторения сохранились',
  historyRepsDeclined: 'Повторений меньше прошлого раза',
  currentEffortEasy: 'Подход выполнен легко',
  currentEffortHard: 'Подход выполнен с трудом',
  currentRepsOk: 'План по повторениям выполнен',
  currentRepsShort: 'Повторений меньше плана',
  fatigueAccumulated: 'Накапливается усталость в упражнении',
  restElevated: 'Отдых затянулся',
  restExceeded: 'Длительный отдых — возможна усталость',
};

const TONES = { increaseWeight: 'up', reduceWeight: 'down', keepWeight: 'keep' } as const;

/** One line for the set panel: how the set at `index` should differ from the last one. */
export function liveSetHint(plan: SetPlan | undefined, sets: readonly WorkoutSet[], index: number): LiveSetHint | null {
  // Cut at `index`, so when an earlier set is viewed again, the sets after it don't influence its
  // hint. Places not filled yet are null.
  const before = setPlaces(inSetOrder(sets), plan?.sets.length ?? 0).slice(0, index);
  const performed = before.filter((set) => set !== null).filter(isSetNotSkipped);
  const lastSet = performed.at(-1);
  if (!lastSet) return null;
  // Finds the plan by the set's place, not by its number among performed sets, so a skipped set
  // doesn't shift the plan. This relies on `performed` holding the same objects as `before`. A set
  // beyond the plan has no planned reps.
  const plannedRepsOf = (set?: WorkoutSet) => set && plan?.sets[before.indexOf(set)]?.reps;
  const plannedReps = plannedRepsOf(lastSet);
  // With 12 reps planned and then 8, doing fewer is no decline, so `fewerPlanned` turns the
  // comparison off. A set without planned reps counts as 0 there. A next set beyond the plan takes
  // its target from the last planned one.
  const hint = progressionHint({
    lastSet,
    plannedReps,
    fewerPlanned: (plannedReps ?? 0) < (plannedRepsOf(performed.at(-2)) ?? 0),
    targetReps: (plan?.sets[index] ?? plan?.sets.at(-1))?.reps,
    plannedSets: plan?.sets.length ?? 0,
    completedSetsCount: performed.length,
    currentExerciseSets: performed.slice(0, -1),
  });
  if (!hint) return null;

  // A technique remark goes before any other reason, even if the decision rested on something
  // else.
  const reason = lastSet.techniqueStatus === 'issue' ? 'Замечание по технике' : hint.signalPhrases[0];
  // Explanations end with a full stop and phrases don't; the line on the panel has none.
  const phrase = (reason ?? hint.explanation).replace(/\.$/, '');
  // With no suggested weight, the last one stands in, which also makes the check below see no
  // change.
  const { kind, suggestedWeight = lastSet.weight, suggestedReps, badge } = hint;
  // A verdict to raise or reduce may still leave the weight as it was. Then only the reason is
  // shown, as a repeated number would look like a change.
  const changesWeight = (kind === 'increase' || kind === 'reduce') && suggestedWeight !== lastSet.weight;
  const text = changesWeight
    ? `${formatSetWeight(suggestedWeight)} × ${suggestedReps} — ${phrase.charAt(0).toLowerCase()}${phrase.slice(1)}`
    : phrase;
  // The tone follows the decision, not the kind of advice, so «Повторы ↑» without a weight is
  // still `up`.
  return { tone: TONES[hint.reasonCode], badge, text };
}

function progressionHint(input: ProgressionHintInput): ProgressionHint | null {
  const { lastSet, targetReps, targetRepsMax, plannedSets } = input;
  if (!takesLoadAdvice(lastSet.exerciseId)) return null;
  const earlier = input.currentExerciseSets.filter(isSetNotSkipped);
  // The previous set is the nearest one not skipped, or none if the plan asked for fewer reps.
  // Without a target for the last set, the next set's target is used. Zero planned sets means a
  // free workout, and is passed on as no plan at all rather than as a plan of 0, which any set
  // would complete.
  const verdict = recommendNextSet({
    currentSet: lastSet,
    previousComparableSet: input.fewerPlanned ? undefined : earlier.at(-1),
    plannedReps: input.plannedReps ?? targetReps,
    plannedRepsMax: targetRepsMax,
    plannedSets: plannedSets > 0 ? plannedSets : undefined,
    completedSetsCount: input.completedSetsCount,
    isFreeWorkout: plannedSets === 0,
    currentExerciseSets: earlier,
    restPlannedSec: input.restPlannedSec,
  });
  const { type, confidence } = verdict.decision;
  if (type === 'finishExercise') return null;

  // Bodyweight here is what the verdict says, not whether the suggested weight is above zero.
  const wording = wordingOf(type, verdict.explanation.isBodyweight);
  // Works from the target of the next set, while the verdict judged the last set by its own.
  const suggested = suggestNextSetByEffort(lastSet, type, targetReps);
  const firedSignals = signalsOf(verdict);
  return defined({
    ...wording,
    suggestedWeight: positiveWeight(suggested.weight),
    suggestedReps: suggested.reps,
    repsRange: wording.kind === 'adjustReps' ? rangeText(targetReps, targetRepsMax) : undefined,
    reasonCode: type,
    confidence,
    signalPhrases: firedSignals.flatMap((signal) => SIGNAL_PHRASES[signal] || []).slice(0, 1),
    firedSignals,
    decisionMode: verdict.explanation.mode,
  });
}

function wordingOf(verdict: Verdict, isBodyweight: boolean) {
  const say = (kind: AdviceKind, title: string, explanation: string, badge: string) => ({
    kind,
    title,
    explanation,
    badge,
  });
  const fellShort = 'Целевые повторения не были достигнуты.';
  switch (verdict) {
    case 'increaseWeight':
      return isBodyweight
        ? say('adjustReps', 'Добавь повторений', 'Уверенное выполнение — попробуй больше повторений.', 'Повторы ↑')
        : say('increase', 'Добавь вес', 'Прошлый подход выполнен уверенно.', 'Вес ↑');
    case 'reduceWeight':
      return isBodyweight
        ? say('adjustReps', 'Снизь повторения', fellShort, 'Повторы ↓')
        : say('reduce', 'Снизь нагрузку', fellShort, 'Вес ↓');
    case 'keepWeight':
      return say('keep', 'Повтори подход', 'Хороший темп — сохрани нагрузку.', 'Повтор');
  }
}

/** The arguments that spoke for the decision, the strongest first. */
function signalsOf({ decision, explanation }: NextSetVerdict): Signal[] {
  // In this mode one reason settled the decision alone, so the scores aren't consulted.
  if (explanation.mode === 'priority') return explanation.priorityReason ? [explanation.priorityReason] : [];
  // An argument counts by the score for the side that won. With an increase score of 1 and a
  // reduce score of 3, an entry weighs 1 for an increase, 3 for a reduction, and 3 for keeping the
  // weight, where either side may have spoken louder.
  const weigh = ({ increaseScore, reduceScore }: ScoreEntry) => {
    if (decision.type === 'increaseWeight') return increaseScore;
    return decision.type === 'reduceWeight' ? reduceScore : Math.max(increaseScore, reduceScore);
  };
  // Entries that didn't support the decision are dropped. Filtering first also makes a new array,
  // so sorting leaves the verdict's own list alone. Equal weights keep their order.
  return explanation.scoreBreakdown
    .filter((entry) => weigh(entry) > 0)
    .sort((a, b) => weigh(b) - weigh(a))
    .map((entry) => entry.reason);
}

function rangeText(min: number | undefined, max: number | undefined): string | undefined {
  if (min === undefined) return undefined;
  // 10 and 12 give "10–12"; an equal, missing or infinite maximum gives just "10".
  return Number.isFinite(max) && max !== min ? `${min}–${max}` : `${min}`;
}
