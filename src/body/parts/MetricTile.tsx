import type { ReactNode } from 'react';
import type { MetricDelta } from '@/model/body/metric';
import { classNames } from '@/ui/classNames';
import { Icon } from '@/ui/icons/Icon';
import type { IconName } from '@/ui/icons/iconSet';
import './MetricTile.css';

interface MetricTilesProps {
  /** With one column each tile is a row: its name at the left, its figure at the right. */
  readonly columns: 1 | 2 | 3;
  /** Names the group when its tiles choose something. */
  readonly label?: string | undefined;
  readonly children: ReactNode;
}

export function MetricTiles({ columns, label, children }: MetricTilesProps) {
  const Group = label ? 'fieldset' : 'div';
  return (
    <Group className={`body-tiles body-tiles--${columns}`} aria-label={label}>
      {children}
    </Group>
  );
}

interface MetricTileProps {
  readonly label: string;
  readonly icon?: IconName | undefined;
  /** Takes two columns. */
  readonly wide?: boolean | undefined;
  readonly pressed?: boolean | undefined;
  readonly onClick?: (() => void) | undefined;
  readonly title?: string | undefined;
  readonly 'data-testid'?: string | undefined;
  readonly 'data-metric'?: string | undefined;
  /** As a rule a `TileFigure`. */
  readonly children: ReactNode;
}

export function MetricTile({ label, icon, wide, pressed, onClick, children, ...marks }: MetricTileProps) {
  const className = classNames('body-tile', wide && 'body-tile--wide');
  const content = (
    <>
      <span className="body-tile__label">
        {icon && <Icon name={icon} size={20} />}
        <span>{label}</span>
      </span>
      {children}
    </>
  );
  if (!onClick) {
    return (
      <div className={className} {...marks}>
        {content}
      </div>
    );
  }
  return (
    <button type="button" className={className} aria-pressed={pressed} onClick={() => onClick()} {...marks}>
      {content}
    </button>
  );
}

interface TileFigureProps {
  /** Null is drawn as a dash. */
  readonly value: string | null;
  readonly unit: string;
  /** The change, or why there is none. */
  readonly note: string;
  readonly tone?: MetricDelta['tone'] | undefined;
}

export function TileFigure({ value, unit, note, tone = 'neutral' }: TileFigureProps) {
  return (
    <span className="body-figure">
      <span className="body-figure__value">
        {value ?? '—'}
        {value !== null && unit && <small> {unit}</small>}
      </span>
      <span className={`body-figure__note body-figure__note--${tone}`}>{note}</span>
    </span>
  );
}
