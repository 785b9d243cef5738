/** The chat of a session, which both sides use alike, and the coach's announcements and polls. */

import { DAY_MS } from '@/core/dates/localDate';
import { randomUuid } from '@/core/ids/createId';
import { toDbId, toDbIds } from '@/core/ids/dbIds';
import { eqFilter, inFilter } from '@/core/rest/filters';
import type { RestSession } from '@/core/rest/restRequest';
import { selectAll } from '@/core/rest/selectAll';
import { sendOnce } from '@/core/rest/sendOnce';
import { patchWhere } from '@/core/rest/writeRows';
import type { WorkoutMessage } from '@/model/records/message';
import type { ClientPoll, NewPoll } from '@/model/records/poll';
import type { Instant } from '@/model/records/values';
import { NONE } from '@/model/slices/sliceIndex';
import {
  fromAnnouncementRow,
  fromClientPollRow,
  fromWorkoutMessageRow,
  toWorkoutMessageRow,
} from '@/persistence/rows/messageRows';
import { insertOrFind } from './insertOrFind';
import { clientLoader, coachLoader, selectCoachRows } from './tableReads';

/**
 * Reads and writes chat messages, announcements and polls. Lists turn rows into records, and a
 * client's announcements and polls stop at the ten newest. Sends go through `insertOrFind`, which
 * looks for the first row under its id before it reports a failure. Announcements and polls become
 * one row per client and pass through `sendOnce` first.
 */
const LATEST_TEN = 'select=*&order=created_at.desc&limit=10';
const POLL_LIFE_MS = 30 * DAY_MS;

export const listWorkoutMessages = coachLoader('workout_messages', 'order=created_at.asc', fromWorkoutMessageRow);

export async function listSessionWorkoutMessages(sessionId: string, session: RestSession): Promise<WorkoutMessage[]> {
  // There is no coach filter here: the session id alone narrows the query, and oldest first gives
  // the order in which a chat is read.
  const query = `${eqFilter('session_id', toDbId(sessionId))}&order=created_at.asc`;
  return (await selectAll('workout_messages', query, session)).map(fromWorkoutMessageRow);
}

export async function insertWorkoutMessage(
  message: WorkoutMessage,
  coachId: string,
  session: RestSession,
): Promise<void> {
  await insertOrFind('workout_messages', [toWorkoutMessageRow(message, coachId)], session);
}

/** A message that was read before keeps its time. */
export async function setWorkoutMessagesReadAt(
  ids: readonly string[],
  readAt: Instant,
  session: RestSession,
): Promise<void> {
  // With no ids there is nothing to mark, so no request is made.
  if (ids.length === 0) return;
  await patchWhere('workout_messages', `${inFilter('id', toDbIds(ids))}&read_at=is.null`, { read_at: readAt }, session);
}

export const listClientAnnouncements = clientLoader('client_announcements', LATEST_TEN, fromAnnouncementRow);

export function insertAnnouncements(
  coachId: string,
  clientIds: readonly string[],
  text: string,
  imagePath: string | null,
  session: RestSession,
): Promise<void> {
  // The ids are made here, before the send, because `insertOrFind` can recognise a stored row by
  // nothing else. A null `imagePath` spreads to nothing, so `image_path` is then absent from every
  // row alike.
  const rows = clientIds.map((clientId) => ({
    id: randomUuid(),
    coach_id: coachId,
    client_id: toDbId(clientId),
    body: text,
    ...(imagePath && { image_path: imagePath }),
  }));
  return sendOnce(rows, NONE, async (same) => void (await insertOrFind('client_announcements', same, session)));
}

export const listClientPolls = clientLoader('client_polls', LATEST_TEN, fromClientPollRow);

/** Of the last 30 days, newest first. */
export async function listCoachPolls(coachId: string, session: RestSession, now = new Date()): Promise<ClientPoll[]> {
  // The ISO time contains colons, hence the encoding. With `now` at noon UTC on 31 March, the
  // limit is noon UTC on 1 March.
  const since = encodeURIComponent(new Date(now.getTime() - POLL_LIFE_MS).toISOString());
  // The `created_at` filter means that `selectCoachRows` does not see this as a whole list, so it
  // asks the table itself and not a row source.
  const query = `select=*&created_at=gte.${since}&order=created_at.desc`;
  return (await selectCoachRows('client_polls', coachId, query, session)).map(fromClientPollRow);
}

export function insertClientPolls(
  coachId: string,
  clientIds: readonly string[],
  poll: NewPoll,
  session: RestSession,
): Promise<void> {
  const rows = clientIds.map((clientId) => ({
    id: randomUuid(),
    coach_id: coachId,
    client_id: toDbId(clientId),
    question: poll.question,
    options: poll.options,
    allow_own: poll.allowOwn,
  }));
  return sendOnce(rows, NONE, async (same) => {
    // The rows of one poll share the id of the first row as `poll_id`: for three clients with row
    // ids a, b and c, all three get a. It is taken from the rows being sent, so it matches an id
    // that is really among them.
    const ofOnePoll = same.map((row) => ({ ...row, poll_id: same[0]?.id }));
    await insertOrFind('client_polls', ofOnePoll, session);
  });
}
