-- Training as a client sees it: his own and that of the family members he looks after, without the
-- coach's comments, notes and marks for technique.

call deploy.define_view('shown_sessions', $$
select id, coach_id, client_id, program_id, day_id, date, time, status, completed_exercise_ids, contract_id,
  recurrence_group_id, from_notebook, plan_name, from_past_coach, no_deduction, absence_charged
from public.sessions
$$);

call deploy.define_view('shown_executions', $$
select id, coach_id, session_id, exercise_id, exercise_index, substituted_for_exercise_id, program_exercise_id,
  recorded_by, plan, added_during_workout, notebook_name, active_in_workout
from public.exercise_executions
$$);

call deploy.define_view('shown_sets', $$
select id, coach_id, session_id, exercise_id, set_index, reps, effort, completed_at, weight, rest_actual,
  completion_status, recorded_by, drops, planned_reps, planned_weight, cardio
from public.workout_sets
$$);

-- The lists below are read again every 30 s and compared as a whole, so each has a fixed order.

create or replace function app.sessions_of(p_client uuid) returns setof app.shown_sessions
language sql stable set search_path = '' as $$
  select * from app.shown_sessions where client_id = p_client order by date, time, id
$$;

-- Session by session (the ordered sub-select is never flattened), so that the plan stays on the index
-- whatever the planner believes about a coach's share of the table.
create or replace function app.executions_of(p_client uuid) returns setof app.shown_executions
language sql stable set search_path = '' as $$
  select e.*
  from app.sessions_of(p_client) s, lateral (
    select * from app.shown_executions where coach_id = s.coach_id and session_id = s.id order by exercise_index, id) e
$$;

create or replace function app.sets_of(p_client uuid) returns setof app.shown_sets
language sql stable set search_path = '' as $$
  select w.*
  from app.sessions_of(p_client) s, lateral (
    select * from app.shown_sets where coach_id = s.coach_id and session_id = s.id order by set_index, id) w
$$;

create or replace function public.list_my_sessions() returns setof app.shown_sessions
language sql stable security definer set search_path = '' as $$
  select * from app.sessions_of(app.my_client_id())
$$;

create or replace function public.list_my_session_durations() returns table (id uuid, duration_hours numeric)
language sql stable security definer set search_path = '' as $$
  select id, duration_hours from public.sessions where client_id = (select app.my_client_id())
$$;

create or replace function public.list_my_exercise_executions_v2() returns setof app.shown_executions
language sql stable security definer set search_path = '' as $$
  select * from app.executions_of(app.my_client_id())
$$;

create or replace function public.list_my_workout_sets() returns setof app.shown_sets
language sql stable security definer set search_path = '' as $$
  select * from app.sets_of(app.my_client_id())
$$;

create or replace function public.list_my_wards() returns table (id uuid, name text, gender text)
language sql stable security definer set search_path = '' as $$
  select w.id, w.name, coalesce(w.gender, w.client_gender)
  from app.my_card() me
  join public.clients w on w.coach_id = me.coach_id and w.payer_client_id = me.id
  where w.guardian_view and w.status <> 'deleted' and w.id <> me.id
  order by w.name, w.id
$$;

create or replace function public.list_ward_sessions() returns setof app.shown_sessions
language sql stable security definer set search_path = '' as $$
  select s.* from public.list_my_wards() w, app.sessions_of(w.id) s
$$;

create or replace function public.list_ward_exercise_executions_v2() returns setof app.shown_executions
language sql stable security definer set search_path = '' as $$
  select e.* from public.list_my_wards() w, app.executions_of(w.id) e
$$;

create or replace function public.list_ward_workout_sets() returns setof app.shown_sets
language sql stable security definer set search_path = '' as $$
  select s.* from public.list_my_wards() w, app.sets_of(w.id) s
$$;

-- The order of exercises that the client chose himself. It has a table of its own, because the
-- coach's save would write the coach's order over it.
call deploy.define_table('client_exercise_orders', $$
  session_id uuid primary key,
  coach_id uuid not null references coaches on delete cascade,
  client_id uuid not null,
  ordered_keys jsonb,
  updated_at timestamptz default now(),
  constraint keys check (jsonb_typeof(ordered_keys) = 'array' and octet_length(ordered_keys::text) <= 50000),
  constraint session foreign key (coach_id, session_id) references sessions (coach_id, id) on delete cascade
$$);
create index if not exists client_exercise_orders_by_card on public.client_exercise_orders (coach_id, client_id);
call deploy.row_rules('client_exercise_orders');

create or replace function public.list_my_session_exercise_orders() returns table (session_id uuid, ordered_keys jsonb)
language sql stable security definer set search_path = '' as $$
  select o.session_id, o.ordered_keys
  from app.sessions_of(app.my_client_id()) s, lateral (
    select * from public.session_exercise_orders where coach_id = s.coach_id and session_id = s.id order by id) o
$$;

create or replace function public.list_my_client_exercise_orders() returns table (session_id uuid, ordered_keys jsonb)
language sql stable security definer set search_path = '' as $$
  select o.session_id, o.ordered_keys
  from app.my_card() me join public.client_exercise_orders o on o.coach_id = me.coach_id and o.client_id = me.id
  order by o.session_id
$$;

create or replace function public.set_my_client_exercise_order(p_session_id uuid, p_ordered_keys jsonb) returns void
language plpgsql security definer set search_path = '' as $$
declare
  v_card public.clients := app.require_card();
begin
  perform app.require(v_card.client_edit_exercises and app.is_my_session(p_session_id));
  insert into public.client_exercise_orders (session_id, coach_id, client_id, ordered_keys)
  values (p_session_id, v_card.coach_id, v_card.id, p_ordered_keys)
  on conflict (session_id) do update
    set client_id = excluded.client_id, ordered_keys = excluded.ordered_keys, updated_at = now();
end $$;

create or replace function public.my_client_edit_sets_enabled() returns boolean
language sql stable security definer set search_path = '' as $$
  select app.my_flag('client_edit_sets')
$$;

create or replace function public.my_client_edit_exercises_enabled() returns boolean
language sql stable security definer set search_path = '' as $$
  select app.my_flag('client_edit_exercises')
$$;
