/*
 * Flips whether one variant is on a client's hidden list, starting from an empty list if he has
 * none.
 */
import type { Client } from '@/model/records/client';
import { toggleInList } from '@/model/regulation/clauseEditing';

export function toggleHiddenVariant(
  client: Pick<Client, 'shopHiddenVariantIds'>,
  variantId: string,
): readonly string[] {
  const hidden = client.shopHiddenVariantIds ?? [];
  // The last argument is the wanted state: on the list if it was off.
  return toggleInList(hidden, variantId, !hidden.includes(variantId));
}
