/*
 * Builds the card shown after a set, or null when there is nothing to say. The performed sets and
 * the plan, with its override applied, become the input of recommendNextSet. Its decision is then
 * narrowed to three messages: a technique warning, a finished exercise, or a possible weight
 * increase. Skipped sets are left out both when the decision is made and when the card is written,
 * and the two steps must keep the same filter to speak of the same last set.
 */
import { defined } from '@/core/fields';
import { countWithPlural, pickPluralRu } from '@/core/text/plural';
import type { Instant } from '@/model/records/values';
import type { WorkoutSet } from '@/model/records/workout';
import { isSetNotSkipped } from '@/model/workouts/session/sessionSets';
import { roundWeight } from '@/model/workouts/sets/planEdits';
import { parseRepRange } from '@/model/workouts/sets/repRange';
import { type NextSetDecision, recommendNextSet, type SetRecommendationInput } from './nextSet';
import { WEIGHT_STEP_KG } from './suggestNextSet';

/**
 * The least confidence for an increase card, itself included. Scores without comparable history
 * reach 0.5 at most, so they give no such card, whereas a reached upper rep bound comes with 0.9.
 */
const CONFIDENT = 0.7;

interface PlannedEntry {
  readonly sets: number;
  readonly reps: string;
  readonly restSec: number;
}

interface SetRecommendationContext {
  readonly session: { readonly id: string };
  readonly exercise: { readonly id: string };
  /** All sets of the exercise in this session, the new one last. */
  readonly currentSets: readonly WorkoutSet[];
  readonly plannedEntry?: PlannedEntry | undefined;
  readonly override?: Partial<PlannedEntry> | undefined;
  /**
   * May hold other exercises as well. The last performed set with a matching exerciseId is
   * compared, so the order has to be oldest first.
   */
  readonly previousSets?: readonly WorkoutSet[] | undefined;
}

export interface SetRecommendationCard {
  readonly recommendationId: string;
  readonly type: 'technique_warning' | 'finish_exercise' | 'increase_weight';
  readonly severity: 'warning' | 'action' | 'notice';
  readonly confidence: number;
  readonly title: string;
  readonly explanation: string;
  readonly suggestedWeight?: number;
  readonly createdAt: Instant;
  readonly basedOn: {
    /**
     * The set's own setIndex, which need not equal the number in recommendationId, since that one
     * counts performed sets only.
     */
    readonly triggerSetIndex: number;
    readonly plannedSets?: number;
    readonly plannedRepsMin?: number;
    readonly lastSetWeight?: number;
    readonly lastSetReps: number;
    readonly lastSetEffort: WorkoutSet['effort'];
    readonly lastSetTechniqueStatus: WorkoutSet['techniqueStatus'];
  };
}

/** What is worth telling the coach after a set; mostly nothing. */
export function recommendForSets(context: SetRecommendationContext): SetRecommendationCard | null {
  const input = buildCardEngineInput(context);
  return input && buildRecommendationCard(recommendNextSet(input).decision, context);
}

/**
 * Also narrows the type, so a caller may read the card's fields after a true result. Null gives
 * false.
 */
export function isWarningCard(card: SetRecommendationCard | null): card is SetRecommendationCard {
  return card?.type === 'technique_warning';
}

function buildCardEngineInput(context: SetRecommendationContext): SetRecommendationInput | null {
  const performed = context.currentSets.filter(isSetNotSkipped);
  const currentSet = performed.at(-1);
  // With no sets, or only skipped ones, there is nothing to judge and no card.
  if (!currentSet) return null;
  const plan = effectivePlan(context);
  const range = plan && parseRepRange(plan.reps);
  return {
    currentSet,
    previousComparableSet: context.previousSets?.findLast(
      (set) => isSetNotSkipped(set) && set.exerciseId === context.exercise.id,
    ),
    plannedReps: range?.min,
    plannedRepsMax: range?.max,
    plannedSets: plan?.sets,
    completedSetsCount: performed.length,
    isFreeWorkout: !plan,
    currentExerciseSets: performed.slice(0, -1),
    restPlannedSec: plan?.restSec,
  };
}

function buildRecommendationCard(
  decision: NextSetDecision,
  context: SetRecommendationContext,
): SetRecommendationCard | null {
  const performed = context.currentSets.filter(isSetNotSkipped);
  const last = performed.at(-1);
  const message = last && messageOf(decision, performed, last, effectivePlan(context));
  if (!message) return null;
  const { type, severity, title, explanation, step, plannedSets, plannedRepsMin } = message;
  // A bodyweight set has no number to step from, so its card carries the message without a
  // suggested weight.
  const hasStep = step !== undefined && last.weight !== undefined;
  return defined({
    recommendationId: `${context.session.id}:${context.exercise.id}:${performed.length - 1}:${type}`,
    type,
    severity,
    confidence: decision.confidence,
    title,
    explanation,
    suggestedWeight: hasStep ? Math.max(0, roundWeight(last.weight + step)) : undefined,
    createdAt: last.completedAt,
    basedOn: defined({
      triggerSetIndex: last.setIndex,
      plannedSets,
      plannedRepsMin,
      lastSetWeight: last.weight,
      lastSetReps: last.reps,
      lastSetEffort: last.effort,
      lastSetTechniqueStatus: last.techniqueStatus,
    }),
  });
}

interface CardMessage extends Pick<SetRecommendationCard, 'type' | 'severity' | 'title' | 'explanation'> {
  /**
   * The signed change in kilograms, negative for a reduction. A message without a step suggests no
   * weight.
   */
  readonly step?: number;
  readonly plannedSets?: number | undefined;
  readonly plannedRepsMin?: number | undefined;
}

function messageOf(
  { type, confidence }: NextSetDecision,
  performed: readonly WorkoutSet[],
  last: WorkoutSet,
  plan: PlannedEntry | undefined,
): CardMessage | null {
  // A reduction that follows from the scores alone gets no card. The status is checked again
  // because the decision does not say why it was made.
  if (type === 'reduceWeight' && last.techniqueStatus === 'issue') {
    return {
      type: 'technique_warning',
      severity: 'warning',
      title: 'Проверьте технику',
      explanation:
        'В последнем подходе отмечено нарушение техники. Перед следующим подходом снизьте нагрузку или увеличьте отдых.',
      step: -WEIGHT_STEP_KG,
    };
  }
  if (type === 'finishExercise') {
    const minimum = plan && parseRepRange(plan.reps)?.min;
    const done = plan
      ? `Выполнено ${performed.length} из ${countWithPlural(plan.sets, 'запланированного подхода', 'запланированных подходов', 'запланированных подходов')}.`
      : `${pickPluralRu(performed.length, 'Выполнен', 'Выполнено', 'Выполнено')} ${countWithPlural(performed.length, 'подход', 'подхода', 'подходов')}.`;
    return {
      type: 'finish_exercise',
      severity: 'action',
      title: 'Упражнение выполнено',
      explanation: minimum ? `${done} Минимальный план по повторениям (${minimum}) выполнен.` : done,
      plannedSets: plan?.sets,
      plannedRepsMin: minimum,
    };
  }
  // Looks at performed sets, so a skipped set between two easy ones does not part them. After a
  // single set there is no second one, and even a confident increase stays silent.
  const twoEasy = last.effort === 1 && performed.at(-2)?.effort === 1;
  if (type !== 'increaseWeight' || !twoEasy || confidence < CONFIDENT) return null;
  return {
    type: 'increase_weight',
    severity: 'notice',
    title: 'Можно увеличить вес',
    explanation: 'Два последних подхода выполнены в верхней границе диапазона с высоким запасом и хорошей техникой.',
    step: WEIGHT_STEP_KG,
    plannedSets: plan?.sets,
  };
}

/**
 * The override replaces single fields: 3 sets with 90 s of rest and an override of 5 sets become 5
 * sets with 90 s. Without a planned entry the override has no effect.
 */
function effectivePlan({ plannedEntry, override }: SetRecommendationContext): PlannedEntry | undefined {
  return plannedEntry && { ...plannedEntry, ...override };
}
