/*
 * Decides what to do after a set, together with a confidence and the evidence behind it. Fatigue
 * and the weight class are worked out first, because both kinds of verdict report them. A priority
 * reason then settles the matter outright; failing that, points for more and for less weight are
 * added up and their difference is held against a margin. The points come from the earlier set if
 * the weights are comparable, otherwise from the plan, and fatigue and rest are added in both
 * cases. Nothing is stored between calls.
 */
import { clamp, roundTo, sumOf } from '@/core/arithmetic';
import { defined } from '@/core/fields';
import type { DecisionMode } from '@/model/records/workout';
import { assessFatigue, type Fatigue, type JudgedSet } from './fatigue';
import { currentSetScores, fatigueScores, historyScores, type ScoreEntry } from './nextSetScores';
import { historyTrustOf, type WeightClass, weightClassOf } from './weightClass';

/** By how much one side must outscore the other for the weight to change. */
const DECISION_MARGIN = 1.6;
/** So many points in all are full evidence. */
const STRENGTH_DIVISOR = 3;

export interface SetRecommendationInput {
  readonly currentSet: JudgedSet;
  /** From an earlier workout; which one is comparable, the caller decides. */
  readonly previousComparableSet?: JudgedSet | undefined;
  /**
   * Left out, no rep count is too short, and the check for doubled reps has only the earlier set
   * to go by.
   */
  readonly plannedReps?: number | undefined;
  /** Infinite for an open range. */
  readonly plannedRepsMax?: number | undefined;
  readonly plannedSets?: number | undefined;
  /** The current set included. */
  readonly completedSetsCount: number;
  readonly isFreeWorkout: boolean;
  /** The sets before the current one in this workout, oldest first. */
  readonly currentExerciseSets?: readonly JudgedSet[] | undefined;
  readonly restPlannedSec?: number | undefined;
}

/**
 * The scores lead to the first three only. finishExercise comes solely from the priority reason
 * plannedSetsCompleted.
 */
export type NextSetDecisionType = 'increaseWeight' | 'keepWeight' | 'reduceWeight' | 'finishExercise';

export interface NextSetDecision {
  readonly type: NextSetDecisionType;
  readonly confidence: number;
  readonly warningCode?: 'suspiciousSetData' | 'inconsistentEffortAndReps';
}

export type PriorityReason = 'techniqueIssue' | 'suspiciousSetData' | 'plannedSetsCompleted' | 'exceededPlanMax';

interface NextSetExplanation extends Fatigue {
  readonly mode: DecisionMode;
  readonly priorityReason?: PriorityReason;
  readonly weightClass?: WeightClass;
  /**
   * Absent from a priority verdict and when there is no earlier set. In fallback mode it can still
   * be present, as 0 for a weight that is too different.
   */
  readonly historyTrust?: number;
  readonly scoreBreakdown: readonly ScoreEntry[];
  readonly increaseScore: number;
  readonly reduceScore: number;
  /** How one-sided the scores are. */
  readonly clarity: number;
  /** How much there is to go by. */
  readonly strength: number;
  readonly historyQuality: number;
  readonly evidenceQuality: number;
  /**
   * In a scored verdict the mean of historyQuality and evidenceQuality, so from 0.5 without usable
   * history up to 1 for full trust. It caps the confidence, which cannot pass 0.5 in fallback
   * mode.
   */
  readonly quality: number;
  readonly isBodyweight: boolean;
}

export interface NextSetVerdict {
  readonly decision: NextSetDecision;
  readonly explanation: NextSetExplanation;
}

/** What is said of the set whichever way it is decided. */
type Findings = Fatigue & Pick<NextSetExplanation, 'isBodyweight' | 'weightClass'>;

const PRIORITY_DECISIONS: Readonly<Record<PriorityReason, NextSetDecision>> = {
  techniqueIssue: { type: 'reduceWeight', confidence: 1 },
  suspiciousSetData: { type: 'keepWeight', confidence: 0, warningCode: 'suspiciousSetData' },
  plannedSetsCompleted: { type: 'finishExercise', confidence: 1 },
  exceededPlanMax: { type: 'increaseWeight', confidence: 0.9 },
};

/** After a set: more weight, the same, less, or enough. */
export function recommendNextSet(input: SetRecommendationInput): NextSetVerdict {
  const { currentSet, previousComparableSet: earlier } = input;
  const findings: Findings = defined({
    ...assessFatigue(input.currentExerciseSets ?? [], currentSet, input.restPlannedSec),
    isBodyweight: currentSet.weight === undefined,
    weightClass: earlier && weightClassOf(currentSet.weight, earlier.weight),
  });
  const reason = priorityReasonOf(input);
  return reason ? priorityVerdict(reason, findings) : scoredVerdict(input, findings);
}

export function recommendNextSetDecision(input: SetRecommendationInput): NextSetDecision {
  return recommendNextSet(input).decision;
}

/**
 * The order of the checks is the ranking. A technique issue reduces the weight even if all sets
 * are done, and suspect numbers are caught before they can finish the exercise or raise the
 * weight.
 */
function priorityReasonOf(input: SetRecommendationInput): PriorityReason | null {
  const { currentSet, plannedSets, plannedRepsMax } = input;
  if (currentSet.techniqueStatus === 'issue') return 'techniqueIssue';
  if (looksMistyped(input)) return 'suspiciousSetData';
  // Sets beyond the plan also finish the exercise. A free workout skips this check, so a fourth of
  // four sets can still go on to the rep bound.
  if (!input.isFreeWorkout && plannedSets !== undefined && input.completedSetsCount >= plannedSets) {
    return 'plannedSetsCompleted';
  }
  // Reaching the bound is enough: 12 reps of at most 12 ask for more weight. An infinite bound is
  // not reached by a finite rep count, so an open range goes on to the scores.
  return plannedRepsMax !== undefined && currentSet.reps >= plannedRepsMax ? 'exceededPlanMax' : null;
}

function looksMistyped({ currentSet, previousComparableSet: earlier, plannedReps }: SetRecommendationInput): boolean {
  // Exactly double still passes: against 10 planned reps, 20 is accepted and 21 is not. A value
  // missing on either side gives no suspicion.
  const overTwice = (value?: number, usual?: number) => value !== undefined && usual !== undefined && value > usual * 2;
  return (
    overTwice(currentSet.reps, plannedReps) ||
    overTwice(currentSet.reps, earlier?.reps) ||
    overTwice(currentSet.weight, earlier?.weight)
  );
}

function priorityVerdict(priorityReason: PriorityReason, findings: Findings): NextSetVerdict {
  // Suspect data makes the evidence worthless, while clarity stays 1 because the rule itself
  // applies without doubt.
  const quality = priorityReason === 'suspiciousSetData' ? 0 : 1;
  return {
    decision: PRIORITY_DECISIONS[priorityReason],
    explanation: {
      ...findings,
      mode: 'priority',
      priorityReason,
      scoreBreakdown: [],
      increaseScore: 0,
      reduceScore: 0,
      clarity: 1,
      strength: 1,
      historyQuality: quality,
      evidenceQuality: quality,
      quality,
    },
  };
}

/**
 * An easier set at 82.5 kg after 80 kg with the same reps gets 2 + 1.5 = 3.5 points up. Clarity is
 * 1, strength is capped at 1, and a trust of 0.84375 makes the quality 0.921875, which is then the
 * confidence.
 */
function scoredVerdict(input: SetRecommendationInput, findings: Findings): NextSetVerdict {
  const { currentSet, previousComparableSet: earlier, plannedReps } = input;
  const historyTrust = earlier && historyTrustOf(currentSet.weight, earlier.weight);
  // A weight of class different makes reps and effort incomparable, so the earlier set is dropped
  // and the plan takes its place.
  const byHistory = earlier !== undefined && findings.weightClass !== 'different';
  const scoreBreakdown = [
    ...(byHistory ? historyScores(currentSet, earlier) : currentSetScores(currentSet, plannedReps)),
    ...fatigueScores(findings),
  ];
  const increaseScore = sumOf(scoreBreakdown, (entry) => entry.increaseScore);
  const reduceScore = sumOf(scoreBreakdown, (entry) => entry.reduceScore);
  // Sums of tenths are not exact, and a lead of just the margin must count.
  const lead = roundTo(increaseScore - reduceScore, 9);
  const total = roundTo(increaseScore + reduceScore, 9);

  const clarity = total > 0 ? Math.abs(lead) / total : 0;
  const strength = Math.min(1, total / STRENGTH_DIVISOR);
  const historyQuality = byHistory ? (historyTrust ?? 0) : 0;
  const quality = (historyQuality + 1) / 2;
  const type = decisionTypeOf(lead);
  // Without planned reps the comparison is with 0, so no set counts as short. The warning is given
  // only when the weight is kept, where the two signs have largely cancelled out.
  const easyButShort = currentSet.effort === 1 && currentSet.reps < (plannedReps ?? 0);

  return {
    decision: defined({
      type,
      confidence: clamp(clarity * strength * quality, 0, 1),
      warningCode: type === 'keepWeight' && easyButShort ? 'inconsistentEffortAndReps' : undefined,
    }),
    explanation: defined({
      ...findings,
      mode: byHistory ? 'history' : 'fallback',
      historyTrust,
      scoreBreakdown,
      increaseScore,
      reduceScore,
      clarity,
      strength,
      historyQuality,
      evidenceQuality: 1,
      quality,
    }),
  };
}

function decisionTypeOf(lead: number): NextSetDecisionType {
  // The comparison is strict, so a lead of exactly 1.6 changes the weight. Held reps alone (1.5)
  // keep it, and declined reps alone (1.7) reduce it.
  if (Math.abs(lead) < DECISION_MARGIN) return 'keepWeight';
  return lead > 0 ? 'increaseWeight' : 'reduceWeight';
}
