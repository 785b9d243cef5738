/** What the two animations of a note share. */
import type { CSSProperties } from 'react';
import './stepParts.css';

/**
 * `index` counts from zero, so index 0 of 3 reads as step 1 of 3.
 */
export function StepCount({ index, count }: { readonly index: number; readonly count: number }) {
  return (
    <span className="step-count">
      Шаг {index + 1} из {count}
    </span>
  );
}

/**
 * Hidden from screen readers, since `StepCount` says the same in words.
 */
export function StepDots({ index, count }: { readonly index: number; readonly count: number }) {
  const places = Array.from({ length: count }, (_, place) => place);
  return (
    <span className="step-dots" aria-hidden="true">
      {places.map((place) => (
        <span key={place} data-current={place === index || undefined} />
      ))}
    </span>
  );
}

/** Its tip stands at `left` and `top` of the positioned parent. */
export function Finger({ pressing, style }: { readonly pressing: boolean; readonly style?: CSSProperties }) {
  // `|| undefined` removes the attribute when the finger is not pressing. React would write a
  // plain false as data-pressing="false", which a selector for the bare attribute still matches.
  return (
    <span className="finger" data-testid="whats-new-finger" data-pressing={pressing || undefined} style={style}>
      <svg viewBox="0 0 24 28" aria-hidden="true">
        <path d="M6 16V3.2a2.2 2.2 0 0 1 4.4 0V10a2 2 0 0 1 4 .6 2 2 0 0 1 4 1 2 2 0 0 1 4 1V19c0 4.6-2.8 8-7.6 8-3.6 0-5.6-1.2-7.4-3.8l-5-6.8c-1.4-2 1-3.8 2.6-2.2Z" />
      </svg>
    </span>
  );
}
