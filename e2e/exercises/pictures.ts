/*
 * Makes the files for the photo inputs: a PNG drawn on a canvas in the browser, and a text file
 * that has to be refused.
 */
import type { Page } from 'playwright-core';

/** A plain picture of this size, as a file for `setInputFiles`. */
export async function pictureFile(page: Page, width = 400, height = 300) {
  const dataUrl = await page.evaluate(
    (size) => {
      const canvas = Object.assign(document.createElement('canvas'), size);
      const context = canvas.getContext('2d');
      if (context) Object.assign(context, { fillStyle: 'steelblue' }).fillRect(0, 0, size.width, size.height);
      return canvas.toDataURL('image/png');
    },
    { width, height },
  );
  // A data URL has its base64 content after the comma, so that part becomes the file.
  return { name: 'photo.png', mimeType: 'image/png', buffer: Buffer.from(dataUrl.split(',')[1] ?? '', 'base64') };
}

export const NO_PICTURE = { name: 'notes.txt', mimeType: 'text/plain', buffer: Buffer.from('60/8×3') };
