import type { Queries } from '../database';
import type { CardMessage } from './telegramChats';

export type JoinEvent = 'created' | 'withdrawn' | 'answered';

/** One invitation to train together, with its request. */
interface Invitation {
  readonly asker: string;
  readonly asked: string;
  readonly status: string;
  readonly answer: string | null;
  readonly slot: string;
}

/** What the other side is told of a request to train together; null when the card has no part in it. */
export async function joinMessages(
  db: Queries,
  event: JoinEvent,
  id: string,
  cardId: string,
): Promise<readonly CardMessage[] | null> {
  // An answer is the deed of the one who was asked and names his invitation; the other two are the asker's.
  const own = event === 'answered' ? 'i' : 'r';
  const { rows } = await db.query<Invitation>(
    `select r.client_id as asker, i.client_id as asked, r.status, i.answer,
       to_char(i.slot_date, 'DD.MM') || ' в ' || i.start_time as slot
     from public.join_requests r join public.join_invites i on i.request_id = r.id
     where ${own}.id = $1 and ${own}.client_id = $2`,
    [id, cardId],
  );
  return rows.length > 0 ? rows.flatMap((invitation) => messageOf(event, invitation) ?? []) : null;
}

function messageOf(event: JoinEvent, { asker, asked, status, answer, slot }: Invitation): CardMessage | null {
  switch (event) {
    case 'created':
      if (status !== 'waiting' || answer !== null) return null;
      return { cardId: asked, text: `К вам просятся на тренировку ${slot}. Ответьте в приложении.` };
    case 'withdrawn':
      if (status !== 'withdrawn' || answer === 'no') return null;
      return { cardId: asked, text: `Просьбу потренироваться вместе ${slot} отозвали.` };
    case 'answered':
      if (answer === 'yes')
        return { cardId: asker, text: `С вами согласны потренироваться ${slot}. Ждём подтверждения тренера.` };
      return status === 'failed' ? { cardId: asker, text: 'Потренироваться вместе в этот раз не получится.' } : null;
  }
}
