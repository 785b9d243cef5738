/** What a client did with his former coaches, and taking it along to the present one. */

import { textOrNull } from '@/core/narrow';
import type { RestSession } from '@/core/rest/restRequest';
import { callRpc } from '@/core/rest/restRequest';
import { mergeBuiltinExercises } from '@/model/exercises/builtinOverlay';
import type { AppState } from '@/model/records/appState';
import type { ClientWorkout } from '@/model/records/clientWorkout';
import type { Instant } from '@/model/records/values';
import { readRows } from '@/persistence/coach/tableReads';
import { fromBodyCompositionAnalysisRow, fromBodyMeasurementRow } from '@/persistence/rows/bodyRows';
import { parseClientWorkoutRow } from '@/persistence/rows/clientWorkoutRows';
import { asId, asNumber, asRows, asText } from '@/persistence/rows/columns';
import { fromExerciseRow } from '@/persistence/rows/exerciseRows';
import { fromClientSessionRow } from '@/persistence/rows/sessionRows';
import { fromClientExecutionRow, fromClientWorkoutSetRow } from '@/persistence/rows/workoutRows';

type History = Pick<
  AppState,
  'sessions' | 'exerciseExecutions' | 'workoutSets' | 'exercises' | 'bodyCompositionAnalyses' | 'bodyMeasurements'
>;

export interface PastHistory extends History {
  readonly linkId: string;
  readonly coachUserId: string;
  readonly coachName: string | null;
  /** What he did without the coach. */
  readonly clientWorkouts: readonly ClientWorkout[];
  /** His card with that coach. */
  readonly clientId: string;
  /** He left by himself, or his access was closed. */
  readonly reason: 'switched' | 'lost';
  readonly endedAt: Instant;
  /** That coach has deleted his card, and the history with it. */
  readonly cardDeleted: boolean;
  readonly historyCopiedAt: Instant | null;
}

export async function listMyPastHistory(session: RestSession): Promise<PastHistory[]> {
  return fromPastHistoryRows(await callRpc('list_my_past_history', {}, session));
}

/** Without a link, the newest one. Gives the number of workouts, analyses and measurements copied. */
export async function rpcCopyPastHistory(linkId: string | null, session: RestSession): Promise<number> {
  return asNumber(await callRpc('copy_past_history', { p_link: linkId, p_consent: true }, session));
}

function fromPastHistoryRows(value: unknown): PastHistory[] {
  return asRows(value).map((link) => ({
    linkId: asText(link['link_id']),
    coachUserId: asText(link['coach_id']),
    coachName: textOrNull(link['coach_name']),
    clientId: asId('c', link['client_id']),
    reason: link['reason'] === 'switched' ? 'switched' : 'lost',
    endedAt: asText(link['ended_at']),
    cardDeleted: link['card_deleted'] === true,
    historyCopiedAt: textOrNull(link['history_copied_at']),
    sessions: asRows(link['sessions']).map(fromClientSessionRow),
    exerciseExecutions: asRows(link['exercise_executions']).map(fromClientExecutionRow),
    workoutSets: asRows(link['workout_sets']).map(fromClientWorkoutSetRow),
    clientWorkouts: readRows(asRows(link['client_workouts']), parseClientWorkoutRow),
    exercises: mergeBuiltinExercises(asRows(link['exercises']).map(fromExerciseRow)),
    bodyCompositionAnalyses: asRows(link['body_composition_analyses']).map(fromBodyCompositionAnalysisRow),
    bodyMeasurements: readRows(asRows(link['body_measurements']), fromBodyMeasurementRow),
  }));
}
