/*
 * Edits a package or creates one from a draft in local state. Typing changes only the draft;
 * submitting checks it, and either shows the errors or builds a complete `ServiceVariant` for
 * `onSubmit`. Converting between the stored variant and the draft is left to the model functions,
 * so the form itself parses no numbers.
 */
import { type ChangeEvent, type FocusEvent, type SubmitEvent, useState } from 'react';
import { defined } from '@/core/fields';
import { createId } from '@/core/ids/createId';
import type { ServiceVariant } from '@/model/records/service';
import { type VariantErrors, variantDraftErrors, variantDraftOf, variantTermsOf } from '@/model/services/variantForm';
import { Button } from '@/ui/controls/Button';
import { ToggleOption } from '@/ui/controls/ToggleOption';
import { FormField } from '@/ui/forms/FormField';
import { FormFooter } from '@/ui/forms/FormFooter';
import { TextInput } from '@/ui/forms/TextInput';

interface ServiceVariantFormProps {
  readonly serviceId: string;
  /** Makes the package this one client's own. */
  readonly clientId?: string | undefined;
  /**
   * When given, its id, status and owner carry over; when absent, the form creates a package.
   */
  readonly initial?: ServiceVariant | undefined;
  readonly onSubmit: (variant: ServiceVariant) => void;
  readonly onCancel: () => void;
}

export function ServiceVariantForm({ serviceId, clientId, initial, onSubmit, onCancel }: ServiceVariantFormProps) {
  // Read once on mount. To edit another package the parent must mount the form anew, for example
  // with a different `key`.
  const [draft, setDraft] = useState(() => variantDraftOf(initial));
  // Changes only on submit, so a message stays while the coach corrects the field and goes away at
  // the next check.
  const [errors, setErrors] = useState<VariantErrors>({});

  function submit(event: SubmitEvent) {
    // Without this the browser would submit the form itself and reload the page.
    event.preventDefault();
    // An explicit client wins; otherwise the package keeps the owner it had. Dropping the fallback
    // would make a client's own package lose its owner on editing.
    const owner = clientId ?? initial?.clientId;
    const found = variantDraftErrors(draft, owner !== undefined);
    // The test below reads `found`, since `errors` still holds the previous result until the next
    // render. Setting an empty result clears the old messages.
    setErrors(found);
    if (Object.keys(found).length > 0) return;
    // An edited package keeps its id, so the parent can recognise it. A new id is made only after
    // the check has passed.
    const id = initial?.id ?? createId('sv');
    // The status also carries over, so editing does not make a package active again if it had
    // another status. Only a new one starts as 'active'.
    onSubmit(
      defined({ id, serviceId, ...variantTermsOf(draft), status: initial?.status ?? 'active', clientId: owner }),
    );
  }

  // Builds the `value` and `onChange` pair for a text field of the draft. The draft keeps what was
  // typed as a string, so an emptied number field stays empty instead of turning into 0.
  const text = (field: 'name' | 'sessions' | 'price' | 'expiryDays') => ({
    value: draft[field],
    onChange: (event: ChangeEvent<HTMLInputElement>) => setDraft({ ...draft, [field]: event.target.value }),
  });

  // Switching the term to unlimited changes only the flag. The typed days stay in the draft and
  // reappear when the term is limited again. `NUMBER_FIELD` stands below the component, which
  // works because it is read during rendering, after the module has been evaluated.
  return (
    <form className="stack" data-testid="variant-form" onSubmit={submit}>
      <FormField label="Название" required error={errors.name}>
        <TextInput placeholder="Например, Блок 10 занятий" data-testid="variant-name" {...text('name')} />
      </FormField>
      <div className="form-row">
        <FormField label="Количество занятий" required error={errors.sessions}>
          <TextInput {...NUMBER_FIELD} min={1} data-testid="variant-sessions" {...text('sessions')} />
        </FormField>
        <FormField label="Цена (руб.)" error={errors.price}>
          <TextInput
            {...NUMBER_FIELD}
            min={0}
            step="any"
            placeholder="0"
            data-testid="variant-price"
            {...text('price')}
          />
        </FormField>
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
        <FormField label="Дней на использование">
          <TextInput {...NUMBER_FIELD} min={1} data-testid="variant-expiry-days" {...text('expiryDays')} />
        </FormField>
      )}
      <FormFooter>
        <Button variant="secondary" onClick={() => onCancel()}>
          Отмена
        </Button>
        <Button type="submit" data-testid="variant-submit">
          {initial ? 'Сохранить' : 'Добавить вариант'}
        </Button>
      </FormFooter>
    </form>
  );
}

/** The number that stands in the field is typed over, not added to. */
const NUMBER_FIELD = {
  type: 'number',
  inputMode: 'numeric',
  // With 10 in the field, focusing it and typing 5 gives 5, not 105.
  onFocus: (event: FocusEvent<HTMLInputElement>) => event.target.select(),
} as const;
