/** `npm run figure` makes the four pictures of the muscle figure from tools/muscleFigure/outlines.ts. */
import { writeFileSync } from 'node:fs';
import { renderBodyPicture, renderLabelPicture } from '../muscleFigure/renderFigure';

const FOLDER = 'src/exercises/muscles/pictures';

for (const view of ['front', 'back'] as const) {
  writeFileSync(`${FOLDER}/${view}.png`, renderBodyPicture(view));
  writeFileSync(`${FOLDER}/${view}-labels.png`, renderLabelPicture(view));
}
console.log(`The pictures are in ${FOLDER}.`);
