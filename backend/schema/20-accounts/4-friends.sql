-- A client's friend link: whoever follows it asks the client's coach to take him on.

call deploy.define_table('friend_requests', $$
  id uuid primary key default gen_random_uuid(),
  coach_id uuid not null references coaches on delete cascade,
  referrer_client_id uuid,
  user_id uuid references auth.users on delete set null,
  name text not null,
  initials text,
  color text,
  status text not null default 'pending',  -- pending | accepted | declined | withdrawn
  was_client boolean not null default false,
  client_id uuid,
  created_at timestamptz not null default now(),
  resolved_at timestamptz,
  constraint referrer foreign key (coach_id, referrer_client_id) references clients (coach_id, id)
    on delete set null (referrer_client_id),
  constraint card foreign key (coach_id, client_id) references clients (coach_id, id) on delete set null (client_id)
$$);
create unique index if not exists friend_requests_one_pending on public.friend_requests (user_id) where status = 'pending';
create index if not exists friend_requests_by_user on public.friend_requests (user_id, created_at);
create index if not exists friend_requests_by_card on public.friend_requests (coach_id, client_id);
create index if not exists friend_requests_by_referrer on public.friend_requests (referrer_client_id);
call deploy.row_rules('friend_requests', reads => '{coach}');

create or replace function public.friend_code() returns text
language plpgsql security definer set search_path = '' as $$
begin
  update public.clients c set friend_code = app.new_code()
  where c.id = (select app.my_client_id()) and c.friend_code is null;
  return (app.my_card()).friend_code;
end $$;

call deploy.define_view('referrers', $$
select c.friend_code as code, l.coach_id, l.client_id, l.first_name
from app.live_links l join public.clients c on c.id = l.client_id
$$);

create or replace function public.friend_lookup(p_code text)
returns table (referrer_name text, coach_name text)
language sql stable security definer set search_path = '' as $$
  select r.first_name, c.display_name
  from app.referrers r join public.coaches c on c.id = r.coach_id
  where r.code = upper(btrim(p_code))
$$;

create or replace function app.withdraw_friend_request(p_user uuid) returns void
language plpgsql set search_path = '' as $$
begin
  update public.friend_requests set status = 'withdrawn', resolved_at = now() where user_id = p_user and status = 'pending';
  -- Nor may a backup bring back one that a reset has erased.
  delete from public.erased_rows where user_id = p_user and kept ->> 'status' = 'pending';
end $$;

-- Cards that users hold or once held.
call deploy.define_view('held_cards', $$
select user_id, coach_id, client_id, linked_at as held_at, status = 'revoked' as was_taken from public.client_accounts
union all
select user_id, coach_id, client_id, ended_at, false from public.client_past_links
$$);

create or replace function public.friend_request(p_code text, p_name text, p_initials text, p_color text, p_consent boolean)
returns void language plpgsql security definer set search_path = '' as $$
declare
  v_user uuid := auth.uid();
  v_referrer app.referrers;
begin
  perform app.require(v_user is not null);
  perform app.lock_link(v_user);
  select * into v_referrer from app.referrers where code = upper(btrim(p_code));
  if not found then raise exception 'Приглашение недействительно'; end if;
  if app.my_client_id() is not null then raise exception 'Учётная запись уже связана с тренером'; end if;
  perform app.check_applicant(p_name, p_consent);

  -- Of those that this one takes the place of, only the last is kept: the coach may be answering it.
  delete from public.friend_requests where user_id = v_user and status = 'withdrawn';
  perform app.withdraw_friend_request(v_user);
  insert into public.friend_requests (coach_id, referrer_client_id, user_id, name, initials, color, was_client)
  values (v_referrer.coach_id, v_referrer.client_id, v_user,
    app.shortened(p_name), app.shortened(p_initials), app.shortened(p_color),
    exists (select from app.held_cards where user_id = v_user and coach_id = v_referrer.coach_id));
end $$;

create or replace function public.my_friend_request()
returns table (status text, coach_name text)
language sql stable security definer set search_path = '' as $$
  select r.status, c.display_name
  from public.friend_requests r join public.coaches c on c.id = r.coach_id
  where r.user_id = auth.uid()
    -- A refusal from before his last coach would hide why he has lost that one.
    and not (r.status = 'declined' and exists (
      select from public.client_accounts a where a.user_id = r.user_id and a.linked_at > r.created_at))
  order by r.created_at desc, r.status = 'pending' desc
  limit 1
$$;

create or replace function public.my_friends()
returns table (id uuid, name text, status text, was_client boolean, gifted boolean, created_at timestamptz)
language plpgsql stable security definer set search_path = '' as $$
begin
  return query
  select r.id, app.first_word(r.name), r.status, r.was_client,
    exists (
      select from public.reward_grants g
      where g.coach_id = r.coach_id and g.client_id = r.referrer_client_id
        and g.kind = 'friend' and g.period = r.client_id::text),
    r.created_at
  from public.friend_requests r
  where r.referrer_client_id = (select app.my_client_id())
  order by r.created_at desc;
end $$;

create or replace function public.accept_friend_request(p_id uuid) returns text
language plpgsql security definer set search_path = '' as $$
declare
  v_request public.friend_requests;
  v_card uuid;
begin
  perform app.require(app.is_coach());
  select * into v_request from public.friend_requests where id = p_id;
  if not found then return null; end if;
  perform app.require(v_request.coach_id = auth.uid());

  -- The friend may be redeeming an invite at this moment; he takes the two locks in the same order.
  perform app.lock_link(v_request.user_id);
  select * into v_request from public.friend_requests where id = p_id for update;
  if v_request.status is distinct from 'pending' then return v_request.client_id; end if;
  if v_request.user_id is null or exists (select from app.live_links where user_id = v_request.user_id) then
    update public.friend_requests set status = 'withdrawn', resolved_at = now() where id = p_id;
    return null;
  end if;

  -- Somebody who comes back gets his old card with its history. One that was taken from him is another person's.
  select c.id into v_card
  from app.held_cards h join public.clients c on c.coach_id = h.coach_id and c.id = h.client_id
  where h.user_id = v_request.user_id and h.coach_id = v_request.coach_id and c.status <> 'deleted'
    and not h.was_taken and not exists (select from app.live_links l where l.client_id = c.id)
  order by h.held_at desc
  limit 1;
  if found then
    update public.clients set status = 'active', client_left_at = null, has_left = false where id = v_card;
  else
    v_card := app.new_card(v_request.coach_id, v_request.name, v_request.initials, v_request.color);
  end if;

  update public.friend_requests set status = 'accepted', client_id = v_card, resolved_at = now() where id = p_id;
  perform app.link_account(v_request.user_id, v_request.coach_id, v_card, v_request.name);
  return v_card;
end $$;

create or replace function public.decline_friend_request(p_id uuid) returns void
language plpgsql security definer set search_path = '' as $$
declare
  v_request public.friend_requests;
begin
  select * into v_request from public.friend_requests where id = p_id and coach_id = auth.uid() for update;
  perform app.require(found);
  if v_request.status = 'accepted' then raise exception 'Заявка уже решена'; end if;
  update public.friend_requests set status = 'declined', resolved_at = now() where id = p_id and status = 'pending';
end $$;
