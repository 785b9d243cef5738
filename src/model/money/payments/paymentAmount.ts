import { formatRubles, roundMoney } from '@/model/money/amounts';
import type { Money } from '@/model/records/values';

/** Far above any real payment: more than this is a finger that slipped. */
const MAX_PAYMENT_AMOUNT = 99_999_999;

/** Digits with at most one point. `Number` alone would also take «1e9» and «0x10». */
const PLAIN_NUMBER = /^[-+]?(\d+\.?\d*|\.\d+)$/;

/** To the kopeck, as every debt is counted, so that each can be paid in full; 0 for what is no positive number. */
export function parsePaymentAmount(text: string): Money {
  return Math.max(0, roundMoney(typedNumber(text) ?? 0));
}

/** Why a typed amount is refused; null when it is fine. */
export function validatePaymentAmount(text: string): string | null {
  if (text.trim() === '') return 'Введите сумму';
  if (typedNumber(text) === null) return 'Введите число';
  const groupedThousands = thousandsProblem(text);
  if (groupedThousands) return groupedThousands;
  const amount = parsePaymentAmount(text);
  if (amount === 0) return 'Сумма должна быть больше нуля';
  return amount > MAX_PAYMENT_AMOUNT ? `Сумма — не больше ${formatRubles(MAX_PAYMENT_AMOUNT)}` : null;
}

/** Whoever types «1.500» means fifteen hundred roubles, but it reads as one and a half. No sum needs three decimals. */
export function thousandsProblem(text: string): string | null {
  return /^[1-9]\d{0,2}\.\d{3}$/.test(text) ? 'Тысячи пишите без точки и запятой' : null;
}

function typedNumber(text: string): number | null {
  const digits = text.replace(/\s/g, '');
  return PLAIN_NUMBER.test(digits) ? Number(digits) : null;
}
