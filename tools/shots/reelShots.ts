/*
 * Photographs the steps of the "what's new" tours and writes the pictures under public and a table
 * of their places under src. walk follows one note on a fresh page and returns its shots, while
 * the pictures gather in a map shared by all walks. Files are touched only after the last walk, so
 * a step that fails leaves the earlier set as it was.
 */
import { mkdir, rm, writeFile } from 'node:fs/promises';
import { dirname, join } from 'node:path';
import type { Page } from 'playwright-core';
import { reelKey, type Shot } from '@/help/whatsNew/reel/reelFrames';
import { tourSpots } from '@/help/whatsNew/tour/tourSteps';
import type { NewsRole } from '@/help/whatsNew/whatsNewItem';
import { tap } from '../../e2e/support/screen';
import { ROOT, runProgram } from '../packageProgram';
import { followNote, notesWithPlace, type PlacedNote, spotOn } from './followNote';
import { type Studio, settled } from './studio';

const TABLE = join(ROOT, 'src/help/whatsNew/reel/shots.json');
const PUBLIC = join(ROOT, 'public');

/** One picture and one box for each step of every note that has a reel. Nothing is replaced until all are taken. */
export async function takeReelShots(studio: Studio): Promise<number> {
  const table: Record<string, Shot[]> = {};
  const pictures = new Map<string, Buffer>();
  for (const role of ['coach', 'client'] as const) {
    for (const note of notesWithPlace(role).filter(({ item }) => item.show)) {
      await studio(role, async (page) => {
        table[reelKey(note.version, role, note.item.title)] = await walk(page, role, note, pictures);
      });
    }
  }

  // Clears the whole folder, so pictures of notes that have lost their reel do not stay behind.
  await rm(join(PUBLIC, 'whats-new'), { recursive: true, force: true });
  for (const [src, picture] of pictures) {
    await mkdir(dirname(join(PUBLIC, src)), { recursive: true });
    await writeFile(join(PUBLIC, src), picture);
  }
  await writeFile(TABLE, JSON.stringify(table));
  if (!(await runProgram('biome', ['format', '--write', TABLE]))) throw new Error(`${TABLE} could not be formatted.`);
  return pictures.size;
}

async function walk(page: Page, role: NewsRole, note: PlacedNote, pictures: Map<string, Buffer>): Promise<Shot[]> {
  const { version, position, item } = note;
  await followNote(page, item.title);
  await tap(page, 'whats-new-spot-ok');

  const shots: Shot[] = [];
  const spots = tourSpots(item);
  for (const [index, spot] of spots.entries()) {
    const target = spotOn(page, spot);
    await target.waitFor();
    await settled(page);
    // Runs inside the page. In a window 800 high, an element ending at 690 stays put and one
    // ending at 710 is scrolled to the middle.
    await target.evaluate((element) => {
      // What is in sight anyway is shown under its screen's heading.
      if (element.getBoundingClientRect().bottom > innerHeight - 100) element.scrollIntoView({ block: 'center' });
    });
    await settled(page);
    const box = await target.boundingBox();
    if (!box) throw new Error(`«${item.title}»: ${spot} has left the screen.`);

    // The note's position counts from 0 and the step from 1: a coach's first note has
    // coach-0-1.jpg, then coach-0-2.jpg.
    const src = `/whats-new/${version}/${role}-${position}-${index + 1}.jpg`;
    // The css scale gives one picture pixel for each CSS pixel, so the box fits the picture
    // without conversion.
    pictures.set(src, await page.screenshot({ type: 'jpeg', quality: 60, scale: 'css' }));
    const [x = 0, y = 0, w = 0, h = 0] = [box.x, box.y, box.width, box.height].map(Math.round);
    shots.push({ src, box: { x, y, w, h } });
    // The click leads on to the next step's place, so it comes after the picture, and the last
    // spot is not clicked.
    if (index < spots.length - 1) await target.click();
  }
  return shots;
}
