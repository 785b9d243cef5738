-- Client cards, the accounts linked to them, and the answer to "who is calling".
--
-- Tables that the coach's app saves carry no checks on values and almost no `not null`: a save
-- repeats all its steps in a fixed order, so one refused value would stop every later save.

call deploy.define_table('clients', $$
  id uuid primary key,
  coach_id uuid not null references coaches on delete cascade,
  name text not null,
  initials text default '',
  color text default '#8a8f98',
  goal text default '',
  status text not null default 'active',  -- active | paused | finished | archived | deleted
  gender text,
  phone text default '',
  birth_date date,
  sessions_left numeric default 0,        -- the balance from before packages
  sessions_held numeric,                  -- how many of the held sessions that balance has counted
  joined_at date default app.today(),
  tags jsonb default '[]',
  program_id uuid,
  payer_client_id uuid,
  guardian_view boolean default false,
  -- The columns from here on have writers of their own: the coach's save sends them at most with a new card.
  health_notes text,
  health_notes_client_changed_at timestamptz,
  client_joined_at timestamptz,
  client_left_at timestamptz,             -- he has changed coach, and this one has not read it yet
  has_left boolean default false,         -- the same, whether it was read or not
  self_workouts boolean default false,
  client_edit_sets boolean default false,
  client_edit_exercises boolean default false,
  telegram_reminder boolean default false,
  telegram_reminder_time text,
  telegram_block_notice boolean default true,
  shop_enabled boolean default false,
  shop_hidden_variant_ids jsonb default '[]',
  client_phone text,
  client_gender text,
  client_birth_date date,
  rebook_reminder boolean default false,
  join_open boolean default true,
  friend_code text unique,
  merged_ids jsonb default '[]',          -- cards merged into this one: their files keep the old folder
  stored_at timestamptz,                  -- when it came in, or came back; null in rows from before the column
  -- Other tables refer to this pair, so that no row can point into another coach's data.
  constraint of_coach unique (coach_id, id)
$$);
alter table public.clients alter stored_at set default now();
call deploy.row_rules('clients', reads => '{coach}', writes => '{coach}');

create or replace function app.tidy_card() returns trigger
language plpgsql set search_path = '' as $$
begin
  -- The coach's app writes back what it read from the client's own entries. Stored as the coach's,
  -- it would hide every later change by the client.
  if new.phone = new.client_phone then new.phone := ''; end if;
  if new.gender = new.client_gender then new.gender := null; end if;
  if new.birth_date = new.client_birth_date then new.birth_date := null; end if;

  -- A deleted card stays as a tombstone under its money, without personal data.
  if new.status = 'deleted' then
    new := jsonb_populate_record(new, '{
      "client_phone": null, "client_gender": null, "client_birth_date": null, "client_joined_at": null,
      "client_left_at": null, "has_left": false, "health_notes": null, "health_notes_client_changed_at": null, "friend_code": null,
      "self_workouts": false, "client_edit_sets": false, "client_edit_exercises": false,
      "telegram_reminder": false, "telegram_reminder_time": null, "telegram_block_notice": true,
      "rebook_reminder": false, "join_open": true, "shop_enabled": false, "shop_hidden_variant_ids": []
    }');
  end if;
  if tg_op = 'UPDATE' and old.status = 'deleted' and new.status <> 'deleted' then new.stored_at := now(); end if;
  return new;
end $$;

create or replace trigger tidy_card before insert or update on public.clients
for each row execute function app.tidy_card();

-- An application from before `sessions_held` writes the balance alone: what it has counted is unknown from then on.
create or replace function app.forget_held_sessions() returns trigger
language plpgsql set search_path = '' as $$
begin
  new.sessions_held := null;
  return new;
end $$;

create or replace trigger forget_held_sessions before update on public.clients
for each row when (new.sessions_left <> old.sessions_left and new.sessions_held = old.sessions_held)
execute function app.forget_held_sessions();

call deploy.define_table('client_accounts', $$
  id uuid primary key default gen_random_uuid(),
  user_id uuid not null unique references auth.users on delete cascade,
  coach_id uuid,  -- null: the coach has deleted his account, and the user is told so
  client_id uuid not null,  -- no reference: the account outlives the card, and its user is told so
  status text not null default 'active',
  self_name text,
  linked_at timestamptz not null default now(),
  revoked_at timestamptz,
  last_seen_on date,
  own_entries jsonb,  -- what he had set on a card that has been erased
  created_at timestamptz not null default now(),
  constraint coach foreign key (coach_id) references coaches on delete set null,
  constraint status check (status in ('active', 'revoked'))
$$);
-- For a database in which the account still goes together with its coach.
alter table public.client_accounts alter column coach_id drop not null,
  drop constraint if exists client_accounts_coach_id_fkey;
create unique index if not exists client_accounts_one_per_card on public.client_accounts (client_id) where status = 'active';
create index if not exists client_accounts_by_card on public.client_accounts (coach_id, client_id);
call deploy.row_rules('client_accounts', reads => '{coach} or user_id = (select auth.uid())');

-- The coach's backup holds nothing of this. A card that comes back gets it from the account of its client.
create or replace function app.keep_own_entries() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  update public.client_accounts set own_entries = jsonb_build_object(
    'client_phone', old.client_phone, 'client_gender', old.client_gender, 'client_birth_date', old.client_birth_date,
    'rebook_reminder', old.rebook_reminder, 'join_open', old.join_open, 'friend_code', old.friend_code)
  where client_id = old.id;
  return null;
end $$;

create or replace function app.return_own_entries() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  v_entries jsonb := (
    select own_entries from public.client_accounts where client_id = new.id and coach_id = new.coach_id and status = 'active');
begin
  if v_entries is not null then
    new := jsonb_populate_record(new, v_entries);
    update public.client_accounts set own_entries = null where client_id = new.id;
  end if;
  return new;
end $$;

create or replace trigger keep_own_entries after delete on public.clients
for each row execute function app.keep_own_entries();
-- By its name it comes before `tidy_card`.
create or replace trigger return_own_entries before insert on public.clients
for each row execute function app.return_own_entries();

create or replace function app.close_without_coach() returns trigger
language plpgsql set search_path = '' as $$
begin
  new.status := 'revoked';
  new.revoked_at := now();
  return new;
end $$;

create or replace trigger close_without_coach before update of coach_id on public.client_accounts
for each row when (new.coach_id is null) execute function app.close_without_coach();

-- A client is a user with a row here; without one he reads empty lists and writes nothing.
call deploy.define_view('live_links', $$
select a.user_id, a.coach_id, a.client_id,
  app.first_word(coalesce(nullif(btrim(a.self_name), ''), c.name)) as first_name
from public.client_accounts a
join public.clients c on c.coach_id = a.coach_id and c.id = a.client_id
where a.status = 'active' and c.status <> 'deleted'
$$);

-- The caller's live card; every field is null when he has none. In PL/pgSQL, which keeps its plan:
-- nearly every statement of a client comes through here.
create or replace function app.my_card() returns public.clients
language plpgsql stable security definer set search_path = '' as $$
begin
  return (select c from app.live_links l join public.clients c on c.id = l.client_id where l.user_id = auth.uid());
end $$;

create or replace function app.my_client_id() returns uuid
language sql stable security definer set search_path = '' as $$
  select (app.my_card()).id
$$;

create or replace function app.my_coach_id() returns uuid
language sql stable security definer set search_path = '' as $$
  select (app.my_card()).coach_id
$$;

create or replace function app.my_card_open() returns boolean
language sql stable security definer set search_path = '' as $$
  select coalesce((app.my_card()).status <> 'archived', false)
$$;

-- A switch that the coach sets on the caller's card.
create or replace function app.my_flag(p_name text) returns boolean
language sql stable security definer set search_path = '' as $$
  select case p_name
    when 'self_workouts' then c.self_workouts
    when 'client_edit_sets' then c.client_edit_sets
    when 'client_edit_exercises' then c.client_edit_exercises
    when 'shop_enabled' then c.shop_enabled
  end is true
  from app.my_card() c
$$;

-- The first step of every procedure by which a client writes.
create or replace function app.require_card() returns public.clients
language plpgsql stable security definer set search_path = '' as $$
declare
  v_card public.clients := app.my_card();
begin
  perform app.require(v_card.id is not null);
  return v_card;
end $$;

create or replace function app.owns_client(p_client uuid) returns boolean
language sql stable security definer set search_path = '' as $$
  select exists (select from public.clients where id = p_client and coach_id = auth.uid())
$$;

-- How one client is called in front of another: by a first name, his own choice before the coach's.
create or replace function app.name_for_others(p_client uuid) returns text
language sql stable security definer set search_path = '' as $$
  select coalesce(l.first_name, app.first_word(c.name))
  from public.clients c left join app.live_links l on l.client_id = c.id
  where c.id = p_client
$$;

-- A second device that has not reloaded keeps sending rows about a card or a session (the argument
-- names the column) that was deleted elsewhere. Refused, they would block its saves for good, so they
-- are dropped. Only a coach's own rows: anybody else must meet the row rules and be told no.
-- Typed work (second argument) is refused as a missing parent: the device then loads, and brings the card back.
create or replace function app.skip_orphan() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  if tg_argv[0] = 'session_id' then
    if exists (select from public.sessions where id = new.session_id and coach_id = new.coach_id) then return new; end if;
  elsif new.client_id is null or exists (select from public.clients where id = new.client_id and coach_id = auth.uid()) then
    return new;
  end if;

  if tg_table_name = 'service_variants' then
    if app.owns_service(new.service_id) then return null; end if;
  elsif new.coach_id = auth.uid() and app.is_coach() then
    if tg_argv[1] = 'typed work' then raise exception 'Карточка клиента удалена' using errcode = '23503'; end if;
    return null;
  end if;
  return new;
end $$;
