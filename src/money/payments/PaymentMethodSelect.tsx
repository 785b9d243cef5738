/*
 * Offers the payment methods in a dropdown and reports the chosen one to its owner, which holds
 * the value.
 */
import { PAYMENT_METHOD_LABELS } from '@/model/money/payments/paymentMethodLabels';
import { PAYMENT_METHODS, type PaymentMethod } from '@/model/records/payment';
import { Select } from '@/ui/forms/Select';

interface PaymentMethodSelectProps {
  readonly value: PaymentMethod;
  readonly testId: string;
  readonly onChange: (method: PaymentMethod) => void;
}

export function PaymentMethodSelect({ value, testId, onChange }: PaymentMethodSelectProps) {
  // The choice is looked up by position, which gives a typed method without a cast. This holds
  // only while the options are drawn from PAYMENT_METHODS in the same order.
  return (
    <Select
      fullWidth
      data-testid={testId}
      value={value}
      onChange={({ target }) => onChange(PAYMENT_METHODS[target.selectedIndex] ?? value)}
    >
      {PAYMENT_METHODS.map((method) => (
        <option key={method} value={method}>
          {PAYMENT_METHOD_LABELS[method]}
        </option>
      ))}
    </Select>
  );
}
