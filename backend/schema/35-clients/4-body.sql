-- Analyses, tape measurements and goals. Coach and client both add them.

call deploy.define_table('body_composition_analyses', $$
  id uuid primary key,
  coach_id uuid not null references coaches on delete cascade,
  client_id uuid not null,
  measured_on date not null,
  device text,
  lean_right_arm_kg numeric,
  lean_left_arm_kg numeric,
  lean_right_leg_kg numeric,
  lean_left_leg_kg numeric,
  lean_trunk_kg numeric,
  fat_right_arm_kg numeric,
  fat_left_arm_kg numeric,
  fat_right_leg_kg numeric,
  fat_left_leg_kg numeric,
  fat_trunk_kg numeric,
  weight_kg numeric,
  fat_percent numeric,
  muscle_mass_kg numeric,
  water_percent numeric,
  visceral_fat_level numeric,
  bmi numeric,
  bmr_kcal numeric,
  pdf_path text,
  created_at timestamptz,
  added_by text not null default 'coach',  -- coach | client
  source_file_path text,
  source_file_ready boolean,               -- false: not uploaded yet
  coach_seen_at timestamptz,
  stored_at timestamptz,  -- by the server's clock; null in rows from before the column
  constraint card foreign key (coach_id, client_id) references clients (coach_id, id) on delete cascade
$$);
alter table public.body_composition_analyses alter stored_at set default now();
create index if not exists body_composition_analyses_by_card on public.body_composition_analyses (coach_id, client_id);
create or replace trigger skip_orphan before insert on public.body_composition_analyses
for each row execute function app.skip_orphan('client_id', 'typed work');

call deploy.define_table('body_measurements', $$
  id uuid primary key,
  coach_id uuid not null references coaches on delete cascade,
  client_id uuid not null,
  measured_on date not null,
  weight_kg numeric,
  neck_cm numeric,
  chest_cm numeric,
  waist_cm numeric,
  belly_cm numeric,
  hips_cm numeric,
  arm_right_cm numeric,
  arm_left_cm numeric,
  forearm_right_cm numeric,
  forearm_left_cm numeric,
  thigh_right_cm numeric,
  thigh_left_cm numeric,
  calf_right_cm numeric,
  calf_left_cm numeric,
  photo_front_path text,
  photo_side_path text,
  photo_back_path text,
  created_at timestamptz,
  added_by text not null default 'coach',  -- coach | client
  coach_seen_at timestamptz,
  stored_at timestamptz,  -- by the server's clock; null in rows from before the column
  constraint card foreign key (coach_id, client_id) references clients (coach_id, id) on delete cascade
$$);
alter table public.body_measurements alter stored_at set default now();
create index if not exists body_measurements_by_card on public.body_measurements (coach_id, client_id);
create or replace trigger skip_orphan before insert on public.body_measurements
for each row execute function app.skip_orphan('client_id', 'typed work');

-- The coach's app opens and deletes these paths with the coach's rights, so a client may name only
-- files of his own folder.
create or replace function app.are_my_files(variadic p_paths text[]) returns boolean
language sql stable security definer set search_path = '' as $$
  select bool_and(path is null or app.is_path_below(path, format('%s/%s/client', me.coach_id, me.id)))
  from app.my_card() me, unnest(p_paths) path
$$;

call deploy.row_rules('body_composition_analyses',
  reads => '{coach} or {his card}',
  inserts => $$ {coach} or ({his card} and {card open} and added_by = 'client'
    and num_nonnulls(coach_seen_at, source_file_path, source_file_ready) = 0 and app.are_my_files(pdf_path)) $$,
  updates => '{coach}',
  deletes => $$ {coach} or ({his card} and added_by = 'client') $$);

call deploy.row_rules('body_measurements',
  reads => '{coach} or {his card}',
  inserts => $$ {coach} or ({his card} and {card open} and added_by = 'client'
    and coach_seen_at is null and app.are_my_files(photo_front_path, photo_side_path, photo_back_path)) $$,
  updates => '{coach}',
  deletes => $$ {coach} or ({his card} and added_by = 'client') $$);

create or replace function public.delete_client_body_composition_analysis(p_id uuid) returns void
language sql security definer set search_path = '' as $$
  select app.require(app.is_coach());
  delete from public.body_composition_analyses where id = p_id and coach_id = auth.uid() and added_by = 'client';
$$;

create or replace function public.delete_client_body_measurement(p_id uuid) returns void
language sql security definer set search_path = '' as $$
  select app.require(app.is_coach());
  delete from public.body_measurements where id = p_id and coach_id = auth.uid() and added_by = 'client';
$$;

call deploy.define_table('body_composition_goals', $$
  key text primary key,
  coach_id uuid not null references coaches on delete cascade,
  client_id uuid not null,
  metric text not null,  -- the name of a column of the analyses
  value numeric not null,
  updated_at timestamptz,
  constraint key check (key = client_id::text || ':' || metric),
  constraint card foreign key (coach_id, client_id) references clients (coach_id, id) on delete cascade
$$);
create index if not exists body_composition_goals_by_card on public.body_composition_goals (coach_id, client_id);
call deploy.row_rules('body_composition_goals', reads => '{coach} or {his card}', writes => '{coach} or {his card}');

call deploy.define_table('exercise_goals', $$
  key text primary key,
  coach_id uuid not null references coaches on delete cascade,
  client_id uuid not null,
  exercise_id uuid not null,
  metric text not null,  -- weight | reps | assist
  value numeric not null,
  updated_at timestamptz,
  constraint key check (key = client_id::text || ':' || exercise_id::text),
  constraint card foreign key (coach_id, client_id) references clients (coach_id, id) on delete cascade
$$);
create index if not exists exercise_goals_by_card on public.exercise_goals (coach_id, client_id);
call deploy.row_rules('exercise_goals', reads => '{coach} or {his card}', writes => '{coach} or {his card}');

-- A trigger and not a row rule, which would let a delete pass in silence. It binds the coach too.
create or replace function app.freeze_archived_goals() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  perform app.require(not exists (
    select from public.clients where id in (old.client_id, new.client_id) and status = 'archived'));
  return coalesce(new, old);
end $$;

create or replace trigger freeze_archived before insert or update or delete on public.body_composition_goals
for each row when (current_user = 'authenticated') execute function app.freeze_archived_goals();
create or replace trigger freeze_archived before insert or update or delete on public.exercise_goals
for each row when (current_user = 'authenticated') execute function app.freeze_archived_goals();
