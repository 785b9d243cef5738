/*
 * Draws ready-made letter groups as cards of client rows, or a notice when there are no groups.
 * The order of groups and clients is taken as given, and each client's money badge is looked up by
 * id. A row gets its own badge and a plain boolean instead of the whole map and the selected id,
 * so a new selection redraws just the rows whose flag changes, as long as their other props keep
 * their identity.
 */
import { memo } from 'react';
import type { LetterGroup, MoneyBadge } from '@/model/clients/clientList';
import type { Client } from '@/model/records/client';
import { CLIENT_STATUS_LABELS } from '@/model/sessions/statusLabels';
import { ClientPhotoAvatar } from '@/people/avatars/ClientPhotoAvatar';
import { Badge } from '@/ui/controls/Badge';
import { Card } from '@/ui/controls/Card';
import { ListRow } from '@/ui/controls/ListRow';
import { EmptyState } from '@/ui/layout/EmptyState';
import { GrowingList } from '@/ui/layout/GrowingList';
import './ClientList.css';

/** Even with one client each they fill a screen. */
const GROUPS_AT_ONCE = 12;

interface ClientListProps {
  readonly groups: readonly LetterGroup[];
  /**
   * Keyed by client id. A client without an entry gets a row without a money badge.
   */
  readonly badges: ReadonlyMap<string, MoneyBadge>;
  readonly selectedId: string | undefined;
  readonly onOpen: (clientId: string) => void;
}

export const ClientList = memo(function ClientList({ groups, badges, selectedId, onOpen }: ClientListProps) {
  // The status role lets a screen reader announce that a search has found nobody, without moving
  // the focus.
  if (groups.length === 0) {
    return (
      <div role="status">
        <EmptyState icon="search" title="Никого не нашли" />
      </div>
    );
  }
  // A letter heads two groups when an accented one sorts between its names.
  const keyOf = (group: LetterGroup) =>
    groups.find(({ letter }) => letter === group.letter) === group ? group.letter : group.clients[0]?.id;
  // The first group of a letter is keyed by the letter, a later one by the id of its first client.
  // For groups А, Б, А the keys are "А", "Б" and that id, so no two sections share a key, and an
  // ordinary section stays mounted when its first client changes.
  return (
    <div className="client-list">
      <GrowingList items={groups} step={GROUPS_AT_ONCE}>
        {(group) => (
          <section key={keyOf(group)} className="client-list__group">
            <h2 className="client-list__letter" data-testid="client-letter">
              {group.letter}
            </h2>
            <Card variant="flat-list" className="client-list__rows">
              {group.clients.map((client) => (
                <ClientRow
                  key={client.id}
                  client={client}
                  money={badges.get(client.id)}
                  selected={client.id === selectedId}
                  onOpen={onOpen}
                />
              ))}
            </Card>
          </section>
        )}
      </GrowingList>
    </div>
  );
});

interface ClientRowProps extends Pick<ClientListProps, 'onOpen'> {
  readonly client: Client;
  readonly money: MoneyBadge | undefined;
  readonly selected: boolean;
}

/**
 * Takes the shared `onOpen` and adds the client's id itself. A closure made for each row in the
 * list would be new on every render and would defeat the memo. The second line appears when there
 * is a goal or a badge; with a badge alone the goal's span is still drawn, empty.
 */
const ClientRow = memo(function ClientRow({ client, money, selected, onOpen }: ClientRowProps) {
  const status = CLIENT_STATUS_LABELS[client.status];
  return (
    <ListRow
      className="client-row"
      selected={selected}
      leading={<ClientPhotoAvatar client={client} size="md" ring />}
      data-testid={`client-row-${client.id}`}
      onClick={() => onOpen(client.id)}
    >
      <span className="client-row__line">
        <span className="client-row__name truncate">{client.name}</span>
        <Badge size="sm" variant={status.variant}>
          {status.label}
        </Badge>
      </span>
      {(client.goal || money) && (
        <span className="client-row__line">
          <span className="small muted truncate">{client.goal}</span>
          {money && (
            <Badge size="sm" variant={money.variant} testId={`client-${money.kind}-badge`}>
              {money.label}
            </Badge>
          )}
        </span>
      )}
    </ListRow>
  );
});
