import { formatDecimalComma } from '@/core/text/numbers';
import { isImportedSession, pickSingleFitContract, redirectToLiveContract } from '@/model/money/charges/contractChoice';
import type { ChargeBooks } from '@/model/money/charges/sessionDeduction';
import { packageIdOnDay, packagesInPlay, withoutForeignPackage } from '@/model/money/charges/sessionPackage';
import { findContract } from '@/model/money/contracts/contractIndex';
import { contractsOnDay, contractsToChooseOnDay } from '@/model/money/packages/burntPackages';
import type { Catalogue } from '@/model/money/packages/renewal';
import { familyPayerIdOf } from '@/model/money/sharing/familyLinks';
import {
  activeContractsForClient,
  contractsWithSessionsLeft,
  isContractOfClient,
  pairPartnersOtherContracts,
} from '@/model/money/sharing/usableContracts';
import type { Contract } from '@/model/records/contract';
import type { Session } from '@/model/records/session';
import { byId } from '@/model/slices/sliceIndex';
import { chosenPackage, NO_CHARGE, type SessionEntry } from './sessionEntry';

type Books = Pick<
  ChargeBooks,
  'clients' | 'activeContracts' | 'services' | 'serviceVariants' | 'regulation' | 'clientPolicyOverrides'
>;

/** The field «Списать с» of the session form. */
export interface ChargeChoice {
  /** What the field shows and the session is saved with. */
  readonly contractId: string;
  /** False for a session that has been charged to its client already, or never will be. */
  readonly offered: boolean;
  /** No package is the plain one: the coach has to say which. */
  readonly required: boolean;
  readonly hasUsable: boolean;
  /** He can use nothing until a package is resumed. */
  readonly paused: boolean;
  readonly options: readonly { readonly contract: Contract; readonly label: string }[];
}

export function chargeChoice(entry: SessionEntry, edited: Session | undefined, books: ChargeBooks): ChargeChoice {
  const { clients, activeContracts: contracts } = books;
  const payerId = familyPayerIdOf(clients, entry.clientId);
  const usable = usableContracts(entry, books);
  const ofPartners = pairPartnersOtherContracts(entry.clientId, contracts).filter((other) => !usable.includes(other));
  const ofSameClient = edited?.clientId === entry.clientId;
  const wasHeld = edited?.status === 'done' || edited?.status === 'no_show';
  const settled = wasHeld && (ofSameClient || isImportedSession(edited));
  const untouched = ofSameClient && edited.contractId === entry.contractId;
  const named = untouched ? findContract(contracts, withoutForeignPackage(edited, books).contractId) : undefined;
  // Without another it waits: for the end of a pause, or for the next package.
  const closed = named !== undefined && named.status !== 'active' && usable.length > 0;

  function effectiveContractId(): string {
    if (settled) return chosenPackage(edited);
    if (ofPartners.some(({ id }) => id === entry.contractId)) return entry.contractId;
    const chosen = closed ? entry.contractId : (packageIdOnDay(entry, books) ?? '');
    if (!closed && !usable.some(({ id }) => id === chosen))
      return chosen === NO_CHARGE ? chosen : onlyFittingId(usable, books);
    const inPlay = packagesInPlay(entry.date, chosen, books);
    const charged = findContract(inPlay, redirectToLiveContract(entry.clientId, chosen, inPlay, books));
    return charged?.status === 'active' ? charged.id : '';
  }

  function labelOf(contract: Contract): string {
    const ofAnother = ofPartners.includes(contract) || isContractOfClient(contract, payerId);
    const owner = ofAnother ? `Пакет ${byId(clients).get(contract.clientId)?.name ?? 'клиента'} · ` : '';
    return `${owner}${contract.variantName} · ${formatDecimalComma(contract.sessionsLeft)} ост.`;
  }

  const offered = entry.clientId !== '' && !settled && entry.status !== 'solo';
  return {
    contractId: effectiveContractId(),
    offered,
    required: offered && (usable.length > 1 || closed),
    hasUsable: usable.length > 0,
    paused:
      usable.length === 0 &&
      contractsWithSessionsLeft(entry.clientId, contractsOnDay(entry.date, books), payerId).length > 0,
    options: [...usable, ...ofPartners].map((contract) => ({ contract, label: labelOf(contract) })),
  };
}

function onlyFittingId(usable: readonly Contract[], catalogue: Catalogue): string {
  return pickSingleFitContract(usable, catalogue)?.id ?? '';
}

export function entryWithClient(entry: SessionEntry, clientId: string, books: Books): SessionEntry {
  const given = { ...entry, clientId };
  return entryWithContract(given, onlyFittingId(usableContracts(given, books), books), books);
}

/** A package also tells the format of the session. */
export function entryWithContract(entry: SessionEntry, contractId: string, books: Books): SessionEntry {
  const contract = findContract(books.activeContracts, contractId);
  return { ...entry, contractId, sessionType: contract ? contract.sessionTypeSnapshot : entry.sessionType };
}

/**
 * A planned session may name a package that ends before it: the coach may yet prolong it, and it is what ties the two
 * sessions of a pair together. One that was held is owed when nothing else could pay for it.
 */
function usableContracts({ clientId, date, status }: SessionEntry, books: Books): readonly Contract[] {
  const payerId = familyPayerIdOf(books.clients, clientId);
  const paying = activeContractsForClient(clientId, contractsOnDay(date, books), payerId);
  return paying.length === 0 && status !== 'planned'
    ? paying
    : activeContractsForClient(clientId, contractsToChooseOnDay(date, books), payerId);
}
