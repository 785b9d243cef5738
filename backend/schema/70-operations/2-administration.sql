-- Usage counts, and what the operator of the service sees of all coaches.

call deploy.define_table('usage_counts', $$
  coach_id uuid not null references coaches on delete cascade,
  day date not null,
  key text not null,
  count int not null,
  constraint pkey primary key (coach_id, day, key)
$$);
call deploy.row_rules('usage_counts');

-- Bad entries are ignored, not refused: the app would send a refused batch again for ever.
create or replace function public.usage_bump(p_day date, p_counts jsonb) returns void
language plpgsql security definer set search_path = '' as $$
begin
  perform app.require(app.is_coach());
  if (p_day between app.today() - 8 and app.today() + 1 and jsonb_typeof(p_counts) = 'object') is not true then return; end if;

  insert into public.usage_counts as stored (coach_id, day, key, count)
  select auth.uid(), p_day, key, value::text::int
  from jsonb_each(p_counts)
  where key ~ '^(screen|sheet|tap|flow):[a-z0-9][a-z0-9._-]{0,62}$' and value::text ~ '^[1-9][0-9]{0,3}$'
  order by key
  limit 300
  on conflict (coach_id, day, key) do update set count = stored.count + excluded.count;
end $$;

-- Active means seen within 30 days. A sign-in alone says little, since a session lasts for months.
create or replace function public.admin_user_counts() returns jsonb
language sql stable security definer set search_path = '' as $$
  select app.require(app.is_operator());

  select to_jsonb(coach_counts) || to_jsonb(client_counts)
  from (
    select count(*) as coaches_total,
      count(*) filter (where u.last_sign_in_at > now() - interval '30 days'
        or exists (select from public.usage_counts where coach_id = c.id and day > app.today() - 30)) as coaches_active
    from public.coaches c join auth.users u on u.id = c.id
  ) coach_counts, (
    select count(*) as clients_total,
      count(*) filter (where u.last_sign_in_at > now() - interval '30 days' or a.last_seen_on > app.today() - 30) as clients_active
    from public.client_accounts a join auth.users u on u.id = a.user_id
    where a.status = 'active'
  ) client_counts;
$$;

create or replace function public.admin_user_growth() returns table (day date, coaches int, clients int)
language sql stable security definer set search_path = '' as $$
  select app.require(app.is_operator());

  select app.local_date(created_at), count(*) filter (where is_coach)::int, count(*) filter (where not is_coach)::int
  from (
    select created_at, true as is_coach from public.coaches
    union all
    select created_at, false from public.client_accounts where status = 'active'
  ) accounts
  group by 1 order by 1;
$$;

create or replace function public.admin_coaches()
returns table (coach_id uuid, coach_email text, coach_name text, log_rows bigint, last_change timestamptz)
language sql stable security definer set search_path = '' as $$
  select app.require(app.is_operator());

  select c.id, u.email::text, c.display_name, log.entries, log.last_change
  from public.coaches c
  join auth.users u on u.id = c.id,
  lateral (select count(*) as entries, max(changed_at) as last_change from public.change_log where coach_id = c.id) log
  order by log.last_change desc nulls last, u.email;
$$;

create or replace function public.admin_coach_clients(p_coach uuid)
returns table (client_id uuid, client_name text, client_status text)
language sql stable security definer set search_path = '' as $$
  select app.require(app.is_operator());

  select id, name, status from public.clients where coach_id = p_coach order by name, id;
$$;

create or replace function public.admin_change_log(
  p_coach uuid, p_client uuid default null, p_before bigint default null, p_limit int default 50
) returns table (
  id bigint, changed_at timestamptz, table_name text, op text, actor text, row_before jsonb, row_after jsonb,
  user_agent text, client_id uuid, client_name text, app text
) language sql stable security definer set search_path = '' as $$
  select app.require(app.is_operator());

  select l.id, l.changed_at, l.table_name, l.op, l.actor, l.row_before, l.row_after, l.user_agent, l.client_id, c.name, l.app
  from app.journal_page(p_coach, p_client, p_before, p_limit) l
  left join public.clients c on c.coach_id = l.coach_id and c.id = l.client_id
  order by l.id desc;
$$;
