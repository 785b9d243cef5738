/*
 * Keeps one `filter` state for the search field, the chips and the list under them. The controls
 * read it directly, while the list is built from a deferred copy. The client books and today's
 * date give the money badges, and those badges decide who counts as a debtor. The same debtor test
 * serves both the list and the numbers on the chips, so the two agree on who owes.
 */
import { memo, useDeferredValue, useMemo, useState } from 'react';
import { useClientBooks } from '@/clients/useClientBooks';
import { useToday } from '@/core/dates/useClock';
import {
  CLIENT_STATUS_TABS,
  type ClientFilter,
  clientMoneyBadges,
  countClientTabs,
  groupClientsByLetter,
  listedClients,
} from '@/model/clients/clientList';
import type { Client } from '@/model/records/client';
import { Chip } from '@/ui/controls/Chip';
import { SearchField } from '@/ui/forms/SearchField';
import { ClientList } from './ClientList';
import './ClientDirectory.css';

interface ClientDirectoryProps {
  readonly selectedId: string | undefined;
  readonly onOpen: (clientId: string) => void;
}

/** The search, the filters and the list under them. */
export const ClientDirectory = memo(function ClientDirectory({ selectedId, onOpen }: ClientDirectoryProps) {
  const books = useClientBooks();
  const { clients } = books;
  const today = useToday();
  const [filter, setFilter] = useState<ClientFilter>({ search: '', tab: 'all', debtOnly: false });
  // The field and the chips answer at once; the list follows, and gives way to the next key press.
  const listFilter = useDeferredValue(filter);

  // Badges and the debtor test are made in one memo so that `hasDebt` keeps its identity between
  // renders; a new function on each render would rebuild the groups below at every key press. A
  // client with no badge, or with a badge of another kind, isn't a debtor.
  const { badges, hasDebt } = useMemo(() => {
    const badges = clientMoneyBadges(books, today);
    return { badges, hasDebt: ({ id }: Client) => badges.get(id)?.kind === 'debt' };
  }, [books, today]);
  // Right after a key press `listFilter` is still the previous object, so the memo returns the
  // same groups and the memoised `ClientList` has nothing to redraw.
  const groups = useMemo(
    () => groupClientsByLetter(listedClients(clients, hasDebt, listFilter)),
    [clients, hasDebt, listFilter],
  );
  // The search text isn't passed on, so typing a name leaves the numbers on the chips alone.
  const counts = countClientTabs(clients, hasDebt, filter.tab, filter.debtOnly);

  return (
    <>
      <div className="client-filters">
        <SearchField
          placeholder="Поиск по имени"
          value={filter.search}
          onChange={(search) => setFilter({ ...filter, search })}
        />
        <div className="chip-row">
          <Chip
            variant={filter.debtOnly || counts.debt > 0 ? 'danger' : 'default'}
            active={filter.debtOnly}
            data-testid="clients-filter-debt"
            data-usage="tap:clients.filter-debt"
            onClick={() => setFilter({ ...filter, debtOnly: !filter.debtOnly })}
          >
            С долгом <b>{counts.debt}</b>
          </Chip>
          <span className="client-filters__separator" />
          {CLIENT_STATUS_TABS.map(({ id, label }) => (
            <Chip
              key={id}
              active={filter.tab === id}
              icon={id !== 'all' && <span className={`client-filters__dot client-filters__dot--${id}`} />}
              data-testid={`clients-tab-${id}`}
              onClick={() => setFilter({ ...filter, tab: id })}
            >
              {label} <b>{counts.tabs[id]}</b>
            </Chip>
          ))}
        </div>
      </div>
      <ClientList groups={groups} badges={badges} selectedId={selectedId} onOpen={onOpen} />
    </>
  );
});
