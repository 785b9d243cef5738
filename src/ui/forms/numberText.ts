import { formatNumberRu } from '@/core/text/numbers';

export interface NumberLimits {
  readonly min: number;
  readonly max: number;
  /** Digits after the comma; 0 asks for a whole number. */
  readonly decimals: number;
}

export const NUMBER_KINDS = {
  amount: { min: 0, max: 100_000_000, decimals: 2 },
  count: { min: 0, max: 9999, decimals: 0 },
  weight: { min: 0, max: 1000, decimals: 2 },
} as const satisfies Record<string, NumberLimits>;

/** Why a typed number can't be taken. An empty field has no such problem. */
export function numberProblem(text: string, { min, max, decimals }: NumberLimits): string | null {
  const plain = plainNumberText(text);
  if (plain === '') return null;
  if (!/^-?(\d+\.?\d*|\.\d+)$/.test(plain)) return 'Введите число';
  const number = Number(plain);
  if (number < min) return `Не меньше ${formatNumberRu(min, decimals)}`;
  if (number > max) return `Не больше ${formatNumberRu(max, decimals)}`;
  if (Number(number.toFixed(decimals)) === number) return null;
  return decimals === 0 ? 'Введите целое число' : `Знаков после запятой — не больше ${decimals}`;
}

/** «12 500,5 ₽», as sums stand on the screens, gives "12500.5", which `Number` reads. */
export function plainNumberText(text: string): string {
  return text.replace(/\s/g, '').replace(/₽$/, '').replace(',', '.').replace('−', '-');
}
