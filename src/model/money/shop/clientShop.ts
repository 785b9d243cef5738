/*
 * Picks the variants that one client may see, the generic ones and those carrying his id, in their
 * given order.
 */
import type { ServiceVariant } from '@/model/records/service';

/** Not made for one client. */
export function isGenericVariant(variant: Pick<ServiceVariant, 'clientId'>): boolean {
  return !variant.clientId;
}

export function variantsForClient(variants: readonly ServiceVariant[], clientId: string): readonly ServiceVariant[] {
  return variants.filter((variant) => isGenericVariant(variant) || variant.clientId === clientId);
}
