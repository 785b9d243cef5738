-- The chat of a session, announcements and polls.

call deploy.define_table('workout_messages', $$
  id uuid primary key,
  coach_id uuid not null references coaches on delete cascade,
  client_id uuid not null,
  session_id uuid not null,
  author text not null,               -- coach | client
  kind text not null default 'text',  -- text | exercise
  body text,
  exercise_id uuid,
  exercise_snapshot jsonb,
  created_at timestamptz not null,
  read_at timestamptz,
  constraint length check (char_length(body) <= 2000),
  constraint card foreign key (coach_id, client_id) references clients (coach_id, id) on delete cascade,
  constraint session foreign key (coach_id, session_id) references sessions (coach_id, id) on delete cascade
$$);
create index if not exists workout_messages_by_card on public.workout_messages (coach_id, client_id);
create index if not exists workout_messages_by_session on public.workout_messages (session_id, coach_id);

-- Each side writes under its own name and marks only the other's messages as read.
call deploy.row_rules('workout_messages',
  reads => '{coach} or {his card}',
  inserts => $$ ({coach} and author = 'coach')
    or ({his card} and author = 'client' and kind = 'text' and read_at is null and app.is_my_session(session_id)) $$,
  updates => $$ ({coach} and author = 'client') or ({his card} and author = 'coach') $$,
  update_columns => 'read_at');

call deploy.define_table('client_announcements', $$
  id uuid primary key default gen_random_uuid(),
  coach_id uuid not null references coaches on delete cascade,
  client_id uuid not null,
  body text,
  image_path text,
  created_at timestamptz not null default now(),
  constraint card foreign key (coach_id, client_id) references clients (coach_id, id) on delete cascade
$$);
create index if not exists client_announcements_by_card on public.client_announcements (coach_id, client_id, created_at);
call deploy.row_rules('client_announcements', reads => '{coach} or {his card}', inserts => '{coach}');

-- One row for each poll and client.
call deploy.define_table('client_polls', $$
  id uuid primary key default gen_random_uuid(),
  poll_id uuid not null,
  coach_id uuid not null references coaches on delete cascade,
  client_id uuid not null,
  question text,
  options jsonb,
  allow_own boolean,
  created_at timestamptz not null default now(),
  choice int,
  own_text text,
  answered_at timestamptz,
  constraint once unique (poll_id, client_id),
  constraint card foreign key (coach_id, client_id) references clients (coach_id, id) on delete cascade
$$);
create index if not exists client_polls_by_card on public.client_polls (coach_id, client_id, created_at);
call deploy.row_rules('client_polls', reads => '{coach} or {his card}', inserts => '{coach}');

create or replace function public.answer_client_poll(p_id uuid, p_choice int, p_own text) returns timestamptz
language plpgsql security definer set search_path = '' as $$
declare
  v_card public.clients := app.require_card();
  v_poll public.client_polls;
  v_own text := btrim(p_own, E' \t\r\n');
begin
  select * into v_poll from public.client_polls where id = p_id and client_id = v_card.id for update;
  perform app.require(found);
  if v_poll.answered_at is not null then
    if (v_poll.choice, v_poll.own_text) is not distinct from (p_choice, v_own) then return v_poll.answered_at; end if;
    raise exception 'Вы уже ответили на этот опрос';
  end if;

  if ((v_own is null and p_choice >= 0 and v_poll.options -> p_choice is not null)
    or (p_choice is null and v_poll.allow_own and length(v_own) between 1 and 500)) is not true
  then
    raise exception 'Такого ответа нет в опросе';
  end if;
  update public.client_polls set choice = p_choice, own_text = v_own, answered_at = now() where id = p_id;
  return now();
end $$;
