/*
 * Gives each payment status its Russian label and a variant name.
 */
import type { PaymentStatus } from '@/model/records/payment';

export const PAYMENT_STATUS_LABELS: Readonly<Record<PaymentStatus, string>> = {
  confirmed: 'Подтверждён',
  pending: 'Ожидает',
  refunded: 'Возврат',
};

/**
 * `satisfies` demands an entry for each status, while `as const` keeps the literal types.
 */
export const PAYMENT_STATUS_VARIANTS = {
  confirmed: 'success',
  pending: 'warning',
  refunded: 'neutral',
} as const satisfies Record<PaymentStatus, string>;
