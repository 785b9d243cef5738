/** `npm run bodyFigures` draws the reference poses and the segment figure of `tools/bodyFigures` into `public/`. */
import { join } from 'node:path';
import { chromium } from 'playwright-core';
import { MEASUREMENT_PHOTO_ANGLES } from '@/model/body/measurementPhotos';
import { GENDERS } from '@/model/records/client';
import { referencePose, segmentFigure } from '../bodyFigures/figures';
import { CHROMIUM_ARGS, requireChromium } from '../chromium';
import { ROOT } from '../packageProgram';

const browser = await chromium.launch({ executablePath: requireChromium(), args: CHROMIUM_ARGS });
const page = await browser.newPage();

async function store(file: string, svg: string, width: number, height: number): Promise<void> {
  // The viewport decides the picture's size: the SVG has no width of its own and fills it, so a
  // 600 by 800 drawing comes out at 900 by 1200, scaled by 1.5.
  await page.setViewportSize({ width, height });
  await page.setContent(`<style>body { margin: 0 } svg { display: block }</style>${svg}`);
  // JPEG has no transparency, so it gets a quality instead; the PNG keeps its empty ground clear.
  const format = file.endsWith('.jpg') ? { quality: 85 } : { omitBackground: true };
  await page.screenshot({ path: join(ROOT, 'public', file), ...format });
}

for (const gender of GENDERS) {
  for (const { angle } of MEASUREMENT_PHOTO_ANGLES) {
    await store(`measurements/${gender}-${angle}.jpg`, referencePose(gender, angle), 900, 1200);
  }
}
// 1024 by 1536 keeps the 2:3 shape of the figure's 480 by 720 view box, so no margins appear.
await store('body-composition/segment-anatomy.png', segmentFigure(), 1024, 1536);
await browser.close();
