import { formatDecimalComma } from '@/core/text/numbers';
import { classNames } from '@/ui/classNames';
import './CountTile.css';

interface CountTileProps {
  readonly count: number;
  /** «зан.», «нед.» */
  readonly unit: string;
  /** Any whole number: four colours take turns. */
  readonly tone?: number | undefined;
  readonly dimmed?: boolean | undefined;
}

/** The size of something on sale, as a coloured square. */
export function CountTile({ count, unit, tone = 0, dimmed }: CountTileProps) {
  return (
    <span className={classNames('count-tile', !dimmed && `count-tile--${tone % 4}`)}>
      <b>{formatDecimalComma(count)}</b> {unit}
    </span>
  );
}
