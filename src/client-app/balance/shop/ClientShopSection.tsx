/*
 * Shows a client what he can buy from his coach and carries him to the purchase. The offers are
 * worked out from the bundle and the money at each render, so a purchase that a sheet writes into
 * the bundle comes back here as a changed list. A buy button puts its offer into one of two record
 * sheets, one for packages and one for programs, and the sheet there does the buying. When money
 * is lacking, the button hands the amount to `onTopUp` instead.
 */
import { useState } from 'react';
import { NoticeCard } from '@/client-app/home/NoticeCard';
import type { BundleProps } from '@/client-app/shell/places';
import { useMinute } from '@/core/dates/useClock';
import { formatRubleAmount } from '@/model/money/amounts';
import { pendingClaimsTotal } from '@/model/money/payments/paymentClaims';
import { type ShopOffer, shopOffersForClient } from '@/model/money/shop/packageOffers';
import { visiblePackagePurchases } from '@/model/money/shop/packagePurchases';
import { type ProgramOffer, programShopOffers } from '@/model/money/shop/programOffers';
import type { Shortfall } from '@/model/money/shop/purchaseShortfall';
import type { Money } from '@/model/records/values';
import { ProgramShopCard } from '@/money/shop/ProgramShopCard';
import { Button } from '@/ui/controls/Button';
import { useRecordSheet } from '@/ui/dialogs/useRecordSheet';
import { SectionTitle } from '@/ui/layout/Page';
import { discountNote } from './discountNote';
import { PackagePurchases } from './PackagePurchases';
import { PackagePurchaseSheet, ProgramPurchaseSheet } from './PurchaseSheets';
import { ShopBuyButton, ShopOfferCard } from './ShopOfferCard';
import './ClientShopSection.css';

interface ClientShopSectionProps extends BundleProps {
  /** What is free to spend; negative with a debt. A purchase never makes a debt. */
  readonly money: Money;
  /**
   * Gets the shortfall of the offer whose button was pressed, not its price.
   */
  readonly onTopUp: (amount: Money) => void;
  readonly onOpenWorkouts: () => void;
}

/**
 * The rest of the props is the bundle itself, passed on whole to the purchase list and to both
 * sheets.
 */
export function ClientShopSection({ money, onTopUp, onOpenWorkouts, ...bundle }: ClientShopSectionProps) {
  const {
    client,
    contracts,
    shop,
    programShop,
    paymentClaims,
    packagePurchases,
    programPurchases,
    programAssignments,
  } = bundle.data;
  const packageSheet = useRecordSheet<ShopOffer>();
  const programSheet = useRecordSheet<ProgramOffer>();
  // The name of the program just bought, set by the program sheet. It lives in this component
  // alone, so the notice goes when the section unmounts, and a second program replaces the first.
  const [boughtProgram, setBoughtProgram] = useState<string | null>(null);

  // The clock is an input too: which purchases are visible can change with time, not just with the
  // data.
  const purchases = visiblePackagePurchases(packagePurchases, contracts, useMinute());
  const claimed = pendingClaimsTotal(paymentClaims, client.id);
  // One pending purchase takes all packages off the shelf until it is answered or withdrawn.
  // Programs stay on sale meanwhile; an archived client sees neither.
  const purchaseWaits = purchases.some(({ status }) => status === 'pending');
  const isOpen = client.status !== 'archived';
  const sellsPackages = isOpen && !purchaseWaits;
  const packages = sellsPackages ? shopOffersForClient(shop.services, shop.variants, money, claimed) : [];
  const programs = isOpen ? programShopOffers(programShop, programPurchases, money, claimed, programAssignments) : [];
  // False without packages and null without a discount. Both are falsy, so the title's note then
  // ends after the sum.
  const discount = packages.length > 0 && discountNote(bundle.data);

  // Packages and programs share this button, since it needs just the shortfall fields. The prefix
  // keeps their test ids apart.
  const buyButton = (offer: Shortfall, testIdPrefix: string, onBuy: () => void) => (
    <ShopBuyButton offer={offer} testIdPrefix={testIdPrefix} onBuy={onBuy} onTopUp={onTopUp} />
  );

  // The title shows a debt as zero: with money at −500 it says 0, while the raw −500 goes to the
  // purchase list, which words it as a lack. The sheets stand outside the shop section on purpose.
  // A new pending package empties the shelf, and with no programs the whole section goes; a sheet
  // inside it would vanish in the middle of its closing.
  return (
    <>
      <PackagePurchases {...bundle} purchases={purchases} money={money} />
      {boughtProgram !== null && (
        <NoticeCard icon="check" tone="success" title={`«${boughtProgram}» — ваша`} testId="client-program-bought">
          <p className="muted">Она в «Тренировках» → «Мои программы». Начните с первого дня, когда удобно.</p>
          <Button data-testid="client-program-bought-open" onClick={onOpenWorkouts}>
            Открыть программу
          </Button>
        </NoticeCard>
      )}
      {packages.length + programs.length > 0 && (
        <section className="stack" data-testid="client-shop">
          <SectionTitle
            note={`${goodsText(packages.length > 0, programs.length > 0)} от тренера · на\u00a0счёте\u00a0${formatRubleAmount(Math.max(0, money))}${discount ? `. ${discount}` : ''}`}
          >
            Купить
          </SectionTitle>
          {packages.length > 0 && (
            <div className="client-shop__shelf">
              {packages.map((offer) => (
                <ShopOfferCard key={offer.variant.id} offer={offer} testId="client-shop-offer">
                  {buyButton(offer, 'client-shop', () => packageSheet.show(offer))}
                </ShopOfferCard>
              ))}
            </div>
          )}
          {programs.length > 0 && (
            <div data-testid="client-shop-programs-title">
              <SectionTitle>Программы</SectionTitle>
            </div>
          )}
          {programs.map((offer) => (
            <div key={offer.item.programId} data-testid="client-program-offer">
              <ProgramShopCard
                {...offer.item}
                action={buyButton(offer, 'client-program', () => programSheet.show(offer.item))}
              />
            </div>
          ))}
        </section>
      )}
      {packageSheet.record && (
        <PackagePurchaseSheet
          key={packageSheet.key}
          {...bundle}
          offer={packageSheet.record}
          money={money}
          open={packageSheet.open}
          onClose={packageSheet.close}
        />
      )}
      {programSheet.record && (
        <ProgramPurchaseSheet
          key={programSheet.key}
          {...bundle}
          offer={programSheet.record}
          money={money}
          open={programSheet.open}
          onClose={programSheet.close}
          onBought={setBoughtProgram}
        />
      )}
    </>
  );
}

function goodsText(hasPackages: boolean, hasPrograms: boolean): string {
  // Two false flags would end here as well, but the title is drawn only when at least one list has
  // something.
  if (!hasPackages) return 'Программы';
  return hasPrograms ? 'Пакеты и программы' : 'Пакеты';
}
