import type { Client } from '@/model/records/client';
import type { Service, ServiceVariant } from '@/model/records/service';
import type { Money } from '@/model/records/values';
import { byId, groupBy } from '@/model/slices/sliceIndex';
import { isGenericVariant } from './clientShop';
import { purchaseShortfall, type Shortfall } from './purchaseShortfall';

export interface VariantBar {
  readonly variant: ServiceVariant;
  /** Per cent of the largest package. */
  readonly height: number;
  readonly perSession: Money | null;
  /** Whole per cent saved against the service's dearest session. */
  readonly discount: number;
}

interface Offer {
  readonly variant: ServiceVariant;
  readonly service: Service;
  /** Made for this client alone. */
  readonly own: boolean;
  /** 0 to 3, by its place among the packages of its service. */
  readonly tone: number;
}

export interface PreviewOffer extends Offer {
  /** Not hidden from him. */
  readonly available: boolean;
}

export interface ShopOffer extends Offer, Shortfall {
  readonly perSession: Money;
  readonly discount: number;
}

const LOWEST_BAR = 22;
const TONES = 4;

/** The packages of one service side by side, the smallest first. */
export function variantBars(variants: readonly ServiceVariant[]): readonly VariantBar[] {
  const largest = Math.max(1, ...variants.map((variant) => variant.sessionsCount));
  const dearest = Math.max(0, ...variants.map((variant) => pricePerSession(variant) ?? 0));
  return variants
    .toSorted((a, b) => a.sessionsCount - b.sessionsCount || a.price - b.price)
    .map((variant) => {
      const price = pricePerSession(variant);
      return {
        variant,
        height: Math.max(LOWEST_BAR, Math.round((variant.sessionsCount / largest) * 100)),
        perSession: price === null ? null : Math.round(price),
        discount: price === null ? 0 : Math.round((1 - price / dearest) * 100),
      };
    });
}

/** The coach's preview of one client's shop: the common packages, hidden ones too, then the client's own; each the cheapest first. */
export function clientShopOffers(
  client: Pick<Client, 'id' | 'shopHiddenVariantIds'>,
  services: readonly Service[],
  variants: readonly ServiceVariant[],
): readonly PreviewOffer[] {
  const offered = onSale(services, variants).filter(
    ({ variant, service, own }) =>
      service.status === 'active' && (own ? variant.clientId === client.id : service.visibleToClients),
  );
  const places = placesInService(offered.map(({ variant }) => variant));
  return offered
    .map((offer) => ({
      ...offer,
      available: offer.own || !client.shopHiddenVariantIds?.includes(offer.variant.id),
      tone: places.get(offer.variant)?.tone ?? 0,
    }))
    .sort((a, b) => Number(a.own) - Number(b.own) || a.variant.price - b.variant.price);
}

/** The client's shop, from the catalogue that the server lets him see: his own packages first, then the cheapest. */
export function shopOffersForClient(
  services: readonly Service[],
  variants: readonly ServiceVariant[],
  money: Money,
  pending: Money = 0,
): readonly ShopOffer[] {
  const places = placesInService(variants.filter((variant) => variant.price > 0));
  return onSale(services, variants)
    .map((offer) => {
      const { price, sessionsCount } = offer.variant;
      return {
        ...offer,
        perSession: Math.round(price / Math.max(1, sessionsCount)),
        ...purchaseShortfall(price, money, pending),
        ...(places.get(offer.variant) ?? { tone: 0, discount: 0 }),
      };
    })
    .sort((a, b) => Number(b.own) - Number(a.own) || a.variant.price - b.variant.price);
}

function onSale(services: readonly Service[], variants: readonly ServiceVariant[]): Omit<Offer, 'tone'>[] {
  return variants.flatMap((variant) => {
    const service = byId(services).get(variant.serviceId);
    return service && variant.status === 'active' && variant.price > 0
      ? { variant, service, own: !isGenericVariant(variant) }
      : [];
  });
}

function placesInService(variants: readonly ServiceVariant[]) {
  const places = new Map<ServiceVariant, { tone: number; discount: number }>();
  for (const ofService of groupBy(variants, (variant) => variant.serviceId).values()) {
    for (const [place, { variant, discount }] of variantBars(ofService).entries()) {
      places.set(variant, { tone: place % TONES, discount });
    }
  }
  return places;
}

function pricePerSession({ price, sessionsCount }: ServiceVariant): number | null {
  return price > 0 && sessionsCount > 0 ? price / sessionsCount : null;
}
