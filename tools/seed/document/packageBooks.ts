/*
 * Keeps the state of one household and changes it as the application would. The methods build an
 * event or payload with the domain functions, stamp it from an inner clock, and send it to the
 * reducer, whose result replaces the state. A caller sets the clock with goTo first, opens a slot
 * before marking its sessions, and reads current or state afresh after each step. Ids and payment
 * methods come from the shared random source.
 */
import { computeSessionDeduction } from '@/model/money/charges/sessionDeduction';
import { manualCorrectionEvents, newContractEvent } from '@/model/money/contracts/contractEvents';
import { isRunningContract } from '@/model/money/contracts/contractIndex';
import { createContractFromVariant } from '@/model/money/contracts/newContract';
import type { Stamp } from '@/model/money/stamp';
import type { AppState } from '@/model/records/appState';
import type { Contract } from '@/model/records/contract';
import type { PaymentKind } from '@/model/records/payment';
import type { Service, ServiceVariant } from '@/model/records/service';
import type { Session } from '@/model/records/session';
import type { LocalDate, Money, TimeOfDay } from '@/model/records/values';
import { type AppAction, appReducer } from '@/state/appReducer';
import type { Chance } from './chance';
import { instantAt } from './scene';

/**
 * Pairs the reducer's action with the event written to the log. The two must name the same change,
 * or the package and its history would disagree.
 */
const STEPS = {
  pause: ['PAUSE_CONTRACT', 'contract_paused'],
  resume: ['RESUME_CONTRACT', 'contract_resumed'],
  cancel: ['CANCEL_CONTRACT', 'contract_cancelled'],
} as const;

/** The coach's hand on the packages of one owner: every entry goes through the application's rules and its reducer. */
export class PackageBooks {
  state: AppState;
  readonly #ownerId: string;
  readonly #chance: Chance;
  #date: LocalDate = '';
  /**
   * Milliseconds, starting in 1970. Until the first goTo entries would be stamped there and
   * payments would have no date, so goTo has to come first.
   */
  #moment = 0;

  constructor(state: AppState, ownerId: string, chance: Chance) {
    this.state = state;
    this.#ownerId = ownerId;
    this.#chance = chance;
  }

  get current(): Contract | undefined {
    // The newest running package wins when several are running; with none the result is undefined
    // and the caller must buy one.
    return this.state.activeContracts.findLast(isRunningContract);
  }

  /** The clock only goes forward, a second with each entry, so that the log sorts in the order in which it was made. */
  goTo(date: LocalDate, time: TimeOfDay): void {
    this.#date = date;
    // Going to an earlier time leaves the clock where it is, though the date for payments still
    // changes. A date that can't be parsed gives NaN, and the next stamp then throws.
    this.#moment = Math.max(this.#moment, Date.parse(instantAt(date, time)));
  }

  issue(service: Service, variant: ServiceVariant, partnerId: string | undefined): Contract {
    const payload = createContractFromVariant(this.#ownerId, service, variant, this.#stamp(), partnerId);
    this.#dispatch({ type: 'CREATE_CONTRACT', payload });
    // The package as it was issued. Later charges and steps show up in the state, not in this
    // object.
    return payload.contract;
  }

  step(name: keyof typeof STEPS, { id }: Contract): void {
    const [type, eventType] = STEPS[name];
    this.#dispatch({ type, payload: { contractId: id, event: newContractEvent(id, eventType, this.#stamp()) } });
  }

  complete({ id }: Contract): void {
    // Closing by hand and burning an expired package send the same action; the completionReason in
    // the event tells them apart.
    const event = newContractEvent(id, 'contract_completed', this.#stamp(), { completionReason: 'manual' });
    this.#dispatch({ type: 'COMPLETE_CONTRACT', payload: { contractId: id, event } });
  }

  burn({ id }: Contract, reason: string): void {
    const event = newContractEvent(id, 'contract_completed', this.#stamp(), { completionReason: 'expired', reason });
    this.#dispatch({ type: 'COMPLETE_CONTRACT', payload: { contractId: id, event } });
  }

  extend({ id }: Contract, days: number): void {
    const event = newContractEvent(id, 'contract_expiry_extended', this.#stamp(), { delta: days });
    this.#dispatch({ type: 'EXTEND_CONTRACT_EXPIRY', payload: { contractId: id, event } });
  }

  correct({ id }: Contract, change: number, reason: string): void {
    const events = manualCorrectionEvents(id, change, reason, this.#stamp());
    this.#dispatch({ type: 'ADJUST_CONTRACT_SESSIONS', payload: { contractId: id, events } });
  }

  pay(contractId: string | null, amount: Money, note = '', kind: PaymentKind = 'payment'): void {
    // The payment is always booked on the owner, also when his partner trains on the package. A
    // refund is passed as a positive amount too, and its kind tells the direction. With transfer
    // listed twice, half of the draws fall on it; a forgiven sum draws no method.
    this.#dispatch({
      type: 'ADD_PAYMENT',
      payload: {
        id: this.#chance.id('pay'),
        clientId: this.#ownerId,
        contractId,
        amount,
        paidAt: this.#date,
        method: kind === 'forgiven' ? 'other' : this.#chance.pick(['transfer', 'transfer', 'card', 'cash']),
        status: 'confirmed',
        kind,
        note,
        createdAt: this.#stamp().now,
      },
    });
  }

  /** The books hold one slot at a time: no charge looks further, and a short list is quick. */
  openSlot(sessions: readonly Session[]): void {
    this.state = { ...this.state, sessions };
  }

  mark(session: Session, lateCancelCharge?: boolean): void {
    // Splits the result in three: the session to store, a flag that a package would have to be
    // chosen by hand, and the rest, which goes into the action beside the session so that both are
    // applied in one step.
    const { enrichedSession, selectionRequired, ...charge } = computeSessionDeduction(
      session,
      this.state,
      this.#stamp(),
      lateCancelCharge,
    );
    // Nobody is there to choose, so the run stops before anything is stored.
    if (selectionRequired) throw new RangeError(`No package fits the session of ${session.date}.`);
    this.#dispatch({ type: 'UPDATE_SESSION', payload: enrichedSession, ...charge });
  }

  #stamp(): Stamp {
    // Moves on before reading, so no two stamps share a time. Events made from one stamp, as in a
    // correction, do share it, while newId draws a fresh id at each call.
    this.#moment += 1000;
    return { now: new Date(this.#moment).toISOString(), newId: (prefix) => `${prefix}-${this.#chance.uuid()}` };
  }

  #dispatch(action: AppAction): void {
    this.state = appReducer(this.state, action);
  }
}
