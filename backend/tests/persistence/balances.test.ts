/** Random histories of packages and money, made by the coach's own actions. The server counts the same accounts. */
import { expect, test } from 'vitest';
import { sumOf } from '@/core/arithmetic';
import { nowInstant } from '@/core/dates/instant';
import { patched } from '@/core/fields';
import { createId } from '@/core/ids/createId';
import { toDbId } from '@/core/ids/dbIds';
import { roundMoney } from '@/model/money/amounts';
import { clientAccountMoves } from '@/model/money/balance/accountMoves';
import { moneyOnAccount } from '@/model/money/balance/balanceSummary';
import { isRefunded } from '@/model/money/balance/contractCost';
import { sessionOverPackageWarning } from '@/model/money/charges/overPackageWarning';
import { findContract, isRunningContract } from '@/model/money/contracts/contractIndex';
import { EMPTY_ISSUE_DRAFT, issueQuote, withIssueChoice } from '@/model/money/contracts/issueDraft';
import { reconcileMergedLog } from '@/model/money/contracts/mergedLog';
import { forgivenPayments, refundOffer } from '@/model/money/payments/closingPayments';
import { clientPaidTotal } from '@/model/money/payments/paymentSums';
import { durationHoursPatch, SESSION_UNITS } from '@/model/money/sessionUnits';
import { mayUseContract } from '@/model/money/sharing/usableContracts';
import { byId } from '@/model/slices/sliceIndex';
import { aClient, aPayment, aService, aSession, aState, aVariant } from '@/model/testing/samples';
import type { ActionContext } from '@/state/actions/actionContext';
import { createAppActions } from '@/state/actions/appActions';
import { appReducer } from '@/state/appReducer';
import { coachWith } from '../sync/devices';
import { setUpApplication } from './application';

const app = setUpApplication();
/**
 * The six pairs take 16 steps each, 96 in all, and every step ends with a save and one server
 * count per member.
 */
const STEPS_OF_A_PAIR = 16;
/**
 * Repeated names are weights for the random draw: 'hold' fills 4 of the 17 places and 'correct' 3,
 * so sessions and corrections come up more often than any way of closing a package.
 */
const ACTIONS = [
  ...['issue', 'pay', 'refund', 'forgive', 'cancel', 'complete', 'undo', 'delete'],
  ...['hold', 'hold', 'hold', 'hold', 'hold again', 'resize', 'correct', 'correct', 'correct'],
] as const;

test('whatever the coach does, nobody owes what he got back or can spend what never came', async () => {
  // Every other payer has a ward; the rest train in pairs. Each may have packages of his own too.
  const payers = Array.from({ length: 6 }, () => aClient({ id: createId('c') }));
  const others = payers.map(({ id }, at) => aClient({ id: createId('c'), ...(at % 2 === 0 && { payerClientId: id }) }));
  const personal = aService({ id: createId('svc') });
  const pair = aService({ id: createId('svc'), sessionType: 'pair' });
  // Each service is sold as 3 sessions for 1000 and as 1 session for 500. A third of 1000 is no
  // whole number of hundredths, so a package used in part puts the rounding to work.
  const variants = [personal, pair].flatMap((service) =>
    [3, 1].map((sessionsCount) =>
      aVariant({ id: createId('sv'), serviceId: service.id, sessionsCount, price: sessionsCount === 1 ? 500 : 1000 }),
    ),
  );
  let state = aState({ clients: [...payers, ...others], services: [personal, pair], serviceVariants: variants });
  const { page } = await coachWith(app.backend(), state);
  // The actions work on the variable state of this test: dispatch folds them through appReducer at
  // once, so the next call of money() already sees their result. The other callbacks describe an
  // app with nothing under way; saving to the backend is left to page.save at the end of each
  // step.
  const context: ActionContext = {
    getState: () => state,
    dispatch(...actions) {
      state = actions.reduce(appReducer, state);
    },
    dataStore: page,
    confirmationsInFlight: new Set(),
    unansweredBookings: new Map(),
    removeFilesWhenSaved() {},
    isSettled: () => true,
    whenSettled: async () => {},
    reload() {},
    refresh: async () => true,
    isSaving: () => false,
    signOut() {},
    closeDeletedAccount() {},
  };
  const coach = createAppActions(context);
  let seed = 7;
  // The fixed seed gives the same draws on every run, so a failure can be repeated; one more or
  // one fewer call changes all the draws after it. The first draw turns 7 into 337897, and
  // random(4) yields 1. The product stays below 2^53 and is therefore exact. With 0 as the bound
  // the result is NaN.
  const random = (below: number) => {
    seed = (seed * 48_271) % 2_147_483_647;
    return seed % below;
  };

  for (const [at, payer] of payers.entries()) {
    const other = others[at] ?? payer;
    const members = [payer.id, other.id];
    const log: string[] = [];
    const money = (clientId: string) => moneyOnAccount(clientId, state);
    const running = () => state.activeContracts.filter((it) => members.includes(it.clientId) && isRunningContract(it));
    // One issue in four goes to the other member. A pair package needs a partner without a payer
    // and the payer as its buyer, and is then chosen two times out of three. The amount paid runs
    // from 100 to 1200 against prices of 500 and 1000, so too little, the exact price and too much
    // can all occur.
    const issue = () => {
      const clientId = random(4) === 0 ? other.id : payer.id;
      const inPair = !other.payerClientId && clientId === payer.id && random(3) > 0;
      const service = inPair ? pair : personal;
      const variant = variants.filter(({ serviceId }) => serviceId === service.id)[random(2)] ?? null;
      const draft = {
        ...withIssueChoice(EMPTY_ISSUE_DRAFT, variant),
        partnerId: inPair ? other.id : '',
        paidNow: random(2) === 0,
        paidAmount: String(100 * (1 + random(12))),
      };
      // The quote has to be taken before the package is issued, since it foretells the account
      // afterwards. Without a quote the comparison is with undefined, so the step fails instead of
      // passing unnoticed.
      const quote = issueQuote(draft, clientId, state, '2026-03-20');
      if (quote) coach.issueContract(clientId, quote.terms, true, quote.payment);
      expect(money(clientId), log.join()).toBe(quote?.account.after);
    };

    for (let step = 0; step < STEPS_OF_A_PAIR; step++) {
      // An index past the end of the list means that a package is issued. With two running
      // packages the draws 2 and 3 miss, so about half the steps add one, and a pair that has none
      // starts with an issue.
      const contract = running()[random(4)];
      const clientId = contract?.clientId ?? payer.id;
      const before = money(clientId);
      const action = contract ? (ACTIONS[random(ACTIONS.length)] ?? 'issue') : 'issue';
      log.push(`${action} at ${before}`);
      if (!contract || action === 'issue') issue();
      else if (action === 'pay') {
        // Half of the payments name the package and half go to the account without one.
        const contractId = random(2) === 0 ? contract.id : null;
        coach.addPayment(aPayment({ id: createId('pay'), clientId, contractId, amount: 100 * (1 + random(12)) }));
      } else if (action === 'hold') {
        // Either member may train if the package admits him. If it admitted neither, random(0)
        // would give NaN, the lookup would find nothing, and the owner of the package would be
        // used.
        const trains = members.filter((id) => mayUseContract(contract, id, id === other.id ? other.payerClientId : ''));
        const session = aSession({
          id: createId('se'),
          clientId: trains[random(trains.length)] ?? clientId,
          contractId: contract.id,
          date: `2026-03-${10 + random(10)}`,
          status: 'done',
          ...durationHoursPatch(SESSION_UNITS[random(SESSION_UNITS.length)]),
        });
        // Asked before the session is added, because the warning has to foretell the charge from
        // the state without it.
        const warning = sessionOverPackageWarning(session, state);
        coach.addSession(session);
        // The package is read back from the stored session, so the check follows what addSession
        // has really written. Sessions on a refunded package are left out of the comparison.
        const charged = findContract(state.activeContracts, byId(state.sessions).get(session.id)?.contractId);
        if (charged && !isRefunded(charged, state.payments)) {
          // Without a warning the owner's balance must not move at all. The precision of 1 allows
          // a difference below 0.05, as the foretold amount comes from a text.
          expect(before - money(clientId), log.join()).toBeCloseTo(amountIn(warning), 1);
        }
      } else if (action === 'undo' || action === 'delete' || action === 'hold again' || action === 'resize') {
        // 'hold again' picks among planned sessions, which 'undo' produces; the other three pick
        // among those done.
        const status = action === 'hold again' ? 'planned' : 'done';
        const own = state.sessions.filter((it) => members.includes(it.clientId) && it.status === status);
        // For an empty list the bound becomes 1, the index 0 and the session undefined, so the
        // step changes nothing.
        const session = own[random(own.length || 1)];
        if (session && action === 'delete') coach.deleteSession(session.id);
        else if (session && action === 'resize') {
          const length = durationHoursPatch(SESSION_UNITS[random(SESSION_UNITS.length)]);
          // The undefined comes first so that a length patch without durationHours does not leave
          // the old duration standing.
          coach.updateSession(patched(session, { durationHours: undefined, ...length }));
        } else if (session) coach.updateSession({ ...session, status: action === 'undo' ? 'planned' : 'done' });
      } else if (action === 'correct') {
        // The correction runs from -2 to 2 sessions, zero included. Whatever its sign, it may not
        // lower the client's balance.
        coach.adjustContractSessions(contract.id, random(5) - 2, 'Другое');
        expect(money(clientId), log.join()).toBeGreaterThanOrEqual(before);
      } else if (action === 'refund') {
        const offer = refundOffer(contract, state);
        if (offer.amount > 0) coach.refundContract(contract, offer);
        // A refund may bring the balance nearer to zero but not across it: from 300 it must end
        // between 0 and 300, from -200 between -200 and 0.
        expect(money(clientId), log.join()).toBeGreaterThanOrEqual(Math.min(before, 0));
        expect(money(clientId), log.join()).toBeLessThanOrEqual(Math.max(before, 0));
      } else if (action === 'forgive') {
        // Only a debt is forgiven. A balance of -400 calls for 400 and ends at exactly 0; a
        // balance of 250 calls for 0 and stays 250.
        for (const row of forgivenPayments(clientId, Math.max(0, -before), state, '2026-03-20', nowInstant())) {
          coach.addPayment(row);
        }
        expect(money(clientId), log.join()).toBe(Math.max(0, before));
      } else {
        coach[action === 'cancel' ? 'cancelContract' : 'completeContract'](contract.id);
        // The money of a refunded package has been settled already, so closing it must not settle
        // it a second time.
        if (isRefunded(contract, state.payments)) expect(money(clientId), log.join()).toBe(before);
      }

      // toBe compares the array itself, not its contents: reconciling a log that one device has
      // written must find nothing to change and hand back the same array.
      expect(reconcileMergedLog(state, nowInstant()).activeContracts, log.join()).toBe(state.activeContracts);
      // The save has to come before the count below, which sees only stored rows.
      await page.save(state);
      for (const id of members) {
        const received = roundMoney(clientPaidTotal(id, state.payments));
        expect(money(id), log.join()).toBeLessThanOrEqual(received);
        const own = running().filter((it) => it.clientId === id);
        // Refunding all his running packages together may not pay out more than he has paid in.
        // Checking each offer alone would miss the same money being offered twice.
        expect(roundMoney(sumOf(own, (it) => refundOffer(it, state).amount)), log.join()).toBeLessThanOrEqual(received);
        const moves = sumOf(clientAccountMoves(id, state), (move) => move.money ?? 0);
        expect(roundMoney(moves), log.join()).toBe(money(id));
        const counted = await app.backend().sql('select app.client_money($1)::float8 as money', [toDbId(id)]);
        expect(counted, log.join()).toEqual([{ money: money(id) }]);
      }
    }
  }
});

/** What the session form foretells for a session beyond its package. */
function amountIn(warning: string | null): number {
  // From '» · 1 333,33' the pattern takes '1 333,33'; without spaces and with a point for the
  // comma it becomes 1333.33. A null warning, or one without an amount, gives 0.
  const [, amount = '0'] = warning?.match(/» · ([\d\s,]+)/) ?? [];
  return Number(amount.replace(/\s/g, '').replace(',', '.'));
}
