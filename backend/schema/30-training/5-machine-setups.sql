-- How a machine is set for a client ("seat 4"). Coach and client both write it.

call deploy.define_table('client_exercise_setups', $$
  coach_id uuid not null references coaches on delete cascade,
  client_id uuid not null,
  exercise_id uuid not null,
  setup text,
  updated_at timestamptz not null default now(),
  updated_by text,  -- coach | client
  constraint pkey primary key (client_id, exercise_id),
  constraint card foreign key (coach_id, client_id) references clients (coach_id, id) on delete cascade
$$);
create index if not exists client_exercise_setups_by_coach on public.client_exercise_setups (coach_id);
call deploy.row_rules('client_exercise_setups', reads => '{coach}', writes => '{coach}');
create or replace trigger skip_orphan before insert on public.client_exercise_setups
for each row execute function app.skip_orphan('client_id');

create or replace function app.keep_stored_row() returns trigger
language plpgsql set search_path = '' as $$
begin
  return old;
end $$;

-- The coach's app may resend what it loaded in the morning; the client's change at noon stays.
create or replace trigger keep_newer before update on public.client_exercise_setups
for each row when (new.updated_at < old.updated_at) execute function app.keep_stored_row();

create or replace function public.list_my_exercise_setups()
returns table (exercise_id uuid, setup text, updated_at timestamptz)
language sql stable security definer set search_path = '' as $$
  select exercise_id, setup, updated_at from public.client_exercise_setups
  where client_id = (select app.my_client_id())
  order by exercise_id
$$;

create or replace function public.set_my_exercise_setup(p_exercise_id uuid, p_setup text) returns void
language plpgsql security definer set search_path = '' as $$
declare
  v_card public.clients := app.require_card();
begin
  if length(p_setup) > 200 then raise exception 'Настройка длиннее 200 знаков'; end if;
  insert into public.client_exercise_setups as stored (coach_id, client_id, exercise_id, setup, updated_by)
  values (v_card.coach_id, v_card.id, p_exercise_id, coalesce(p_setup, ''), 'client')
  on conflict (client_id, exercise_id) do update set
    setup = excluded.setup, updated_by = 'client',
    -- The stored time comes from the coach's phone, whose clock may be ahead.
    updated_at = greatest(now(), stored.updated_at + interval '1 millisecond');
  -- No poll of the coach's pages asks for setups: like a save of another page, it makes them load.
  insert into public.page_saves (coach_id, page, saves) values (v_card.coach_id, '', 1);
end $$;
