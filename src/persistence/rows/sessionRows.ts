/** A session, and what it changes in its program: the order of the exercises and single entries. */

import { defined } from '@/core/fields';
import { toDbId, toDbIdOrNull, toDbIds } from '@/core/ids/dbIds';
import { xorUuids } from '@/core/ids/derivedIds';
import type { Row } from '@/core/rest/selectAll';
import { normalizeDurationHours } from '@/model/money/sessionUnits';
import type { AppState } from '@/model/records/appState';
import { SESSION_STATUSES, type Session } from '@/model/records/session';
import type { OrderKey, SessionExerciseOverride } from '@/model/records/workout';
import {
  asId,
  asIds,
  asText,
  asTexts,
  choiceIfAny,
  flagIfOn,
  idIfAny,
  idOrNull,
  numberIfAny,
  textIfAny,
  textIfFilled,
} from './columns';

/**
 * The deduction state is spread over two columns: contractId null gives no_deduction true, while a
 * contract id or undefined gives null there. The ?? on absence_charged keeps false apart from
 * absent. A plan name of blanks alone is trimmed to nothing and stored as null. sessionType and
 * fromPastCoach are not written, so a change to them is not saved through this row.
 */
export function toSessionRow(session: Session, coachId: string) {
  return {
    id: toDbId(session.id),
    coach_id: coachId,
    client_id: toDbId(session.clientId),
    program_id: toDbIdOrNull(session.programId),
    day_id: toDbIdOrNull(session.dayId),
    date: session.date,
    time: session.time,
    status: session.status,
    comment: session.comment,
    completed_exercise_ids: toDbIds(session.completedExerciseIds ?? []),
    // Two columns keep three states apart: a package, never deducted, and left to the deduction rules.
    contract_id: toDbIdOrNull(session.contractId),
    no_deduction: session.contractId === null || null,
    absence_charged: session.absenceCharged ?? null,
    recurrence_group_id: session.recurrenceGroupId ?? null,
    duration_hours: normalizeDurationHours(session.durationHours) ?? null,
    from_notebook: session.fromNotebook ?? null,
    plan_name: session.planName?.trim() || null,
  };
}

/**
 * contractId reverses the two columns of toSessionRow: a contract id wins, else no_deduction true
 * gives null, else undefined leaves the session to the deduction rules. Null and undefined
 * therefore mean different things here and must not be merged. An unknown status reads as
 * 'planned', and sessionType is null whatever the row holds.
 */
export function fromSessionRow(row: Row): Session {
  return defined({
    id: asId('se', row['id']),
    clientId: asId('c', row['client_id']),
    programId: idOrNull('p', row['program_id']),
    dayId: idOrNull('d', row['day_id']),
    date: asText(row['date']),
    time: asText(row['time']),
    status: choiceIfAny(SESSION_STATUSES, row['status']) ?? 'planned',
    comment: asText(row['comment']),
    sessionType: null,
    completedExerciseIds: asIds('pe', row['completed_exercise_ids']),
    contractId: idIfAny('ac', row['contract_id']) ?? (row['no_deduction'] === true ? null : undefined),
    absenceCharged: choiceIfAny([true, false], row['absence_charged']),
    recurrenceGroupId: textIfAny(row['recurrence_group_id']),
    durationHours: normalizeDurationHours(numberIfAny(row['duration_hours'])),
    fromPastCoach: flagIfOn(row['from_past_coach']),
    fromNotebook: flagIfOn(row['from_notebook']),
    planName: textIfFilled(row['plan_name']),
  });
}

/** As the client sees it. He gets the lengths of his sessions separately. */
export function fromClientSessionRow(row: Row): Session {
  // The two replacements must come after the spread, or the row's own comment and length would
  // win. The row passed in is not changed.
  return fromSessionRow({ ...row, comment: '', duration_hours: null });
}

/**
 * The session's id serves as the row's id too, so a session has one order row and a new order
 * takes the place of the old one. The keys are stored as given, without toDbId, and are read back
 * as plain texts.
 */
export function toSessionExerciseOrderRow(sessionId: string, orderedKeys: readonly OrderKey[], coachId: string) {
  const id = toDbId(sessionId);
  return { id, coach_id: coachId, session_id: id, ordered_keys: orderedKeys };
}

/**
 * Gives a lookup from session id to its keys. If two rows name the same session, the later one
 * wins; no rows give an empty object.
 */
export function fromSessionExerciseOrderRows(rows: readonly Row[]): AppState['sessionExerciseOrders'] {
  return Object.fromEntries(rows.map((row) => [asId('se', row['session_id']), asTexts(row['ordered_keys'])]));
}

/**
 * Absent fields become null, while 0 and '' are kept: a restSec of 0 is stored as 0, not as
 * "unchanged".
 */
export function toSessionExerciseOverrideRow(override: SessionExerciseOverride, coachId: string) {
  return {
    id: overrideRowId(override),
    coach_id: coachId,
    session_id: toDbId(override.sessionId),
    program_exercise_id: toDbId(override.programExerciseId),
    sets: override.sets ?? null,
    reps: override.reps ?? null,
    rest_sec: override.restSec ?? null,
    note: override.note ?? null,
  };
}

/**
 * The id column is not read, since the session and the entry are enough to derive it again.
 */
export function fromSessionExerciseOverrideRow(row: Row): SessionExerciseOverride {
  return defined({
    sessionId: asId('se', row['session_id']),
    programExerciseId: asId('pe', row['program_exercise_id']),
    sets: numberIfAny(row['sets']),
    reps: textIfAny(row['reps']),
    restSec: numberIfAny(row['rest_sec']),
    note: textIfAny(row['note']),
  });
}

/** An override has no id of its own: one session and one entry give the same row on every device. */
function overrideRowId(override: SessionExerciseOverride): string {
  // Changing this derivation would give overrides that are already stored a different id, and the
  // next save would no longer meet their rows.
  return xorUuids(toDbId(override.sessionId), toDbId(override.programExerciseId));
}
