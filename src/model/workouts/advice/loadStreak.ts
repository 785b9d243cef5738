/*
 * Turns an exercise's workout history into one verdict per workout and looks for an unbroken run
 * of like verdicts that starts at the newest. A held session goes in front of its collected
 * history, evaluateHistory runs the last set of each workout through recommendNextSet, and
 * pickLoadStreak tests the results against the streak rules. Order carries meaning throughout:
 * entries run newest first, so the next index is the earlier workout and a run is a prefix of the
 * list.
 */
import { sumOf } from '@/core/arithmetic';
import { formatTrainingCount } from '@/core/text/plural';
import type { LocalDate } from '@/model/records/values';
import { isHeldStatus } from '@/model/sessions/sessionStatus';
import { byId } from '@/model/slices/sliceIndex';
import {
  collectExerciseHistory,
  type ExerciseHistoryEntry,
  HISTORY_DEPTH,
  historyEntryOf,
} from '@/model/workouts/history/exerciseHistory';
import type { ExerciseInSession, WorkoutRecords } from '@/model/workouts/workoutRecords';
import { type NextSetDecisionType, recommendNextSet, type SetRecommendationInput } from './nextSet';
import { historyTrustOf, type WeightClass } from './weightClass';

/**
 * Scales down the history trust of an entry marked crossProgram: a trust of 0.8 counts as 0.56 in
 * the streak score.
 */
const CROSS_PROGRAM_TRUST = 0.7;
/**
 * A run ends at a verdict below this value. The same effort and reps at 72 kg after 80 kg have a
 * trust of 0.5 and, without fatigue or rest points, a confidence of 1 × 0.5 × 0.75 = 0.375, which
 * is too little.
 */
const CONFIDENCE_FLOOR = 0.4;
const STABLE_FATIGUE_LIMIT = 2;

/** The verdict on the last set of one workout. */
interface SessionEvaluation {
  readonly sessionId: string;
  readonly date: LocalDate;
  readonly decisionType: NextSetDecisionType;
  readonly confidence: number;
  readonly weightClass: WeightClass | undefined;
  readonly historyTrust: number;
  /**
   * The trust after the cross-program reduction. The streak averages use this one, while
   * historyTrust keeps the unreduced value.
   */
  readonly effectiveHistoryTrust: number;
  readonly crossProgram: boolean;
  readonly hasTechniqueIssue: boolean;
  readonly fatigueScore: number;
}

export type LoadDirection = 'persistentDifficulty' | 'progressionReady' | 'stablePerformance';

export interface LoadStreak {
  readonly exerciseId: string;
  readonly exerciseName: string;
  readonly direction: LoadDirection;
  readonly length: number;
  readonly evidence: readonly SessionEvaluation[];
  readonly avgConfidence: number;
  readonly avgHistoryTrust: number;
  /**
   * Length × average confidence × average trust. Three workouts averaging 0.5 and 0.8 score 1.2. A
   * run with no trust at all scores 0 but is still returned.
   */
  readonly streakScore: number;
}

type PlannedLoad = Pick<SetRecommendationInput, 'plannedReps' | 'plannedSets'>;

interface StreakRule {
  readonly direction: LoadDirection;
  readonly minLength: number;
  readonly continues: (evaluation: SessionEvaluation) => boolean;
}

/**
 * Difficulty has no confidence floor, so a hesitant reduceWeight still extends the run. For the
 * other two the floor also shuts out suspicious data, which comes as keepWeight with confidence 0.
 */
const STREAK_RULES: readonly StreakRule[] = [
  { direction: 'persistentDifficulty', minLength: 2, continues: ({ decisionType }) => decisionType === 'reduceWeight' },
  {
    direction: 'progressionReady',
    minLength: 2,
    continues: ({ decisionType, confidence }) => decisionType === 'increaseWeight' && confidence >= CONFIDENCE_FLOOR,
  },
  {
    direction: 'stablePerformance',
    minLength: 3,
    // A fatigue score of 1 still counts as stable, and a score of 2 ends the run.
    continues: ({ decisionType, confidence, fatigueScore }) =>
      (decisionType === 'keepWeight' || decisionType === 'finishExercise') &&
      confidence >= CONFIDENCE_FLOOR &&
      fatigueScore < STABLE_FATIGUE_LIMIT,
  },
];

const STREAK_TEXTS: Readonly<Record<LoadDirection, { label: string; detail: string }>> = {
  persistentDifficulty: { label: 'Нагрузка остаётся тяжёлой', detail: 'Снижение рекомендовано' },
  progressionReady: { label: 'Готов к прогрессии', detail: 'Повышение рекомендовано' },
  stablePerformance: { label: 'Стабильное выполнение', detail: 'Рабочий вес подтверждён' },
};

/** The streak as of a held session, that session counted. */
export function loadStreakForSession(
  records: WorkoutRecords,
  exercise: ExerciseInSession,
  exerciseName: string,
  planned: PlannedLoad = {},
  limit = HISTORY_DEPTH,
): LoadStreak | null {
  // A session that is not found or not held gives no entry, and the result is then null rather
  // than a streak of the earlier workouts.
  const session = byId(records.sessions).get(exercise.sessionId);
  const own = session && isHeldStatus(session.status) ? historyEntryOf(records, session, exercise) : null;
  if (!own) return null;
  // The own entry must stand first, since evaluateHistory compares index 0 with index 1. The limit
  // is applied to the collected part only, and the own entry comes on top of it.
  const history = [own, ...collectExerciseHistory(records, exercise, limit)];
  return pickLoadStreak(exercise.exerciseId, exerciseName, evaluateHistory(history, planned));
}

/** Each workout is judged against the one before it. */
export function evaluateHistory(
  history: readonly ExerciseHistoryEntry[],
  planned: PlannedLoad = {},
): SessionEvaluation[] {
  return history.map(({ session, lastSet, allSets, crossProgram }, index) => {
    // The oldest entry has nothing after it. It is judged on its own sets and the plan, with a
    // history trust of 0, which pulls down the average of a run that reaches it.
    const earlier = history[index + 1]?.lastSet;
    const historyTrust = earlier ? historyTrustOf(lastSet.weight, earlier.weight) : 0;
    // No upper rep bound is passed, so exceededPlanMax cannot decide here. Without plannedSets,
    // finishExercise cannot come up either.
    const { decision, explanation } = recommendNextSet({
      currentSet: lastSet,
      previousComparableSet: earlier,
      completedSetsCount: allSets.length,
      isFreeWorkout: !session.programId,
      currentExerciseSets: allSets.slice(0, -1),
      plannedReps: planned.plannedReps,
      plannedSets: planned.plannedSets,
    });
    return {
      sessionId: session.id,
      date: session.date,
      decisionType: decision.type,
      confidence: decision.confidence,
      weightClass: explanation.weightClass,
      historyTrust,
      effectiveHistoryTrust: crossProgram ? historyTrust * CROSS_PROGRAM_TRUST : historyTrust,
      crossProgram,
      hasTechniqueIssue: lastSet.techniqueStatus === 'issue',
      fatigueScore: explanation.fatigueScore,
    };
  });
}

/** The evaluations come newest first. The newest can continue one rule only, so two streaks never compete. */
export function pickLoadStreak(
  exerciseId: string,
  exerciseName: string,
  evaluations: readonly SessionEvaluation[],
): LoadStreak | null {
  for (const { direction, minLength, continues } of STREAK_RULES) {
    // An index of -1 means that no evaluation breaks the rule, so the whole list is the run. An
    // empty list also gives -1, and its length of 0 then fails the minimum, which keeps the
    // divisions below from dividing by zero.
    const end = evaluations.findIndex((evaluation) => !continues(evaluation));
    const evidence = end < 0 ? evaluations : evaluations.slice(0, end);
    const { length } = evidence;
    if (length < minLength) continue;
    const avgConfidence = sumOf(evidence, (item) => item.confidence) / length;
    const avgHistoryTrust = sumOf(evidence, (item) => item.effectiveHistoryTrust) / length;
    const streakScore = length * avgConfidence * avgHistoryTrust;
    return { exerciseId, exerciseName, direction, length, evidence, avgConfidence, avgHistoryTrust, streakScore };
  }
  return null;
}

export function progressionSignalLabel(direction: LoadDirection): string {
  return STREAK_TEXTS[direction].label;
}

export function loadStreakDetail(direction: LoadDirection, length: number): string {
  return `${STREAK_TEXTS[direction].detail} ${formatTrainingCount(length)} подряд`;
}
