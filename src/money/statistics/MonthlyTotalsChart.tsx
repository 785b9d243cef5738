/*
 * Shows workouts or payments by month as a headline figure, a bar chart and a list of past months.
 * All three read the same `months` array, and the picked index ties them together: a press on a
 * bar or on a row changes it, and the headline, the highlighted bar and the marked row follow. The
 * chart only reports presses, as the selection is kept here. When each month is empty, a hint with
 * a button to the calendar takes the place of it all.
 */
import { useRef, useState } from 'react';
import { formatDayMonth } from '@/core/dates/dateTexts';
import type { LocalDate } from '@/model/records/values';
import { axisText } from '@/model/statistics/headline';
import { type MonthlyTotal, monthlyTotals } from '@/model/statistics/periodSummaries';
import { formatPeriodTitle } from '@/model/statistics/periodTexts';
import { formatMetricValue, statMetricByKey } from '@/model/statistics/statMetrics';
import type { StatsInput } from '@/model/statistics/statsInput';
import { Amount, BigFigure } from '@/money/figures/Figures';
import { Button } from '@/ui/controls/Button';
import { Card } from '@/ui/controls/Card';
import { Chip } from '@/ui/controls/Chip';
import { ListRow, RowText } from '@/ui/controls/ListRow';
import { SectionCard } from '@/ui/layout/SectionCard';
import { useCoachNavigation } from '@/ui/navigation/coachNavigation';
import { StatsBarChart } from './StatsBarChart';

/**
 * Each `key` is used twice, to find the metric that formats the figure and to read the field of
 * the same name from a month, so a new entry needs both. The chips compare entries by identity,
 * which works because this array is made once.
 */
const METRICS = [
  { key: 'workouts', label: 'Тренировки', title: 'Проведённые тренировки по месяцам' },
  { key: 'received', label: 'Оплаты', title: 'Полученные оплаты по месяцам' },
] as const;

const MONTHS_SHOWN = 3;

export function MonthlyTotalsChart({ input, today }: { readonly input: StatsInput; readonly today: LocalDate }) {
  const { onNavigate } = useCoachNavigation();
  const [shown, setShown] = useState<(typeof METRICS)[number]>(METRICS[0]);
  // An index into `months`. The starting -1 goes to `at`, which counts from the end, so the last
  // month is selected until another is picked.
  const [picked, setPicked] = useState(-1);
  const [expanded, setExpanded] = useState(false);
  const headline = useRef<HTMLElement>(null);
  const months = monthlyTotals(input, today);
  // Each of these is undefined when there are no months, or, for `selected`, when the index is out
  // of range. The check below covers these cases, so the rest of the render can rely on all three.
  const [first, last, selected] = [months[0], months.at(-1), months.at(picked)];

  if (!first || !last || !selected || months.every(({ empty }) => empty)) {
    return (
      <Card variant="section" data-testid="totals-chart-empty">
        <p className="muted">
          Проведите первую тренировку или добавьте оплату в «Финансах» — здесь появятся графики по месяцам.
        </p>
        <Button onClick={() => onNavigate('calendar')}>Открыть календарь</Button>
      </Card>
    );
  }

  const metric = statMetricByKey(shown.key);
  const figureOf = (month: MonthlyTotal) => formatMetricValue(metric, month[shown.key]);
  // Kept in the order of `months`, because the chart asks for a label by the bar's index. The
  // month still running is named as such, so that its lower figure isn't heard as a final one.
  const barLabels = months.map(
    (month) =>
      `${formatPeriodTitle(month.period, today)}: ${figureOf(month)}${month.current ? ', месяц ещё идёт' : ''}`,
  );
  // `filter` makes a new array, so `reverse` leaves `months` and the chart in their order. The
  // month objects stay the same ones, which the comparison with `selected` and the search by
  // `indexOf` depend on.
  const history = months.filter(({ empty, current }) => !empty && !current).reverse();

  return (
    <div className="stack" data-testid="totals-monthly">
      <Card variant="section">
        <fieldset className="row" aria-label="Показатель месячных итогов">
          {METRICS.map((option) => (
            <Chip
              key={option.key}
              active={option === shown}
              data-testid={`totals-metric-${option.key}`}
              onClick={() => {
                setShown(option);
                // Goes back to the last month, so a new metric doesn't open on a month picked for
                // the other one.
                setPicked(-1);
              }}
            >
              {option.label}
            </Chip>
          ))}
        </fieldset>
        <section ref={headline} aria-label={shown.title} aria-live="polite">
          <p className="small muted">
            <b data-testid="totals-selected-month">{formatPeriodTitle(selected.period, today)}</b>{' '}
            {selected.current && <span data-testid="totals-asof">по {formatDayMonth(today)}</span>}
          </p>
          <BigFigure testId="totals-chart-value">{figureOf(selected)}</BigFigure>
        </section>
        <StatsBarChart
          key={shown.key}
          data={months.map((month) => ({ ...month, value: month[shown.key], selected: month === selected }))}
          tip={shown.title}
          axis={(value) => axisText(metric, value)}
          pickTip={(bar) => bar.label}
          barLabel={(index) => barLabels[index] ?? ''}
          allowNegative
          hideTooltip
          testId="totals-chart"
          onPick={setPicked}
        />
        <p className="small muted">
          {formatPeriodTitle(first.period, today)} — {formatPeriodTitle(last.period, today).toLowerCase()}
        </p>
      </Card>
      {history.length > 0 && (
        <SectionCard
          title="По месяцам"
          action={
            history.length > MONTHS_SHOWN
              ? {
                  label: expanded ? 'Свернуть' : 'Все месяцы',
                  testId: 'totals-history-more',
                  // With five months, the last one running and none empty, the history has four
                  // rows. Three are shown at first, and the button appears because 4 is more than
                  // 3.
                  onClick: () => setExpanded(!expanded),
                }
              : undefined
          }
        >
          {history.slice(0, expanded ? undefined : MONTHS_SHOWN).map((month) => (
            <ListRow
              key={month.period.start}
              selected={month === selected}
              trailing={<Amount>{figureOf(month)}</Amount>}
              data-testid="totals-row"
              onClick={() => {
                // A row's own position won't do, since the list is filtered and reversed. With
                // months 0 to 4 and the last one running, the first row is month 3, and 3 is what
                // the chart needs.
                setPicked(months.indexOf(month));
                // The list can be long enough to push the headline off the screen. `nearest`
                // scrolls no further than needed, and not at all when the headline is already in
                // view.
                headline.current?.scrollIntoView({ block: 'nearest' });
              }}
            >
              <RowText title={formatPeriodTitle(month.period, today)} />
            </ListRow>
          ))}
        </SectionCard>
      )}
    </div>
  );
}
