import { useState } from 'react';
import { todayLocalDate } from '@/core/dates/localDate';
import { isOneOf } from '@/core/narrow';
import { isBlank } from '@/core/text/isBlank';
import { countUsageEvent } from '@/core/usage/usageRecorder';
import { useUsageEvent } from '@/core/usage/useUsageEvent';
import {
  type ClientFormFields,
  type ClientFormValues,
  clientFormFields,
  clientFormInitialValues,
} from '@/model/clients/clientFormValues';
import { CLIENT_STATUSES, type Client, GENDERS } from '@/model/records/client';
import { Button } from '@/ui/controls/Button';
import { Form } from '@/ui/forms/Form';
import { FormField } from '@/ui/forms/FormField';
import { Select } from '@/ui/forms/Select';
import { TextInput } from '@/ui/forms/TextInput';
import { Icon } from '@/ui/icons/Icon';
import { PayerFields } from './PayerFields';
import { isContactPickerAvailable, type PhoneContact, pickPhoneContact } from './phoneContact';

interface ClientFormProps {
  readonly initial: Client | undefined;
  readonly clients: readonly Client[];
  readonly onSubmit: (fields: ClientFormFields) => void;
  readonly onCancel: () => void;
}

export function ClientForm({ initial, clients, onSubmit, onCancel }: ClientFormProps) {
  const [typed, setTyped] = useState<Partial<ClientFormValues>>({});
  // What the client enters about himself meanwhile is shown, and not put back.
  const stored = clientFormInitialValues(initial);
  const values = { ...stored, ...typed };
  const archived = initial?.status === 'archived';
  useUsageEvent(initial ? null : 'flow:client.start');

  function change(fields: Partial<ClientFormValues>) {
    // What he has taken back follows the card again.
    const isEntry = ([name, value]: [string, unknown]) => value !== Reflect.get(stored, name);
    setTyped((before) => Object.fromEntries(Object.entries({ ...before, ...fields }).filter(isEntry)));
  }

  function submit() {
    if (!initial) countUsageEvent('flow:client.finish');
    onSubmit(clientFormFields(values, initial));
  }

  return (
    <Form
      testId="client-form"
      submitLabel={initial ? 'Сохранить' : 'Добавить клиента'}
      onSubmit={submit}
      onCancel={onCancel}
    >
      {!initial && isContactPickerAvailable() && (
        <PickContactButton onPick={({ name, phone }) => change({ ...(name && { name }), ...(phone && { phone }) })} />
      )}
      <FormField label="Имя клиента" required problem={isBlank(values.name) && 'Укажите имя клиента'}>
        <TextInput
          maxLength={200}
          autoComplete="name"
          autoCapitalize="words"
          placeholder="Например, Мария Лебедева"
          value={values.name}
          onChange={({ target }) => change({ name: target.value })}
        />
      </FormField>
      <FormField label="Телефон">
        <TextInput
          type="tel"
          maxLength={40}
          autoComplete="tel"
          placeholder="+7 900 000-00-00"
          value={values.phone}
          onChange={({ target }) => change({ phone: target.value })}
        />
      </FormField>
      <FormField label="Дата рождения">
        <TextInput
          type="date"
          max={todayLocalDate()}
          data-testid="client-birth-date"
          value={values.birthDate}
          onChange={({ target }) => change({ birthDate: target.value })}
        />
      </FormField>
      <div className="form-row">
        <FormField label="Пол">
          <Select
            data-testid="client-gender"
            value={values.gender}
            onChange={({ target }) => change({ gender: isOneOf(GENDERS, target.value) ? target.value : '' })}
          >
            <option value="">Не указан</option>
            <option value="male">Мужской</option>
            <option value="female">Женский</option>
          </Select>
        </FormField>
        <FormField label="Статус">
          <Select
            disabled={archived}
            value={values.status}
            onChange={({ target }) => isOneOf(CLIENT_STATUSES, target.value) && change({ status: target.value })}
          >
            {archived && <option value="archived">Архив</option>}
            <option value="active">Активен</option>
            <option value="paused">На паузе</option>
            <option value="finished">Завершён</option>
          </Select>
        </FormField>
      </div>
      <FormField label="Цель тренировок">
        <TextInput
          placeholder="Например, похудение"
          value={values.goal}
          onChange={({ target }) => change({ goal: target.value })}
        />
      </FormField>
      <PayerFields clients={clients} clientId={initial?.id ?? ''} values={values} onChange={change} />
    </Form>
  );
}

function PickContactButton({ onPick }: { readonly onPick: (contact: PhoneContact) => void }) {
  const [failed, setFailed] = useState(false);
  function pick() {
    setFailed(false);
    pickPhoneContact().then(
      (contact) => contact && onPick(contact),
      () => setFailed(true),
    );
  }
  return (
    <>
      <Button variant="secondary" data-testid="client-pick-contact" onClick={pick}>
        <Icon name="userPlus" size={18} />
        Из контактов телефона
      </Button>
      {failed && (
        <p className="error-text" role="alert">
          Не удалось открыть контакты — введите имя и телефон вручную.
        </p>
      )}
    </>
  );
}
