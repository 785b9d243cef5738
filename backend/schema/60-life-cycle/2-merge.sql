-- Two cards of one person become one. The coach's app applies the same rules to its own state and
-- does not reload, so the two must stay in step.

create or replace function public.merge_clients(p_keep uuid, p_merge uuid) returns void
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
  perform app.settle_merge_conflicts(v_coach, p_keep, p_merge);
  perform app.move_card_rows(v_coach, p_keep, p_merge);
  perform app.fill_card_gaps(v_keep, v_merge);

  update public.clients c set payer_client_id = null, guardian_view = false
  where c.coach_id = v_coach and c.payer_client_id is not null and not exists (
    select from public.clients payer
    where payer.coach_id = v_coach and payer.id = c.payer_client_id and payer.id <> c.id
      and payer.status <> 'deleted' and payer.payer_client_id is null);
  delete from public.attention_snooze where coach_id = v_coach and item_id like '%:c-' || p_merge::text;
  perform set_config('kestrova.no_log', 'off', true);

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

-- Versions of the rules and the consents to them are not moved: they go with the merged card.
create or replace function app.move_card_rows(p_coach uuid, p_keep uuid, p_merge uuid) returns void
language plpgsql set search_path = '' as $$
declare
  v_table text;
  v_column text;
begin
  for v_table, v_column in
    select unnest(array[
      'client_accounts', 'client_past_links', 'coach_invites', 'friend_requests', 'notes', 'change_log',
      'programs', 'client_program_assignments', 'sessions', 'client_exercise_orders', 'client_exercise_setups', 'client_workouts',
      'booking_requests', 'join_requests', 'client_slot_watches', 'client_policy_overrides',
      'active_contracts', 'payments', 'payment_claims', 'package_purchases', 'program_purchases', 'reward_grants',
      'body_composition_analyses', 'body_measurements', 'workout_messages', 'client_announcements', 'client_polls',
      'deleted_sessions'
    ]), 'client_id'
    union all values
      ('active_contracts', 'pair_client_id'), ('contract_events', 'pair_client_id'),
      ('friend_requests', 'referrer_client_id'), ('clients', 'payer_client_id')
  loop
    execute format('update public.%1$I set %2$I = $2 where coach_id = $1 and %2$I = $3', v_table, v_column)
    using p_coach, p_keep, p_merge;
  end loop;

  update public.service_variants set client_id = p_keep where client_id = p_merge;
  update public.join_invites set client_id = p_keep where client_id = p_merge;
  update public.body_composition_goals set client_id = p_keep, key = p_keep::text || ':' || metric
  where coach_id = p_coach and client_id = p_merge;
  update public.exercise_goals set client_id = p_keep, key = p_keep::text || ':' || exercise_id::text
  where coach_id = p_coach and client_id = p_merge;
  -- Else the gift for this friend would fall due a second time.
  update public.reward_grants set period = p_keep::text where coach_id = p_coach and kind = 'friend' and period = p_merge::text;
end $$;

create or replace function app.fill_card_gaps(p_keep public.clients, p_merge public.clients) returns void
language sql set search_path = '' as $$
  -- A friend link that has been sent around goes on working.
  update public.clients set friend_code = null where id = p_merge.id;

  update public.clients set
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
$$;
