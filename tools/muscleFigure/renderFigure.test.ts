/*
 * Draws both label pictures anew and compares them with the stored ones, so a changed outline
 * without new pictures is noticed.
 */
import { readFileSync } from 'node:fs';
import { inflateSync } from 'node:zlib';
import { expect, it } from 'vitest';
import { renderLabelPicture } from './renderFigure';

/** Compression differs between versions of Node; the pixels must not. */
const pixelsOf = (png: Buffer) => inflateSync(png.subarray(png.indexOf('IDAT') + 4));

it.each(['front', 'back'] as const)(
  'the stored %s pictures were made from the present outlines',
  { timeout: 60_000 },
  (view) => {
    const stored = readFileSync(new URL(`../../src/exercises/muscles/pictures/${view}-labels.png`, import.meta.url));
    // Comparing down to a boolean keeps a failure from printing both buffers.
    expect(pixelsOf(stored).equals(pixelsOf(renderLabelPicture(view))), 'run `npm run figure`').toBe(true);
  },
);
