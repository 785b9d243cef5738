import { classNames } from '@/ui/classNames';
import './ProgressStrip.css';

export interface StripPart {
  readonly key: string;
  /** From 0 to 1. */
  readonly share: number;
  readonly current: boolean;
}

/** How far a workout has come, one stretch for each exercise. It repeats the cards, so it is not read aloud. */
export function ProgressStrip({ parts }: { readonly parts: readonly StripPart[] }) {
  if (parts.length === 0) return null;
  return (
    <div className="wt-strip" aria-hidden="true">
      {parts.map(({ key, share, current }) => (
        <span
          key={key}
          className={classNames(share >= 1 && 'wt-strip--done', current && 'wt-strip--current')}
          style={{ '--filled': `${Math.round(share * 100)}%` }}
        />
      ))}
    </div>
  );
}
