-- A card that is deleted with a history stays as a tombstone under its money. What tells of the person goes, also where
-- no save of the coach's app deletes it.

create or replace function app.personal_tables() returns text[]
language sql immutable set search_path = '' as $$
  select array['client_workouts', 'client_exercise_setups', 'client_slot_watches', 'body_composition_goals',
    'exercise_goals', 'body_composition_analyses', 'body_measurements']
$$;

-- Of one deleted card, or of all.
create or replace function app.erase_under_tombstones(p_card uuid) returns void
language plpgsql set search_path = '' as $$
declare
  v_table text;
begin
  foreach v_table in array app.personal_tables() loop
    execute format($q$
      delete from public.%I t using public.clients c
      where (c.coach_id, c.id) = (t.coach_id, t.client_id) and c.status = 'deleted' and c.id = coalesce($1, c.id)
    $q$, v_table) using p_card;
  end loop;
  -- An offer that he has accepted keeps its hour and would bring him a session yet. What else is open waits with his card,
  -- which a backup may bring back.
  update public.booking_requests r set status = 'withdrawn', resolved_at = now()
  from public.clients c
  where (c.coach_id, c.id) = (r.coach_id, r.client_id) and c.status = 'deleted' and c.id = coalesce(p_card, c.id)
    and r.status = 'accepted';
end $$;

create or replace function app.erase_deleted_card() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  if tg_op = 'UPDATE' then perform app.erase_under_tombstones(old.id); end if;
  delete from public.attention_snooze where coach_id = old.coach_id and item_id like '%:c-' || old.id::text;
  -- What was remembered of it for a merge. One that goes by a merge may come back, and its person is still there.
  -- Should this one come back, then all that a client has entered there belongs to the other.
  update public.merged_cards set digests = '{}', before = '{"client_phone": null, "client_gender": null,
    "client_birth_date": null, "rebook_reminder": false, "join_open": true, "friend_code": null}'
  where coach_id = old.coach_id and (kept_id = old.id or old.merged_ids ? kept_id::text)
    and not exists (select from public.merged_cards where (coach_id, client_id) = (old.coach_id, old.id));
  return null;
end $$;

create or replace trigger erase_tombstone after update on public.clients
for each row when (new.status = 'deleted' and old.status <> 'deleted') execute function app.erase_deleted_card();
create or replace trigger erase_deleted after delete on public.clients
for each row execute function app.erase_deleted_card();

-- Another of the coach's devices, which does not know of the deletion, goes on sending. Anybody else must meet the row
-- rules and be told no.
create or replace function app.skip_under_tombstone() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  if new.coach_id = auth.uid() and exists (
    select from public.clients where (coach_id, id) = (new.coach_id, new.client_id) and status = 'deleted')
  then
    return null;
  end if;
  return new;
end $$;

do $$
declare
  v_table text;
begin
  foreach v_table in array app.personal_tables() loop
    execute format('create or replace trigger skip_under_tombstone before insert on public.%I
      for each row execute function app.skip_under_tombstone()', v_table);
  end loop;
  -- In a database from before this file.
  perform app.erase_under_tombstones(null);
end $$;
