-- What a client reads of his card and of his coach, and what he changes on the card himself.

-- Name, goal and tags are the coach's private labels. Phone and gender are the client's own entries
-- first: what he saves must not spring back.
call deploy.define_view('shown_cards', $$
select id, coach_id, '' as name, '' as initials, color, '' as goal, status,
  coalesce(client_gender, gender) as gender, coalesce(client_phone, phone) as phone, birth_date,
  sessions_left, joined_at, '[]'::jsonb as tags, program_id, payer_client_id, guardian_view,
  health_notes, health_notes_client_changed_at, client_joined_at, self_workouts, client_edit_sets, client_edit_exercises,
  telegram_reminder, telegram_reminder_time, telegram_block_notice, shop_enabled, shop_hidden_variant_ids,
  client_phone, client_gender, client_birth_date
from public.clients
$$);

create or replace function public.my_client_card() returns setof app.shown_cards
language sql security definer set search_path = '' as $$
  update public.client_accounts set last_seen_on = app.today()
  where user_id = auth.uid() and status = 'active' and last_seen_on is distinct from app.today();

  select * from app.shown_cards where id = (select app.my_client_id());
$$;

create or replace function public.my_sessions_left() returns numeric
language sql stable security definer set search_path = '' as $$
  select (app.my_card()).sessions_left
$$;

create or replace function public.my_card_self()
returns table (client_phone text, client_gender text, birth_date date, client_birth_date date)
language sql stable security definer set search_path = '' as $$
  select client_phone, client_gender, coalesce(client_birth_date, birth_date), client_birth_date
  from app.my_card() where id is not null
$$;

create or replace function public.my_coach_name() returns text
language sql stable security definer set search_path = '' as $$
  select display_name from public.coaches where id = (select app.my_coach_id())
$$;

create or replace function public.my_coach_contact() returns table (telegram text, phone text)
language sql stable security definer set search_path = '' as $$
  select contact_telegram, contact_phone from public.coaches where id = (select app.my_coach_id())
$$;

create or replace function public.my_coach_about() returns table (headline text, motto text)
language sql stable security definer set search_path = '' as $$
  select about_headline, about_motto from public.coaches where id = (select app.my_coach_id())
$$;

create or replace function public.my_coach_birthday() returns table (month int, day int)
language sql stable security definer set search_path = '' as $$
  select birth_month, birth_day from public.coaches where id = (select app.my_coach_id())
$$;

create or replace function public.set_my_card(p_phone text, p_gender text, p_birth_date date) returns void
language plpgsql security definer set search_path = '' as $$
declare
  v_card public.clients := app.require_card();
begin
  if length(btrim(p_phone)) > 32 then raise exception 'Телефон длиннее 32 знаков'; end if;
  if p_gender not in ('', 'male', 'female') then raise exception 'Неизвестный пол'; end if;
  update public.clients
  set client_phone = nullif(btrim(p_phone), ''), client_gender = nullif(p_gender, ''), client_birth_date = p_birth_date
  where id = v_card.id;
end $$;

create or replace function app.trimmed(p_text text) returns text
language sql immutable set search_path = '' as $$
  select coalesce(btrim(p_text, E' \t\r\n'), '')
$$;

-- The client and his coach write one text. Whoever began with another than the stored one (`p_seen`; null: he does
-- not say) would erase what he has not read. The app knows the refusal by its English word.
create or replace function app.set_health_notes(p_client uuid, p_text text, p_seen text, p_by_client boolean) returns void
language plpgsql security definer set search_path = '' as $$
declare
  v_text text := app.trimmed(p_text);
  v_stored text;
begin
  if length(v_text) > 2000 then raise exception 'Текст длиннее 2000 знаков'; end if;
  select app.trimmed(health_notes) into v_stored from public.clients where id = p_client for update;
  if v_stored not in (v_text, app.trimmed(p_seen)) and p_seen is not null then
    raise exception 'Текст уже изменили (notes_changed)';
  end if;
  if p_by_client and v_stored = v_text then return; end if;
  update public.clients
  set health_notes = nullif(v_text, ''), health_notes_client_changed_at = case when p_by_client then now() end
  where id = p_client;
end $$;

drop function if exists public.set_my_health_notes(text);
create or replace function public.set_my_health_notes(p_text text, p_seen text default null) returns void
language sql security definer set search_path = '' as $$
  select app.set_health_notes((app.require_card()).id, p_text, p_seen, true);
$$;

create or replace function public.set_client_health_notes(p_client uuid, p_text text, p_seen text) returns void
language sql security definer set search_path = '' as $$
  select app.require(app.owns_client(p_client));
  select app.set_health_notes(p_client, p_text, p_seen, false);
$$;

-- The switches name the card, so that a screen left open from before a change of coach cannot set them.
create or replace function app.require_card(p_client uuid) returns public.clients
language sql stable security definer set search_path = '' as $$
  select app.require(p_client = app.my_client_id());
  select app.my_card();
$$;

create or replace function public.my_telegram_reminder(p_client_id uuid) returns boolean
language sql stable security definer set search_path = '' as $$
  select (app.require_card(p_client_id)).telegram_reminder is true
$$;

create or replace function public.set_my_telegram_reminder(p_client_id uuid, p_enabled boolean) returns void
language sql security definer set search_path = '' as $$
  select app.require_card(p_client_id);
  update public.clients set telegram_reminder = p_enabled is true where id = p_client_id;
$$;

create or replace function public.my_rebook_reminder(p_client_id uuid) returns boolean
language sql stable security definer set search_path = '' as $$
  select (app.require_card(p_client_id)).rebook_reminder is true
$$;

create or replace function public.set_my_rebook_reminder(p_client_id uuid, p_enabled boolean) returns void
language sql security definer set search_path = '' as $$
  select app.require_card(p_client_id);
  update public.clients set rebook_reminder = p_enabled is true where id = p_client_id;
$$;

create or replace function public.my_join_open(p_client_id uuid) returns boolean
language sql stable security definer set search_path = '' as $$
  select (app.require_card(p_client_id)).join_open is true
$$;

create or replace function public.set_my_join_open(p_client_id uuid, p_open boolean) returns void
language sql security definer set search_path = '' as $$
  select app.require_card(p_client_id);
  update public.clients set join_open = p_open is true where id = p_client_id;
$$;
