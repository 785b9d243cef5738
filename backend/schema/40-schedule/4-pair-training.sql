-- A client asks to share somebody's booked time. Everybody booked within his window is invited, the
-- first yes makes an ordinary booking request, and the coach decides that one.

call deploy.define_table('join_requests', $$
  id uuid primary key default gen_random_uuid(),
  coach_id uuid not null references coaches on delete cascade,
  client_id uuid not null,                 -- who asks
  slot_date date not null,
  window_start text not null,
  window_end text not null,
  -- waiting | agreed | failed | withdrawn. It stays 'agreed' after the coach's decision: his app
  -- finds the two sessions of a pair bonus by it.
  status text not null default 'waiting',
  agreed_time text,
  booking_request_id uuid references booking_requests on delete set null,
  partner_session_id uuid,
  created_at timestamptz not null default now(),
  constraint times check (window_start ~ '^[0-9]{2}:[0-9]{2}$' and window_end ~ '^[0-9]{2}:[0-9]{2}$'),
  constraint card foreign key (coach_id, client_id) references clients (coach_id, id) on delete cascade,
  constraint session foreign key (coach_id, partner_session_id) references sessions (coach_id, id)
    on delete set null (partner_session_id)
$$);
create index if not exists join_requests_by_card on public.join_requests (client_id, slot_date);
create index if not exists join_requests_by_coach on public.join_requests (coach_id, status);
create index if not exists join_requests_by_booking on public.join_requests (booking_request_id);
create index if not exists join_requests_by_session on public.join_requests (partner_session_id, coach_id);
call deploy.row_rules('join_requests', reads => '{coach}');

call deploy.define_table('join_invites', $$
  id uuid primary key default gen_random_uuid(),
  request_id uuid not null references join_requests on delete cascade,
  client_id uuid not null references clients on delete cascade,  -- who is booked
  session_id uuid not null references sessions on delete cascade,
  slot_date date not null,
  start_time text not null,
  answer text,                                                   -- yes | no
  closed_at timestamptz,
  seen_at timestamptz
$$);
create index if not exists join_invites_by_request on public.join_invites (request_id);
create index if not exists join_invites_by_card on public.join_invites (client_id);
create index if not exists join_invites_by_session on public.join_invites (session_id);
call deploy.row_rules('join_invites');

-- Sessions that somebody joins, or will once the coach agrees: only while both clients are to train at one time.
call deploy.define_view('joined_sessions', $$
select host.id as session_id, guest.id as guest_id, r.id as request_id, r.coach_id, host.date, host.time
from public.join_requests r
join public.booking_requests b on b.id = r.booking_request_id
join public.sessions host on host.id = r.partner_session_id
left join public.sessions guest on guest.id = b.session_id
where r.status = 'agreed' and host.status <> 'cancelled'
  and case
    when b.status in ('declined', 'withdrawn') then false
    when b.status = 'confirmed' then
      guest.status <> 'cancelled' and (guest.client_id, guest.date, guest.time) = (r.client_id, host.date, host.time)
    else (r.slot_date, r.agreed_time) = (host.date, host.time)
  end
$$);

-- Whoever gets a session from the coach has not agreed to share it: nobody joins it, unless it goes back to the client
-- who has. In a merge of two cards his session and his yes change hands one after the other.
create or replace function app.follow_consent() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  update public.join_requests r
  set partner_session_id = case when s.client_id = i.client_id then s.id end
  from public.join_invites i join public.sessions s on s.id = i.session_id
  where i.session_id = (to_jsonb(new) ->> tg_argv[0])::uuid and i.answer = 'yes' and r.id = i.request_id;
  return null;
end $$;

create or replace trigger follow_consent after update of client_id on public.sessions
for each row when (old.client_id <> new.client_id) execute function app.follow_consent('id');
create or replace trigger follow_consent after update of client_id on public.join_invites
for each row when (old.client_id <> new.client_id) execute function app.follow_consent('session_id');

-- Not with a pair package alone: its other client would have to come as well.
create or replace function app.may_join_others(p_client uuid) returns boolean
language plpgsql stable set search_path = '' as $$
begin
  return (
    select count(*) = 0 or bool_or(c.pair_client_id is null)
    from public.clients me
    join public.active_contracts c
      on c.coach_id = me.coach_id and (c.client_id in (me.id, me.payer_client_id) or c.pair_client_id = me.id)
    where me.id = p_client and c.status = 'active');
end $$;

-- Invites that can still be answered.
call deploy.define_view('open_join_invites', $$
select i.id, i.request_id, i.client_id, i.session_id, i.slot_date, i.start_time, r.client_id as asker_id, s.duration_hours
from public.join_invites i
join public.join_requests r on r.id = i.request_id
join public.sessions s on s.id = i.session_id
where i.answer is null and i.closed_at is null and r.status = 'waiting'
  and s.status = 'planned' and (s.client_id, s.date, s.time) = (i.client_id, i.slot_date, i.start_time)
  and app.starts_at(s.date, s.time) > now()
  and not exists (select from app.joined_sessions j where j.session_id = s.id)
  and app.may_join_others(r.client_id)
$$);

-- Requests with the status that the asker sees. An agreement ends when one of the two sessions moves away or is
-- cancelled, and stands again when it comes back; a pair that moves together stays one.
call deploy.define_view('join_states', $$
select r.id, r.client_id, coalesce(j.date, r.slot_date) as slot_date, r.window_start, r.window_end,
  coalesce(j.time, r.agreed_time) as agreed_time, r.booking_request_id, r.created_at,
  case
    when b.status in ('declined', 'withdrawn') then b.status
    when r.status = 'agreed' and j.request_id is null then 'failed'
    when b.status = 'confirmed' then b.status
    when r.status = 'waiting' and not exists (select from app.open_join_invites i where i.request_id = r.id) then 'failed'
    else r.status
  end as status
from public.join_requests r
left join public.booking_requests b on b.id = r.booking_request_id
left join app.joined_sessions j on j.request_id = r.id
$$);

-- Sessions that the caller could share. One that he has asked for before is his only try.
create or replace function app.my_joinable_sessions(p_from date, p_to date)
returns table (session_id uuid, host_id uuid, slot_date date, start_time text, asked_before boolean)
language plpgsql stable set search_path = '' as $$
declare
  v_me public.clients := app.my_card();
begin
  if not exists (select from public.trainer_regulation where coach_id = v_me.coach_id and shared_slots) then return; end if;
  if not app.may_join_others(v_me.id) then return; end if;
  perform app.check_period(p_from, p_to);
  return query
  select s.id, s.client_id, s.date, s.time,
    exists (
      select from public.join_invites i join public.join_requests r on r.id = i.request_id
      where i.session_id = s.id and r.client_id = v_me.id)
  from public.sessions s
  join app.live_links l on l.client_id = s.client_id and l.coach_id = v_me.coach_id
  join public.clients host on host.id = s.client_id
  where s.coach_id = v_me.coach_id and s.date between greatest(p_from, app.today()) and p_to and s.status = 'planned'
    and s.client_id <> v_me.id and host.join_open and host.payer_client_id is null
    and app.starts_at(s.date, s.time) >= now() + interval '2 hours'
    and not exists (select from public.active_contracts c where c.id = s.contract_id and c.pair_client_id is not null)
    and not exists (select from app.joined_sessions j where j.session_id = s.id)
    and not exists (
      select from public.sessions other
      where other.coach_id = s.coach_id and other.date = s.date and other.time = s.time
        and other.id <> s.id and other.status <> 'cancelled');
end $$;

create or replace function public.list_joinable_slots(p_from date, p_to date)
returns table (slot_date date, start_time text)
language sql stable security definer set search_path = '' as $$
  select slot_date, start_time from app.my_joinable_sessions(p_from, p_to) where not asked_before order by 1, 2
$$;

create or replace function public.my_join_requests()
returns table (id uuid, slot_date date, window_start text, window_end text, status text, agreed_time text)
language sql stable security definer set search_path = '' as $$
  select id, slot_date, window_start, window_end, status, agreed_time from app.join_states
  where client_id = (select app.my_client_id())
  order by slot_date, created_at
$$;

-- The app picks its texts by fragments of these messages.
create or replace function public.join_request_create(p_date date, p_start text, p_end text) returns text
language plpgsql security definer set search_path = '' as $$
declare
  v_me public.clients := app.require_card();
  v_request uuid;
begin
  perform app.require(v_me.status <> 'archived');
  perform from public.clients where id = v_me.id for no key update;
  if exists (select from app.join_states where client_id = v_me.id and slot_date = p_date and status in ('waiting', 'agreed')) then
    raise exception 'На этот день уже ждём ответа';
  end if;
  if (select count(*) from app.join_states where client_id = v_me.id and status = 'waiting') >= 10 then
    raise exception 'Просьб слишком много';
  end if;

  insert into public.join_requests (coach_id, client_id, slot_date, window_start, window_end)
  values (v_me.coach_id, v_me.id, p_date, p_start, p_end)
  returning id into v_request;

  insert into public.join_invites (request_id, client_id, session_id, slot_date, start_time)
  select v_request, host_id, session_id, slot_date, start_time
  from app.my_joinable_sessions(p_date, p_date)
  where start_time between p_start and p_end and not asked_before;
  if found then return v_request; end if;

  if exists (select from app.my_joinable_sessions(p_date, p_date) where start_time between p_start and p_end) then
    raise exception 'На это время вы уже просились';
  end if;
  raise exception 'В этом окне нет подходящего времени';
end $$;

create or replace function public.join_request_withdraw(p_request uuid) returns void
language plpgsql security definer set search_path = '' as $$
declare
  v_me public.clients := app.require_card();
  v_request public.join_requests;
begin
  select * into v_request from public.join_requests where id = p_request and client_id = v_me.id for update;
  perform app.require(found);
  perform from public.booking_requests where id = v_request.booking_request_id for update;
  if v_request.status = 'failed'
    or exists (select from public.booking_requests where id = v_request.booking_request_id and status in ('confirmed', 'declined'))
  then
    raise exception 'Просьба уже решена';
  end if;

  update public.join_requests set status = 'withdrawn' where id = p_request;
  update public.booking_requests set status = 'withdrawn', resolved_at = now()
  where id = v_request.booking_request_id and status <> 'withdrawn';
end $$;

-- Nobody is asked for somebody who can't come. The view keeps such invites: by them a request counts as waiting, and is
-- taken back when its client leaves.
create or replace function public.my_join_invites()
returns table (id uuid, slot_date date, start_time text, requester_name text, duration_hours numeric)
language sql stable security definer set search_path = '' as $$
  select id, slot_date, start_time, app.name_for_others(asker_id), coalesce(duration_hours, 1)
  from app.open_join_invites
  where client_id = (select app.my_client_id())
    and not exists (select from public.clients c where c.id = asker_id and c.status in ('archived', 'deleted'))
  order by slot_date, start_time, id
$$;

create or replace function public.join_invite_answer(p_invite uuid, p_yes boolean) returns text
language plpgsql security definer set search_path = '' as $$
declare
  v_me public.clients := app.require_card();
  v_invite public.join_invites;
  v_open app.open_join_invites;
  v_booking uuid := gen_random_uuid();
begin
  select * into v_invite from public.join_invites where id = p_invite and client_id = v_me.id;
  perform app.require(found);
  -- The first yes wins: among the hosts of one request, and among those who ask for one session.
  perform from public.sessions where id = v_invite.session_id for no key update;
  perform from public.join_requests where id = v_invite.request_id for no key update;

  select * into v_open from app.open_join_invites where id = p_invite;
  if not found then
    return case (select answer from public.join_invites where id = p_invite)
      when 'yes' then 'agreed' when 'no' then 'declined' else 'closed' end;
  end if;

  if p_yes is not true then
    update public.join_invites set answer = 'no' where id = p_invite;
    update public.join_requests set status = 'failed'
    where id = v_open.request_id and not exists (select from app.open_join_invites where request_id = v_open.request_id);
    return 'declined';
  end if;

  insert into public.booking_requests (id, coach_id, client_id, kind, requested_date, requested_time, duration_hours, created_at)
  values (v_booking, v_me.coach_id, v_open.asker_id, 'book', v_open.slot_date, v_open.start_time, v_open.duration_hours, now());
  update public.join_requests
  set status = 'agreed', agreed_time = v_open.start_time, booking_request_id = v_booking, partner_session_id = v_open.session_id
  where id = v_open.request_id;
  update public.join_invites set answer = 'yes' where id = p_invite;
  update public.join_invites set closed_at = now() where request_id = v_open.request_id and answer is null;
  return 'agreed';
end $$;

create or replace function public.my_join_withdrawn()
returns table (id uuid, slot_date date, start_time text, requester_name text)
language sql stable security definer set search_path = '' as $$
  select i.id, i.slot_date, i.start_time, app.name_for_others(r.client_id)
  from public.join_invites i join app.join_states r on r.id = i.request_id
  where i.client_id = (select app.my_client_id()) and r.status = 'withdrawn'
    and i.answer is distinct from 'no' and i.seen_at is null and app.starts_at(i.slot_date, i.start_time) > now()
    and exists (
      select from public.sessions s
      where s.id = i.session_id and (s.date, s.time, s.status) = (i.slot_date, i.start_time, 'planned'))
  order by i.slot_date, i.start_time, i.id
$$;

create or replace function public.join_withdrawn_seen(p_invite uuid) returns void
language plpgsql security definer set search_path = '' as $$
declare
  v_me public.clients := app.require_card();
begin
  update public.join_invites set seen_at = coalesce(seen_at, now()) where id = p_invite and client_id = v_me.id;
  perform app.require(found);
end $$;

-- A client who leaves takes back all that waits for an answer from him or for him. The card first, as whatever he
-- sends at the same moment locks the two.
create or replace function app.close_open_requests(p_client uuid) returns void
language sql set search_path = '' as $$
  select from public.clients where id = p_client for no key update;

  update public.join_requests set status = 'withdrawn'
  where id in (select id from app.join_states where client_id = p_client and status in ('waiting', 'agreed'));

  update public.join_invites set closed_at = now() where client_id = p_client and answer is null and closed_at is null;

  update public.booking_requests r set status = 'withdrawn', resolved_at = now()
  from public.clients c
  where c.id = p_client and r.coach_id = c.coach_id and r.client_id = c.id and r.status in ('pending', 'countered', 'accepted');

  delete from public.client_slot_watches w using public.clients c
  where c.id = p_client and w.coach_id = c.coach_id and w.client_id = c.id;
$$;
