/*
 * Adds two more coaches beside the main one, in the transaction of the seeding. One gets a
 * generated practice of his own and a link to the main coach, the other only a profile and the
 * admin flag. Both come from createLogin and so bear the seed's mark, by which the next seeding
 * removes them.
 */
import type { Queries } from '../../../backend/local/database';
import { type CoachOptions, generateCoach } from '../generateCoach';
import { createLogin, type Login } from '../seedDatabase';
import { storeCoach, storeProfile } from '../storeCoach';

const PARTNER_NAME = 'Денис Барсуков';
const OPERATOR_NAME = 'Пётр Осокин';

/** A small practice with another history and other names. */
const PARTNERS_PRACTICE = { clients: 8, sessions: 200, sets: 1200, seed: 2, nameShift: 27 };

/** The coach with whom he shares the gym. */
export async function storePartner(tx: Queries, coachId: string, options: CoachOptions): Promise<Login> {
  const partner = await createLogin(tx, 'coach', PARTNER_NAME, 'partner@seed.example');
  // The fixed practice is spread last, so its sizes and seed win over the caller's, while the day
  // and the time stay the same. The empty map means that no client of his has a login.
  await storeCoach(tx, generateCoach({ ...options, ...PARTNERS_PRACTICE }), partner.id, new Map(), PARTNER_NAME);
  await tx.query(
    `insert into public.partner_links (inviter_id, invitee_id, status, since, expires_at, invitee_shows_names)
     values ($1, $2, 'active', now() - interval '2 months', now() - interval '53 days', true)`,
    [coachId, partner.id],
  );
  return { ...partner, about: "the coach's work partner" };
}

/** A coach without clients, whose settings hold the operator's tools. */
export async function storeOperator(tx: Queries): Promise<Login> {
  const operator = await createLogin(tx, 'coach', OPERATOR_NAME, 'operator@seed.example');
  await storeProfile(tx, operator.id, OPERATOR_NAME);
  // The coach's row must exist by now: an update that matches no row changes nothing and raises no
  // error.
  await tx.query('update public.coaches set is_admin = true where id = $1', [operator.id]);
  return { ...operator, about: "the operator: see the settings' last rows" };
}
