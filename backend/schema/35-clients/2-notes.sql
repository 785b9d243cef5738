-- What the coach keeps for himself: notes and tasks, and the signals he has put off.

call deploy.define_table('notes', $$
  id uuid primary key,
  coach_id uuid not null references coaches on delete cascade,
  kind text,  -- task | note
  text text,
  done boolean,
  client_id uuid,
  due_date date,
  created_at timestamptz,
  constraint card foreign key (coach_id, client_id) references clients (coach_id, id) on delete cascade
$$);
create index if not exists notes_by_card on public.notes (coach_id, client_id);
call deploy.row_rules('notes', reads => '{coach}', writes => '{coach}');
create or replace trigger skip_orphan before insert on public.notes
for each row execute function app.skip_orphan('client_id', 'typed work');

call deploy.define_table('attention_snooze', $$
  coach_id uuid not null references coaches on delete cascade,
  item_id text not null,
  -- Text, because the app compares the two with its own as text.
  snoozed_until text not null,
  updated_at text not null,
  constraint pkey primary key (coach_id, item_id)
$$);
call deploy.row_rules('attention_snooze', reads => '{coach}', writes => '{coach}');
