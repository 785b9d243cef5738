import { useState } from 'react';
import { useSaveTracker } from '@/client-app/data/saveTracker';
import type { BundleProps } from '@/client-app/shell/places';
import { useAuthSessionRef } from '@/core/auth/authContext';
import { HEALTH_NOTES_MAX_LENGTH, normalizeHealthNotes, withHealthNotes } from '@/model/clients/healthNotes';
import { rpcSetMyHealthNotes } from '@/persistence/client/myCard';
import { Form } from '@/ui/forms/Form';
import { FormField } from '@/ui/forms/FormField';
import { Textarea } from '@/ui/forms/Textarea';
import { SectionCard } from '@/ui/layout/SectionCard';
import './HealthNotesCard.css';

const FIELD_LABEL = 'Травмы, операции, заболевания, ограничения';

/** One text about his health, which the client and his coach both read and write. */
export function HealthNotesCard({ data, updateData }: BundleProps) {
  const auth = useAuthSessionRef();
  const { track } = useSaveTracker();
  /** Null while he is only reading. */
  const [draft, setDraft] = useState<string | null>(null);
  const stored = data.client.healthNotes ?? null;

  async function save(typed: string) {
    const notes = normalizeHealthNotes(typed);
    if (notes !== stored) {
      await track(() => rpcSetMyHealthNotes(notes, auth.current));
      updateData((now) => ({ ...now, client: withHealthNotes(now.client, notes) }));
    }
    setDraft(null);
  }

  const edit = {
    label: stored ? 'Изменить' : 'Заполнить',
    testId: 'client-health-edit',
    onClick: () => setDraft(stored ?? ''),
  };
  return (
    <SectionCard
      icon="heart"
      title="Травмы и заболевания"
      action={draft === null ? edit : undefined}
      testId="client-health-card"
    >
      {draft === null ? (
        <p className={stored ? 'client-health__text' : 'muted'} data-testid="client-health-text">
          {stored ?? 'Не указаны'}
        </p>
      ) : (
        <Form
          inline
          submitLabel="Сохранить"
          submitTestId="client-health-save"
          failureText="Не удалось сохранить. Проверьте связь и попробуйте ещё раз."
          onSubmit={() => save(draft)}
          onCancel={() => setDraft(null)}
        >
          <p className="small muted">Текст общий с тренером: он увидит ваши изменения.</p>
          <FormField label={FIELD_LABEL} hideLabel>
            <Textarea
              rows={6}
              maxLength={HEALTH_NOTES_MAX_LENGTH}
              placeholder={FIELD_LABEL}
              value={draft}
              data-testid="client-health-input"
              onChange={({ target }) => setDraft(target.value)}
            />
          </FormField>
        </Form>
      )}
    </SectionCard>
  );
}
