import { useMemo } from 'react';
import { type ClientFormValues, payerChoices } from '@/model/clients/clientFormValues';
import type { Client } from '@/model/records/client';
import { Checkbox } from '@/ui/forms/Checkbox';
import { FormField } from '@/ui/forms/FormField';
import { Select } from '@/ui/forms/Select';

interface PayerFieldsProps {
  readonly clients: readonly Client[];
  /** Empty for a new client. */
  readonly clientId: string;
  readonly values: ClientFormValues;
  readonly onChange: (fields: Partial<ClientFormValues>) => void;
}

/** Whose packages pay for the client's sessions, and whether that person may follow his training. */
export function PayerFields({ clients, clientId, values, onChange }: PayerFieldsProps) {
  const { payerClientId } = values;
  // Hundreds of names need not be drawn again for every letter typed in another field.
  const options = useMemo(
    () =>
      payerChoices(clients, clientId, payerClientId).map(({ id, name }) => (
        <option key={id} value={id}>
          {name}
        </option>
      )),
    [clients, clientId, payerClientId],
  );
  if (options.length === 0 && !payerClientId) return null;
  return (
    <>
      <FormField
        label="Занятия оплачивает"
        helperText="Тренировки спишутся с пакетов этого клиента — например, жена или дочь занимаются по пакету мужа."
      >
        <Select
          data-testid="client-payer"
          value={payerClientId}
          onChange={({ target }) => onChange({ payerClientId: target.value })}
        >
          <option value="">Сам клиент</option>
          {options}
        </Select>
      </FormField>
      {payerClientId && (
        <fieldset>
          <legend className="form-field__label">Родитель</legend>
          <Checkbox
            testId="client-guardian-view"
            checked={values.guardianView}
            onChange={(guardianView) => onChange({ guardianView })}
          >
            <b>Плательщик видит тренировки и прогресс</b>
          </Checkbox>
          <p className="form-field__helper">
            Плательщик увидит в своём приложении тренировки и прогресс этого клиента под именем «
            {values.name.trim() || 'без имени'}». Только просмотр.
          </p>
        </fieldset>
      )}
    </>
  );
}
