import type { AppState } from '@/model/records/appState';
import { byId, NONE } from '@/model/slices/sliceIndex';
import { type AppAction, appReducer, isSaveRelevantChange } from '@/state/appReducer';

/**
 * The baseline is the document as the clients were last told of it. The coach's changes pile up against it; what other
 * people changed is taken into it, so that it never reads as his.
 */
export function advanceBaseline(baseline: AppState, before: AppState, after: AppState, action: AppAction): AppState {
  if (action.type === 'IMPORT_STATE') return after;
  // With nothing to tell, the baseline stays the document itself and keeps no second one alive.
  const isOfOthers = action.type === 'MERGE_COACH_ROWS' || !isSaveRelevantChange(before, after, action);
  if (baseline === before && isOfOthers) return after;
  const merge = after === before ? null : othersChanges(action, before, baseline);
  return merge ? appReducer(baseline, merge) : baseline;
}

/** Null for the coach's own actions, and for the clients' marks: no notice reads those, and their lists are long. */
function othersChanges(action: AppAction, document: AppState, baseline: AppState): AppAction | null {
  const of = <Slice extends keyof AppState>(slice: Slice) => [document[slice], baseline[slice]] as const;
  switch (action.type) {
    case 'MERGE_BOOKING_REQUESTS':
      return { ...action, payload: withoutEchoes(action.payload, ...of('bookingRequests')) };
    case 'MERGE_PAYMENT_CLAIMS':
      return { ...action, payload: withoutEchoes(action.payload, ...of('paymentClaims')) };
    case 'MERGE_PACKAGE_PURCHASES':
      return { ...action, payload: withoutEchoes(action.payload, ...of('packagePurchases')) };
    case 'MERGE_PROGRAM_PURCHASES':
      return { ...action, payload: withoutEchoes(action.payload, ...of('programPurchases')) };
    case 'MERGE_FRIEND_REQUESTS':
      return { ...action, payload: withoutEchoes(action.payload, ...of('friendRequests')) };
    case 'MERGE_WORKOUT_MESSAGES':
      return { ...action, payload: withoutEchoes(action.payload, ...of('workoutMessages')) };
    case 'MERGE_BODY_COMPOSITION_ANALYSES':
      return { ...action, payload: withoutEchoes(action.payload, ...of('bodyCompositionAnalyses')) };
    case 'MERGE_BODY_MEASUREMENTS':
      return { ...action, payload: withoutEchoes(action.payload, ...of('bodyMeasurements')) };
    default:
      return null;
  }
}

/** The server's list repeats the coach's own answers and messages: for those the baseline keeps what it had. */
function withoutEchoes<T extends { readonly id: string; readonly status?: string }>(
  incoming: readonly T[],
  held: readonly T[],
  told: readonly T[],
): readonly T[] {
  return incoming.flatMap((record) => {
    const own = byId(held).get(record.id);
    return own && own.status === record.status ? (byId(told).get(record.id) ?? NONE) : record;
  });
}
