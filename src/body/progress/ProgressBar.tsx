import { clamp } from '@/core/arithmetic';
import './ProgressBar.css';

/** The value is from 0 to 1. Words beside the bar say it to a screen reader. */
export function ProgressBar({ value }: { readonly value: number }) {
  return (
    <span className="xp-bar" aria-hidden="true">
      <span style={{ width: `${Math.round(clamp(value, 0, 1) * 100)}%` }} />
    </span>
  );
}
