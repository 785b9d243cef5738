-- The two statements in which all later files describe their tables and row rules. Both compare the
-- description with what stands in the database, so running the files again is the whole upgrade.

create schema if not exists deploy;
revoke all on schema deploy from public;

-- Helpers of rules, triggers and procedures. REST does not serve this schema.
create schema if not exists app;
revoke all on schema app from public;
grant usage on schema app to authenticated, service_role;

-- Locks every table and view, at once or not at all, so that the files can run while people are at work. Locked one by
-- one they would end in a deadlock with a request that holds one table and waits for another. PostgreSQL looks for that
-- only after a second: an attempt gives up long before, and lets everybody through until the next.
create or replace procedure deploy.lock_everything()
language plpgsql set lock_timeout = '100ms' as $$
declare
  v_relation regclass;
begin
  loop
    begin
      for v_relation in
        select oid from pg_class
        where (relnamespace::regnamespace::text in ('public', 'app') and relkind in ('r', 'v')
            or oid in ('auth.users'::regclass, 'storage.objects'::regclass))
          and has_table_privilege(oid, 'update, delete, truncate')
        order by oid
      loop
        execute format('lock table %s', v_relation);
      end loop;
      return;
    exception when lock_not_available then
      raise notice '% is in use: trying again', v_relation;
    end;
    perform pg_sleep(0.5);
  end loop;
end $$;

call deploy.lock_everything();

-- Takes the body of a `create table`; a comma at the end of a line separates its definitions.
-- A missing column is added; one that exists is never touched. A definition that begins with
-- `constraint <name>` is added when missing, replaced when its text changed (the text is kept as the
-- constraint's comment), and dropped when it is no longer listed.
create or replace procedure deploy.define_table(p_table text, p_body text)
language plpgsql set search_path = public, pg_temp as $$
declare
  v_table regclass;
  v_definition text;
  v_name text;
  v_constraints jsonb := '{}';
  v_changes text[] := '{}';
  v_added text[] := '{}';
begin
  if to_regclass(format('public.%I', p_table)) is null then
    execute format('create table public.%I ()', p_table);
    -- A hosted project opens every new table to everybody.
    execute format('revoke all on public.%I from public, anon, authenticated', p_table);
    execute format('grant all on public.%I to service_role', p_table);
    execute format('alter table public.%I enable row level security', p_table);
  end if;
  v_table := format('public.%I', p_table)::regclass;

  foreach v_definition in array regexp_split_to_array(regexp_replace(p_body, '--[^\n]*', '', 'g'), ',\s*\n') loop
    v_definition := btrim(regexp_replace(v_definition, '\s+', ' ', 'g'));
    v_name := split_part(v_definition, ' ', 1);
    if v_name = 'constraint' then
      v_constraints := v_constraints || jsonb_build_object(
        p_table || '_' || split_part(v_definition, ' ', 2), regexp_replace(v_definition, '^\S+ \S+ ', ''));
    elsif not exists (select from pg_attribute where attrelid = v_table and attname = v_name::name) then
      v_changes := v_changes || ('add column ' || v_definition);
    end if;
  end loop;

  v_changes := v_changes || array(
    select format('drop constraint %I', c.conname)
    from pg_constraint c
    join pg_description d on d.classoid = 'pg_constraint'::regclass and d.objoid = c.oid
    where c.conrelid = v_table and d.description is distinct from v_constraints ->> c.conname::text);

  for v_name, v_definition in select key, value from jsonb_each_text(v_constraints) loop
    continue when exists (
      select from pg_constraint c
      where c.conrelid = v_table and c.conname = v_name::name and obj_description(c.oid, 'pg_constraint') = v_definition);
    v_changes := v_changes || format('add constraint %I %s', v_name, v_definition);
    v_added := v_added || v_name;
  end loop;

  if cardinality(v_changes) > 0 then
    execute format('alter table %s %s', v_table, array_to_string(v_changes, ', '));
  end if;
  foreach v_name in array v_added loop
    execute format('comment on constraint %I on %s is %L', v_name, v_table, v_constraints ->> v_name);
  end loop;
end $$;

-- Takes the query of a view of `app`. Requests that wait for a deployment have looked up their functions before, so a view
-- is dropped, with the functions that return its rows, only where a column has moved or gone.
create or replace procedure deploy.define_view(p_view text, p_query text)
language plpgsql set search_path = public, pg_temp as $$
begin
  execute format('create or replace view app.%I as %s', p_view, p_query);
exception when invalid_table_definition then
  execute format('drop view app.%I cascade', p_view);
  execute format('create view app.%I as %s', p_view, p_query);
end $$;

-- For a database in which the table still has its id alone for a key.
create or replace procedure deploy.drop_plain_key(p_table text)
language plpgsql set search_path = public, pg_temp as $$
begin
  execute format('alter table if exists public.%I drop constraint if exists %I', p_table, p_table || '_pkey');
end $$;

-- The four tests that most rules are made of. Each helper stands in a sub-select, so that it runs
-- once for a statement and not once for a row.
--   {coach}      the row belongs to the calling coach
--   {his coach}  the row belongs to the coach of the calling client
--   {his card}   the row is about the calling client
--   {card open}  the calling client is not archived
create or replace function deploy.expand_rule(p_rule text) returns text
language sql immutable set search_path = '' as $$
  select replace(replace(replace(replace(p_rule,
    '{coach}', '(coach_id = (select auth.uid()))'),
    '{his card}', '({his coach} and client_id = (select app.my_client_id()))'),
    '{his coach}', '(coach_id = (select app.my_coach_id()))'),
    '{card open}', '(select app.my_card_open())')
$$;

-- Says everything that signed-in users may do with a table: whatever was granted before is taken
-- back, and a command without a rule is refused. `writes` stands for the three writing commands
-- that have no rule of their own; `updates_to` tests the changed row when that test differs.
create or replace procedure deploy.row_rules(
  p_table text,
  reads text default null, writes text default null,
  inserts text default null, updates text default null, updates_to text default null, deletes text default null,
  read_columns text default null, insert_columns text default null, update_columns text default null
) language plpgsql set search_path = public, pg_temp as $$
declare
  v_table regclass := format('public.%I', p_table)::regclass;
  v_policy name;
  v record;
begin
  execute format('revoke all on %s from public, anon, authenticated', v_table);
  for v_policy in select polname from pg_policy where polrelid = v_table loop
    execute format('drop policy %I on %s', v_policy, v_table);
  end loop;

  for v in
    select * from (values
      ('select', reads, null, read_columns),
      ('insert', null, coalesce(inserts, writes), insert_columns),
      ('update', coalesce(updates, writes), updates_to, update_columns),
      ('delete', coalesce(deletes, writes), null, null)
    ) as rules (command, old_row, new_row, columns)
    where coalesce(old_row, new_row) is not null
  loop
    execute format('grant %s %s on %s to authenticated', v.command, '(' || v.columns || ')', v_table);
    execute format('create policy %I on %s for %s to authenticated %s %s',
      p_table || '_' || v.command, v_table, v.command,
      'using (' || deploy.expand_rule(v.old_row) || ')', 'with check (' || deploy.expand_rule(v.new_row) || ')');
  end loop;
end $$;
