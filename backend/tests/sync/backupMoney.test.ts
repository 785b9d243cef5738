/** Money that has changed hands after a backup, once that is restored over the living account. */
import { expect, test } from 'vitest';
import { todayLocalDate } from '@/core/dates/localDate';
import { createId } from '@/core/ids/createId';
import { toDbId } from '@/core/ids/dbIds';
import { clientBalanceSummary } from '@/model/money/balance/balanceSummary';
import { contractsOfClient } from '@/model/money/contracts/contractIndex';
import { refundOffer } from '@/model/money/payments/closingPayments';
import { confirmedPaymentsOfClient } from '@/model/money/payments/paymentSums';
import { aClient, aPayment, aProgram, aSession, aState } from '@/model/testing/samples';
import { backupText, parseBackupFile } from '@/persistence/local/backupFile';
import { withKeptRecords } from '@/persistence/local/keptRecords';
import { setUpApplication } from '../persistence/application';
import { takeCard } from '../support/people';
import { add, day } from '../support/steps';
import { coachWith, newDevice } from './devices';
import { launch, type Running } from './launch';

const app = setUpApplication();

/**
 * One price for nearly everything here, so the sums stay easy to follow: a package costs 36,000
 * and the later steps add or take back 36,000, 30,000, 10,000 or a program at 900.
 */
const PRICE = 36_000;
const TERMS = { service: null, variant: null, sessions: 8, expiryDays: null } as const;

type Step =
  | 'set the price'
  | 'pay'
  | 'pay a part'
  | 'claim'
  | 'buy'
  | 'refund'
  | 'cancel'
  | 'buy a program'
  | 'refund the program';

/** Of clients who had a package before, which was paid if it had a price, and trained on it once. */
const HISTORIES: readonly (readonly Step[])[] = [
  ['pay', 'buy'],
  ['buy', 'pay a part'],
  ['claim', 'refund'],
  ['claim', 'buy', 'refund'],
  ['pay', 'buy', 'refund', 'refund'],
  ['cancel', 'buy'],
  ['set the price', 'buy'],
  ['refund', 'cancel', 'buy'],
  ['pay a part', 'buy a program', 'refund the program', 'refund'],
];

test('whoever has bought or paid something since owes what he did, and has what he had', {
  timeout: 60_000,
}, async () => {
  // The joined steps become the name, for example "pay,buy". The compared accounts carry that
  // name, so a failed comparison shows which history went wrong.
  const clients = HISTORIES.map((steps) => aClient({ id: createId('c'), name: steps.join(), shopEnabled: true }));
  const program = aProgram({ id: createId('p'), sale: { onSale: true, price: 900, text: '' } });
  const { coach, device } = await coachWith(app.backend(), aState({ clients, programs: [program] }));
  const page = await launch(device);
  // The amount is what is paid in cash at once, apart from the price: issue(id, 36_000) sells a
  // paid package, issue(id, 0) one that leaves 36,000 open.
  const issue = (clientId: string, amount: number, price = PRICE) =>
    page.issueContract(clientId, { ...TERMS, price, sessionType: 'personal' }, false, { amount, method: 'cash' });
  for (const [at, { id: clientId }] of clients.entries()) {
    // A history that sets the price later starts with a package at 0 and a payment of 0. Its later
    // step then raises the price to 36,000 with nothing paid against it.
    const price = HISTORIES[at]?.includes('set the price') ? 0 : PRICE;
    issue(clientId, price, price);
    const session = aSession({ id: createId('se'), clientId, date: todayLocalDate(), status: 'planned' });
    page.addSession(session);
    page.mark(session.id, 'done');
  }
  await page.saved();
  // The backup is taken between the two loops. It holds the first package and its one training,
  // while all that the steps below do is younger than the file.
  const file = backupText(page.state(), coach.id);

  for (const [at, { id: clientId }] of clients.entries()) {
    const names = { coach_id: coach.id, client_id: toDbId(clientId) };
    const client = await takeCard(app.backend(), coach, names);
    const own = <T extends { readonly clientId: string }>(records: readonly T[]) =>
      records.filter((record) => record.clientId === clientId);
    // Read once, before any step runs. After 'buy' the client has a second package, but paying and
    // cancelling still aim at the first one.
    const contractId = own(page.state().activeContracts)[0]?.id ?? '';
    const pay = (amount: number) =>
      page.addPayment(aPayment({ id: createId('pay'), clientId, contractId, amount, paidAt: todayLocalDate() }));
    const steps: Readonly<Record<Step, () => unknown>> = {
      'set the price'() {
        for (const contract of own(page.state().activeContracts)) page.setContractPrice(contract, PRICE);
      },
      pay: () => pay(PRICE),
      'pay a part': () => pay(10_000),
      buy: () => issue(clientId, 0),
      cancel: () => page.cancelContract(contractId),
      async claim() {
        // The claim is written as the client, straight to the server, so the page knows nothing of
        // it until it refreshes. Confirming before the refresh would find no claim to confirm.
        await add(client, 'payment_claims', { ...names, amount: 30_000, paid_on: day(0) });
        await page.refreshPaymentClaims();
        for (const { id } of own(page.state().paymentClaims)) await page.confirmPaymentClaim(id);
      },
      refund() {
        // The offers are worked out from the current state at each call, so the second refund in a
        // history sees what the first has left. The last package with something to give back is
        // taken.
        const offers = contractsOfClient(page.state().activeContracts, clientId).map((contract) => ({
          contract,
          offer: refundOffer(contract, page.state()),
        }));
        const last = offers.findLast(({ offer }) => offer.amount > 0);
        // A refund that finds nothing must stop the test, or the history would pass without having
        // tested a refund.
        if (!last) throw new Error('Nothing can go back');
        page.refundContract(last.contract, last.offer);
      },
      async 'buy a program'() {
        // As with a claim, the purchase is stored from the client's side and reaches the page
        // through the refresh.
        const bought = { program_id: toDbId(program.id), program_name: program.name, price: 900 };
        await add(client, 'program_purchases', { ...names, ...bought });
        await page.refreshProgramPurchases();
      },
      async 'refund the program'() {
        for (const { id } of own(page.state().programPurchases)) await page.refundProgramPurchase(id);
      },
    };
    for (const step of HISTORIES[at] ?? []) {
      await steps[step]();
      // Waiting after each step puts the steps on the server in the order of the history.
      await page.saved();
    }
  }
  // Each payment becomes one line of kind, amount and package, so one that has moved to another
  // package counts as a difference. Sorting keeps the order of the records out of the comparison.
  const accounts = ({ state }: Running) =>
    clients.map(({ id, name }) => ({
      name,
      ...clientBalanceSummary(id, todayLocalDate(), state()),
      payments: confirmedPaymentsOfClient(state().payments, id)
        .map(({ kind, amount, contractId }) => `${kind} ${amount} ${contractId}`)
        .sort(),
    }));
  // Taken before the import, since the import replaces the state from which the accounts are
  // worked out.
  const before = accounts(page);

  // The parsed backup is joined with records of the living state before it is imported; the file
  // alone knows nothing of the steps.
  page.importState(withKeptRecords(parseBackupFile(file, coach.id).state, page.state()));
  expect(accounts(page)).toEqual(before);
  await page.saved();
  // The second look comes from a new device after the save, so it tests what reached the server
  // and not just what the page shows.
  expect(accounts(await launch(newDevice(coach)))).toEqual(before);
});
