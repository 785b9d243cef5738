-- Starting afresh, and leaving for good. Stored files are the app's to remove, before it calls these.

-- Must be complete: the app then saves an empty state, which deletes nothing, so whatever is left
-- here comes back with the next load. Tables not named go with a card, a program or a service.
create or replace function app.erase_coach_data(p_coach uuid) returns void
language plpgsql set search_path = '' as $$
declare
  v_table text;
begin
  perform set_config('kestrova.no_log', 'on', true);
  -- A general link has been published: deleted, its code would be free for another coach to take.
  update public.coach_invites set revoked_at = now() where coach_id = p_coach and revoked_at is null;
  foreach v_table in array array[
    -- Money holds cards and packages back, so it goes first.
    'contract_events', 'payments', 'active_contracts',
    -- In one sweep these go much faster than session by session.
    'workout_sets', 'exercise_executions', 'booking_requests',
    -- Whoever writes a row that names an exercise locks the row first and then the exercise: the same order here.
    'withdrawn_ids', 'friend_requests', 'notes', 'clients', 'programs', 'coach_workouts', 'exercises', 'services', 'reward_rules',
    'deleted_exercises', 'deleted_programs', 'lost_session_links', 'coach_month_goals', 'trainer_regulation', 'attention_snooze',
    'coach_workout_settings', 'coach_availability', 'coach_leave_periods', 'coach_events', 'change_log', 'typing_times'
  ] loop
    execute format('delete from public.%I where coach_id = $1', v_table) using p_coach;
  end loop;
  perform set_config('kestrova.no_log', 'off', true);
end $$;

-- The login, the profile and the partner stay, and so do the clients' accounts: their users read
-- that their card was removed, until a backup brings it back under the same id.
-- Gives the new mark of the document, so that the device that has asked goes on from there.
drop function if exists public.reset_coach_data();
create or replace function public.reset_coach_data() returns jsonb
language plpgsql security definer set search_path = '' set statement_timeout = '120s' as $$
begin
  perform app.require(app.is_coach());
  perform app.remember_client_rows(auth.uid());
  perform app.erase_coach_data(auth.uid());
  update public.coaches set resets = resets + 1, long_save_until = null where id = auth.uid();
  return public.document_mark();
end $$;

-- A client's card, sessions, payments and body data stay with his coach.
create or replace function public.delete_my_account() returns void
language plpgsql security definer set search_path = '' set statement_timeout = '120s' as $$
declare
  v_user uuid := auth.uid();
begin
  perform app.require(v_user is not null);
  if app.is_coach() then
    perform app.lock_partnerships();
    perform app.end_partnership(app.partner_link_id());
    perform app.erase_coach_data(v_user);
  else
    perform app.lock_link(v_user);
    perform app.close_open_requests(app.my_client_id());
    perform app.withdraw_friend_request(v_user);
    -- His coach need not welcome him any more.
    perform set_config('kestrova.no_log', 'on', true);
    update public.clients set client_joined_at = null where id = app.my_client_id();
    perform set_config('kestrova.no_log', 'off', true);
  end if;

  -- Older hosted projects keep a reference from a file to the user who stored it.
  update storage.objects set owner = null where owner = v_user;
  delete from auth.users where id = v_user;
end $$;
