/** The client's own card, and what he enters on it himself. */

import { isFiniteNumber, textOrNull } from '@/core/narrow';
import type { RestSession } from '@/core/rest/restRequest';
import { callRpc, callRpcVoid } from '@/core/rest/restRequest';
import type { Client, Gender } from '@/model/records/client';
import type { ClientPolicyOverride } from '@/model/records/regulation';
import type { LocalDate } from '@/model/records/values';
import { writeHealthNotes } from '@/persistence/coach/healthNotesWrite';
import { fromMyClientCardRow } from '@/persistence/rows/clientRows';
import { asText } from '@/persistence/rows/columns';
import { fromMyPolicyOverrideRow } from '@/persistence/rows/regulationRows';
import { procedureRows } from './procedureRows';

/**
 * At most one card; none when the coach has removed it. What he has entered himself is needed too: a form that opened
 * without it would store its blanks over it.
 */
export async function loadMyClientCard(session: RestSession): Promise<Client[]> {
  const [cards, sessionsLeft, [own]] = await Promise.all([
    procedureRows('my_client_card', session),
    callRpc('my_sessions_left', {}, session),
    procedureRows('my_card_self', session),
  ]);
  const balance = isFiniteNumber(sessionsLeft) && { sessions_left: sessionsLeft };
  return cards.map((card) => fromMyClientCardRow({ ...card, ...balance, ...own }));
}

interface MyEntries {
  readonly phone: string;
  readonly gender: Gender;
  /** Empty: forgotten. */
  readonly birthDate: LocalDate;
}

/** An entry that is not given stays. The procedure sets all three, so they are read first. */
export async function rpcSetMyCard(entries: Partial<MyEntries>, session: RestSession): Promise<void> {
  const [own] = await procedureRows('my_card_self', session);
  const {
    phone = asText(own?.['client_phone']),
    gender = asText(own?.['client_gender']),
    birthDate = textOrNull(own?.['client_birth_date']),
  } = entries;
  await callRpcVoid('set_my_card', { p_phone: phone, p_gender: gender, p_birth_date: birthDate || null }, session);
}

export function rpcSetMyHealthNotes(text: string | null, seen: string, session: RestSession): Promise<void> {
  const args = { p_text: text ?? '', p_seen: seen };
  return writeHealthNotes('set_my_health_notes', args, session, async () => {
    const [card] = await procedureRows('my_client_card', session);
    return card;
  });
}

/** His own, and his payer's. */
export async function listMyPolicyOverride(session: RestSession): Promise<ClientPolicyOverride[]> {
  return (await procedureRows('my_policy_override', session)).map(fromMyPolicyOverrideRow);
}
