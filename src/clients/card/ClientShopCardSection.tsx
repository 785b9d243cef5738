/*
 * Puts the shop settings of one client into a section of his card, read-only when he is archived.
 */
import type { Client } from '@/model/records/client';
import { ClientShopSettings } from '@/money/shop/ClientShopSettings';
import { CardSection } from './CardSection';

/** Absent for a client whose packages someone else buys. */
export function ClientShopCardSection({ client }: { readonly client: Client }) {
  // The payer's id alone decides; whether his card still exists is not checked.
  if (client.payerClientId) return null;
  return (
    <CardSection icon="package" title="Магазин" testId="client-shop">
      <ClientShopSettings client={client} readOnly={client.status === 'archived'} />
    </CardSection>
  );
}
