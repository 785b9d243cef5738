/** What the coach must not miss on opening a card. */
import { useEffect } from 'react';
import { HealthNotesAck } from '@/clients/signals/HealthNotesAck';
import { formatMomentRu } from '@/core/dates/dateTexts';
import { clientHasNoHistory } from '@/model/clients/clientRemoval';
import type { Client } from '@/model/records/client';
import { useAppActions, useAppSelector } from '@/state/store/storeHooks';
import { useKeptWhileClosing } from '@/ui/dialogs/useDialog';
import { Callout } from '@/ui/notices/Callout';

/**
 * Opening the card acknowledges that the client has joined, or left; the former stays in sight until the card is
 * closed, the latter for good.
 */
export function JoinedMark({ client: { id, gender, clientJoinedAt, clientLeftAt } }: { readonly client: Client }) {
  const { acknowledgeClientJoined } = useAppActions();
  const joinedAt = useKeptWhileClosing(clientJoinedAt !== undefined, clientJoinedAt);
  useEffect(() => {
    if (!clientJoinedAt && !clientLeftAt) return;
    acknowledgeClientJoined(id).catch((error: unknown) => {
      console.warn('client joined: отметка «видел» не записана', error);
    });
  }, [acknowledgeClientJoined, id, clientJoinedAt, clientLeftAt]);

  if (!joinedAt) return null;
  return (
    <Callout tone="success" icon="userPlus" testId="client-joined-mark">
      <b>{gender === 'female' ? 'Подключилась' : 'Подключился'} к приложению</b>
      <p className="small muted">{formatMomentRu(joinedAt)}</p>
      <SecondCardHint clientId={id} />
    </Callout>
  );
}

/** Who came by the general link may have had a card before, and what he has paid for stands there. */
function SecondCardHint({ clientId }: { readonly clientId: string }) {
  const isLikely = useAppSelector(
    (state) =>
      clientHasNoHistory(clientId, state) &&
      state.clients.some(({ id, status }) => id !== clientId && status !== 'deleted'),
  );
  return (
    isLikely && (
      <p className="small">
        Если на этого клиента есть ещё одна карточка, объедините их: {'«Объединить\u00a0с…»'} внизу.
      </p>
    )
  );
}

export function HealthMark({ client }: { readonly client: Client }) {
  if (!client.healthNotes && !client.healthNotesClientChangedAt) return null;
  return (
    <div data-testid="client-hero-health">
      {client.healthNotesClientChangedAt ? (
        <HealthNotesAck client={client} />
      ) : (
        <Callout tone="warning">
          <b>Травмы:</b> {client.healthNotes}
        </Callout>
      )}
    </div>
  );
}
