/*
 * Builds the list of offered services with their packages, and a one-line summary on top of it.
 * The summary reads its prices from `priceList`, so both follow the same rules on what is offered.
 * Apart from that, a service name can be tested for the label of its session type.
 */
import { countWithPlural } from '@/core/text/plural';
import { formatRubleAmount } from '@/model/money/amounts';
import { isGenericVariant } from '@/model/money/shop/clientShop';
import type { Service, ServiceVariant } from '@/model/records/service';
import { SESSION_TYPE_LABELS } from '@/model/sessions/sessionTypeLabels';
import { groupBy, NONE } from '@/model/slices/sliceIndex';

interface PriceListEntry {
  readonly service: Service;
  readonly variants: readonly ServiceVariant[];
}

/** What the coach offers to everybody today: nothing archived, and no package made for one client. */
export function priceList(services: readonly Service[], variants: readonly ServiceVariant[]): PriceListEntry[] {
  const offered = variants.filter((variant) => variant.status === 'active' && isGenericVariant(variant));
  const byService = groupBy(offered, (variant) => variant.serviceId);
  // Going through the services drops packages of an archived service, and keeps an active service
  // without packages.
  return services
    .filter((service) => service.status === 'active')
    .map((service) => ({ service, variants: byService.get(service.id) ?? NONE }));
}

/** «2 услуги · от 3 000 ₽»; null without services. */
export function servicesSummary(services: readonly Service[], variants: readonly ServiceVariant[]): string | null {
  const entries = priceList(services, variants);
  if (entries.length === 0) return null;
  const count = countWithPlural(entries.length, 'услуга', 'услуги', 'услуг');
  // Free packages are skipped, or the line would start from zero.
  const prices = entries.flatMap((entry) => entry.variants.map(({ price }) => price)).filter((price) => price > 0);
  // The minimum of no prices would be Infinity.
  return prices.length > 0 ? `${count} · от ${formatRubleAmount(Math.min(...prices))}` : count;
}

/** Enough of a word to know it under any ending. */
const STEM_LETTERS = 5;

export function serviceNameMentionsType({ name, sessionType }: Pick<Service, 'name' | 'sessionType'>): boolean {
  return name.toLowerCase().includes(SESSION_TYPE_LABELS[sessionType].toLowerCase().slice(0, STEM_LETTERS));
}
