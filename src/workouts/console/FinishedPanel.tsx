import { useState } from 'react';
import { MAX_REMINDER_LENGTH } from '@/model/workouts/session/reminders';
import { Button } from '@/ui/controls/Button';
import { FormField } from '@/ui/forms/FormField';
import { Textarea } from '@/ui/forms/Textarea';
import { Icon } from '@/ui/icons/Icon';
import './FinishedPanel.css';

interface FinishedPanelProps {
  readonly hasExercises: boolean;
  readonly editing: boolean;
  readonly onRemind: (text: string) => void;
  readonly onFinish: () => void;
}

/** Stands in the place of the set panel when no set is left to do. */
export function FinishedPanel({ hasExercises, editing, onRemind, onFinish }: FinishedPanelProps) {
  const [note, setNote] = useState('');

  function finish() {
    onRemind(note);
    // The finish may lead back here, when a package has to be chosen: the note must not be stored twice.
    setNote('');
    onFinish();
  }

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
        <>
          <FormField label="Что запомнить к следующему разу?">
            <Textarea
              fullWidth
              rows={2}
              maxLength={MAX_REMINDER_LENGTH}
              data-testid="wt-next-time-input"
              value={note}
              onChange={(event) => setNote(event.target.value)}
            />
          </FormField>
          <Button size="lg" data-testid="wt-finish-btn" onClick={finish}>
            Завершить тренировку
          </Button>
        </>
      )}
    </section>
  );
}
