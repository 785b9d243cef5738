-- How a device saves what has changed in a row, and leaves the rest of it to the coach's other devices.

-- When the coach typed the values that now stand in a row, by column, in milliseconds of the epoch.
call deploy.define_table('typing_times', $$
  coach_id uuid not null references coaches on delete cascade,
  table_name text not null,
  row_key text not null,
  times jsonb not null,
  constraint pkey primary key (coach_id, table_name, row_key)
$$);
call deploy.row_rules('typing_times', '{coach}', '{coach}');

create or replace function app.key_columns(p_table text) returns text[]
language sql stable set search_path = '' as $$
  select array_agg(a.attname::text)
  from pg_catalog.pg_index i join pg_catalog.pg_attribute a on a.attrelid = i.indrelid and a.attnum = any (i.indkey)
  where i.indrelid = format('public.%I', p_table)::regclass and i.indisprimary
$$;

create or replace function app.row_key(p_row jsonb, p_columns text[]) returns text
language sql immutable set search_path = '' as $$
  select string_agg(p_row ->> name, ' ' order by name) from unnest(p_columns) as name
$$;

-- A clock that is wrong still tells how long ago something was typed.
create or replace function app.clock_error(p_now numeric) returns numeric
language sql stable set search_path = '' as $$
  select case when abs(clock - p_now) > 60000 then clock - p_now else 0 end
  from floor(extract(epoch from now()) * 1000) as clock
$$;

-- Two clocks that are right, and the way of a request, make less than a minute's difference.
create or replace function app.is_typed_later(p_time numeric, p_than numeric) returns boolean
language sql immutable set search_path = '' as $$ select p_time > p_than + 60000 $$;

-- A list with some of its words put in or taken out, as the row tells in columns such as "enabled_clauses:no_show".
create or replace function app.with_words(p_list jsonb, p_column text, p_row jsonb) returns jsonb
language sql immutable set search_path = '' as $$
  with switched as (
    select split_part(key, ':', 2) as word, value = 'true' as is_on from jsonb_each(p_row) where key like p_column || ':%'
  )
  select coalesce(jsonb_agg(word order by place), '[]')
  from (
    select word, place from jsonb_array_elements_text(p_list) with ordinality as kept (word, place)
    where word not in (select word from switched)
    union all select word, null from switched where is_on
  ) as words
$$;

-- Each of the rows names one by its primary key and holds the columns to be changed. Runs under the caller's row rules.
-- For each row, `p_typed` has lists of a time and the columns that were typed then, of which the first decides for all:
-- where another device has typed that one later, they stay as they are. `p_now` is the time on the caller's clock.
-- Gives two lists of places in the list of rows, from 0: `gone`, those that do not exist, and `overtaken`, those of
-- which something else has stayed. An application that sends no times expects the first list alone.
drop function if exists public.update_rows(text, jsonb);
create or replace function public.update_rows(p_table text, p_rows jsonb, p_typed jsonb default null, p_now numeric default null)
returns jsonb
language plpgsql set search_path = '' as $$
declare
  v_key text[] := app.key_columns(p_table);
  v_same text := (select string_agg(format('t.%1$I = s.%1$I', name), ' and ') from unnest(v_key) as name);
  v_clock numeric := floor(extract(epoch from now()) * 1000);
  v_error numeric := app.clock_error(p_now);
  v record;
  v_stored jsonb;
  v_sent jsonb;
  v_found bigint[];
  v_gone int[] := '{}';
  v_overtaken int[] := '{}';
begin
  perform app.require_few(p_rows);
  if p_table = 'sessions' then perform public.restore_sessions(p_rows); end if;
  for v in
    select place::int - 1 as place, value, late.names
    from jsonb_array_elements(p_rows) with ordinality as sent (value, place)
    join public.typing_times as known on known.coach_id = auth.uid() and known.table_name = p_table
      and known.row_key = app.row_key(value, v_key)
    cross join lateral (
      select array_agg(name) as names
      from jsonb_array_elements(p_typed -> (place::int - 1)) as parts (typed),
        jsonb_array_elements_text(typed - 0) as names (name)
      where app.is_typed_later((known.times ->> (typed ->> 1))::numeric, (typed ->> 0)::numeric + v_error)
    ) as late
    -- A reward that went into a package is used, whenever that was sold: `app.keep_used_reward` sees to it.
    where late.names is not null and p_table <> 'reward_grants'
  loop
    execute format(
      'select to_jsonb(t), to_jsonb(s) from public.%1$I as t, jsonb_populate_record(null::public.%1$I, $1) as s where %2$s',
      p_table, v_same)
    into v_stored, v_sent using v.value;
    continue when v_stored is null;
    p_rows := jsonb_set(p_rows, array[v.place::text], v.value - v.names);
    if exists (
      select from unnest(v.names) as name cross join split_part(name, ':', 1) as list cross join split_part(name, ':', 2) as word
      where case word when '' then v_stored -> name <> v_sent -> name
        else (v_stored -> list ? word) <> (v.value ->> name)::boolean end
    ) then
      v_overtaken := v_overtaken || v.place;
    end if;
  end loop;

  -- One statement for all rows with the same columns.
  for v in
    select names, jsonb_agg(value order by place) as rows, array_agg(place order by place) as places
    from (select value, ordinality::int - 1 as place, array(select jsonb_object_keys(value) order by 1) as names
          from jsonb_array_elements(p_rows) with ordinality) as sent
    group by names
  loop
    execute format(
      $sql$
        with found as (
          update public.%1$I as t set %2$s from jsonb_populate_recordset(null::public.%1$I, $1) with ordinality as s
          where %3$s returning s.ordinality
        ) select array(table found)
      $sql$, p_table,
      coalesce(
        (select string_agg(distinct format(
            case when name like '%:%' then '%1$I = app.with_words(t.%1$I, %1$L, $1 -> (s.ordinality::int - 1))' else '%1$I = s.%1$I' end,
            split_part(name, ':', 1)), ', ')
          from unnest(v.names) as name where name <> all (v_key)),
        format('%1$I = t.%1$I', v_key[1])),
      v_same)
    into v_found using v.rows;
    v_gone := v_gone || array(
      select place from unnest(v.places) with ordinality as sent (place, n) where n <> all (v_found));
  end loop;
  if p_typed is null then return to_jsonb(v_gone); end if;

  insert into public.typing_times as known (coach_id, table_name, row_key, times)
  select auth.uid(), p_table, app.row_key(value, v_key), jsonb_object_agg(name, least((typed ->> 0)::numeric + v_error, v_clock))
  from jsonb_array_elements(p_rows) with ordinality as sent (value, place),
    jsonb_array_elements(p_typed -> (place::int - 1)) as parts (typed),
        jsonb_array_elements_text(typed - 0) as names (name)
  where value ? name
  group by 3
  order by 3
  on conflict (coach_id, table_name, row_key) do update set times = known.times || excluded.times;
  return jsonb_build_object('gone', v_gone, 'overtaken', v_overtaken);
end $$;

-- Makes rows that may be there by now: another device has used the same key, such as that of a client or a month, or the
-- caller has not heard that an earlier try had succeeded. Of those, only the columns that `p_typed` names are changed, as
-- by `update_rows`. But what the client has recorded and the coach corrects becomes the coach's as a whole.
create or replace function public.make_rows(p_table text, p_rows jsonb, p_typed jsonb, p_now numeric) returns jsonb
language plpgsql set search_path = '' as $$
declare
  v_names text[] := array(select name from jsonb_object_keys(p_rows -> 0) as name where name not like '%:%');
  v_insert text := format(
    'insert into public.%1$I (%2$s) select %2$s from jsonb_populate_recordset(null::public.%1$I, $1) as s',
    p_table, (select string_agg(format('%I', name), ', ') from unnest(v_names) as name));
  v_written int;
begin
  perform app.require_few(p_rows);
  -- Marks may have waited on a phone whose clock runs fast. Older ones come from a backup.
  if p_table = 'workout_sets' and app.clock_error(p_now) < 0 then
    p_rows := (
      select jsonb_agg(
        case when (value ->> 'completed_at')::timestamptz < now() - interval '1 day' then value
        else value || jsonb_build_object('completed_at',
          (value ->> 'completed_at')::timestamptz + app.clock_error(p_now) * interval '1 millisecond') end order by place)
      from jsonb_array_elements(p_rows) with ordinality as sent (value, place));
  end if;
  execute v_insert || ' on conflict do nothing' using p_rows;
  get diagnostics v_written = row_count;
  if v_written < jsonb_array_length(p_rows) then
    if p_table in ('workout_sets', 'exercise_executions') then
      -- A set was done when the client marked it.
      execute format(
        $q$
          update public.%1$I as t set %2$s from jsonb_populate_recordset(null::public.%1$I, $1) as s
          where t.id = s.id and t.recorded_by = 'client' and s.recorded_by = 'coach'
        $q$, p_table,
        (select string_agg(format('%1$I = s.%1$I', name), ', ') from unnest(v_names) as name where name <> 'completed_at'))
      using p_rows;
    end if;
    -- One that is still not to be seen is another account's, and the database refuses to make it twice.
    execute format('%s where not exists (select from public.%I as t where %s)', v_insert, p_table,
      (select string_agg(format('t.%1$I = s.%1$I', name), ' and ') from unnest(app.key_columns(p_table)) as name))
    using p_rows;
  end if;
  -- Mostly they are new, and nothing was typed over.
  if p_typed <@ '[[]]' then return '{"gone": [], "overtaken": []}'; end if;
  return public.update_rows(p_table, (
    select jsonb_agg((
      select jsonb_object_agg(key, column_value) from jsonb_each(value) as cells (key, column_value)
      where key = any (app.key_columns(p_table))
        or exists (select from jsonb_array_elements(p_typed -> (place::int - 1)) as parts (typed) where typed ? key)
    ) order by place)
    from jsonb_array_elements(p_rows) with ordinality as sent (value, place)
  ), p_typed, p_now);
end $$;

-- A weekday's hours are several rows and one value: each of the days has a `weekday`, all its `rules`, and in `at` the
-- time when the coach set them. Gives the places in the list, from 0, of those that another device has set later.
create or replace function public.replace_working_hours(p_days jsonb, p_now numeric) returns int[]
language plpgsql set search_path = '' as $$
declare
  v record;
  v_overtaken int[] := '{}';
begin
  perform app.require(app.is_coach());
  perform app.require_few(p_days);
  for v in
    select ordinality::int - 1 as place, value ->> 'weekday' as weekday, value -> 'rules' as rules,
      least((value ->> 'at')::numeric + app.clock_error(p_now), floor(extract(epoch from now()) * 1000)) as at
    from jsonb_array_elements(p_days) with ordinality
    order by 2
  loop
    -- Another device that is setting the same day waits here.
    insert into public.typing_times as known (coach_id, table_name, row_key, times)
    values (auth.uid(), 'coach_availability', v.weekday, jsonb_build_object('', v.at))
    on conflict (coach_id, table_name, row_key) do update set times = excluded.times
      where not app.is_typed_later((known.times ->> '')::numeric, v.at);
    if found then
      -- One of the rules may come from another day.
      delete from public.coach_availability
      where coach_id = auth.uid()
        and (weekday = v.weekday::int or id in (select (value ->> 'id')::uuid from jsonb_array_elements(v.rules)));
      insert into public.coach_availability
      select * from jsonb_populate_recordset(null::public.coach_availability, v.rules);
    else
      v_overtaken := v_overtaken || v.place;
    end if;
  end loop;
  return v_overtaken;
end $$;

-- What the coach adds to a card, a program or a service counts as typed in it: its time stands there under no name.
create or replace function app.note_addition() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  execute format($q$
    insert into public.typing_times as known (coach_id, table_name, row_key, times)
    select distinct c.id, $1, added.%1$I::text, jsonb_build_object('', floor(extract(epoch from now()) * 1000))
    from added join public.coaches c on c.id = auth.uid()
    where added.%1$I is not null
    order by 3
    on conflict (coach_id, table_name, row_key) do update set times = known.times || excluded.times
  $q$, tg_argv[1]) using tg_argv[0];
  return null;
end $$;

do $$
declare
  v_table text;
  v_whole text;
  v_column text;
begin
  for v_table, v_whole, v_column in values
    ('sessions', 'clients', 'client_id'), ('payments', 'clients', 'client_id'), ('notes', 'clients', 'client_id'),
    ('active_contracts', 'clients', 'client_id'), ('active_contracts', 'clients', 'pair_client_id'),
    ('body_measurements', 'clients', 'client_id'), ('body_composition_analyses', 'clients', 'client_id'),
    ('program_days', 'programs', 'program_id'), ('program_day_exercises', 'program_days', 'day_id'),
    ('client_program_assignments', 'programs', 'program_id'),
    ('service_variants', 'services', 'service_id')
  loop
    execute format($t$
      create or replace trigger note_addition_by_%3$s after insert on public.%1$I referencing new table as added
      for each statement execute function app.note_addition(%2$L, %3$L)
    $t$, v_table, v_whole, v_column);
  end loop;
end $$;

-- When the coach last typed anything in these rows, or in what goes when they are deleted.
create or replace function app.last_typed(p_table text, p_keys text[]) returns numeric
language plpgsql stable set search_path = '' as $$
declare
  v_latest numeric := (
    select max(value::numeric) from public.typing_times cross join jsonb_each_text(times)
    where coach_id = auth.uid() and table_name = p_table and row_key = any (p_keys));
  v_part text;
  v_condition text;
  v_keys text[];
begin
  for v_part, v_condition in
    select part, condition from (values
      ('clients', 'sessions', 'client_id = any ($1)'),
      ('clients', 'payments', 'client_id = any ($1)'),
      ('clients', 'notes', 'client_id = any ($1)'),
      -- A package that has run out is closed by whichever device comes first.
      ('clients', 'active_contracts', $c$(client_id = any ($1) or pair_client_id = any ($1)) and status <> 'completed'$c$),
      ('sessions', 'exercise_executions', 'session_id = any ($1)'),
      ('sessions', 'workout_sets', 'session_id = any ($1)'),
      ('programs', 'program_days', 'program_id = any ($1)'),
      ('program_days', 'program_day_exercises', 'day_id = any ($1)'),
      ('services', 'service_variants', 'service_id = any ($1)')
    ) as parts (whole, part, condition)
    where whole = p_table
  loop
    execute format('select array_agg(id::text) from public.%I where %s', v_part, v_condition) into v_keys using p_keys::uuid[];
    if v_keys is not null then v_latest := greatest(v_latest, app.last_typed(v_part, v_keys)); end if;
  end loop;
  return v_latest;
end $$;

-- Typed work beats a deletion that was made before it and has waited on another device. Each of them has a `table`, a
-- `row` with its primary key, and in `at` its time. Gives the places in the list, from 0, of those that come too late.
create or replace function public.overtaken_deletions(p_deletions jsonb, p_now numeric) returns int[]
language plpgsql stable set search_path = '' as $$
declare
  v record;
  v_key text[];
  v_is_there boolean;
  v_overtaken int[] := '{}';
begin
  perform app.require(app.is_coach());
  perform app.require_few(p_deletions);
  for v in
    select ordinality::int - 1 as place, value ->> 'table' as name, value -> 'row' as row, (value ->> 'at')::numeric as at
    from jsonb_array_elements(p_deletions) with ordinality
  loop
    v_key := app.key_columns(v.name);
    continue when app.is_typed_later(app.last_typed(v.name, array[app.row_key(v.row, v_key)]), v.at + app.clock_error(p_now)) is not true;
    execute format(
      $q$
        select exists (
          select from public.%1$I as t, jsonb_populate_record(null::public.%1$I, $1) as s
          where %2$s and to_jsonb(t) ->> 'status' is distinct from 'deleted')
      $q$, v.name, (select string_agg(format('t.%1$I = s.%1$I', name), ' and ') from unnest(v_key) as name))
    into v_is_there using v.row;
    if v_is_there then v_overtaken := v_overtaken || v.place; end if;
  end loop;
  return v_overtaken;
end $$;

-- How often each page of the coach's application has changed his document. One that has written nothing for a day is
-- counted under no name, and so is what a client hands over.
call deploy.define_table('page_saves', $$
  coach_id uuid not null references coaches on delete cascade,
  page text not null,
  saves bigint not null,
  saved_at timestamptz not null default now()
$$);
create index if not exists page_saves_by_coach on public.page_saves (coach_id);
call deploy.row_rules('page_saves', '{coach}');
create or replace trigger bound_row after insert or update on public.page_saves
for each row when (new.coach_id <> auth.uid()) execute function app.bound_row();

create or replace function app.calling_page() returns text
language sql stable set search_path = '' as $$
  select coalesce(nullif(current_setting('request.headers', true), '')::jsonb ->> 'x-client-info', '')
$$;

-- Once for each transaction. Waits for no other: one that is at work on the same page leaves a second row.
create or replace function app.note_save() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  v_page text := app.calling_page();
begin
  if current_setting('kestrova.save_noted', true) = 'on' then return null; end if;
  perform set_config('kestrova.save_noted', 'on', true);
  with earlier as (
    delete from public.page_saves where ctid = any (array(
      select ctid from public.page_saves
      where coach_id = auth.uid() and (page = v_page or saved_at < now() - interval '1 day')
      for update skip locked))
    returning page, saves
  )
  insert into public.page_saves (coach_id, page, saves)
  select id, case page when v_page then page else '' end, sum(saves)
  from public.coaches, (table earlier union all select v_page, 1) as counted
  where id = auth.uid()
  group by 1, 2;
  return null;
end $$;

do $$
declare
  v_table text;
begin
  for v_table in select name from app.document_tables() loop
    execute format($t$
      create or replace trigger note_save after insert or delete on public.%1$I for each row
      when (current_setting('kestrova.save_noted', true) is distinct from 'on') execute function app.note_save();
      create or replace trigger note_changing_save after update on public.%1$I for each row
      when (current_setting('kestrova.save_noted', true) is distinct from 'on' and old *<> new) execute function app.note_save()
    $t$, v_table);
  end loop;
end $$;

-- Tells a page whether its document has been replaced as a whole, whether what it reads now would be half of one, and
-- how often the coach's other pages have changed it.
create or replace function public.document_mark() returns jsonb
language sql stable set search_path = '' as $$
  select jsonb_build_object('resets', resets, 'longSaves', long_saves, 'isSaving', coalesce(long_save_until > now(), false),
    'othersSaves', (
      select coalesce(sum(saves), 0) from public.page_saves
      where coach_id = auth.uid() and page <> (select app.calling_page())))
  from public.coaches where id = auth.uid()
$$;

-- Called as a long save begins and as it ends. One that is broken off holds up the other devices for two minutes.
create or replace function public.mark_long_save(p_running boolean) returns jsonb
language plpgsql security definer set search_path = '' as $$
begin
  perform app.require(app.is_coach());
  update public.coaches
  set long_saves = long_saves + 1, long_save_until = case when p_running then now() + interval '2 minutes' end
  where id = auth.uid();
  return public.document_mark();
end $$;
