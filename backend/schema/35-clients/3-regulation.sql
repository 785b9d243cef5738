-- The coach's rules of work, exceptions for single clients, and each client's consent to his version.

call deploy.define_table('trainer_regulation', $$
  coach_id uuid primary key references coaches on delete cascade,
  work_model text default 'both',
  default_package_size numeric,
  cancellation_window_hours numeric,
  late_cancellation_rule text,  -- deduct | trainer_decides
  configured_at timestamptz,
  wizard_dismissed boolean,
  scope_decision text,
  enabled_clauses jsonb default '[]',
  client_pause_max_days numeric,
  client_pause_max_times_per_package numeric,
  package_expiry_grace_days numeric,
  booking_gap_rule text,        -- warn | block
  booking_max_gap_hours numeric,
  rewards_enabled boolean,
  booking_lead_hours numeric,
  shared_slots boolean,
  booking_late_requests boolean,
  refund_at_package_price boolean,
  pair_bonus_percent numeric,
  pair_bonus_cap_percent numeric,
  pair_bonus_days numeric,
  pair_bonus_excluded_variant_ids jsonb,
  regulation_versions_started_at timestamptz
$$);
call deploy.row_rules('trainer_regulation', reads => '{coach} or {his coach}', writes => '{coach}');

call deploy.define_table('client_policy_overrides', $$
  coach_id uuid not null references coaches on delete cascade,
  client_id uuid not null,
  cancellation_window_hours numeric,
  late_cancellation_rule text,
  reason text,            -- for the coach's eyes only
  overridden_at timestamptz,
  enabled_clauses jsonb,  -- null: as for everybody; an empty list: none
  client_pause_max_days numeric,
  client_pause_max_times_per_package numeric,
  package_expiry_grace_days numeric,
  constraint pkey primary key (coach_id, client_id),
  constraint card foreign key (coach_id, client_id) references clients (coach_id, id) on delete cascade
$$);
call deploy.row_rules('client_policy_overrides', reads => '{coach}', writes => '{coach}');
create or replace trigger skip_orphan before insert on public.client_policy_overrides
for each row execute function app.skip_orphan('client_id');

-- Each clause is switched off by its own code, so lists from before must not hold an earlier one.
do $$
declare
  v_table text;
begin
  foreach v_table in array array['trainer_regulation', 'client_policy_overrides'] loop
    execute format($q$
      update public.%I set enabled_clauses = replace(replace(enabled_clauses::text,
        'trainer_initiated_transfer', 'trainer_unavailable'),
        'refund_on_termination_coach', 'refund_on_termination_client')::jsonb
      where enabled_clauses ?| array['trainer_initiated_transfer', 'refund_on_termination_coach']
    $q$, v_table);
  end loop;
end $$;

call deploy.define_view('shown_policy_overrides', $$
select coach_id, client_id, cancellation_window_hours, late_cancellation_rule, overridden_at, enabled_clauses,
  client_pause_max_days, client_pause_max_times_per_package, package_expiry_grace_days
from public.client_policy_overrides
$$);

-- Whoever pays sets the terms: for his family, too, but not for a package that one of them has bought himself.
-- The payer's come first: an application from before such packages reads no others.
create or replace function public.my_policy_override() returns setof app.shown_policy_overrides
language sql stable security definer set search_path = '' as $$
  select o.* from app.my_card() me join app.shown_policy_overrides o
    on o.coach_id = me.coach_id and o.client_id in (me.payer_client_id, me.id)
  order by o.client_id = me.id
$$;

call deploy.define_table('client_regulation_versions', $$
  coach_id uuid not null references coaches on delete cascade,
  client_id uuid not null,
  version int not null,
  effective_policy jsonb not null,
  constraint pkey primary key (coach_id, client_id, version),
  constraint card foreign key (coach_id, client_id) references clients (coach_id, id) on delete cascade
$$);
call deploy.row_rules('client_regulation_versions', reads => '{coach} or {his card}', writes => '{coach}');
create or replace trigger skip_orphan before insert on public.client_regulation_versions
for each row execute function app.skip_orphan('client_id');

-- No reference to the versions: the app reads every conflict as "already accepted".
call deploy.define_table('client_regulation_consents', $$
  id uuid not null unique default gen_random_uuid(),  -- the app completes the order of a list by it
  coach_id uuid not null references coaches on delete cascade,
  client_id uuid not null,
  version int not null,
  source text not null,
  created_at timestamptz not null default now(),
  constraint pkey primary key (coach_id, client_id, version),
  constraint card foreign key (coach_id, client_id) references clients (coach_id, id) on delete cascade
$$);
call deploy.row_rules('client_regulation_consents',
  reads => '{coach} or {his card}',
  inserts => $$ ({coach} and source = 'auto') or ({his card} and source = 'client') $$);
create or replace trigger skip_orphan before insert on public.client_regulation_consents
for each row execute function app.skip_orphan('client_id');
