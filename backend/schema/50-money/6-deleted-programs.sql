-- A device that has not heard of it deletes nothing that a client has. Both procedures give the ids of what has stayed.

call deploy.define_table('deleted_programs', $$
  coach_id uuid not null references coaches on delete cascade,
  id uuid not null,
  program jsonb not null,  -- as it comes back: not on sale
  days jsonb,
  entries jsonb,
  constraint pkey primary key (coach_id, id)
$$);
call deploy.row_rules('deleted_programs');

-- A program stays, with all its days, when a client has bought it, or when it is still given to one or planned for a
-- session: the caller has ended that before, where he knew of it.
create or replace function public.delete_programs(p_ids uuid[]) returns uuid[]
language plpgsql security definer set search_path = '' as $$
declare
  v_staying uuid[];
begin
  perform app.require(app.is_coach());
  -- Whoever is buying one of them, or planning a session with it, has done so by now, or waits.
  perform from public.programs where coach_id = auth.uid() and id = any (p_ids) order by id for update;
  with gone as (
    delete from public.programs p
    where coach_id = auth.uid() and id = any (p_ids)
      and not exists (select from public.program_purchases where program_id = p.id and status = 'active')
      and not exists (select from public.client_program_assignments where coach_id = p.coach_id and program_id = p.id)
      and not exists (select from public.sessions where coach_id = p.coach_id and program_id = p.id)
    returning *
  )
  insert into public.deleted_programs
  select coach_id, id, to_jsonb(gone) || '{"on_sale": false}',
    (select jsonb_agg(d) from public.program_days d where d.program_id = gone.id),
    (select jsonb_agg(e) from public.program_days d join public.program_day_exercises e on e.day_id = d.id
     where d.program_id = gone.id)
  from gone
  on conflict (coach_id, id) do update set program = excluded.program, days = excluded.days, entries = excluded.entries;
  with staying as (
    update public.programs set on_sale = false where coach_id = auth.uid() and id = any (p_ids) returning id
  )
  select array(table staying) into v_staying;
  return v_staying;
end $$;

-- A session names its program by no constraint. One that is planned with a program which another device has deleted
-- meanwhile brings that back.
drop function if exists app.revive_program() cascade;
create or replace function app.revive_programs() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  v_coaches uuid[] := array(select distinct coach_id from written);
  v_ids uuid[];
  v_was public.deleted_programs;
begin
  if tg_op = 'INSERT' then
    v_ids := array(select program_id from written);
  else
    v_ids := array(select w.program_id from written w join old_rows o using (id) where w.program_id is distinct from o.program_id);
  end if;
  -- Whoever is deleting one of them has done so by now, or waits.
  perform from public.programs where coach_id = any (v_coaches) and id = any (v_ids) order by id for key share;
  for v_was in
    delete from public.deleted_programs where coach_id = any (v_coaches) and id = any (v_ids) returning *
  loop
    insert into public.programs select * from jsonb_populate_record(null::public.programs, v_was.program) on conflict do nothing;
    -- By now another coach may have a program of this id.
    continue when not found;
    insert into public.program_days
    select * from jsonb_populate_recordset(null::public.program_days, v_was.days) on conflict do nothing;
    insert into public.program_day_exercises
    select * from jsonb_populate_recordset(null::public.program_day_exercises, v_was.entries) on conflict do nothing;
  end loop;
  return null;
end $$;

create or replace trigger revive_programs_on_insert after insert on public.sessions referencing new table as written
for each statement execute function app.revive_programs();
create or replace trigger revive_programs_on_update after update on public.sessions
referencing old table as old_rows new table as written
for each statement execute function app.revive_programs();

-- Without its last day nothing would be left of a program that a client has bought.
create or replace function public.delete_program_days(p_ids uuid[]) returns uuid[]
language plpgsql security definer set search_path = '' as $$
begin
  perform app.require(app.is_coach());
  perform from public.programs
  where coach_id = auth.uid() and id in (select program_id from public.program_days where id = any (p_ids))
  order by id for update;
  delete from public.program_days d using public.programs p
  where p.coach_id = auth.uid() and p.id = d.program_id and d.id = any (p_ids) and (
    exists (select from public.program_days where program_id = p.id and id <> all (p_ids))
    or not exists (select from public.program_purchases where program_id = p.id and status = 'active'));
  return array(
    select d.id from public.program_days d join public.programs p on p.id = d.program_id
    where p.coach_id = auth.uid() and d.id = any (p_ids));
end $$;
