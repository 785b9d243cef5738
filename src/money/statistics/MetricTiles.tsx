/*
 * Shows the metrics of `STAT_METRICS` as a grid of tiles that work as buttons, each with its
 * value, a note and a comparison. The selection belongs to the caller: a press only reports the
 * metric's key, and the pressed look follows `selected`.
 */
import {
  comparisonBaseFor,
  formatMetricValue,
  type MetricKey,
  metricComparison,
  metricTileNote,
  STAT_METRICS,
} from '@/model/statistics/statMetrics';
import type { StatsView } from '@/model/statistics/statsView';
import { Change } from '@/money/figures/Figures';
import { phrase } from '@/ui/controls/Phrase';
import './MetricTiles.css';

interface MetricTilesProps {
  readonly view: StatsView;
  readonly selected: MetricKey;
  readonly onSelect: (key: MetricKey) => void;
}

export function MetricTiles({ view, selected, onSelect }: MetricTilesProps) {
  const { stats, kind, first } = view;
  return (
    <div className="stats-tiles">
      {STAT_METRICS.map((metric) => {
        // Null means the metric has no value for this period and is shown as a dash; a zero is
        // formatted like any other number.
        const value = metric.value(stats);
        // The base is chosen for each metric, not once for the whole view. When no comparison
        // comes back, the tile shows a dash without a tone. In a first period the line is left out
        // altogether, so a dash there never stands for "no earlier period".
        const comparison = metricComparison(metric, stats, comparisonBaseFor(metric, view), kind);
        return (
          <button
            key={metric.key}
            type="button"
            className="stats-tile"
            aria-pressed={metric.key === selected}
            data-testid={`stats-tile-${metric.key}`}
            onClick={() => onSelect(metric.key)}
          >
            <span className="stats-tile__title">{metric.title}</span>
            <span className="stats-tile__value">{value === null ? '—' : formatMetricValue(metric, value)}</span>
            <span className="stats-tile__note">{phrase(metricTileNote(metric, stats, kind))}</span>
            {!first && <Change tone={comparison?.tone}>{comparison?.text ?? '—'}</Change>}
          </button>
        );
      })}
    </div>
  );
}
