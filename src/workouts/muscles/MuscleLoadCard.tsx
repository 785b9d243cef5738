/*
 * Draws the summary card of muscle load, and supplies the level names, colours, figures and tags
 * for other views of the same load. Everything is derived from the props, with no state. A muscle
 * has the level primary or secondary, or else counts as idle, which is a level for display only
 * and isn't part of LoadLevel.
 */
import { MuscleFigurePair } from '@/exercises/muscles/MuscleFigure';
import { LOAD_LEVEL_TINTS } from '@/exercises/muscles/tintFigure';
import type { ExerciseMuscles } from '@/model/exercises/exerciseMuscles';
import type { LoadLevel, MuscleLoad } from '@/model/exercises/muscleLoad';
import { muscleName } from '@/model/exercises/tables/muscleTable';
import { Button } from '@/ui/controls/Button';
import { Icon } from '@/ui/icons/Icon';
import './MuscleLoadCard.css';

const MOST_TAGS = 4;

export type ShownLevel = LoadLevel | 'idle';

export const LEVEL_TITLES = { primary: 'Основные', secondary: 'Второстепенные', idle: 'Без нагрузки' } as const;
/**
 * The figure tints have no entry for idle, so its dot and bar get their colour here.
 */
export const LEVEL_COLOURS = { ...LOAD_LEVEL_TINTS, idle: 'var(--color-text-dimmed)' } as const;
/**
 * Sets the order of the legend.
 */
export const SHOWN_LEVELS = ['primary', 'secondary', 'idle'] as const;

interface MuscleLoadCardProps {
  readonly load: MuscleLoad;
  /**
   * Null, or an empty text, leaves the note out.
   */
  readonly hint: string | null;
  readonly onMore: () => void;
}

export function MuscleLoadCard({ load, hint, onMore }: MuscleLoadCardProps) {
  return (
    <section className="card ml-card" data-testid="ml-card">
      <LoadFigures load={load} />
      <div className="ml-card__text">
        <h2>Нагрузка на мышцы</h2>
        <ul className="ml-legend">
          {SHOWN_LEVELS.map((level) => (
            <li key={level}>
              <LevelDot level={level} />
              {LEVEL_TITLES[level]}
            </li>
          ))}
        </ul>
        <Button variant="link" data-testid="ml-more" onClick={onMore}>
          Подробнее
          <Icon name="chevron" size={16} />
        </Button>
      </div>
      {hint && (
        <p className="ml-card__hint" role="note" data-testid="ml-hint">
          <Icon name="warning" size={16} />
          {hint}
        </p>
      )}
    </section>
  );
}

/** The front and the back, as wide as they are given room. */
export function LoadFigures({ load }: { readonly load: MuscleLoad }) {
  // A muscle that is absent from `load` gets no level, rather than «idle».
  return <MuscleFigurePair className="ml-figures" levelOf={(muscle) => load.get(muscle)?.level} />;
}

export function LevelDot({ level }: { readonly level: ShownLevel }) {
  return <span className="ml-dot" style={{ background: LEVEL_COLOURS[level] }} />;
}

export function MuscleLoadTags({ muscles }: { readonly muscles: ExerciseMuscles }) {
  // Primary muscles come first, so the cut to MOST_TAGS drops secondary ones before them: three of
  // each give three primary tags and one secondary.
  const tags = (['primary', 'secondary'] as const).flatMap((level) => muscles[level].map((id) => ({ id, level })));
  // Without muscles there is no empty list left in the page.
  if (tags.length === 0) return null;
  return (
    <ul className="ml-tags" data-testid="ml-tags">
      {tags.slice(0, MOST_TAGS).map(({ id, level }) => (
        <li key={id} data-level={level}>
          <LevelDot level={level} />
          {muscleName(id)}
        </li>
      ))}
    </ul>
  );
}
