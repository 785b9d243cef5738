/*
 * Shows the health notes and swaps them for a form when the client wants to edit. The card only
 * decides which of the two is visible; the draft, the saving and the failure texts belong to the
 * form. A save goes to the server first and then into the shared data, from which the card draws
 * its text again.
 */
import { useState } from 'react';
import { useSaveTracker } from '@/client-app/data/saveTracker';
import type { BundleProps } from '@/client-app/shell/places';
import { useAuthSessionRef } from '@/core/auth/authContext';
import { HEALTH_NOTES_MAX_LENGTH, normalizeHealthNotes, withHealthNotes } from '@/model/clients/healthNotes';
import { OvertakenHealthNotes } from '@/people/health/OvertakenHealthNotes';
import { healthNotesFailureText, useHealthNotesDraft } from '@/people/health/useHealthNotesDraft';
import { rpcSetMyHealthNotes } from '@/persistence/client/myCard';
import { Form } from '@/ui/forms/Form';
import { FormField } from '@/ui/forms/FormField';
import { Textarea } from '@/ui/forms/Textarea';
import { SectionCard } from '@/ui/layout/SectionCard';
import './HealthNotesCard.css';

/**
 * Serves as both the hidden label and the placeholder, so the field keeps a name for screen
 * readers once the placeholder is gone.
 */
const FIELD_LABEL = 'Травмы, операции, заболевания, ограничения';

/** One text about his health, which the client and his coach both read and write. */
export function HealthNotesCard(props: BundleProps) {
  const [editing, setEditing] = useState(false);
  // Decides the button's word, the text's style and the "Не указаны" fallback together.
  const stored = props.data.client.healthNotes;
  const edit = {
    label: stored ? 'Изменить' : 'Заполнить',
    testId: 'client-health-edit',
    onClick: () => setEditing(true),
  };
  return (
    <SectionCard
      icon="heart"
      title="Травмы и заболевания"
      action={editing ? undefined : edit}
      testId="client-health-card"
    >
      {editing ? (
        <HealthNotesForm {...props} onClose={() => setEditing(false)} />
      ) : (
        <p className={stored ? 'client-health__text' : 'muted'} data-testid="client-health-text">
          {stored ?? 'Не указаны'}
        </p>
      )}
    </SectionCard>
  );
}

/**
 * Mounted only while editing, so each opening begins with a new form on the notes stored by then.
 */
function HealthNotesForm({ data, updateData, onClose }: BundleProps & { readonly onClose: () => void }) {
  const auth = useAuthSessionRef();
  const { track } = useSaveTracker();
  const stored = data.client.healthNotes;
  const draft = useHealthNotesDraft(stored);

  async function save() {
    // The draft supplies both the text and the version it has seen; the latter goes along with the
    // notes to the server call.
    await draft.save(async (text, seen) => {
      const notes = normalizeHealthNotes(text);
      // Missing notes may be undefined or null here, so they are levelled to null before
      // comparing. Unchanged notes cost no request, and the form still closes.
      if (notes === (stored ?? null)) return;
      await track(() => rpcSetMyHealthNotes(notes, seen, auth.current));
      // Only after the server has accepted the notes, so a failed call leaves the shared data as
      // it was. The updater works on the current data, not on the data this form was drawn with.
      updateData((now) => ({ ...now, client: withHealthNotes(now.client, notes) }));
    });
    // Not reached if the save above rejects: the form then stays open.
    onClose();
  }

  return (
    <Form
      inline
      submitLabel="Сохранить"
      submitTestId="client-health-save"
      failureText={healthNotesFailureText}
      onSubmit={save}
      onCancel={onClose}
    >
      <p className="small muted">Текст общий с тренером: он увидит ваши изменения.</p>
      <OvertakenHealthNotes text={draft.overtakenBy} />
      <FormField label={FIELD_LABEL} hideLabel error={draft.limitText}>
        <Textarea
          rows={6}
          maxLength={HEALTH_NOTES_MAX_LENGTH}
          placeholder={FIELD_LABEL}
          value={draft.text}
          data-testid="client-health-input"
          onChange={({ target }) => draft.setText(target.value)}
        />
      </FormField>
    </Form>
  );
}
