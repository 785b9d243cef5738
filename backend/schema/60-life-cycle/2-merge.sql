-- Two cards of one person become one. The coach's app applies the same rules to its own state and
-- does not reload, so the two must stay in step.

-- The rows that a merge has moved. When a backup undoes it, the coach's save moves back only those that the file has.
call deploy.define_table('merged_rows', $$
  id bigint generated always as identity primary key,  -- grows with every merge
  coach_id uuid not null references coaches on delete cascade,
  client_id uuid not null,  -- the card that is gone
  table_name text not null,
  column_name text not null,
  key_sql text not null,  -- the expression that gives a row's key
  row_key text not null
$$);
create index if not exists merged_rows_by_card on public.merged_rows (client_id);
drop index if exists public.merged_rows_by_coach;
create index if not exists merged_rows_by_row on public.merged_rows (coach_id, row_key);
call deploy.row_rules('merged_rows');

-- Of each merge, what the kept card had before in the columns that no save of the coach writes. A backup doesn't put them
-- back either, and the next who joins by that card must not read what another person has told about himself.
call deploy.define_table('merged_cards', $$
  coach_id uuid not null references coaches on delete cascade,
  client_id uuid not null,  -- the card that is gone
  kept_id uuid not null,
  merged_at timestamptz not null default now(),
  before jsonb not null,
  digests jsonb not null,   -- of what the merge has left there, to tell what was changed since
  constraint pkey primary key (coach_id, client_id)
$$);
call deploy.row_rules('merged_cards');

-- In a database from before `app.revoke_invites`. A link that was made after the client had joined, or had come to this card
-- by a merge, is meant for him.
update public.coach_invites i set revoked_at = now()
from public.client_accounts a
where (a.coach_id, a.client_id, a.status) = (i.coach_id, i.client_id, 'active') and i.created_at < greatest(a.linked_at, (
    select max(merged_at) from public.merged_cards where (coach_id, kept_id) = (i.coach_id, i.client_id)))
  and num_nonnulls(i.redeemed_at, i.revoked_at) = 0;

-- Where the client of a merged card left files until a backup brought it back: files are never moved, and that folder
-- belongs to the card that was kept.
call deploy.define_table('lent_folders', $$
  coach_id uuid not null references coaches on delete cascade,
  client_id uuid not null,
  folder text not null,
  since timestamptz not null,
  until timestamptz not null default now(),
  constraint pkey primary key (coach_id, client_id, since)
$$);
call deploy.row_rules('lent_folders');

create or replace function app.switches_of(p_card jsonb) returns jsonb
language sql immutable set search_path = '' as $$
  select app.only_columns(p_card, '{self_workouts, client_edit_sets, client_edit_exercises, telegram_reminder,
    telegram_reminder_time, telegram_block_notice, shop_enabled, shop_hidden_variant_ids}')
$$;

create or replace function app.settings_of(p_card public.clients) returns jsonb
language sql stable set search_path = '' set timezone = 'UTC' as $$
  select app.switches_of(to_jsonb(p_card)) || app.only_columns(to_jsonb(p_card), '{health_notes, health_notes_client_changed_at,
    client_phone, client_gender, client_birth_date, rebook_reminder, join_open, friend_code}')
$$;

create or replace function app.set_card_columns(p_card uuid, p_values jsonb) returns void
language plpgsql set search_path = '' as $$
begin
  if p_values = '{}' then return; end if;
  execute format('update public.clients set (%1$s) = (select %1$s from jsonb_populate_record(null::public.clients, $2)) where id = $1',
    (select string_agg(quote_ident(name), ', ') from jsonb_object_keys(p_values) name)) using p_card, p_values;
end $$;

-- `p_switches`: what the client may do from now on. Older versions of the app set it before they merge.
drop function if exists public.merge_clients(uuid, uuid);
create or replace function public.merge_clients(p_keep uuid, p_merge uuid, p_switches jsonb default null) returns void
language plpgsql security definer set search_path = '' as $$
declare
  v_coach uuid := auth.uid();
  v_keep public.clients;
  v_merge public.clients;
begin
  perform from public.clients where id in (p_keep, p_merge) and coach_id = v_coach order by id for update;
  select * into v_keep from public.clients where id = p_keep and coach_id = v_coach;
  select * into v_merge from public.clients where id = p_merge and coach_id = v_coach;
  -- The answer to the first call was lost.
  if v_merge.id is null and v_keep.merged_ids ? p_merge::text then return; end if;
  perform app.require(v_keep.id is not null and v_merge.id is not null);

  if p_keep = p_merge then raise exception 'Это одна и та же карточка'; end if;
  if 'deleted' in (v_keep.status, v_merge.status) then raise exception 'Карточка удалена'; end if;
  -- The app picks its texts by the two English words.
  if exists (select from public.active_contracts where (client_id, pair_client_id) in ((p_keep, p_merge), (p_merge, p_keep))) then
    raise exception 'Карточки связаны парным пакетом (pair_contract)';
  end if;
  if (select count(*) from app.live_links where client_id in (p_keep, p_merge)) = 2 then
    raise exception 'К обеим карточкам подключены клиенты (both_accounts)';
  end if;

  perform set_config('kestrova.no_log', 'on', true);
  -- Paid for by the merged card, the kept one would become its own payer, and its family would lose
  -- their links to it.
  update public.clients set payer_client_id = null, guardian_view = false where id = p_keep and payer_client_id = p_merge;
  perform app.set_card_columns(p_keep, app.switches_of(coalesce(p_switches, '{}')));
  -- What the client himself has set in his application, with his present account or an earlier one.
  update public.clients set
    rebook_reminder = (rebook_reminder or v_merge.rebook_reminder) is true,
    join_open = (join_open and v_merge.join_open) is not false
  where id = p_keep;
  perform app.settle_merge_conflicts(v_coach, p_keep, p_merge);
  perform app.move_card_rows(v_coach, p_keep, p_merge);
  -- A client who had left and come back has his old card again.
  delete from public.client_past_links l using public.client_accounts a
  where l.coach_id = v_coach and l.client_id = p_keep and a.client_id = p_keep and a.status = 'active';
  perform app.revoke_invites(v_coach, client_id) from app.live_links where client_id = p_keep;
  perform app.fill_card_gaps(v_keep, v_merge);

  update public.clients c set payer_client_id = null, guardian_view = false
  where c.coach_id = v_coach and c.payer_client_id is not null and not exists (
    select from public.clients payer
    where payer.coach_id = v_coach and payer.id = c.payer_client_id and payer.id <> c.id
      and payer.status <> 'deleted' and payer.payer_client_id is null);
  perform set_config('kestrova.no_log', 'off', true);

  insert into public.merged_cards (coach_id, client_id, kept_id, before, digests)
  select v_coach, p_merge, p_keep, app.settings_of(v_keep), (
    select jsonb_object_agg(key, md5(value)) from jsonb_each_text(app.settings_of(kept)))
  from public.clients kept where id = p_keep
  on conflict (coach_id, client_id) do update set
    kept_id = excluded.kept_id, merged_at = excluded.merged_at, before = excluded.before, digests = excluded.digests;
  delete from public.clients where id = p_merge;
end $$;

-- Where a card can hold only one of a kind and both have it, the kept card's stays.
create or replace function app.settle_merge_conflicts(p_coach uuid, p_keep uuid, p_merge uuid) returns void
language plpgsql set search_path = '' as $$
declare
  v record;
begin
  for v in
    select * from (values
      ('client_policy_overrides', 'true'),
      ('client_past_links', 'true'),
      ('client_exercise_setups', 'kept.exercise_id = merged.exercise_id'),
      ('client_program_assignments', 'kept.program_id = merged.program_id'),
      ('body_composition_goals', 'kept.metric = merged.metric'),
      ('exercise_goals', 'kept.exercise_id = merged.exercise_id'),
      ('client_polls', 'kept.poll_id = merged.poll_id'),
      ('client_slot_watches', 'kept.slot_date = merged.slot_date and kept.start_time = merged.start_time and kept.notified_at is null')
    ) as keyed (name, same_key)
  loop
    execute format(
      'delete from public.%1$I merged using public.%1$I kept
       where merged.coach_id = $1 and kept.coach_id = $1 and kept.client_id = $2 and merged.client_id = $3 and %2$s',
      v.name, v.same_key)
    using p_coach, p_keep, p_merge;
  end loop;

  -- Of two purchases of one thing the earlier stands.
  update public.program_purchases later set status = 'refunded', refunded_at = now()
  from public.program_purchases earlier
  where later.client_id in (p_keep, p_merge) and earlier.client_id in (p_keep, p_merge)
    and later.status = 'active' and earlier.status = 'active' and later.program_id = earlier.program_id
    and (later.created_at, later.id) > (earlier.created_at, earlier.id);

  update public.package_purchases later set status = 'rejected', resolved_at = now()
  from public.package_purchases earlier
  where later.client_id in (p_keep, p_merge) and earlier.client_id in (p_keep, p_merge)
    and later.status = 'pending' and earlier.status = 'pending'
    and (later.created_at, later.id) > (earlier.created_at, earlier.id);
end $$;

-- The condition that finds a coach's rows by his index; two tables name no coach.
create or replace function app.of_coach(p_table text) returns text
language sql immutable set search_path = '' as $$
  select case when p_table in ('service_variants', 'join_invites') then 'true' else 'coach_id = $1' end
$$;

-- Versions of the rules and the consents to them are not moved: they go with the merged card.
create or replace function app.move_card_rows(p_coach uuid, p_keep uuid, p_merge uuid) returns void
language plpgsql set search_path = '' as $$
declare
  v record;
begin
  for v in
    select unnest(array['change_log', 'client_policy_overrides']) as name, 'client_id' as card, null as key
    union all select unnest(array[
      'notes', 'programs', 'client_program_assignments', 'sessions', 'active_contracts', 'payments', 'reward_grants',
      'client_accounts', 'client_past_links', 'friend_requests', 'client_workouts',
      'booking_requests', 'join_requests', 'client_slot_watches', 'payment_claims', 'package_purchases', 'program_purchases',
      'body_composition_analyses', 'body_measurements', 'workout_messages', 'client_announcements', 'client_polls',
      'deleted_sessions'
    ]), 'client_id', 'id'
    union all values
      ('coach_invites', 'client_id', 'code'), ('client_exercise_orders', 'client_id', 'session_id'),
      ('friend_requests', 'referrer_client_id', 'id'), ('join_invites', 'client_id', 'id'),
      ('client_exercise_setups', 'client_id', 'client_id::text || exercise_id::text'), ('service_variants', 'client_id', 'id'),
      ('active_contracts', 'pair_client_id', 'id'), ('contract_events', 'pair_client_id', 'id'), ('clients', 'payer_client_id', null)
  loop
    execute format($q$
      with moved as (update public.%1$I set %2$I = $2 where %5$s and %2$I = $3 returning (%3$s)::text as row_key)
      insert into public.merged_rows (coach_id, client_id, table_name, column_name, key_sql, row_key)
      select $1, $3, %1$L, %2$L, %4$L, row_key from moved where row_key is not null
    $q$, v.name, v.card, coalesce(v.key, 'null'), v.key, app.of_coach(v.name))
    using p_coach, p_keep, p_merge;
  end loop;

  for v in values ('body_composition_goals', 'metric'), ('exercise_goals', 'exercise_id') loop
    execute format($q$
      with moved as (
        update public.%1$I set client_id = $2, key = $2::text || ':' || %2$I::text
        where coach_id = $1 and client_id = $3 returning key)
      insert into public.merged_rows (coach_id, client_id, table_name, column_name, key_sql, row_key)
      select $1, $3, %1$L, 'client_id', 'key', key from moved
    $q$, v.column1, v.column2)
    using p_coach, p_keep, p_merge;
  end loop;
  -- Else the gift for this friend would fall due a second time.
  with moved as (
    update public.reward_grants set period = p_keep::text
    where coach_id = p_coach and kind = 'friend' and period = p_merge::text returning id)
  insert into public.merged_rows (coach_id, client_id, table_name, column_name, key_sql, row_key)
  select p_coach, p_merge, 'reward_grants', 'period', 'id', id::text from moved;
end $$;

create or replace function app.fill_card_gaps(p_keep public.clients, p_merge public.clients) returns void
language sql set search_path = '' as $$
  -- A friend link that has been sent around goes on working.
  update public.clients set friend_code = null where id = p_merge.id;

  update public.clients set
    -- Whoever is archived on one of them alone goes on training.
    status = case status when 'archived' then p_merge.status else status end,
    joined_at = least(joined_at, p_merge.joined_at),
    has_left = has_left and p_merge.has_left,
    -- For the coach a field is filled also when only the client has filled it.
    phone = coalesce(nullif(phone, ''), case when client_phone is null then p_merge.phone end, ''),
    gender = coalesce(gender, case when client_gender is null then p_merge.gender end),
    birth_date = coalesce(birth_date, case when client_birth_date is null then p_merge.birth_date end),
    client_phone = coalesce(client_phone, p_merge.client_phone),
    client_gender = coalesce(client_gender, p_merge.client_gender),
    client_birth_date = coalesce(client_birth_date, p_merge.client_birth_date),
    goal = coalesce(nullif(goal, ''), p_merge.goal),
    sessions_left = coalesce(sessions_left, 0) + coalesce(p_merge.sessions_left, 0),
    sessions_held = sessions_held + p_merge.sessions_held,
    health_notes = coalesce(nullif(health_notes, ''), p_merge.health_notes),
    health_notes_client_changed_at = case
      when nullif(health_notes, '') is null and p_merge.health_notes <> '' then p_merge.health_notes_client_changed_at
      else health_notes_client_changed_at end,
    tags = to_jsonb(array(
      select tag from jsonb_array_elements(coalesce(tags, '[]') || coalesce(p_merge.tags, '[]')) with ordinality as t (tag, place)
      group by tag order by min(place))),
    friend_code = coalesce(friend_code, p_merge.friend_code),
    merged_ids = coalesce(merged_ids, '[]') || to_jsonb(p_merge.id) || coalesce(p_merge.merged_ids, '[]')
  where id = p_keep.id;

  -- Links have one level: whoever pays for others is paid for by nobody.
  update public.clients kept set payer_client_id = p_merge.payer_client_id, guardian_view = p_merge.guardian_view
  where id = p_keep.id and payer_client_id is null and p_merge.payer_client_id <> p_keep.id
    and not exists (select from public.clients ward where ward.coach_id = kept.coach_id and ward.payer_client_id = kept.id);
$$;

-- Takes from the kept card what the other has brought it. What was changed since goes along with the account of whoever
-- has read and written it there, and otherwise stays.
create or replace function app.part_cards(p_merge public.merged_cards, p_with_account boolean) returns void
language plpgsql set search_path = '' as $$
declare
  v_now jsonb := (select app.settings_of(c) from public.clients c where (coach_id, id) = (p_merge.coach_id, p_merge.kept_id));
  v_names text[] := array(
    select key from jsonb_each(p_merge.before) was
    where v_now -> key <> value
      and (p_with_account or md5(v_now ->> key) is not distinct from p_merge.digests ->> key));
begin
  perform app.set_card_columns(p_merge.kept_id, app.only_columns(p_merge.before, v_names));
  perform app.set_card_columns(p_merge.client_id, app.only_columns(v_now, v_names));
end $$;

-- What the account of the merged card has written on the kept one, with all that it was sold and granted.
create or replace function app.return_later_rows(p_merge public.merged_cards) returns void
language plpgsql set search_path = '' as $$
declare
  v_table text;
  v_condition text;
  v_packages uuid[];
begin
  for v_table, v_condition in values
    ('booking_requests', 'true'), ('join_requests', 'true'), ('client_slot_watches', 'true'), ('payment_claims', 'true'),
    ('package_purchases', 'true'), ('program_purchases', 'true'), ('client_workouts', 'true'), ('workout_messages', 'true'),
    ('client_announcements', 'true'), ('client_polls', 'true'),
    ('body_composition_analyses', 'added_by = ''client'''), ('body_measurements', 'added_by = ''client''')
  loop
    execute format('update public.%I set client_id = $1 where coach_id = $2 and client_id = $3 and created_at > $4 and %s',
      v_table, v_condition) using p_merge.client_id, p_merge.coach_id, p_merge.kept_id, p_merge.merged_at;
  end loop;

  update public.contract_events set pair_client_id = p_merge.client_id
  where coach_id = p_merge.coach_id and pair_client_id = p_merge.kept_id and created_at > p_merge.merged_at;
  with shared as (
    update public.active_contracts c set pair_client_id = p_merge.client_id
    where coach_id = p_merge.coach_id and pair_client_id = p_merge.kept_id and (created_at > p_merge.merged_at or exists (
      select from public.contract_events e
      where (e.coach_id, e.contract_id, e.pair_client_id) = (c.coach_id, c.id, p_merge.client_id) and e.created_at > p_merge.merged_at))
    returning id
  ), sold as (
    update public.active_contracts set client_id = p_merge.client_id
    where coach_id = p_merge.coach_id and client_id = p_merge.kept_id and created_at > p_merge.merged_at
    returning id
  )
  select array(table shared union table sold) into v_packages;
  update public.reward_grants set client_id = p_merge.client_id
  where coach_id = p_merge.coach_id and client_id = p_merge.kept_id and contract_id = any (v_packages);
  update public.payments set client_id = p_merge.client_id
  where coach_id = p_merge.coach_id and client_id = p_merge.kept_id and (
    contract_id = any (v_packages)
    -- Paid ahead.
    or (contract_id is null and created_at > p_merge.merged_at)
    or id in (
      select id from public.payment_claims
      where client_id = p_merge.client_id and greatest(created_at, resolved_at) > p_merge.merged_at));
  update public.sessions set client_id = p_merge.client_id
  where coach_id = p_merge.coach_id and client_id = p_merge.kept_id and (contract_id = any (v_packages) or id in (
    select unnest(array[session_id, target_session_id]) from public.booking_requests
    where client_id = p_merge.client_id and greatest(created_at, resolved_at) > p_merge.merged_at and status = 'confirmed'));
  update public.join_invites i set client_id = s.client_id
  from public.sessions s
  where s.id = i.session_id and (s.client_id, i.client_id) = (p_merge.client_id, p_merge.kept_id);
end $$;

-- The cards on which a merge, and those that followed it, have left what was on this one.
create or replace function app.cards_after_merge(p_coach uuid, p_card uuid) returns setof text
language sql stable set search_path = '' as $$
  with recursive later as (
    select kept_id from public.merged_cards where (coach_id, client_id) = (p_coach, p_card)
    union select c.kept_id from later join public.merged_cards c on (c.coach_id, c.client_id) = (p_coach, later.kept_id)
  )
  select kept_id::text from later
$$;

-- A backup has brought merged cards back: their clients get them again with all that they wrote, and whoever has the
-- other card no longer reads their files.
create or replace function app.return_merged_rows() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  v_card record;
  v record;
  v_merge public.merged_cards;
  v_with_account boolean;
begin
  perform set_config('kestrova.no_log', 'on', true);
  update public.clients c set merged_ids = c.merged_ids - array(
    select his from returned r, jsonb_array_elements_text(to_jsonb(r.id) || coalesce(r.merged_ids, '[]')) his
    where c.merged_ids ? r.id::text)
  where exists (select from returned r where r.coach_id = c.coach_id and c.merged_ids ? r.id::text);

  -- A card may have been merged into one that was merged in its turn: the last merge is undone first.
  for v_card in
    select r.coach_id, r.id
    from returned r
    left join public.merged_cards c on c.client_id = r.id and c.coach_id = r.coach_id
    left join public.merged_rows m on m.client_id = r.id and m.coach_id = r.coach_id
    where num_nonnulls(c.client_id, m.client_id) > 0
    group by r.coach_id, r.id order by max(c.merged_at) desc nulls last, max(m.id) desc
  loop
    for v in
      select table_name, column_name, key_sql, array_agg(row_key) as keys from public.merged_rows
      where client_id = v_card.id group by table_name, column_name, key_sql order by table_name
    loop
      -- What the coach has given to another client since stays with that one. Older merges don't tell the cards.
      execute format(
        'update public.%1$I t set %2$I = $2 %4$s
         where %5$s and (%3$s)::text = any ($3) and ($4 = ''{}'' or %2$I::text = any ($4)) %6$s',
        v.table_name, v.column_name, v.key_sql,
        -- The key of a goal begins with the card's id.
        case v.key_sql when 'key' then ', key = $2::text || substr(key, 37)' end, app.of_coach(v.table_name),
        -- The packages are back by now. What has gone into one that stays on the other card stays with it, unless that
        -- card pays for this one.
        case when v.table_name in ('payments', 'reward_grants', 'sessions') then 'and not exists (
          select from public.active_contracts c join public.clients mine on mine.id = $2
          where (c.coach_id, c.id, c.client_id) = ($1, t.contract_id, t.client_id)
            and c.client_id is distinct from mine.payer_client_id)' end)
      using v_card.coach_id, v_card.id, v.keys, array(select app.cards_after_merge(v_card.coach_id, v_card.id));
    end loop;
    -- With the later merges of the same rows, should their cards come back another time.
    delete from public.merged_rows later using public.merged_rows mine
    where mine.client_id = v_card.id and later.coach_id = v_card.coach_id and later.id >= mine.id
      and (later.table_name, later.column_name, later.row_key) = (mine.table_name, mine.column_name, mine.row_key);

    delete from public.merged_cards where (coach_id, client_id) = (v_card.coach_id, v_card.id) returning * into v_merge;
    continue when not found;
    v_with_account := exists (
      select from public.client_accounts where (coach_id, client_id, status) = (v_card.coach_id, v_card.id, 'active'));
    perform app.part_cards(v_merge, v_with_account);
    if v_with_account then
      -- They wait with the account when the other card has been erased and is not back.
      perform app.set_card_columns(client_id, own_entries) from public.client_accounts
      where (client_id, status) = (v_card.id, 'active') and own_entries is not null;
      update public.client_accounts set own_entries = null where client_id = v_card.id;
      perform app.return_later_rows(v_merge);
      insert into public.lent_folders (coach_id, client_id, folder, since)
      values (v_card.coach_id, v_card.id, v_card.coach_id::text || '/' || v_merge.kept_id, v_merge.merged_at);
    end if;
    -- The page that restores the backup knows nothing of this: like a save of another page, it makes it load.
    insert into public.page_saves (coach_id, page, saves) values (v_card.coach_id, '', 1);
  end loop;
  perform set_config('kestrova.no_log', 'off', true);
  return null;
end $$;

create or replace trigger return_merged_rows after insert on public.clients referencing new table as returned
for each statement execute function app.return_merged_rows();
