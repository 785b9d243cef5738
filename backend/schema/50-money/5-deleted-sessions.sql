-- One device deletes a session while another, unaware, works on it.

-- The sessions that were deleted for their own sake, whose charges are to come to nothing. Those of a removed
-- client are not among them: what he has trained stays charged.
call deploy.define_table('deleted_sessions', $$
  id uuid not null,
  coach_id uuid not null references coaches on delete cascade,
  client_id uuid not null,
  session jsonb,     -- with its workout and its chat, for the case that it comes back
  executions jsonb,
  sets jsonb,
  messages jsonb,
  constraint of_coach primary key (coach_id, id),
  constraint card foreign key (coach_id, client_id) references clients (coach_id, id) on delete cascade
$$);
create index if not exists deleted_sessions_by_card on public.deleted_sessions (client_id, coach_id);
call deploy.row_rules('deleted_sessions');

-- What named a session that is gone, however it went: the charge, the request and the shared hour name it again when
-- it comes back.
call deploy.define_table('lost_session_links', $$
  coach_id uuid not null references coaches on delete cascade,
  session_id uuid not null,
  table_name text not null,
  column_name text not null,
  row_id uuid not null,
  constraint pkey primary key (coach_id, session_id, table_name, column_name, row_id)
$$);
call deploy.row_rules('lost_session_links');

-- The foreign keys empty the name.
create or replace function app.keep_session_link() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  v_session uuid := to_jsonb(old) ->> tg_argv[0];
begin
  insert into public.lost_session_links (coach_id, session_id, table_name, column_name, row_id)
  select id, v_session, tg_table_name, tg_argv[0], old.id from public.coaches
  where id = old.coach_id and not exists (select from public.sessions where id = v_session)
  on conflict do nothing;
  return null;
end $$;

do $$
declare
  v_table text;
  v_column text;
begin
  for v_table, v_column in values
    ('contract_events', 'session_id'), ('booking_requests', 'session_id'), ('booking_requests', 'target_session_id'),
    ('join_requests', 'partner_session_id')
  loop
    execute format($t$
      create or replace trigger keep_%2$s after update of %2$s on public.%1$I for each row
      when (old.%2$s is not null and new.%2$s is null) execute function app.keep_session_link(%2$L)
    $t$, v_table, v_column);
  end loop;
end $$;

-- The coach may have taken out an exercise that his client had marked: those marks are shown nowhere.
create or replace function app.is_shown(p_set public.workout_sets) returns boolean
language sql stable set search_path = '' as $$
  select p_set.recorded_by = 'coach' or exists (
    select from public.exercise_executions
    where (coach_id, session_id, exercise_id) = (p_set.coach_id, p_set.session_id, p_set.exercise_id))
$$;

-- Typed work beats a deletion. A session stays, whole, when it holds an exercise, a set or a standing charge that is
-- not among the rows which the caller has seen. Those of a removed client lose nothing but their session. Gives those
-- that have stayed.
drop function if exists public.delete_sessions(uuid[], uuid[]);
create function public.delete_sessions(p_sessions uuid[], p_seen uuid[]) returns uuid[]
language plpgsql security definer set search_path = '' as $$
declare
  v_coach uuid := auth.uid();
  v_of_removed uuid[] := array(
    select s.id from public.sessions s join public.clients c on (c.coach_id, c.id) = (s.coach_id, s.client_id)
    where s.coach_id = v_coach and s.id = any (p_sessions) and c.status = 'deleted');
  v_doomed uuid[];
begin
  perform app.require(app.is_coach());
  -- Whoever writes under these sessions has finished by now, or waits.
  perform from public.sessions where coach_id = v_coach and id = any (p_sessions) order by id for update;

  with seen as (select unnest(p_seen) as id), worked_on as (
    select session_id from public.exercise_executions
    where coach_id = v_coach and session_id = any (p_sessions) and id not in (table seen)
    union
    select session_id from public.workout_sets s
    where coach_id = v_coach and session_id = any (p_sessions) and id not in (table seen) and app.is_shown(s)
    union
    select session_id from public.contract_events
    where coach_id = v_coach and session_id = any (p_sessions) and session_id <> all (v_of_removed)
    group by session_id
    having bool_or(id not in (table seen))
      and sum(case type when 'session_deducted' then 1 when 'session_deduction_reversed' then -1 end) > 0
  )
  select array(select unnest(p_sessions) except table worked_on) into v_doomed;
  -- A backup may bring them back, and what their clients have written there.
  perform app.remember_rows(t, v_coach, 'session_id', v_doomed) from app.client_tables t where name = 'workout_messages';
  update public.contract_events set session_id = null, removed_session_id = session_id
  where coach_id = v_coach and session_id = any (v_doomed) and session_id = any (v_of_removed);
  delete from public.sessions where coach_id = v_coach and id = any (v_doomed) and id = any (v_of_removed);

  update public.contract_events set session_id = null, deleted_session_id = session_id
  where coach_id = v_coach and session_id = any (v_doomed);
  insert into public.deleted_sessions (id, coach_id, client_id, session, executions, sets, messages)
  select s.id, v_coach, s.client_id, to_jsonb(s),
    (select jsonb_agg(e) from public.exercise_executions e where e.coach_id = v_coach and e.session_id = s.id),
    (select jsonb_agg(w) from public.workout_sets w where w.coach_id = v_coach and w.session_id = s.id),
    (select jsonb_agg(m) from public.workout_messages m
     where m.coach_id = v_coach and m.session_id = s.id and m.client_id = s.client_id)
  from public.sessions s where s.coach_id = v_coach and s.id = any (v_doomed);
  -- Whoever had asked to cancel one of them has got that.
  update public.booking_requests set status = 'confirmed', resolved_at = now()
  where coach_id = v_coach and target_session_id = any (v_doomed) and kind = 'cancel' and status = 'pending';
  delete from public.sessions where coach_id = v_coach and id = any (v_doomed);
  return array(select id from public.sessions where coach_id = v_coach and id = any (p_sessions));
end $$;

-- The same for a card that had no history as far as the caller knows: it stays when it has got one, or holds a
-- session, an exercise, a set, a note or the coach's body data that the caller has not seen.
drop function if exists public.delete_clients(uuid[], uuid[]);
create function public.delete_clients(p_clients uuid[], p_seen uuid[]) returns uuid[]
language plpgsql security definer set search_path = '' as $$
declare
  v_doomed uuid[];
begin
  perform app.require(app.is_coach());
  perform from public.clients where coach_id = auth.uid() and id = any (p_clients) order by id for update;
  perform from public.sessions where coach_id = auth.uid() and client_id = any (p_clients) order by id for update;

  with planned as (
    select id, client_id, status from public.sessions where coach_id = auth.uid() and client_id = any (p_clients)
  ), parts (client_id, id) as (
    select client_id, id from planned
    union all select s.client_id, e.id from planned s
      join public.exercise_executions e on (e.coach_id, e.session_id) = (auth.uid(), s.id)
    union all select s.client_id, w.id from planned s
      join public.workout_sets w on (w.coach_id, w.session_id) = (auth.uid(), s.id) and app.is_shown(w)
    union all select client_id, id from public.notes where coach_id = auth.uid()
    union all select client_id, id from public.body_measurements where coach_id = auth.uid() and added_by = 'coach'
    union all select client_id, id from public.body_composition_analyses where coach_id = auth.uid() and added_by = 'coach'
  ), worked_on as (
    select client_id from parts where id not in (select unnest(p_seen))
    union select client_id from planned where status in ('done', 'solo', 'no_show')
    union select client_id from public.payments where coach_id = auth.uid()
    union select unnest(array[client_id, pair_client_id]) from public.active_contracts where coach_id = auth.uid()
  )
  select array(select unnest(p_clients) except table worked_on) into v_doomed;
  perform app.remember_rows(t, auth.uid(), 'client_id', v_doomed) from app.client_tables t
  where not trusted and 'client_id' = any (authored);
  delete from public.clients where coach_id = auth.uid() and id = any (v_doomed);
  return array(select id from public.clients where coach_id = auth.uid() and id = any (p_clients));
end $$;

create or replace function app.forget_missing_session() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  if not exists (select from public.sessions where id = new.session_id and coach_id = new.coach_id) then
    new.deleted_session_id := (select id from public.deleted_sessions where id = new.session_id and coach_id = new.coach_id);
    if new.deleted_session_id is null then new.removed_session_id := new.session_id; end if;
    new.session_id := null;
  end if;
  return new;
end $$;

create or replace trigger forget_missing_session before insert on public.contract_events
for each row when (new.session_id is not null) execute function app.forget_missing_session();

-- A deleted card keeps nothing personal, and its workouts never come back.
create or replace function app.forget_deleted_workouts() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  update public.deleted_sessions set session = null, executions = null, sets = null, messages = null
  where client_id = new.id and coach_id = new.coach_id;
  return null;
end $$;

create or replace trigger forget_deleted_workouts after update on public.clients
for each row when (new.status = 'deleted' and old.status <> 'deleted') execute function app.forget_deleted_workouts();

-- A device that does not know of the deletion may still edit the card: only what its money needs changes.
create or replace function app.keep_card_erased() returns trigger
language plpgsql set search_path = '' as $$
begin
  return jsonb_populate_record(old, jsonb_build_object('name', new.name, 'initials', new.initials, 'color', new.color,
    'sessions_left', new.sessions_left, 'sessions_held', new.sessions_held, 'merged_ids', new.merged_ids));
end $$;

create or replace trigger keep_card_erased before update on public.clients
for each row when (new.status = 'deleted' and old.status = 'deleted') execute function app.keep_card_erased();

-- A device that changes one of these sessions knows of no deletion, and sends nothing of what it held before. One that
-- does know writes the session anew, with as much of the workout as is to be there. Its package alone is no edit: a
-- load has followed the log of charges. Of its workout, what is there already is left alone.
create or replace function public.restore_sessions(p_changes jsonb) returns void
language plpgsql security definer set search_path = '' as $$
declare
  v_was public.deleted_sessions;
begin
  perform app.require(app.is_coach());
  for v_was in
    select d.* from public.deleted_sessions d join jsonb_array_elements(p_changes) c on d.id = (c ->> 'id')::uuid
    where d.coach_id = auth.uid() and d.session is not null and c - '{id, coach_id, contract_id}'::text[] <> '{}'
  loop
    insert into public.sessions
    select * from jsonb_populate_record(null::public.sessions, v_was.session || jsonb_build_object('client_id', v_was.client_id));
    insert into public.exercise_executions
    select * from jsonb_populate_recordset(null::public.exercise_executions, v_was.executions) on conflict do nothing;
    insert into public.workout_sets
    select * from jsonb_populate_recordset(null::public.workout_sets, v_was.sets) on conflict do nothing;
  end loop;
end $$;

create or replace function app.revive_session() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  v_link public.lost_session_links;
begin
  with deleted as (
    delete from public.deleted_sessions where id = new.id and coach_id = new.coach_id returning client_id, messages
  )
  insert into public.workout_messages
  select m.* from deleted, jsonb_array_elements(messages) message,
    jsonb_populate_record(null::public.workout_messages, message || jsonb_build_object('client_id', client_id)) m
  on conflict do nothing;
  update public.contract_events set session_id = new.id, deleted_session_id = null, removed_session_id = null
  where (deleted_session_id = new.id or removed_session_id = new.id) and coach_id = new.coach_id;
  for v_link in
    delete from public.lost_session_links where coach_id = new.coach_id and session_id = new.id returning *
  loop
    execute format('update public.%1$I set %2$I = $1 where id = $2 and coach_id = $3 and %2$I is null',
      v_link.table_name, v_link.column_name) using new.id, v_link.row_id, new.coach_id;
  end loop;
  return null;
end $$;

create or replace trigger revive_session after insert on public.sessions
for each row execute function app.revive_session();
