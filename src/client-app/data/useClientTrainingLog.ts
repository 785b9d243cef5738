import { useToday } from '@/core/dates/useClock';
import type { LinkedBundle } from '@/model/client-app/clientBundle';
import { clientTrainingLog, type TrainingLog } from '@/model/client-app/trainingLog';

/** The client's workouts up to today, and his history in every exercise. */
export function useClientTrainingLog(data: LinkedBundle): TrainingLog {
  return clientTrainingLog(data, useToday());
}
