/*
 * Tests the shop from catalogue to contract: how packages are compared and offered, what money is
 * missing, which programs remain on sale, and how a purchase is listed, checked and turned into
 * contract terms. The tests lean on the defaults of the sample makers, such as a purchase price of
 * 8 000, and state only the fields that matter to a case. The ladder, the personal variant and the
 * services are shared between tests.
 */
import { expect, test } from 'vitest';
import type { AppState } from '@/model/records/appState';
import {
  aClaim,
  aClient,
  aContract,
  aPackagePurchase,
  aPayment,
  aProgramPurchase,
  aService,
  aState,
  aVariant,
} from '@/model/testing/samples';
import { toggleHiddenVariant } from './hiddenVariants';
import { clientShopOffers, shopOffersForClient, variantBars } from './packageOffers';
import {
  checkPackagePurchase,
  openPurchasesTotal,
  purchaseServiceName,
  purchaseToContractTerms,
  visiblePackagePurchases,
} from './packagePurchases';
import { programShopOffers } from './programOffers';
import { purchaseShortfall } from './purchaseShortfall';

/**
 * Out of size and price order, so the expected orders below come from sorting. The first keeps the
 * sample's 10 sessions: 25000 / 10 = 2500 each.
 */
const ladder = [
  aVariant({ id: 'ten', price: 25000 }),
  aVariant({ id: 'one', sessionsCount: 1, price: 3000 }),
  aVariant({ id: 'five', sessionsCount: 5, price: 13500 }),
];
/**
 * Alone in its service, so it has nothing to be compared with: its tone and discount are 0.
 */
const personal = aVariant({ id: 'his', serviceId: 'unlisted', clientId: 'c1', price: 30000 });
const services = [aService({ visibleToClients: true }), aService({ id: 'unlisted' })];

test('packages are compared with the dearest session', () => {
  // One session of ten would be 10 per cent high and is raised to 22. Against the dearest 3000, a
  // session at 2500 saves 16.7 per cent, rounded to 17.
  expect(variantBars(ladder).map(({ height, perSession, discount }) => [height, perSession, discount])).toEqual([
    [22, 3000, 0],
    [50, 2700, 10],
    [100, 2500, 17],
  ]);
});

test("the coach's preview keeps hidden packages, the cheapest first, and puts the client's own last", () => {
  // Each fails a different condition: a service not visible to clients, another client's variant,
  // no price, not active.
  const notOffered = [
    aVariant({ serviceId: 'unlisted' }),
    aVariant({ clientId: 'c2' }),
    aVariant({ price: 0 }),
    aVariant({ status: 'archived' }),
  ];
  const client = aClient({ shopHiddenVariantIds: toggleHiddenVariant(aClient(), 'five') });
  const offers = clientShopOffers(client, services, [personal, ...ladder, ...notOffered]);
  // The tone follows the place by size within the service, and the hidden package keeps its place:
  // 'five' is still 1 and 'ten' 2.
  expect(offers.map(({ variant, own, available, tone }) => [variant.id, own, available, tone])).toEqual([
    ['one', false, true, 0],
    ['five', false, false, 1],
    ['ten', false, true, 2],
    ['his', true, true, 0],
  ]);
  expect(toggleHiddenVariant(client, 'five')).toEqual([]);
});

test("the client's shop puts his own first, then the cheapest", () => {
  const offers = shopOffersForClient(services, [...ladder, personal], 5000);
  expect(offers.map(({ variant, discount, shortfall }) => [variant.id, discount, shortfall])).toEqual([
    ['his', 0, 25000],
    ['one', 0, 0],
    ['five', 10, 8500],
    ['ten', 17, 20000],
  ]);
});

// Waiting needs both a gap and claims that close it: 5000 with 3000 claimed waits, with 2000
// claimed it still lacks 1000, and 8000 lacks nothing to wait for.
test.each([
  [8000, 3000, 0, false],
  [5000, 3000, 0, true],
  [5000, 2000, 1000, false],
  [-0.1, 0, 8000.1, false],
])('a price of 8 000 with %d on account and %d claimed', (money, pending, shortfall, waitsPayment) => {
  expect(purchaseShortfall(8000, money, pending)).toEqual({ shortfall, waitsPayment });
});

test('programs neither bought nor given yet are offered by price, then by name', () => {
  const offer = (name: string, price: number) => ({ programId: name, name, price, weeks: 4, days: 3, text: null });
  // The name doubles as the program id, so 'p1' meets the sample purchase and 'выдана' the given
  // program. A plain comparison of character codes would put 'Ёлка' before 'Бег'.
  const offers = [
    offer('Жим', 900),
    offer('Ёлка', 900),
    offer('Бег', 900),
    offer('Яма', 100),
    offer('Даром', 0),
    offer('p1', 1),
    offer('выдана', 1),
  ];
  const given = [{ id: 'pa1', clientId: 'c1', programId: 'выдана', assignedAt: '2026-03-01T09:00:00Z' }];
  const purchases = [aProgramPurchase(), aProgramPurchase({ programId: 'Яма', status: 'refunded' })];
  const offered = programShopOffers(offers, purchases, 0, 0, given);
  expect(offered.map(({ item }) => item.name)).toEqual(['Яма', 'Бег', 'Ёлка', 'Жим']);
});

test('a purchase is listed until its package arrives, a rejected one for two weeks', () => {
  const purchases = [
    aPackagePurchase({ id: 'issued', status: 'confirmed', contractId: 'ac1' }),
    aPackagePurchase({ id: 'onItsWay', status: 'confirmed', contractId: 'ac2' }),
    aPackagePurchase({ id: 'lately', status: 'rejected', resolvedAt: '2026-03-07T09:00:00.123456+00:00' }),
    aPackagePurchase({ id: 'longAgo', status: 'rejected', resolvedAt: '2026-03-05T09:00:00Z' }),
    aPackagePurchase({ id: 'pending', createdAt: '2026-03-19T09:00:00Z' }),
  ];
  // Fourteen days back is 6 March, 09:00: the rejection of the 7th stays, that of the 5th goes.
  const listed = visiblePackagePurchases(purchases, [aContract()], new Date('2026-03-20T09:00:00Z'));
  expect(listed.map(({ id }) => id)).toEqual(['pending', 'onItsWay', 'lately']);
  // Two open purchases of 8000 each; the rejected one is listed but not added.
  expect(openPurchasesTotal(purchases, [aContract()])).toBe(16000);
});

const NO_CREDIT = 'В долг клиент не покупает — отклоните или дождитесь оплаты';
// In the third case the contract puts the account at minus 20 000, so 28 000 is missing though the
// text shows 0, and the claim of another client does not count.
test.each<[Partial<AppState>, string | undefined]>([
  [{ payments: [aPayment({ amount: 8000 })] }, undefined],
  [{ payments: [aPayment({ amount: 5000 })] }, `На счёте 5 000 ₽, не хватает 3 000 ₽. ${NO_CREDIT}`],
  [
    { activeContracts: [aContract()], paymentClaims: [aClaim({ clientId: 'c2' })] },
    `На счёте 0 ₽, не хватает 28 000 ₽. ${NO_CREDIT}`,
  ],
  [
    { paymentClaims: [aClaim(), aClaim({ status: 'rejected' })] },
    'Сначала подтвердите оплату 5 000 ₽ — пока на счёте 0 ₽',
  ],
])('a client never buys on credit (case %#)', (state, message) => {
  // A null answer becomes undefined through the optional call. Non-breaking spaces are replaced so
  // that the messages above can use plain ones.
  expect(checkPackagePurchase(aState(state), aPackagePurchase())?.replaceAll('\u00a0', ' ')).toBe(message);
});

// The service is told only if the name recurs in a different service; the same service or another
// name gives null.
test.each([
  ['pair', '10 занятий', 'Персональные'],
  ['svc1', '10 занятий', null],
  ['pair', 'Десять', null],
])(
  'a purchase tells its service where another one (%s) has a package of the same name (%s)',
  (serviceId, name, told) => {
    const catalogue = [aService(), aService({ id: 'pair', name: 'В паре' })];
    const variants = [aVariant(), aVariant({ id: 'sv2', serviceId, name })];
    expect(purchaseServiceName(aPackagePurchase({ variantName: '10 занятий' }), catalogue, variants)).toBe(told);
  },
);

test('a purchase keeps its own figures, and its link only while the service exists', () => {
  const terms = (known: typeof services) =>
    purchaseToContractTerms(aPackagePurchase(), aState({ services: known, serviceVariants: [aVariant()] }), 'ac9');
  // The 4 sessions come from the purchase, not from the variant, which has 10.
  expect(terms(services)).toMatchObject({ variant: { id: 'sv1' }, sessions: 4, price: 8000, contractId: 'ac9' });
  // The variant is still in the catalogue here, but without its service both links are dropped
  // together.
  expect(terms([])).toMatchObject({ variant: null, service: null });
});
