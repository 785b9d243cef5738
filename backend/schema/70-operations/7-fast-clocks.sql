-- A phone whose clock runs fast writes nothing into the future. There its question would stand under the answer, for
-- everybody, and one mark would make a workout hours long. Whatever lies in the past stays as it was sent.

create or replace function app.create_now() returns trigger
language plpgsql set search_path = '' as $$
begin
  new.created_at := now();
  return new;
end $$;

do $$
declare
  v_table text;
begin
  foreach v_table in array array['workout_messages', 'booking_requests', 'payment_claims'] loop
    execute format('create or replace trigger create_now before insert on public.%I
      for each row when (new.created_at > now()) execute function app.create_now()', v_table);
  end loop;
end $$;

-- Marks that had to wait for a connection arrive together: the last is of now, and the others keep their distance from it.
create or replace function app.set_marks_back() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  if exists (select from marked where completed_at > now()) then
    update public.workout_sets as s set completed_at = s.completed_at - ahead
    from (select id, max(completed_at) over (partition by session_id) - now() as ahead from marked) as late
    where s.id = late.id and ahead > interval '0';
  end if;
  return null;
end $$;

create or replace trigger set_marks_back after insert on public.workout_sets referencing new table as marked
for each statement execute function app.set_marks_back();

-- The phone that changes a mark may still have the time that it first sent.
create or replace function app.keep_mark_time() returns trigger
language plpgsql set search_path = '' as $$
begin
  new.completed_at := least(old.completed_at, now());
  return new;
end $$;

create or replace trigger keep_mark_time before update on public.workout_sets
for each row when (new.completed_at > now()) execute function app.keep_mark_time();
