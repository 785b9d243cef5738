import { sumOf } from '@/core/arithmetic';
import { toDbId } from '@/core/ids/dbIds';
import { callRpcVoid } from '@/core/rest/restRequest';
import { insertRowsIgnoreDuplicates } from '@/core/rest/writeRows';
import { createEmptyAppState } from '@/model/document/emptyState';
import type { AppState } from '@/model/records/appState';
import type { Client } from '@/model/records/client';
import type { Session, SessionStatus } from '@/model/records/session';
import type { ExerciseExecution, WorkoutSet } from '@/model/records/workout';
import { changedSpan } from '@/model/slices/changedSpan';
import { replacedAndAppended, upsertById, without } from '@/model/slices/listEdits';
import { byId } from '@/model/slices/sliceIndex';
import type { SavedRows } from '@/model/workouts/marks/rowChanges';
import { isRecordedByClient } from '@/model/workouts/session/recordedBy';
import { executionsOfSession, setRowsOfSession } from '@/model/workouts/workoutIndex';
import type { OutsideWrite } from '@/persistence/changes/documentEdits';
import type { DocumentWatch } from '@/persistence/load/documentWatch';
import { createRegulationVersionSync } from '@/persistence/regulation/versionSync';
import { toSessionRow } from '@/persistence/rows/sessionRows';
import type { SessionFacts } from '@/state/dataStore';
import { type CloudDocument, coachRowsOfSession } from './cloudState';
import type { CloudTable } from './cloudTable';
import { TABLES } from './cloudTables';
import { collectInvalidCloudIds, runSavePipeline } from './savePipeline';
import type { SaveRun } from './saveRun';
import { MAX_BATCH_LENGTH } from './sendRows';
import { pendingWrites, upsertPending } from './tableWrites';
import { trackPendingRows } from './trackPendingRows';

/** So many new rows are written before another device could read half of them. */
const SHORT_SAVE_ROWS = 50;

/** Brings the server up to the document. Its calls must not overlap. */
interface CloudSaver {
  /** The server holds `loaded`; the coach goes on with `opened`, which may hold more. */
  start(loaded: CloudDocument, opened: AppState): void;
  /** The document as a load has put it right by itself. */
  correct(corrected: AppState): void;
  /** A backup has replaced the document. */
  restore(before: AppState, restored: AppState): void;
  /** Knows of no row any more: the next save sends everything and deletes nothing. */
  forget(): void;
  learn(writes: readonly OutsideWrite[]): void;
  /** The session as the server held it when this device last wrote or read it; null while nothing is known of it. */
  knownSession(sessionId: string): KnownSession | null;
  save(state: AppState): Promise<void>;
  canStore(state: AppState): boolean;
  /**
   * Sends the marks of a live workout ahead of the save, which then has no need to. Gives those that were sent:
   * none while their session is not known to be on the server, as in the offline copy.
   */
  pushFacts(facts: SessionFacts, document?: SessionFacts): Promise<readonly object[]>;
  /** A message can't be stored before its session is. Until the document is loaded, one that is there stays as it is. */
  pushSession(session: Session): Promise<void>;
  /** What the save of this state has left undone; null when it has not even been looked at. */
  unsaved(state: AppState): ReadonlySet<string> | null;
}

export interface KnownSession {
  /** Null while a change of it waits to be saved. */
  readonly status: SessionStatus | null;
  readonly exerciseExecutions: SavedRows<ExerciseExecution>;
  readonly workoutSets: SavedRows<WorkoutSet>;
}

export function createCloudSaver(
  auth: SaveRun['auth'],
  coachId: string,
  watch: DocumentWatch,
  { timesOf, overtaken }: Pick<SaveRun, 'timesOf' | 'overtaken'>,
  onRemindersSynced: (ids: readonly string[]) => void,
): CloudSaver {
  const nothingKnown = () =>
    trackPendingRows({ state: createEmptyAppState(), exercises: [], hasRegulation: false }, coachId);
  const line = { batchLength: MAX_BATCH_LENGTH };
  let pending = nothingKnown();
  let isStarted = false;
  /** New rows that the last save could not write, with those that hang on them. */
  let refusedRows = 0;
  let syncVersions = createRegulationVersionSync(auth, coachId);

  function startRun(state: AppState): SaveRun {
    pending.advance(state);
    const { ensureNotErased } = watch;
    return {
      auth,
      coachId,
      pending,
      state,
      line,
      skipped: new Set(),
      missingIds: new Set(),
      refusals: [],
      overtaken,
      timesOf,
      ensureNotErased,
    };
  }

  const countNewRows = (run: SaveRun) =>
    sumOf(
      Object.values(TABLES),
      (table) => pendingWrites(run, table).filter(({ versions }) => versions.has(null)).length,
    );

  /** The records are taken for a version of the document, so the next save sees only what differs from them. */
  async function push(slices: Partial<AppState>, tables: CloudTable[], records: readonly { readonly id: string }[]) {
    const run = startRun({ ...pending.state(), ...slices });
    const ids = new Set(records.map(({ id }) => id));
    const sent = new Set<string>();
    for (const table of tables) {
      const rows = pendingWrites(run, table).filter(({ key }) => ids.has(key));
      await upsertPending(run, table, rows);
      for (const { key } of rows) if (!pending.ofTable(table).has(key)) sent.add(key);
    }
    if (run.refusals[0]) throw run.refusals[0].error;
    return records.filter(({ id }) => sent.has(id));
  }

  return {
    start(loaded, opened) {
      const fresh = trackPendingRows(loaded, coachId);
      fresh.advance(opened, { restoring: true });
      pending = fresh;
      isStarted = true;
    },
    correct(corrected) {
      // On the offline copy it does not know what the server has.
      if (isStarted) pending.advance(corrected, { correcting: true });
    },
    restore(before, restored) {
      // What polls have brought until then is the server's.
      pending.advance(before);
      pending.advance(restored, { restoring: true });
    },
    forget() {
      pending = nothingKnown();
      isStarted = false;
      syncVersions = createRegulationVersionSync(auth, coachId);
    },
    learn: (writes) => pending.learn(writes),
    knownSession(sessionId) {
      const session = byId(pending.state().sessions).get(sessionId);
      if (!isStarted || !session) return null;
      const { executions, sets } = coachRowsOfSession(pending.state(), sessionId);
      const unsaved = (table: CloudTable) => new Set(pending.ofTable(table).keys());
      return {
        status: pending.ofTable(TABLES.sessions).has(sessionId) ? null : session.status,
        exerciseExecutions: { rows: executions, unsaved: unsaved(TABLES.executions) },
        workoutSets: { rows: sets, unsaved: unsaved(TABLES.sets) },
      };
    },
    async save(state) {
      const run = startRun(state);
      const reminders = pendingWrites(run, TABLES.reminders);
      const isLong = watch.hasOpenLongSave() || countNewRows(run) > refusedRows + SHORT_SAVE_ROWS;
      await runSavePipeline(run, {
        async begin() {
          const hasRows = Object.values<CloudTable>(TABLES).some((table) => pending.ofTable(table).size > 0);
          if (hasRows) await watch.ensureCurrent();
          if (isLong) await watch.markLongSave(true);
        },
        async end() {
          refusedRows = countNewRows(run);
          if (isLong) await watch.markLongSave(false);
        },
        async syncRegulationVersions() {
          // A version of rules that the server has refused would ask a client to accept what is not in force.
          if (pending.ofTable(TABLES.regulation).size > 0) return;
          const overrides = pending.ofTable(TABLES.policyOverrides);
          const isLeftOut = ({ id }: Client) =>
            (run.missingIds.size > 0 && run.missingIds.has(toDbId(id))) || overrides.get(id)?.refused === true;
          await syncVersions({ ...state, clients: without(state.clients, isLeftOut) });
        },
        remindersSent: () => onRemindersSynced(reminders.filter((row) => !run.skipped.has(row)).map(({ key }) => key)),
      });
    },
    canStore(state) {
      const trial = nothingKnown();
      trial.advance(state);
      return collectInvalidCloudIds({ pending: trial }).length === 0;
    },
    pushFacts(facts, document = facts) {
      const { exerciseExecutions, workoutSets } = pending.state();
      const slices = {
        exerciseExecutions: withFacts(
          exerciseExecutions,
          facts.exerciseExecutions,
          document.exerciseExecutions,
          executionsOfSession,
        ),
        workoutSets: withFacts(workoutSets, facts.workoutSets, document.workoutSets, setRowsOfSession),
      };
      return push(slices, [TABLES.executions, TABLES.sets], [...facts.exerciseExecutions, ...facts.workoutSets]);
    },
    async pushSession(session) {
      if (!isStarted) {
        // Another device may have changed it since: what stands there is for the load to settle. One that was deleted
        // comes back with its workout.
        const rows = [toSessionRow(session, coachId)];
        await callRpcVoid('restore_sessions', { p_changes: rows }, auth.current);
        return insertRowsIgnoreDuplicates('sessions', rows, auth.current);
      }
      await push({ sessions: upsertById(pending.state().sessions, session) }, [TABLES.sessions], [session]);
    },
    unsaved: (state) => (pending.state() === state ? pending.unsaved() : null),
  };
}

function withFacts<T extends SessionFacts[keyof SessionFacts][number]>(
  slice: readonly T[],
  facts: readonly T[],
  ofDocument: readonly T[],
  ofSession: (slice: readonly T[], sessionId: string) => readonly T[],
): readonly T[] {
  const news = facts.filter((fact) => !isRecordedByClient(fact) && !ofSession(slice, fact.sessionId).includes(fact));
  const replacements: [T, T][] = [];
  const added: T[] = [];
  for (const fact of news) {
    const old = ofSession(slice, fact.sessionId).find(({ id }) => id === fact.id);
    if (old) replacements.push([old, fact]);
    else added.push(fact);
  }
  // Mostly the document has nothing else that is new. Its own list then spares each mark the copy of a long one.
  const { start, beforeEnd, afterEnd } = changedSpan(slice, ofDocument);
  const holdsOnlyNews =
    afterEnd - beforeEnd === added.length &&
    ofDocument.slice(start, afterEnd).every((fact, at) => fact === slice[start + at] || news.includes(fact));
  return holdsOnlyNews ? ofDocument : replacedAndAppended(slice, replacements, added);
}
