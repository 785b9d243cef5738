/** What the coach writes down for himself: notes, reminders for a workout, and attention items put off. */

import { defined } from '@/core/fields';
import { toDbId, toDbIdOrNull } from '@/core/ids/dbIds';
import { isText, textOrNull } from '@/core/narrow';
import type { Row } from '@/core/rest/selectAll';
import type { AppState } from '@/model/records/appState';
import { type AttentionSnoozeEntry, NOTE_KINDS, type Note } from '@/model/records/note';
import { REMINDER_SCOPES, REMINDER_TYPES, type TrainingReminder } from '@/model/records/workout';
import { asId, asText, choiceIfAny, idIfAny, idOrNull, textIfAny } from './columns';

/**
 * Empty text in dueDate or createdAt is sent as null by ||.
 */
export function toNoteRow(note: Note, coachId: string) {
  return {
    id: toDbId(note.id),
    coach_id: coachId,
    kind: note.kind,
    text: note.text,
    done: note.done,
    client_id: toDbIdOrNull(note.clientId),
    due_date: note.dueDate || null,
    created_at: note.createdAt || null,
  };
}

/**
 * A note without a client has clientId null, whereas a reminder without an exercise has no
 * exerciseId field at all.
 */
export function fromNoteRow(row: Row): Note {
  return {
    id: asId('n', row['id']),
    kind: choiceIfAny(NOTE_KINDS, row['kind']) ?? 'note',
    text: asText(row['text']),
    done: row['done'] === true,
    clientId: idOrNull('c', row['client_id']),
    dueDate: textOrNull(row['due_date']),
    createdAt: asText(row['created_at']),
  };
}

/**
 * created_at uses || and turns empty text into null; acknowledged_at uses ?? and would pass empty
 * text on.
 */
export function toTrainingReminderRow(reminder: TrainingReminder, coachId: string) {
  return {
    id: toDbId(reminder.id),
    coach_id: coachId,
    session_id: toDbId(reminder.sessionId),
    scope: reminder.scope,
    exercise_id: toDbIdOrNull(reminder.exerciseId),
    type: reminder.type,
    text: reminder.text,
    created_at: reminder.createdAt || null,
    acknowledged_at: reminder.acknowledgedAt ?? null,
  };
}

/**
 * Unknown values fall back to a reminder for the session that is shown as 'once'. Writing such a
 * record again replaces the unknown value in the row.
 */
export function fromTrainingReminderRow(row: Row): TrainingReminder {
  return defined({
    id: asId('tr', row['id']),
    sessionId: asId('se', row['session_id']),
    scope: choiceIfAny(REMINDER_SCOPES, row['scope']) ?? 'session',
    exerciseId: idIfAny('e', row['exercise_id']),
    type: choiceIfAny(REMINDER_TYPES, row['type']) ?? 'once',
    text: asText(row['text']),
    createdAt: asText(row['created_at']),
    acknowledgedAt: textIfAny(row['acknowledged_at']),
  });
}

/**
 * The item's id is stored as it is, without toDbId, and fromAttentionSnoozeRows uses it unchanged
 * as the key of its map.
 */
export function toAttentionSnoozeRow(itemId: string, entry: AttentionSnoozeEntry, coachId: string) {
  return { coach_id: coachId, item_id: itemId, snoozed_until: entry.snoozedUntil, updated_at: entry.updatedAt };
}

/** A row of another shape is skipped. */
export function fromAttentionSnoozeRows(rows: readonly Row[]): AppState['attentionSnooze'] {
  // flatMap lets a row yield one pair or none: of three rows, one with snoozed_until null, two
  // entries remain. If an item_id occurs twice, the later row wins, because fromEntries
  // overwrites.
  return Object.fromEntries(
    rows.flatMap(({ item_id: itemId, snoozed_until: snoozedUntil, updated_at: updatedAt }) =>
      isText(itemId) && isText(snoozedUntil) && isText(updatedAt) ? [[itemId, { snoozedUntil, updatedAt }]] : [],
    ),
  );
}
