/*
 * Records a spoken set for as long as a button is held, and shows beside it what is going on.
 * Pointer and keyboard both come down to press and release, and useHoldToTalk turns those into one
 * state that decides the look of the button and the message. A heard phrase is shown with a way to
 * undo it; the other states share one plain status line.
 */
import type { KeyboardEvent } from 'react';
import { classNames } from '@/ui/classNames';
import { Button } from '@/ui/controls/Button';
import { IconButton } from '@/ui/controls/IconButton';
import { Icon } from '@/ui/icons/Icon';
import { canRecordVoice } from '@/workouts/voice/voiceRecorder';
import { type HoldToTalkOptions, type TalkState, useHoldToTalk } from './useHoldToTalk';
import './VoiceSetButton.css';

/** Stands in the panel's row of buttons. What it has to say floats above the panel, so that nothing moves. */
export function VoiceSetButton(props: HoldToTalkOptions) {
  // The hook sits in an inner component because it can't be called conditionally: where recording
  // isn't possible, it doesn't run at all.
  return canRecordVoice() ? <HoldToTalk {...props} /> : null;
}

function HoldToTalk(props: HoldToTalkOptions) {
  // One hold can end in more than one release, such as a pointer up and a later blur, and a blur
  // can come without a press. The hook has to cope with both.
  const { state, press, release, undo } = useHoldToTalk(props);
  // A key held down goes on sending keydown events; the repeats are dropped so that one hold is
  // one press.
  const isHoldKey = ({ key, repeat }: KeyboardEvent) => !repeat && (key === ' ' || key === 'Enter');
  return (
    <>
      <IconButton
        size="lg"
        className="wt-voice__mic"
        data-testid="wt-voice-mic"
        aria-label="Держите и скажите вес и повторы"
        aria-pressed={state.kind === 'recording'}
        disabled={state.kind === 'busy'}
        onPointerDown={(event) => {
          // With the pointer captured, its release arrives here even when the finger has slid off
          // the button; otherwise the recording could miss its end.
          event.currentTarget.setPointerCapture(event.pointerId);
          press();
        }}
        onPointerUp={release}
        onPointerCancel={release}
        onKeyDown={(event) => isHoldKey(event) && press()}
        onKeyUp={(event) => isHoldKey(event) && release()}
        onBlur={release}
        onContextMenu={(event) => event.preventDefault()}
      >
        <Icon name="voice" />
      </IconButton>
      {state.kind === 'heard' ? (
        <div className="wt-voice wt-voice--heard" role="status" data-testid="wt-voice-heard">
          <Icon name="check" size={20} />
          <p className="grow">
            <b>«{state.text}»</b>
            <small data-testid="wt-voice-label">Записал: {state.label}</small>
          </p>
          <Button variant="ghost" size="sm" data-testid="wt-voice-undo" onClick={undo}>
            Отменить
          </Button>
        </div>
      ) : (
        <TalkStatus state={state} />
      )}
    </>
  );
}

/**
 * When idle the line is hidden from sight but stays in the document, so a screen reader can still
 * find the instruction.
 */
function TalkStatus({ state }: { readonly state: Exclude<TalkState, { kind: 'heard' }> }) {
  const [title, note] = linesOf(state);
  return (
    <div
      className={classNames(state.kind === 'idle' ? 'visually-hidden' : 'wt-voice', `wt-voice--${state.kind}`)}
      role="status"
    >
      <Icon name={state.kind === 'problem' ? 'warning' : 'voice'} size={20} />
      <p className="grow" data-testid="wt-voice-text">
        <b>{title}</b>
        <small>{note}</small>
      </p>
    </div>
  );
}

/**
 * There is no default case, so that a new kind of state without a text of its own fails the type
 * check.
 */
function linesOf(state: Exclude<TalkState, { kind: 'heard' }>): readonly [string, string] {
  switch (state.kind) {
    case 'idle':
      return ['Держите и скажите', '«82,5 на 8» · «ещё 4 подхода по 10»'];
    case 'recording':
      return ['Слушаю…', 'отпустите, когда скажете'];
    case 'busy':
      return ['Разбираю…', 'секунду'];
    case 'problem':
      return [state.text, 'Держите и скажите, например: «80 на 8»'];
  }
}
