import { svgPathOf } from '@/ui/charts/chartMath';
import './ProgressSparkline.css';

interface ProgressSparklineProps {
  readonly values: readonly number[];
  /** Draws lower values higher, where less is better. */
  readonly invert?: boolean | undefined;
}

export function ProgressSparkline({ values, invert = false }: ProgressSparklineProps) {
  if (values.length < 2) return <span className="xp-spark xp-spark--empty" />;
  const min = Math.min(...values);
  const range = Math.max(...values) - min || 1;
  const spots = values.map((value, index) => {
    const share = (value - min) / range;
    return { x: 2 + (index / (values.length - 1)) * 60, y: 3 + (invert ? share : 1 - share) * 20 };
  });
  const last = spots.at(-1);
  return (
    <svg className="xp-spark" viewBox="0 0 64 26" aria-hidden="true">
      <path d={svgPathOf(spots)} />
      <circle cx={last?.x} cy={last?.y} r={2.6} />
    </svg>
  );
}
