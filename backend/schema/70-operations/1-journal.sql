-- The journal of changes: who changed a session, money or a request, when, and from which device.

call deploy.define_table('change_log', $$
  id bigint generated always as identity primary key,
  changed_at timestamptz not null default now(),
  coach_id uuid not null,  -- no references: an entry outlives what it tells of
  client_id uuid,
  table_name text not null,
  op text not null,        -- insert | update | delete
  actor text not null,     -- coach | client | system | other
  row_before jsonb,
  row_after jsonb,
  app text,                -- the header x-client-info, which ends with the device's id
  user_agent text
$$);
create index if not exists change_log_by_coach on public.change_log (coach_id, id);
create index if not exists change_log_by_card on public.change_log (client_id, id);
call deploy.row_rules('change_log');

-- Also when the coach is deleted in the host's own console.
create or replace function app.erase_journal() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  delete from public.change_log where coach_id = old.id;
  return null;
end $$;

create or replace trigger erase_journal after delete on public.coaches for each row execute function app.erase_journal();

create or replace function app.journal_change() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  v_before jsonb := to_jsonb(old);
  v_after jsonb := to_jsonb(new);
  v_row jsonb := coalesce(v_after, v_before);
  v_coach uuid := v_row ->> 'coach_id';
  v_client uuid := v_row ->> 'client_id';
  v_user uuid := auth.uid();
  v_headers jsonb := nullif(current_setting('request.headers', true), '');
begin
  if v_before - '{prior_date, prior_time}'::text[] = v_after - '{prior_date, prior_time}'::text[] then return null; end if;
  -- The rows of a deleted coach are falling.
  if not exists (select from public.coaches where id = v_coach) then return null; end if;

  if tg_table_name = 'contract_events' then
    select client_id into v_client from public.active_contracts where id = (v_row ->> 'contract_id')::uuid;
  elsif tg_table_name = 'clients' then
    -- The journal hoards no health notes and no contacts.
    v_client := v_row ->> 'id';
    v_before := app.journal_card(v_before);
    v_after := app.journal_card(v_after);
  end if;

  insert into public.change_log (coach_id, client_id, table_name, op, actor, row_before, row_after, app, user_agent)
  values (v_coach, v_client, tg_table_name, lower(tg_op),
    case
      when v_user is null then 'system'
      when v_user = v_coach then 'coach'
      when exists (select from public.client_accounts where user_id = v_user and client_id = v_client) then 'client'
      else 'other'
    end,
    v_before, v_after, left(v_headers ->> 'x-client-info', 500), left(v_headers ->> 'user-agent', 500));
  return null;
end $$;

create or replace function app.journal_card(p_card jsonb) returns jsonb
language sql immutable strict set search_path = '' as $$
  select jsonb_build_object('id', p_card -> 'id', 'status', p_card -> 'status', 'sessions_left', p_card -> 'sessions_left')
$$;

do $$
declare
  v_table text;
begin
  foreach v_table in array array['sessions', 'payments', 'active_contracts', 'contract_events', 'clients', 'booking_requests'] loop
    execute format($t$
      create or replace trigger journal_change after insert or update or delete on public.%I for each row
      when (current_setting('kestrova.no_log', true) is distinct from 'on') execute function app.journal_change()
    $t$, v_table);
  end loop;
end $$;

create or replace function app.journal_page(p_coach uuid, p_client uuid, p_before bigint, p_limit int)
returns setof public.change_log
language plpgsql stable set search_path = '' set plan_cache_mode = force_custom_plan as $$
begin
  return query
  select * from public.change_log
  where coach_id = p_coach and (p_client is null or client_id = p_client) and (p_before is null or id < p_before)
  order by id desc
  limit least(greatest(coalesce(p_limit, 50), 0), 200);
end $$;

create or replace function public.client_change_log(p_client uuid, p_before bigint default null, p_limit int default 50)
returns table (
  id bigint, changed_at timestamptz, table_name text, op text, actor text,
  row_before jsonb, row_after jsonb, app text, user_agent text
) language sql stable security definer set search_path = '' as $$
  select id, changed_at, table_name, op, actor, row_before, row_after, app, user_agent
  from app.journal_page(auth.uid(), p_client, p_before, p_limit)
  where client_id = p_client
$$;
