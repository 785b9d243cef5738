import type { Stamp } from '@/model/money/stamp';
import type { Contract, ContractEvent } from '@/model/records/contract';
import type { PaymentMethod } from '@/model/records/payment';
import type { Service, ServiceSessionType, ServiceVariant } from '@/model/records/service';
import type { Instant, Money } from '@/model/records/values';
import { newContractEvent } from './contractEvents';
import { daysAheadOfLondon } from './termStart';

/** What the coach or a confirmed purchase asks to issue. Without a service and a variant it is a block of his own. */
export interface ContractTerms {
  readonly service: Service | null;
  readonly variant: ServiceVariant | null;
  readonly sessions: number;
  readonly price: Money;
  readonly expiryDays: number | null;
  readonly sessionType: ServiceSessionType;
  readonly pairClientId?: string;
  /** Fixed in advance, when the server already knows the package by this id. */
  readonly contractId?: string;
}

/** Money taken at the moment of issue. */
export interface IssuePayment {
  readonly amount: Money;
  readonly method: PaymentMethod;
}

/** The expiry date is still empty: applying the activation event sets it. */
export interface NewContract {
  readonly contract: Contract;
  readonly event: ContractEvent;
}

export function createIssuedContract(clientId: string, terms: ContractTerms, stamp: Stamp): NewContract {
  const { contract, event } = createContractFromTerms(clientId, terms, stamp);
  const id = terms.contractId || contract.id;
  return { contract: { ...contract, id }, event: { ...event, contractId: id } };
}

export function createContractFromTerms(clientId: string, terms: ContractTerms, stamp: Stamp): NewContract {
  const { service, variant, sessions, price, expiryDays, sessionType, pairClientId } = terms;
  if (service && variant) {
    // The coach may change the size, the price and the term of a catalogue package; it keeps its name and its link.
    const agreed = { ...variant, sessionsCount: sessions, price, hasExpiry: expiryDays !== null, expiryDays };
    return createContractFromVariant(clientId, service, agreed, stamp, pairClientId);
  }
  const partnerId = sessionType === 'pair' ? pairClientId : undefined;
  const { contract, event } = createRemainderContract(clientId, sessions, null, stamp, partnerId);
  const variantName = price > 0 ? 'Свой блок' : contract.variantName;
  return {
    contract: { ...contract, variantName, priceSnapshot: price, sessionTypeSnapshot: sessionType, expiryDays },
    event,
  };
}

export function createContractFromVariant(
  clientId: string,
  service: Service,
  variant: ServiceVariant,
  stamp: Stamp,
  pairClientId?: string,
): NewContract {
  return withActivation(stamp, {
    ...freeContract(stamp.newId('ac'), clientId, `${service.name} — ${variant.name}`, variant.sessionsCount, stamp.now),
    serviceVariantId: variant.id,
    expiryDays: variant.hasExpiry ? variant.expiryDays : null,
    priceSnapshot: variant.price,
    sessionTypeSnapshot: service.sessionType,
    ...(service.sessionType === 'pair' && isPartner(pairClientId, clientId) && { pairClientId }),
  });
}

/** Sessions left over from somewhere else: no price, no term. */
export function createRemainderContract(
  clientId: string,
  sessions: number,
  service: Service | null,
  stamp: Stamp,
  pairClientId?: string,
): NewContract {
  const isPair = isPartner(pairClientId, clientId);
  const plainName = isPair ? 'Остаток занятий · в паре' : 'Остаток занятий';
  const name = service ? `${service.name} — остаток` : plainName;
  return withActivation(stamp, {
    ...freeContract(stamp.newId('ac'), clientId, name, sessions, stamp.now),
    sessionTypeSnapshot: isPair ? 'pair' : (service?.sessionType ?? 'other'),
    ...(isPair && { pairClientId }),
  });
}

/** Carried sessions come free on top of the paid ones. */
export function addCarriedSessions(contract: Contract, count: number): Contract {
  if (!(count > 0)) return contract;
  return {
    ...contract,
    sessionsTotal: contract.sessionsTotal + count,
    sessionsLeft: contract.sessionsLeft + count,
    carriedSessions: (contract.carriedSessions ?? 0) + count,
  };
}

/** An active, untouched package without a price, a term or a link to the catalogue. */
export function freeContract(id: string, clientId: string, name: string, sessions: number, since: Instant): Contract {
  return {
    id,
    clientId,
    serviceVariantId: null,
    variantName: name,
    sessionsTotal: sessions,
    expiryDays: null,
    sessionsLeft: sessions,
    priceSnapshot: 0,
    sessionTypeSnapshot: 'other',
    status: 'active',
    createdAt: since,
    activatedAt: since,
    expiryDate: null,
    pausedAt: null,
    completedAt: null,
    cancelledAt: null,
    completionReason: null,
  };
}

function withActivation(stamp: Stamp, contract: Contract): NewContract {
  return {
    contract,
    event: newContractEvent(contract.id, 'contract_activated', stamp, { delta: daysAheadOfLondon(stamp.now) }),
  };
}

function isPartner(pairClientId: string | undefined, clientId: string): pairClientId is string {
  return !!pairClientId && pairClientId !== clientId;
}
