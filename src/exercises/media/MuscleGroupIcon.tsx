/*
 * Draws the icon of a muscle group. The group's name is looked up in a fixed table of SVG paths,
 * and a name without an entry gets a barbell. The paths share one 24 by 24 grid and one `path`
 * element, so a new glyph is just another entry drawn to that grid.
 */
import type { ExerciseSection } from '@/model/exercises/tables/exerciseTable';
import './MuscleGroupIcon.css';

/**
 * The type argument of `new Map` holds the keys to `ExerciseSection`, while the wider declared
 * type lets any text be looked up. A section left out here still compiles and shows the barbell.
 * Each value is a single path: a glyph of several strokes begins each with its own M.
 */
const MUSCLE_GROUP_GLYPHS: ReadonlyMap<string, string> = new Map<ExerciseSection, string>([
  ['Ноги', 'M6 3c4 0 8.5 2.5 10.5 6 .6 1.2.2 2.3-.4 3.5L13.5 18l4 1.8V21H10c0-3-.8-5 1.2-9C8.5 11.5 6.5 10.5 5 9'],
  [
    'Грудь',
    'M12 7v6M12 7C10 5.5 6 5.5 3 8l1.5 5c1.5 3 6.5 3 7.5 0 1 3 6 3 7.5 0L21 8c-3-2.5-7-2.5-9-1M7 18.5 7.5 21M17 18.5l-.5 2.5',
  ],
  [
    'Спина',
    'M9.5 3c0 2-3 2.5-6 4 .5 5 4 8 5 14h7c1-6 4.5-9 5-14-3-1.5-6-2-6-4M12 7v11M9.5 9c0 2-1 3-2.5 3M14.5 9c0 2 1 3 2.5 3',
  ],
  [
    'Плечи',
    'M12 3a2.5 2.5 0 1 0 0 5 2.5 2.5 0 0 0 0-5M8 11h8M8 11c-3.5-.5-5.5 2-5 6 3 0 5-2.5 5-6M16 11c3.5-.5 5.5 2 5 6-3 0-5-2.5-5-6M8 17v4M16 17v4',
  ],
  ['Бицепс', 'M21 18c-4 3-12 3-17 1.5C3 15 5 8 8 4l4-.5 1 3-3.5 1.5L9 15c2-4 9-5.5 12-1'],
  ['Трицепс', 'M4 21c0-3 1-6 1-9 0-3 0-6 2-8 4-1 9 1 13 4l-1.5 3-8-2.5c2.5 3.5 3 8 1.5 12.5M8.5 12.5c.7 1.5.7 3.5 0 5'],
  ['Кор', 'M5 3c2 6 2 11 0 18M19 3c-2 6-2 11 0 18M12 5v14M9.5 8h5M9.5 12h5M9.5 16h5'],
  ['Всё тело', 'M12 2.5a2 2 0 1 0 0 4 2 2 0 0 0 0-4M4 7l8 3 8-3M12 10v5l-4.5 6.5M12 15l4.5 6.5'],
  ['Кардио', 'M3.5 9C3.5 4 10 3 12 7c2-4 8.5-3 8.5 2M6.5 15.5 12 20.5l5.5-5M3 12.5h5l1.5-2.5 3 5.5 2-3H21'],
  ['Функциональные', 'M8 10.5 7 6c0-2 1.5-3 5-3s5 1 5 3l-1 4.5M8.5 21a6.5 6.5 0 1 1 7 0z'],
  [
    'Кроссфит',
    'M3 3h18M7 3v10M17 3v10M7 13a3.5 3.5 0 1 0 0 7 3.5 3.5 0 0 0 0-7M17 13a3.5 3.5 0 1 0 0 7 3.5 3.5 0 0 0 0-7',
  ],
  ['Растяжка', 'M11 5a2 2 0 1 0 0 4 2 2 0 0 0 0-4M4 20c0-4 2-7 5-8.5l9 3M4 20h16l1-3.5'],
  [
    'МФР',
    'M7 7c-2.2 0-4 2.2-4 5s1.8 5 4 5 4-2.2 4-5-1.8-5-4-5h10c2.2 0 4 2.2 4 5s-1.8 5-4 5H7M7 11.5v1M14.5 10c.5 1.3.5 2.7 0 4',
  ],
]);

/**
 * Drawn for an empty group too. Only outer spaces are forgiven in a name: ' Ноги ' finds its
 * glyph, but 'ноги' gets the barbell.
 */
const BARBELL_GLYPH = 'M7 6v12M4 9v6M17 6v12M20 9v6M7 12h10';

/** Without a size it follows the text around it. */
export function MuscleGroupIcon({ group, size }: { readonly group: string; readonly size?: number | undefined }) {
  // A size of 0 counts as none, so no inline width or height is set.
  return (
    <span className="muscle-picture" aria-hidden="true" style={size ? { width: size, height: size } : undefined}>
      <svg viewBox="0 0 24 24" aria-hidden="true">
        <path d={MUSCLE_GROUP_GLYPHS.get(group.trim()) ?? BARBELL_GLYPH} />
      </svg>
    </span>
  );
}
