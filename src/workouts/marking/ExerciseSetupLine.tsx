/*
 * Shows an exercise's setup note as a button and swaps it for an editor when tapped. The editor
 * works on its own copy of the text, which reaches the caller through onSave and is dropped on
 * cancel. It closes once the save has succeeded; after a failure it stays open with the text
 * intact and an error message. The parent hears of opening and closing through onOpenChange.
 */
import { useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import {
  appendSetupPart,
  MAX_SETUP_LENGTH,
  normalizeSetupText,
  SETUP_PART_WORDS,
} from '@/model/workouts/exerciseSetups';
import { Button } from '@/ui/controls/Button';
import { Chip } from '@/ui/controls/Chip';
import { TextInput } from '@/ui/forms/TextInput';
import { Icon } from '@/ui/icons/Icon';
import './ExerciseSetupLine.css';

interface ExerciseSetupLineProps {
  /** Of the exercise. */
  readonly name: string;
  /**
   * Null, undefined and an empty string all show the line as not filled in yet.
   */
  readonly value: string | null | undefined;
  readonly compact?: boolean | undefined;
  /** In the coach's own workout, which no client sees. */
  readonly own?: boolean | undefined;
  /**
   * May return a promise, which the editor awaits. It has to reject or throw on failure, as any
   * other outcome closes the editor.
   */
  readonly onSave: (text: string) => unknown;
  readonly onOpenChange?: ((open: boolean) => void) | undefined;
}

/** How the machine is set for this person: one line that opens into its editor. */
export function ExerciseSetupLine(props: ExerciseSetupLineProps) {
  const { name, value, compact } = props;
  const [open, setOpen] = useState(false);
  // The editor is mounted anew on each opening, so it starts from the current value and not from
  // text abandoned earlier.
  if (open) return <SetupEditor {...props} onClose={() => setOpen(false)} />;
  return (
    <button
      type="button"
      className="wt-setup-line"
      aria-label={value ? `Настройка упражнения: ${value}. Изменить` : `Записать настройку упражнения: ${name}`}
      data-testid="wt-setup-line"
      onClick={() => setOpen(true)}
    >
      <Icon name="settings" size={16} />
      <span className="truncate">
        {value ? !compact && 'Настройка: ' : 'Настройка упражнения'}
        {value && <b data-testid="wt-setup-value">{value}</b>}
      </span>
      <span className="wt-setup-line__action">{value ? 'изменить' : '+'}</span>
    </button>
  );
}

function SetupEditor(props: ExerciseSetupLineProps & { readonly onClose: () => void }) {
  const { name, own, onSave, onClose } = props;
  // Read once on mounting: a value that changes while the editor is open does not overwrite what
  // is being typed.
  const [text, setText] = useState(props.value ?? '');
  const [status, setStatus] = useState<'typing' | 'saving' | 'failed'>('typing');
  const saving = status === 'saving';
  const editor = useRef<HTMLDivElement>(null);
  const input = useRef<HTMLInputElement>(null);

  // As an effect event it calls the newest onOpenChange, although the effect below runs once.
  const tellOpen = useEffectEvent((open: boolean) => props.onOpenChange?.(open));
  useEffect(() => {
    tellOpen(true);
    // The cleanup also covers an editor that is unmounted while open, so the parent is not left
    // believing that it still is.
    return () => tellOpen(false);
  }, []);
  // A layout effect runs before the browser paints, so the editor first appears already in view
  // and focused.
  useLayoutEffect(() => {
    editor.current?.scrollIntoView({ block: 'nearest' });
    input.current?.focus();
  }, []);

  async function save() {
    // The buttons are disabled during a save but the input is not, so a second Enter can still get
    // here.
    if (saving) return;
    setStatus('saving');
    try {
      await onSave(normalizeSetupText(text));
      onClose();
    } catch (error) {
      console.warn('exercise setup:', error);
      setStatus('failed');
    }
  }

  // The input's maxLength restrains typing but not text set by code, hence the cut. The tap on a
  // word may take the focus from the input, so it is given back.
  function append(word: string) {
    // A field whose text is replaced puts the caret at the end.
    setText(appendSetupPart(text, word).slice(0, MAX_SETUP_LENGTH));
    input.current?.focus();
  }

  return (
    <div ref={editor} className="wt-setup" data-testid="wt-setup-sheet" data-no-drag>
      <TextInput
        ref={input}
        maxLength={MAX_SETUP_LENGTH}
        placeholder="Например: седло 6, спинка 3"
        aria-label={`Настройка упражнения: ${name}`}
        enterKeyHint="done"
        data-testid="wt-setup-input"
        value={text}
        onChange={(event) => setText(event.target.value)}
        onKeyDown={(event) => {
          if (event.key === 'Enter') void save();
          if (event.key !== 'Escape') return;
          // The screen around the editor stays open.
          event.preventDefault();
          // During a save Escape does nothing, like the disabled cancel button, but its default
          // action is prevented all the same.
          if (!saving) onClose();
        }}
      />
      <div className="row row--wrap">
        {SETUP_PART_WORDS.map((word) => (
          <Chip key={word} onClick={() => append(word)}>
            + {word}
          </Chip>
        ))}
      </div>
      <p className="small muted">
        {own
          ? 'Запомнится для ваших следующих личных тренировок.'
          : 'Запомнится для этого клиента и подставится в следующий раз. Видят тренер и клиент.'}
      </p>
      {status === 'failed' && (
        <p className="error-text" role="alert" data-testid="wt-setup-error">
          Не удалось сохранить настройку. Проверьте интернет и попробуйте снова.
        </p>
      )}
      <div className="wt-setup__actions">
        <Button variant="secondary" disabled={saving} data-testid="wt-setup-cancel" onClick={onClose}>
          Отмена
        </Button>
        <Button disabled={saving} data-testid="wt-setup-save" onClick={save}>
          {saving ? 'Сохраняем…' : 'Сохранить'}
        </Button>
      </div>
    </div>
  );
}
