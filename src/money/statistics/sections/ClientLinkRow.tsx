/*
 * Draws one client as a list row, with a small photo, the name, an optional note and whatever the
 * caller puts at the end.
 */
import type { ReactNode } from 'react';
import type { Client } from '@/model/records/client';
import { Clauses } from '@/money/figures/Figures';
import { ClientPhotoAvatar } from '@/people/avatars/ClientPhotoAvatar';
import { ListRow, RowText } from '@/ui/controls/ListRow';
import { useCoachNavigation } from '@/ui/navigation/coachNavigation';
import './ClientLinkRow.css';

interface ClientLinkRowProps {
  readonly client: Client;
  /**
   * The explicit undefined lets a caller hand on a value it may not have, even under
   * exactOptionalPropertyTypes.
   */
  readonly note?: string | undefined;
  readonly testId?: string | undefined;
  /** At the row's end. */
  readonly children: ReactNode;
}

/** Opens the client's card. A deleted client keeps his figures, but has no card to open. */
export function ClientLinkRow({ client, note, testId, children }: ClientLinkRowProps) {
  // Comes from a hook, so the lists that use this row pass the client and no handler.
  const { onNavigateToClient } = useCoachNavigation();
  return (
    <ListRow
      className="client-link-row"
      leading={<ClientPhotoAvatar client={client} size="sm" />}
      trailing={children}
      data-testid={testId}
      onClick={client.status === 'deleted' ? undefined : () => onNavigateToClient(client.id)}
    >
      <RowText title={client.name} note={note && <Clauses text={note} />} />
    </ListRow>
  );
}
