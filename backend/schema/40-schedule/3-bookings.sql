-- A client's requests for a time, the busy times he books around, and his wish to hear of a freed one.

call deploy.define_table('booking_requests', $$
  id uuid primary key,
  coach_id uuid not null references coaches on delete cascade,
  client_id uuid not null,
  kind text not null,
  requested_date date,
  requested_time text,
  target_session_id uuid,
  status text not null default 'pending',
  created_at timestamptz not null,  -- sent by the client: the requests of one series share it
  resolved_at timestamptz,
  session_id uuid,
  counter_date date,
  counter_time text,
  duration_hours numeric,
  prior_date date,                  -- where a moved session stood before; set only by the server
  prior_time text,
  constraint kind check (kind in ('book', 'reschedule', 'cancel')),
  constraint status check (status in ('pending', 'countered', 'accepted', 'confirmed', 'declined', 'withdrawn')),
  constraint asked check (kind = 'cancel' or num_nonnulls(requested_date, requested_time) = 2),
  constraint time check (requested_time ~ '^([01][0-9]|2[0-3]):[0-5][0-9]$'),
  constraint length check (duration_hours in (1, 1.5, 2)),
  constraint card foreign key (coach_id, client_id) references clients (coach_id, id) on delete cascade,
  constraint target foreign key (coach_id, target_session_id) references sessions (coach_id, id)
    on delete set null (target_session_id),
  constraint session foreign key (coach_id, session_id) references sessions (coach_id, id) on delete set null (session_id)
$$);
create index if not exists booking_requests_by_card on public.booking_requests (coach_id, client_id);
create index if not exists booking_requests_by_target on public.booking_requests (target_session_id, coach_id);
create index if not exists booking_requests_by_session on public.booking_requests (session_id, coach_id);
-- The few accepted offers among years of requests, for the busy times.
create index if not exists booking_requests_accepted on public.booking_requests (coach_id, counter_date) where status = 'accepted';

-- The session made from a request takes the request's id. Under the id of a session that is already
-- held and paid, the coach's confirmation would write over that one. A repeated insert is left to the key.
create or replace function app.is_fit_request_id(p_id uuid) returns boolean
language sql stable security definer set search_path = '' as $$
  select not exists (select from public.sessions where id = p_id) or exists (select from public.booking_requests where id = p_id)
$$;

call deploy.row_rules('booking_requests',
  reads => '{coach} or {his card}',
  inserts => $$ {his card} and {card open} and status = 'pending' and app.is_fit_request_id(id)
    and num_nonnulls(resolved_at, session_id, counter_date, counter_time, prior_date, prior_time) = 0
    and (target_session_id is null or app.is_my_session(target_session_id)) $$,
  updates => '{coach} or {his card}',
  update_columns => 'status, resolved_at, session_id, counter_date, counter_time');

-- Both sides decide from lists that are seconds old, and neither app checks whether a row changed:
-- a step that comes too late must fail aloud.
create or replace function app.guard_booking_step() returns trigger
language plpgsql set search_path = '' as $$
declare
  v_by_coach boolean := old.coach_id = auth.uid();
begin
  if new.status = old.status then
    -- A repeated request. Another session or another offer is a second decision, not a repeat.
    if v_by_coach = (old.status in ('countered', 'confirmed', 'declined'))
      and (new.session_id, new.counter_date, new.counter_time)
        is not distinct from (old.session_id, old.counter_date, old.counter_time)
    then
      return old;
    end if;
  elsif v_by_coach then
    if (old.status, new.status) in (
      ('pending', 'countered'), ('pending', 'confirmed'), ('accepted', 'confirmed'),
      ('pending', 'declined'), ('countered', 'declined'), ('accepted', 'declined'))
    then
      return new;
    end if;
  elsif new.status = 'withdrawn' and old.status in ('pending', 'countered') then
    -- The answer columns are the coach's.
    new.session_id := old.session_id;
    new.counter_date := old.counter_date;
    new.counter_time := old.counter_time;
    return new;
  end if;
  raise exception 'Заявка уже решена';
end $$;

create or replace trigger guard_step before update on public.booking_requests
for each row when (current_user = 'authenticated') execute function app.guard_booking_step();

create or replace function public.accept_counter_offer(p_request uuid) returns void
language plpgsql security definer set search_path = '' as $$
declare
  v_card public.clients := app.require_card();
  v_request public.booking_requests;
begin
  select * into v_request from public.booking_requests where id = p_request and client_id = v_card.id for update;
  perform app.require(found);
  -- Confirmed with an offer on it: the coach's app was quicker than the client's second tap.
  if v_request.status not in ('countered', 'accepted', 'confirmed')
    or v_request.counter_date is null or v_request.counter_time is null
  then
    raise exception 'Заявка уже решена';
  end if;
  -- There may be nothing left to move.
  if v_request.status = 'countered' and v_request.kind = 'reschedule' and not exists (
    select from public.sessions where id = v_request.target_session_id and client_id = v_card.id and status = 'planned')
  then
    raise exception 'Заявка уже решена';
  end if;
  update public.booking_requests set status = 'accepted' where id = p_request and status = 'countered';
end $$;

-- The coach's yes to a request, or to a whole series: `[{ request, session }]`, with the session as a row. Nobody may
-- ever find a session without its answer, or half of a series. May be repeated.
create or replace function public.confirm_bookings(p_bookings jsonb, p_at timestamptz) returns void
language plpgsql set search_path = '' as $$
declare
  v_request uuid;
  v_session jsonb;
begin
  perform app.require(app.is_coach());
  for v_request, v_session in select request, session from jsonb_to_recordset(p_bookings) as b (request uuid, session jsonb) loop
    -- The coach may have moved the session since.
    continue when exists (
      select from public.booking_requests
      where id = v_request and status = 'confirmed' and session_id = (v_session ->> 'id')::uuid);
    insert into public.sessions
    select * from jsonb_populate_record(null::public.sessions, '{"from_past_coach": false}' || v_session)
    on conflict (id) do update set date = excluded.date, time = excluded.time, status = excluded.status
      where sessions.client_id = (select client_id from public.booking_requests where id = v_request);
    if not found then raise exception 'Тренировка уже у другого клиента'; end if;
    update public.booking_requests
    set status = 'confirmed', resolved_at = p_at, session_id = (v_session ->> 'id')::uuid
    where id = v_request;
    perform app.require(found);
  end loop;
end $$;

-- However the coach moves a session to where its client has asked, or agreed to have it: the client has got that, and
-- nothing is left to answer. The old time can be caught only here.
create or replace function app.grant_move() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  update public.booking_requests
  set status = 'confirmed', resolved_at = now(), session_id = new.id, prior_date = old.date, prior_time = old.time
  where target_session_id = new.id and (coach_id, client_id) = (new.coach_id, new.client_id) and kind = 'reschedule'
    and case status
      when 'pending' then (requested_date, requested_time) = (new.date, new.time)
      when 'accepted' then (counter_date, counter_time) = (new.date, new.time)
    end;
  return null;
end $$;

drop function if exists app.remember_prior_time() cascade;
create or replace trigger grant_move after update of date, time on public.sessions
for each row when (old.date <> new.date or old.time <> new.time) execute function app.grant_move();

-- The same for a session that he cancels.
create or replace function app.grant_cancellation() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  update public.booking_requests set status = 'confirmed', resolved_at = now(), session_id = new.id
  where target_session_id = new.id and coach_id = new.coach_id and kind = 'cancel' and status = 'pending';
  return null;
end $$;

create or replace trigger grant_cancellation after update of status on public.sessions
for each row when (new.status = 'cancelled' and old.status <> 'cancelled') execute function app.grant_cancellation();

-- What closes time for the caller without being a session. For the app one hour means "one slot of
-- the working hours", however short; these things have a real length, so an hour goes out in halves.
create or replace function app.my_event_slots(p_from date, p_to date)
returns table (day date, start_time text, hours numeric)
language sql stable set search_path = '' as $$
  with me as materialized (select app.my_coach_id() as coach_id),
  closed as (
    select e.date, e.time, e.duration_min from me join public.coach_events e using (coach_id)
    where e.date between p_from and p_to and e.allow_booking is not true
    union all
    select w.date, w.time, w.duration_min from me join public.coach_workouts w using (coach_id)
    where w.date between p_from and p_to and w.status is distinct from 'cancelled'
    union all
    select e.date, e.time, e.duration_min
    from me join app.partner_sides s using (coach_id)
    join public.coach_events e on e.partner_link_id = s.id and e.coach_id = s.partner_id
    where e.date between p_from and p_to
  )
  select c.date, to_char(make_interval(mins => part.start), 'HH24:MI'), part.hours
  from closed c, coalesce(c.duration_min, 60) as minutes, app.minutes_of(c.time) as start, lateral (
    select start, case when minutes = 60 then 0.5 else minutes / 60 end as hours
    union all
    select start + 30, 0.5 where minutes = 60) part
  where part.start < 24 * 60
$$;

-- Date, start and length only: a client learns no names and no titles. No start: the whole day.
create or replace function public.list_busy_slots(p_from date, p_to date)
returns table (busy_date date, start_time text, duration_hours numeric)
language plpgsql stable security definer set search_path = '' as $$
declare
  v_coach uuid := app.my_coach_id();
begin
  if v_coach is null then return; end if;
  perform app.check_period(p_from, p_to);
  return query
  select s.date, s.time, coalesce(s.duration_hours, 1)
  from public.sessions s
  where s.coach_id = v_coach and s.date between p_from and p_to and s.status = 'planned'
  union
  select r.counter_date, r.counter_time, coalesce(r.duration_hours, target.duration_hours, 1)
  from public.booking_requests r left join public.sessions target on target.id = r.target_session_id
  where r.coach_id = v_coach and r.status = 'accepted' and r.counter_date between p_from and p_to
    and (r.kind = 'book' or (target.status, target.client_id) = ('planned', r.client_id))
  union
  select d.day, null, null from app.leave_days(v_coach, p_from, p_to) as d (day)
  union
  select * from app.my_event_slots(p_from, p_to)
  order by 1, 2, 3;
end $$;

create or replace function public.list_event_slots(p_from date, p_to date)
returns table (event_date date, start_time text)
language sql stable security definer set search_path = '' as $$
  select app.check_period(p_from, p_to) where app.my_coach_id() is not null;
  select distinct day, start_time from app.my_event_slots(p_from, p_to) order by 1, 2;
$$;

call deploy.define_table('client_slot_watches', $$
  id uuid primary key,
  coach_id uuid not null references coaches on delete cascade,
  client_id uuid not null,
  slot_date date not null,
  start_time text not null,
  end_time text not null,
  notified_at timestamptz,
  created_at timestamptz not null default now(),
  constraint times check (start_time ~ '^[0-9]{2}:[0-9]{2}$' and end_time ~ '^[0-9]{2}:[0-9]{2}$'),
  constraint card foreign key (coach_id, client_id) references clients (coach_id, id) on delete cascade
$$);
create unique index if not exists client_slot_watches_once on public.client_slot_watches (client_id, slot_date, start_time)
  where notified_at is null;
create index if not exists client_slot_watches_by_card on public.client_slot_watches (coach_id, client_id);
call deploy.row_rules('client_slot_watches',
  reads => '{his card}', inserts => '{his card} and {card open} and notified_at is null', deletes => '{his card}');

create or replace function app.limit_slot_watches() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  perform app.require(new.client_id = app.my_client_id());
  perform from public.clients where id = new.client_id for no key update;
  -- A time that passed without getting free is shown nowhere, so the client could never make room.
  delete from public.client_slot_watches where client_id = new.client_id and notified_at is null and slot_date < app.today() - 1;
  if (select count(*) from public.client_slot_watches
      where client_id = new.client_id and notified_at is null and id <> new.id) >= 30 then
    raise exception 'Можно ждать не больше 30 окон сразу';
  end if;
  return new;
end $$;

create or replace trigger limit_watches before insert on public.client_slot_watches
for each row when (current_user = 'authenticated') execute function app.limit_slot_watches();
