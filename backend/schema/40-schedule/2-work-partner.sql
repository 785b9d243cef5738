-- Two coaches who share a gym see when the other is busy. The app reads refusals by their hint.

-- Invitations are rare; one lock for all keeps two of them from crossing.
create or replace function app.lock_partnerships() returns void
language sql set search_path = '' as $$
  select pg_advisory_xact_lock(hashtextextended('kestrova.partners', 0))
$$;

create or replace function public.partner_my_code() returns text
language plpgsql security definer set search_path = '' as $$
begin
  perform app.require(app.is_coach());
  update public.coaches set partner_code = app.new_code() where id = auth.uid() and partner_code is null;
  return (select partner_code from public.coaches where id = auth.uid());
end $$;

create or replace function public.partner_status() returns table (
  id uuid, status text, direction text, partner_id uuid, partner_name text, since timestamptz,
  expires_at timestamptz, my_shows_names boolean, partner_shows_names boolean
) language sql stable security definer set search_path = '' as $$
  select s.id, s.status, s.direction, s.partner_id, c.display_name, s.since,
    case when s.status = 'pending' then s.expires_at end, s.shows_names, s.partner_shows_names
  from app.partner_sides s join public.coaches c on c.id = s.partner_id
  where s.coach_id = auth.uid()
$$;

create or replace function public.partner_invite(p_code text) returns void
language plpgsql security definer set search_path = '' as $$
declare
  v_me uuid := auth.uid();
  v_other uuid;
begin
  perform app.require(app.is_coach());
  perform app.lock_partnerships();
  select id into v_other from public.coaches where partner_code = upper(btrim(p_code));
  if not found then raise exception 'Код не найден' using hint = 'code_not_found'; end if;
  if v_other = v_me then raise exception 'Это ваш собственный код' using hint = 'own_code'; end if;
  if exists (select from app.partner_sides where coach_id = v_me) then
    raise exception 'У вас уже есть партнёр или приглашение' using hint = 'me_busy';
  end if;
  if exists (select from app.partner_sides where coach_id = v_other) then
    raise exception 'У этого тренера уже есть партнёр или приглашение' using hint = 'partner_busy';
  end if;

  -- What is left of either of them has expired.
  delete from public.partner_links where inviter_id in (v_me, v_other) or invitee_id in (v_me, v_other);
  insert into public.partner_links (inviter_id, invitee_id, expires_at) values (v_me, v_other, now() + interval '7 days');
end $$;

create or replace function public.partner_respond(p_id uuid, p_accept boolean) returns void
language plpgsql security definer set search_path = '' as $$
declare
  v_link public.partner_links;
begin
  perform app.require(app.is_coach());
  perform app.lock_partnerships();
  select * into v_link from public.partner_links where id = p_id and invitee_id = auth.uid() and status = 'pending';
  if not found then raise exception 'Приглашение не найдено' using hint = 'not_found'; end if;
  if v_link.expires_at <= now() then raise exception 'Срок приглашения истёк' using hint = 'expired'; end if;

  if p_accept then
    update public.partner_links set status = 'active', since = now() where id = p_id;
  else
    delete from public.partner_links where id = p_id;
  end if;
end $$;

create or replace function public.partner_end(p_id uuid) returns void
language plpgsql security definer set search_path = '' as $$
begin
  perform app.require(app.is_coach());
  perform app.lock_partnerships();
  if not exists (
    select from app.partner_sides
    where id = p_id and coach_id = auth.uid() and (status = 'active' or direction = 'outgoing')
  ) then
    raise exception 'Связь не найдена' using hint = 'not_found';
  end if;
  perform app.end_partnership(p_id);
end $$;

-- Shared events that still lie ahead stay in both calendars, from now on as each coach's own.
create or replace function app.end_partnership(p_link uuid) returns void
language sql set search_path = '' as $$
  insert into public.coach_events (id, coach_id, title, date, time, duration_min, created_at, recurrence_group_id)
  select gen_random_uuid(), s.partner_id, e.title, e.date, e.time, e.duration_min, now(), e.recurrence_group_id
  from public.coach_events e join app.partner_sides s on s.id = e.partner_link_id and s.coach_id = e.coach_id
  where e.partner_link_id = p_link and e.date >= app.today();

  delete from public.partner_links where id = p_link;
$$;

create or replace function public.partner_set_show_names(p_show boolean) returns void
language plpgsql security definer set search_path = '' as $$
begin
  perform app.require(app.is_coach());
  update public.partner_links set
    inviter_shows_names = case when inviter_id = auth.uid() then p_show is true else inviter_shows_names end,
    invitee_shows_names = case when invitee_id = auth.uid() then p_show is true else invitee_shows_names end
  where id = (select app.partner_link_id());
  if not found then raise exception 'Связь не найдена' using hint = 'not_found'; end if;
end $$;

-- Without a link the lists are empty and no error: on an error the app would go on showing its
-- stored copy, names included.
create or replace function public.partner_schedule(p_from date, p_to date) returns table (
  kind text, item_date date, start_time text, duration_min numeric, client_name text, title text, shared boolean
) language plpgsql stable security definer set search_path = '' as $$
declare
  v_link app.partner_sides;
begin
  select * into v_link from app.partner_sides where coach_id = auth.uid() and status = 'active';
  if not found then return; end if;
  perform app.check_period(p_from, p_to);

  return query
  select 'session', s.date, s.time, coalesce(s.duration_hours, 1) * 60,
    case when v_link.partner_shows_names then c.name end, null, false
  from public.sessions s join public.clients c on c.id = s.client_id
  where s.coach_id = v_link.partner_id and s.date between p_from and p_to and s.status in ('planned', 'done')
  union all
  select 'session', w.date, w.time, w.duration_min, null, null, false
  from public.coach_workouts w
  where w.coach_id = v_link.partner_id and w.date between p_from and p_to and w.status is distinct from 'cancelled'
  union all
  select 'event', e.date, e.time, e.duration_min, null,
    case when e.partner_link_id = v_link.id then e.title end, (e.partner_link_id = v_link.id) is true
  from public.coach_events e
  where e.coach_id = v_link.partner_id and e.date between p_from and p_to
  union all
  select 'leave', d.day, null, null, null, null, false
  from app.leave_days(v_link.partner_id, p_from, p_to) as d (day)
  order by 2, 3, 1, 5;
end $$;

create or replace function public.partner_hours() returns table (weekday int, start_time text, end_time text)
language sql stable security definer set search_path = '' as $$
  select weekday, start_time, end_time from public.coach_availability
  where coach_id = (select app.partner_id())
  order by weekday, start_time
$$;
