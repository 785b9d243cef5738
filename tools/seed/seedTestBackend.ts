import { randomInt } from 'node:crypto';
import { todayLocalDate } from '@/core/dates/localDate';
import type { Client } from '@/model/records/client';
import type { TestBackend, TestUser } from '../../backend/local/testBackend';
import { type CoachOptions, type GeneratedCoach, generateCoach } from './generateCoach';
import { SMALL_SIZE } from './sizes';
import { cardsWithLogin, storeCoach } from './storeCoach';

export interface SeededCoach extends GeneratedCoach {
  /** Past all gates, as the clients are. */
  readonly coach: TestUser;
  /** A regular, a debtor, the owner of a pair package, her partner, a payer and her ward. */
  readonly clients: readonly (TestUser & { readonly card: Client })[];
}

/** Adds a coach with his history, small unless told otherwise. Every call tells the same story under new ids. */
export async function seedTestBackend(backend: TestBackend, options: Partial<CoachOptions> = {}): Promise<SeededCoach> {
  const size = options.clients === undefined ? SMALL_SIZE : {};
  const generated = generateCoach({ today: todayLocalDate(), idSeed: randomInt(2 ** 31), ...size, ...options });
  const [coach, clients] = await Promise.all([
    backend.signUp('coach'),
    Promise.all(cardsWithLogin(generated).map(async (card) => ({ ...(await backend.signUp('client')), card }))),
  ]);
  const userIds = new Map(clients.map(({ card, id }) => [card.id, id]));
  await backend.transaction((tx) => storeCoach(tx, generated, coach.id, userIds));
  await backend.exec('analyze');
  return { ...generated, coach, clients };
}
