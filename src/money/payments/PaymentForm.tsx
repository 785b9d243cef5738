/*
 * Keeps the amount, method, date and note as local state and builds a Payment from them on submit.
 * The same form serves a new payment and a correction: initial fills the fields and passes on
 * whatever the form does not edit. The amount field also tracks its focus, which brings in the
 * button that submits the same form from beside it.
 */
import { useState } from 'react';
import { nowInstant } from '@/core/dates/instant';
import { isValidLocalDate, todayLocalDate } from '@/core/dates/localDate';
import { createId } from '@/core/ids/createId';
import { countUsageEvent } from '@/core/usage/usageRecorder';
import { useUsageEvent } from '@/core/usage/useUsageEvent';
import { parsePaymentAmount, validatePaymentAmount } from '@/model/money/payments/paymentAmount';
import type { Payment } from '@/model/records/payment';
import { Form } from '@/ui/forms/Form';
import { FormField } from '@/ui/forms/FormField';
import { NumberInput } from '@/ui/forms/NumberField';
import { TextInput } from '@/ui/forms/TextInput';
import { DoneButton } from './DoneButton';
import { PaymentMethodSelect } from './PaymentMethodSelect';

interface PaymentFormProps {
  readonly clientId: string;
  /** Null: the money goes to the client's account. */
  readonly contractId: string | null;
  /** The payment to correct. */
  readonly initial?: Payment | undefined;
  readonly onSubmit: (payment: Payment) => void;
  readonly onCancel: () => void;
  /** Of a new payment. */
  readonly submitLabel?: string | undefined;
}

/** Builds a payment and hands it over; storing it and closing the sheet is left to the caller. */
export function PaymentForm(props: PaymentFormProps) {
  const { clientId, contractId, initial, onSubmit, onCancel, submitLabel = 'Добавить платёж' } = props;
  // Held as typed text, so the field can be empty or half-filled; it becomes a number only in
  // submit.
  const [amount, setAmount] = useState(initial ? String(initial.amount) : '');
  const [method, setMethod] = useState(initial?.method ?? 'cash');
  // A date input takes YYYY-MM-DD, so only the first ten characters are kept and any time after
  // them is cut off. The initializer runs once, so a form left open past midnight keeps the day on
  // which it was opened.
  const [paidAt, setPaidAt] = useState(() => initial?.paidAt.slice(0, 10) ?? todayLocalDate());
  const [note, setNote] = useState(initial?.note ?? '');
  const [typingAmount, setTypingAmount] = useState(false);
  // A correction passes null in place of an event name. The finish event in submit has the same
  // condition, so corrections stay out of both counts.
  useUsageEvent(initial ? null : 'flow:payment.start');

  function submit() {
    // Closes the on-screen keyboard.
    if (document.activeElement instanceof HTMLInputElement) document.activeElement.blur();
    if (!initial) countUsageEvent('flow:payment.finish');
    // The spread must come first. A correction then keeps its id, status, kind and creation time,
    // while the fields below replace the old values; placed last, it would undo every edit. The
    // client and contract come from the props even for a correction, so the caller has to pass the
    // ones the payment should end up with.
    onSubmit({
      ...(initial ?? { id: createId('pay'), status: 'confirmed', kind: 'payment', createdAt: nowInstant() }),
      clientId,
      contractId,
      amount: parsePaymentAmount(amount),
      paidAt,
      method,
      note: note.trim(),
    });
  }

  // DoneButton is mounted only while the amount has the focus. Were a press on it to blur the
  // field, the button would be gone before it could submit.
  return (
    <Form
      testId="payment-form"
      submitLabel={initial ? 'Сохранить' : submitLabel}
      submitTestId="payment-submit"
      onSubmit={submit}
      onCancel={onCancel}
    >
      <FormField label="Сумма (руб.)" required problem={validatePaymentAmount(amount)}>
        <div className="row">
          <NumberInput
            size="lg"
            className="grow"
            placeholder="0"
            enterKeyHint="done"
            data-testid="payment-amount"
            value={amount}
            onChange={setAmount}
            onFocus={() => setTypingAmount(true)}
            onBlur={() => setTypingAmount(false)}
          />
          {typingAmount && <DoneButton />}
        </div>
      </FormField>
      <div className="form-row">
        <FormField label="Способ оплаты">
          <PaymentMethodSelect value={method} testId="payment-method" onChange={setMethod} />
        </FormField>
        <FormField label="Дата оплаты" required problem={!isValidLocalDate(paidAt) && 'Укажите дату оплаты'}>
          <TextInput
            type="date"
            data-testid="payment-date"
            value={paidAt}
            onChange={({ target }) => setPaidAt(target.value)}
          />
        </FormField>
      </div>
      <FormField label="Комментарий">
        <TextInput
          placeholder="Необязательно"
          data-testid="payment-note"
          value={note}
          onChange={({ target }) => setNote(target.value)}
        />
      </FormField>
    </Form>
  );
}
