-- How a device saves what has changed in a row, and leaves the rest of it to the coach's other devices.

-- Each of the rows names one by its primary key and holds the columns to be changed. Gives the places in the list, from
-- 0, of those that do not exist. Runs under the caller's row rules.
create or replace function public.update_rows(p_table text, p_rows jsonb) returns int[]
language plpgsql set search_path = '' as $$
declare
  v_key text[] := array(
    select a.attname from pg_catalog.pg_index i join pg_catalog.pg_attribute a on a.attrelid = i.indrelid and a.attnum = any (i.indkey)
    where i.indrelid = format('public.%I', p_table)::regclass and i.indisprimary);
  v_same text := (select string_agg(format('t.%1$I = s.%1$I', name), ' and ') from unnest(v_key) as name);
  v_changes text;
  v_count int;
  v_gone int[] := '{}';
  v record;
begin
  for v in select value as row, ordinality::int - 1 as place from jsonb_array_elements(p_rows) with ordinality loop
    select string_agg(format('%1$I = s.%1$I', name), ', ') into v_changes
    from jsonb_object_keys(v.row) as name where name <> all (v_key);
    execute format('update public.%1$I as t set %2$s from jsonb_populate_record(null::public.%1$I, $1) as s where %3$s',
      p_table, v_changes, v_same) using v.row;
    get diagnostics v_count = row_count;
    if v_count = 0 then v_gone := v_gone || v.place; end if;
  end loop;
  return v_gone;
end $$;
