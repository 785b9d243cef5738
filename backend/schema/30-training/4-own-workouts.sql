-- Workouts without the other side: the coach's own, and those that a client does by himself.

call deploy.define_table('coach_workouts', $$
  id uuid primary key,
  coach_id uuid not null references coaches on delete cascade,
  date date not null,
  time text not null,
  duration_min numeric,
  status text,            -- planned | done | cancelled
  content jsonb not null  -- names the row's id once more; a mismatch fails the coach's whole load
$$);
create index if not exists coach_workouts_by_date on public.coach_workouts (coach_id, date);
call deploy.row_rules('coach_workouts', reads => '{coach}', writes => '{coach}');

call deploy.define_table('coach_workout_settings', $$
  coach_id uuid primary key references coaches on delete cascade,
  content jsonb not null
$$);
call deploy.row_rules('coach_workout_settings', reads => '{coach}', writes => '{coach}');

call deploy.define_table('client_workouts', $$
  id uuid primary key,
  coach_id uuid not null references coaches on delete cascade,
  client_id uuid not null,
  date date not null,
  exercises jsonb not null default '[]',
  program_id uuid,
  day_id uuid,
  started_at timestamptz,
  completed_at timestamptz,
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now(),
  constraint size check (case when jsonb_typeof(exercises) = 'array'
    then jsonb_array_length(exercises) <= 40 and octet_length(exercises::text) <= 200000 else false end),
  constraint card foreign key (coach_id, client_id) references clients (coach_id, id) on delete cascade
$$);
create index if not exists client_workouts_by_card on public.client_workouts (coach_id, client_id, date);

-- A program that he bought is his to train by, whatever the coach's switch says.
create or replace function app.may_train_alone(p_program uuid) returns boolean
language plpgsql stable security definer set search_path = '' as $$
declare
  v_card public.clients := app.my_card();
begin
  return v_card.status <> 'archived' and (v_card.self_workouts is true or exists (
    select from public.program_purchases where client_id = v_card.id and program_id = p_program and status = 'active'));
end $$;

call deploy.row_rules('client_workouts',
  reads => '{coach} or {his card}',
  inserts => '{his card} and app.may_train_alone(program_id)',
  updates => '{coach} or {his card}',
  updates_to => '{coach} or ({his card} and app.may_train_alone(program_id))',
  deletes => '{his card}');

create or replace function app.stamp_update() returns trigger
language plpgsql set search_path = '' as $$
begin
  new.updated_at := now();
  return new;
end $$;

create or replace trigger stamp_update before insert or update on public.client_workouts
for each row when (current_user = 'authenticated') execute function app.stamp_update();

create or replace function public.my_self_workouts_enabled() returns boolean
language sql stable security definer set search_path = '' as $$
  select coalesce(app.may_train_alone(null), false)
$$;
