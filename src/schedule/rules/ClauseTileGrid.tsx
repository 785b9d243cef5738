/*
 * Shows the clauses as tiles that are tapped to switch on or off, and that can be put in another
 * order once a long press or the button starts rearranging. The mode decides what a press means:
 * outside it the tiles carry the long-press handlers and a click toggles, inside it they carry the
 * drag handler and clicks are ignored. Order lives in `useClauseTileOrder`, while the on and off
 * state belongs to the parent's policy and changes only through `onToggle`. Fields for the enabled
 * clauses follow below the grid in tile order.
 */
import { type KeyboardEvent, type PointerEvent, type ReactNode, useEffect, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { clamp } from '@/core/arithmetic';
import type { Regulation } from '@/model/records/regulation';
import { type ClauseCode, isClauseEnabled } from '@/model/regulation/clauseCodes';
import { moveListItem } from '@/model/regulation/clauseEditing';
import type { RegulationClause } from '@/model/regulation/clauses';
import { type ClauseNumbers, clauseText } from '@/model/regulation/clauseTexts';
import { classNames } from '@/ui/classNames';
import { Button } from '@/ui/controls/Button';
import { Icon } from '@/ui/icons/Icon';
import { useClauseTileOrder } from './useClauseTileOrder';
import { useTileDrag } from './useTileDrag';
import './ClauseTileGrid.css';

const LONG_PRESS_MS = 450;
/**
 * How far a finger may stray from where it went down and still count as holding still.
 */
const LONG_PRESS_SLOP_PX = 8;
const VIBRATION_MS = 10;
/**
 * Steps in the flat list of tiles, so up and down jump three places, a row of three.
 */
const ARROW_STEPS: Readonly<Record<string, number>> = { ArrowLeft: -1, ArrowRight: 1, ArrowUp: -3, ArrowDown: 3 };

interface ClauseTileGridProps {
  readonly policy: ClauseNumbers & Pick<Regulation, 'enabledClauses'>;
  readonly onToggle: (code: ClauseCode, on: boolean) => void;
  /** The fields of an enabled clause; nothing for one without parameters. */
  readonly renderParams?: ((code: ClauseCode) => ReactNode) | undefined;
}

export function ClauseTileGrid({ policy, onToggle, renderParams }: ClauseTileGridProps) {
  const { order, setOrder, save } = useClauseTileOrder();
  const [rearranging, setRearranging] = useState(false);
  // Holds the clause alone; its on or off wording and its text are worked out from the current
  // policy at each render, so they follow later changes.
  const [explained, setExplained] = useState<RegulationClause | null>(null);
  const grid = useRef<HTMLDivElement>(null);
  // Starting to rearrange swaps these handlers for the drag handler on the next render, so the
  // press that started the mode does not drag; a new press is needed. Vibration is checked for
  // first because not every browser has it.
  const longPress = useLongPress(() => {
    setRearranging(true);
    if ('vibrate' in navigator) navigator.vibrate(VIBRATION_MS);
  });
  // `flushSync` puts the tiles in their new places before the next pointer event. The drag reads
  // its indices from the page, and they must match `order` when `moveListItem` uses them. Moves
  // change the state only; the order is stored once, when the tile is let go.
  const startDrag = useTileDrag(
    grid,
    (from, to) => flushSync(() => setOrder(moveListItem(order, from, to))),
    () => save(order),
  );
  const isOn = ({ code }: RegulationClause) => isClauseEnabled(policy, code);
  // Drops both the clauses that are off and those for which no fields come back, so an empty
  // result also means no heading.
  const withParams = order.filter(isOn).flatMap((clause) => {
    const fields = renderParams?.(clause.code);
    return fields ? { clause, fields } : [];
  });

  function tap(clause: RegulationClause) {
    // The click that ends a long press finds the grid rearranging already.
    if (rearranging) return;
    onToggle(clause.code, !isOn(clause));
    setExplained(clause);
  }

  function moveByKey(event: KeyboardEvent, from: number) {
    // Keys without a step give undefined and return early, which leaves Enter, Space and Tab to
    // the browser.
    const step = ARROW_STEPS[event.key];
    if (!rearranging || !step) return;
    event.preventDefault();
    // Clamped to the ends of the list: from index 1, ArrowUp asks for -2 and lands on 0. The
    // result is kept in a variable because `order` still holds the old list in this render when it
    // is saved.
    const moved = moveListItem(order, from, clamp(from + step, 0, order.length - 1));
    setOrder(moved);
    save(moved);
  }

  return (
    <div className="stack">
      <div className="row clause-grid__bar">
        <span className="grow small muted">
          {rearranging ? 'Тащите плитку на новое место' : 'Долгое нажатие — переставить'}
        </span>
        <Button variant="link" data-testid="clause-reorder-toggle" onClick={() => setRearranging(!rearranging)}>
          {rearranging ? 'Готово' : 'Переставить'}
        </Button>
      </div>
      <div
        ref={grid}
        className={classNames('clause-grid', rearranging && 'clause-grid--rearranging')}
        data-testid="clause-grid"
      >
        {order.map((clause, index) => (
          <button
            key={clause.code}
            type="button"
            className="clause-tile"
            title={clauseText(clause, policy)}
            aria-pressed={isOn(clause)}
            data-testid={`clause-tile-${clause.code}`}
            {...(rearranging ? { onPointerDown: startDrag } : longPress)}
            onClick={() => tap(clause)}
            onKeyDown={(event) => moveByKey(event, index)}
            onContextMenu={(event) => event.preventDefault()}
          >
            <span className="clause-tile__face">
              <Icon name={clause.icon} size={26} />
              <span className="visually-hidden">{clause.title}: </span>
              {clause.short}
              {isOn(clause) && <Icon name="check" size={18} className="clause-tile__check" />}
            </span>
          </button>
        ))}
      </div>
      {explained && !rearranging && (
        <p className="clause-grid__explain small" role="status" data-testid="clause-explain">
          <b>{explained.title}</b> — {isOn(explained) ? 'включено' : 'выключено'}. {clauseText(explained, policy)}
        </p>
      )}
      {withParams.length > 0 && <h3 className="clause-grid__heading">Параметры условий</h3>}
      {withParams.map(({ clause, fields }) => (
        <div key={clause.code} className="stack clause-params" data-testid={`clause-params-${clause.code}`}>
          <p className="row">
            <Icon name={clause.icon} size={20} />
            <b>{clause.title}</b>
          </p>
          {fields}
        </div>
      ))}
    </div>
  );
}

/**
 * Calls back once a pointer has been held nearly still for long enough. Lifting, leaving,
 * cancelling or straying too far stops the timer.
 */
function useLongPress(onLongPress: () => void) {
  const press = useRef<{ x: number; y: number; timer: ReturnType<typeof setTimeout> }>(undefined);
  const stop = () => clearTimeout(press.current?.timer);
  // Without this a press cut short by unmounting would still fire its callback.
  useEffect(() => () => clearTimeout(press.current?.timer), []);
  return {
    onPointerDown({ clientX, clientY }: PointerEvent) {
      // The ref holds a single timer, so an earlier one must be stopped before it is overwritten;
      // otherwise nothing could cancel it.
      stop();
      press.current = { x: clientX, y: clientY, timer: setTimeout(onLongPress, LONG_PRESS_MS) };
    },
    onPointerMove({ clientX, clientY }: PointerEvent) {
      const from = press.current;
      // Measured from the start of the press, not from the last event, so slow drifting adds up. A
      // shift of 6 by 6 px is about 8.5 and cancels; 5 by 6 is about 7.8 and does not.
      if (from && Math.hypot(clientX - from.x, clientY - from.y) > LONG_PRESS_SLOP_PX) stop();
    },
    onPointerUp: stop,
    onPointerCancel: stop,
    onPointerLeave: stop,
  };
}
