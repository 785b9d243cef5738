/*
 * Builds the people and rows that a backend test starts from, by requests sent in each user's own
 * name. A coach comes first, then a card of his, then an invite to that card, which a client
 * redeems. The result carries the card's two columns, and later rows about that client spread them
 * in. Defaults stand before `fields` in a row, so a test names just what matters to it. A refused
 * step throws at once, through `must`, `add` or `call`.
 */
import { randomBytes } from 'node:crypto';
import type { TestBackend, TestUser } from '../../local/testBackend';
import type { Row } from '../../local/testRequests';
import { add, call, day, insert, must, NOW, patch } from './steps';

/** The two columns by which a row names a card. */
export type Card = Readonly<Record<'coach_id' | 'client_id', string>>;

/**
 * Keeping the card beside the account lets a test send a row as this user and spread `client.card`
 * into it, without reading the card back.
 */
export interface Client extends TestUser {
  readonly card: Card;
}

export async function newCoach(backend: TestBackend, name = 'Тренер'): Promise<TestUser> {
  const coach = await backend.signUp('coach');
  await must(patch(coach, 'coaches', coach.id, { display_name: name }));
  return coach;
}

export async function newCard(coach: TestUser, fields: Row = {}): Promise<Card> {
  return {
    coach_id: coach.id,
    client_id: await add(coach, 'clients', { coach_id: coach.id, name: 'Карточка', ...fields }),
  };
}

/**
 * Five random bytes become ten hex digits in capitals, such as 0A1B2C3D4E, so repeated calls
 * practically cannot give the same code.
 */
export function newCode(): string {
  return randomBytes(5).toString('hex').toUpperCase();
}

/**
 * Without a card, `client_id` is sent as null, and the invite names no existing card.
 */
export async function newInvite(coach: TestUser, card?: Card): Promise<string> {
  const code = newCode();
  await must(insert(coach, 'coach_invites', { code, coach_id: coach.id, client_id: card?.client_id ?? null }));
  return code;
}

/** The arguments of the three linking procedures. */
export function application(code: unknown, changes: Row = {}): Row {
  return { p_code: code, p_name: 'Анна Орлова', p_initials: 'АО', p_color: '#336699', p_consent: true, ...changes };
}

/** Somebody who has signed up and redeemed a personal invite to a card with these fields. */
export async function newClient(
  backend: TestBackend,
  coach: TestUser,
  fields: Row = {},
  name?: string,
): Promise<Client> {
  const card = await newCard(coach, fields);
  return { ...(await takeCard(backend, coach, card, name)), card };
}

/**
 * An absent or empty name adds no override, so the default name in `application` is used.
 */
export async function takeCard(backend: TestBackend, coach: TestUser, card: Card, name?: string): Promise<TestUser> {
  const user = await backend.signUp('client');
  await call(user, 'redeem_invite', application(await newInvite(coach, card), name ? { p_name: name } : {}));
  return user;
}

export async function coachWithClient(backend: TestBackend, fields: Row = {}): Promise<[TestUser, Client]> {
  const coach = await newCoach(backend);
  return [coach, await newClient(backend, coach, fields)];
}

export function newSession(coach: TestUser, card: Card, fields: Row = {}): Promise<string> {
  return add(coach, 'sessions', { ...card, date: day(3), time: '10:00', ...fields });
}

export function newBooking(client: Client, fields: Row = {}): Promise<string> {
  const asked = { kind: 'book', requested_date: day(3), requested_time: '10:00', created_at: NOW };
  return add(client, 'booking_requests', { ...client.card, ...asked, ...fields });
}

/**
 * The two counts are independent defaults: for a partly used contract pass `{ sessions_left: 3 }`,
 * which gives 3 left of 10.
 */
export function newContract(coach: TestUser, card: Card, fields: Row = {}): Promise<string> {
  return add(coach, 'active_contracts', {
    ...card,
    status: 'active',
    sessions_total: 10,
    sessions_left: 10,
    ...fields,
  });
}

export function newPayment(coach: TestUser, card: Card, amount: number, fields: Row = {}): Promise<string> {
  return add(coach, 'payments', { ...card, amount, paid_at: day(0), status: 'confirmed', ...fields });
}

export function newProgramOnSale(coach: TestUser, price: number, fields: Row = {}): Promise<string> {
  return add(coach, 'programs', { coach_id: coach.id, name: 'Сила', on_sale: true, sale_price: price, ...fields });
}

/** A package in a service of its own that clients see. */
export async function newPackage(coach: TestUser, fields: Row = {}, service: Row = {}): Promise<string> {
  // The service is inserted first because the package refers to it by `service_id`. `service`
  // overrides its columns, while `fields` overrides those of the package.
  const shown = { coach_id: coach.id, status: 'active', visible_to_clients: true, session_type: 'personal' };
  const service_id = await add(coach, 'services', { ...shown, ...service });
  const terms = { name: 'Восемь', sessions_count: 8, price: 8000, status: 'active' };
  return add(coach, 'service_variants', { service_id, ...terms, ...fields });
}
