import { type ReactNode, useState } from 'react';
import { formatDecimalComma } from '@/core/text/numbers';
import { openContractsOfClient, pairPartnerPackages } from '@/model/money/packages/packageLists';
import { familyWards } from '@/model/money/sharing/familyLinks';
import type { Client } from '@/model/records/client';
import { byId } from '@/model/slices/sliceIndex';
import { useAppSelector } from '@/state/store/storeHooks';
import { ListRow } from '@/ui/controls/ListRow';
import { Icon } from '@/ui/icons/Icon';

/** With whom the client shares his packages. Absent for one who trains and pays on his own. */
export function ClientFinanceSection({ client }: { readonly client: Client }) {
  const [open, setOpen] = useState(true);
  const clients = useAppSelector((state) => state.clients);
  const contracts = useAppSelector((state) => state.activeContracts);
  const cards = byId(clients);
  const pairPackages = pairPartnerPackages(client.id, contracts);
  const payer = client.payerClientId ? cards.get(client.payerClientId) : undefined;
  const wards = familyWards(clients, client.id);
  if (pairPackages.length === 0 && !payer && wards.length === 0) return null;

  return (
    <section className="client-card-section">
      <h3>
        <button
          type="button"
          className="client-card-section__head"
          aria-expanded={open}
          data-testid="client-finance-toggle"
          data-usage="tap:client.finance"
          onClick={() => setOpen(!open)}
        >
          <Icon name="wallet" size={20} />
          <span className="grow">Финансы</span>
          <Icon name="chevron" size={18} />
        </button>
      </h3>
      {open &&
        pairPackages.map(({ id, clientId, variantName }) => (
          <Tie key={id} label="Занимается в паре" testId="pair-membership">
            {`${cards.get(clientId)?.name ?? 'Клиент'} · ${variantName}`}
          </Tie>
        ))}
      {open && payer && (
        <Tie
          label="Занятия оплачивает"
          testId="client-payer-name"
          notes={
            <>
              {client.guardianView && <p data-testid="client-guardian-view-line">Видит тренировки и прогресс</p>}
              {openContractsOfClient(payer.id, contracts)
                .filter(({ status }) => status === 'active')
                .map(({ id, variantName, sessionsLeft }) => (
                  <p key={id} data-testid="client-payer-package">
                    {variantName} · осталось {formatDecimalComma(sessionsLeft)}
                  </p>
                ))}
            </>
          }
        >
          {payer.name}
        </Tie>
      )}
      {open && wards.length > 0 && (
        <Tie label="Оплачивает занятия" testId="client-paid-clients">
          {wards.map(({ name }) => name).join(', ')}
        </Tie>
      )}
    </section>
  );
}

interface TieProps {
  readonly label: string;
  readonly testId: string;
  readonly notes?: ReactNode;
  readonly children: string;
}

function Tie({ label, testId, notes, children }: TieProps) {
  return (
    <ListRow>
      <span className="small muted">{label}</span>
      <b data-testid={testId}>{children}</b>
      {notes && <div className="small muted">{notes}</div>}
    </ListRow>
  );
}
