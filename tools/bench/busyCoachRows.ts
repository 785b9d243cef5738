/*
 * Builds the database rows of one heavily used coach and hands back the ids a screen measurement
 * needs to open them. Two accounts are signed up first, because their ids are written into the SQL
 * text that `rowsOf` returns. One `exec` then runs that whole script, and a last query picks a
 * held session to measure with. The rows refer to one another through ids computed from a kind and
 * a number, so no statement has to read back what an earlier one inserted.
 */
import type { TestBackend, TestUser } from '../../backend/local/testBackend';

/** The two people whose screens are measured. */
export interface BusyCoach {
  readonly coach: TestUser;
  readonly client: TestUser;
  /**
   * The id of the client's card in `clients`, which is not `client.id`: that one is the account's
   * user id, and `client_accounts` ties the two together.
   */
  readonly cardId: string;
  /** A held session of that client. */
  readonly sessionId: string;
}

/** Two years of a busy coach, written by SQL: 60 clients, 12 000 sessions, 250 000 sets and what goes with them. */
export async function fillBusyCoach(backend: TestBackend): Promise<BusyCoach> {
  const coach = await backend.signUp('coach');
  const client = await backend.signUp('client');
  // Both arguments are SQL expressions, with quotes and cast included, because `rowsOf` puts them
  // into the script as they are. The sign-ups must come first, since the script inserts no user
  // for this client.
  await backend.exec(rowsOf(`'${coach.id}'::uuid`, `'${client.id}'::uuid`));
  // Goes from the account to its card and on to a held session. There is no `order by`, so which
  // of the client's held sessions comes back is up to the database.
  const [first] = await backend.sql<{ id: string; client_id: string }>(
    `select s.id, s.client_id from sessions s join client_accounts a using (client_id)
     where a.user_id = $1 and s.status = 'done' limit 1`,
    [client.id],
  );
  if (!first) throw new Error('The busy coach has no held session');
  return { coach, client, cardId: first.client_id, sessionId: first.id };
}

/**
 * Returns one script for all tables, where the row number `n` decides both a row's id and its
 * owner. The row counts are chosen to fit together: session 250 belongs to card 250 % 60 = 10 and
 * uses program 250 % 240 = 10, which is also a program of card 10. That works because 240 and 1200
 * are multiples of 60; with 250 programs, sessions would point at programs of other clients.
 */
function rowsOf(coach: string, client: string): string {
  // The same coach, kind and number give the same id wherever they appear, so a child row names
  // its parent by repeating the expression. The kind keeps card 0 and session 0 apart, and the
  // coach's id keeps two filled coaches apart. An md5 has 32 hex digits, which is what the cast to
  // uuid takes.
  const id = (kind: string, number: string) => `md5(${coach} || '${kind}' || (${number}))::uuid`;
  // Deals rows out to the 60 cards in turn. Card 0 goes to the client who signed up; the accounts
  // of cards 1 to 59 use the card id as their user id as well, which is why `auth.users` gets rows
  // from 1 on.
  const card = id('card', 'n % 60');
  // Stands for session `n` in whichever statement uses it, so `n` must stay within the 12 000
  // sessions there. Booking requests reuse it as their own id, and that is how a join request
  // finds its booking.
  const session = id('session', 'n');
  // Everything runs in one transaction: a failing insert leaves nothing behind, `set local` ends
  // with the commit, and `current_date` and `now()` stay the same throughout. Session 0 falls 719
  // days ago, session 11519 today (11519 / 16 = 719) and session 11999 thirty days ahead, so `n <
  // 11520` marks just the past and today as done. The sets are cut at 250 000 by `n * 22 + k`,
  // which ends within session 11363. Their exercise, `n + k / 4`, matches the executions with
  // index 0 to 5.
  return `
    begin;
    set local kestrova.no_log = on;
    insert into trainer_regulation (coach_id, shared_slots, rewards_enabled) values (${coach}, true, true);
    insert into clients (id, coach_id, name, shop_enabled) select ${card}, ${coach}, 'Клиент ' || n, true from generate_series(0, 59) n;
    insert into auth.users (id) select ${card} from generate_series(1, 59) n;
    insert into client_accounts (user_id, coach_id, client_id)
      select case n when 0 then ${client} else ${card} end, ${coach}, ${card} from generate_series(0, 59) n;
    insert into exercises (id, coach_id, name) select ${id('exercise', 'n')}, ${coach}, 'Упражнение ' || n from generate_series(0, 199) n;
    insert into programs (id, coach_id, client_id, name, on_sale, sale_price)
      select ${id('program', 'n')}, ${coach}, ${card}, 'Программа', true, 900 from generate_series(0, 239) n;
    insert into program_days (id, program_id, position) select ${id('day', 'n')}, ${id('program', 'n / 3')}, n % 3 from generate_series(0, 719) n;
    insert into program_day_exercises (id, day_id, position, sets, reps)
      select gen_random_uuid(), ${id('day', 'n / 6')}, n % 6, 4, '10' from generate_series(0, 4319) n;
    insert into services (id, coach_id, status, visible_to_clients) values (${id('service', '0')}, ${coach}, 'active', true);
    insert into service_variants (id, service_id, status, price)
      select gen_random_uuid(), ${id('service', '0')}, 'active', n * 2000 from generate_series(1, 12) n;
    insert into active_contracts (id, coach_id, client_id, status, sessions_total, sessions_left, price_snapshot, created_at)
      select ${id('contract', 'n')}, ${coach}, ${card}, 'completed', 10, 0, 20000, now() from generate_series(0, 1199) n;
    insert into payments (id, coach_id, client_id, amount, paid_at, status, created_at)
      select gen_random_uuid(), ${coach}, ${card}, 20000, current_date, 'confirmed', now() from generate_series(0, 1199) n;
    insert into payment_claims (id, coach_id, client_id, amount, paid_on, status)
      select gen_random_uuid(), ${coach}, ${card}, 20000, current_date, 'confirmed' from generate_series(0, 599) n;
    insert into package_purchases (id, coach_id, client_id, price, status)
      select gen_random_uuid(), ${coach}, ${card}, 20000, 'rejected' from generate_series(0, 299) n;

    -- Sixteen a day; the last month is still ahead.
    insert into sessions (id, coach_id, client_id, program_id, date, time, status)
      select ${session}, ${coach}, ${card}, ${id('program', 'n % 240')}, current_date - 719 + n / 16,
        lpad((7 + n % 16)::text, 2, '0') || ':00', case when n < 11520 then 'done' else 'planned' end
      from generate_series(0, 11999) n;
    insert into contract_events (id, coach_id, contract_id, session_id, type, delta, created_at)
      select gen_random_uuid(), ${coach}, ${id('contract', 'n % 1200')}, ${session}, 'session_deducted', 1, now() from generate_series(0, 11519) n;
    insert into exercise_executions (id, coach_id, session_id, exercise_id, exercise_index, recorded_by, plan)
      select gen_random_uuid(), ${coach}, ${session}, ${id('exercise', '(n + k) % 200')}, k,
        case when n % 7 = 0 then 'client' else 'coach' end, '{"sets": [{"reps": 10, "weight": 40}, {"reps": 8, "weight": 42.5}]}'
      from generate_series(0, 11519) n, generate_series(0, 5) k;
    insert into workout_sets (id, coach_id, session_id, exercise_id, set_index, reps, weight, effort, technique_status, completed_at, recorded_by)
      select gen_random_uuid(), ${coach}, ${session}, ${id('exercise', '(n + k / 4) % 200')}, k % 4, 10, 42.5, 2, 'good', now(),
        case when n % 7 = 0 then 'client' else 'coach' end
      from generate_series(0, 11519) n, generate_series(0, 21) k where n * 22 + k < 250000;
    insert into session_exercise_orders (id, coach_id, session_id, ordered_keys)
      select ${session}, ${coach}, ${session}, '["a", "b"]' from generate_series(0, 2999) n;

    insert into booking_requests (id, coach_id, client_id, kind, requested_date, requested_time, status, session_id, created_at)
      select ${session}, ${coach}, ${card}, 'book', current_date, '10:00', 'confirmed', ${session}, now() - n * interval '1 hour'
      from generate_series(0, 2999) n;
    insert into join_requests (coach_id, client_id, slot_date, window_start, window_end, status, booking_request_id, partner_session_id)
      select ${coach}, ${card}, current_date, '10:00', '10:00', 'agreed', ${session}, ${id('session', 'n + 1')} from generate_series(0, 199) n;
    insert into workout_messages (id, coach_id, client_id, session_id, author, body, created_at)
      select gen_random_uuid(), ${coach}, ${card}, ${session}, 'client', 'Сегодня опоздаю на десять минут', now() - n * interval '1 hour'
      from generate_series(0, 2999) n;
    insert into body_composition_analyses (id, coach_id, client_id, measured_on, weight_kg, created_at)
      select gen_random_uuid(), ${coach}, ${card}, current_date - n, 72.5, now() from generate_series(0, 719) n;
    insert into body_measurements (id, coach_id, client_id, measured_on, waist_cm, created_at)
      select gen_random_uuid(), ${coach}, ${card}, current_date - n / 2, 80, now() from generate_series(0, 1439) n;
    insert into client_workouts (id, coach_id, client_id, date) select gen_random_uuid(), ${coach}, ${card}, current_date - n / 2 from generate_series(0, 1439) n;
    insert into client_announcements (coach_id, client_id, body) select ${coach}, ${card}, 'Новость' from generate_series(0, 2999) n;
    insert into client_polls (poll_id, coach_id, client_id) select gen_random_uuid(), ${coach}, ${card} from generate_series(0, 599) n;
    insert into coach_events (id, coach_id, date, time, duration_min)
      select gen_random_uuid(), ${coach}, current_date + 30 - n, '06:00', 60 from generate_series(0, 749) n;
    commit;`;
}
