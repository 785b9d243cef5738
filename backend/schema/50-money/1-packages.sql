-- What the coach sells, the packages he has sold, and the log of their charges. The app does all the
-- charging; the server only keeps the books.
--
-- References from money have no delete action: a card with contracts or payments survives a stale
-- device that tries to delete it, while the deletion of the whole coach still goes through.

call deploy.define_table('services', $$
  id uuid primary key,
  coach_id uuid not null references coaches on delete cascade,
  name text,
  session_type text,
  status text,  -- active | archived
  created_at timestamptz,
  archived_at timestamptz,
  visible_to_clients boolean default false
$$);
create index if not exists services_by_coach on public.services (coach_id);

call deploy.define_table('service_variants', $$
  id uuid primary key,
  service_id uuid not null references services on delete cascade,
  name text,
  sessions_count numeric,
  has_expiry boolean,
  expiry_days numeric,
  price numeric,
  status text,                                         -- active | archived
  client_id uuid references clients on delete cascade  -- a package made for one client
$$);
create index if not exists service_variants_by_service on public.service_variants (service_id);
create index if not exists service_variants_by_card on public.service_variants (client_id);

create or replace function app.owns_service(p_service uuid) returns boolean
language sql stable security definer set search_path = '' as $$
  select exists (select from public.services where id = p_service and coach_id = auth.uid())
$$;

create or replace function app.my_shop_open() returns boolean
language sql stable security definer set search_path = '' as $$
  select shop_enabled is true and payer_client_id is null from app.my_card()
$$;

-- The client's device tests neither the shop's switch nor the hidden list: he reads only what he may buy.
create or replace function app.my_shop_variants() returns table (id uuid, service_id uuid)
language sql stable security definer set search_path = '' as $$
  select v.id, v.service_id
  from app.my_card() me
  join public.services s on s.coach_id = me.coach_id
  join public.service_variants v on v.service_id = s.id
  where app.my_shop_open() and s.status = 'active' and v.status = 'active' and v.price > 0
    and (v.client_id = me.id
      or (v.client_id is null and s.visible_to_clients and (me.shop_hidden_variant_ids ? v.id::text) is not true))
$$;

call deploy.row_rules('services',
  reads => '{coach} or ({his coach} and id in (select service_id from app.my_shop_variants()))',
  writes => '{coach}');

call deploy.row_rules('service_variants',
  reads => 'app.owns_service(service_id) or id in (select id from app.my_shop_variants())',
  writes => 'app.owns_service(service_id) and (client_id is null or app.owns_client(client_id))');
create or replace trigger skip_orphan before insert on public.service_variants
for each row execute function app.skip_orphan('client_id');

call deploy.define_table('active_contracts', $$
  id uuid primary key,
  coach_id uuid not null references coaches on delete cascade,
  client_id uuid not null,
  service_variant_id uuid references service_variants,
  variant_name text,
  sessions_total numeric,
  expiry_days numeric,
  sessions_left numeric,
  price_snapshot numeric default 0,
  session_type_snapshot text,
  status text,  -- pending | active | paused | completed | cancelled
  created_at timestamptz,
  activated_at timestamptz,
  expiry_date date,
  paused_at timestamptz,
  completed_at timestamptz,
  cancelled_at timestamptz,
  completion_reason text,
  last_event_id uuid,
  pair_client_id uuid,
  carried_sessions numeric,
  constraint of_coach unique (coach_id, id),
  constraint card foreign key (coach_id, client_id) references clients (coach_id, id),
  constraint pair foreign key (coach_id, pair_client_id) references clients (coach_id, id)
$$);
create index if not exists active_contracts_by_card on public.active_contracts (client_id, coach_id);
create index if not exists active_contracts_by_pair on public.active_contracts (pair_client_id, coach_id);
create index if not exists active_contracts_by_variant on public.active_contracts (service_variant_id);

-- Packages have no coach column for a composite reference, and a contract on somebody else's package
-- would keep him from ever deleting it.
create or replace function app.is_foreign_variant(p_variant uuid) returns boolean
language sql stable security definer set search_path = '' as $$
  select exists (select from public.service_variants where id = p_variant and not app.owns_service(service_id))
$$;

call deploy.row_rules('active_contracts',
  reads => '{coach} or {his card}',
  inserts => '{coach} and not app.is_foreign_variant(service_variant_id)',
  updates => '{coach}',
  updates_to => '{coach} and not app.is_foreign_variant(service_variant_id)',
  deletes => '{coach}');

call deploy.drop_plain_key('contract_events');
call deploy.define_table('contract_events', $$
  id uuid not null,
  coach_id uuid not null references coaches on delete cascade,
  contract_id uuid not null,
  type text not null,
  created_at timestamptz not null,
  session_id uuid,
  deleted_session_id uuid,  -- takes the place of session_id while that stands in deleted_sessions
  removed_session_id uuid,  -- the same for a session that went with its client: its charge stands
  delta numeric,
  reason text,
  completion_reason text,
  pair_client_id uuid,
  constraint of_coach primary key (coach_id, id),
  constraint contract foreign key (coach_id, contract_id) references active_contracts (coach_id, id),
  -- The reversal for a deleted session names no session, so its charge must lose the name too.
  constraint session foreign key (coach_id, session_id) references sessions (coach_id, id) on delete set null (session_id)
$$);
create index if not exists contract_events_by_contract on public.contract_events (coach_id, contract_id);
create index if not exists contract_events_by_session on public.contract_events (session_id, coach_id);
create index if not exists contract_events_by_deleted_session on public.contract_events (deleted_session_id)
  where deleted_session_id is not null;
create index if not exists contract_events_by_removed_session on public.contract_events (removed_session_id)
  where removed_session_id is not null;

-- The source of every charge: nobody changes or deletes an event.
call deploy.row_rules('contract_events',
  reads => '{coach} or ({his coach} and contract_id = any (array(select id from active_contracts where {his card})))',
  inserts => '{coach}');

-- What a client learns of somebody else's package that he trains on: no price.
call deploy.define_view('shown_packages', $$
select id as contract_id, variant_name, sessions_total, sessions_left, status, expiry_days, activated_at, expiry_date
from public.active_contracts
where status in ('active', 'paused', 'pending')
$$);

create or replace function public.list_pair_packages() returns setof app.shown_packages
language sql stable security definer set search_path = '' as $$
  select p.*
  from public.active_contracts c join app.shown_packages p on p.contract_id = c.id
  where c.pair_client_id = (select app.my_client_id())
  order by c.created_at, c.id
$$;

-- The family draws on the payer's pair packages only when he has no others.
create or replace function public.list_payer_packages() returns setof app.shown_packages
language sql stable security definer set search_path = '' as $$
  select (package).* from (
    select p as package, c.created_at, rank() over (order by c.pair_client_id is not null) as choice
    from app.my_card() me
    join public.active_contracts c on c.coach_id = me.coach_id and c.client_id = me.payer_client_id
    join app.shown_packages p on p.contract_id = c.id
  ) ranked
  where choice = 1
  order by created_at, (package).contract_id
$$;
