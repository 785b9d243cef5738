// The outlines of a standing woman and man on a sheet of 600 by 800. Each point is its distance from the figure's
// middle and its height; a point written twice is a corner. The girths agree with `MEASUREMENT_GUIDE_MARKS`.

export interface Build {
  readonly middle: number;
  /** One half, from the neck round the arm and the leg to the crotch. */
  readonly front: string;
  /** The whole profile, facing right, from the throat down the front and up the back. */
  readonly side: string;
  readonly sideArm: string;
  /** From the hem of the top or the waistband of the shorts down. */
  readonly shorts: { readonly top: number; readonly bottom: number; readonly halfWidth: number };
}

export const WOMAN: Build = {
  middle: 301.5,
  front: `0,120 15,120 15,152 22,166 52,176 72,186 82,210 89.5,250 93,298 97,330 96,352 96,392 102,416 103,440 96,458
    88,448 85,428 81,432 80,414 82,392 71,352 67,306 63,250 55,218 55,218 52,226 47,256 35,298 39.5,324 56,360 68,396
    65,428 58,458 49,510 45,545 51,600 44,650 34,700 36,720 44,744 36,752 16,751 14,730 16,700 13,650 11,600 12,548
    8,510 3,458 0,424 0,424`,
  side: `16,120 14,150 20,176 36,202 48,226 40,248 31,262 28,298 32,330 31,372 34,420 31,470 22,530 16,560 10,620 4,690
    14,722 50,740 52,751 -18,752 -26,742 -20,704 -25,660 -35,600 -25,545 -30,490 -38,442 -55,408 -54,376 -36,334 -26,298
    -32,256 -38,214 -31,180 -17,156 -14,120`,
  sideArm: `-8,180 9,192 11,226 7,296 15,340 18,396 25,420 23,448 13,456 6,436 4,398 -10,346 -18,300 -23,240 -24,196`,
  shorts: { top: 342, bottom: 440, halfWidth: 72 },
};

export const MAN: Build = {
  middle: 300,
  front: `0,116 22,116 22,146 30,160 60,171 83,181 96,208 101,250 104,296 110,324 109,346 106,394 113,420 114,446 106,464
    97,454 94,432 89,436 88,416 90,394 79,346 73,302 66,252 64,226 64,226 62,232 56,264 50,296 54,320 60,352 66,390
    71,440 68.5,490 64,535 69,585 66,635 58,698 61,720 72,744 63,752 39,751 36,730 38,698 31,640 24,585 24,540
    12.5,490 5,448 0,424 0,424`,
  side: `22,116 20,148 28,174 45,204 49,232 41,258 38,298 39,330 36,372 39,420 37,474 27,532 21,562 15,620 8,690 19,722
    58,740 60,751 -20,752 -28,742 -22,704 -28,655 -40,590 -28,540 -34,490 -39,442 -52,408 -51,374 -38,334 -33,298
    -41,256 -47,212 -39,176 -22,152 -19,116`,
  sideArm: `-8,174 14,188 16,222 15,258 9,298 20,338 20,398 28,424 26,452 14,462 6,440 3,400 -14,346 -23,300 -31,244 -30,192`,
  shorts: { top: 344, bottom: 462, halfWidth: 76 },
};

type Point = readonly [number, number];

export function pointsOf(outline: string): Point[] {
  return outline.split(/\s+/).map((pair) => {
    const [x = 0, y = 0] = pair.split(',').map(Number);
    return [x, y];
  });
}

export function mirrored(half: readonly Point[]): Point[] {
  return [...half, ...half.toReversed().map(([x, y]): Point => [-x, y])];
}

/** A closed Catmull-Rom curve through the points. */
export function smoothOutline(points: readonly Point[]): string {
  const at = (index: number): Point => points.at(index % points.length) ?? [0, 0];
  const control = (from: number, towards: number, away: number) =>
    ([0, 1] as const).map((axis) => (at(from)[axis] + (at(towards)[axis] - at(away)[axis]) / 6).toFixed(1));
  const curves = points.map((point, i) =>
    String(point) === String(at(i + 1)) ? '' : `C${control(i, i + 1, i - 1)} ${control(i + 1, i, i + 2)} ${at(i + 1)}`,
  );
  return `M${at(0)}${curves.join('')}Z`;
}
