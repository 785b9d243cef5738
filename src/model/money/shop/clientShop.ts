import type { Client } from '@/model/records/client';
import type { ServiceVariant } from '@/model/records/service';
import { toggleInList } from '@/model/regulation/clauseEditing';

export function toggleHiddenVariant(
  client: Pick<Client, 'shopHiddenVariantIds'>,
  variantId: string,
): readonly string[] {
  const hidden = client.shopHiddenVariantIds ?? [];
  return toggleInList(hidden, variantId, !hidden.includes(variantId));
}

/** Not made for one client. */
export function isGenericVariant(variant: Pick<ServiceVariant, 'clientId'>): boolean {
  return !variant.clientId;
}

export function variantsForClient(variants: readonly ServiceVariant[], clientId: string): readonly ServiceVariant[] {
  return variants.filter((variant) => isGenericVariant(variant) || variant.clientId === clientId);
}
