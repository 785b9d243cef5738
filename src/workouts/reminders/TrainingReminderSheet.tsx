/*
 * Edits one reminder in a modal: its text, and whether it is permanent. The draft lives in local
 * state and reaches the parent only on submit, so closing the modal discards it. Saving and
 * deleting are merely reported, and the parent has to stop drawing the sheet afterwards.
 */
import { useState } from 'react';
import { isBlank } from '@/core/text/isBlank';
import type { TrainingReminder } from '@/model/records/workout';
import { MAX_REMINDER_LENGTH } from '@/model/workouts/session/reminders';
import { Button } from '@/ui/controls/Button';
import { ToggleOption } from '@/ui/controls/ToggleOption';
import { Modal } from '@/ui/dialogs/Modal';
import { Form } from '@/ui/forms/Form';
import { Textarea } from '@/ui/forms/Textarea';

interface TrainingReminderSheetProps {
  /** Null for a reminder to the whole workout. */
  readonly exerciseName: string | null;
  /**
   * Absent for a new reminder, which starts without text and not permanent.
   */
  readonly initial?: Pick<TrainingReminder, 'text' | 'type'> | undefined;
  readonly onSave: (text: string, permanent: boolean) => void;
  /**
   * Without it the delete button is not drawn.
   */
  readonly onDelete?: (() => void) | undefined;
  readonly onClose: () => void;
}

/** Open for as long as it is drawn. */
export function TrainingReminderSheet({
  exerciseName,
  initial,
  onSave,
  onDelete,
  onClose,
}: TrainingReminderSheetProps) {
  // The initial values are read on the first render only. To show another reminder the sheet must
  // be mounted again, or the old draft stays.
  const [text, setText] = useState(initial?.text ?? '');
  const [permanent, setPermanent] = useState(initial?.type === 'permanent');
  // A blank text can't be submitted. Any other goes out as typed, with no trimming here.
  return (
    <Modal open title={exerciseName ?? 'Тренировка'} onClose={onClose}>
      <Form
        inline
        testId="wfs-reminder-sheet"
        submitLabel="Сохранить"
        submitTestId="wfs-reminder-save"
        submitDisabled={isBlank(text)}
        onSubmit={() => onSave(text, permanent)}
      >
        <Textarea
          autoFocus
          fullWidth
          rows={3}
          maxLength={MAX_REMINDER_LENGTH}
          placeholder={exerciseName ? 'Что запомнить к этому упражнению' : 'Что запомнить к следующей тренировке'}
          aria-label={exerciseName ? 'Напоминание к упражнению' : 'Напоминание к тренировке'}
          data-testid="wfs-reminder-input"
          value={text}
          onChange={(event) => setText(event.target.value)}
        />
        <div className="row">
          <ToggleOption
            size="sm"
            selected={permanent}
            data-testid="wfs-reminder-permanent"
            onClick={() => setPermanent(!permanent)}
          >
            Постоянно
          </ToggleOption>
          <span className="grow" />
          {onDelete && (
            <Button variant="danger" size="sm" data-testid="wfs-reminder-delete" onClick={onDelete}>
              Удалить
            </Button>
          )}
        </div>
      </Form>
    </Modal>
  );
}
