export function pad2(n: number): string {
  return String(n).padStart(2, '0');
}

/** The shortest form of a number, with a decimal comma. Nothing is rounded. */
export function formatDecimalComma(n: number): string {
  return String(n).replace('.', ',');
}

// Making a formatter costs a hundred times more than using one.
const formatters = new Map<number, Intl.NumberFormat>();

/** Russian digit grouping, at most so many fraction digits, no trailing zeros and no «-0». */
export function formatNumberRu(n: number, maximumFractionDigits = 0): string {
  let formatter = formatters.get(maximumFractionDigits);
  if (!formatter) {
    formatter = new Intl.NumberFormat('ru-RU', { maximumFractionDigits });
    formatters.set(maximumFractionDigits, formatter);
  }
  const text = formatter.format(n);
  return text === '-0' ? '0' : text;
}

/** «+12%», «−14%» */
export function formatPercentChange(percent: number): string {
  return `${percent < 0 ? '−' : '+'}${Math.abs(percent)}%`;
}
