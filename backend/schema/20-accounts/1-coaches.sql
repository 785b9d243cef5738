-- Coaches, and what belongs to a login whatever its role.

call deploy.define_table('coaches', $$
  id uuid primary key references auth.users on delete cascade,
  display_name text,
  first_name text,
  last_name text,
  birth_year int,
  birth_month int,
  birth_day int,
  gender text,
  contact_telegram text,
  contact_phone text,
  about_headline text,
  about_motto text,
  is_admin boolean not null default false,           -- set only by the operator of the database
  migration_status text not null default 'pending',  -- pending | migrated | started_fresh
  partner_code text unique,
  resets int not null default 0,                     -- how often all his data have been erased
  long_saves int not null default 0,                 -- rises as one begins and as it ends
  long_save_until timestamptz,                       -- one is under way, unless it was broken off
  created_at timestamptz not null default now()
$$);

call deploy.row_rules('coaches',
  reads => 'id = (select auth.uid())',
  updates => 'id = (select auth.uid())',
  update_columns => 'display_name, first_name, last_name, birth_year, birth_month, birth_day, gender,
    contact_telegram, contact_phone, about_headline, about_motto, migration_status');

-- The only reading of the role in the metadata: the user can change it later, so nothing else trusts it.
create or replace function app.enrol_coach() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  if new.raw_user_meta_data ->> 'role' = 'coach' then
    insert into public.coaches (id) values (new.id) on conflict do nothing;
  end if;
  return null;
end $$;

create or replace trigger kestrova_enrol_coach after insert on auth.users
for each row execute function app.enrol_coach();

create or replace function app.is_coach() returns boolean
language sql stable security definer set search_path = '' as $$
  select exists (select from public.coaches where id = auth.uid())
$$;

create or replace function app.is_operator() returns boolean
language sql stable security definer set search_path = '' as $$
  select exists (select from public.coaches where id = auth.uid() and is_admin)
$$;

-- Written by the server function that checks Telegram's signature. The chat id is shown to nobody.
call deploy.define_table('client_telegram', $$
  user_id uuid primary key references auth.users on delete cascade,
  linked_at timestamptz not null default now(),
  chat_id bigint not null
$$);

call deploy.row_rules('client_telegram',
  reads => 'user_id = (select auth.uid())',
  read_columns => 'user_id, linked_at',
  deletes => 'user_id = (select auth.uid())');

-- Daily limits of the server functions, and of what a client adds to his coach's tables.
call deploy.define_table('api_usage', $$
  user_id uuid not null references auth.users on delete cascade,
  fn text not null,
  day date not null,
  count int not null default 0,
  constraint pkey primary key (user_id, fn, day)
$$);
call deploy.row_rules('api_usage');

-- What the local server would have sent: Telegram messages, feedback, e-mail codes.
call deploy.define_table('api_outbox', $$
  id bigint generated always as identity primary key,
  created_at timestamptz not null default now(),
  kind text not null,
  user_id uuid,
  payload jsonb not null
$$);
call deploy.row_rules('api_outbox');
