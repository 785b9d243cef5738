/*
 * Breaks the earned money down into clients, workouts per client and price, and puts the change
 * since the previous period beside each figure. Both periods go through the same calculation, and
 * the resulting pair feeds the three factors, the total and the closing sentence alike.
 */
import { Fragment } from 'react';
import { formatDateRange } from '@/core/dates/dateTexts';
import { formatNumberRu } from '@/core/text/numbers';
import { formatRubles } from '@/model/money/amounts';
import type { LocalDate } from '@/model/records/values';
import {
  type FormulaFactors,
  formulaFactors,
  formulaSummaryText,
  relativeChange,
} from '@/model/statistics/incomeFormula';
import type { PeriodStats } from '@/model/statistics/periodStats';
import { Amount, Change } from '@/money/figures/Figures';
import { StatsSection } from './StatsSection';
import './FormulaSection.css';

/**
 * The order is that of the product on screen, and the constant assertion keeps the keys literal,
 * so that they can index the factors. Rounding is for display only: 30 workouts of 7 clients show
 * as 4.3 each, and 7 × 4.3 × 2000 gives 60 200 by hand, though 30 × 2000 is 60 000.
 */
const FACTORS = [
  { key: 'clients', title: 'Клиенты', format: (value: number) => formatNumberRu(value) },
  { key: 'perClient', title: 'Тренировок на клиента', format: (value: number) => formatNumberRu(value, 1) },
  { key: 'price', title: 'Цена тренировки', format: formatRubles },
] as const;

interface FormulaSectionProps {
  readonly stats: PeriodStats;
  /**
   * Never null here: the parent leaves the section out when there is no earlier period.
   */
  readonly previous: PeriodStats;
  readonly today: LocalDate;
}

/** The money earned as a product of three figures, and which of them moved it. */
export function FormulaSection({ stats, previous, today }: FormulaSectionProps) {
  const now = formulaFactors(stats);
  const before = formulaFactors(previous);
  // Serves the three factors and also «earned», which is missing from the list above because it is
  // their result. Tone and wording come from one call, so they cannot contradict each other.
  const changeOf = (key: keyof FormulaFactors) => {
    const { tone, text } = relativeChange(now[key], before[key]);
    return <Change tone={tone}>{text}</Change>;
  };
  return (
    <StatsSection
      title="Из чего доход"
      badge={`к ${formatDateRange(previous.from, previous.to, today)}`}
      testId="stats-formula"
    >
      <div className="formula">
        {FACTORS.map(({ key, title, format }, index) => (
          <Fragment key={key}>
            {index > 0 && <span className="formula__times">×</span>}
            <p className="formula__factor" data-testid={`stats-formula-${key}`}>
              <span className="formula__title">{title}</span>
              <Amount>{format(now[key])}</Amount>
              {changeOf(key)}
            </p>
          </Fragment>
        ))}
      </div>
      <p className="row row--wrap">
        <span className="grow">= Отработано</span>
        <Amount testId="stats-formula-earned">{formatRubles(now.earned)}</Amount>
        {changeOf('earned')}
      </p>
      <p className="small muted" data-testid="stats-formula-summary">
        {formulaSummaryText(now, before)}
      </p>
    </StatsSection>
  );
}
