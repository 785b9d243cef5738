/*
 * Lists a client's open package purchases and lets the coach confirm or reject each. One set of
 * state slices feeds the list, the service names and the check that may block a confirmation.
 * Answers go through useDecision, so the rows share one busy flag and one error below the list.
 */
import { formatRubleAmount } from '@/model/money/amounts';
import {
  checkPackagePurchase,
  openPurchasesOfClient,
  purchaseServiceName,
  purchaseTitle,
} from '@/model/money/shop/packagePurchases';
import { Amount } from '@/money/figures/Figures';
import { useAppActions, useAppSlices } from '@/state/store/storeHooks';
import { PairTag } from '@/ui/controls/PairTag';
import { ClauseDot } from '@/ui/controls/Phrase';
import { Callout } from '@/ui/notices/Callout';
import { DecisionRow } from './DecisionRow';
import { useDecision } from './useDecision';

/**
 * The same books go to openPurchasesOfClient and checkPackagePurchase, so a slice that either
 * comes to read has to be named here too. The const assertion keeps the names as literals for the
 * type of the result.
 */
const SLICES = [
  'packagePurchases',
  'paymentClaims',
  'activeContracts',
  'payments',
  'contractEvents',
  'programPurchases',
  'services',
  'serviceVariants',
] as const;

/** The packages that a client has bought in his shop and that wait for the coach. Absent without any. */
export function PackagePurchasesBlock({ clientId }: { readonly clientId: string }) {
  const books = useAppSlices(SLICES);
  const { confirmPackagePurchase, rejectPackagePurchase } = useAppActions();
  const purchases = openPurchasesOfClient(books, clientId);
  const { busy, error, decide } = useDecision(purchases);
  // Stands after the hooks because React needs them called in the same order on each render, with
  // or without purchases.
  if (purchases.length === 0) return null;

  // A blocker disables confirmation alone, so the coach can still reject such a purchase.
  return (
    <div className="stack stack--tight" data-testid="package-purchase-actions">
      <ul className="stack stack--tight">
        {purchases.map((purchase) => (
          <DecisionRow
            key={purchase.id}
            name="package-purchase"
            busy={busy}
            note={purchaseServiceName(purchase, books.services, books.serviceVariants)}
            blocker={checkPackagePurchase(books, purchase)}
            onConfirm={() => decide(() => confirmPackagePurchase(purchase.id))}
            onReject={() => decide(() => rejectPackagePurchase(purchase.id))}
          >
            <PairTag tone="violet" icon="package">
              Покупка
            </PairTag>{' '}
            {purchaseTitle(purchase)}
            <ClauseDot />
            <Amount>{formatRubleAmount(purchase.price)}</Amount>
          </DecisionRow>
        ))}
      </ul>
      {error && <Callout tone="danger">{error}</Callout>}
    </div>
  );
}
