-- No table refers to an exercise by a constraint, so one that is gone would leave nameless what another device has done
-- with it meanwhile.

call deploy.define_table('deleted_exercises', $$
  coach_id uuid not null references coaches on delete cascade,
  id uuid not null,
  exercise jsonb not null,  -- as it comes back: hidden, and without the photo, whose file has gone
  constraint pkey primary key (coach_id, id)
$$);
call deploy.row_rules('deleted_exercises');

-- An own exercise that is still named somewhere is only hidden. Gives the ids of those.
create or replace function public.delete_exercises(p_ids uuid[]) returns uuid[]
language plpgsql security definer set search_path = '' as $$
declare
  v_coach uuid := auth.uid();
  v_staying uuid[];
begin
  perform app.require(app.is_coach());
  -- Whoever is putting one of them into a workout has done so by now, or waits.
  perform from public.exercises where coach_id = v_coach and id = any (p_ids) order by id for update;
  with named as (
    select e.exercise_id
    from public.programs p join public.program_days d on d.program_id = p.id join public.program_day_exercises e on e.day_id = d.id
    where p.coach_id = v_coach and e.exercise_id = any (p_ids)
    union select unnest(array[exercise_id, substituted_for_exercise_id]) from public.exercise_executions
      where coach_id = v_coach and (exercise_id = any (p_ids) or substituted_for_exercise_id = any (p_ids))
    union select exercise_id from public.workout_sets where coach_id = v_coach and exercise_id = any (p_ids)
    union select exercise_id from public.coach_workouts, unnest(p_ids) as exercise_id
      where coach_id = v_coach and strpos(content::text, exercise_id::text) > 0
    union select exercise_id from public.client_workouts, unnest(p_ids) as exercise_id
      where coach_id = v_coach and strpos(exercises::text, exercise_id::text) > 0
  ), staying as (
    update public.exercises set hidden = true
    where coach_id = v_coach and id = any (p_ids) and id in (table named) and source is distinct from 'builtin'
    returning id
  )
  select array(table staying) into v_staying;

  with gone as (
    delete from public.exercises where coach_id = v_coach and id = any (p_ids) and id <> all (v_staying) returning *
  )
  insert into public.deleted_exercises
  select coach_id, id, to_jsonb(gone) || '{"hidden": true, "photo_path": null}' from gone where source is distinct from 'builtin'
  on conflict (coach_id, id) do update set exercise = excluded.exercise;
  return v_staying;
end $$;

-- The coach's device doesn't hold what his clients do alone, so it asks before a deletion.
create or replace function public.clients_train_with(p_exercise uuid) returns boolean
language sql stable security definer set search_path = '' as $$
  select exists (
    select from public.client_workouts where coach_id = auth.uid() and strpos(exercises::text, p_exercise::text) > 0)
$$;

create or replace function app.revive_exercises_of(p_coaches uuid[], p_ids uuid[]) returns void
language plpgsql set search_path = '' as $$
begin
  -- Whoever is deleting one of them has done so by now, or waits.
  perform from public.exercises
  where coach_id = any (p_coaches) and id = any (p_ids) and source is distinct from 'builtin' order by id for key share;
  with named as (
    delete from public.deleted_exercises where coach_id = any (p_coaches) and id = any (p_ids) returning exercise
  )
  insert into public.exercises
  select e.* from named, jsonb_populate_record(null::public.exercises, exercise) e
  on conflict do nothing;
end $$;

create or replace function app.revive_exercises() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  perform app.revive_exercises_of(array[auth.uid(), app.my_coach_id()], array(
    -- An own workout names them anywhere in its text.
    select distinct (regexp_matches(to_jsonb(written)::text, '[0-9a-f]{8}(?:-[0-9a-f]{4}){3}-[0-9a-f]{12}', 'g'))[1]::uuid
    from written));
  return null;
end $$;

do $$
declare
  v_table text;
  v_event text;
begin
  foreach v_table in array array['program_day_exercises', 'exercise_executions', 'coach_workouts', 'client_workouts'] loop
    foreach v_event in array array['insert', 'update'] loop
      execute format($t$
        create or replace trigger revive_exercises_on_%2$s after %2$s on public.%1$I referencing new table as written
        for each statement execute function app.revive_exercises()
      $t$, v_table, v_event);
    end loop;
  end loop;
end $$;
