-- A device that has not heard of it deletes nothing that a client has. Both procedures give the ids of what has stayed.

-- A program stays, with all its days, when a client has bought it, or when it is still given to one or planned for a
-- session: the caller has ended that before, where he knew of it.
create or replace function public.delete_programs(p_ids uuid[]) returns uuid[]
language plpgsql security definer set search_path = '' as $$
declare
  v_staying uuid[];
begin
  perform app.require(app.is_coach());
  -- Whoever is buying one of them has done so by now, or waits.
  perform from public.programs where coach_id = auth.uid() and id = any (p_ids) order by id for update;
  delete from public.programs p
  where coach_id = auth.uid() and id = any (p_ids)
    and not exists (select from public.program_purchases where program_id = p.id and status = 'active')
    and not exists (select from public.client_program_assignments where coach_id = p.coach_id and program_id = p.id)
    and not exists (select from public.sessions where coach_id = p.coach_id and program_id = p.id);
  with staying as (
    update public.programs set on_sale = false where coach_id = auth.uid() and id = any (p_ids) returning id
  )
  select array(table staying) into v_staying;
  return v_staying;
end $$;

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
