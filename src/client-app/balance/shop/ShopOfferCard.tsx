/*
 * Draws a package offer as a card and, separately, the button that goes with an offer. The card
 * knows nothing of buying: the shop puts the button in as a child, and the purchase sheet uses the
 * same card without one. The button chooses between waiting, topping up and buying from the
 * shortfall fields alone, so it serves programs as well.
 */
import type { ReactNode } from 'react';
import { formatRubleAmount } from '@/model/money/amounts';
import type { ShopOffer } from '@/model/money/shop/packageOffers';
import type { Shortfall } from '@/model/money/shop/purchaseShortfall';
import type { Money } from '@/model/records/values';
import { CountTile } from '@/money/shop/CountTile';
import { Button } from '@/ui/controls/Button';
import { Card } from '@/ui/controls/Card';
import { PairTag } from '@/ui/controls/PairTag';
import { Icon } from '@/ui/icons/Icon';
import './ShopOfferCard.css';

interface ShopOfferCardProps {
  readonly offer: ShopOffer;
  readonly testId?: string;
  /** The button beside the price. */
  readonly children?: ReactNode;
}

/** A package of sessions on sale. */
export function ShopOfferCard({ offer, testId, children }: ShopOfferCardProps) {
  const { variant, service, tone, own, perSession, discount } = offer;
  // A term is shown only if the package expires and has a number of days: with the flag set but
  // the days empty or 0, the tag says «без срока». A discount of 0 gets no tag at all.
  return (
    <Card variant="section" className="shop-offer" data-testid={testId}>
      <div className="shop-offer__head">
        <CountTile count={variant.sessionsCount} unit="зан." tone={tone} />
        <div className="grow">
          <p className="shop-offer__name">{variant.name}</p>
          <p className="small muted">{service.name}</p>
        </div>
        {own && (
          <PairTag tone="pink" icon="heart">
            Для вас
          </PairTag>
        )}
      </div>
      <div className="row row--wrap">
        <PairTag tone="blue" icon="wallet">
          {formatRubleAmount(perSession)}/зан.
        </PairTag>
        <PairTag tone="violet" icon="calendarClock">
          {variant.hasExpiry && variant.expiryDays ? `${variant.expiryDays} дн.` : 'без срока'}
        </PairTag>
        {discount > 0 && (
          <PairTag tone="green" icon="zap">
            выгода {discount}%
          </PairTag>
        )}
      </div>
      <div className="row row--wrap">
        <span className="shop-offer__price">{formatRubleAmount(variant.price)}</span>
        {children}
      </div>
    </Card>
  );
}

interface ShopBuyButtonProps {
  readonly offer: Shortfall;
  readonly testIdPrefix: string;
  readonly onBuy: () => void;
  readonly onTopUp: (amount: Money) => void;
}

/**
 * The order of the checks matters. An offer that waits for a payment may have a shortfall too, and
 * asking first about the waiting keeps him from being invited to pay again.
 */
export function ShopBuyButton({ offer, testIdPrefix, onBuy, onTopUp }: ShopBuyButtonProps) {
  if (offer.waitsPayment) {
    return (
      <Button variant="secondary" size="sm" disabled data-testid={`${testIdPrefix}-waits-payment`}>
        <Icon name="hourglass" size={16} />
        Ждёт подтверждения оплаты
      </Button>
    );
  }
  // A shortfall of 500 appears on the button as 500 and is passed on as 500, so what he reads is
  // the amount he is taken to pay.
  if (offer.shortfall > 0) {
    return (
      <Button
        variant="secondary"
        size="sm"
        data-testid={`${testIdPrefix}-topup`}
        onClick={() => onTopUp(offer.shortfall)}
      >
        Пополнить на {formatRubleAmount(offer.shortfall)}
      </Button>
    );
  }
  // Reached when no payment is awaited and nothing is lacking.
  return (
    <Button size="sm" data-testid={`${testIdPrefix}-buy`} onClick={onBuy}>
      <Icon name="package" size={16} />
      Купить
    </Button>
  );
}
