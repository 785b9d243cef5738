/** What the coach's other devices change in a session while this one shows it. */
import type { AuthSessionRef } from '@/core/auth/authSession';
import { changesOnServer, type RowChange } from '@/model/workouts/marks/rowChanges';
import { WHOLE } from '@/persistence/changes/changedFields';
import type { CollectionName } from '@/persistence/changes/collections';
import type { OutsideWrite } from '@/persistence/changes/documentEdits';
import { fromSessionRow } from '@/persistence/rows/sessionRows';
import type { KnownSession } from '@/persistence/save/cloudSaver';
import type { ServerGroups } from '@/state/dataStore';
import { listFactsOf } from './clientFactCalls';
import { selectRowById } from './tableReads';

export interface OwnWork {
  /** The session as the server held it when this device last wrote or read it; null while nothing is known of it. */
  knownSession(sessionId: string): KnownSession | null;
  /** These versions came from the server, and the document is getting them in this very turn. */
  takeOver(writes: readonly OutsideWrite[]): void;
}

type Calls = Pick<ServerGroups['workoutSets'], 'listOtherDevicesChanges' | 'takeFromOtherDevices'>;

export function otherDevicesCalls(auth: AuthSessionRef, coachId: string, own: OwnWork): Calls {
  return {
    async listOtherDevicesChanges(sessionId) {
      // Before the server is asked: what is saved meanwhile may be missing in its answer.
      const known = own.knownSession(sessionId);
      if (!known) return null;
      const [facts, row] = await Promise.all([
        listFactsOf('coach', coachId, sessionId, auth.current),
        selectRowById('sessions', sessionId, auth.current),
      ]);
      // A session that another device has deleted comes back whole with the next edit here.
      if (!row) return null;
      const { status } = fromSessionRow(row);
      return {
        exerciseExecutions: changesOnServer(known.exerciseExecutions, facts.exerciseExecutions),
        workoutSets: changesOnServer(known.workoutSets, facts.workoutSets),
        status: known.status === null || known.status === status ? null : status,
      };
    },
    takeFromOtherDevices({ exerciseExecutions, workoutSets }) {
      own.takeOver([...writesOf('exerciseExecutions', exerciseExecutions), ...writesOf('workoutSets', workoutSets)]);
    },
  };
}

function writesOf(collection: CollectionName, changes: readonly RowChange<{ readonly id: string }>[]): OutsideWrite[] {
  return changes.map(({ before, after }) => ({
    collection,
    key: (after ?? before)?.id ?? '',
    record: after,
    superseded: [WHOLE],
  }));
}
