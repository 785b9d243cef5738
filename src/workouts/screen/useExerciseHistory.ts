/*
 * Works out one exercise's previous sets and a hint from the advice and the last of those sets.
 */
import { useMemo } from 'react';
import { progressionAdviceMap } from '@/model/workouts/advice/exerciseAdvice';
import { previousSetsForExercise } from '@/model/workouts/history/previousSets';
import { planHintText } from '@/model/workouts/prefill/planAdjustment';
import type { ExerciseInSession, WorkoutRecords } from '@/model/workouts/workoutRecords';

/** The exercise's sets of last time, and the line that says how today should differ from them. */
export function useExerciseHistory(history: WorkoutRecords, { sessionId, clientId, exerciseId }: ExerciseInSession) {
  // Depends on the three ids and not on the object they came in, so a caller may pass a new
  // literal on each render without a recalculation.
  return useMemo(() => {
    const place = { sessionId, clientId, exerciseId };
    const previousSets = previousSetsForExercise(history, place);
    const advice = progressionAdviceMap(history, place, [exerciseId]).get(exerciseId);
    const text = planHintText(advice, previousSets.at(-1));
    // The tone is read from the text: a leading '↑' means 'up', any other text 'down', and no text
    // gives a null hint.
    return { previousSets, hint: text ? ({ tone: text.startsWith('↑') ? 'up' : 'down', text } as const) : null };
  }, [history, sessionId, clientId, exerciseId]);
}
