import { animation } from './animation/animation';
import { launch } from './document/launch';
import { reducerSteps } from './document/reducerSteps';
import { rules } from './document/rules';
import { taps } from './document/taps';
import { returning } from './returning';
import { save } from './save';
import { screens } from './screens/screens';
import type { Section } from './section';
import { serverBulk } from './server/serverBulk';
import { serverNeighbours } from './server/serverNeighbours';
import { serverReads } from './server/serverReads';

/** In the order in which they run. The launch is first because it needs code that has not run yet. */
export const SECTIONS: readonly Section[] = [
  launch,
  taps,
  rules,
  reducerSteps,
  save,
  returning,
  screens,
  animation,
  serverReads,
  serverBulk,
  serverNeighbours,
];
