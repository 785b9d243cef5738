/*
 * Draws the points of both series over the chart's lines, the second series first so that the main
 * one lies on top. A main point whose id is among the records becomes a star in place of a circle.
 * Dots shrink as the main series grows, while the selected point keeps a fixed larger size.
 */
import { STAR_PATH } from '@/body/progress/StarIcon';
import { classNames } from '@/ui/classNames';
import type { PartId } from './ChartBackdrop';
import type { MetricChartModel } from './chartModel';
import './MetricChart.css';

interface ChartDotsProps {
  readonly model: MetricChartModel;
  readonly selectedId: string | undefined;
  readonly records: ReadonlySet<string> | null | undefined;
  readonly partId: PartId;
}

/** With more points than this, dots of full size would melt into a rope and hide the line. */
const ROOMY_POINT_COUNT = 40;

export function ChartDots({ model, selectedId, records, partId }: ChartDotsProps) {
  // 20 points give 2, capped to 1; 80 give 0.5; 200 give 0.2, raised to 0.4. No points divide to
  // Infinity, which the cap also turns into 1.
  const scale = Math.min(1, Math.max(0.4, ROOMY_POINT_COUNT / model.points.length));
  return (
    <g style={{ '--dot-scale': scale }}>
      {model.second.points.map(({ id, x, y }, index) => (
        <circle
          key={id}
          className={classNames('bc-chart__dot bc-chart__dot--second', id === selectedId && 'bc-chart__dot--active')}
          cx={x}
          cy={y}
          r={id === selectedId ? 5.5 : 4 * scale}
          data-testid={partId(`point-second-${index}`)}
        />
      ))}
      {model.points.map(({ id, x, y, zone, tone }, index) => {
        const active = id === selectedId;
        if (records?.has(id)) {
          // Stars shrink less than dots, to 9.1 at the smallest. The transform moves by half the
          // size to centre the star: at x 100 and size 18 it starts at 91, scaled by 0.75.
          const size = active ? 18 : 13 * Math.max(0.7, scale);
          return (
            <path
              key={id}
              className={classNames('bc-chart__star', active && 'bc-chart__star--active')}
              d={STAR_PATH}
              transform={`translate(${x - size / 2} ${y - size / 2}) scale(${size / 24})`}
              data-testid={partId(`record-${index}`)}
            />
          );
        }
        // Passing a set of records, even an empty one, makes the ordinary dots smaller, 2.6
        // against 4.
        return (
          <circle
            key={id}
            className={classNames('bc-chart__dot', active && 'bc-chart__dot--active', tone && `bc-chart__dot--${tone}`)}
            cx={x}
            cy={y}
            r={active ? 5.5 : (records ? 2.6 : 4) * scale}
            data-zone={zone ?? undefined}
            data-testid={partId(`point-${index}`)}
          />
        );
      })}
    </g>
  );
}
