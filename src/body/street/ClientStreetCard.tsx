/*
 * Draws a client's street from their sessions and contract events. The input is first built into a
 * street state, from which come both the texts of the card and two pictures, one of the current
 * house and one of the whole street. Both steps are memoised, so a render with the same input
 * doesn't draw the SVG again.
 */
import { useMemo } from 'react';
import { buildStreetState, type StreetInput, type StreetState } from '@/model/street/streetState';
import { classNames } from '@/ui/classNames';
import { Card } from '@/ui/controls/Card';
import { ProgressBar } from '@/ui/controls/ProgressBar';
import { PLOT_WIDTH, type ViewBox } from './drawing/streetPlan';
import { streetSvg, svgDataUrl } from './renderStreet';
import { SESSIONS_IN_FULL_WEEK, streetCardModel } from './streetCardModel';
import { STREET_PLOTS, streetPlotView } from './streetPlots';
import './ClientStreetCard.css';

/**
 * The order is x, y, width, height. Starting at -30 with 60 of extra width leaves 30 free at each
 * end of the plots, counted from x = 0.
 */
const WHOLE_STREET: ViewBox = [-30, 14, STREET_PLOTS.length * PLOT_WIDTH + 60, 430];

/** The building game on the client's home: the house under construction, the whole street, the streak and the week. */
export function ClientStreetCard({ sessions, contractEvents, clientStatus, today }: StreetInput) {
  // Depends on the four fields and not on the props object, which is new on each render from the
  // parent.
  const state = useMemo(
    () => buildStreetState({ sessions, contractEvents, clientStatus, today }),
    [sessions, contractEvents, clientStatus, today],
  );
  // The bar is filled by piece out of of: 3 of 12 makes 25 percent.
  const { houseNo, title, piece, of, line, weekHint } = streetCardModel(state);
  const { placed, frozen, cracked, streak } = state;

  // Images, not inline drawings: their ids must not meet those of the animated scene.
  const pictures = useMemo(() => {
    // At most one house is cracked, while streetSvg takes a list. The test is against null so that
    // a 0 isn't lost.
    const picture = (view: ViewBox) =>
      svgDataUrl(streetSvg(placed, { w: 1200, view, frozen, cracked: cracked === null ? [] : [cracked] }));
    // Houses are numbered from 1 and plots from 0, so house 3 is looked up as plot 2.
    return { house: picture(houseView(placed, houseNo - 1)), street: picture(WHOLE_STREET) };
  }, [placed, frozen, cracked, houseNo]);

  return (
    <Card variant="section" className="cst" data-testid="client-street">
      <div className="cst-head">
        <h2 className="cst-title">Ваша улица</h2>
        <span className="cst-house">{title}</span>
      </div>
      <img
        className="cst-house-img"
        src={pictures.house}
        alt={`Дом №${houseNo}: ${title}, деталей ${piece} из ${of}`}
      />
      <div className="stack stack--tight">
        <b className="cst-line" data-testid="client-street-line">
          {line}
        </b>
        <ProgressBar percent={(100 * piece) / of} />
      </div>
      <img className="cst-street-img" src={pictures.street} alt="Вся улица" />
      <div className="cst-meta">
        <b className="cst-streak" data-testid="client-street-streak">
          {streak > 0 ? `Серия без пропусков: ${streak}` : 'Серия начнётся со следующей тренировки'}
        </b>
        {weekHint && (
          <p className="cst-week">
            <WeekDots week={state.week} />
            {weekHint}
          </p>
        )}
      </div>
    </Card>
  );
}

/** An empty plot has only its sign to show, which stands at its left edge. */
function houseView(placed: number, plot: number): ViewBox {
  const [x, y, width, height] = streetPlotView(plot);
  // Only the left edge moves; the width stays, so the scale of the picture doesn't change.
  return [placed === 0 ? -40 : x, y, width, height];
}

/**
 * The held sessions fill the dots from the left, and a miss marks the one right after them: with 1
 * held and a miss, the first dot is done and the second is a miss. If all are filled, no dot is
 * left for a miss.
 */
function WeekDots({ week: { held, missed } }: Pick<StreetState, 'week'>) {
  return (
    <span className="cst-dots" aria-hidden="true">
      {[...Array(SESSIONS_IN_FULL_WEEK).keys()].map((place) => (
        <span
          key={place}
          className={classNames('cst-dot', place < held && 'done', place === held && missed && 'miss')}
        />
      ))}
    </span>
  );
}
