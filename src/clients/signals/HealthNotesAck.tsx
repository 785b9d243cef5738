/*
 * A warning callout with the client's injuries and a button by which the coach confirms reading
 * them. The button saves through the store, and the callout leaves when the client's record no
 * longer carries the change mark.
 */
import type { Client } from '@/model/records/client';
import { useAppActions } from '@/state/store/storeHooks';
import { Button } from '@/ui/controls/Button';
import { useSaving } from '@/ui/forms/useSaving';
import { Callout } from '@/ui/notices/Callout';

/** What the client has written about his health, until the coach says that he has read it. */
export function HealthNotesAck({ client }: { readonly client: Client }) {
  const { acknowledgeClientHealthNotes } = useAppActions();
  // The text is what the coach sees if saving fails. The callout then stays, and the button can be
  // pressed again.
  const { saving, error, save } = useSaving('Не удалось отметить. Проверьте связь и попробуйте ещё раз.');
  // Depends on the mark and not on the notes: a client who has erased them still raises the
  // callout, with a sentence saying that the field is now empty.
  if (!client.healthNotesClientChangedAt) return null;
  return (
    <Callout tone="warning" icon="heart" testId="health-notes-ack">
      <div className="stack stack--tight">
        <p>
          <b>Травмы:</b>{' '}
          <span data-testid="health-notes-ack-text">
            {client.healthNotes ?? 'Клиент стёр сведения — сейчас поле пустое.'}
          </span>
        </p>
        <div className="row">
          <span className="grow small muted">Изменил клиент</span>
          <Button
            variant="secondary"
            size="sm"
            disabled={saving}
            data-testid="health-notes-ack-btn"
            onClick={() => save(() => acknowledgeClientHealthNotes(client.id))}
          >
            Прочитал
          </Button>
        </div>
        {error && (
          <p className="error-text" role="alert">
            {error}
          </p>
        )}
      </div>
    </Callout>
  );
}
