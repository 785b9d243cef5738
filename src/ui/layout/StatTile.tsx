/*
 * Draws one figure with its icon, unit, label and optional hint, as a button when there is a click
 * handler and as a plain `div` otherwise. Both forms share the attributes and the content, which
 * are built once before the choice.
 */
import { Icon } from '@/ui/icons/Icon';
import type { IconName } from '@/ui/icons/iconSet';
import './StatTile.css';

interface StatTileProps {
  readonly icon: IconName;
  readonly label: string;
  readonly value: string | number;
  readonly unit?: string | undefined;
  readonly hint?: string | undefined;
  readonly tone?: 'primary' | 'success' | 'warning' | 'danger' | 'info' | undefined;
  readonly onClick?: (() => void) | undefined;
  readonly testId?: string | undefined;
}

/** One figure at a glance. Tiles stand side by side in a block of the class `stat-tiles`. */
export function StatTile({ icon, label, value, unit = '', hint, tone = 'primary', onClick, testId }: StatTileProps) {
  const marks = { className: `stat-tile stat-tile--${tone}`, 'data-testid': testId };
  // `--length` hands the stylesheet a count of characters, without the space drawn before the
  // unit: a value of 120 with the unit "kg" gives 5. React adds no `px` to a custom property, so
  // it stays a plain number.
  const content = (
    <>
      <Icon name={icon} size={20} className="stat-tile__icon" />
      <span className="stat-tile__value" style={{ '--length': `${value}${unit}`.length }}>
        {value}
        {unit && <small className="stat-tile__unit"> {unit}</small>}
      </span>
      <span className="stat-tile__label">{label}</span>
      {hint && (
        <span className="stat-tile__hint" style={{ '--length': hint.length }}>
          {hint}
        </span>
      )}
    </>
  );
  if (!onClick) return <div {...marks}>{content}</div>;
  return (
    <button type="button" {...marks} onClick={() => onClick()}>
      {content}
    </button>
  );
}
