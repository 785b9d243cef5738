import { sumOf } from '@/core/arithmetic';
import { DAY_MS } from '@/core/dates/localDate';
import { compareText } from '@/core/text/compareText';
import { formatSessionCount } from '@/core/text/plural';
import { isCurrentClient } from '@/model/clients/clientChoice';
import { formatRubleAmount, roundMoney, withoutPettyDebt } from '@/model/money/amounts';
import { type MoneyBooks, moneyOnAccount } from '@/model/money/balance/balanceSummary';
import { findContract } from '@/model/money/contracts/contractIndex';
import type { ContractTerms } from '@/model/money/contracts/newContract';
import { pendingClaimsTotal } from '@/model/money/payments/paymentClaims';
import { contractIncludesClient } from '@/model/money/sharing/usableContracts';
import type { AppState } from '@/model/records/appState';
import type { Client } from '@/model/records/client';
import type { Contract } from '@/model/records/contract';
import type { PackagePurchase, PaymentClaim } from '@/model/records/payment';
import type { Service, ServiceVariant } from '@/model/records/service';
import type { Money } from '@/model/records/values';
import { byId } from '@/model/slices/sliceIndex';

const REJECTED_PURCHASE_SHOW_DAYS = 14;

/**
 * A confirmed purchase stays open until its package has arrived. Only then does it show in the balance, and until then
 * the coach can confirm it again: his device may have been closed before it knew of the confirmation.
 */
export function isOpenPackagePurchase(purchase: PackagePurchase, contracts: readonly Contract[]): boolean {
  if (purchase.status === 'confirmed') return !findContract(contracts, purchase.contractId);
  return purchase.status === 'pending';
}

export function openPurchasesTotal(purchases: readonly PackagePurchase[], contracts: readonly Contract[]): Money {
  const open = purchases.filter((purchase) => isOpenPackagePurchase(purchase, contracts));
  return roundMoney(sumOf(open, (purchase) => purchase.price));
}

/** The open ones and those rejected lately, the newest first. */
export function visiblePackagePurchases(
  purchases: readonly PackagePurchase[],
  contracts: readonly Contract[],
  now: Date,
): readonly PackagePurchase[] {
  const since = now.getTime() - REJECTED_PURCHASE_SHOW_DAYS * DAY_MS;
  return purchases
    .filter((purchase) =>
      purchase.status === 'rejected'
        ? Date.parse(purchase.resolvedAt ?? purchase.createdAt) >= since
        : isOpenPackagePurchase(purchase, contracts),
    )
    .sort((a, b) => compareText(b.createdAt, a.createdAt));
}

/** What waits for the coach, the oldest first. */
export function openPurchasesOfClient(
  { packagePurchases, activeContracts }: Pick<AppState, 'packagePurchases' | 'activeContracts'>,
  clientId: string,
): readonly PackagePurchase[] {
  return packagePurchases
    .filter((purchase) => purchase.clientId === clientId && isOpenPackagePurchase(purchase, activeContracts))
    .sort((a, b) => compareText(a.createdAt, b.createdAt));
}

/** «10 тренировок», «Месяц · 10 занятий»: the size is added unless the name begins with it. */
export function purchaseTitle({ variantName, sessionsCount }: PackagePurchase): string {
  const tellsSize = Number.parseInt(variantName, 10) === sessionsCount;
  return tellsSize ? variantName : `${variantName} · ${formatSessionCount(sessionsCount)}`;
}

/** The service that the package belongs to, where packages of several have the same name. */
export function purchaseServiceName(
  { variantId, variantName }: PackagePurchase,
  services: readonly Service[],
  variants: readonly ServiceVariant[],
): string | null {
  const serviceId = byId(variants).get(variantId ?? '')?.serviceId;
  const isNamedAlike = variants.some((other) => other.name === variantName && other.serviceId !== serviceId);
  return (isNamedAlike && byId(services).get(serviceId ?? '')?.name) || null;
}

/** Why the coach may not confirm the purchase now; null when he may. */
export function checkPackagePurchase(
  state: MoneyBooks & Pick<AppState, 'paymentClaims'>,
  purchase: PackagePurchase,
): string | null {
  return packagePurchaseBlocker(purchase, moneyOnAccount(purchase.clientId, state), state.paymentClaims);
}

function packagePurchaseBlocker(
  { clientId, price }: Pick<PackagePurchase, 'clientId' | 'price'>,
  money: Money,
  claims: readonly PaymentClaim[],
): string | null {
  if (withoutPettyDebt(money - price) >= 0) return null;
  const shown = formatRubleAmount(Math.max(0, money));
  const pending = pendingClaimsTotal(claims, clientId);
  if (pending > 0) return `Сначала подтвердите оплату ${formatRubleAmount(pending)} — пока на счёте ${shown}`;
  const missing = formatRubleAmount(roundMoney(price - money));
  return `На счёте ${shown}, не хватает ${missing}. В долг клиент не покупает — отклоните или дождитесь оплаты`;
}

/** The client gets what he saw when he bought, even if the catalogue has changed since. */
export function purchaseToContractTerms(
  purchase: PackagePurchase,
  books: Pick<AppState, 'services' | 'serviceVariants' | 'activeContracts' | 'clients'>,
  contractId: string,
): ContractTerms {
  const { variantId, sessionsCount, price, sessionType, expiryDays } = purchase;
  const variant = variantId ? byId(books.serviceVariants).get(variantId) : undefined;
  const service = variant && byId(books.services).get(variant.serviceId);
  const source = variant && service ? { variant, service } : { variant: null, service: null };
  const partner = sessionType === 'pair' && lastPartner(purchase.clientId, books);
  return {
    ...source,
    sessions: sessionsCount,
    price,
    sessionType,
    expiryDays,
    contractId,
    ...(partner && isCurrentClient(partner) && { pairClientId: partner.id }),
  };
}

/** The shop does not ask with whom the client trains: it is whoever shares his last package for two. */
function lastPartner(
  clientId: string,
  { activeContracts, clients }: Pick<AppState, 'activeContracts' | 'clients'>,
): Client | undefined {
  const last = activeContracts.findLast(
    (contract) =>
      contract.pairClientId && contract.status !== 'cancelled' && contractIncludesClient(contract, clientId),
  );
  return last && clients.find(({ id }) => id !== clientId && contractIncludesClient(last, id));
}
