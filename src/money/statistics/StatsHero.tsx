/*
 * Shows the chosen metric large, with badges that compare it, a line that explains it, and its
 * bars over time. All of it is derived from the one `HeadlineSource`, and nothing is kept here.
 * The pick inside the chart is the only state below, and the chart's key, built from the metric,
 * the kind and both ends of the period, drops it as soon as one of these changes.
 */
import {
  axisText,
  type HeadlineSource,
  headlineChart,
  headlineLabel,
  headlinePills,
} from '@/model/statistics/headline';
import { FIRST_PERIOD_NOTES, metricWhyText } from '@/model/statistics/metricExplanation';
import { formatMetricValue } from '@/model/statistics/statMetrics';
import { BigFigure } from '@/money/figures/Figures';
import { Legend } from '@/money/figures/Legend';
import { Badge } from '@/ui/controls/Badge';
import { Card } from '@/ui/controls/Card';
import { Icon } from '@/ui/icons/Icon';
import { StatsBarChart } from './StatsBarChart';
import './StatsHero.css';

/**
 * Translates the tones of the model into the variants of a badge, so a tone added there needs an
 * entry here.
 */
const PILL_VARIANTS = { good: 'success', bad: 'danger', warning: 'warning', neutral: 'neutral' } as const;

/** The chosen metric of a period: its figure, how it compares, why, and its chart. */
export function StatsHero(source: HeadlineSource) {
  const { metric, view, input, today } = source;
  const { kind, period } = view;
  // Null is shown as a dash, so that a missing value can't be taken for a zero.
  const value = metric.value(view.stats);
  const pills = headlinePills(source);
  // A first period has its own note for each kind, as there is nothing earlier to explain it by.
  // The line is left out when the text is empty.
  const why = view.first ? FIRST_PERIOD_NOTES[kind] : metricWhyText(metric.key, view, input, today);
  // The date is text that begins with the year, so "2024-01-01" gives 2024. The yearly legend then
  // names the bars 2024 and, only when `prevFull` is set, the ghosts 2023.
  const year = Number(period.start.slice(0, 4));
  return (
    <Card variant="section" data-testid="stats-hero">
      <div>
        <h2 className="stats-hero__label" data-testid="stats-hero-label">
          {headlineLabel(source)}
        </h2>
        <BigFigure testId="stats-hero-value">{value === null ? '—' : formatMetricValue(metric, value)}</BigFigure>
      </div>
      {pills.length > 0 && (
        <div className="row row--wrap">
          {pills.map(({ key, text, tone }) => (
            <Badge key={key} variant={PILL_VARIANTS[tone]} className="stats-hero__pill" testId={`stats-${key}`}>
              {text}
            </Badge>
          ))}
        </div>
      )}
      {why && (
        <p className="stats-hero__why" data-testid="stats-why">
          <Icon name="info" size={18} />
          <span className="grow">{why}</span>
        </p>
      )}
      <StatsBarChart
        key={`${metric.key} ${kind} ${period.start} ${period.end}`}
        {...headlineChart(source)}
        axis={(line) => axisText(metric, line)}
        pickTip={(bar) => `${bar.label} · ${formatMetricValue(metric, bar.value)}`}
        testId="stats-chart"
      />
      {kind === 'year' && (
        <Legend
          testId="stats-legend"
          entries={[
            { mark: 'bar', label: String(year) },
            ...(view.prevFull ? [{ mark: 'ghost', label: String(year - 1) } as const] : []),
          ]}
        />
      )}
    </Card>
  );
}
