import { sumOf } from '@/core/arithmetic';
import { addDays } from '@/core/dates/localDate';
import { defined } from '@/core/fields';
import { roundMoney, wholeRubles } from '@/model/money/amounts';
import { type MoneyBooks, moneyOnAccount } from '@/model/money/balance/balanceSummary';
import { isChargedContract } from '@/model/money/balance/contractCost';
import { overageOf } from '@/model/money/balance/contractFinance';
import { coachPairBonus, usablePairBonusItems } from '@/model/money/bonus/pairBonusLedger';
import { getPairBonusSettings, isPairBonusExcluded, pairBonusCap } from '@/model/money/bonus/pairBonusTerms';
import { overageSessionsToMove } from '@/model/money/charges/overageSessions';
import { type UncoveredForNewPackage, uncoveredSessionsForNewPackage } from '@/model/money/charges/uncoveredSessions';
import { type LeaveBooks, leaveExpiryExtensions } from '@/model/money/packages/leaveExtensions';
import { openContractsOfClient } from '@/model/money/packages/packageLists';
import { legacySessionsLeft } from '@/model/money/packages/sessionsLeft';
import { parsePaymentAmount } from '@/model/money/payments/paymentAmount';
import { sessionUnits } from '@/model/money/sessionUnits';
import { familyPayerIdOf } from '@/model/money/sharing/familyLinks';
import { variantsForClient } from '@/model/money/shop/clientShop';
import { type VariantBar, variantBars } from '@/model/money/shop/packageOffers';
import { openPurchasesOfClient } from '@/model/money/shop/packagePurchases';
import type { AppState } from '@/model/records/appState';
import type { Contract } from '@/model/records/contract';
import type { PaymentMethod } from '@/model/records/payment';
import type { RewardGrant } from '@/model/records/reward';
import type { Service, ServiceSessionType, ServiceVariant } from '@/model/records/service';
import type { LocalDate, Money } from '@/model/records/values';
import {
  applyDiscountPercent,
  bestDiscountGrant,
  pendingGiftGrants,
  rewardMembers,
} from '@/model/rewards/contractRewards';
import { byId, groupBy } from '@/model/slices/sliceIndex';
import { findContract, isContractExhausted } from './contractIndex';
import { contractOverageUnits, sessionUnitsOnContract } from './deductedUnits';
import { type ContractTerms, createContractFromTerms, type IssuePayment } from './newContract';

export type IssueBooks = MoneyBooks &
  Pick<
    AppState,
    'clients' | 'services' | 'serviceVariants' | 'sessions' | 'rewardGrants' | 'bookingRequests' | 'packagePurchases'
  > &
  LeaveBooks;

export const CUSTOM_BLOCK_ID = 'custom';

export const CUSTOM_BLOCK_TYPES = [
  { type: 'personal', label: 'Личные' },
  { type: 'pair', label: 'В паре' },
  { type: 'online', label: 'Онлайн' },
] as const;

/** What the coach has chosen and typed for a new block. */
export interface IssueDraft {
  /** A package of the catalogue, `CUSTOM_BLOCK_ID`, or nothing yet. */
  readonly choice: string | null;
  /** Null until he types, for a block that is not in the catalogue. */
  readonly sessions: string | null;
  readonly price: string;
  readonly term: string;
  readonly customType: ServiceSessionType;
  readonly partnerId: string;
  readonly useDiscount: boolean;
  readonly usePairBonus: boolean;
  readonly paidNow: boolean;
  /** Null until he types: the amount then follows what is left to pay. */
  readonly paidAmount: string | null;
  readonly method: PaymentMethod;
  readonly duplicateConfirmed: boolean;
}

export const EMPTY_ISSUE_DRAFT: IssueDraft = {
  choice: null,
  sessions: null,
  price: '',
  term: '',
  customType: 'personal',
  partnerId: '',
  useDiscount: true,
  usePairBonus: true,
  paidNow: false,
  paidAmount: null,
  method: 'transfer',
  duplicateConfirmed: false,
};

/** From the list price down to what the client pays. */
interface IssuePrice {
  readonly list: Money;
  readonly discount: RewardGrant | null;
  readonly discounted: Money;
  /** What the pair bonus would take off, whether it is switched on or not. */
  readonly bonus: Money;
  readonly bonusAvailable: Money;
  readonly bonusTrainings: number;
  readonly bonusExcluded: boolean;
  readonly final: Money;
}

/** What issuing the draft would do. */
export interface IssueQuote {
  readonly terms: ContractTerms;
  readonly price: IssuePrice;
  /** In whole roubles: the final price, less what the client has paid ahead and set aside for nothing else. */
  readonly toPay: Money;
  readonly payment: IssuePayment | null;
  readonly errors: Readonly<Record<'sessions' | 'price' | 'term' | 'paid', string | null>>;
  /** The client already holds an open package of this kind, and has something left of it. */
  readonly isDuplicate: boolean;
  readonly canSubmit: boolean;
  /** His balance from before packages, which the block takes over. */
  readonly carried: number;
  readonly gifts: number;
  /** Held sessions that a free block of the coach's own pays for at once. */
  readonly heldBefore: UncoveredForNewPackage | null;
  /** Sessions held beyond the last package of this kind, which pass to the new one. */
  readonly movedOver: MovedOver;
  /** The coach's leaves prolong the term by so many days. */
  readonly leaveDays: number;
  /** Negative is debt. */
  readonly account: { readonly before: Money; readonly after: Money };
}

/** The packages that can be sold to this client, by service. */
export function issuePackageGroups(
  { services, serviceVariants }: IssueBooks,
  clientId: string,
): readonly { readonly service: Service; readonly tiles: readonly VariantBar[] }[] {
  const onSale = variantsForClient(serviceVariants, clientId).filter(({ status }) => status === 'active');
  return services
    .filter(({ status }) => status === 'active')
    .map((service) => ({ service, tiles: variantBars(onSale.filter(({ serviceId }) => serviceId === service.id)) }))
    .filter(({ tiles }) => tiles.length > 0);
}

/** Null chooses a block of the coach's own, whose fields begin empty. */
export function withIssueChoice(draft: IssueDraft, variant: ServiceVariant | null): IssueDraft {
  return {
    ...draft,
    choice: variant?.id ?? CUSTOM_BLOCK_ID,
    sessions: variant ? String(variant.sessionsCount) : null,
    price: String(variant?.price ?? ''),
    term: variant?.hasExpiry ? String(variant.expiryDays ?? '') : '',
    partnerId: '',
    paidAmount: null,
    duplicateConfirmed: false,
  };
}

/** Null while nothing is chosen. */
export function issueQuote(
  draft: IssueDraft,
  clientId: string,
  books: IssueBooks,
  today: LocalDate,
): IssueQuote | null {
  const terms = termsOf(draft, books);
  if (!terms) return null;
  const { variant, sessions, pairClientId } = terms;
  const client = byId(books.clients).get(clientId);
  const members = rewardMembers(books.clients, clientId, pairClientId);
  const price = priceOf(draft, terms, bestDiscountGrant(books.rewardGrants, members), clientId, books, today);
  const before = moneyOnAccount(clientId, books);
  const carried = client ? legacySessionsLeft(client, books.activeContracts) : 0;
  const gifts = pendingGiftGrants(books.rewardGrants, members).length;
  const movedOver = sessionsMovedOver(clientId, { ...terms, price: price.final }, carried + gifts, books);
  const setAside = sumOf(openPurchasesOfClient(books, clientId), (purchase) => purchase.price);
  const toPay = wholeRubles(Math.max(0, price.final - Math.max(0, before + movedOver.price - setAside)));
  const paid = draft.paidAmount === null ? toPay : parsePaymentAmount(draft.paidAmount);
  const payment = draft.paidNow && paid > 0 ? { amount: paid, method: draft.method } : null;
  const isPaidAhead = price.final > 0 && toPay === 0 && parseWholeCount(draft.paidAmount ?? '') === 0;
  const errors = {
    sessions: sessions > 0 || draft.sessions === null ? null : 'Сколько занятий в блоке — целое число',
    price: Number.isNaN(terms.price) ? 'Цена — целое число рублей, можно 0' : null,
    term: terms.expiryDays === null || terms.expiryDays > 0 ? null : 'Срок — число дней или пусто',
    paid: draft.paidNow && !payment && !isPaidAhead ? 'Сколько заплатил клиент' : null,
  };
  const isDuplicate = openContractsOfClient(clientId, books.activeContracts).some(
    (contract) => contract.serviceVariantId === variant?.id && !isContractExhausted(contract),
  );
  const lacksPartner = terms.sessionType === 'pair' && !pairClientId;
  const payerId = familyPayerIdOf(books.clients, clientId);
  const coversThePast = !variant && terms.price === 0 && sessions > 0;
  return {
    terms,
    price,
    toPay,
    payment,
    errors,
    isDuplicate,
    canSubmit:
      sessions > 0 &&
      !Object.values(errors).some(Boolean) &&
      !lacksPartner &&
      (!isDuplicate || draft.duplicateConfirmed),
    carried,
    gifts,
    movedOver,
    leaveDays: errors.term ? 0 : leaveDaysOf(clientId, terms, books, today),
    heldBefore: coversThePast
      ? uncoveredSessionsForNewPackage(clientId, sessions, pairClientId, today, books, payerId)
      : null,
    account: { before, after: roundMoney(before + movedOver.price - price.final + (payment?.amount ?? 0)) },
  };
}

interface MovedOver extends UncoveredForNewPackage {
  /** What the client owed for them on the old package. */
  readonly price: Money;
}

function leaveDaysOf(clientId: string, terms: ContractTerms, books: IssueBooks, today: LocalDate): number {
  if (terms.expiryDays === null) return 0;
  const contract = { ...draftedContract(clientId, terms), expiryDate: addDays(today, terms.expiryDays) };
  return sumOf(leaveExpiryExtensions([contract], books, today), ({ days }) => days);
}

/** What the rules are asked about before the package is issued. */
function draftedContract(clientId: string, terms: ContractTerms): Contract {
  return createContractFromTerms(clientId, terms, { now: '', newId: () => '' }).contract;
}

function sessionsMovedOver(clientId: string, terms: ContractTerms, extra: number, books: IssueBooks): MovedOver {
  const size = (terms.sessions || 0) + extra;
  const drafted = draftedContract(clientId, { ...terms, sessions: size });
  const moves = overageSessionsToMove(drafted, books);
  const units = sumOf(moves, ({ session }) => sessionUnits(session));
  const byPackage = groupBy(moves, ({ fromContractId }) => findContract(books.activeContracts, fromContractId));
  const price = sumOf([...byPackage], ([old, moved]) => {
    // Of a couple that takes turns in buying, the other one owed for them.
    if (old?.clientId !== clientId) return 0;
    const before = isChargedContract(old, books.payments) ? contractOverageUnits(old, books.contractEvents) : 0;
    const taken = sumOf(moved, ({ session }) => sessionUnitsOnContract(books.contractEvents, old.id, session.id));
    return (overageOf(old, before).money ?? 0) - (overageOf(old, Math.max(0, before - taken)).money ?? 0);
  });
  return { sessions: moves.map(({ session }) => session), units, left: size - units, price };
}

/** Blanks are dropped and an empty text is 0; what is no whole number of 0 or more is NaN. */
function parseWholeCount(text: string): number {
  const digits = text.replace(/\s/g, '');
  return /^\d*(\.0*)?$/.test(digits) ? Number(digits) : Number.NaN;
}

function termsOf(draft: IssueDraft, { services, serviceVariants }: IssueBooks): ContractTerms | null {
  const variant = byId(serviceVariants).get(draft.choice ?? '') ?? null;
  const service = byId(services).get(variant?.serviceId ?? '') ?? null;
  const sessionType = draft.choice === CUSTOM_BLOCK_ID ? draft.customType : service?.sessionType;
  if (!sessionType) return null;
  return defined({
    service,
    variant,
    sessions: parseWholeCount(draft.sessions ?? ''),
    price: parseWholeCount(draft.price),
    expiryDays: draft.term.trim() === '' ? null : parseWholeCount(draft.term),
    sessionType,
    pairClientId: (sessionType === 'pair' && draft.partnerId) || undefined,
  });
}

function priceOf(
  { useDiscount, usePairBonus }: IssueDraft,
  terms: ContractTerms,
  grant: RewardGrant | null,
  clientId: string,
  books: IssueBooks,
  today: LocalDate,
): IssuePrice {
  const list = terms.price || 0;
  const discount = grant?.percent && list > 0 ? grant : null;
  const discounted = useDiscount && discount?.percent ? applyDiscountPercent(list, discount.percent) : list;
  const settings = getPairBonusSettings(books.regulation);
  const ledger = coachPairBonus(books, clientId, today);
  const bonusExcluded = !!settings && isPairBonusExcluded({ serviceVariantId: terms.variant?.id ?? null }, settings);
  const bonus = ledger && !bonusExcluded ? pairBonusCap(discounted, ledger.available, ledger.capPercent) : 0;
  return {
    list,
    discount,
    discounted,
    bonus,
    bonusAvailable: ledger?.available ?? 0,
    bonusTrainings: ledger ? usablePairBonusItems(ledger, today).length : 0,
    bonusExcluded,
    final: usePairBonus ? discounted - bonus : discounted,
  };
}
