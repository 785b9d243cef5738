-- Bringing back from a backup what only a client may write. The file is the coach's word and proves
-- nothing, so what a reset or the deletion of a card erases leaves a digest, and only a row that matches one returns.
-- A client's own workout needs none: the coach may rewrite it anyway.

call deploy.define_table('erased_rows', $$
  coach_id uuid not null references coaches on delete cascade,
  digest text not null,
  kept jsonb not null default '{}',                       -- ids and states, never a text or an amount
  user_id uuid references auth.users on delete set null,  -- who sent a friend request: no file knows
  restored boolean not null default false,                -- the row is back: another file may only complete it
  constraint pkey primary key (coach_id, digest)
$$);
create index if not exists erased_rows_by_user on public.erased_rows (user_id) where user_id is not null;
call deploy.row_rules('erased_rows');

--   authored  never change, and must match the digest
--   kept      are the server's to remember, whatever the file says
--   decided   are the coach's answer and come from the file: an older one takes his later answers back
--   answers   the states that he may give to a row
--   binding   the states that he cannot undo: with these the decided columns are kept too
--   loose     references that are emptied when their target has not come back
--   trusted   the file's word is enough, in any account
call deploy.define_view('client_tables', $$
select name, authored::text[], kept::text[], decided::text[], answers::text[], binding::text[], loose::text[],
  name = 'client_workouts' as trusted
from (values
  ('workout_messages', '{id, client_id, session_id, author, kind, body, exercise_id, exercise_snapshot, created_at}',
    '{}', '{read_at}', '{}', '{}', '{}'),
  ('booking_requests', '{id, client_id, kind, requested_date, requested_time, duration_hours, created_at}',
    '{target_session_id}', '{status, resolved_at, session_id, counter_date, counter_time, prior_date, prior_time}',
    '{pending, countered, confirmed, declined}', '{accepted, withdrawn}', '{target_session_id, session_id}'),
  ('payment_claims', '{id, client_id, amount, paid_on, receipt_path, created_at}',
    '{}', '{status, resolved_at}', '{pending, confirmed, rejected}', '{}', '{}'),
  ('package_purchases', '{id, client_id, variant_name, sessions_count, price, expiry_days, created_at}',
    '{variant_id, session_type}', '{status, contract_id, resolved_at}', '{pending, confirmed, rejected}', '{}', '{variant_id}'),
  ('program_purchases', '{id, client_id, program_name, price, created_at}',
    '{program_id}', '{status, refunded_at}', '{active, refunded}', '{refunded}', '{program_id}'),
  -- Made pending again, a request would let the coach link an account that has long left him.
  ('friend_requests', '{id, name, initials, color, was_client, created_at}',
    '{referrer_client_id, client_id, status, resolved_at}', '{}', '{}', '{}', '{referrer_client_id, client_id}'),
  ('client_workouts', '{id, client_id, date, exercises, program_id, day_id, started_at, completed_at, created_at, updated_at}',
    '{}', '{}', '{}', '{}', '{}')
) as described (name, authored, kept, decided, answers, binding, loose)
$$);

-- Of a row as the database prints it in UTC. Blind to what the app's records do not tell apart: 1.50
-- from 1.5, null from an empty text, a zero price or the usual hour, and the time on a cancellation.
create or replace function app.row_digest(p_table app.client_tables, p_coach uuid, p_row jsonb) returns text
language sql stable set search_path = '' as $$
  select encode(sha256(convert_to(jsonb_build_array(p_table.name, p_coach, jsonb_object_agg(key,
    case jsonb_typeof(value) when 'number' then to_jsonb(trim_scale(value::numeric)) else value end))::text, 'UTF8')), 'hex')
  from jsonb_each(p_row)
  where key = any (p_table.authored) and value not in ('null', '""')
    and (key, value) not in (('price', '0'::jsonb), ('sessions_count', '0'::jsonb), ('duration_hours', '1'::jsonb))
    and not (p_row @> '{"kind": "cancel"}' and key in ('requested_date', 'requested_time'))
$$;

create or replace function app.remember_client_rows(p_coach uuid) returns void
language plpgsql set search_path = '' as $$
declare
  v_table app.client_tables;
begin
  for v_table in select * from app.client_tables where not trusted loop
    perform app.remember_rows(v_table, p_coach, 'coach_id', array[p_coach]);
  end loop;
end $$;

-- Those whose column names one of the owners. A backup from before a merge has them on the card that is gone, so they
-- leave a digest for each card that they have been on.
drop function if exists app.remember_rows(app.client_tables, uuid, jsonb);
create or replace function app.remember_rows(p_table app.client_tables, p_coach uuid, p_column text, p_owners uuid[]) returns void
language plpgsql set search_path = '' set timezone = 'UTC' as $$
begin
  execute format($q$
    insert into public.erased_rows (coach_id, digest, kept, user_id)
    select distinct on (digest) $2, digest,
      app.only_columns(erased, ($1).kept || case when erased ->> 'status' = any (($1).binding) then ($1).decided end)
        || coalesce((
          select jsonb_build_object('partner_session_id', j.partner_session_id) from public.join_requests j
          where ($1).name = 'booking_requests' and j.booking_request_id = t.id and j.status = 'agreed' limit 1), '{}')
        || case when earlier is null then '{}' else jsonb_build_object('cards', earlier || erased_cards) end,
      (erased ->> 'user_id')::uuid
    from public.%I t, to_jsonb(t) erased, app.only_columns(erased, '{client_id, referrer_client_id}') erased_cards,
      lateral (
        select jsonb_agg(jsonb_build_object(m.column_name, m.client_id)) as earlier from public.merged_rows m
        where (m.coach_id, m.row_key, m.table_name) = ($2, t.id::text, ($1).name)) merges,
      jsonb_array_elements(coalesce(earlier, '[]') || erased_cards) card, app.row_digest($1, $2, erased || card) digest
    where t.coach_id = $2 and t.%I = any ($3) and not erased @> '{"author": "coach"}'
    on conflict (coach_id, digest) do update set kept = excluded.kept, user_id = excluded.user_id, restored = false
  $q$, p_table.name, p_column) using p_table, p_coach, p_owners;
end $$;

-- Of what a client wrote, only his messages go with a card that is deleted: they hang on its sessions.
create or replace function app.remember_messages() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  perform app.remember_rows(t, new.coach_id, 'client_id', array[new.id])
  from app.client_tables t where name = 'workout_messages';
  return null;
end $$;

create or replace trigger remember_messages after update on public.clients
for each row when (new.status = 'deleted' and old.status <> 'deleted') execute function app.remember_messages();

create or replace function app.is_own_target(p_coach uuid, p_id uuid) returns boolean
language plpgsql stable set search_path = '' as $$
begin
  return exists (select from public.sessions where id = p_id and coach_id = p_coach)
    or exists (select from public.clients where id = p_id and coach_id = p_coach)
    or exists (select from public.programs where id = p_id and coach_id = p_coach)
    or exists (
      select from public.service_variants v join public.services s on s.id = v.service_id
      where v.id = p_id and s.coach_id = p_coach);
end $$;

-- The file's row under what the server has kept of it.
create or replace function app.settled_row(p_table app.client_tables, p_row jsonb, p_erased public.erased_rows) returns jsonb
language plpgsql stable set search_path = '' as $$
declare
  v_row jsonb := app.only_columns(p_row, p_table.authored || p_table.decided);
  v_kept jsonb := p_erased.kept - '{partner_session_id, cards}'::text[] || (
    -- Of the cards that it has been on, the file names the right one.
    select coalesce(jsonb_object_agg(key, value), '{}') from jsonb_each(p_row)
    where p_erased.kept -> 'cards' @> jsonb_build_array(jsonb_build_object(key, value)));
  v_column text;
begin
  if v_kept ->> 'status' = 'accepted' and p_table.name = 'booking_requests' and v_row ->> 'status' in ('confirmed', 'declined') then
    -- An accepted offer is his to answer. Left accepted, it would be confirmed again over its session.
    v_kept := app.only_columns(v_kept, '{target_session_id, counter_date, counter_time}');
  elsif v_row ? 'status' and not v_kept ? 'status' then
    -- Nothing proves that the client agreed: he is asked again.
    if v_row ->> 'status' = 'accepted' then v_row := v_row || '{"status": "countered"}'; end if;
    if (v_row ->> 'status' = any (p_table.answers)) is not true then raise check_violation; end if;
  end if;

  v_row := v_row || v_kept || jsonb_strip_nulls(jsonb_build_object('coach_id', p_erased.coach_id, 'user_id', p_erased.user_id));
  foreach v_column in array p_table.loose loop
    if not app.is_own_target(p_erased.coach_id, (v_row ->> v_column)::uuid) then v_row := v_row - v_column; end if;
  end loop;
  return v_row;
end $$;

-- An older backup has brought the row back, and a newer one follows. That has the coach's answer to what still waits for
-- one, and what the row names may be there only now.
create or replace function app.complete_row(p_table app.client_tables, p_row jsonb, p_coach uuid) returns boolean
language plpgsql set search_path = '' as $$
declare
  v_stored jsonb;
  v_row jsonb;
  v_columns text;
begin
  execute format('select jsonb_strip_nulls(to_jsonb(t)) from public.%I t where id = $1 and coach_id = $2 for update', p_table.name)
  into v_stored using (p_row ->> 'id')::uuid, p_coach;
  v_row := app.only_columns(p_row, p_table.loose) || v_stored;
  if (v_stored ->> 'status' in ('pending', 'countered', 'active') and p_row ->> 'status' <> 'pending') or not v_stored ? 'status' then
    v_row := v_row || jsonb_strip_nulls(app.only_columns(p_row, p_table.decided));
  end if;
  -- None, too, when the client has withdrawn it since.
  select string_agg(quote_ident(key), ', ') into v_columns from jsonb_each(v_row) where value is distinct from v_stored -> key;
  if v_columns is null then return false; end if;
  execute format('update public.%1$I set (%2$s) = (select %2$s from jsonb_populate_record(null::public.%1$I, $1)) where id = $2',
    p_table.name, v_columns) using v_row, (p_row ->> 'id')::uuid;
  return true;
end $$;

-- A digest brings a row back once: what the client deletes or withdraws afterwards cannot be played again.
create or replace function app.restore_row(p_table app.client_tables, p_coach uuid, p_row jsonb) returns boolean
language plpgsql set search_path = '' as $$
declare
  v_row jsonb;
  v_erased public.erased_rows;
begin
  execute format('select to_jsonb(jsonb_populate_record(null::public.%I, $1))', p_table.name) into v_row using p_row;
  if p_table.trusted then
    v_row := jsonb_strip_nulls(app.only_columns(v_row, p_table.authored)) || jsonb_build_object('coach_id', p_coach);
  else
    select * into v_erased from public.erased_rows
    where coach_id = p_coach and digest = (select app.row_digest(p_table, p_coach, v_row)) for update;
    if not found then return false; end if;
    update public.erased_rows set restored = true where coach_id = p_coach and (digest = v_erased.digest or digest in (
      select app.row_digest(p_table, p_coach, v_row || card) from jsonb_array_elements(v_erased.kept -> 'cards') card));
    v_row := app.settled_row(p_table, v_row, v_erased);
    if v_erased.restored then return app.complete_row(p_table, v_row, p_coach); end if;
  end if;
  execute format('insert into public.%1$I (%2$s) select %2$s from jsonb_populate_record(null::public.%1$I, $1)',
    p_table.name, (select string_agg(quote_ident(key), ', ') from jsonb_object_keys(v_row) key)) using v_row;

  -- The coach's app finds the two sessions of a pair bonus by this row.
  if v_erased.kept ? 'partner_session_id' then
    insert into public.join_requests (coach_id, client_id, slot_date, window_start, window_end, status, agreed_time,
      booking_request_id, partner_session_id, created_at)
    select p_coach, r.client_id, r.requested_date, r.requested_time, r.requested_time, 'agreed', r.requested_time,
      r.id, s.id, r.created_at
    from public.booking_requests r, public.sessions s
    where r.id = (v_row ->> 'id')::uuid and s.id = (v_erased.kept ->> 'partner_session_id')::uuid and s.coach_id = p_coach;
  end if;
  return true;
exception when data_exception or integrity_constraint_violation then
  -- Unreadable, or without its card or session. Its digest stays, and the rest of the file must not wait for it.
  return false;
end $$;

-- Gives the number of rows that have come back; all others are left out.
create or replace function public.restore_client_rows(p_table text, p_rows jsonb) returns int
language plpgsql security definer set search_path = '' set timezone = 'UTC' as $$
declare
  v_table app.client_tables;
  v_count int;
begin
  select * into v_table from app.client_tables where name = p_table;
  perform app.require(found and app.is_coach());
  perform app.require_few(p_rows);
  perform set_config('kestrova.no_log', 'on', true);
  select count(*) into v_count from jsonb_array_elements(p_rows) given where app.restore_row(v_table, auth.uid(), given);
  perform set_config('kestrova.no_log', 'off', true);
  return v_count;
end $$;
