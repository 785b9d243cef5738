-- What keeps a dishonest client from spoiling his coach's work.

-- The coach's application loads every row that his clients write, so none may be huge (1e131071 is a legal number, and
-- prints as 131 KB), and nobody may add more than 3 MB a day. The limits are far above any honest use: a hundred sets take
-- 60 KB, a year of daily analyses 400. The coach's own rows harm nobody but himself.
create or replace function app.bound_row() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  v_limit int := case tg_table_name when 'client_workouts' then 524288 else 65536 end;
  v_added int;
  v_copied text := nullif(current_setting('kestrova.copied_history', true), '');
begin
  -- The numbers first: printing the row is what takes the time.
  if jsonb_path_exists(to_jsonb(new), 'strict $.** ? (@.type() == "number") ? (@.abs() > 1e15 || (@ != 0 && @.abs() < 1e-30))') then
    raise check_violation using message = 'Слишком большое число';
  end if;
  if pg_column_size(to_jsonb(new)) > v_limit or octet_length(to_jsonb(new)::text) > v_limit then
    raise check_violation using message = 'Слишком длинная запись';
  end if;

  v_added := octet_length(to_jsonb(new)::text) - coalesce(octet_length(to_jsonb(old)::text), 0);
  if v_added <= 0 then return null; end if;
  -- Years of it may come in one day: it is measured as a whole. Five busy ones are 12 MB.
  if v_copied is not null then
    v_added := v_added + v_copied::int;
    if v_added > 30000000 then raise check_violation using message = 'История слишком большая: больше 30 МБ не перенести'; end if;
    perform set_config('kestrova.copied_history', v_added::text, true);
    return null;
  end if;
  insert into public.api_usage as used (user_id, fn, day, count) values (auth.uid(), 'rows', app.today(), v_added)
  on conflict (user_id, fn, day) do update set count = used.count + excluded.count
  returning count into v_added;
  if v_added > 3000000 then raise check_violation using message = 'Слишком много записей за один день'; end if;
  return null;
end $$;

do $$
declare
  v_table text;
begin
  for v_table in
    select c.relname from pg_class c join pg_attribute a on a.attrelid = c.oid
    where c.relnamespace = 'public'::regnamespace and c.relkind = 'r' and a.attname = 'coach_id' and c.relname <> 'change_log'
  loop
    execute format('create or replace trigger bound_row after insert or update on public.%I
      for each row when (new.coach_id <> auth.uid()) execute function app.bound_row()', v_table);
  end loop;
end $$;

-- The coach decides on a claim or a purchase by its id, from a list that is seconds old: once withdrawn, the id must
-- not come back with another amount.
call deploy.define_table('withdrawn_ids', $$
  id uuid primary key,
  coach_id uuid not null references coaches on delete cascade
$$);
create index if not exists withdrawn_ids_by_coach on public.withdrawn_ids (coach_id);
call deploy.row_rules('withdrawn_ids');

create or replace function app.retire_withdrawn_id() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  if tg_op = 'INSERT' then
    -- After the insert, which has waited for a withdrawal that was under way.
    if exists (select from public.withdrawn_ids where id = new.id) then raise exception 'Заявка уже отозвана'; end if;
  elsif old.coach_id <> auth.uid() then
    insert into public.withdrawn_ids (id, coach_id) values (old.id, old.coach_id) on conflict do nothing;
  end if;
  return null;
end $$;

create or replace trigger retire_withdrawn_id after insert or delete on public.payment_claims
for each row execute function app.retire_withdrawn_id();
create or replace trigger retire_withdrawn_id after insert or delete on public.package_purchases
for each row execute function app.retire_withdrawn_id();

-- A debt that is forgiven, a refund and the rest of a divided payment have the id of what they close, with other last
-- digits. The payment that is made from a client's claim has the claim's own.
--
-- Without a match, which is the rule here and in `refuse_foreign_parts`, only an index is quick. The planner counts on an
-- early match, and would read the whole table for every new row.
create or replace function app.closes_foreign_row(p_payment uuid, p_coach uuid) returns boolean
language plpgsql stable set search_path = '' set enable_seqscan = off as $$
declare
  v_start text := left(p_payment::text, 28);
  v_first uuid := v_start || '00000000';
  v_last uuid := v_start || 'ffffffff';
begin
  return exists (select from public.active_contracts where id between v_first and v_last and coach_id <> p_coach)
    or exists (select from public.clients where id between v_first and v_last and coach_id <> p_coach)
    or exists (select from public.payments where id between v_first and v_last and coach_id <> p_coach)
    or exists (select from public.payment_claims where id between v_first and v_last and coach_id <> p_coach);
end $$;

-- An exercise that comes back to a workout for a mark has the mark's id with another last digit.
create or replace function app.id_beside(p_id uuid) returns uuid
language sql immutable set search_path = '' as $$
  select (left(p_id::text, 35) || translate(right(p_id::text, 1), '0123456789abcdef', '1032547698badcfe'))::uuid
$$;

create index if not exists deleted_sessions_by_id on public.deleted_sessions (id);
create index if not exists deleted_sessions_by_exercise on public.deleted_sessions
  using gin (executions jsonb_path_ops) with (fastupdate = off);
create index if not exists deleted_programs_by_id on public.deleted_programs (id);

-- Some rows take the id of another row, or come back under their own after they were deleted. A client knows these ids:
-- with a second account as a coach he could take them first. Tables whose ids are computed from such an id have the
-- coach in their key instead.
create or replace function app.refuse_foreign_id() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  if (case tg_table_name
    when 'sessions' then exists (select from public.booking_requests where id = new.id and coach_id <> new.coach_id)
      or exists (select from public.deleted_sessions where id = new.id and coach_id <> new.coach_id)
    when 'programs' then exists (select from public.deleted_programs where id = new.id and coach_id <> new.coach_id)
    when 'payments' then app.closes_foreign_row(new.id, new.coach_id)
    -- The package that is made of a card's old balance has the card's id.
    when 'active_contracts' then app.closes_foreign_row(new.id, new.coach_id)
    -- The account outlasts a reset and a merge, and waits for the backup to bring its card back.
    when 'clients' then exists (select from public.client_accounts where client_id = new.id and coach_id <> new.coach_id)
      or exists (select from public.merged_rows where client_id = new.id and coach_id <> new.coach_id)
      or app.closes_foreign_row(new.id, new.coach_id)
    -- By these, too, an id could be held back from another coach.
    when 'payment_claims' then app.closes_foreign_row(new.id, new.coach_id)
    when 'booking_requests' then exists (select from public.deleted_sessions where id = new.id and coach_id <> new.coach_id)
  end) then
    raise exception 'Нет доступа' using errcode = '42501';
  end if;
  return new;
end $$;

do $$
declare
  v_table text;
begin
  foreach v_table in array array['sessions', 'programs', 'payments', 'active_contracts', 'clients', 'payment_claims',
    'booking_requests'
  ] loop
    execute format('create or replace trigger refuse_foreign_id before insert or update of id on public.%I
      for each row execute function app.refuse_foreign_id()', v_table);
  end loop;
end $$;

-- The same for what a workout is made of, which comes in hundreds. The marks of deleted sessions are not looked for: that
-- would cost every new mark, and without one of them the session still comes back.
create or replace function app.refuse_foreign_parts() returns trigger
language plpgsql security definer set search_path = '' set enable_seqscan = off as $$
begin
  if (case tg_table_name
    when 'workout_sets' then
      exists (select from written w join public.exercise_executions e on e.id = app.id_beside(w.id) and e.coach_id <> w.coach_id)
    else
      exists (select from written w join public.workout_sets s on s.id = app.id_beside(w.id) and s.coach_id <> w.coach_id)
      or exists (
        select from written w join public.deleted_sessions d
          on d.executions @> jsonb_build_array(jsonb_build_object('id', w.id)) and d.coach_id <> w.coach_id)
  end) then
    raise exception 'Нет доступа' using errcode = '42501';
  end if;
  return null;
end $$;

do $$
declare
  v_table text;
  v_event text;
begin
  foreach v_table in array array['exercise_executions', 'workout_sets'] loop
    foreach v_event in array array['insert', 'update'] loop
      execute format('create or replace trigger refuse_foreign_%2$s after %2$s on public.%1$I referencing new table as written
        for each statement execute function app.refuse_foreign_parts()', v_table, v_event);
    end loop;
  end loop;
end $$;
