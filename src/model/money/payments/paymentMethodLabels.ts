/*
 * Maps each payment method to the Russian label for it.
 */
import type { PaymentMethod } from '@/model/records/payment';

export const PAYMENT_METHOD_LABELS: Readonly<Record<PaymentMethod, string>> = {
  cash: 'Наличные',
  transfer: 'Перевод',
  card: 'Карта',
  other: 'Другое',
};
