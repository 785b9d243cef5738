/*
 * Draws one banner: an optional kicker and number, the words, then the sub line. When it appears
 * and goes is decided by StreetBuildScene; here only the delays inside the banner are set.
 */
import { Fragment } from 'react';
import { classNames } from '@/ui/classNames';
import type { TimedBanner } from './streetTimeline';
import './StreetBanner.css';

const WORD_DELAY_S = 0.09;

/** Lies over the scene; its words come in one after another. */
export function StreetBanner({ banner: { pos, kind, kicker, num, words, sub } }: { readonly banner: TimedBanner }) {
  const parts = words.split(' ');
  return (
    <div
      className={classNames('csb-banner', `csb-banner--${pos}`, kind && `csb-banner--${kind}`)}
      role="status"
      data-testid={`street-banner-${kind || 'top'}`}
    >
      {kicker && <div className="csb-banner__kicker">{kicker}</div>}
      {num && <span className="csb-banner__num">{num}</span>}
      {parts.map((word, index) => (
        <Fragment key={word}>
          {' '}
          <span
            className={kind === 'start' ? 'csb-banner__big' : 'csb-banner__w'}
            style={{ animationDelay: `${0.2 + WORD_DELAY_S * index}s` }}
          >
            {word}
          </span>
        </Fragment>
      ))}
      <div className="csb-banner__sub" style={{ animationDelay: `${0.4 + WORD_DELAY_S * parts.length}s` }}>
        {sub}
      </div>
    </div>
  );
}
