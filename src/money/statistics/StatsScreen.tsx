/*
 * Shows the statistics of one period: the chooser with the headline, the metric tiles and, below
 * them, the detailed sections. The chosen period and metric are kept here, and the period is
 * turned into one view that all these parts share. Whether the totals page is open belongs to the
 * parent: a tap asks for it through a callback, and the content is swapped once the prop changes.
 * Refs carry the scroll position over that visit, so that closing the totals brings the reader
 * back to the link he left from.
 */
import { useDeferredValue, useLayoutEffect, useMemo, useRef, useState } from 'react';
import type { LocalDate } from '@/model/records/values';
import { firstActivityDate } from '@/model/statistics/activity';
import { lastThreeMonths, periodRangeOf, shiftPeriod } from '@/model/statistics/periods';
import { type MetricKey, statMetricByKey } from '@/model/statistics/statMetrics';
import { type StatsInput, statsInputOf } from '@/model/statistics/statsInput';
import { buildCustomStatsView, buildStatsView, type StatsView } from '@/model/statistics/statsView';
import { useAppSelector } from '@/state/store/storeHooks';
import { Card } from '@/ui/controls/Card';
import { LinkRow } from '@/ui/layout/LinkRow';
import { MetricTiles } from './MetricTiles';
import { MyTotalsScreen } from './MyTotalsScreen';
import { type PeriodChoice, PeriodChooser } from './PeriodChooser';
import { StatsHero } from './StatsHero';
import { StatsSections } from './StatsSections';

interface StatsScreenProps {
  readonly today: LocalDate;
  /** «Мои итоги» takes the whole page, so the screen around must know of it. */
  readonly totalsOpen: boolean;
  readonly onTotalsOpen: (open: boolean) => void;
  readonly onShowClaims: () => void;
}

export function StatsScreen({ today, totalsOpen, onTotalsOpen, onShowClaims }: StatsScreenProps) {
  // The memos below are keyed on this object, so they save work only while the selector returns
  // the same reference.
  const input = useAppSelector(statsInputOf);
  // A range is filled in from the start although a month does not use it: viewOf reads it for the
  // custom kind alone, and the offset for the other kinds.
  const [choice, setChoice] = useState<PeriodChoice>(() => ({
    kind: 'month',
    offset: 0,
    range: lastThreeMonths(today),
  }));
  const [metricKey, setMetricKey] = useState<MetricKey>('received');
  const view = useMemo(() => viewOf(choice, input, today), [choice, input, today]);
  const metric = statMetricByKey(metricKey);
  // The sections lie below the first screenful: they follow once the headline and the tiles are painted.
  const sections = useDeferredValue(
    useMemo(
      () => <StatsSections metric={metricKey} view={view} input={input} today={today} onShowClaims={onShowClaims} />,
      [metricKey, view, input, today, onShowClaims],
    ),
    null,
  );
  const hero = useRef<HTMLDivElement>(null);
  const totalsLink = useRef<HTMLDivElement>(null);
  const scrollBeforeTotals = useRef(0);
  // False until the totals have been opened, so that the first mount neither scrolls the page nor
  // takes the focus.
  const hasLeft = useRef(false);

  // A layout effect runs after the DOM is swapped and before it is painted, so the page does not
  // flash at the wrong position. On closing, the link's ref is already attached again.
  useLayoutEffect(() => {
    if (totalsOpen) window.scrollTo(0, 0);
    else if (hasLeft.current) {
      window.scrollTo(0, scrollBeforeTotals.current);
      // Without preventScroll the browser could move the page away from the position restored just
      // above.
      totalsLink.current?.querySelector('button')?.focus({ preventScroll: true });
    }
    // Written last, because the branch above needs the value of the previous run.
    hasLeft.current = totalsOpen;
  }, [totalsOpen]);

  // Stands after all the hooks, whose number must not change between renders. The component stays
  // mounted, so the chosen period and metric survive a visit to the totals.
  if (totalsOpen) return <MyTotalsScreen input={input} today={today} onBack={() => onTotalsOpen(false)} />;

  return (
    <div className="stack" data-testid="coach-stats">
      <div className="page-columns">
        <div className="stack">
          <PeriodChooser
            choice={choice}
            period={view.period}
            today={today}
            firstActivity={firstActivityDate(input)}
            onChange={setChoice}
          />
          <div ref={hero}>
            <StatsHero metric={metric} view={view} input={input} today={today} />
          </div>
        </div>
        <div className="stack">
          <MetricTiles
            view={view}
            selected={metricKey}
            onSelect={(key) => {
              setMetricKey(key);
              // With «nearest» nothing moves if the headline is already in sight; otherwise it is
              // brought back, since the tap has just changed it.
              hero.current?.scrollIntoView({ block: 'nearest' });
            }}
          />
          <div ref={totalsLink}>
            <Card variant="flat-list">
              <LinkRow
                icon="chart"
                tone="primary"
                title="Мои итоги"
                note="тренировки и оплаты по месяцам"
                testId="stats-my-totals"
                onClick={() => {
                  // Must be read before the parent opens the totals: the layout effect then
                  // scrolls the window to the top.
                  scrollBeforeTotals.current = window.scrollY;
                  onTotalsOpen(true);
                }}
              />
            </Card>
          </div>
        </div>
      </div>
      {sections}
    </div>
  );
}

function viewOf({ kind, offset, range }: PeriodChoice, input: StatsInput, today: LocalDate): StatsView {
  if (kind === 'custom') return buildCustomStatsView(input, range.start, range.end, today);
  // The offset counts back and is negated here: 0 keeps the period that holds today, 2 asks for a
  // shift of -2. Only the start of the shifted period is passed on.
  return buildStatsView(input, kind, shiftPeriod(periodRangeOf(kind, today), -offset).start, today);
}
