import { formatNumberRu } from '@/core/text/numbers';

/** What the browser has against a control's value, in our words: its own are in the language of the device. */
export function validityText({ validity, type, min, max }: HTMLInputElement): string {
  const shown = (limit: string) =>
    type === 'date' ? limit.split('-').reverse().join('.') : formatNumberRu(Number(limit), 2);
  if (validity.badInput) return type === 'date' ? 'Укажите дату полностью' : 'Проверьте значение';
  if (validity.valueMissing) return 'Заполните это поле';
  if (validity.rangeUnderflow) return `${type === 'date' ? 'Не раньше' : 'Не меньше'} ${shown(min)}`;
  if (validity.rangeOverflow) return `${type === 'date' ? 'Не позже' : 'Не больше'} ${shown(max)}`;
  return 'Проверьте значение';
}
