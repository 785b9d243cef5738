/** What the coach must not miss on opening a card. */
import { useEffect, useState } from 'react';
import { formatMomentRu } from '@/core/dates/dateTexts';
import type { Client } from '@/model/records/client';
import { useAppActions } from '@/state/store/storeHooks';
import { Button } from '@/ui/controls/Button';
import { useKeptWhileClosing } from '@/ui/dialogs/useDialog';
import { Callout } from '@/ui/notices/Callout';

/** Opening the card acknowledges that the client has joined; the news stays in sight until the card is closed. */
export function JoinedMark({ client: { id, gender, clientJoinedAt } }: { readonly client: Client }) {
  const { acknowledgeClientJoined } = useAppActions();
  const joinedAt = useKeptWhileClosing(clientJoinedAt !== undefined, clientJoinedAt);
  useEffect(() => {
    if (!clientJoinedAt) return;
    acknowledgeClientJoined(id).catch((error: unknown) => {
      console.warn('client joined: отметка «видел» не записана', error);
    });
  }, [acknowledgeClientJoined, id, clientJoinedAt]);

  if (!joinedAt) return null;
  return (
    <Callout tone="success" icon="userPlus" testId="client-joined-mark">
      <b>{gender === 'female' ? 'Подключилась' : 'Подключился'} к приложению</b>
      <p className="small muted">{formatMomentRu(joinedAt)}</p>
    </Callout>
  );
}

export function HealthMark({ client }: { readonly client: Client }) {
  const changedByClient = client.healthNotesClientChangedAt !== undefined;
  if (!client.healthNotes && !changedByClient) return null;
  return (
    <Callout tone="warning" testId="client-hero-health">
      <div className="stack stack--tight">
        <p>
          <b>Травмы:</b> {client.healthNotes ?? 'Клиент стёр сведения — сейчас поле пустое.'}
        </p>
        {changedByClient && <HealthChangeAck clientId={client.id} />}
      </div>
    </Callout>
  );
}

function HealthChangeAck({ clientId }: { readonly clientId: string }) {
  const { acknowledgeClientHealthNotes } = useAppActions();
  const [phase, setPhase] = useState<'idle' | 'sending' | 'failed'>('idle');
  function acknowledge() {
    setPhase('sending');
    acknowledgeClientHealthNotes(clientId).catch(() => setPhase('failed'));
  }
  return (
    <>
      <div className="row">
        <span className="grow small muted">Изменил клиент</span>
        <Button
          variant="secondary"
          size="sm"
          disabled={phase === 'sending'}
          data-testid="health-notes-ack-btn"
          onClick={acknowledge}
        >
          Прочитал
        </Button>
      </div>
      {phase === 'failed' && (
        <p className="error-text" role="alert">
          Не удалось отметить. Проверьте связь и попробуйте ещё раз.
        </p>
      )}
    </>
  );
}
