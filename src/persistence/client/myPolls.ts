/*
 * Stores a client's answer to a poll through one remote procedure.
 */
import type { RestSession } from '@/core/rest/restRequest';
import { callRpc } from '@/core/rest/restRequest';
import type { Instant } from '@/model/records/values';
import { textIfFilled } from '@/persistence/rows/columns';

/** Gives the time at which the answer was stored. */
export async function rpcAnswerPoll(
  rowId: string,
  answer: { readonly choice: number } | { readonly ownText: string },
  session: RestSession,
): Promise<Instant> {
  // Both parameters are sent, the unused one as null: choice 2 becomes p_choice 2 and p_own null.
  const given =
    'choice' in answer ? { p_choice: answer.choice, p_own: null } : { p_choice: null, p_own: answer.ownText };
  // The device's clock stands in when no time comes back.
  return (
    textIfFilled(await callRpc('answer_client_poll', { p_id: rowId, ...given }, session)) ?? new Date().toISOString()
  );
}
