/*
 * Draws a horizontal scale from a ready model: edge texts above, coloured zones in the bar, a
 * marker for the present value and, if there is one, a marker for the goal. Positions and widths
 * come as shares of the bar, so nothing is measured here. A blank model goes through the same
 * component to fill the place of a missing scale.
 */
import type { BodyScaleModel } from '@/model/body/bodyScale';
import './BodyCompositionScale.css';

/**
 * Turns a share of the bar into a CSS length: 0.25 becomes "25%" and 1 the full width.
 */
const percent = (share: number) => `${share * 100}%`;

/** Where a value stands among the zones of its norm, or on the way to its goal. */
export function BodyCompositionScale({ scale, testId }: { readonly scale: BodyScaleModel; readonly testId: string }) {
  // `ends` picks the row below the bar: start and goal texts when set, otherwise zone names, each
  // as wide as its zone. Edges are keyed by position and zone names by label, so neither may
  // repeat within one scale.
  const { segments, edges, now, goal, ends } = scale;
  return (
    <div className="bc-scale" data-testid={testId}>
      <div className="bc-scale__edges">
        {edges.map(({ at, text }) => (
          <span key={at} style={{ left: percent(at) }}>
            {text}
          </span>
        ))}
      </div>
      <div className="bc-scale__bar">
        {segments.map(({ tone, label, width }) => (
          <span
            key={tone + label}
            className={`bc-scale__zone bc-scale__zone--${tone}`}
            style={{ width: percent(width) }}
            data-testid={`${testId}-seg-${tone}`}
          />
        ))}
        {goal && <span className="bc-scale__goal" style={{ left: percent(goal.at) }} />}
        <span className="bc-scale__now" style={{ left: percent(now.at) }} data-testid={`${testId}-now`} />
      </div>
      {ends ? (
        <div className="bc-scale__labels">
          <span data-testid={`${testId}-start`}>{ends.start}</span>
          <span data-testid={`${testId}-end`}>{ends.goal}</span>
        </div>
      ) : (
        <div className="bc-scale__zone-labels">
          {segments.map(({ label, width }) => (
            <span key={label} style={{ width: percent(width) }}>
              <span>{label}</span>
            </span>
          ))}
        </div>
      )}
    </div>
  );
}

/**
 * A no-break space, since an ordinary one would collapse and leave its line without height.
 */
const BLANK = '\u00a0';
/**
 * One full-width zone and one edge text fill the same rows as a real scale. With `ends` null the
 * row of zone names is drawn, here with a blank name.
 */
const BLANK_SCALE: BodyScaleModel = {
  segments: [{ tone: 'rest', label: BLANK, width: 1 }],
  edges: [{ at: 0.5, text: BLANK }],
  now: { at: 0.5 },
  goal: null,
  ends: null,
  status: null,
};

/** Takes the room of a scale where a metric has none, so that the page does not jump between metrics. */
export function BodyCompositionScaleGap() {
  return (
    <div className="bc-scale-gap" aria-hidden="true" data-testid="bodycomp-scale-gap">
      <BodyCompositionScale scale={BLANK_SCALE} testId="bodycomp-scale-gap-inner" />
    </div>
  );
}
