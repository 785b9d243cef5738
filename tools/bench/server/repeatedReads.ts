import type { TestUser } from '../../../backend/local/testBackend';
import type { Requester, Row } from '../../../backend/local/testRequests';
import { day, read } from '../../../backend/tests/support/steps';

/** The two people whose screens are measured. */
export interface BusyCoach {
  readonly coach: TestUser;
  readonly client: TestUser;
  readonly cardId: string;
  /** A held session of that client. */
  readonly sessionId: string;
}

export interface RepeatedRead {
  readonly who: 'coach' | 'client';
  /** Below `/rest/v1/`. */
  readonly path: string;
  /** Those of a procedure. */
  readonly args?: Row;
}

const CLIENT_PROCEDURES =
  `my_coach_name my_coach_contact my_coach_about my_coach_birthday my_client_card my_sessions_left
  my_card_self list_my_sessions list_my_session_durations list_my_workout_sets list_my_exercise_executions_v2
  list_pair_packages list_payer_packages list_my_payments my_policy_override my_rewards my_self_workouts_enabled
  my_client_edit_sets_enabled my_client_edit_exercises_enabled list_my_session_exercise_orders
  list_my_client_exercise_orders list_my_wards list_my_exercise_setups client_program_shop my_join_requests
  my_join_invites my_join_withdrawn my_friend_request my_friends`.split(/\s+/);

/** Every request that an open screen sends again by itself, every 30 s or every 3 s. */
export async function repeatedReads({ coach, client, cardId, sessionId }: BusyCoach): Promise<RepeatedRead[]> {
  const ofCoach = (table: string, order: string) => `${table}?coach_id=eq.${coach.id}&order=${order}`;
  const ofCard = (table: string, order: string) => `${table}?client_id=eq.${cardId}&order=${order}`;
  const newestFirst = 'created_at.desc,id.asc';
  const month = { p_from: day(0), p_to: day(30) };
  const requests = ['booking_requests', 'payment_claims', 'package_purchases', 'program_purchases'];
  const ofBoth = [
    ofCoach('workout_messages', 'created_at.asc,id.asc'),
    `workout_messages?session_id=eq.${sessionId}&order=created_at.asc,id.asc`,
    ...['body_composition_analyses', 'body_measurements'].map((table) =>
      ofCoach(table, 'measured_on.asc,created_at.asc,id.asc'),
    ),
    ...['body_composition_goals', 'exercise_goals'].map((table) => ofCoach(table, 'key.asc')),
  ];
  const coachPaths = [
    ...ofBoth,
    ...[...requests, 'friend_requests'].map((table) => ofCoach(table, newestFirst)),
    `${ofCoach('join_requests', 'id.asc')}&status=eq.agreed&select=booking_request_id,partner_session_id`,
    ...['workout_sets', 'exercise_executions'].map(
      (table) => `${ofCoach(table, 'id.asc')}&session_id=eq.${sessionId}&recorded_by=eq.client`,
    ),
  ];
  const clientPaths = [
    ...ofBoth,
    ...[...requests, 'client_announcements', 'client_polls'].map((table) => ofCard(table, newestFirst)),
    ...['programs', 'exercises', 'services', 'coach_availability'].map((table) => ofCoach(table, 'id.asc')),
    ...['active_contracts', 'contract_events'].map((table) => ofCoach(table, 'created_at.asc,id.asc')),
    ofCoach('trainer_regulation', 'coach_id.asc'),
    ofCard('client_program_assignments', 'assigned_at.asc,id.asc'),
    `program_days?program_id=${await idsOf(client, 'programs')}&order=position.asc,id.asc`,
    `program_day_exercises?day_id=${await idsOf(client, 'program_days')}&order=position.asc,id.asc`,
    `service_variants?service_id=${await idsOf(client, 'services')}&order=id.asc`,
    'exercise_executions?select=id,skipped_reason&recorded_by=eq.client&skipped_reason=not.is.null&order=id.asc',
    'client_workouts?order=date.desc,created_at.desc,id.asc',
    'client_slot_watches?notified_at=is.null&order=id.asc',
  ];
  const sessionMarks = ['list_my_workout_sets', 'list_my_exercise_executions_v2'].map(
    (name) => `${name}?session_id=eq.${sessionId}`,
  );
  const procedure = (who: RepeatedRead['who'], name: string, args: Row): RepeatedRead => ({
    who,
    path: `rpc/${name}`,
    args,
  });
  return [
    ...coachPaths.map((path): RepeatedRead => ({ who: 'coach', path })),
    procedure('coach', 'partner_schedule', month),
    ...clientPaths.map((path): RepeatedRead => ({ who: 'client', path })),
    ...[...CLIENT_PROCEDURES, ...sessionMarks].map((name) => procedure('client', name, {})),
    ...['list_busy_slots', 'list_event_slots', 'list_joinable_slots'].map((name) => procedure('client', name, month)),
  ];
}

async function idsOf(user: Requester, table: string): Promise<string> {
  return `in.(${(await read(user, `${table}?select=id`)).map(({ id }) => id).join()})`;
}
