import { both, CENTER_X, circle, type Drawing, readPoints, strokes } from './strokes';

const HEAD_RADIUS = 13;

/** About 59 units of trunk, 38 of thigh and of shin, 30 of upper arm and of forearm; the head is 22 off the shoulders. */
interface Figure {
  readonly head: string;
  readonly trunk: string;
  /** Hip, knee, ankle, toe. */
  readonly legs: string;
  /** Shoulder, elbow, hand. */
  readonly arms?: string;
}

export function figure({ head, trunk, legs, arms }: Figure): Drawing {
  return [
    ...readPoints(head).flatMap(([x, y]) => circle('illu-body', x, y, HEAD_RADIUS)),
    ...body(trunk),
    ...body(legs),
    ...(arms ? body(arms) : []),
  ];
}

export const body = (text: string): Drawing => strokes('illu-body', text);

/** Head, spine, shoulder line and hip line from the front. Arms start at x 109 and 147, legs at 115 and 141. */
export function frontTrunk(shoulderY: number, hipY: number): Pick<Figure, 'head' | 'trunk'> {
  const headY = shoulderY - 22;
  return {
    head: `${CENTER_X},${headY}`,
    trunk: `${CENTER_X},${headY + HEAD_RADIUS} ${CENTER_X},${hipY} / 109,${shoulderY} 147,${shoulderY} / 115,${hipY} 141,${hipY}`,
  };
}

function standLevels(groundY: number) {
  return { feet: groundY - 4, ankle: groundY - 6, knee: groundY - 43, hip: groundY - 81, shoulder: groundY - 140 };
}

function frontStandMetrics(groundY: number) {
  const across = { shoulderLeftX: 109, shoulderRightX: 147, hipLeftX: 115, hipRightX: 141, centerX: CENTER_X };
  return { ...standLevels(groundY), head: groundY - 162, ...across };
}

function sideStandMetrics(groundY: number) {
  return { ...standLevels(groundY), head: groundY - 160, shoulderX: 110, hipX: 114, headX: 102 };
}

/** Without arms. */
export function IlluFrontFigure(groundY: number): Drawing {
  const { shoulder, hip, knee, ankle, feet, hipLeftX } = frontStandMetrics(groundY);
  return figure({
    ...frontTrunk(shoulder, hip),
    legs: `${both(`${hipLeftX},${hip} 113,${knee} 113,${ankle}`)} / 101,${feet} 121,${feet} / 135,${feet} 155,${feet}`,
  });
}

/** Without its arm. */
export function IlluSideFigure(groundY: number): Drawing {
  const { head, shoulder, hip, knee, ankle, feet, headX, shoulderX, hipX } = sideStandMetrics(groundY);
  return figure({
    head: `${headX},${head}`,
    trunk: `${shoulderX},${shoulder} ${hipX},${hip}`,
    legs: `${hipX},${hip} 112,${knee} 112,${ankle} / 102,${feet} 124,${feet}`,
  });
}
