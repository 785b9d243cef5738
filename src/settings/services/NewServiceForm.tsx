/*
 * Asks for the name and session type of a new service and hands both to the parent, which decides
 * what to do with them. The input lives in local state, so it is lost when the form is unmounted.
 */
import { useState } from 'react';
import { isBlank } from '@/core/text/isBlank';
import type { ServiceSessionType } from '@/model/records/service';
import { Card } from '@/ui/controls/Card';
import { useBackGesture } from '@/ui/dialogs/useBackGesture';
import { Form } from '@/ui/forms/Form';
import { FormField } from '@/ui/forms/FormField';
import { TextInput } from '@/ui/forms/TextInput';
import { SessionTypeSelect } from './SessionTypeSelect';

interface NewServiceFormProps {
  /**
   * Receives the name with outer spaces cut off: "  Йога " arrives as "Йога".
   */
  readonly onSubmit: (name: string, sessionType: ServiceSessionType) => void;
  readonly onCancel: () => void;
}

export function NewServiceForm({ onSubmit, onCancel }: NewServiceFormProps) {
  const [name, setName] = useState('');
  // Starting from 'other' means a valid type is passed even if the coach never opens the list.
  const [sessionType, setSessionType] = useState<ServiceSessionType>('other');
  // The constant true keeps the back gesture bound for as long as the form is mounted. It calls
  // the same `onCancel` as the form's cancel control, so the parent has one way out to handle.
  useBackGesture(true, onCancel);

  return (
    <Card selected>
      <Form
        inline
        label="Новая услуга"
        submitLabel="Добавить"
        submitTestId="new-service-submit"
        onSubmit={() => onSubmit(name.trim(), sessionType)}
        onCancel={onCancel}
      >
        <div className="page-columns">
          <FormField label="Название" required problem={isBlank(name) && 'Укажите название услуги'}>
            <TextInput
              autoFocus
              maxLength={200}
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
        </div>
      </Form>
    </Card>
  );
}
