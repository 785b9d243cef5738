/*
 * Checks that money paid beyond the price of a package is offered back whole, wherever it was
 * booked. Each case takes the offer, turns it into payments, and then makes sure that nothing
 * stays on the account.
 */
import { expect, test } from 'vitest';
import { moneyOnAccount } from '@/model/money/balance/balanceSummary';
import type { Payment } from '@/model/records/payment';
import { aContract, aPayment, aState, aVariant } from '@/model/testing/samples';
import { refundOffer, refundPayments } from './closingPayments';

const single = aVariant({ id: 'single', sessionsCount: 1, price: 3500 });
/**
 * 23 of 24 sessions are held. At 3,500 each they would come to 80,500, more than the price of
 * 65,000, and the 40,000 paid ahead must still come back.
 */
const used = aContract({ serviceVariantId: 'sv1', priceSnapshot: 65_000, sessionsTotal: 24, sessionsLeft: 1 });
const older = aContract({ ...used, id: 'older' });
const paid = (amount: number, contractId: string | null = used.id) =>
  aPayment({ id: `${contractId}-${amount}`, contractId, amount });

test.each<[string, (typeof used)[], Payment[]]>([
  ['on the package', [used], [paid(65_000), paid(40_000)]],
  ['on the account', [used], [paid(65_000), paid(40_000, null)]],
  ['on the account of two packages', [older, used], [paid(65_000, 'older'), paid(65_000), paid(40_000, null)]],
])(
  'an advance that lies %s goes back in full, whatever the held sessions have cost',
  (_, activeContracts, payments) => {
    const state = aState({ activeContracts, payments, serviceVariants: [aVariant(), single] });
    const offer = refundOffer(used, state);
    expect(offer.amount).toBe(40_000);

    const changed = refundPayments(used, offer, payments, '2026-03-20', '2026-03-20T10:00:00.000Z');
    // A rebooked payment keeps its id, so the old row must give way to the changed one, or its
    // money would count twice.
    const kept = payments.filter(({ id }) => !changed.some((it) => it.id === id));
    expect(moneyOnAccount(used.clientId, { ...state, payments: [...kept, ...changed] })).toBe(0);
  },
);
