/*
 * Shows the health part of a client's card: the body sections, then a tile with the injury notes
 * and a button that opens them for editing in a modal. The tile reads straight from the client
 * record, while the form works on a draft of its own, so typing changes nothing in the tile.
 * Saving goes through the draft, which hands the text to one of two store actions, and the modal
 * closes after that.
 */
import { useState } from 'react';
import { formatHealthChangeDate, HEALTH_NOTES_MAX_LENGTH, normalizeHealthNotes } from '@/model/clients/healthNotes';
import type { Client } from '@/model/records/client';
import { OvertakenHealthNotes } from '@/people/health/OvertakenHealthNotes';
import { healthNotesFailureText, useHealthNotesDraft } from '@/people/health/useHealthNotesDraft';
import { useAppActions } from '@/state/store/storeHooks';
import { Badge } from '@/ui/controls/Badge';
import { Button } from '@/ui/controls/Button';
import { Modal } from '@/ui/dialogs/Modal';
import { Form } from '@/ui/forms/Form';
import { FormField } from '@/ui/forms/FormField';
import { Textarea } from '@/ui/forms/Textarea';
import { lazyBlock } from '@/ui/layout/lazyBlock';
import { Callout } from '@/ui/notices/Callout';
import { CardSection } from './CardSection';

/**
 * The dynamic import keeps the body sections out of this module's static imports. The named export
 * is picked out because the module itself is not a component.
 */
const ClientBodySections = lazyBlock(async () => (await import('./body/ClientBodySections')).ClientBodySections, 180);

const TITLE = 'Травмы и заболевания';

/**
 * An archived client keeps the tile but loses the button, so his notes can be read and not edited
 * from here. The badge depends on the date of the client's change alone and can stand above an
 * empty text, for instance when he has erased his notes.
 */
export function ClientHealthGroup({ client }: { readonly client: Client }) {
  const [editing, setEditing] = useState(false);
  const { healthNotes, healthNotesClientChangedAt, status } = client;
  return (
    <CardSection icon="heart" title="Здоровье" padded testId="client-health-group">
      <ClientBodySections client={client} />
      <div className="card-tile stack stack--tight" data-testid="client-health-section">
        <div className="row">
          <h3 className="grow">{TITLE}</h3>
          {status !== 'archived' && (
            <Button
              variant="link"
              data-testid="client-health-btn"
              data-usage="tap:client.health"
              onClick={() => setEditing(true)}
            >
              {healthNotes ? 'Изменить' : 'Заполнить'}
            </Button>
          )}
        </div>
        {healthNotesClientChangedAt && (
          <p>
            <Badge variant="warning" size="sm">
              Изменил клиент
            </Badge>
          </p>
        )}
        {healthNotes ? (
          <p className="card-text" data-testid="client-health-preview">
            {healthNotes}
          </p>
        ) : (
          <p className="muted">Не указаны</p>
        )}
      </div>
      <Modal
        open={editing}
        title={TITLE}
        usage="sheet:client-health"
        closeOnBackdrop={false}
        onClose={() => setEditing(false)}
      >
        <HealthNotesForm client={client} onClose={() => setEditing(false)} />
      </Modal>
    </CardSection>
  );
}

/**
 * Edits the notes as a draft that starts from the record. Both saving and cancelling end in
 * onClose, which only clears the editing flag of the parent.
 */
function HealthNotesForm({ client, onClose }: { readonly client: Client; readonly onClose: () => void }) {
  const { setClientHealthNotes, acknowledgeClientHealthNotes } = useAppActions();
  const draft = useHealthNotesDraft(client.healthNotes);
  // useState keeps the value of the first render, so the notice with the date stays in the form
  // even if the record's mark changes while the coach is typing.
  const [changedAt] = useState(client.healthNotesClientChangedAt);

  /** Saving the text as it stands says that the coach has read the client's change. */
  async function save() {
    // The comparison uses the normalized text, so an edit that normalization undoes still counts
    // as no change. Missing notes are read as null, since undefined would not strictly equal a
    // null. If the record holds "колено" and the draft normalizes to the same, only the
    // acknowledgement is sent; with "колено, спина" the new text goes out together with the seen
    // value supplied by the draft.
    await draft.save((text, seen) =>
      normalizeHealthNotes(text) === (client.healthNotes ?? null)
        ? acknowledgeClientHealthNotes(client.id)
        : setClientHealthNotes(client.id, text, seen),
    );
    // Reached only when the save has resolved. A rejection passes to the form's submit handler
    // instead, and the modal stays open with the typed text.
    onClose();
  }

  return (
    <Form
      testId="client-health-form"
      submitLabel="Сохранить"
      submitTestId="client-health-save"
      failureText={healthNotesFailureText}
      onSubmit={save}
      onCancel={onClose}
    >
      {changedAt && (
        <Callout tone="warning" testId="client-health-changed">
          Изменено клиентом {formatHealthChangeDate(changedAt)}
        </Callout>
      )}
      <OvertakenHealthNotes text={draft.overtakenBy} />
      <FormField
        label="Травмы, операции, заболевания, ограничения"
        helperText="Клиент видит этот текст в своём профиле и может его дополнить."
        error={draft.limitText}
      >
        <Textarea
          rows={6}
          fullWidth
          maxLength={HEALTH_NOTES_MAX_LENGTH}
          value={draft.text}
          placeholder="Например: операция на колене в 2024 году, без прыжков"
          data-testid="client-health-input"
          onChange={({ target }) => draft.setText(target.value)}
        />
      </FormField>
    </Form>
  );
}
