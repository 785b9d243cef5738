/*
 * Edits one value with a minus button, a plus button and a field to type in, using the rules for
 * format, parse and step that the caller supplies. The value itself stays with the caller; the
 * text being typed is kept here from focus to blur. Keys from the on-screen pad, from a physical
 * keyboard and from the system keyboard all end in the same function, which parses the text and
 * reports the result. Pressing a button blurs the field first, so that a typed text doesn't go on
 * covering the stepped value.
 */
import { type KeyboardEvent, useContext, useRef, useState } from 'react';
import { useStableCallback } from '@/core/useStableCallback';
import { classNames } from '@/ui/classNames';
import { Icon } from '@/ui/icons/Icon';
import { KeypadHostContext } from './SetKeypad';
import { type KeypadKey, type StepperRules, textAfterKey } from './stepperRules';
import { useHoldRepeat } from './useHoldRepeat';
import './Stepper.css';

export interface StepperTestIds {
  readonly minus: string;
  readonly value: string;
  readonly plus: string;
}

export interface StepperProps<Value> {
  /** Also the name of the field. */
  readonly label: string;
  /** Without the label. */
  readonly compact?: boolean | undefined;
  readonly value: Value;
  /** Takes a function of the current value, so that no step of a held button is lost between two redraws. */
  readonly onChange: (update: (current: Value) => Value) => void;
  readonly testIds: StepperTestIds;
}

export function Stepper<Value>(props: StepperProps<Value> & StepperRules<Value>) {
  const { label, compact, value, onChange, testIds, format, parse, step, inputMode, maxLength } = props;
  // Null without a provider: the field then accepts input itself and brings up the system
  // keyboard.
  const keypadHost = useContext(KeypadHostContext);
  const field = useRef<HTMLInputElement>(null);
  // Typing starts from an empty text, and an unusable text brings back the value that the field had.
  const [edit, setEdit] = useState<{ text: string; before: Value } | null>(null);
  const minus = useHoldRepeat(() => onChange((current) => step(current, -1)));
  const plus = useHoldRepeat(() => onChange((current) => step(current, 1)));
  const decimal = inputMode === 'decimal';

  function type(text: string | null) {
    // Without the focus there is no edit to change, and a null text means that the key has no
    // effect.
    if (!edit || text === null) return;
    setEdit({ ...edit, text });
    const typed = parse(text);
    // `before` stays the same through the whole edit, so an unusable text restores the value from
    // the moment of focus, not the last one that could be parsed. From 80, typing 9 reports 9, and
    // a text that parses to null reports 80 again.
    onChange(() => (typed === null ? edit.before : typed));
  }
  // The pad holds on to the function it got on focus, when there was no edit yet. A plain closure
  // would go on seeing that state and ignore each key.
  const press = useStableCallback((key: KeypadKey) => type(textAfterKey(edit?.text ?? '', key, decimal, maxLength)));

  function onKeyDown(event: KeyboardEvent) {
    if (event.key === 'Enter') field.current?.blur();
    // With the pad in use the field is read-only, so physical keys have to be fed in by hand. Keys
    // that the pad doesn't have, such as Tab, keep their usual effect.
    const key = keypadHost && keypadKeyOf(event.key);
    if (!key) return;
    event.preventDefault();
    press(key);
  }

  // With the pad, a field that was just entered goes on showing its value, styled as fresh, until
  // the first key replaces it: 80 stays visible, then 9 gives «9», not «809». Without the pad the
  // field is emptied and the old value becomes the placeholder.
  const fresh = keypadHost !== null && edit?.text === '';
  const text = edit && !fresh ? edit.text : format(value);
  const placeholder = (edit && format(edit.before)) || '—';
  return (
    <div
      className={classNames('wt-stepper', compact && 'wt-stepper--compact')}
      data-quick-taps
      onPointerDown={({ target }) => target !== field.current && field.current?.blur()}
    >
      <button type="button" className="wt-stepper__btn" aria-label={props.less} data-testid={testIds.minus} {...minus}>
        <Icon name="minus" size={compact ? 20 : 24} />
      </button>
      <input
        ref={field}
        className={classNames('wt-stepper-value', fresh && 'wt-stepper-value--fresh')}
        style={{ '--length': (text || placeholder).length }}
        aria-label={label}
        data-testid={testIds.value}
        data-keypad={keypadHost ? '' : undefined}
        inputMode={keypadHost ? 'none' : inputMode}
        readOnly={keypadHost !== null}
        maxLength={maxLength}
        autoComplete="off"
        enterKeyHint="done"
        value={text}
        placeholder={placeholder}
        onChange={(event) => type(event.target.value)}
        onKeyDown={onKeyDown}
        onFocus={() => {
          setEdit({ text: '', before: value });
          keypadHost?.({ press, decimal });
        }}
        onBlur={() => {
          // Shows the formatted value again in place of the text as it was typed.
          setEdit(null);
          keypadHost?.(null);
        }}
      />
      <button type="button" className="wt-stepper__btn" aria-label={props.more} data-testid={testIds.plus} {...plus}>
        <Icon name="plus" size={compact ? 20 : 24} />
      </button>
      {!compact && <span className="wt-stepper__label">{label}</span>}
    </div>
  );
}

function keypadKeyOf(physicalKey: string): KeypadKey | null {
  if (physicalKey === 'Backspace') return 'back';
  if (physicalKey === ',' || physicalKey === '.') return ',';
  // The pattern takes exactly one digit, so that a key named F1 doesn't count as a 1.
  return /^\d$/.test(physicalKey) ? physicalKey : null;
}
