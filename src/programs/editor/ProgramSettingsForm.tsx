/*
 * Draws the form that edits a program's settings and, while the sale switch is on, its shop terms
 * with a live preview of the shop card. The program is turned into one flat set of fields on
 * mount; every input writes back to that set through `change`, and a program is rebuilt from it
 * only on submit and handed to the caller. SaleFields holds no state of its own: it draws from the
 * same fields and reports partial changes to the same function, so the preview follows the name,
 * weeks, price and text as they are typed.
 */
import { useState } from 'react';
import { isOneOf } from '@/core/narrow';
import { isBlank } from '@/core/text/isBlank';
import { sortedByName } from '@/core/text/sortedByName';
import {
  isPositiveIntegerText,
  PROGRAM_GOAL_TYPE_OPTIONS,
  type ProgramSettingsFields,
  programSettingsFields,
  programWithSettings,
  SALE_TEXT_MAX_LENGTH,
} from '@/model/programs/programSettings';
import type { Client } from '@/model/records/client';
import { PROGRAM_GOAL_TYPES, type Program } from '@/model/records/program';
import { ProgramShopCard } from '@/money/shop/ProgramShopCard';
import { classNames } from '@/ui/classNames';
import { PairTag } from '@/ui/controls/PairTag';
import { SwitchRow } from '@/ui/controls/SwitchRow';
import { Form } from '@/ui/forms/Form';
import { FormField } from '@/ui/forms/FormField';
import { NumberField } from '@/ui/forms/NumberField';
import { Select } from '@/ui/forms/Select';
import { Textarea } from '@/ui/forms/Textarea';
import { TextInput } from '@/ui/forms/TextInput';
import { Icon } from '@/ui/icons/Icon';
import { ProfileRowIcon } from '@/ui/layout/ProfileRowIcon';
import './ProgramSettingsForm.css';

interface ProgramSettingsFormProps {
  /**
   * Seeds the fields on mount and stays the base that they are applied to on submit. A new value
   * here does not reset what has been typed, so a caller that switches to another program must
   * remount the form, for instance with a key.
   */
  readonly initial: Program;
  readonly clients: readonly Client[];
  /**
   * Gets a whole program built from `initial` and the fields, not just the settings that changed.
   */
  readonly onSubmit: (program: Program) => void;
  readonly onCancel: () => void;
}

export function ProgramSettingsForm({ initial, clients, onSubmit, onCancel }: ProgramSettingsFormProps) {
  // Passed as a function so that the conversion serves the first render and is not repeated on
  // each keystroke.
  const [fields, setFields] = useState(() => programSettingsFields(initial));
  // Merges into the latest state rather than the rendered one, so two changes made in the same
  // event both survive.
  const change = (changed: Partial<ProgramSettingsFields>) => setFields((now) => ({ ...now, ...changed }));
  // The weeks test is a negated >= so that NaN fails together with small numbers: "0.5" and "abc"
  // are both refused, while "1.5" passes. A load type is checked against PROGRAM_GOAL_TYPES before
  // it is stored, because a select hands back a plain string. `changed` compares the sale switch
  // with the saved program, where a missing `sale` counts as off. Turning the switch off removes
  // SaleFields but leaves the price and text in `fields`, so turning it on again brings them back.
  return (
    <Form
      submitLabel="Сохранить"
      changed={fields.onSale !== (initial.sale?.onSale ?? false)}
      onCancel={onCancel}
      onSubmit={() => onSubmit(programWithSettings(initial, fields))}
    >
      <FormField label="Название программы" problem={isBlank(fields.name) && 'Укажите название программы'}>
        <TextInput
          placeholder="Например, Силовая база"
          value={fields.name}
          onChange={({ target }) => change({ name: target.value })}
        />
      </FormField>
      <FormField label="Цель программы (необязательно)">
        <TextInput
          placeholder="Например, набор массы за 2 месяца"
          value={fields.goal}
          onChange={({ target }) => change({ goal: target.value })}
        />
      </FormField>
      <FormField label="Тип нагрузки">
        <Select
          value={fields.goalType}
          onChange={({ target: { value } }) => change({ goalType: isOneOf(PROGRAM_GOAL_TYPES, value) ? value : '' })}
        >
          {PROGRAM_GOAL_TYPE_OPTIONS.map(({ value, label }) => (
            <option key={value} value={value}>
              {label}
            </option>
          ))}
        </Select>
      </FormField>
      <NumberField
        kind="count"
        decimals={2}
        label="Длительность, недель"
        problem={!(Number(fields.weeks) >= 1) && 'Введите число недель от 1'}
        value={fields.weeks}
        onChange={(weeks) => change({ weeks })}
      />
      <FormField
        label="Клиент"
        helperText={`Программа появится у клиента, когда вы выдадите её в его карточке${fields.onSale ? ' или он её купит' : ''}.`}
      >
        <Select value={fields.clientId} onChange={({ target }) => change({ clientId: target.value })}>
          <option value="">Без привязки</option>
          {sortedByName(clients).map(({ id, name }) => (
            <option key={id} value={id}>
              {name}
            </option>
          ))}
        </Select>
      </FormField>
      <div className={classNames('program-sale stack', fields.onSale ? 'is-on' : 'is-off')} data-testid="program-sale">
        <SwitchRow
          leading={<ProfileRowIcon name="package" tone={fields.onSale ? 'success' : 'primary'} />}
          title={fields.onSale ? 'Продаётся в магазине' : 'Продавать в магазине'}
          note={
            fields.onSale
              ? 'Клиент купит со своего счёта — программа сразу у него'
              : 'Клиенты купят программу сами, без вас'
          }
          data-testid="program-sale-row"
          switchTestId="program-sale-toggle"
          on={fields.onSale}
          onChange={(onSale) => change({ onSale })}
        />
        {fields.onSale && (
          <SaleFields
            fields={fields}
            dayCount={initial.days.length}
            onlyFor={clients.find(({ id }) => id === fields.clientId)?.name}
            onChange={change}
          />
        )}
      </div>
    </Form>
  );
}

/**
 * The icon doubles as the React key, so no two entries may share one. `as const` keeps the icon
 * names as literal types instead of widening them to string.
 */
const SELLING_POINTS = [
  { icon: 'zap', text: 'Мгновенно' },
  { icon: 'wallet', text: 'Со счёта' },
  { icon: 'bell', text: 'Вам уведомление' },
] as const;

interface SaleFieldsProps {
  readonly fields: ProgramSettingsFields;
  /**
   * Comes from the saved program, as the days are not edited in this form.
   */
  readonly dayCount: number;
  /**
   * Name of the client the program is bound to. It is undefined when none is chosen or when the
   * chosen id is not in the client list, and the closing note then speaks of all clients with the
   * shop turned on.
   */
  readonly onlyFor: string | undefined;
  readonly onChange: (changed: Partial<ProgramSettingsFields>) => void;
}

function SaleFields({ fields: { name, weeks, price, saleText }, dayCount, onlyFor, onChange }: SaleFieldsProps) {
  // One test decides both whether the price field shows its problem and what the card gets: "2900"
  // gives the card 2900, and a refused text gives it 0.
  const priced = isPositiveIntegerText(price);
  // The card must be drawable while the fields are still half filled. Text that is not a number
  // falls back to 1 week and Math.max lifts "0.5" to 1, while "6" stays 6; a blank name is
  // replaced by a sample one. Trimming applies to the card alone, so spaces typed in the fields
  // are not taken away under the cursor.
  return (
    <>
      <ul className="row row--wrap" aria-label="Как продаётся">
        {SELLING_POINTS.map(({ icon, text }) => (
          <li key={icon}>
            <PairTag tone="grey" icon={icon}>
              {text}
            </PairTag>
          </li>
        ))}
      </ul>
      <NumberField
        kind="amount"
        decimals={0}
        label="Цена, ₽"
        placeholder="Например, 2900"
        testId="program-sale-price"
        problem={!priced && 'Укажите цену — без неё клиент не сможет купить'}
        value={price}
        onChange={(text) => onChange({ price: text })}
      />
      <FormField label="Что внутри (необязательно)">
        <Textarea
          fullWidth
          rows={3}
          maxLength={SALE_TEXT_MAX_LENGTH}
          placeholder="Например, 3 дня в неделю, штанга и тренажёры, вес растёт каждую неделю"
          data-testid="program-sale-text"
          value={saleText}
          onChange={({ target }) => onChange({ saleText: target.value })}
        />
      </FormField>
      <p className="program-sale__note">
        <Icon name="eye" size={18} />
        Так увидит клиент
      </p>
      <ProgramShopCard
        name={name.trim() || 'Название программы'}
        weeks={Math.max(1, Number(weeks) || 1)}
        days={dayCount}
        price={priced ? Number(price) : 0}
        text={saleText.trim()}
        action={
          <PairTag tone="violet" icon="package">
            Купить
          </PairTag>
        }
      />
      <p className="program-sale__note">
        <Icon name="info" size={18} />
        {onlyFor
          ? `Увидит только ${onlyFor}, если в карточке включён «Магазин». Чтобы продавать всем, выберите выше «Без привязки».`
          : 'Видят клиенты, у которых в карточке включён «Магазин».'}
      </p>
    </>
  );
}
