-- The coach's time apart from sessions: working hours, leave, events, and the link to a work partner
-- with whom events are shared. Times of day are text, because a day ends at '24:00'.

call deploy.define_table('coach_availability', $$
  id uuid primary key,
  coach_id uuid not null references coaches on delete cascade,
  weekday int,  -- 0: Sunday; several rows for one day are hours with breaks
  start_time text,
  end_time text,
  slot_duration_minutes numeric,
  created_at timestamptz
$$);
create index if not exists coach_availability_by_coach on public.coach_availability (coach_id);
call deploy.row_rules('coach_availability', reads => '{coach} or {his coach}', writes => '{coach}');

call deploy.define_table('coach_leave_periods', $$
  id uuid primary key,
  coach_id uuid not null references coaches on delete cascade,
  start_date date,
  end_date date,
  reason text,
  created_at timestamptz
$$);
create index if not exists coach_leave_periods_by_coach on public.coach_leave_periods (coach_id);
call deploy.row_rules('coach_leave_periods', reads => '{coach}', writes => '{coach}');

create or replace function app.leave_days(p_coach uuid, p_from date, p_to date) returns setof date
language sql stable set search_path = '' as $$
  select distinct p_from + n
  from public.coach_leave_periods, generate_series(greatest(start_date, p_from) - p_from, least(end_date, p_to) - p_from) n
  where coach_id = p_coach and start_date <= p_to and end_date >= p_from
$$;

-- Lists by day are bounded, or one call could ask for a million days of leave.
create or replace function app.check_period(p_from date, p_to date) returns void
language plpgsql immutable set search_path = '' as $$
begin
  if p_to - p_from > 400 then raise exception 'Период длиннее 400 дней'; end if;
end $$;

call deploy.define_table('partner_links', $$
  id uuid primary key default gen_random_uuid(),
  inviter_id uuid not null references coaches on delete cascade,
  invitee_id uuid not null references coaches on delete cascade,
  status text not null default 'pending',  -- pending | active
  created_at timestamptz not null default now(),
  since timestamptz,
  expires_at timestamptz not null,
  inviter_shows_names boolean not null default false,
  invitee_shows_names boolean not null default false
$$);
create index if not exists partner_links_by_inviter on public.partner_links (inviter_id);
create index if not exists partner_links_by_invitee on public.partner_links (invitee_id);
call deploy.row_rules('partner_links');

-- Every link once from each side. An expired invitation counts as absent.
call deploy.define_view('partner_sides', $$
select id, status, since, expires_at, 'outgoing' as direction, inviter_id as coach_id, invitee_id as partner_id,
  inviter_shows_names as shows_names, invitee_shows_names as partner_shows_names
from public.partner_links where status = 'active' or expires_at > now()
union all
select id, status, since, expires_at, 'incoming', invitee_id, inviter_id, invitee_shows_names, inviter_shows_names
from public.partner_links where status = 'active' or expires_at > now()
$$);

create or replace function app.partner_link_id() returns uuid
language sql stable security definer set search_path = '' as $$
  select id from app.partner_sides where coach_id = auth.uid() and status = 'active'
$$;

create or replace function app.partner_id() returns uuid
language sql stable security definer set search_path = '' as $$
  select partner_id from app.partner_sides where coach_id = auth.uid() and status = 'active'
$$;

-- A shared event is one row, owned by its creator: a twin in the partner's calendar would be
-- reverted by the partner's next save.
call deploy.define_table('coach_events', $$
  id uuid primary key,
  coach_id uuid not null references coaches on delete cascade,
  title text,
  date date,
  time text,
  duration_min numeric,
  created_at timestamptz,
  allow_booking boolean,
  remind_coach boolean,
  recurrence_group_id text,
  remind_time text,
  shared_id uuid,
  partner_link_id uuid references partner_links on delete set null  -- set only by the server
$$);
create index if not exists coach_events_by_date on public.coach_events (coach_id, date);
create index if not exists coach_events_by_link on public.coach_events (partner_link_id, date) where partner_link_id is not null;
call deploy.row_rules('coach_events', reads => '{coach}', writes => '{coach}');

-- An event is shared with the partner of the moment, not with whoever comes after him.
create or replace function app.bind_shared_event() returns trigger
language plpgsql set search_path = '' as $$
begin
  new.partner_link_id := case
    when new.shared_id is null then null
    when new.shared_id is distinct from old.shared_id then app.partner_link_id()
    else old.partner_link_id
  end;
  return new;
end $$;

create or replace trigger bind_shared_event before insert or update on public.coach_events
for each row when (current_user = 'authenticated') execute function app.bind_shared_event();
