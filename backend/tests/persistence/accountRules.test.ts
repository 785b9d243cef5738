/** Each clause of what stands on a client's account has a situation here: application and server must both know it. */
import { beforeAll, expect, test } from 'vitest';
import { createId } from '@/core/ids/createId';
import { toDbId } from '@/core/ids/dbIds';
import { moneyOnAccount } from '@/model/money/balance/balanceSummary';
import { chargeSign } from '@/model/money/contracts/chargeSign';
import { MANUAL_CORRECTION_PREFIX } from '@/model/money/contracts/contractEvents';
import { CONTRACT_EVENT_TYPES, type Contract, type ContractEventType } from '@/model/records/contract';
import type { Payment, ProgramPurchase } from '@/model/records/payment';
import { aClient, aContract, anEvent, aPayment, aProgramPurchase, aSession, aState } from '@/model/testing/samples';
import { coachWith } from '../sync/devices';
import { setUpApplication } from './application';

/**
 * One thing that happens on the account. Steps with an amount become payments. A held step without
 * units stands for one session, and its event defaults to a plain deduction.
 */
type Step =
  | { readonly kind: NonNullable<Payment['kind']>; readonly amount: number }
  | { readonly kind: 'held'; readonly units?: 1.5 | 2; readonly by?: 'other'; readonly event?: ContractEventType }
  | { readonly kind: 'correction'; readonly change: 1 | -1 }
  | { readonly kind: 'program'; readonly status: ProgramPurchase['status'] };

/**
 * One account story and the balance it must end with. Only the differences from the default
 * contract are written down.
 */
interface Situation {
  /** Two sessions for 1000, unless told otherwise. */
  readonly contract?: Partial<Contract>;
  /** Somebody else who trains on it. */
  readonly other?: 'partner' | 'ward';
  /**
   * Order is part of the meaning: a session held after a refund is owed, and a forgiven sum pays
   * for nothing that comes later.
   */
  readonly steps: readonly Step[];
  /**
   * What the contract's owner has at the end; negative means that he owes. The other client is
   * expected to stand at 0.
   */
  readonly money: number;
}

const paid = (amount: number): Step => ({ kind: 'payment', amount });
const refunded = (amount: number): Step => ({ kind: 'refund', amount });
const forgiven = (amount: number): Step => ({ kind: 'forgiven', amount });
const held: Step = { kind: 'held' };
const heldByOther: Step = { kind: 'held', by: 'other' };

/**
 * By default a session is worth 1000 / 2 = 500. After a refund the package costs what it has kept
 * or what was used, whichever is more: with 1000 paid and one session held, giving back 300 keeps
 * 700 and leaves 0, while giving back 800 keeps 200 against 500 used and leaves -300. Carried
 * sessions are taken out of the divisor, so three sessions with one carried still cost 1000 / 2 =
 * 500 each. Lengths add up: 1 + 1.5 is 0.5 beyond the package, hence -250.
 */
const SITUATIONS: Record<string, Situation> = {
  'a package is owed before it is used': { steps: [paid(400)], money: -600 },
  'one that waits to begin is not': { contract: { status: 'pending' }, steps: [paid(400)], money: 400 },
  'nor is one that was cancelled unsold': { contract: { status: 'cancelled' }, steps: [paid(1000)], money: 1000 },

  'what was paid beyond the price is not the package’s own': { steps: [paid(1500), refunded(1000)], money: 500 },
  'a refund leaves the package what it has kept': { steps: [paid(1000), held, refunded(300)], money: 0 },
  'a session held after the refund is owed': { steps: [paid(1000), refunded(1000), held], money: -500 },
  'but never more than the price': { steps: [paid(1000), held, refunded(200), held], money: -200 },
  'more given back than was left is owed': { steps: [paid(1000), held, refunded(800)], money: -300 },
  'a refund counts though the package is cancelled': {
    contract: { status: 'cancelled' },
    steps: [paid(1000), held, refunded(500)],
    money: 0,
  },

  'a forgiven debt is paid': { steps: [paid(400), forgiven(600)], money: 0 },
  'it is worth no more than was owed': { steps: [paid(700), forgiven(600)], money: 0 },
  'it pays for nothing later': { steps: [forgiven(1500), held, held, held], money: -500 },
  'it pays for nothing else once its package is cancelled unsold': {
    contract: { status: 'cancelled' },
    steps: [{ kind: 'program', status: 'active' }, forgiven(1000)],
    money: -300,
  },
  'it is not given back': { steps: [paid(400), forgiven(600), refunded(400)], money: 0 },

  'sessions beyond the package cost the price of one': { steps: [paid(1000), held, held, held], money: -500 },
  'by their length': { steps: [paid(1000), held, { kind: 'held', units: 1.5 }], money: -250 },
  'beyond a free package nothing': { contract: { priceSnapshot: 0 }, steps: [held, held, held], money: 0 },
  'carried sessions have no share in the price': {
    contract: { sessionsTotal: 3, carriedSessions: 1 },
    steps: [paid(1000), held, held, held, held],
    money: -500,
  },
  'nor in what a refund leaves': {
    contract: { sessionsTotal: 3, carriedSessions: 1 },
    steps: [paid(1000), held, refunded(500), held],
    money: -500,
  },

  'one taken off by hand leaves room for one less': {
    steps: [paid(1000), { kind: 'correction', change: -1 }, held, held],
    money: -500,
  },
  'one given leaves room for one more': {
    steps: [paid(1000), held, { kind: 'correction', change: 1 }, held, held],
    money: 0,
  },
  'taken off alone it costs nothing': {
    contract: { sessionsTotal: 1 },
    steps: [paid(1000), held, { kind: 'correction', change: -1 }],
    money: 0,
  },

  'a pair’s owner owes what his partner trains': {
    other: 'partner',
    steps: [paid(1000), held, heldByOther, heldByOther],
    money: -500,
  },
  'a payer owes what his ward trains': {
    other: 'ward',
    steps: [paid(1000), held, heldByOther, heldByOther],
    money: -500,
  },

  'a program is owed': { steps: [paid(1000), { kind: 'program', status: 'active' }], money: -300 },
  'one that was given back is not': { steps: [paid(1000), { kind: 'program', status: 'refunded' }], money: 0 },
  'a debt for a program can be forgiven': {
    steps: [paid(1000), { kind: 'program', status: 'active' }, forgiven(500)],
    money: 0,
  },
};

// Whether an event charges is known to `chargeSign` here, and there to `app.charges`.
for (const event of CONTRACT_EVENT_TYPES) {
  const charged: Step = { kind: 'held', event };
  // Three charges on a paid package of two leave one beyond it, which costs 500. An event that
  // does not charge leaves the paid package settled at 0.
  const money = chargeSign({ type: event }) > 0 ? -500 : 0;
  // Has to run before the stories and the tests are built from SITUATIONS below, or these cases
  // would be left out.
  SITUATIONS[`three events "${event}"`] = { steps: [paid(1000), charged, charged, charged], money };
}

const app = setUpApplication();
/**
 * Built once and kept by title, because the tests must look up the very ids that were stored.
 */
const stories = new Map(Object.entries(SITUATIONS).map(([title, situation]) => [title, storyOf(situation)]));
/**
 * All situations live side by side in one state and one database. Each has clients and a contract
 * of its own, so a balance that picks up foreign rows shows as a wrong sum.
 */
const state = aState({
  clients: [...stories.values()].flatMap(({ clients }) => clients),
  activeContracts: [...stories.values()].map(({ contract }) => contract),
  payments: [...stories.values()].flatMap(({ payments }) => payments),
  sessions: [...stories.values()].flatMap(({ sessions }) => sessions),
  contractEvents: [...stories.values()].flatMap(({ contractEvents }) => contractEvents),
  programPurchases: [...stories.values()].flatMap(({ programPurchases }) => programPurchases),
});

beforeAll(async () => {
  // Purchases are held back from the coach's data and inserted separately below.
  const { coach } = await coachWith(app.backend(), { ...state, programPurchases: [] });
  // Only clients buy.
  for (const { id, clientId, price, status, createdAt } of state.programPurchases) {
    // Plain SQL sets status and creation time directly, so a refunded purchase can be stored
    // without going through a sale and a refund.
    await app
      .backend()
      .sql(
        `insert into program_purchases (id, coach_id, client_id, price, status, created_at) values ($1, $2, $3, $4, $5, $6)`,
        [toDbId(id), coach.id, toDbId(clientId), price, status, createdAt],
      );
  }
});

test.each(Object.entries(SITUATIONS))('%s', async (title, { money }) => {
  for (const { id } of stories.get(title)?.clients ?? []) {
    // The cast to float8 gives a JavaScript number that can be compared with the application's
    // result.
    const [counted] = await app.backend().sql('select app.client_money($1)::float8 as server', [toDbId(id)]);
    // Sessions of a partner or a ward are charged to the owner of the contract, so the second
    // client's own account stays at 0.
    const expected = id === stories.get(title)?.contract.clientId ? money : 0;
    // Both sides are held against the written figure and not just against each other, so a mistake
    // they share fails too. Comparing them in one object shows both values at once.
    expect({ application: moneyOnAccount(id, state), ...counted }).toEqual({ application: expected, server: expected });
  }
});

/** The steps follow one another by a minute. */
function storyOf({ contract: terms, other, steps }: Situation) {
  const owner = aClient({ id: createId('c') });
  // A ward is tied to the owner through his own record, a partner through the contract.
  const second = aClient({ id: createId('c'), ...(other === 'ward' && { payerClientId: owner.id }) });
  const contract = aContract({
    id: createId('ac'),
    clientId: owner.id,
    sessionsTotal: 2,
    priceSnapshot: 1000,
    ...(other === 'partner' && { pairClientId: second.id }),
    ...terms,
  });
  // The first step falls on 09:10, the third on 09:12. The minutes stay valid for up to fifty
  // steps.
  const created = steps.map((step, at) => ({ step, createdAt: `2026-03-02T09:${10 + at}:00.000Z` }));
  // Every payment is tied to the contract, forgiven sums included. That is why one of 1000 on a
  // cancelled package does not cover the 300 owed for a program.
  const of = { clientId: owner.id, contractId: contract.id };
  const payments = created.flatMap(({ step, createdAt }) =>
    'amount' in step ? aPayment({ id: createId('pay'), ...of, ...step, createdAt }) : [],
  );
  // Programs cost 300 throughout and carry no contract; this is the -300 in the situations above.
  const programPurchases = created.flatMap(({ step, createdAt }) =>
    step.kind === 'program'
      ? aProgramPurchase({ id: createId('prp'), clientId: owner.id, price: 300, status: step.status, createdAt })
      : [],
  );
  // A held step yields two records, a finished session and the event that charges it. They travel
  // as a pair and are separated in the result.
  const trainings = created.flatMap(({ step, createdAt }) => {
    if (step.kind !== 'held') return [];
    // Whoever trains, the charge goes to the owner's contract. A step by 'other' needs the
    // situation to name `other`, since the second client is otherwise left out of the result.
    const clientId = step.by ? second.id : owner.id;
    const session = aSession({ id: createId('se'), clientId, contractId: contract.id, status: 'done' });
    // Without units no delta is passed on, and the event counts as one session.
    const { units: delta, event: type = 'session_deducted' } = step;
    const charge = { contractId: contract.id, sessionId: session.id, type, ...(delta && { delta }) };
    return { session, charge: anEvent({ id: createId('ce'), ...charge, createdAt }) };
  });
  // A correction is an event with no session, marked by the prefix of its reason. It moves the
  // room in the package and costs nothing itself: after -1 a package of two has room for one, so
  // the second session held is 500 beyond it; after +1 three sessions fit.
  const corrections = created.flatMap(({ step, createdAt }) => {
    if (step.kind !== 'correction') return [];
    const type = step.change < 0 ? 'session_deducted' : 'session_deduction_reversed';
    const reason = `${MANUAL_CORRECTION_PREFIX}Другое`;
    return anEvent({ id: createId('ce'), contractId: contract.id, type, reason, createdAt });
  });
  return {
    contract,
    clients: other ? [owner, second] : [owner],
    payments,
    programPurchases,
    sessions: trainings.map(({ session }) => session),
    contractEvents: [...trainings.map(({ charge }) => charge), ...corrections],
  };
}
