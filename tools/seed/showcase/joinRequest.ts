/*
 * Picks a coming session that a second client could join, then stores a request from another
 * client with a login and an invite to the session's owner. It reads the generated document but
 * writes straight to the database, so the coach's clients and sessions must be stored before. If
 * no session or no asker fits, it stores nothing and raises no error.
 */
import { randomUUID } from 'node:crypto';
import { toDbId } from '@/core/ids/dbIds';
import { sessionsOfClient, sessionsOnDate } from '@/model/sessions/sessionIndex';
import type { Queries } from '../../../backend/local/database';
import type { Scene } from '../document/scene';
import type { GeneratedCoach } from '../generateCoach';
import { cardsWithLogin, insert } from '../storeCoach';

/** One client with a login asks to train together with another, who has not answered yet. */
export async function storeJoinRequest(
  tx: Queries,
  coachId: string,
  { day, minutesAgo }: Scene,
  generated: GeneratedCoach,
): Promise<void> {
  const { sessions, bookingRequests } = generated.state;
  const cards = cardsWithLogin(generated);
  // Takes the first match in the order of the cards. The count includes the session itself, so 1
  // means that nobody else starts then: two sessions at 10:00 on one day count 2, and both drop
  // out.
  const [joinable] = cards
    .filter(({ payerClientId }) => !payerClientId)
    .flatMap(({ id }) => sessionsOfClient(sessions, id))
    .filter(
      (session) =>
        session.status === 'planned' &&
        session.date > day(0) &&
        sessionsOnDate(sessions, session.date).filter(({ time }) => time === session.time).length === 1 &&
        !bookingRequests.some(({ targetSessionId }) => targetSessionId === session.id),
    );
  // With no session found any card would pass this test, so the next line checks both.
  const asker = cards.find(({ id }) => id !== joinable?.clientId);
  if (!joinable || !asker) return;

  // Drawn here because both rows need it: the invite names the request, which goes in first.
  const requestId = randomUUID();
  const { date: slot_date, time } = joinable;
  await insert(tx, 'public.join_requests', [
    {
      id: requestId,
      coach_id: coachId,
      client_id: toDbId(asker.id),
      slot_date,
      window_start: time,
      window_end: time,
      created_at: minutesAgo(40),
    },
  ]);
  await insert(tx, 'public.join_invites', [
    {
      request_id: requestId,
      client_id: toDbId(joinable.clientId),
      session_id: toDbId(joinable.id),
      slot_date,
      start_time: time,
    },
  ]);
}
