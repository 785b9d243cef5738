/*
 * Draws one sheet of the built-in exercises as cards, in the view and theme that the address
 * names. The page holds no state: each render works out the view, theme, sheet and selection from
 * the query string, and the navigation consists of plain links that carry a changed query. The
 * chosen view supplies both the card component and the number of exercises on a sheet.
 */
import { useLayoutEffect } from 'react';
import { ExerciseAnimation } from '@/animation/ExerciseAnimation';
import { ExerciseAnimationNotes } from '@/animation/ExerciseAnimationNotes';
import { ExerciseIllustration } from '@/illustrations/ExerciseIllustration';
import { BUILTIN_EXERCISES } from '@/model/exercises/builtinExercises';
import type { Exercise } from '@/model/records/exercise';
import { applyTheme, THEME_IDS } from '@/ui/theme/themes';
import { ShotStills } from './ShotStills';
import './GalleryPage.css';

const VIEWS = {
  drawings: { label: 'Рисунки', perSheet: 32, Card: DrawingCard },
  poses: { label: 'Позы', perSheet: 18, Card: ({ id }: Exercise) => <ShotStills exerciseId={id} overviewOnly /> },
  shots: { label: 'Кадры', perSheet: 6, Card: ({ id }: Exercise) => <ShotStills exerciseId={id} /> },
  player: { label: 'Плеер', perSheet: 6, Card: PlayerCard },
};

/** All that is chosen is in the address: ?view=shots&sheet=3&theme=soft-mint, or &only=bi-squat,bi-rdl. */
export function GalleryPage() {
  const query = new URLSearchParams(location.search);
  // A missing or unknown view falls back to the drawings, as an unknown theme does to the first
  // one.
  const [view, { perSheet, Card }] = Object.entries(VIEWS).find(([id]) => id === query.get('view')) ?? [
    'drawings',
    VIEWS.drawings,
  ];
  const theme = THEME_IDS.find((id) => id === query.get('theme')) ?? THEME_IDS[0];
  // A missing, zero or non-numeric sheet becomes 1.
  const sheet = Number(query.get('sheet')) || 1;
  const only = query.get('only')?.split(',');
  // A list of ids switches paging off, and the exercises keep their built-in order, not that of
  // the address. Otherwise sheet 3 with 6 per sheet is slice(12, 18), the 13th to the 18th
  // exercise.
  const exercises = only
    ? BUILTIN_EXERCISES.filter(({ id }) => only.includes(id))
    : BUILTIN_EXERCISES.slice((sheet - 1) * perSheet, sheet * perSheet);
  const sheets = Array.from({ length: Math.ceil(BUILTIN_EXERCISES.length / perSheet) }, (_, index) => index + 1);

  // A layout effect runs before the browser paints, so the sheet isn't seen in another theme
  // first.
  useLayoutEffect(() => applyTheme(theme), [theme]);

  // The change is spread last and overrides the current values. The list of ids isn't carried
  // over, so following a link returns to the paged sheets.
  const link = (label: string, isCurrent: boolean, change: Record<string, string>) => (
    <a
      key={label}
      href={`?${new URLSearchParams({ view, theme, sheet: String(sheet), ...change })}`}
      aria-current={isCurrent}
    >
      {label}
    </a>
  );
  return (
    <main className="gallery">
      <nav>
        {Object.entries(VIEWS).map(([id, { label }]) => link(label, id === view, { view: id, sheet: '1' }))}
        {THEME_IDS.map((id) => link(id, id === theme, { theme: id }))}
        {sheets.map((number) => link(String(number), number === sheet, { sheet: String(number) }))}
      </nav>
      <div className={`gallery__sheet gallery__sheet--${view}`}>
        {exercises.map((exercise) => (
          <section key={exercise.id}>
            <h2>
              {exercise.name} <small>{exercise.id}</small>
            </h2>
            <Card {...exercise} />
          </section>
        ))}
      </div>
    </main>
  );
}

function DrawingCard({ id }: Exercise) {
  return (
    <div className="gallery__drawing">
      <ExerciseIllustration exerciseId={id} size={176} />
      <ExerciseIllustration exerciseId={id} size={60} />
    </div>
  );
}

function PlayerCard({ id }: Exercise) {
  return (
    <>
      <ExerciseAnimation exerciseId={id} />
      <ExerciseAnimationNotes exerciseId={id} />
    </>
  );
}
