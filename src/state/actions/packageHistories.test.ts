/**
 * Clients come week after week, alone and as a couple, while packages are sold, refunded, ended and put right around their
 * series. Every hour that was held is paid once, and nobody owes one while a package that fits has sessions left.
 *
 * HISTORY_SEEDS=1-500 HISTORY_STEPS=60 makes more and longer histories.
 */
import { expect, test, vi } from 'vitest';
import { addDays, todayLocalDate } from '@/core/dates/localDate';
import { sameValue } from '@/core/fields';
import { debtOfClient } from '@/model/money/balance/balanceSummary';
import { isChargedContract, isRefunded } from '@/model/money/balance/contractCost';
import { unsettledSessions } from '@/model/money/charges/uncoveredSessions';
import { isManualCorrection } from '@/model/money/contracts/contractEvents';
import { isRunningContract } from '@/model/money/contracts/contractIndex';
import { contractOverageUnits, contractsChargedFor } from '@/model/money/contracts/deductedUnits';
import { contractsOnDay } from '@/model/money/packages/burntPackages';
import { refundOffer } from '@/model/money/payments/closingPayments';
import { activeContractsForClient, isForSamePeople } from '@/model/money/sharing/usableContracts';
import type { Contract } from '@/model/records/contract';
import type { Service } from '@/model/records/service';
import type { Session, SessionStatus } from '@/model/records/session';
import { compareByDateTime } from '@/model/sessions/sessionOrder';
import { aClient, aService, aSession, aState, aVariant } from '@/model/testing/samples';
import { completeExpiredPackages } from '@/state/store/catchUp';
import { settledStore, withFakeClock } from '@/state/testing/runningStore';

withFakeClock();

/**
 * A range such as 5-9 runs seeds 5 to 9. A single number leaves lastSeed at its default,
 * firstSeed, so HISTORY_SEEDS=7 replays just that one history.
 */
const [firstSeed = 1, lastSeed = firstSeed] = (process.env['HISTORY_SEEDS'] ?? '1-40').split('-').map(Number);
const SEEDS = Array.from({ length: lastSeed - firstSeed + 1 }, (_, at) => firstSeed + at);
const STEPS = Number(process.env['HISTORY_STEPS'] ?? 40);
const KINDS = ['personal', 'pair'] as const;
const PRICE = 1000;

test.each(SEEDS)(`history %i of ${STEPS} steps`, async (seed) => {
  // Every choice in the history hangs on this number, so the same seed repeats it choice for
  // choice. Each call of random moves it on: a call added, dropped or reordered changes all that
  // follows. It must not start at 0, because the multiplication would keep it there.
  let last = seed * 7919;
  function random(below: number): number {
    // The product stays below 2^53, so it is exact. Seed 1 starts at 7919 and first gives
    // 382258049; random(10) then returns 9, which sends the first step to change().
    last = (last * 48_271) % 2_147_483_647;
    return last % below;
  }
  // An empty list gives undefined, since last % 0 is NaN, but the draw still moves the generator
  // on.
  const oneOf = <T>(list: readonly T[]): T | undefined => list[random(list.length)];

  const clients = [aClient(), aClient({ id: 'c2' }), aClient({ id: 'son', payerClientId: 'c1' })];
  const services = KINDS.map((sessionType) => aService({ id: sessionType, sessionType }));
  const serviceVariants = KINDS.map((serviceId) => aVariant({ id: `of ${serviceId}`, serviceId }));
  const { actions, state, store } = await settledStore(aState({ clients, services, serviceVariants }));
  const log: string[] = [];
  const faults: string[] = [];
  // Numbers packages and sessions alike and also sets the hour of each series, so it must only go
  // up.
  let made = 0;
  const contractOf = (id: string | null | undefined) => state().activeContracts.find((it) => it.id === id);
  const beyond = (contract: Contract | undefined) =>
    contract ? contractOverageUnits(contract, state().contractEvents) : 0;
  const isPaidBack = (contract: Contract) => isRunningContract(contract) && isRefunded(contract, state().payments);
  const left = () => state().activeContracts.map(({ id, sessionsLeft }) => `${id}: ${sessionsLeft}`);

  function sell(): string {
    const sessionType = oneOf(KINDS) ?? 'personal';
    // Two times in three the package is for the last listed service of its kind. Otherwise service
    // is undefined, no variant matches, and the package is sold with null for both.
    const service = random(3) > 0 ? state().services.findLast((it) => it.sessionType === sessionType) : undefined;
    const variant = state().serviceVariants.find(({ serviceId }) => serviceId === service?.id) ?? null;
    const [clientId = '', pairClientId = ''] = random(2) > 0 ? ['c1', 'c2'] : ['c2', 'c1'];
    const sessions = 1 + random(4);
    const price = sessions * PRICE;
    const contractId = `p${++made}`;
    // Has to be read before the sale: these packages are running and not refunded, and the check
    // at the end compares their status from before with the one they have afterwards.
    const kept = state().activeContracts.filter((it) => isRunningContract(it) && !isPaidBack(it));
    const owed = debtOfClient(clientId, state());
    actions.issueContract(
      clientId,
      {
        ...{ service: service ?? null, variant, sessions, price, sessionType, contractId },
        expiryDays: random(4) > 0 ? null : 14,
        ...(sessionType === 'pair' && { pairClientId }),
      },
      true,
      random(2) > 0 ? { amount: price, method: 'cash' } : null,
    );
    const sold = contractOf(contractId);
    const before = state().activeContracts.findLast((it) => sold && it !== sold && isForSamePeople(it, sold));
    // Sessions already missing from the new package went to what was owed, at PRICE each. With
    // 3000 owed, 4 sessions bought and 2 left, 3000 - 1000 * (4 - 2) leaves 1000 owed.
    const stillOwed = owed - PRICE * (sessions - (sold?.sessionsLeft ?? 0));
    // While the new package has sessions left and its buyer still owes, nothing may stand beyond
    // the previous package of the same people. One manual correction anywhere in the history
    // switches this check off from then on.
    const isLeft = sold?.sessionsLeft && before?.clientId === clientId && beyond(before) > 0 && stillOwed > 0;
    if (isLeft && !state().contractEvents.some(isManualCorrection))
      faults.push(`${contractId} leaves what stands beyond ${before.id}`);
    // A refunded package of the same people may keep running after the sale only if it has
    // carriedSessions.
    const replaced = state().activeContracts.filter((it) => sold && isForSamePeople(it, sold) && isPaidBack(it));
    if (replaced.some((it) => !it.carriedSessions)) faults.push(`${contractId} leaves a refunded one open`);
    if (kept.some(({ id, status }) => contractOf(id)?.status !== status)) faults.push(`${contractId} ends a paid one`);
    return `${clientId} buys ${contractId}: ${sessions} of ${service?.id ?? `his own, ${sessionType}`}`;
  }

  function plan(): string {
    const clientId = oneOf(clients)?.id ?? 'c1';
    // The son may also use what his payer, c1, has bought.
    const usable = activeContractsForClient(clientId, state().activeContracts, clientId === 'son' ? 'c1' : undefined);
    const named = oneOf(usable);
    const since = addDays(todayLocalDate(), random(7));
    // Counts made as minutes after midnight: 75 gives 01:15. Each series raises made by at least
    // two, so the next one gets another hour, until the clock face repeats after 1440.
    const time = new Date(made * 60_000).toISOString().slice(11, 16);
    const series = Array.from({ length: 2 + random(5) }, (_, week) =>
      aSession({
        id: `s${++made}`,
        clientId,
        date: addDays(since, 7 * week),
        time,
        ...(named && { contractId: named.id }),
      }),
    );
    actions.addSessions(series);
    return `${clientId} plans ${series.map(({ id }) => id).join()} on ${named?.id ?? 'nothing'}`;
  }

  /** No two series stand at the same time, but the two of a couple do. */
  const hourOf = ({ date, time }: Session) => state().sessions.filter((it) => it.date === date && it.time === time);
  // Counts charges over the whole hour, not for the one session. When a couple's hour is charged
  // through either of its two sessions, both of them therefore give 1, and a charge on each would
  // give 2.
  const paymentsOf = (session: Session) =>
    hourOf(session)
      .flatMap(({ id }) => contractsChargedFor(state().contractEvents, id))
      .flatMap((id) => contractOf(id) ?? [])
      .filter((it) => isChargedContract(it, state().payments)).length;

  /** What can take the package's place. Here there is one service for a client alone and one for the couple. */
  const fitting = ({ clientId, date }: Session, contract: Contract | undefined) =>
    contractsOnDay(date, state()).filter(
      (it) =>
        contract &&
        contract.status !== 'paused' &&
        isForSamePeople(it, contract) &&
        (clientId !== 'son' || it.clientId === contract.clientId) &&
        it.status === 'active' &&
        it.sessionsLeft > 0,
    );

  /** Where the rules can't tell the package, the coach answers. */
  function mark(session: Session, status: SessionStatus): boolean {
    const lateCancelCharge = status === 'cancelled' ? true : undefined;
    // A falsy result means that the package has to be named. The checks below accept that only if
    // no fitting package has sessions left, and if there is some package to choose from or the
    // session's own is on pause.
    if (actions.updateSession({ ...session, status }, { lateCancelCharge })) return true;
    if (fitting(session, contractOf(session.contractId)).length > 0) faults.push(`${session.id} asks for its package`);
    const payerId = clients.find(({ id }) => id === session.clientId)?.payerClientId;
    const paying = activeContractsForClient(session.clientId, contractsOnDay(session.date, state()), payerId);
    const isOnPause = contractOf(session.contractId)?.status === 'paused';
    if (paying.length === 0 && !isOnPause) faults.push(`${session.id} asks for a package where there is none`);
    const isOfPair = hourOf(session).length > 1;
    const chosen = paying.filter((it) => isOfPair === (it.pairClientId !== undefined));
    // Null when the hour is already paid, so the second session of a couple does not charge it
    // again. Otherwise a package with sessions left comes first; failing that, the first of the
    // right kind is named although it is used up.
    const contractId = paymentsOf(session) > 0 ? null : (chosen.find((it) => it.sessionsLeft > 0) ?? chosen[0])?.id;
    return actions.updateSession({ ...session, status, contractId: contractId ?? null }, { lateCancelCharge });
  }

  function goOn(): string {
    // The filter returns a new array, so the sort does not reorder the sessions held in the state.
    const [next] = state()
      .sessions.filter(({ status }) => status === 'planned')
      .sort(compareByDateTime);
    if (!next) return plan();
    // The clock only moves forward. A planned session whose day has passed is marked at the
    // current time instead.
    if (next.date > todayLocalDate()) vi.setSystemTime(`${next.date}T12:00:00Z`);
    const status = oneOf(['done', 'done', 'done', 'done', 'no_show', 'cancelled'] as const) ?? 'done';
    // Marking changes both the sessions left and the overage, so these and the packages that could
    // pay are recorded first.
    const before = left();
    const owed = new Map(state().activeContracts.map((it) => [it.id, beyond(it)]));
    const couldPay = fitting(next, contractOf(next.contractId));
    if (!mark(next, status)) return `${next.id} waits for an answer`;
    const [chargedTo = ''] = contractsChargedFor(state().contractEvents, next.id);
    const told = `${next.id} of ${next.clientId} on ${next.date}, ${next.contractId}, is ${status}: ${chargedTo}`;
    const after = left();
    // The overage of the charged package has grown, say from 0 to 1. In that case the search looks
    // for a package that fits now, after the marking; otherwise it uses those that could have paid
    // before it.
    const isOwed = beyond(contractOf(chargedTo)) > (owed.get(chargedTo) ?? 0);
    const missed = isOwed ? fitting(next, contractOf(chargedTo)) : couldPay;
    if (missed.length > 0 && (isOwed || (status === 'done' && paymentsOf(next) === 0)))
      faults.push(`${next.id} is owed beside ${missed.map(({ id }) => id).join()}`);
    // Puts the undoing, and further down the second marking, at a later instant than the marking
    // before it.
    vi.setSystemTime(Date.now() + 1000);
    // Starts from the stored session, because marking may have changed more than its status.
    actions.updateSession({ ...(state().sessions.find(({ id }) => id === next.id) ?? next), status: 'planned' });
    if (!sameValue(left(), before)) faults.push(`${next.id} undone leaves ${left().join()}, not ${before.join()}`);
    vi.setSystemTime(Date.now() + 1000);
    // Marks the session as it was before the first time, with its original contractId, so the same
    // input must lead to the same sessions left.
    mark(next, status);
    if (!sameValue(left(), after)) faults.push(`${next.id} marked again leaves ${left().join()}, not ${after.join()}`);
    return told;
  }

  function change(): string {
    const session = oneOf(state().sessions);
    const contract = oneOf(state().activeContracts.filter(isRunningContract));
    const paid = oneOf(state().activeContracts.filter((it) => isRunningContract(it) && canBeRefunded(it)));
    const service = oneOf(state().services.filter(({ status }) => status === 'active'));
    const enabledClauses = ['package_expiry_grace', 'no_show'].filter(() => random(2) > 0);
    const units = random(2) > 0 ? 1 : -1;
    // Each deed pairs its log text with a function, so only the one that is drawn runs. Deeds that
    // need a session, service or contract are added only when one was found.
    const deeds: (readonly [string, () => unknown])[] = [
      [`rules: ${enabledClauses.join()}`, () => actions.updateRegulation({ enabledClauses })],
      ['a start closes what has burnt', () => completeExpiredPackages(store)],
    ];
    if (paid) deeds.push([`${paid.id} is refunded`, () => refund(paid)]);
    if (session)
      deeds.push(
        [`${session.id} is undone`, () => actions.updateSession({ ...session, status: 'planned' })],
        [`${session.id} is deleted`, () => actions.deleteSession(session.id)],
      );
    if (session?.status === 'planned')
      deeds.push([
        `${session.id} is moved`,
        () => actions.updateSession({ ...session, date: addDays(session.date, 1) }),
      ]);
    if (service) deeds.push([`${service.id} is made again`, () => makeAgain(service)]);
    if (contract)
      deeds.push(
        [`${contract.id} is closed`, () => actions.completeContract(contract.id)],
        [`${contract.id} is cancelled`, () => actions.cancelContract(contract.id)],
        [`${contract.id} is corrected by ${units}`, () => actions.adjustContractSessions(contract.id, units, 'Другое')],
        contract.status === 'paused'
          ? [`${contract.id} goes on`, () => actions.resumeContract(contract.id)]
          : [`${contract.id} is paused`, () => actions.pauseContract(contract.id)],
      );
    // The list has at least its first two deeds, so the fallback only satisfies the type.
    const [told, run] = oneOf(deeds) ?? ['', () => {}];
    run();
    return told;
  }

  const canBeRefunded = (contract: Contract) => refundOffer(contract, state()).amount > 0;

  function refund(contract: Contract): void {
    const owed = debtOfClient(contract.clientId, state());
    actions.refundContract(contract, refundOffer(contract, state()));
    // Giving money back must not turn hours already held into new debt.
    if (debtOfClient(contract.clientId, state()) > owed) faults.push(`${contract.id} is owed once it is refunded`);
  }

  function makeAgain(service: Service): void {
    // Repeated remaking keeps ids apart: personal, then personal+, then personal++. Packages sold
    // earlier still belong to the archived service, which tests whether they fit beside newer
    // ones.
    const id = `${service.id}+`;
    actions.archiveService(service.id);
    actions.addService({ ...service, id });
    actions.addServiceVariant(aVariant({ id: `of ${id}`, serviceId: id }));
  }

  for (let step = 0; step < STEPS; step++) {
    vi.setSystemTime(Date.now() + 60_000);
    const deed = random(10);
    // Of ten equal draws, 0 to 5 go on with the next session, 6 and 7 sell, 8 plans and 9 changes
    // something.
    log.push(deed < 6 ? goOn() : deed < 8 ? sell() : deed < 9 ? plan() : change());
    const waiting = new Set(clients.flatMap(({ id }) => unsettledSessions(id, state()).map((it) => it.id)));
    for (const session of state().sessions.filter((it) => it.status === 'done' && it.contractId !== null)) {
      // Zero payments and two are both faults, unless the session is listed as unsettled for one
      // of the clients. Sessions whose contractId is null are left out above.
      if (paymentsOf(session) !== 1 && !waiting.has(session.id))
        faults.push(`${session.id} is paid ${paymentsOf(session)} times`);
    }
    // Checked after every step, so the log printed with a failure ends at the step that caused it.
    expect(faults, log.join('\n')).toEqual([]);
  }
});
