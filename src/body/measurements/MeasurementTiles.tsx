/*
 * Draws body measurements as a two-column grid of tiles that also pick what the chart shows.
 * MEASUREMENT_VIEWS drives the grid: a view becomes one tile, and metricTrend works out the latest
 * value and the change for its metrics from the same list of measurements. A tap goes through
 * useTileChoice, which marks the tile at once and hands the view to onChoose inside a transition.
 * The legend is exported apart from the grid but shares its side names, so the two can't drift
 * apart.
 */
import { MetricTile, MetricTiles, TileFigure } from '@/body/parts/MetricTile';
import { SideStroke } from '@/body/parts/SideStroke';
import { useTileChoice } from '@/body/parts/useTileChoice';
import { MEASUREMENT_VIEWS, type MeasurementMetric, type MeasurementView } from '@/model/body/measurementMetrics';
import { type MetricTrend, metricTrend } from '@/model/body/measurementTrends';
import { formatBodyMetricValue, formatMetricDelta } from '@/model/body/metric';
import type { BodyMeasurement } from '@/model/records/body';
import './MeasurementTiles.css';

interface MeasurementTilesProps {
  readonly measurements: readonly BodyMeasurement[];
  readonly chosen: MeasurementView;
  readonly onChoose: (view: MeasurementView) => void;
}

export function MeasurementTiles({ measurements, chosen, onChoose }: MeasurementTilesProps) {
  // Tiles compare their view with marked by identity, so chosen has to be an object out of
  // MEASUREMENT_VIEWS; an equal copy would leave no tile pressed.
  const [marked, choose] = useTileChoice(chosen, onChoose);
  return (
    <MetricTiles columns={2} label="Показатель графика">
      {MEASUREMENT_VIEWS.map((view) => (
        <MetricTile
          key={view.id}
          label={view.title}
          wide={view.metrics.length === 2}
          pressed={view === marked}
          data-testid={`measure-tile-${view.id}`}
          onClick={() => choose(view)}
        >
          <span className="ms-tile__sides">
            {view.metrics.map((metric) => (
              <span key={metric.key}>
                {metric.side && <SideName side={metric.side} />}
                <MeasurementTileValue
                  metric={metric}
                  trend={metricTrend(measurements, metric)}
                  withUnit={!metric.side}
                />
              </span>
            ))}
          </span>
        </MetricTile>
      ))}
    </MetricTiles>
  );
}

interface MeasurementTileValueProps {
  readonly metric: MeasurementMetric;
  readonly trend: MetricTrend;
  /**
   * False for a metric with a side: its change drops the unit, while the figure above still shows
   * it.
   */
  readonly withUnit: boolean;
}

function MeasurementTileValue({ metric, trend: { latest, sincePrevious }, withUnit }: MeasurementTileValueProps) {
  // Stays empty without a previous measurement, and the note then falls back to «первый замер» if
  // there is a latest value or «не измеряли» if there is none.
  const change =
    sincePrevious && `${formatMetricDelta(metric, sincePrevious)}${withUnit ? ` ${metric.unit}` : ''} с прошлого`;
  return (
    <TileFigure
      value={latest && formatBodyMetricValue(metric, latest.value)}
      unit={metric.unit}
      note={change ?? (latest ? 'первый замер' : 'не измеряли')}
      tone={sincePrevious?.tone}
    />
  );
}

export function MeasurementSideLegend() {
  return (
    <div className="ms-legend" data-testid="measure-legend">
      <SideName side="right" />
      <SideName side="left" />
    </div>
  );
}

function SideName({ side }: { readonly side: 'right' | 'left' }) {
  return (
    <span className="ms-side">
      <SideStroke side={side} />
      {side === 'right' ? 'правая' : 'левая'}
    </span>
  );
}
