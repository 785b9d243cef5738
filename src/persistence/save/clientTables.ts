/**
 * The tables that only a client may write. A save has nothing for them but the records of a backup, and the server
 * takes of those only what it has itself erased in a reset.
 */
import { callRpcVoid } from '@/core/rest/restRequest';
import type { AppState, RecordOf } from '@/model/records/appState';
import { byId } from '@/model/slices/sliceIndex';
import type { PolledSlice } from '@/persistence/coach/restoredRecords';
import { toFriendRequestRow } from '@/persistence/friends/friendRequestCalls';
import { toWholeClientWorkoutRow } from '@/persistence/rows/clientWorkoutRows';
import { toWholeWorkoutMessageRow } from '@/persistence/rows/messageRows';
import {
  toWholePackagePurchaseRow,
  toWholePaymentClaimRow,
  toWholeProgramPurchaseRow,
} from '@/persistence/rows/paymentRows';
import { toWholeBookingRequestRow } from '@/persistence/rows/scheduleRows';
import type { CloudTable } from './cloudTable';
import type { SaveRun } from './saveRun';
import { sendRows } from './sendRows';

export const CLIENT_TABLES = {
  clientMessages: {
    ...ofClients('workoutMessages', 'workout_messages', toWholeWorkoutMessageRow),
    takesRestored: (message: RecordOf<'workoutMessages'>, { sessions }: AppState) =>
      message.author === 'client' && byId(sessions).has(message.sessionId),
  },
  bookingRequests: ofClients(
    'bookingRequests',
    'booking_requests',
    toWholeBookingRequestRow,
    'target_session_id',
    'session_id',
  ),
  paymentClaims: ofClients('paymentClaims', 'payment_claims', toWholePaymentClaimRow),
  packagePurchases: ofClients('packagePurchases', 'package_purchases', toWholePackagePurchaseRow, 'variant_id'),
  programPurchases: ofClients('programPurchases', 'program_purchases', toWholeProgramPurchaseRow, 'program_id'),
  friendRequests: ofClients('friendRequests', 'friend_requests', toFriendRequestRow, 'client_id', 'referrer_client_id'),
  clientOwnWorkouts: ofClients('clientOwnWorkouts', 'client_workouts', toWholeClientWorkoutRow),
} satisfies Record<string, CloudTable>;

/** A row that the server leaves out is done with: no later try would fare better. */
export function restoreClientRows(run: SaveRun, table: CloudTable): Promise<void> {
  return sendRows(run, {
    table,
    rows: [...run.pending.ofTable(table).values()],
    toRow: ({ record }) => table.toRow(record, run.coachId, run.state),
    send: (batch) =>
      callRpcVoid(
        'restore_client_rows',
        { p_table: table.name, p_rows: batch.map(({ row }) => row) },
        run.auth.current,
      ),
  });
}

function ofClients<Slice extends PolledSlice>(
  collection: Slice,
  name: string,
  toRow: CloudTable<RecordOf<Slice>>['toRow'],
  ...parents: string[]
): CloudTable<RecordOf<Slice>> {
  return { name, collection, toRow, takesRestored: () => true, parents };
}
