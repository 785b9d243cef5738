/** What the others owe, have paid for and can still be charged, once a client of theirs has been deleted. */
import { expect, test } from 'vitest';
import { createId } from '@/core/ids/createId';
import { toDbId } from '@/core/ids/dbIds';
import { moneyOnAccount } from '@/model/money/balance/balanceSummary';
import { uncoveredHeldSessions } from '@/model/money/charges/uncoveredSessions';
import { sumEarned } from '@/model/statistics/periodStats';
import { earningsBetween } from '@/model/statistics/statsInput';
import { aClient, aContract, anEvent, aPayment, aSession, aState } from '@/model/testing/samples';
import { setUpApplication } from '../persistence/application';
import { newBooking, takeCard } from '../support/people';
import { call, day, read } from '../support/steps';
import { coachWith, newDevice } from './devices';
import { AT } from './everySlice';
import { launch, type Running } from './launch';

const app = setUpApplication();
/**
 * Four trainings on a package of two for 2000, so 1000 each: two use up the package, two go beyond
 * it, and the whole comes to 4000.
 */
const DAYS = ['2026-03-01', '2026-03-02', '2026-03-03', '2026-03-04'];

test.each([
  ['his partner, on his package', 'his', 4000],
  ['his partner, on hers', 'hers', 4000],
  ['his ward', "a payer's", 0],
])('a client loses %s: he owes what he owed, and nothing is charged twice', async (_, whose, earned) => {
  const [she, he, contractId] = [createId('c'), createId('c'), createId('ac')];
  // In the first two cases both train together on one package. In the third she trains alone and
  // he pays for her.
  const inPair = whose !== "a payer's";
  const contract = aContract({
    id: contractId,
    ...(whose === 'hers'
      ? { clientId: she, pairClientId: he }
      : { clientId: he, ...(inPair && { pairClientId: she }) }),
    sessionsTotal: 2,
    sessionsLeft: 2,
    priceSnapshot: 2000,
  });
  const clients = [aClient({ id: he }), aClient({ id: she, ...(!inPair && { payerClientId: he }) })];
  const contractEvents = [anEvent({ id: createId('ce'), contractId, type: 'contract_activated', createdAt: AT })];
  const { coach, device } = await coachWith(
    app.backend(),
    aState({ clients, activeContracts: [contract], contractEvents }),
  );
  const laptop = await launch(device);
  for (const date of DAYS) {
    // A pair gets a session for each of the two on every date, eight in all, yet a date is earned
    // once: 4 x 1000, not 8 x 1000.
    for (const clientId of inPair ? [she, he] : [she]) {
      laptop.addSession(aSession({ id: createId('se'), clientId, date, status: 'done', contractId }));
    }
  }
  laptop.completeContract(contractId);
  await laptop.saved();
  // Kept while both clients are still there, for the import at the end.
  const backup = laptop.state();

  async function books({ state }: Running) {
    const { sessions, contractEvents: log, activeContracts } = state();
    // The same debt is asked of the app and of the database, so the two calculations are held to
    // each other as well as to the expected sum.
    const [server] = await app.backend().sql('select app.client_money($1)::float8 as money', [toDbId(he)]);
    return {
      owed: [moneyOnAccount(he, state()), server?.['money']],
      uncharged: uncoveredHeldSessions(he, '', sessions, log, activeContracts).length,
      earned: sumEarned(earningsBetween(state(), '2026-03-01', '2026-03-31')),
    };
  }
  const reloaded = () => launch(newDevice(coach));
  const before = await books(laptop);
  // The debt lies with the holder of the package. If it is hers he owes 0; otherwise he owes 4000,
  // her trainings as his ward included.
  const owed = whose === 'hers' ? 0 : -4000;
  expect(before).toEqual({ owed: [owed, owed], uncharged: 0, earned: 4000 });

  await laptop.removeClient(she);
  await laptop.saved();
  // His debt must not move, though the sessions of the deleted client are gone. The earnings stay
  // at 4000 for a pair, where his own sessions remain, and fall to 0 for the ward, where none do.
  expect(await books(laptop)).toEqual({ ...before, earned });
  const phone = await reloaded();
  expect(await books(phone)).toEqual({ ...before, earned });

  const [last] = phone.state().sessions;
  // After the ward's deletion no session is left, so this part runs for the pairs. Taking back one
  // of the four dates leaves 3 x 1000 = 3000.
  if (last) {
    phone.updateSession({ ...last, status: 'planned' });
    await phone.saved();
    expect(await books(await reloaded())).toMatchObject({ uncharged: 0, earned: 3000 });
  }
  // The backup brings her back with her sessions, and a new device must then show the same figures
  // as before the deletion.
  phone.importState(backup);
  await phone.saved();
  expect(await books(await reloaded())).toEqual(before);
});

test('an offer that a client has accepted gives him no hour once he is deleted', async () => {
  const he = aClient({ id: createId('c') });
  // The payment belongs to no package, so he has money on account but no contract.
  const payments = [aPayment({ id: createId('pay'), clientId: he.id, contractId: null })];
  const { coach, device } = await coachWith(app.backend(), aState({ clients: [he], payments }));
  const card = { coach_id: coach.id, client_id: toDbId(he.id) };
  const client = { ...(await takeCard(app.backend(), coach, card)), card };
  const id = await newBooking(client);
  const laptop = await launch(device);
  // The order makes the risky state: he asks, the coach offers another hour, he accepts, and the
  // laptop learns of it by the refresh just before the deletion.
  await laptop.counterBookingRequest(laptop.state().bookingRequests[0]?.id ?? '', day(4), '12:00');
  await call(client, 'accept_counter_offer', { p_request: id });
  await laptop.refreshBookingRequests();

  await laptop.removeClient(he.id);
  expect(laptop.state().bookingRequests).toEqual([]);
  await laptop.saved();
  // The request leaves the coach's list at once, but its row stays on the server as withdrawn. The
  // new device then shows that no session came of the accepted offer.
  expect(await read(coach, 'booking_requests')).toMatchObject([{ status: 'withdrawn' }]);
  expect((await launch(newDevice(coach))).state().sessions).toEqual([]);
});
