-- The exercise library and the programs.
--
-- No table refers to an exercise by a constraint (a built-in one needs no row), nor to a day or an
-- entry of a program (the app deletes them and writes them anew).

call deploy.define_table('exercises', $$
  id uuid not null,
  coach_id uuid not null references coaches on delete cascade,
  name text,
  muscle_group text,
  equipment text,
  difficulty text,
  description text,
  source text,  -- builtin | custom
  is_bodyweight boolean,
  video_url text,
  photo_path text,
  hidden boolean default false,
  kind text,
  customized boolean default false,
  -- A built-in exercise has one id for all coaches, and each stores his own row of it.
  constraint pkey primary key (coach_id, id)
$$);
-- Clients read hidden exercises too: old workouts need their names.
call deploy.row_rules('exercises', reads => '{coach} or {his coach}', writes => '{coach}');

call deploy.define_table('programs', $$
  id uuid primary key,
  coach_id uuid not null references coaches on delete cascade,
  name text,
  goal text,
  duration_weeks numeric,
  client_id uuid,
  on_sale boolean default false,
  sale_price numeric,
  sale_text text,
  constraint of_coach unique (coach_id, id)
$$);

-- Programs that the calling client may read. Most of these links are unchecked, so the rule below
-- also demands that the program is his coach's.
create or replace function app.my_program_ids() returns uuid[]
language plpgsql stable security definer set search_path = '' as $$
declare
  v_card public.clients := app.my_card();
begin
  return array(
    select v_card.program_id
    union select program_id from public.client_program_assignments where client_id = v_card.id
    union select program_id from public.program_purchases where client_id = v_card.id and status = 'active'
    union select id from public.programs where coach_id = v_card.coach_id and client_id = v_card.id
    union select program_id from public.sessions where client_id = v_card.id);
end $$;

call deploy.row_rules('programs',
  reads => '{coach} or ({his coach} and id = any ((select app.my_program_ids())::uuid[]))',
  writes => '{coach}');

-- Days and entries have no owner of their own: whoever sees the program sees them.
call deploy.define_table('program_days', $$
  id uuid primary key,
  program_id uuid not null references programs on delete cascade,
  name text,
  position int
$$);
create index if not exists program_days_by_program on public.program_days (program_id);
call deploy.row_rules('program_days',
  reads => 'program_id in (select id from programs)',
  writes => 'program_id in (select id from programs where {coach})');

call deploy.define_table('program_day_exercises', $$
  id uuid primary key,
  day_id uuid not null references program_days on delete cascade,
  exercise_id uuid,
  sets numeric,
  reps text,
  rest_sec numeric,
  weight numeric,
  note text,
  position int,
  plan jsonb
$$);
create index if not exists program_day_exercises_by_day on public.program_day_exercises (day_id);
call deploy.row_rules('program_day_exercises',
  reads => 'day_id in (select d.id from programs p join program_days d on d.program_id = p.id)',
  writes => 'day_id in (select d.id from programs p join program_days d on d.program_id = p.id where {coach})');

-- A device goes on working on a program or a day that another has deleted. Told that its parent is missing, it loads, and
-- brings back what it has typed in. The row rules, which come later, see no difference to a stranger's program.
create or replace function app.refuse_lost_part() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  if tg_table_name = 'program_days' then
    if exists (select from public.programs where id = new.program_id) then return new; end if;
  elsif exists (select from public.program_days where id = new.day_id) then
    return new;
  end if;
  raise exception 'Программа или её день удалены' using errcode = '23503';
end $$;
create or replace trigger refuse_lost_part before insert or update of program_id on public.program_days
for each row execute function app.refuse_lost_part();
create or replace trigger refuse_lost_part before insert or update of day_id on public.program_day_exercises
for each row execute function app.refuse_lost_part();

call deploy.define_table('client_program_assignments', $$
  id uuid primary key,
  coach_id uuid not null references coaches on delete cascade,
  client_id uuid not null,
  program_id uuid not null,
  assigned_at timestamptz,
  constraint once unique (client_id, program_id),
  constraint card foreign key (coach_id, client_id) references clients (coach_id, id) on delete cascade,
  constraint program foreign key (coach_id, program_id) references programs (coach_id, id) on delete cascade
$$);
create index if not exists client_program_assignments_by_program on public.client_program_assignments (coach_id, program_id);
call deploy.row_rules('client_program_assignments', reads => '{coach} or {his card}', writes => '{coach}');
create or replace trigger skip_orphan before insert on public.client_program_assignments
for each row execute function app.skip_orphan('client_id');
