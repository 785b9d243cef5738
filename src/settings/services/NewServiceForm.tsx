import { type SubmitEvent, useState } from 'react';
import type { ServiceSessionType } from '@/model/records/service';
import { Button } from '@/ui/controls/Button';
import { Card } from '@/ui/controls/Card';
import { useBackGesture } from '@/ui/dialogs/useBackGesture';
import { FormField } from '@/ui/forms/FormField';
import { TextInput } from '@/ui/forms/TextInput';
import { SessionTypeSelect } from './SessionTypeSelect';
import './NewServiceForm.css';

interface NewServiceFormProps {
  readonly onSubmit: (name: string, sessionType: ServiceSessionType) => void;
  readonly onCancel: () => void;
}

export function NewServiceForm({ onSubmit, onCancel }: NewServiceFormProps) {
  const [name, setName] = useState('');
  const [sessionType, setSessionType] = useState<ServiceSessionType>('other');
  const trimmed = name.trim();
  useBackGesture(true, onCancel);

  function submit(event: SubmitEvent) {
    event.preventDefault();
    if (trimmed) onSubmit(trimmed, sessionType);
  }

  return (
    <Card selected>
      <form className="new-service" aria-label="Новая услуга" onSubmit={submit}>
        <FormField label="Название">
          <TextInput
            autoFocus
            placeholder="Название услуги"
            enterKeyHint="done"
            value={name}
            data-testid="new-service-name"
            onChange={(event) => setName(event.target.value)}
          />
        </FormField>
        <FormField label="Тип занятия">
          <SessionTypeSelect fullWidth value={sessionType} data-testid="new-service-type" onChange={setSessionType} />
        </FormField>
        <div className="form-row">
          <Button type="submit" disabled={!trimmed} data-testid="new-service-submit">
            Добавить
          </Button>
          <Button variant="secondary" onClick={() => onCancel()}>
            Отмена
          </Button>
        </div>
      </form>
    </Card>
  );
}
