-- A client's history with former coaches: he keeps reading it, and may bring it to his present coach.
-- The coach's private remarks, the money and whatever came after the parting stay behind.

call deploy.define_view('past_sessions', $$
select l.id as link_id, s.id, s.coach_id
from public.client_past_links l
join public.sessions s on s.client_id = l.client_id and s.date <= app.local_date(l.ended_at)
$$);

-- What he did alone, without what came to that card after him, however it is dated.
call deploy.define_view('past_own_workouts', $$
select l.id as link_id, w.id
from public.client_past_links l
join public.client_workouts w on (w.coach_id, w.client_id) = (l.coach_id, l.client_id)
  and w.date <= app.local_date(l.ended_at) and w.created_at <= l.ended_at
$$);

-- The former coach's exercises that these sessions and own workouts name; the rest of his library stays closed.
drop function if exists app.exercises_named_in(uuid, uuid[]);
create or replace function app.exercises_named_in(p_coach uuid, p_workouts uuid[]) returns setof public.exercises
language sql stable set search_path = '' as $$
  select bare.*
  from public.exercises e, jsonb_populate_record(e, '{"photo_path": null}') bare
  where e.coach_id = p_coach and e.id in (
    select unnest(array[exercise_id, substituted_for_exercise_id]) from public.exercise_executions
    where coach_id = p_coach and session_id = any (p_workouts)
    union
    select exercise_id from public.workout_sets where coach_id = p_coach and session_id = any (p_workouts)
    union
    -- By the id's text: what stands there was written by the client's application, prefix and all.
    select named.id
    from public.client_workouts w, jsonb_array_elements(w.exercises) entry
    join public.exercises named on named.id::text = right(entry ->> 'exerciseId', 36)
    where named.coach_id = p_coach and w.coach_id = p_coach and w.id = any (p_workouts))
$$;

create or replace function app.is_deleted_card(p_card uuid) returns boolean
language sql stable set search_path = '' as $$
  select exists (select from public.clients where id = p_card and status = 'deleted')
$$;

-- Whether body data was entered on the card after the client had left it. On a card that a backup has brought back since,
-- all of it was stored anew.
create or replace function app.came_after(p_link public.client_past_links, p_stored_at timestamptz, p_created_at timestamptz)
returns boolean
language sql stable set search_path = '' as $$
  select coalesce(case when c.stored_at > p_link.ended_at then p_created_at else p_stored_at end > p_link.ended_at, false)
  from public.clients c where c.id = p_link.client_id
$$;

create or replace function public.list_my_past_history() returns json
language sql stable security definer set search_path = '' as $$
  select coalesce(json_agg(json_build_object(
    'link_id', l.id, 'coach_id', l.coach_id, 'coach_name', c.display_name, 'client_id', l.client_id,
    'reason', l.reason, 'ended_at', l.ended_at, 'history_copied_at', l.history_copied_at,
    'card_deleted', app.is_deleted_card(l.client_id),
    'sessions', array(
      select to_jsonb(s) - '{contract_id, recurrence_group_id, no_deduction, absence_charged}'::text[]
      from app.sessions_of(l.client_id) s where s.date <= last_day),
    'exercise_executions', array(select e from app.executions_of(l.client_id) e where e.session_id in (select unnest(past.ids))),
    'workout_sets', array(select w from app.sets_of(l.client_id) w where w.session_id in (select unnest(past.ids))),
    'client_workouts', array(
      select w from app.past_own_workouts own join public.client_workouts w on w.id = own.id
      where own.link_id = l.id order by w.date, w.created_at, w.id),
    'exercises', array(select e from app.exercises_named_in(l.coach_id, past.ids) e order by e.id),
    'body_composition_analyses', array(
      select a from public.body_composition_analyses a
      where a.coach_id = l.coach_id and a.client_id = l.client_id and a.measured_on <= last_day
        and not app.came_after(l, a.stored_at, a.created_at)
      order by a.measured_on, a.created_at, a.id),
    'body_measurements', array(
      select m from public.body_measurements m
      where m.coach_id = l.coach_id and m.client_id = l.client_id and m.measured_on <= last_day
        and not app.came_after(l, m.stored_at, m.created_at)
      order by m.measured_on, m.created_at, m.id)
  ) order by l.ended_at desc), '[]')
  from public.client_past_links l
  join public.coaches c on c.id = l.coach_id
  join public.clients card on card.id = l.client_id,
  app.local_date(l.ended_at) last_day,
  lateral (select array_agg(id) as ids from app.past_sessions where link_id = l.id) past
  where l.user_id = auth.uid()
$$;

-- The id of a copy follows from the original and the card, so a repetition meets the same rows.
create or replace function app.copy_id(p_original uuid, p_card uuid) returns uuid
language sql immutable set search_path = '' as $$
  select md5(p_original::text || p_card::text)::uuid
$$;

create or replace function public.copy_past_history(p_link uuid, p_consent boolean) returns int
language plpgsql security definer set search_path = '' as $$
declare
  v_card public.clients := app.require_card();
  v_link public.client_past_links;
  v_count int;
begin
  perform app.require(app.my_card_open());
  if p_consent is not true then raise exception 'Нет согласия на перенос истории'; end if;
  select * into v_link from public.client_past_links
  where user_id = auth.uid() and (p_link is null or id = p_link)
    and exists (select from public.clients where id = client_id)
  order by ended_at desc limit 1 for update;
  perform app.require(found);
  if v_link.history_copied_at is not null or app.is_deleted_card(v_link.client_id) then return 0; end if;

  perform set_config('kestrova.copied_history', '0', true);
  v_count := app.copy_training(v_link, v_card) + app.copy_body_data(v_link, v_card);
  perform app.copy_health_notes(v_link, v_card);
  update public.client_past_links set history_copied_at = now() where id = v_link.id;
  -- No poll of the coach's pages asks for all of this: like a save of another page, it makes them load.
  insert into public.page_saves (coach_id, page, saves) values (v_card.coach_id, '', 1);
  return v_count;
end $$;

-- Whoever comes back by a general link has a new card there, and his coach may make the two into one: what stands on
-- either of them is not copied again.
create or replace function app.cards_with(p_user uuid, p_coach uuid) returns uuid[]
language sql stable set search_path = '' as $$
  select array(
    select h.client_id from app.held_cards h
    where h.user_id = p_user and h.coach_id = p_coach
      and not exists (select from app.live_links l where l.client_id = h.client_id and l.user_id <> p_user))
$$;

create or replace function app.copy_training(p_link public.client_past_links, p_card public.clients) returns int
language plpgsql set search_path = '' as $$
declare
  v_cards uuid[] := app.cards_with(p_link.user_id, p_card.coach_id);
  v_sessions uuid[] := array(
    select s.id from app.past_sessions p join public.sessions s on s.id = p.id
    where p.link_id = p_link.id and s.status in ('done', 'solo')
      -- Who returns to his first coach, copies from two in a row, or follows his coach into a new account, where that has
      -- restored his backup, must not get a session twice.
      and not exists (
        select from public.sessions had
        where had.client_id = any (v_cards) and (had.date, had.time) = (s.date, s.time)
          and (had.from_past_coach or s.from_past_coach
            -- One that the coach has entered there by hand has none of the work.
            or had.status = s.status and (exists (select from public.workout_sets where session_id = had.id)
              or not exists (select from public.workout_sets where session_id = s.id)))));
  v_own uuid[] := array(
    select w.id from app.past_own_workouts own join public.client_workouts w on w.id = own.id
    where own.link_id = p_link.id
      -- Like the sessions, only what was done, not what was planned.
      and (num_nonnulls(w.started_at, w.completed_at) > 0 or w.exercises @? '$[*].sets[*] ? (@.done == true)')
      -- A copy keeps the moment of its original.
      and not exists (
        select from public.client_workouts had where had.client_id = any (v_cards) and had.created_at = w.created_at));
begin
  -- One that his coach has deleted comes back as the coach had it, not as it is called elsewhere.
  perform app.revive_exercises_of(array[p_card.coach_id], array(
    select id from app.exercises_named_in(p_link.coach_id, v_sessions || v_own)));
  insert into public.exercises
  select (jsonb_populate_record(e, jsonb_build_object('coach_id', p_card.coach_id, 'hidden', true))).*
  from app.exercises_named_in(p_link.coach_id, v_sessions || v_own) e
  where e.source is distinct from 'builtin' and e.id <> all (app.builtin_exercise_ids())
  on conflict do nothing;

  insert into public.sessions (
    id, coach_id, client_id, date, time, status, duration_hours, from_notebook, plan_name, no_deduction, from_past_coach)
  select app.copy_id(id, p_card.id), p_card.coach_id, p_card.id, date, time, status, duration_hours, from_notebook, plan_name, true, true
  from public.sessions where id = any (v_sessions)
  on conflict do nothing;

  insert into public.exercise_executions
  select copy.* from public.exercise_executions e, jsonb_populate_record(e, jsonb_build_object(
    'id', app.copy_id(e.id, p_card.id), 'coach_id', p_card.coach_id, 'session_id', app.copy_id(e.session_id, p_card.id),
    'note', null, 'program_exercise_id', null,
    'skipped_reason', case when e.recorded_by = 'client' then e.skipped_reason end)) copy
  where e.coach_id = p_link.coach_id and e.session_id = any (v_sessions)
  on conflict do nothing;

  insert into public.workout_sets
  select copy.* from public.workout_sets w, jsonb_populate_record(w, jsonb_build_object(
    'id', app.copy_id(w.id, p_card.id), 'coach_id', p_card.coach_id, 'session_id', app.copy_id(w.session_id, p_card.id),
    'note', null, 'technique_status', 'good')) copy
  where w.coach_id = p_link.coach_id and w.session_id = any (v_sessions)
  on conflict do nothing;

  insert into public.client_workouts
  select copy.* from public.client_workouts w, jsonb_populate_record(w, jsonb_build_object(
    'id', app.copy_id(w.id, p_card.id), 'coach_id', p_card.coach_id, 'client_id', p_card.id,
    'program_id', null, 'day_id', null)) copy
  where w.id = any (v_own)
  on conflict do nothing;

  return cardinality(v_sessions) + cardinality(v_own);
end $$;

-- The files stay in the former coach's folders, so the copies name none.
create or replace function app.copy_body_data(p_link public.client_past_links, p_card public.clients) returns int
language sql set search_path = '' as $$
  with changed as (
    select jsonb_build_object(
      'coach_id', p_card.coach_id, 'client_id', p_card.id, 'added_by', 'client', 'coach_seen_at', now(), 'stored_at', now(),
      'pdf_path', null, 'source_file_path', null, 'source_file_ready', null,
      'photo_front_path', null, 'photo_side_path', null, 'photo_back_path', null) as fields,
      app.cards_with(p_link.user_id, p_card.coach_id) as cards
  ), analyses as (
    insert into public.body_composition_analyses
    select copy.* from changed, public.body_composition_analyses a,
      jsonb_populate_record(a, fields || jsonb_build_object('id', app.copy_id(a.id, p_card.id))) copy
    where a.coach_id = p_link.coach_id and a.client_id = p_link.client_id and a.measured_on <= app.local_date(p_link.ended_at)
      and not app.came_after(p_link, a.stored_at, a.created_at)
      and not exists (
        select from public.body_composition_analyses had
        where had.client_id = any (cards) and (had.coach_id, had.measured_on, had.created_at) = (p_card.coach_id, a.measured_on, a.created_at))
    on conflict do nothing returning id
  ), measurements as (
    insert into public.body_measurements
    select copy.* from changed, public.body_measurements m,
      jsonb_populate_record(m, fields || jsonb_build_object('id', app.copy_id(m.id, p_card.id))) copy
    where m.coach_id = p_link.coach_id and m.client_id = p_link.client_id and m.measured_on <= app.local_date(p_link.ended_at)
      and not app.came_after(p_link, m.stored_at, m.created_at)
      and not exists (
        select from public.body_measurements had
        where had.client_id = any (cards) and (had.coach_id, had.measured_on, had.created_at) = (p_card.coach_id, m.measured_on, m.created_at))
    on conflict do nothing returning id
  )
  select ((select count(*) from analyses) + (select count(*) from measurements))::int
$$;

-- Nothing that the new coach has already read is lost by it: whoever comes back to him may bring the same text with
-- more in it. And they go along only with somebody who has left by himself: on a card that was taken from him they are
-- another person's.
create or replace function app.copy_health_notes(p_link public.client_past_links, p_card public.clients) returns void
language sql set search_path = '' as $$
  update public.clients mine set health_notes = past.health_notes, health_notes_client_changed_at = now()
  from public.clients past
  where mine.id = p_card.id and past.id = p_link.client_id and p_link.reason = 'switched'
    and app.trimmed(past.health_notes) <> app.trimmed(mine.health_notes)
    and strpos(past.health_notes, app.trimmed(mine.health_notes)) > 0
    and not exists (select from app.live_links where client_id = past.id);
$$;
