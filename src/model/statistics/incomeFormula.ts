/*
 * Splits a period's earnings into clients, workouts per client and price per workout, then names
 * in Russian which of them rose or fell against another period. Both periods pass through
 * formulaFactors first, and the summary compares the two results factor by factor.
 */
import { percentChange } from './percentChange';
import type { PeriodStats } from './periodStats';
import { changeText, type MetricComparison, toneOf } from './statMetrics';

/** Clients × workouts of each × the price of one = the money earned. */
export interface FormulaFactors {
  readonly clients: number;
  readonly perClient: number;
  readonly price: number;
  readonly earned: number;
}

interface RelativeChange extends MetricComparison {
  readonly pct: number;
}

const FACTOR_TITLES = [
  ['clients', 'клиенты'],
  ['perClient', 'тренировок на клиента'],
  ['price', 'цена тренировки'],
] as const;

export function formulaFactors({ activeClients, workouts, earned }: PeriodStats): FormulaFactors {
  const clients = activeClients.length;
  // With 4 clients, 20 workouts and 30 000 earned this gives 5 per client at 1 500. A zero divisor
  // yields 0, not NaN or Infinity.
  return {
    clients,
    perClient: clients > 0 ? workouts / clients : 0,
    price: workouts > 0 ? earned / workouts : 0,
    earned,
  };
}

/** Against nothing there is no change. */
export function relativeChange(current: number, previous: number): RelativeChange {
  const pct = percentChange(current, previous) ?? 0;
  return { pct, text: changeText(pct), tone: toneOf(pct) };
}

export function formulaSummaryText(current: FormulaFactors, previous: FormulaFactors): string {
  // The biggest change leads, whichever way it went.
  const changes = FACTOR_TITLES.map(([key, title]) => ({
    title,
    pct: relativeChange(current[key], previous[key]).pct,
  })).sort((a, b) => Math.abs(b.pct) - Math.abs(a.pct));
  const sentence = (lead: string, direction: 1 | -1) => {
    // A change of 0 has sign 0 and matches neither direction, so unchanged factors and those
    // without a previous value go unnamed.
    const named = changes
      .filter(({ pct }) => Math.sign(pct) === direction)
      .map(({ title, pct }) => `${title} ${pct > 0 ? '+' : '−'}${Math.abs(pct)}\u00a0%`);
    return named.length > 0 ? [`${lead}: ${named.join(', ')}.`] : [];
  };
  return [...sentence('Рост дали', 1), ...sentence('Просело', -1)].join(' ') || 'Множители не изменились.';
}
