-- Clock, codes and refusals that every trade uses.

-- Dates that the server makes itself are Moscow dates.
create or replace function app.local_date(p_instant timestamptz) returns date
language sql stable set search_path = '' as $$
  select (p_instant at time zone 'Europe/Moscow')::date
$$;

create or replace function app.today() returns date
language sql stable set search_path = '' as $$
  select app.local_date(now())
$$;

-- Times of day are stored as unchecked text: what is not HH:MM gives null, not an error.
create or replace function app.minutes_of(p_time text) returns int
language sql immutable set search_path = '' as $$
  select case when p_time ~ '^[0-9]{2}:[0-9]{2}' then substr(p_time, 1, 2)::int * 60 + substr(p_time, 4, 2)::int end
$$;

create or replace function app.starts_at(p_date date, p_time text) returns timestamptz
language sql stable set search_path = '' as $$
  select (p_date + make_interval(mins => app.minutes_of(p_time))) at time zone 'Europe/Moscow'
$$;

-- Ten characters that cannot be mistaken for each other when read aloud.
create or replace function app.new_code() returns text
language sql volatile set search_path = '' as $$
  select string_agg(substr('0123456789ABCDEFGHJKMNPQRSTVWXYZ', get_byte(random.bytes, i) % 32 + 1, 1), '' order by i)
  from sha256(uuid_send(gen_random_uuid())) as random (bytes), generate_series(0, 9) as i
$$;

create or replace function app.first_word(p_name text) returns text
language sql immutable set search_path = '' as $$
  select substring(p_name from '\S+')
$$;

-- Answers 403 unless the condition is true; null refuses too.
create or replace function app.require(p_allowed boolean) returns void
language plpgsql stable set search_path = '' as $$
begin
  if auth.uid() is null or p_allowed is not true then
    raise exception 'Нет доступа' using errcode = '42501';
  end if;
end $$;

-- What is looked at row by row would keep everybody else waiting. The application sends half of that at most.
create or replace function app.require_few(p_rows jsonb) returns void
language plpgsql immutable set search_path = '' as $$
begin
  if jsonb_array_length(p_rows) > 2500 then raise exception 'Слишком много строк за один раз'; end if;
end $$;

-- True when the path lies inside the folder and no segment of it can lead out again.
create or replace function app.is_path_below(p_path text, p_folder text) returns boolean
language sql immutable set search_path = '' as $$
  select starts_with(p_path, p_folder || '/') and p_path !~ '(^|/)\.{0,2}(/|$)' and p_path !~ '[\\[:cntrl:]]'
$$;

create or replace function app.only_columns(p_row jsonb, p_columns text[]) returns jsonb
language sql immutable set search_path = '' as $$
  select coalesce(jsonb_object_agg(key, value), '{}') from jsonb_each(p_row) where key = any (p_columns)
$$;
