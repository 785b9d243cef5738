-- How a user becomes a coach's client by an invite, and how he moves to another coach.

call deploy.define_table('coach_invites', $$
  code text primary key,
  coach_id uuid not null references coaches on delete cascade,
  client_id uuid,  -- null: a general link for any number of people; else one use, for this card
  created_at timestamptz not null default now(),
  revoked_at timestamptz,
  redeemed_at timestamptz,
  redeemed_by uuid,
  constraint code check (code ~ '^[0-9A-HJKMNP-TV-Z]{10}$'),
  constraint card foreign key (coach_id, client_id) references clients (coach_id, id) on delete cascade
$$);
create index if not exists coach_invites_by_card on public.coach_invites (coach_id, client_id);
call deploy.row_rules('coach_invites',
  reads => '{coach}',
  inserts => '{coach}', insert_columns => 'code, coach_id, client_id',
  updates => '{coach}', update_columns => 'revoked_at');

call deploy.define_table('client_past_links', $$
  id uuid primary key default gen_random_uuid(),
  user_id uuid not null references auth.users on delete cascade,
  coach_id uuid not null references coaches on delete cascade,
  client_id uuid not null,  -- no reference: a backup may bring the card back, and the client reads his history again
  reason text not null,  -- switched | lost
  ended_at timestamptz not null default now(),
  history_copied_at timestamptz,
  constraint one_per_card unique (coach_id, client_id)
$$);
create index if not exists client_past_links_by_user on public.client_past_links (user_id);
call deploy.row_rules('client_past_links', reads => '{coach}');

-- In a database from before a card's history belonged to whoever holds it.
delete from public.client_past_links l
where reason = 'taken' or exists (
  select from public.client_accounts a
  where (a.coach_id, a.client_id, a.status) = (l.coach_id, l.client_id, 'active') and a.user_id <> l.user_id);

call deploy.define_view('open_invites', $$
select i.code, i.coach_id, i.client_id
from public.coach_invites i
left join public.clients c on c.id = i.client_id
where i.revoked_at is null and (i.client_id is null or (i.redeemed_at is null and c.status <> 'deleted'))
$$);

create or replace function public.lookup_invite(p_code text)
returns table (coach_name text, is_personal boolean)
language sql stable security definer set search_path = '' as $$
  select c.display_name, i.client_id is not null
  from app.open_invites i join public.coaches c on c.id = i.coach_id
  where i.code = upper(btrim(p_code))
$$;

create or replace function public.redeem_invite(p_code text, p_name text, p_initials text, p_color text, p_consent boolean)
returns text language plpgsql security definer set search_path = '' as $$
begin
  return app.follow_invite(p_code, p_name, p_initials, p_color, p_consent, p_switching => false);
end $$;

create or replace function public.switch_coach(p_code text, p_name text, p_initials text, p_color text, p_consent boolean)
returns text language plpgsql security definer set search_path = '' as $$
begin
  return app.follow_invite(p_code, p_name, p_initials, p_color, p_consent, p_switching => true);
end $$;

create or replace function app.follow_invite(
  p_code text, p_name text, p_initials text, p_color text, p_consent boolean, p_switching boolean
) returns uuid language plpgsql set search_path = '' as $$
declare
  v_user uuid := auth.uid();
  v_invite public.coach_invites;
  v_present public.clients;
  v_card uuid;
begin
  perform app.require(v_user is not null);
  perform app.check_applicant(p_name, p_consent);
  perform app.lock_link(v_user);
  -- The card first, as whoever joins by another link to it, or merges it, locks the two.
  perform from public.clients
  where id = (select client_id from public.coach_invites where code = upper(btrim(p_code))) for no key update;
  select * into v_invite from public.coach_invites where code = upper(btrim(p_code)) for update;
  v_present := app.my_card();

  if v_present.coach_id = v_invite.coach_id then
    if p_switching then raise exception 'Вы уже у этого тренера'; end if;
    -- The answer to the first call was lost.
    return v_present.id;
  end if;
  if v_present.id is not null and not p_switching then
    raise exception 'Учётная запись уже связана с другим тренером';
  end if;
  if not exists (select from app.open_invites where code = v_invite.code) then
    raise exception 'Приглашение недействительно';
  end if;

  if v_present.id is not null then perform app.leave_coach(v_present); end if;

  if v_invite.client_id is null then
    v_card := app.new_card(v_invite.coach_id, p_name, p_initials, p_color);
  else
    v_card := v_invite.client_id;
    update public.client_accounts set status = 'revoked', revoked_at = now()
    where client_id = v_card and status = 'active' and user_id <> v_user;
    update public.coach_invites set redeemed_at = now(), redeemed_by = v_user where code = v_invite.code;
  end if;

  perform app.link_account(v_user, v_invite.coach_id, v_card, p_name);
  update public.clients set client_joined_at = now(), client_left_at = null, has_left = false where id = v_card;
  return v_card;
end $$;

create or replace function app.leave_coach(p_card public.clients) returns void
language plpgsql set search_path = '' as $$
begin
  perform app.close_open_requests(p_card.id);
  delete from public.package_purchases
  where coach_id = p_card.coach_id and client_id = p_card.id and status = 'pending';

  -- No hour is kept for somebody who no longer sees it. What has begun may have to be charged: the coach decides that.
  update public.sessions s set status = 'cancelled', absence_charged = false
  where s.coach_id = p_card.coach_id and s.client_id = p_card.id and s.status = 'planned'
    and app.starts_at(s.date, s.time) > now()
    and (s.date > app.today() or not exists (
      select from public.workout_sets w where w.coach_id = s.coach_id and w.session_id = s.id));

  update public.clients set client_left_at = now(), client_joined_at = null, has_left = true where id = p_card.id;
end $$;

-- The app picks its texts by fragments of these messages.
create or replace function app.check_applicant(p_name text, p_consent boolean) returns void
language plpgsql set search_path = '' as $$
begin
  if app.is_coach() then raise exception 'Это тренерская учётная запись'; end if;
  if p_consent is not true then raise exception 'Нет согласия на хранение данных'; end if;
  if app.first_word(p_name) is null then raise exception 'Нельзя подключиться без имени'; end if;
end $$;

-- What an applicant sends about himself comes from anybody who has a link. The application takes 500 characters.
create or replace function app.shortened(p_text text) returns text
language sql immutable set search_path = '' as $$
  select left(btrim(p_text), 500)
$$;

-- Changes of one user's link go one after the other. He may have no account row to lock yet.
create or replace function app.lock_link(p_user uuid) returns void
language sql set search_path = '' as $$
  select pg_advisory_xact_lock(hashtextextended('kestrova.link:' || p_user::text, 0))
$$;

create or replace function app.new_card(p_coach uuid, p_name text, p_initials text, p_color text) returns uuid
language sql set search_path = '' as $$
  insert into public.clients (id, coach_id, name, initials, color)
  values (gen_random_uuid(), p_coach, app.shortened(p_name), coalesce(app.shortened(p_initials), ''),
    coalesce(nullif(app.shortened(p_color), ''), '#8a8f98'))
  returning id
$$;

-- Links to a card that has its client: whoever opened one of them would take it from him.
create or replace function app.revoke_invites(p_coach uuid, p_card uuid) returns void
language sql set search_path = '' as $$
  update public.coach_invites set revoked_at = now()
  where (coach_id, client_id) = (p_coach, p_card) and num_nonnulls(redeemed_at, revoked_at) = 0
$$;

-- Points the user's one account row at a card. The card he had before becomes a past link, unless somebody else has got
-- it: then its history is that one's to read.
create or replace function app.link_account(p_user uuid, p_coach uuid, p_card uuid, p_name text) returns void
language plpgsql set search_path = '' as $$
declare
  v_past uuid;
begin
  insert into public.client_past_links (user_id, coach_id, client_id, reason, ended_at)
  select a.user_id, a.coach_id, a.client_id, case when c.status <> 'deleted' then 'switched' else 'lost' end, now()
  from public.client_accounts a
  left join public.clients c on c.coach_id = a.coach_id and c.id = a.client_id
  where a.user_id = p_user and a.status = 'active'
  on conflict (coach_id, client_id) do update set
    id = excluded.id, user_id = excluded.user_id, reason = excluded.reason,
    ended_at = excluded.ended_at, history_copied_at = null
  returning id into v_past;
  -- If his card was merged into that one and comes back, the past link goes back to it, and the account stays here.
  update public.merged_rows m set table_name = 'client_past_links', row_key = coalesce(v_past::text, '')
  from public.client_accounts a
  where a.user_id = p_user and m.coach_id = a.coach_id and (m.table_name, m.row_key) = ('client_accounts', a.id::text);

  insert into public.client_accounts (user_id, coach_id, client_id, self_name)
  values (p_user, p_coach, p_card, app.shortened(p_name))
  on conflict (user_id) do update set
    coach_id = excluded.coach_id, client_id = excluded.client_id, self_name = excluded.self_name,
    status = 'active', revoked_at = null, linked_at = now();

  delete from public.client_past_links where coach_id = p_coach and client_id = p_card;
  perform app.revoke_invites(p_coach, p_card);
  -- A coach whose code he has used says yes with it: the friend who brought him keeps his reward.
  update public.friend_requests set status = 'accepted', client_id = p_card, resolved_at = now()
  where user_id = p_user and coach_id = p_coach and status = 'pending';
  perform app.withdraw_friend_request(p_user);
end $$;
