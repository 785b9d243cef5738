-- Lets a device find out which of the coach's rows differ from those that it has read before.

-- The tables of a coach's document. A long one is cut by the column that leads the order in which it is read.
create or replace function app.document_tables() returns table (name text, cut_by text, length int, own text)
language sql immutable set search_path = '' as $$
  select name, cut_by, length, coalesce(own, 'coach_id = $1')
  from (values
    ('workout_sets', 'session_id', 3), ('exercise_executions', 'session_id', 3),
    ('sessions', 'id', 2), ('session_exercise_orders', 'id', 2), ('session_exercise_overrides', 'id', 2),
    ('contract_events', 'created_at', 7), ('active_contracts', 'created_at', 7), ('payments', 'created_at', 7),
    ('workout_messages', 'created_at', 7), ('booking_requests', 'created_at', 7), ('payment_claims', 'created_at', 7),
    ('training_reminders', 'created_at', 7), ('notes', 'created_at', 7), ('coach_events', 'date', 7),
    ('coach_workouts', 'date', 7), ('body_measurements', 'measured_on', 7),
    ('body_composition_analyses', 'measured_on', 7)
    union all select unnest(array['attention_snooze', 'body_composition_goals', 'client_exercise_setups',
      'client_policy_overrides', 'client_program_assignments', 'clients', 'coach_availability', 'coach_leave_periods',
      'coach_month_goals', 'coach_workout_settings', 'exercise_goals', 'exercises', 'friend_requests', 'join_requests',
      'package_purchases', 'program_day_exercises', 'program_days', 'program_purchases', 'programs', 'reward_grants',
      'reward_rules', 'service_variants', 'services', 'trainer_regulation']), null, null
  ) as tables (name, cut_by, length)
  -- Three have no column for the coach.
  left join (values
    ('service_variants', 'service_id in (select id from public.services where coach_id = $1)'),
    ('program_days', 'program_id in (select id from public.programs where coach_id = $1)'),
    ('program_day_exercises', 'day_id in (
      select d.id from public.programs p join public.program_days d on d.program_id = p.id where p.coach_id = $1)')
  ) as below (name, own) using (name)
$$;

-- For each table: the column by whose first characters it is cut into stretches, a hash of its columns, and for each
-- stretch the number of rows and the sum of their hashes. A row's hash is made of the transaction that wrote it and
-- of its place, so every write changes the digest, by whatever road it came. Runs under the caller's row rules.
-- Beside the tables stands the mark of the whole document.
create or replace function public.read_digests(p_tables text[], p_whole boolean default false) returns jsonb
language plpgsql stable set search_path = '' as $$
declare
  v record;
  v_stretches jsonb;
  v_answer jsonb := jsonb_build_object('document', public.document_mark());
begin
  perform app.require(app.is_coach());
  for v in
    select name, case when not p_whole then cut_by end as cut_by, length, own from app.document_tables()
    where p_tables is null or name = any (p_tables)
  loop
    execute format(
      $sql$
        select coalesce(jsonb_object_agg(stretch, jsonb_build_array(n, hash)), '{}') from (
          select coalesce(left(value::text, %s), '') as stretch, sum(n) as n, sum(hash) as hash from (
            select %s as value, count(*) as n, sum(hashtext(xmin::text) # hashtid(ctid)) as hash
            from public.%I where %s group by 1
          ) as by_value group by 1
        ) as by_stretch
      $sql$, coalesce(v.length, 0), coalesce(quote_ident(v.cut_by), 'null::text'), v.name, v.own)
    into v_stretches using auth.uid();
    v_answer := v_answer || jsonb_build_object(v.name, jsonb_build_object(
      'by', v.cut_by,
      'columns', (select sum(hashtext(attname || ' ' || atttypid)) from pg_catalog.pg_attribute
                  where attrelid = format('public.%I', v.name)::regclass and attnum > 0),
      'stretches', v_stretches));
  end loop;
  return v_answer;
end $$;
