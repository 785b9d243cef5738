/** Random histories of packages and money, made by the coach's own actions. The server counts the same accounts. */
import { expect, test } from 'vitest';
import { sumOf } from '@/core/arithmetic';
import { createId } from '@/core/ids/createId';
import { toDbId } from '@/core/ids/dbIds';
import { roundMoney } from '@/model/money/amounts';
import { clientAccountMoves } from '@/model/money/balance/accountMoves';
import { moneyOnAccount } from '@/model/money/balance/balanceSummary';
import { isRunningContract } from '@/model/money/contracts/contractIndex';
import { forgivenPayments, refundOffer } from '@/model/money/payments/closingPayments';
import { clientPaidTotal } from '@/model/money/payments/paymentSums';
import { aClient, aPayment, aService, aSession, aState, aVariant } from '@/model/testing/samples';
import { type ActionContext, stampNow } from '@/state/actions/actionContext';
import { createAppActions } from '@/state/actions/appActions';
import { appReducer } from '@/state/appReducer';
import { coachWith } from '../sync/devices';
import { setUpApplication } from './application';

const app = setUpApplication();
const STEPS_OF_A_CLIENT = 12;

test('whatever the coach does, nobody owes what he got back or can spend what never came', async () => {
  const clients = Array.from({ length: 8 }, () => aClient({ id: createId('c') }));
  const service = aService({ id: createId('svc') });
  const variants = [3, 1].map((sessionsCount) =>
    aVariant({ id: createId('sv'), serviceId: service.id, sessionsCount, price: sessionsCount === 1 ? 500 : 1000 }),
  );
  let state = aState({ clients, services: [service], serviceVariants: variants });
  const { page } = await coachWith(app.backend(), state);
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
    signOut() {},
    closeDeletedAccount() {},
  };
  const coach = createAppActions(context);
  let seed = 7;
  const random = (below: number) => {
    seed = (seed * 48_271) % 2_147_483_647;
    return seed % below;
  };

  for (const { id: clientId } of clients) {
    const log: string[] = [];
    const money = () => moneyOnAccount(clientId, state);
    const running = () => state.activeContracts.filter((it) => it.clientId === clientId && isRunningContract(it));
    const issue = () => {
      const variant = variants[random(2)] ?? aVariant();
      const terms = { sessions: variant.sessionsCount, price: variant.price, expiryDays: null } as const;
      const payment = { amount: 100 * (1 + random(12)), method: 'card' } as const;
      const paidNow = random(2) === 0 ? payment : null;
      coach.issueContract(clientId, { ...terms, service, variant, sessionType: 'personal' }, true, paidNow);
    };

    for (let step = 0; step < STEPS_OF_A_CLIENT; step++) {
      const contract = running()[random(3)];
      const before = money();
      const action = contract
        ? (['issue', 'pay', 'hold', 'hold', 'hold', 'refund', 'forgive', 'cancel', 'complete'] as const)[random(9)]
        : 'issue';
      log.push(`${action} at ${before}`);
      if (!contract || action === 'issue') issue();
      else if (action === 'pay') {
        const contractId = random(2) === 0 ? contract.id : null;
        coach.addPayment(aPayment({ id: createId('pay'), clientId, contractId, amount: 100 * (1 + random(12)) }));
      } else if (action === 'hold') {
        const date = `2026-03-${10 + random(20)}`;
        coach.addSession(aSession({ id: createId('se'), clientId, contractId: contract.id, date, status: 'done' }));
      } else if (action === 'refund') {
        const offer = refundOffer(contract, state);
        if (offer.amount > 0) coach.refundContract(contract, offer);
        expect(money(), log.join()).toBeGreaterThanOrEqual(Math.min(before, 0));
        expect(money(), log.join()).toBeLessThanOrEqual(Math.max(before, 0));
      } else if (action === 'forgive') {
        for (const row of forgivenPayments(clientId, Math.max(0, -before), state, '2026-03-20', stampNow())) {
          coach.addPayment(row);
        }
        expect(money(), log.join()).toBe(Math.max(0, before));
      } else {
        coach[action === 'cancel' ? 'cancelContract' : 'completeContract'](contract.id);
        const wasRefunded = state.payments.some((it) => it.kind === 'refund' && it.contractId === contract.id);
        if (wasRefunded) expect(money(), log.join()).toBe(before);
      }

      const received = roundMoney(clientPaidTotal(clientId, state.payments));
      expect(money(), log.join()).toBeLessThanOrEqual(received);
      const offered = roundMoney(sumOf(running(), (it) => refundOffer(it, state).amount));
      expect(offered, log.join()).toBeLessThanOrEqual(received);
      const moves = sumOf(clientAccountMoves(clientId, state), (move) => move.money ?? 0);
      expect(roundMoney(moves), log.join()).toBe(money());
      await page.save(state);
      const counted = await app.backend().sql('select app.client_money($1)::float8 as money', [toDbId(clientId)]);
      expect(counted, log.join()).toEqual([{ money: money() }]);
    }
  }
});
