/*
 * Builds the foldable finance section of a client's card from the shared books and today's date.
 * Pair packages are split by whether their owner's card is deleted: a package whose owner remains
 * becomes a line of text, one left by a deleted owner joins the client's own open packages as a
 * full contract card. The first group also counts in deciding whether the account panel appears.
 * The account panel and the uncovered sessions block share one callback, which opens the issuing
 * sheet rendered at the end.
 */
import { type ReactNode, useState } from 'react';
import { useClientBooks } from '@/clients/useClientBooks';
import { useToday } from '@/core/dates/useClock';
import { formatDecimalComma } from '@/core/text/numbers';
import { moneyOnAccount } from '@/model/money/balance/balanceSummary';
import {
  clientOpenPackages,
  openContractsOfClient,
  openPackageView,
  pairPartnerPackages,
} from '@/model/money/packages/packageLists';
import { familyWards } from '@/model/money/sharing/familyLinks';
import { showsOwnBalance } from '@/model/money/sharing/sharedPackages';
import type { Client } from '@/model/records/client';
import type { Contract } from '@/model/records/contract';
import { byId } from '@/model/slices/sliceIndex';
import { ClientAccountPanel } from '@/money/account/ClientAccountPanel';
import { ContractCard } from '@/money/cockpit/ContractCard';
import { PackagePurchasesBlock } from '@/money/decisions/PackagePurchasesBlock';
import { PaymentClaimsBlock } from '@/money/decisions/PaymentClaimsBlock';
import { UncoveredSessionsBlock } from '@/money/decisions/UncoveredSessionsBlock';
import { phrase } from '@/ui/controls/Phrase';
import { CardSection } from './CardSection';
import { useCardFold } from './cardFolds';
import { IssueBlockSheet } from './IssueBlockAction';

/** With whom the client shares packages, his account, what waits for the coach's answer, and his open packages. */
export function ClientFinanceSection({ client }: { readonly client: Client }) {
  const [open, setOpen] = useCardFold('financeOpen');
  const [issuing, setIssuing] = useState(false);
  const books = useClientBooks();
  const { clients, activeContracts: contracts } = books;
  const today = useToday();
  const cards = byId(clients);
  // Only an owner found with the status 'deleted' counts. An owner missing from the list gives
  // undefined, so his package stays among the pair lines, where the name falls back to a general
  // word.
  const isOwnerDeleted = ({ clientId }: Contract) => cards.get(clientId)?.status === 'deleted';
  const ofPairs = pairPartnerPackages(client.id, contracts);
  const pairPackages = ofPairs.filter((contract) => !isOwnerDeleted(contract));
  // The owner's card is gone: the coach manages such a package here.
  const leftToHim = ofPairs.filter(isOwnerDeleted).map((contract) => openPackageView(contract, today));
  // A client with one open package of his own and two pair packages, one of them left by a deleted
  // owner, gets two contract cards here and one pair line above. The two filters are
  // complementary, so no pair package is shown both ways.
  const packages = [...clientOpenPackages(client.id, contracts, today), ...leftToHim];
  // An id that matches no card gives undefined, and the client is then treated as having no payer.
  const payer = client.payerClientId ? cards.get(client.payerClientId) : undefined;
  const wards = familyWards(clients, client.id);
  // A package left by a deleted owner does not count as another's here, since the coach manages it
  // in this card.
  const usesAnothers = payer !== undefined || pairPackages.length > 0;
  const hasAccount = showsOwnBalance(client.id, contracts, usesAnothers, moneyOnAccount(client.id, books));
  // Archiving makes the account panel read-only and removes the uncovered sessions block; claims,
  // purchases and packages are still rendered.
  const archived = client.status === 'archived';
  const issue = () => setIssuing(true);

  return (
    <CardSection
      icon="wallet"
      title="Финансы"
      padded
      fold={{ open, onToggle: () => setOpen(!open), testId: 'client-finance-toggle', usage: 'tap:client.finance' }}
    >
      {pairPackages.map(({ id, clientId, variantName }) => (
        <Tie key={id} label="Занимается в паре" testId="pair-membership">
          {`${cards.get(clientId)?.name ?? 'Клиент'} · ${variantName}`}
        </Tie>
      ))}
      {payer && (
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
                    {phrase(`${variantName} · осталось ${formatDecimalComma(sessionsLeft)}`)}
                  </p>
                ))}
            </>
          }
        >
          {payer.name}
        </Tie>
      )}
      {wards.length > 0 && (
        <Tie label="Платит за" testId="client-paid-clients">
          {wards.map(({ name }) => name).join(', ')}
        </Tie>
      )}
      {hasAccount && <ClientAccountPanel client={client} readOnly={archived} onIssue={issue} />}
      <PaymentClaimsBlock clientId={client.id} />
      <PackagePurchasesBlock clientId={client.id} />
      {!archived && <UncoveredSessionsBlock clientId={client.id} onIssue={issue} />}
      {packages.map((display) => (
        <ContractCard key={display.contract.id} display={display} separator />
      ))}
      <IssueBlockSheet open={issuing} clientId={client.id} onClose={() => setIssuing(false)} />
    </CardSection>
  );
}

interface TieProps {
  readonly label: string;
  readonly testId: string;
  readonly notes?: ReactNode;
  /**
   * A plain string, because it goes through phrase as one text. Callers therefore join their parts
   * first, as the names of the paid-for clients are joined with commas.
   */
  readonly children: string;
}

function Tie({ label, testId, notes, children }: TieProps) {
  return (
    <div>
      <p className="small muted">{label}</p>
      <b data-testid={testId}>{phrase(children)}</b>
      {notes && <div className="small muted">{notes}</div>}
    </div>
  );
}
