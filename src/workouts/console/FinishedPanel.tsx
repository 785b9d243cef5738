/*
 * Renders the panel that closes a session: a title, and below it the way to finish. The two flags
 * choose between a plain button, a form with a note for next time, and the title alone. The note
 * lives in the parent, so each keystroke goes up through one handler and comes back as a prop.
 */
import { isBlank } from '@/core/text/isBlank';
import { MAX_REMINDER_LENGTH } from '@/model/workouts/session/reminders';
import { Button } from '@/ui/controls/Button';
import { Form } from '@/ui/forms/Form';
import { FormField } from '@/ui/forms/FormField';
import { Textarea } from '@/ui/forms/Textarea';
import { Icon } from '@/ui/icons/Icon';
import './FinishedPanel.css';

interface FinishedPanelProps {
  readonly hasExercises: boolean;
  /**
   * Takes precedence over the form: a session being corrected gets the plain button, even with no
   * exercises in it, and no note is asked for.
   */
  readonly editing: boolean;
  /** Kept by the console: the coach may go back to a set before he finishes. */
  readonly note: string;
  readonly onNote: (text: string) => void;
  readonly onFinish: () => void;
}

/** Stands in the place of the set panel when no set is left to do. */
export function FinishedPanel({ hasExercises, editing, note, onNote, onFinish }: FinishedPanelProps) {
  // With no exercises and no editing, neither branch below applies and just the title is left. An
  // empty session thus cannot be finished from this panel.
  return (
    <section className="wt-finished" data-testid="wt-panel-finished">
      <h2 className="wt-finished__title">
        {hasExercises && <Icon name="check" size={20} />}
        {hasExercises ? 'Все упражнения выполнены' : 'В тренировке нет упражнений'}
      </h2>
      {editing && (
        <Button size="lg" data-testid="wt-edit-done-btn" onClick={() => onFinish()}>
          Готово
        </Button>
      )}
      {hasExercises && !editing && (
        <Form
          inline
          submitLabel="Завершить тренировку"
          submitTestId="wt-finish-btn"
          changed={!isBlank(note)}
          onSubmit={onFinish}
        >
          <FormField label="Что запомнить к следующему разу?">
            <Textarea
              fullWidth
              rows={2}
              maxLength={MAX_REMINDER_LENGTH}
              data-testid="wt-next-time-input"
              value={note}
              onChange={(event) => onNote(event.target.value)}
            />
          </FormField>
        </Form>
      )}
    </section>
  );
}
