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
  v record;
  v_found bigint[];
  v_gone int[] := '{}';
begin
  if p_table = 'sessions' then perform public.restore_sessions(p_rows); end if;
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
        (select string_agg(format('%1$I = s.%1$I', name), ', ') from unnest(v.names) as name where name <> all (v_key)),
        format('%1$I = t.%1$I', v_key[1])),
      v_same)
    into v_found using v.rows;
    v_gone := v_gone || array(
      select place from unnest(v.places) with ordinality as sent (place, n) where n <> all (v_found));
  end loop;
  return v_gone;
end $$;

-- Tells a device whether its document has been replaced as a whole, and whether what it reads now would be half of one.
create or replace function public.document_mark() returns jsonb
language sql stable set search_path = '' as $$
  select jsonb_build_object('resets', resets, 'longSaves', long_saves, 'isSaving', coalesce(long_save_until > now(), false))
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
