/*
 * Draws an on-screen number pad and decides for which field it is shown. A field that takes the
 * focus hands its key handler to the host function from the context, and hands over null when it
 * loses the focus. The host turns this into the props of the pad, including the neighbouring
 * fields to jump to. The field must keep the focus while keys are tapped, since losing it is what
 * hides the pad.
 */
import { createContext, type RefObject, type SyntheticEvent, useCallback, useEffect, useRef, useState } from 'react';
import { classNames } from '@/ui/classNames';
import type { KeypadKey } from './stepperRules';
import './SetKeypad.css';

/** Long enough for the focus to arrive at the next field. */
const HIDE_DELAY_MS = 150;

const KEYS = ['1', '2', '3', 'back', '4', '5', '6', ',', '7', '8', '9', '0'];
const KEY_NAMES: Readonly<Record<KeypadKey, string>> = { back: 'Стереть', ',': 'Запятая' };

interface KeypadTarget {
  readonly press: (key: KeypadKey) => void;
  /**
   * False disables the comma key.
   */
  readonly decimal: boolean;
}

/** Where it is provided, the steppers use the console's keypad in place of the system keyboard. */
export const KeypadHostContext = createContext<((target: KeypadTarget | null) => void) | null>(null);

interface SetKeypadProps {
  readonly decimal: boolean;
  readonly next: HTMLElement | undefined;
  readonly prev: HTMLElement | undefined;
  readonly onKey: (key: KeypadKey) => void;
  readonly onDone: () => void;
}

/** `keypad` is what to show for the field that has the focus inside the container, if one has. */
export function useKeypadHost(container: RefObject<HTMLElement | null>) {
  const [keypad, setKeypad] = useState<SetKeypadProps | null>(null);
  const hiding = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(hiding.current), []);

  const host = useCallback(
    (target: KeypadTarget | null) => {
      clearTimeout(hiding.current);
      if (!target) {
        // The null is passed on to setKeypad when the time is up. A jump between fields blurs the
        // old one first, and the focus of the new one cancels this timer, so the pad stays in
        // place instead of vanishing for a moment.
        hiding.current = setTimeout(setKeypad, HIDE_DELAY_MS, null);
        return;
      }
      const fields = [...(container.current?.querySelectorAll<HTMLElement>('[data-keypad]') ?? [])];
      // Has to run while the field is focused. With no match the place is -1: `next` is then the
      // first field, and `prev` and `onDone` lead nowhere.
      const place = fields.findIndex((field) => field.matches(':focus'));
      setKeypad({
        decimal: target.decimal,
        next: fields[place + 1],
        prev: fields[place - 1],
        onKey: target.press,
        // The blur makes the field report null, which hides the pad after the delay.
        onDone: () => fields[place]?.blur(),
      });
    },
    [container],
  );
  return { host, keypad };
}

export function SetKeypad({ decimal, next, prev, onKey, onDone }: SetKeypadProps) {
  // The way back is offered on the last field alone: with two fields, the first jumps to the
  // second and the second to the first.
  const jump = next ?? prev;
  // Drops the unit: «Одна гантель, кг» becomes «Одна гантель».
  const jumpName = jump?.getAttribute('aria-label')?.split(',')[0];
  return (
    <div className="wt-keypad" data-testid="wt-keypad" data-quick-taps>
      {KEYS.map((key) => (
        <button
          key={key}
          {...KEEPS_FOCUS}
          type="button"
          className="wt-key"
          data-testid={`wt-key-${key === ',' ? 'comma' : key}`}
          aria-label={KEY_NAMES[key]}
          disabled={key === ',' && !decimal}
          onClick={() => onKey(key)}
        >
          {key === 'back' ? '⌫' : key}
        </button>
      ))}
      <button
        {...KEEPS_FOCUS}
        type="button"
        className={classNames('wt-key wt-key--word', !jump && 'wt-key--alone')}
        data-testid="wt-key-done"
        onClick={onDone}
      >
        Скрыть
      </button>
      {jump && (
        <button
          {...KEEPS_FOCUS}
          type="button"
          className="wt-key wt-key--word wt-key--jump"
          data-testid={next ? 'wt-key-next' : 'wt-key-prev'}
          onClick={() => jump.focus()}
        >
          {next ? `${jumpName} →` : `← ${jumpName}`}
        </button>
      )}
    </div>
  );
}

const preventDefault = (event: SyntheticEvent) => event.preventDefault();
/**
 * Cancelling the press keeps the browser from moving the focus to the key, which would blur the
 * field and end its edit. The click still arrives.
 */
const KEEPS_FOCUS = { tabIndex: -1, onPointerDown: preventDefault, onMouseDown: preventDefault };
