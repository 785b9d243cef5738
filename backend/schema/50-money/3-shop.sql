-- The client's shop. A package waits for the coach; a program is his at once. Either way the terms
-- come from the coach's catalogue, never from the buyer. The terms that he sends only tell what he was shown.

call deploy.define_table('package_purchases', $$
  id uuid primary key,
  coach_id uuid not null references coaches on delete cascade,
  client_id uuid not null,
  variant_id uuid references service_variants on delete set null,
  variant_name text,
  sessions_count numeric,
  price numeric,
  expiry_days numeric,
  session_type text,
  status text not null default 'pending',  -- pending | confirmed | rejected
  contract_id uuid,
  created_at timestamptz not null default now(),
  resolved_at timestamptz,
  constraint card foreign key (coach_id, client_id) references clients (coach_id, id) on delete cascade
$$);
create unique index if not exists package_purchases_one_pending on public.package_purchases (client_id) where status = 'pending';
create index if not exists package_purchases_by_card on public.package_purchases (coach_id, client_id);
create index if not exists package_purchases_by_variant on public.package_purchases (variant_id);
call deploy.row_rules('package_purchases',
  reads => '{coach} or {his card}',
  inserts => '{his card} and {card open}', insert_columns => 'id, coach_id, client_id, variant_id, price, sessions_count, expiry_days',
  deletes => $$ {his card} and status = 'pending' $$);

-- Nobody pays another price than he has agreed to. Older versions of the app don't send the price of a package.
create or replace function app.require_shown_price(p_shown numeric, p_price numeric) returns void
language plpgsql immutable set search_path = '' as $$
begin
  if p_shown <> p_price then raise exception 'Цена изменилась' using detail = p_price; end if;
end $$;

create or replace function app.price_package_purchase() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  v_shown public.package_purchases := new;
begin
  perform app.require(new.client_id = app.my_client_id());
  -- Money is set aside for it: it must not slip past a program being bought from the same money.
  perform from public.clients where id = new.client_id for no key update;
  -- A repeated insert is a duplicate, also when the offer has gone since. Said here and not left to the
  -- key: the first row may be on its way out, and this one would get in unchecked.
  if exists (select from public.package_purchases where id = new.id) then
    raise unique_violation using message = 'Заявка уже отправлена';
  end if;

  select v.name, v.sessions_count, v.price, case when v.has_expiry then v.expiry_days end, s.session_type
  into new.variant_name, new.sessions_count, new.price, new.expiry_days, new.session_type
  from app.my_shop_variants() offer
  join public.service_variants v on v.id = offer.id
  join public.services s on s.id = v.service_id
  where offer.id = new.variant_id;
  perform app.require(found);
  perform app.require_shown_price(v_shown.price, new.price);
  -- Older versions of the app send neither of these two. Without a term the second is null, so the first tells.
  if v_shown.sessions_count is not null
    and (v_shown.sessions_count, v_shown.expiry_days) is distinct from (new.sessions_count, new.expiry_days) then
    raise exception 'Пакет изменился';
  end if;
  return new;
end $$;

create or replace trigger price_purchase before insert on public.package_purchases
for each row when (current_user = 'authenticated') execute function app.price_package_purchase();

-- The app issues the package right afterwards under the given id. A silent success for another id
-- would issue it twice.
create or replace function public.confirm_package_purchase(p_purchase uuid, p_contract uuid)
returns setof public.package_purchases language plpgsql security definer set search_path = '' as $$
declare
  v_purchase public.package_purchases;
begin
  select * into v_purchase from public.package_purchases where id = p_purchase and coach_id = auth.uid() for update;
  perform app.require(found);
  if p_contract is null then raise exception 'Не указан пакет'; end if;
  if v_purchase.status = 'pending' then
    update public.package_purchases set status = 'confirmed', contract_id = p_contract, resolved_at = now()
    where id = p_purchase returning * into v_purchase;
  elsif v_purchase.contract_id is distinct from p_contract then
    raise exception 'Заявка уже решена';
  end if;
  return next v_purchase;
end $$;

-- A confirmed one only by a device that knows of the confirmation, and while its package is not there: the device that
-- was to issue it has lost it.
drop function if exists public.reject_package_purchase(uuid);
create or replace function public.reject_package_purchase(p_purchase uuid, p_contract uuid default null) returns void
language plpgsql security definer set search_path = '' as $$
declare
  v_purchase public.package_purchases;
begin
  select * into v_purchase from public.package_purchases where id = p_purchase and coach_id = auth.uid() for update;
  perform app.require(found);
  if v_purchase.status = 'confirmed' and (
    v_purchase.contract_id is distinct from p_contract
    or exists (select from public.active_contracts where id = v_purchase.contract_id)
  ) then
    raise exception 'Заявка уже решена';
  end if;
  update public.package_purchases set status = 'rejected', resolved_at = now() where id = p_purchase and status <> 'rejected';
end $$;

call deploy.define_table('program_purchases', $$
  id uuid primary key,
  coach_id uuid not null references coaches on delete cascade,
  client_id uuid not null,
  program_id uuid,
  program_name text,
  price numeric,
  status text not null default 'active',  -- active | refunded
  created_at timestamptz not null default now(),
  refunded_at timestamptz,
  constraint card foreign key (coach_id, client_id) references clients (coach_id, id) on delete cascade,
  constraint program foreign key (coach_id, program_id) references programs (coach_id, id) on delete set null (program_id)
$$);
create unique index if not exists program_purchases_once on public.program_purchases (client_id, program_id) where status = 'active';
create index if not exists program_purchases_by_card on public.program_purchases (coach_id, client_id);
create index if not exists program_purchases_by_program on public.program_purchases (program_id);
call deploy.row_rules('program_purchases',
  reads => '{coach} or {his card}',
  inserts => '{his card} and {card open}', insert_columns => 'id, coach_id, client_id, program_id, program_name, price');

-- What the coach has given him is his already: it is not offered for money.
create or replace function public.client_program_shop()
returns table (program_id uuid, name text, duration_weeks numeric, days_count int, sale_price numeric, sale_text text)
language sql stable security definer set search_path = '' as $$
  select p.id, p.name, p.duration_weeks, (select count(*)::int from public.program_days d where d.program_id = p.id),
    p.sale_price, coalesce(p.sale_text, '')
  from app.my_card() me join public.programs p on p.coach_id = me.coach_id
  where app.my_shop_open() and p.on_sale and p.sale_price > 0 and (p.client_id is null or p.client_id = me.id)
    and not exists (select from public.client_program_assignments where client_id = me.id and program_id = p.id)
  order by p.name, p.id
$$;

-- A contract enters its owner's sums unless it is pending or cancelled; once it was refunded it always does.
create or replace function app.is_charged(p public.active_contracts) returns boolean
language sql stable set search_path = '' as $$
  select p.status in ('active', 'paused', 'completed') or exists (
    select from public.payments
    where coach_id = p.coach_id and contract_id = p.id and status = 'confirmed' and kind = 'refund')
$$;

-- Older versions answered only for now.
drop function if exists app.charges(public.active_contracts);
drop function if exists app.units_taken(public.active_contracts, timestamptz);
drop function if exists app.contract_cost(public.active_contracts);

-- Without the sessions that were first charged after `p_known`; of the others, also what became of them since.
create or replace function app.charges(p public.active_contracts, p_known timestamptz)
returns table (session_id uuid, created_at timestamptz, units numeric, by_hand boolean)
language sql stable set search_path = '' as $$
  select session, created_at,
    case when delta in (1.5, 2) then delta else 1 end * case type when 'session_deducted' then 1 else -1 end,
    session is null and coalesce(reason, '') like 'Поправка остатка: %'
  from (
    select *, min(created_at) over (partition by session) as first_charged
    from public.contract_events, coalesce(session_id, removed_session_id, deleted_session_id) session
    where coach_id = p.coach_id and contract_id = p.id and type in ('session_deducted', 'session_deduction_reversed')
  ) event
  where session is null or first_charged <= p_known
$$;

-- What a contract had lost by that time, and of it what sessions took inside the package and beyond it. Corrections by
-- hand leave less or more room for them, as the balance moved: none takes more than is left, and what was given goes
-- with the sessions that it was given for, and comes back with them: `lasting` leaves out the gaps of a session that is
-- charged again later, as when its length is corrected.
create or replace function app.units_taken(
  p public.active_contracts, p_until timestamptz, p_known timestamptz, out lost numeric, out inside numeric, out beyond numeric)
language plpgsql stable set search_path = '' as $$
declare
  v_event record;
  v_taken numeric := 0;
  v_lasting numeric := 0;
  v_corrections numeric := 0;
  v_sessions numeric;
  v_unnamed numeric;  -- older ones, which have lost their session
begin
  for v_event in
    select units, by_hand,
      case when session_id is null then units
        else filled - coalesce(lag(filled) over (partition by session_id order by place), 0) end as lasting
    from (
      select *, least(
        max(held) over (partition by session_id order by place),
        max(held) over (partition by session_id order by place desc)) as filled
      from (
        select *, sum(units) over (partition by session_id order by place) as held
        from (
          select *, row_number() over (order by created_at, by_hand, units) as place
          from app.charges(p, p_known) where created_at <= p_until
        ) placed
      ) summed
    ) compared
    order by place
  loop
    if v_event.by_hand then
      v_corrections := v_corrections + least(v_event.units, greatest(0, p.sessions_total - v_taken - v_corrections));
    else
      v_taken := v_taken + v_event.units;
      v_lasting := v_lasting + v_event.lasting;
    end if;
    v_corrections := greatest(v_corrections, least(0, -v_lasting));
  end loop;

  select coalesce(sum(units) filter (where session_id is not null), 0), coalesce(sum(units) filter (where session_id is null), 0)
  into v_sessions, v_unnamed
  from (
    select session_id, greatest(0, sum(units)) as units
    from app.charges(p, p_known) where created_at <= p_until and not by_hand group by session_id
  ) by_session;
  lost := greatest(0, v_sessions + v_unnamed + v_corrections);
  inside := least(v_sessions, greatest(0, p.sessions_total - v_corrections));
  beyond := v_sessions - inside;
end $$;

-- What a contract costs its owner: the price, and sessions charged beyond it at the price of one. After a refund it is
-- no longer the price but what was kept of the money, and the sessions held since. With `p_known`, what it would cost
-- without any later session or payment.
create or replace function app.contract_cost(p public.active_contracts, p_known timestamptz default 'infinity') returns numeric
language sql stable set search_path = '' as $$
  select case
    when not app.is_charged(p) then 0
    else round(now.beyond * coalesce(round(price / paid_sessions, 2), 0), 2) + case
      when refunded_at is null then price
      else least(price, value_now + greatest(0, kept - value_then))
    end
  end
  from (
    select coalesce(p.price_snapshot, 0) as price, least(p.sessions_total, greatest(0, coalesce(p.carried_sessions, 0))) as carried
  ) terms, lateral (
    select nullif(greatest(0, p.sessions_total - carried), 0) as paid_sessions
  ) size, (
    select max(created_at) as refunded_at from public.payments
    where coach_id = p.coach_id and contract_id = p.id and status = 'confirmed' and kind = 'refund' and created_at <= p_known
  ) refund, lateral (
    select
      least(price, coalesce(sum(amount) filter (where kind is distinct from 'refund'), 0))
        - coalesce(sum(amount) filter (where kind = 'refund'), 0) as kept
    from public.payments
    where coach_id = p.coach_id and contract_id = p.id and status = 'confirmed' and created_at <= refunded_at
  ) money, app.units_taken(p, 'infinity', p_known) now, lateral app.units_taken(p, refunded_at, p_known) at_refund, lateral (
    select
      coalesce(round(price * greatest(0, at_refund.lost - carried) / paid_sessions, 2), 0) as value_then,
      coalesce(round(price * greatest(0, at_refund.lost + greatest(0, now.inside - at_refund.inside) - carried) / paid_sessions, 2), 0) as value_now
  ) worth
$$;

-- What a client's forgiven debts count on his account. Each is worth what was owed then and still is: it never turns
-- into money, and pays for nothing later.
create or replace function app.forgiven_money(p_client uuid) returns numeric
language plpgsql stable set search_path = '' as $$
declare
  v_debt record;
  v_money numeric := 0;
  v_owed numeric;
begin
  for v_debt in
    select paid.amount, coalesce(paid.created_at, 'infinity') as moment, card.coach_id
    from public.clients card join public.payments paid on paid.coach_id = card.coach_id and paid.client_id = card.id
    where card.id = p_client and paid.status = 'confirmed' and paid.kind = 'forgiven'
      -- On a contract that was never sold there was no debt.
      and not exists (
        select from public.active_contracts c where c.id = paid.contract_id and c.status = 'cancelled' and not app.is_charged(c))
    order by moment
  loop
    select coalesce(sum(entry.amount), 0) into v_owed from (
      select app.contract_cost(c, v_debt.moment) from public.active_contracts c
      where client_id = p_client and (created_at > v_debt.moment) is not true
      union all
      select price from public.program_purchases
      where client_id = p_client and status = 'active' and (created_at > v_debt.moment) is not true
      union all
      select case when kind = 'refund' then amount else -amount end from public.payments
      where coach_id = v_debt.coach_id and client_id = p_client and status = 'confirmed' and kind is distinct from 'forgiven'
        and (created_at > v_debt.moment) is not true
    ) entry (amount);
    v_money := v_money + greatest(0, least(v_debt.amount, round(v_owed - v_money, 2)));
  end loop;
  return v_money;
end $$;

-- Money on a client's account: the figure by which his own shop offers and greys out.
create or replace function app.client_money(p_client uuid) returns numeric
language sql stable set search_path = '' as $$
  select round(coalesce(sum(entry.amount), 0), 2)
  from public.clients card, lateral (
    select case when kind = 'refund' then -amount else amount end from public.payments
    where coach_id = card.coach_id and client_id = card.id and status = 'confirmed' and kind is distinct from 'forgiven'
    union all
    select app.forgiven_money(card.id)
    union all
    select -app.contract_cost(c) from public.active_contracts c where client_id = card.id
    union all
    select -price from public.program_purchases where client_id = card.id and status = 'active'
    union all
    select -price from public.package_purchases waiting
    where coach_id = card.coach_id and client_id = card.id and (status = 'pending'
      or (status = 'confirmed' and not exists (select from public.active_contracts where id = waiting.contract_id)))
  ) entry (amount)
  where card.id = p_client
$$;

create or replace function app.price_program_purchase() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  v_shown numeric := new.price;
begin
  perform app.require(new.client_id = app.my_client_id() and app.my_card_open());
  -- Two devices buy one after the other, so the same money is never spent twice.
  perform from public.clients where id = new.client_id for no key update;
  -- Bought before: the app takes a duplicate for success. Left to the unique keys, a purchase that
  -- crosses a refund would get in at the price that the buyer sent.
  if exists (
    select from public.program_purchases
    where id = new.id or (client_id = new.client_id and program_id = new.program_id and status = 'active')
  ) then
    raise unique_violation using message = 'Программа уже куплена';
  end if;

  select name, sale_price into new.program_name, new.price from public.client_program_shop() where program_id = new.program_id;
  perform app.require(found);
  perform app.require_shown_price(v_shown, new.price);
  -- Less than a rouble is no debt.
  if app.client_money(new.client_id) <= new.price - 1 then raise exception 'Недостаточно денег на счёте'; end if;
  return new;
end $$;

create or replace trigger price_purchase before insert on public.program_purchases
for each row when (current_user = 'authenticated') execute function app.price_program_purchase();

create or replace function public.refund_program_purchase(p_purchase uuid) returns setof public.program_purchases
language plpgsql security definer set search_path = '' as $$
begin
  return query
  update public.program_purchases set status = 'refunded', refunded_at = coalesce(refunded_at, now())
  where id = p_purchase and coach_id = auth.uid()
  returning *;
  perform app.require(found);
end $$;
