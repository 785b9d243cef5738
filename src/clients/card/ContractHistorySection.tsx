/*
 * Lists a client's finished packages in a foldable section whose title carries their number. The
 * contracts come from the store, clientFinishedPackages turns them into display records, and the
 * growing list takes them in steps of six.
 */
import { useState } from 'react';
import { clientFinishedPackages } from '@/model/money/packages/packageLists';
import type { Client } from '@/model/records/client';
import { ContractCard } from '@/money/cockpit/ContractCard';
import { useAppSelector } from '@/state/store/storeHooks';
import { GrowingList } from '@/ui/layout/GrowingList';
import { CardSection } from './CardSection';

/** The client's finished packages. Absent while he has none. */
export function ContractHistorySection({ client }: { readonly client: Client }) {
  // Kept in this component alone, so the section starts folded each time it is mounted.
  const [open, setOpen] = useState(false);
  const contracts = useAppSelector((state) => state.activeContracts);
  const finished = clientFinishedPackages(client.id, contracts);
  // The check follows the hooks, which must run in the same order on each render. Once a first
  // package is finished, the section appears by itself.
  if (finished.length === 0) return null;
  return (
    <CardSection
      icon="cardCheck"
      title={`История договоров · ${finished.length}`}
      padded
      fold={{ open, onToggle: () => setOpen(!open), testId: 'contract-history-toggle' }}
    >
      <div className="stack" data-testid="contract-history-list">
        <GrowingList items={finished} step={6}>
          {(display, index) => <ContractCard key={display.contract.id} display={display} separator={index > 0} />}
        </GrowingList>
      </div>
    </CardSection>
  );
}
