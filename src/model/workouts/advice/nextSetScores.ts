/*
 * Turns the facts about a set into weighted arguments for raising or lowering the weight. A caller
 * takes either the history scores or the current-set scores, adds the fatigue scores and sums both
 * sides. The points only mean something against the decision margin of that caller, so a change
 * here shifts the verdicts there.
 */
import type { Fatigue, JudgedSet } from './fatigue';

const HISTORY_SCORES = { EFFORT_IMPROVED: 2, EFFORT_WORSENED: 2, REPS_OK: 1.5, REPS_DECLINED: 1.7 };
/**
 * Easy effort with enough reps makes 3.5 up. Hard effort with enough reps makes 1.5 down against 1
 * up, a lead too small to act on, while short reps reduce the weight by themselves with 2.
 */
const CURRENT_SET_SCORES = { EFFORT_EASY: 2.5, EFFORT_HARD: 1.5, REPS_OK: 1, REPS_SHORT: 2 };
const FATIGUE_SCORES = { PER_SIGNAL: 0.3, REST_ELEVATED: 0.2, REST_EXCEEDED: 0.5 };

export type ScoreReason =
  | 'historyEffortImproved'
  | 'historyEffortWorsened'
  | 'historyRepsOk'
  | 'historyRepsDeclined'
  | 'currentEffortEasy'
  | 'currentEffortHard'
  | 'currentRepsOk'
  | 'currentRepsShort'
  | 'fatigueAccumulated'
  | 'restElevated'
  | 'restExceeded';

/** One argument for more weight or for less. */
export interface ScoreEntry {
  readonly reason: ScoreReason;
  readonly increaseScore: number;
  readonly reduceScore: number;
}

/**
 * Equal effort adds no entry, but the reps add one either way, so the list is not empty.
 */
export function historyScores(current: JudgedSet, earlier: JudgedSet): ScoreEntry[] {
  const scores: ScoreEntry[] = [];
  if (current.effort < earlier.effort) scores.push(up('historyEffortImproved', HISTORY_SCORES.EFFORT_IMPROVED));
  if (current.effort > earlier.effort) scores.push(down('historyEffortWorsened', HISTORY_SCORES.EFFORT_WORSENED));
  if (current.reps >= earlier.reps) scores.push(up('historyRepsOk', HISTORY_SCORES.REPS_OK));
  else scores.push(down('historyRepsDeclined', HISTORY_SCORES.REPS_DECLINED));
  return scores;
}

/**
 * With no planned reps the target is 0 and the reps count as sufficient.
 */
export function currentSetScores(current: JudgedSet, plannedReps = 0): ScoreEntry[] {
  const scores: ScoreEntry[] = [];
  if (current.effort === 1) scores.push(up('currentEffortEasy', CURRENT_SET_SCORES.EFFORT_EASY));
  if (current.effort === 3) scores.push(down('currentEffortHard', CURRENT_SET_SCORES.EFFORT_HARD));
  if (current.reps >= plannedReps) scores.push(up('currentRepsOk', CURRENT_SET_SCORES.REPS_OK));
  else scores.push(down('currentRepsShort', CURRENT_SET_SCORES.REPS_SHORT));
  return scores;
}

/**
 * Fatigue and rest argue only for less weight. Three signals and an exceeded rest make 0.9 + 0.5 =
 * 1.4, short of the margin unless the set itself adds to it.
 */
export function fatigueScores({ fatigueScore, restStatus }: Fatigue): ScoreEntry[] {
  const scores: ScoreEntry[] = [];
  if (fatigueScore > 0) scores.push(down('fatigueAccumulated', fatigueScore * FATIGUE_SCORES.PER_SIGNAL));
  if (restStatus === 'elevated') scores.push(down('restElevated', FATIGUE_SCORES.REST_ELEVATED));
  if (restStatus === 'exceeded') scores.push(down('restExceeded', FATIGUE_SCORES.REST_EXCEEDED));
  return scores;
}

function up(reason: ScoreReason, score: number): ScoreEntry {
  return { reason, increaseScore: score, reduceScore: 0 };
}

function down(reason: ScoreReason, score: number): ScoreEntry {
  return { reason, increaseScore: 0, reduceScore: score };
}
