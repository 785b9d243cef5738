-- Sessions and what is recorded in them. Duplicates of a position or a set index are legal (the app
-- merges them when it reads), and so are two sessions at one time.

call deploy.define_table('sessions', $$
  id uuid primary key,
  coach_id uuid not null references coaches on delete cascade,
  client_id uuid not null,
  program_id uuid,
  day_id uuid,
  date date not null,
  time text not null,
  status text not null default 'planned',  -- planned | done | cancelled | no_show | solo
  comment text default '',
  completed_exercise_ids jsonb default '[]',
  contract_id uuid,
  no_deduction boolean,                    -- true: held without a package by the coach's choice
  absence_charged boolean,                 -- whether a package pays for a cancelled or missed session
  recurrence_group_id text,
  duration_hours numeric,                  -- null: one hour
  from_notebook boolean,
  plan_name text,
  from_past_coach boolean default false,   -- set only by the server
  constraint of_coach unique (coach_id, id),
  constraint card foreign key (coach_id, client_id) references clients (coach_id, id) on delete cascade
$$);
create index if not exists sessions_by_client on public.sessions (client_id, date);
create index if not exists sessions_by_date on public.sessions (coach_id, date);
-- The comment is the coach's own: clients read sessions through procedures.
call deploy.row_rules('sessions', reads => '{coach}', writes => '{coach}');

create or replace function app.is_my_session(p_session uuid) returns boolean
language plpgsql stable security definer set search_path = '' as $$
begin
  return exists (
    select from public.sessions s join app.live_links l on l.client_id = s.client_id
    where s.id = p_session and l.user_id = auth.uid());
end $$;

-- The same question for a statement that reads many rows.
create or replace function app.my_session_ids() returns setof uuid
language sql stable security definer set search_path = '' as $$
  select id from public.sessions where client_id = (select app.my_client_id())
$$;

-- Executions and sets are not dropped as orphans: a live console sends them before the save has
-- written a new session, and needs the refusal to send them again.
call deploy.define_table('exercise_executions', $$
  id uuid primary key,
  coach_id uuid not null references coaches on delete cascade,
  session_id uuid not null,
  exercise_id uuid not null,
  exercise_index int,
  note text,
  substituted_for_exercise_id uuid,
  skipped_reason text,                        -- 'client': removed by the client
  program_exercise_id uuid,
  recorded_by text not null default 'coach',  -- coach | client
  plan jsonb,
  added_during_workout boolean,
  notebook_name text,
  active_in_workout boolean,
  constraint session foreign key (coach_id, session_id) references sessions (coach_id, id) on delete cascade
$$);
create index if not exists exercise_executions_by_session on public.exercise_executions (coach_id, session_id);
-- A client's own rows are asked for without a session or a coach, every 30 s.
create index if not exists exercise_executions_of_clients on public.exercise_executions (coach_id) where recorded_by = 'client';

call deploy.define_table('workout_sets', $$
  id uuid primary key,
  coach_id uuid not null references coaches on delete cascade,
  session_id uuid not null,
  exercise_id uuid not null,
  set_index int not null,
  reps numeric,
  effort int,
  technique_status text,
  completed_at timestamptz,
  weight numeric,
  rest_actual numeric,
  note text,
  completion_status text,
  recorded_by text not null default 'coach',  -- coach | client
  drops jsonb,
  planned_reps numeric,
  planned_weight numeric,
  cardio jsonb,
  constraint session foreign key (coach_id, session_id) references sessions (coach_id, id) on delete cascade
$$);
create index if not exists workout_sets_by_session on public.workout_sets (coach_id, session_id);

-- The coach does everything, also with the client's rows; the client only with rows he recorded.
do $$
declare
  v_reads text := $r$ {coach} or ({his coach} and recorded_by = 'client' and session_id in (select app.my_session_ids())) $r$;
  v_recorded text := $r$ {his coach} and recorded_by = 'client' and app.is_my_session(session_id) $r$;
  v_plan_edit_allowed text := $r$ num_nonnulls(plan, substituted_for_exercise_id, skipped_reason) = 0
    or (select app.my_flag('client_edit_exercises')) $r$;
begin
  call deploy.row_rules('workout_sets', reads => v_reads, writes => format('{coach} or (%s)', v_recorded));
  call deploy.row_rules('exercise_executions', reads => v_reads,
    writes => format('{coach} or (%s and (%s))', v_recorded, v_plan_edit_allowed));
end $$;

call deploy.drop_plain_key('session_exercise_orders');
call deploy.define_table('session_exercise_orders', $$
  id uuid not null,  -- equals the session's id
  coach_id uuid not null references coaches on delete cascade,
  session_id uuid not null,
  ordered_keys jsonb,
  constraint of_coach primary key (coach_id, id),
  constraint session foreign key (coach_id, session_id) references sessions (coach_id, id) on delete cascade
$$);
create index if not exists session_exercise_orders_by_session on public.session_exercise_orders (coach_id, session_id);
call deploy.row_rules('session_exercise_orders', reads => '{coach}', writes => '{coach}');
create or replace trigger skip_orphan before insert on public.session_exercise_orders
for each row execute function app.skip_orphan('session_id');

call deploy.drop_plain_key('session_exercise_overrides');
call deploy.define_table('session_exercise_overrides', $$
  id uuid not null,
  coach_id uuid not null references coaches on delete cascade,
  session_id uuid not null,
  program_exercise_id uuid,
  sets numeric,
  reps text,
  rest_sec numeric,
  note text,
  constraint of_coach primary key (coach_id, id),
  constraint session foreign key (coach_id, session_id) references sessions (coach_id, id) on delete cascade
$$);
create index if not exists session_exercise_overrides_by_session on public.session_exercise_overrides (coach_id, session_id);
call deploy.row_rules('session_exercise_overrides', reads => '{coach}', writes => '{coach}');
create or replace trigger skip_orphan before insert on public.session_exercise_overrides
for each row execute function app.skip_orphan('session_id');

call deploy.define_table('training_reminders', $$
  id uuid primary key,
  coach_id uuid not null references coaches on delete cascade,
  session_id uuid not null,
  scope text,  -- session | exercise
  exercise_id uuid,
  type text,   -- once | permanent
  text text,
  created_at timestamptz,
  acknowledged_at timestamptz,
  constraint session foreign key (coach_id, session_id) references sessions (coach_id, id) on delete cascade
$$);
create index if not exists training_reminders_by_session on public.training_reminders (coach_id, session_id);
call deploy.row_rules('training_reminders', reads => '{coach}', writes => '{coach}');
create or replace trigger skip_orphan before insert on public.training_reminders
for each row execute function app.skip_orphan('session_id');
