import './SideStroke.css';

/** A bit of the chart's line for a legend: solid for the right side of the body, dashed for the left. */
export function SideStroke({ side }: { readonly side: 'right' | 'left' }) {
  return <span className={`side-stroke side-stroke--${side}`} aria-hidden="true" />;
}
