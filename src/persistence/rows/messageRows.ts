/** What coach and client say to each other: the chat of a session, announcements and polls. */

import { defined } from '@/core/fields';
import { toDbId, toDbIdOrNull } from '@/core/ids/dbIds';
import { isRecord, isText, textOrNull } from '@/core/narrow';
import type { Row } from '@/core/rest/selectAll';
import { type ExerciseSnapshot, MESSAGE_AUTHORS, MESSAGE_KINDS, type WorkoutMessage } from '@/model/records/message';
import type { Announcement, ClientPoll } from '@/model/records/poll';
import { asId, asText, asTexts, choiceIfAny, idIfAny, numberOrNull, textIfAny, textIfFilled } from './columns';

/**
 * Meant for a message being sent: read_at is null even if the record has a readAt. Use
 * toWholeWorkoutMessageRow where that must survive.
 */
export function toWorkoutMessageRow(message: WorkoutMessage, coachId: string) {
  return {
    id: toDbId(message.id),
    coach_id: coachId,
    client_id: toDbId(message.clientId),
    session_id: toDbId(message.sessionId),
    author: message.author,
    kind: message.kind,
    body: message.body,
    exercise_id: toDbIdOrNull(message.exerciseId),
    exercise_snapshot: message.exercise ? toStoredSnapshot(message.exercise) : null,
    created_at: message.createdAt,
    // Only the other side marks a message as read.
    read_at: null,
  };
}

/** A message with all that has happened to it since it was sent. */
export function toWholeWorkoutMessageRow(message: WorkoutMessage, coachId: string) {
  // read_at has to follow the spread, or the null from toWorkoutMessageRow would win.
  return { ...toWorkoutMessageRow(message, coachId), read_at: message.readAt ?? null };
}

/**
 * An unknown author reads as 'coach' and an unknown kind as 'text'. A field that comes out
 * undefined, such as the exercise of a message without a usable snapshot, is dropped by defined,
 * so test for it with in or against undefined, not null.
 */
export function fromWorkoutMessageRow(row: Row): WorkoutMessage {
  return defined({
    id: asId('wm', row['id']),
    sessionId: asId('se', row['session_id']),
    clientId: asId('c', row['client_id']),
    author: choiceIfAny(MESSAGE_AUTHORS, row['author']) ?? 'coach',
    kind: choiceIfAny(MESSAGE_KINDS, row['kind']) ?? 'text',
    body: asText(row['body']),
    createdAt: asText(row['created_at']),
    exerciseId: idIfAny('e', row['exercise_id']),
    exercise: parseExerciseSnapshot(row['exercise_snapshot']),
    readAt: textIfAny(row['read_at']),
  });
}

/**
 * The snapshot is stored JSON, so its shape is checked here field by field.
 */
function parseExerciseSnapshot(value: unknown): ExerciseSnapshot | undefined {
  // Only the name is required. { sets: 4 } gives no snapshot at all, while { name, sets: '4',
  // reps: 8 } gives sets 4 and reps null, because numeric text passes as a number but a number
  // does not pass as text.
  if (!isRecord(value) || !isText(value['name'])) return undefined;
  return {
    name: value['name'],
    sets: numberOrNull(value['sets']),
    reps: textOrNull(value['reps']),
    weight: numberOrNull(value['weight']),
    restSec: numberOrNull(value['rest_sec']),
  };
}

/**
 * The prefix is put on by hand here, not by asId.
 */
export function fromAnnouncementRow(row: Row): Announcement {
  return defined({
    id: `an-${asText(row['id'])}`,
    clientId: asId('c', row['client_id']),
    body: asText(row['body']),
    createdAt: asText(row['created_at']),
    imagePath: textIfFilled(row['image_path']),
  });
}

/**
 * Values that may be missing are null here and stay in the record, so defined is not needed.
 */
export function fromClientPollRow(row: Row): ClientPoll {
  return {
    id: asText(row['id']),
    pollId: asText(row['poll_id']),
    clientId: asId('c', row['client_id']),
    question: asText(row['question']),
    options: asTexts(row['options']),
    allowOwn: row['allow_own'] === true,
    createdAt: asText(row['created_at']),
    choice: numberOrNull(row['choice']),
    ownText: textOrNull(row['own_text']),
    answeredAt: textOrNull(row['answered_at']),
  };
}

/**
 * Names the fields one by one, so anything else on the object stays out of the database.
 * parseExerciseSnapshot reads the same names back, rest_sec included: change both together.
 */
function toStoredSnapshot({ name, sets, reps, weight, restSec }: ExerciseSnapshot) {
  return { name, sets, reps, weight, rest_sec: restSec };
}
