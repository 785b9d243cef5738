/*
 * Summarizes the rules that apply to a client: how many clauses are enabled, whether he has
 * conditions of his own, and whether a payer's conditions take precedence. The general regulation
 * and the client's override are read from the store and merged for the count, while the sheet
 * opened by the button does the editing.
 */
import { useState } from 'react';
import type { Client } from '@/model/records/client';
import { effectiveClientPolicy, findClientPolicyOverride } from '@/model/regulation/effectivePolicy';
import { policyClientOf } from '@/model/regulation/policyClient';
import { byId } from '@/model/slices/sliceIndex';
import { useAppSelector } from '@/state/store/storeHooks';
import { Badge } from '@/ui/controls/Badge';
import { Button } from '@/ui/controls/Button';
import { lazySheet } from '@/ui/dialogs/lazySheet';
import { CardSection } from './CardSection';

const ClientRegulationSheet = lazySheet(
  async () => (await import('@/schedule/rules/ClientRegulationSheet')).ClientRegulationSheet,
);

export function ClientRegulationSection({ client }: { readonly client: Client }) {
  const regulation = useAppSelector((state) => state.regulation);
  // Without an override the count comes from the coach's general rules, and the text says so in
  // place of the badge.
  const override = useAppSelector((state) => findClientPolicyOverride(state.clientPolicyOverrides, client.id));
  // Contracts are needed as well as clients, because policyClientOf works out from them whose
  // conditions rule. The result is undefined when the client is ruled by his own or when the
  // ruling client is not in the list, and the line about the payer is then left out.
  const payer = useAppSelector(({ clients, activeContracts }) => {
    const ruledBy = policyClientOf(client, activeContracts);
    return ruledBy === client.id ? undefined : byId(clients).get(ruledBy);
  });
  const [editing, setEditing] = useState(false);
  // Counted from this client's own override even when a payer's conditions rule; the line below
  // tells the coach about that case.
  const count = effectiveClientPolicy(regulation, override).enabledClauses.length;
  return (
    <CardSection
      icon="shield"
      title="Регламент"
      padded
      testId="client-regulation"
      action={
        <Button variant="secondary" size="sm" data-testid="client-regulation-edit-btn" onClick={() => setEditing(true)}>
          Настроить
        </Button>
      }
    >
      <p className="row row--wrap muted">
        {count === 0 ? 'Условий нет' : `Условий: ${count}`}
        {override ? (
          <Badge variant="warning" size="sm">
            Нестандартные условия
          </Badge>
        ) : (
          ' · как у тренера'
        )}
      </p>
      {payer && (
        <p className="small muted">Платит {payer.name} — действуют условия, настроенные в карточке плательщика.</p>
      )}
      <ClientRegulationSheet open={editing} client={client} onClose={() => setEditing(false)} />
    </CardSection>
  );
}
