/*
 * Checks the money of a single package in four tables: its finance figures, the refund it would
 * give, the overage beyond it, and what it costs after a refund. The cases lean on the sample
 * contract, which has ten unused sessions for 20000, so 2000 each. A row names just the fields
 * that differ from the samples, and most expected sums follow from that price.
 */
import { expect, test } from 'vitest';
import { MANUAL_CORRECTION_PREFIX } from '@/model/money/contracts/contractEvents';
import type { Contract, ContractEvent } from '@/model/records/contract';
import type { Payment } from '@/model/records/payment';
import { aContract, anEvent, aPayment, aVariant } from '@/model/testing/samples';
import { packageCost } from './contractCost';
import { type ContractFinance, computeContractFinance, contractOverage, contractRefundAmount } from './contractFinance';

/**
 * Books each payment on the sample contract unless the row says otherwise, as the one with a null
 * `contractId` does to fall outside the package.
 */
const paid = (...rows: Partial<Payment>[]) => rows.map((row) => aPayment({ contractId: 'ac1', ...row }));

// In the first row five of ten sessions are used and two were carried, so 20000 is spread over
// eight at 2500 and three of them are earned: 7500 against 5000 paid leaves a debt of 2500. In the
// used-up row all ten are carried and the price per session is 0; the full 20000 is still earned
// because none are left.
test.each<[string, Partial<Contract>, Payment[], Partial<ContractFinance>]>([
  [
    'carried sessions are used first',
    { carriedSessions: 2, sessionsLeft: 5 },
    paid({ amount: 5000 }),
    {
      sessionsUsed: 5,
      sessionPrice: 2500,
      amountEarned: 7500,
      contractOutstanding: 15000,
      earnedBalance: -2500,
      debtAmount: 2500,
      prepaidAmount: 0,
    },
  ],
  ['unused and unpaid, it owes nothing', {}, [], { debtAmount: 0, prepaidAmount: 0, contractOutstanding: 20000 }],
  [
    'the price is not rounded before it is multiplied',
    { sessionsTotal: 3, sessionsLeft: 1, priceSnapshot: 1000 },
    [],
    { sessionPrice: 333.33, amountEarned: 666.67 },
  ],
  [
    'used up, it has earned its price',
    { carriedSessions: 10, sessionsLeft: 0 },
    [],
    { sessionPrice: 0, amountEarned: 20000 },
  ],
  [
    'without sessions all is prepaid',
    { sessionsTotal: 0, sessionsLeft: 0 },
    paid({ amount: 100 }),
    { amountEarned: 0, prepaidAmount: 100, hasValidSessionCount: false },
  ],
  [
    'a refund beyond the payments',
    {},
    paid({ amount: 100 }, { amount: 300, kind: 'refund' }),
    { totalPaid: -200, contractOutstanding: 20200 },
  ],
  [
    'forgiving closes a debt without money',
    { sessionsLeft: 8.5 },
    paid({ amount: 3000, kind: 'forgiven' }),
    { totalPaid: 0, debtAmount: 0, contractOutstanding: 17000 },
  ],
  [
    'only its confirmed payments count',
    {},
    paid({ status: 'pending' }, { status: 'refunded' }, { contractId: null }),
    { totalPaid: 0 },
  ],
])('%s', (_, contract, payments, expected) => {
  expect(computeContractFinance(aContract(contract), payments)).toMatchObject(expected);
});

// Ten sessions, 20000 paid. Four used at 3000 take 12000 and leave 8000; at the package price of
// 2000 they leave 12000. Eight at 3000 would take 24000, so the refund stops at 0. Four at 1000
// would leave 16000, but just 12000 is prepaid.
test.each([
  ['at the single price', 6, 3000, false, 8000],
  ['at the package price when the coach says so', 6, 3000, true, 12000],
  ['never below nothing', 2, 3000, false, 0],
  ['never above what is prepaid', 6, 1000, false, 12000],
])('a refund values the used sessions %s', (_, sessionsLeft, price, atPackagePrice, amount) => {
  const contract = aContract({ serviceVariantId: 'sv1', sessionsLeft });
  // The first variant ties the contract to its service. The two priced at 1 must be left out, one
  // for its service and one for its client: either would lift the first row from 8000 to 12000.
  const variants = [
    aVariant(),
    aVariant({ id: 'foreign', serviceId: 'svc2', sessionsCount: 1, price: 1 }),
    aVariant({ id: 'former', sessionsCount: 1, price: 9000, status: 'archived' }),
    aVariant({ id: 'general', sessionsCount: 1, price: 8000 }),
    aVariant({ id: 'own', sessionsCount: 1, price, clientId: 'c1' }),
    aVariant({ id: 'of another', sessionsCount: 1, price: 1, clientId: 'c2' }),
  ];
  const finance = computeContractFinance(contract, paid({}));
  expect(contractRefundAmount(contract, finance, variants, atPackagePrice)).toMatchObject({ amount, paid: 20000 });
});

// One session for 20000 and 1.5 held make 0.5 beyond, or 10000. A free package has no price to
// multiply by, hence null; a cancelled one has no units, so its money is 0 and not null.
test.each<[Partial<Contract>, number, number | null]>([
  [{}, 0.5, 10000],
  [{ priceSnapshot: 0 }, 0.5, null],
  [{ status: 'cancelled' }, 0, 0],
])('the overage of %j', (fields, units, money) => {
  const events = [anEvent({ sessionId: 'se1', delta: 1.5 })];
  expect(contractOverage(aContract({ sessionsTotal: 1, ...fields }), events)).toEqual({ units, money });
});

const later = { createdAt: '2026-03-03T09:00:00.000Z' };

// The refund of 14000 leaves 6000 kept: 4000 for the two sessions held before it and 2000 beyond
// their value. A later session adds 2000, making 8000. Eight later ones would come to 22000, which
// is cut to the price.
test.each<[string, ContractEvent[], number]>([
  ['nothing but what was kept', [], 6000],
  ['each session that is held later in full', [anEvent({ ...later, sessionId: 'se3' })], 8000],
  ['nothing for one taken off by hand', [anEvent({ ...later, reason: MANUAL_CORRECTION_PREFIX })], 6000],
  ['its price at most', Array.from({ length: 8 }, (_, at) => anEvent({ ...later, sessionId: `later${at}` })), 20000],
])('a package that was refunded at the dearer single price costs %s', (_, since, cost) => {
  const contractEvents = [anEvent({ sessionId: 'se1' }), anEvent({ sessionId: 'se2' }), ...since];
  const payments = paid({}, { kind: 'refund', amount: 14000, createdAt: '2026-03-02T09:00:00.000Z' });
  expect(packageCost(aContract(), { payments, contractEvents })).toBe(cost);
});
