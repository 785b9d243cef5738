/*
 * Edits one variant of a service, new or existing, in a draft that the form keeps to itself. Each
 * field writes its text into the draft, and the problems are worked out again from the draft on
 * each render. On submit the draft is turned into terms, joined with the id, status and owner, and
 * handed to `onSubmit`. Nothing is stored here, so the caller has to save what it receives.
 */
import { type ReactNode, useState } from 'react';
import { defined } from '@/core/fields';
import { createId } from '@/core/ids/createId';
import type { ServiceVariant } from '@/model/records/service';
import { variantDraftErrors, variantDraftOf, variantTermsOf } from '@/model/services/variantForm';
import { ToggleOption } from '@/ui/controls/ToggleOption';
import { Form } from '@/ui/forms/Form';
import { FormField } from '@/ui/forms/FormField';
import { NumberField } from '@/ui/forms/NumberField';
import { TextInput } from '@/ui/forms/TextInput';

interface ServiceVariantFormProps {
  readonly serviceId: string;
  /** Makes the package this one client's own. */
  readonly clientId?: string | undefined;
  /**
   * Its presence turns adding into editing: it fills the draft, keeps the id and status, and
   * changes the label of the submit button.
   */
  readonly initial?: ServiceVariant | undefined;
  readonly onSubmit: (variant: ServiceVariant) => void;
  readonly onCancel: () => void;
  /** Stands under the fields. */
  readonly children?: ReactNode;
}

export function ServiceVariantForm({
  serviceId,
  clientId,
  initial,
  onSubmit,
  onCancel,
  children,
}: ServiceVariantFormProps) {
  // The initializer runs on mount only, so a later change of `initial` leaves the draft as it was;
  // to edit another variant, mount the form anew. Switching the expiry off flips `hasExpiry`
  // alone, so days already typed come back when it is switched on again.
  const [draft, setDraft] = useState(() => variantDraftOf(initial));
  // The prop wins over the owner stored in the variant. Editing a client's own variant without
  // passing `clientId` therefore keeps it with that client.
  const owner = clientId ?? initial?.clientId;
  const problems = variantDraftErrors(draft, owner !== undefined);

  function submit() {
    // An edited variant keeps its id and so replaces itself; a new one gets its id only at submit,
    // when its status also starts as `active`.
    const id = initial?.id ?? createId('sv');
    onSubmit(
      defined({ id, serviceId, ...variantTermsOf(draft), status: initial?.status ?? 'active', clientId: owner }),
    );
  }

  // Gives a number field its value and its handler as one spread. The draft holds these three as
  // text, and they become terms only in `submit`.
  const number = (field: 'sessions' | 'price' | 'expiryDays') => ({
    value: draft[field],
    onChange: (text: string) => setDraft({ ...draft, [field]: text }),
  });

  return (
    <Form
      testId="variant-form"
      submitLabel={initial ? 'Сохранить' : 'Добавить вариант'}
      submitTestId="variant-submit"
      onSubmit={submit}
      onCancel={onCancel}
    >
      <FormField label="Название" required problem={problems.name}>
        <TextInput
          placeholder="Например, Блок 10 занятий"
          maxLength={200}
          data-testid="variant-name"
          value={draft.name}
          onChange={({ target }) => setDraft({ ...draft, name: target.value })}
        />
      </FormField>
      <div className="form-row">
        <NumberField
          kind="count"
          label="Количество занятий"
          required
          min={1}
          problem={problems.sessions}
          testId="variant-sessions"
          {...number('sessions')}
        />
        <NumberField
          kind="amount"
          label="Цена (руб.)"
          placeholder="0"
          problem={problems.price}
          testId="variant-price"
          {...number('price')}
        />
      </div>
      <fieldset className="form-field">
        <legend className="form-field__label">Срок действия</legend>
        <div className="form-row">
          <ToggleOption selected={!draft.hasExpiry} onClick={() => setDraft({ ...draft, hasExpiry: false })}>
            Бессрочно
          </ToggleOption>
          <ToggleOption selected={draft.hasExpiry} onClick={() => setDraft({ ...draft, hasExpiry: true })}>
            Ограничен
          </ToggleOption>
        </div>
      </fieldset>
      {draft.hasExpiry && (
        <NumberField
          kind="count"
          label="Дней на использование"
          min={1}
          testId="variant-expiry-days"
          {...number('expiryDays')}
        />
      )}
      {children}
    </Form>
  );
}
