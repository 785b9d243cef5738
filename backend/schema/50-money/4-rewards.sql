-- Rewards for points, places, friends and training in pairs. The coach's app grants them.

call deploy.define_table('reward_rules', $$
  id uuid primary key,
  coach_id uuid not null references coaches on delete cascade,
  kind text,    -- points | month_place | year_place | friend
  threshold numeric,
  reward text,  -- gift | discount | bonus
  percent numeric,
  created_at timestamptz
$$);
create index if not exists reward_rules_by_coach on public.reward_rules (coach_id);
call deploy.row_rules('reward_rules', reads => '{coach}', writes => '{coach}');

-- A place has one reward, and so has whoever brings a friend. Of those that two devices have set, the newest stays.
create or replace function app.keep_newest_rule() returns trigger
language plpgsql set search_path = '' as $$
begin
  delete from public.reward_rules older using public.reward_rules newer
  where newer.coach_id = auth.uid() and older.coach_id = newer.coach_id
    and newer.kind in ('month_place', 'year_place', 'friend')
    and (older.kind, older.threshold) = (newer.kind, newer.threshold)
    and (older.created_at, older.id) < (newer.created_at, newer.id);
  return null;
end $$;
create or replace trigger keep_newest after insert on public.reward_rules
for each statement execute function app.keep_newest_rule();

call deploy.drop_plain_key('reward_grants');
call deploy.define_table('reward_grants', $$
  id uuid not null,
  coach_id uuid not null references coaches on delete cascade,
  client_id uuid not null,
  rule_id uuid,
  kind text,    -- points | month | year | friend | pair
  period text,  -- a month, a year, or the id of the friend's card
  reward text,
  percent numeric,
  amount numeric,
  points_spent numeric default 0,
  granted_at timestamptz,
  contract_id uuid,
  applied_at timestamptz,
  also_contract_id uuid,  -- another package that it went into, sold on a device that did not know of the first
  constraint of_coach primary key (coach_id, id),
  constraint card foreign key (coach_id, client_id) references clients (coach_id, id) on delete cascade
$$);
create index if not exists reward_grants_by_card on public.reward_grants (coach_id, client_id);
call deploy.row_rules('reward_grants', reads => '{coach}', writes => '{coach}');
create or replace trigger skip_orphan before insert on public.reward_grants
for each row execute function app.skip_orphan('client_id');

-- A reward stays with the package that has used it first, until that is cancelled. Then it is the other one's.
create or replace function app.keep_used_reward() returns trigger
language plpgsql set search_path = '' as $$
declare
  v_uses uuid[] := array(
    select c.id
    from unnest(array[old.contract_id, old.also_contract_id, new.contract_id]) with ordinality as used (id, place)
    join public.active_contracts c on c.coach_id = old.coach_id and c.id = used.id
    where c.status <> 'cancelled'
    group by c.id
    order by min(place));
begin
  if v_uses[1] is distinct from new.contract_id and v_uses[1] is not null then
    new.contract_id := v_uses[1];
    new.applied_at := old.applied_at;
  end if;
  new.also_contract_id := v_uses[2];
  return new;
end $$;
create or replace trigger keep_used_reward before update of contract_id on public.reward_grants
for each row when (old.contract_id is not null and old.contract_id is distinct from new.contract_id)
execute function app.keep_used_reward();

create or replace function public.my_rewards() returns jsonb
language sql stable security definer set search_path = '' as $$
  select jsonb_build_object(
    'enabled', exists (select from public.trainer_regulation where coach_id = me.coach_id and rewards_enabled),
    'rules', to_jsonb(array(select r from public.reward_rules r where coach_id = me.coach_id order by created_at, id)),
    'grants', to_jsonb(array(
      select to_jsonb(g) - '{coach_id, client_id, rule_id, contract_id, also_contract_id}'::text[] from public.reward_grants g
      where coach_id = me.coach_id and client_id = me.id
      order by granted_at, id)),
    -- The packages that he has had and nobody can buy any more: what they cost tells nothing of his next one.
    'off_sale', to_jsonb(array(
      select distinct v.id from public.active_contracts c
      join public.service_variants v on v.id = c.service_variant_id join public.services s on s.id = v.service_id
      where c.coach_id = me.coach_id and c.client_id = me.id and (v.status = 'archived' or s.status = 'archived'))),
    -- Sessions that he shared with somebody, whichever of the two asked.
    'shared', to_jsonb(array(
      select jsonb_build_object(
        'session_id', own.id, 'partner_name', app.name_for_others(other.client_id), 'partner_done', other.status = 'done')
      from app.joined_sessions j
      cross join lateral (values (j.guest_id, j.session_id), (j.session_id, j.guest_id)) pair (own_id, other_id)
      join public.sessions own on own.id = pair.own_id
      join public.sessions other on other.id = pair.other_id
      where j.coach_id = me.coach_id and own.client_id = me.id and other.client_id <> me.id
      order by own.date, own.id)))
  from app.my_card() me
$$;
