/*
 * Holds the colour schemes of the working hours and finds one by its stored id. A palette answers
 * colorsOf with CSS custom properties, which the grid and the day panel spread into their style.
 * Most schemes use one sky for the whole week; the one of weekday colours mixes a sky from the hue
 * of the day.
 */
import { WEEKDAY_CHOICES } from '@/model/schedule/recurrence';

export const WORKING_HOURS_PALETTE_KEY = 'kestrova:working-hours-palette:v1';

/** The colours of one day: a sky that runs over its 24 hours, the two handles and the breaks. */
export interface DayColors {
  /**
   * The property names are the contract with the stylesheets, so a rename has to be made on both
   * sides.
   */
  readonly '--hours-sky': string;
  readonly '--hours-start': string;
  readonly '--hours-end': string;
  readonly '--hours-break': string;
}

export interface WorkingHoursPalette {
  readonly id: string;
  readonly name: string;
  readonly swatch: string;
  colorsOf(weekday: number): DayColors;
}

/** Sunday first. */
const WEEKDAY_HUES = ['#ff6fc8', '#ff6b6b', '#ffb547', '#b5e655', '#2fd3b0', '#4fb3ff', '#9b7bff'] as const;

const WEEKDAY_PALETTE: WorkingHoursPalette = {
  id: 'days',
  name: 'Цвета дней',
  swatch: gradient(WEEKDAY_CHOICES.map(({ value }) => WEEKDAY_HUES[value]).join(', ')),
  // Shades one hue from dark at both midnights to light at noon. A number outside 0 to 6 falls
  // back to the Sunday hue.
  colorsOf(weekday) {
    const hue = WEEKDAY_HUES[weekday] ?? WEEKDAY_HUES[0];
    const night = `color-mix(in srgb, ${hue} 45%, #0a0f1d)`;
    const noon = `color-mix(in srgb, ${hue} 55%, white)`;
    return dayColors(`${night} 0%, ${hue} 35%, ${noon} 50%, ${hue} 65%, ${night} 100%`, hue, hue, '#ff5d8f');
  },
};

/**
 * The first entry is the default. The ids end up in browser storage, so a renamed id sends those
 * who chose it back to that default.
 */
export const WORKING_HOURS_PALETTES = [
  oneSky('sky', 'Небо', '#6d4df2 0%, #8b5cf6 18%, #ffc35a 28%, #4fd1ff 50%, #ff7a59 76%, #c04fd8 88%, #6d4df2 100%', [
    '#ffc35a',
    '#6d4df2',
    '#ff5d8f',
  ]),
  oneSky('neon', 'Неон', '#7c3aed 0%, #22d3ee 30%, #a3e635 50%, #f472b6 72%, #7c3aed 100%', [
    '#22d3ee',
    '#f472b6',
    '#facc15',
  ]),
  oneSky(
    'sunset',
    'Закат',
    '#4c1d95 0%, #be185d 22%, #f97316 38%, #fde047 50%, #f97316 62%, #be185d 78%, #4c1d95 100%',
    ['#fde047', '#be185d', '#38bdf8'],
  ),
  oneSky(
    'ocean',
    'Океан',
    '#0b1e5b 0%, #1d4ed8 25%, #06b6d4 42%, #5eead4 50%, #06b6d4 58%, #1d4ed8 75%, #0b1e5b 100%',
    ['#5eead4', '#1d4ed8', '#fb7185'],
  ),
  oneSky(
    'aurora',
    'Северное сияние',
    '#312e81 0%, #064e3b 18%, #10b981 35%, #a3e635 50%, #22d3ee 66%, #8b5cf6 84%, #312e81 100%',
    ['#a3e635', '#8b5cf6', '#fb923c'],
  ),
  WEEKDAY_PALETTE,
  oneSky('app', 'Как в приложении', '#1e3a8a 0%, #4f7cff 35%, #93b4ff 50%, #4f7cff 65%, #1e3a8a 100%', [
    '#93b4ff',
    '#4f7cff',
    '#ff5d8f',
  ]),
] as const;

/**
 * Takes null, when nothing is stored, and unknown ids alike.
 */
export function paletteById(id: string | null): WorkingHoursPalette {
  return WORKING_HOURS_PALETTES.find((palette) => palette.id === id) ?? WORKING_HOURS_PALETTES[0];
}

function oneSky(
  id: string,
  name: string,
  stops: string,
  marks: readonly [start: string, end: string, pause: string],
): WorkingHoursPalette {
  // Built once and shared, so all weekdays get the same object.
  const colors = dayColors(stops, ...marks);
  return { id, name, swatch: colors['--hours-sky'], colorsOf: () => colors };
}

function dayColors(stops: string, start: string, end: string, pause: string): DayColors {
  return { '--hours-sky': gradient(stops), '--hours-start': start, '--hours-end': end, '--hours-break': pause };
}

/**
 * Runs left to right like the hours: 25% is 06:00, 50% is noon.
 */
function gradient(stops: string): string {
  return `linear-gradient(90deg, ${stops})`;
}
