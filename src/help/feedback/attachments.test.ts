/*
 * Checks which picked files are kept, when a picture is replaced by its JPEG, and how far photos
 * are shrunk to fit together. Files are filled with zero bytes and the downscaler is a fake, so
 * sizes and names decide the results and no image is ever decoded.
 */
import { expect, test } from 'vitest';
import type { downscaleImage } from '@/core/images/downscaleImage';
import { mergeFeedbackAttachments } from './attachmentLimits';
import { compressAttachmentImage, prepareFeedbackAttachments } from './prepareAttachments';

const MB = 1024 * 1024;
/**
 * The default empty type makes the code under test judge a file by its extension.
 */
const file = (name: string, size = 10, type = '') => new File([new Uint8Array(size)], name, { type });
const names = (files: readonly File[]) => files.map(({ name }) => name).join(' ');
/**
 * Stands in for the downscaler with a JPEG whose size depends on the requested longest side alone.
 */
const shrinkingTo =
  (sizeAt: (longestSide: number) => number): typeof downscaleImage =>
  async (_, options) =>
    file('photo.jpg', sizeAt(options?.longestSide ?? 0), 'image/jpeg');

test.each([
  ['the same file twice', [file('a.png'), file('a.png')], 'a.png', null],
  ['only the first problem is told', [file('a.png', 0), file('b.svg'), file('c.PDF')], 'c.PDF', 'Файл «a.png» пустой'],
  ['no extension', [file('png')], '', 'Можно прикрепить только картинки и PDF — «png» не подходит'],
  [
    'a disguised type',
    [file('a.png', 9, 'text/html')],
    '',
    'Можно прикрепить только картинки и PDF — «a.png» не подходит',
  ],
  ['too large alone', [file('a.pdf', 4 * MB + 1)], '', 'Файл «a.pdf» больше 4 МБ — такой не отправить'],
  [
    'too large together',
    [file('a.pdf', 3 * MB), file('b.pdf', 2 * MB), file('c.pdf', MB)],
    'a.pdf c.pdf',
    'Файл «b.pdf» не поместился: вместе с остальными больше 4 МБ',
  ],
])('picking files: %s', (_, picked, kept, problem) => {
  const merge = mergeFeedbackAttachments([], picked);
  expect([names(merge.files), merge.problem]).toEqual([kept, problem]);
});

test('the eleventh file stays out', () => {
  // The names run from 0.png to 10.png, so the last is the one refused. Overflow stays false
  // because shrinking can't help against the count.
  const picked = Array.from({ length: 11 }, (_, n) => file(`${n}.png`));
  expect(mergeFeedbackAttachments([], picked)).toEqual({
    files: picked.slice(0, 10),
    problem: 'Можно прикрепить не больше 10 файлов',
    overflow: false,
  });
});

// The rows cover the name and the fallback: only the last extension is cut, a name that is nothing
// but an extension gets a default stem, and the original file is kept when the JPEG isn't smaller,
// the picture is a GIF or decoding fails.
test.each([
  ['a smaller JPEG', file('снимок.1.bmp', 100, 'image/bmp'), shrinkingTo(() => 50), 'снимок.1.jpg'],
  ['no name', file('.heic', 100), shrinkingTo(() => 50), 'снимок.jpg'],
  ['no gain', file('a.png', 100, 'image/png'), shrinkingTo(() => 100), 'a.png'],
  ['an animation', file('a.gif', 100, 'image/gif'), shrinkingTo(() => 50), 'a.gif'],
  ['unreadable', file('a.heic', 100), () => Promise.reject(new Error('unreadable')), 'a.heic'],
])('re-encoding: %s', async (_, picture, downscale, name) => {
  expect((await compressAttachmentImage(picture, downscale)).name).toBe(name);
});

test('photos are shrunk only as far as it takes to fit them all, those attached before too', async () => {
  // At 2048 each photo takes 2 MB, so a and b fill the 4 MB and c overflows. At 1600 each takes
  // 1280000 bytes, 3840000 together, which fits, so the 1280 step is never tried.
  const downscale = shrinkingTo((side) => (side === 2048 ? 2 * MB : side * 800));
  const photos = ['b', 'c'].map((name) => file(`${name}.png`, 5 * MB, 'image/png'));
  const { files, problem } = await prepareFeedbackAttachments([file('a.jpg', 2 * MB, 'image/jpeg')], photos, downscale);
  expect([names(files), problem]).toEqual(['a.jpg b.jpg c.jpg', null]);
  // Dividing by 800 gives back the longest side used, which shows that the photo attached earlier
  // was encoded again too.
  expect(files.map(({ size }) => size / 800)).toEqual([1600, 1600, 1600]);
});
