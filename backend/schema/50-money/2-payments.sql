-- Payments, a client's word that he has paid, and the coach's income goals.

call deploy.define_table('payments', $$
  id uuid primary key,
  coach_id uuid not null references coaches on delete cascade,
  client_id uuid not null,
  contract_id uuid,             -- null: the money lies on the client's account
  amount numeric not null,
  paid_at date not null,
  method text,                  -- cash | transfer | card | other
  status text,                  -- confirmed | pending | refunded
  kind text default 'payment',  -- payment | refund | forgiven
  note text,
  created_at timestamptz,
  constraint card foreign key (coach_id, client_id) references clients (coach_id, id)
$$);
create index if not exists payments_by_card on public.payments (coach_id, client_id);
create index if not exists payments_by_contract on public.payments (contract_id);
call deploy.row_rules('payments', reads => '{coach}', writes => '{coach}');

create or replace function public.list_my_payments() returns setof public.payments
language sql stable security definer set search_path = '' as $$
  select shown.*
  from app.my_card() me
  join public.payments p on p.coach_id = me.coach_id and p.client_id = me.id,
  jsonb_populate_record(p, '{"note": ""}') shown
  order by p.created_at, p.id
$$;

call deploy.define_table('payment_claims', $$
  id uuid primary key,
  coach_id uuid not null references coaches on delete cascade,
  client_id uuid not null,
  amount numeric not null,
  paid_on date not null,
  receipt_path text,
  status text not null default 'pending',  -- pending | confirmed | rejected
  created_at timestamptz not null default now(),
  resolved_at timestamptz,
  -- The upper bound also keeps out NaN, which would spoil every sum that it enters.
  constraint amount check (amount > 0 and amount < 'Infinity'),
  constraint card foreign key (coach_id, client_id) references clients (coach_id, id) on delete cascade
$$);
create index if not exists payment_claims_by_card on public.payment_claims (coach_id, client_id);

-- The payment made from a claim takes the claim's id. Under that of another payment a claim could never be confirmed. A
-- repeated insert is left to the key.
create or replace function app.is_fit_claim_id(p_id uuid) returns boolean
language sql stable security definer set search_path = '' as $$
  select not exists (select from public.payments where id = p_id) or exists (select from public.payment_claims where id = p_id)
$$;

-- The coach's app opens the receipt's path with the coach's rights, so the client may not choose it.
call deploy.row_rules('payment_claims',
  reads => '{coach} or {his card}',
  inserts => $$ {his card} and {card open} and status = 'pending' and resolved_at is null and app.is_fit_claim_id(id)
    and (receipt_path is null or receipt_path ~ format('^%s/%s/%s\.(jpg|png|webp|heic|heif|pdf)$', coach_id, client_id, id)) $$,
  deletes => $$ {his card} and status = 'pending' $$);

create or replace function public.confirm_payment_claim(p_claim uuid, p_contract uuid) returns setof public.payments
language plpgsql security definer set search_path = '' as $$
declare
  v_claim public.payment_claims;
begin
  select * into v_claim from public.payment_claims where id = p_claim and coach_id = auth.uid() for update;
  perform app.require(found);
  if v_claim.status = 'rejected' then raise exception 'Сообщение об оплате уже отклонено'; end if;

  if v_claim.status = 'pending' then
    -- A contract that is not there yet is fine: its save follows.
    perform app.require(not exists (
      select from public.active_contracts where id = p_contract and client_id <> v_claim.client_id));
    -- The payment takes the claim's id, by which a repeated call finds it.
    insert into public.payments (id, coach_id, client_id, contract_id, amount, paid_at, method, status, kind, note, created_at)
    values (v_claim.id, v_claim.coach_id, v_claim.client_id, p_contract, v_claim.amount, v_claim.paid_on,
      'transfer', 'confirmed', 'payment',
      case when v_claim.receipt_path is null then 'По сообщению клиента' else 'По чеку клиента' end, now());
    update public.payment_claims set status = 'confirmed', resolved_at = now() where id = p_claim;
  end if;
  return query select * from public.payments where id = p_claim and coach_id = v_claim.coach_id;
end $$;

create or replace function public.reject_payment_claim(p_claim uuid) returns void
language plpgsql security definer set search_path = '' as $$
declare
  v_status text;
begin
  select status into v_status from public.payment_claims where id = p_claim and coach_id = auth.uid() for update;
  perform app.require(found);
  if v_status = 'confirmed' then raise exception 'Оплата уже подтверждена'; end if;
  update public.payment_claims set status = 'rejected', resolved_at = now() where id = p_claim and status = 'pending';
end $$;

call deploy.define_table('coach_month_goals', $$
  coach_id uuid not null references coaches on delete cascade,
  month text not null,
  amount numeric,
  updated_at timestamptz,
  constraint pkey primary key (coach_id, month)
$$);
call deploy.row_rules('coach_month_goals', reads => '{coach}', writes => '{coach}');
