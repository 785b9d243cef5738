/*
 * Lays out one exercise as a card: a head with name, count and actions, then a hint, the tiles of
 * its sets and a button to add one. A card that can be folded has a second, one-line form, and the
 * owner decides which of the two is drawn. Taps are passed up through callbacks, and the optional
 * parts appear when their data or callback is given. The one thing remembered here is whether the
 * toggle had the focus, so that it can move to the toggle of the other form.
 */
import { type ReactNode, useLayoutEffect, useRef } from 'react';
import { formatSetCount } from '@/model/workouts/sets/setTexts';
import { classNames } from '@/ui/classNames';
import { IconButton } from '@/ui/controls/IconButton';
import { Icon } from '@/ui/icons/Icon';
import { SetTile, type SetTileView } from './SetTile';
import './WorkoutExerciseCard.css';

interface CardHint {
  readonly tone: 'up' | 'down' | 'keep';
  readonly text: string;
}

interface CardCollapse {
  /**
   * Set by the owner: the toggle just calls `onToggle`, and the form changes when this value does.
   */
  readonly collapsed: boolean;
  /**
   * Shown on the folded card; the open one shows the `count` of the card itself.
   */
  readonly count: string;
  readonly hasNote?: boolean | undefined;
  /**
   * Blocks folding alone: the button that opens a folded card doesn't look at it.
   */
  readonly disabled?: boolean | undefined;
  readonly onToggle: () => void;
}

interface WorkoutExerciseCardProps {
  readonly name: string;
  readonly tiles: readonly SetTileView[];
  readonly hint?: CardHint | null | undefined;
  /**
   * Without it the card gets no state class. The check mark for `done` stands inside the count, so
   * hiding the count hides it too.
   */
  readonly state?: 'done' | 'current' | 'next' | undefined;
  /** The number of tiles when not given; an empty text hides it. */
  readonly count?: string | undefined;
  readonly aboveTiles?: ReactNode;
  /** In the head, before the menu. */
  readonly actions?: ReactNode;
  /**
   * Gets the index of the tile from 0. Read-only tiles don't call it.
   */
  readonly onTileClick?: ((index: number) => void) | undefined;
  /**
   * Has no effect on a cardio card, which doesn't show the button.
   */
  readonly onAddSet?: (() => void) | undefined;
  readonly onMenu?: (() => void) | undefined;
  /** Done with two dumbbells. */
  readonly paired?: boolean | undefined;
  /** The exercise is a cardio exercise. Its tiles can't tell: a plank has timed sets too. */
  readonly cardio: boolean;
  readonly collapse?: CardCollapse | null | undefined;
}

/** One exercise with its sets as tiles. What a tile means and what a tap does is the caller's. */
export function WorkoutExerciseCard(props: WorkoutExerciseCardProps) {
  // The default applies to undefined alone, so an empty text from the caller stays empty and hides
  // the count.
  const { name, tiles, hint, state, count = formatSetCount(tiles.length), onAddSet, onMenu, cardio, collapse } = props;
  // Called before the early return below, so that both forms share one hook and its memory
  // outlives the switch between them.
  const toggle = useToggleKeepingFocus(collapse);

  // The folded form is a single button, so the menu, the actions, the hint and the tiles are out
  // of reach until it is opened.
  if (collapse?.collapsed) {
    const label = `Раскрыть упражнение: ${name}, выполнено ${collapse.count}${collapse.hasNote ? ', есть заметка' : ''}`;
    return (
      <article className="wt-card wt-card--done wt-card--collapsed" data-testid="wt-exercise-card">
        <button {...toggle} type="button" aria-label={label} aria-expanded={false} data-testid="wt-exercise-expand">
          <Icon name="check" size={20} className="wt-card__check" />
          <b className="grow truncate" title={name}>
            {name}
          </b>
          {collapse.hasNote && <Icon name="pin" size={16} />}
          <span className="wt-card__count" data-testid="wt-set-count">
            {collapse.count}
          </span>
          <Icon name="chevron" size={16} />
        </button>
      </article>
    );
  }

  return (
    <article className={classNames('wt-card', state && `wt-card--${state}`)} data-testid="wt-exercise-card">
      <div className="wt-card__head">
        <h2 className="wt-card__name">{name}</h2>
        {count && (
          <span className="wt-card__count" data-testid="wt-set-count">
            {state === 'done' && <Icon name="check" size={16} className="wt-card__check" />}
            {count}
          </span>
        )}
        {props.actions}
        {onMenu && (
          <IconButton aria-label={`Действия: ${name}`} data-testid="wt-exercise-menu" onClick={() => onMenu()}>
            <Icon name="more" size={20} />
          </IconButton>
        )}
      </div>
      {hint && (
        <p className={`wt-card__hint wt-card__hint--${hint.tone}`} data-testid="wt-start-hint">
          {hint.text}
        </p>
      )}
      {props.aboveTiles}
      <div className="wt-tiles">
        {tiles.map((tile, index) => (
          <SetTile
            key={index}
            tile={tile}
            index={index}
            paired={props.paired ?? false}
            onCardioCard={cardio}
            onClick={props.onTileClick}
          />
        ))}
        {onAddSet && !cardio && (
          <button
            type="button"
            className="wt-tiles__add"
            aria-label={`Добавить подход: ${name}`}
            data-testid="wt-add-set"
            data-quick-taps
            onClick={() => onAddSet()}
          >
            <Icon name="plus" size={20} />
          </button>
        )}
      </div>
      {collapse && (
        <button
          {...toggle}
          type="button"
          className="wt-card__fold"
          aria-label={`Свернуть упражнение: ${name}`}
          aria-expanded
          disabled={collapse.disabled}
          data-testid="wt-exercise-collapse"
        >
          Свернуть упражнение
          <Icon name="chevron" size={16} />
        </button>
      )}
    </article>
  );
}

/** The folded and the open card each have a toggle of their own: the focus goes from one to the other. */
function useToggleKeepingFocus(collapse: CardCollapse | null | undefined) {
  // Given to both toggles, of which one is drawn at a time: after a switch it points to the new
  // button.
  const ref = useRef<HTMLButtonElement>(null);
  const hadFocus = useRef(false);
  // Runs after each redraw, without a dependency list, and does nothing unless a click has set the
  // flag. By then the new button is in the document, and the focus moves before the browser
  // paints. Clearing the flag keeps later redraws from pulling the focus back, and preventScroll
  // keeps the page from jumping.
  useLayoutEffect(() => {
    if (hadFocus.current) ref.current?.focus({ preventScroll: true });
    hadFocus.current = false;
  });
  function onClick() {
    // Has to be read before the owner is told, because the switch removes the button and its focus
    // with it. Where a tap doesn't focus a button, the flag stays false and the focus is left
    // alone.
    hadFocus.current = document.activeElement === ref.current;
    collapse?.onToggle();
  }
  return { ref, onClick };
}
