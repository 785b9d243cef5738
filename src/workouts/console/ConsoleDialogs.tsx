/*
 * Shows the dialog that the parent's single `dialog` value names and carries out the answer. Going
 * from one dialog to the next means calling `onDialog` with another value, and null closes. Rows,
 * executions and the current target come from `live`, whose `ask` requests another target; `edits`
 * prepares and changes executions, while the workout actions store picked exercises and reminders.
 * Only the note sheet in this file keeps a draft of its own.
 */
import { useState } from 'react';
import { nowInstant } from '@/core/dates/instant';
import { createId } from '@/core/ids/createId';
import type { Exercise } from '@/model/records/exercise';
import type { ExerciseExecution, TrainingReminder } from '@/model/records/workout';
import { executionName } from '@/model/workouts/console/coachExecutions';
import { remainingPlannedSets } from '@/model/workouts/console/consoleRows';
import { isRecordedByClient } from '@/model/workouts/session/recordedBy';
import { buildReminder, MAX_REMINDER_LENGTH, reminderEdit } from '@/model/workouts/session/reminders';
import { formatSetCount } from '@/model/workouts/sets/setTexts';
import { useWorkoutActions } from '@/state/CoachWorkoutScope';
import { useAppSelector } from '@/state/store/storeHooks';
import { ListRow, RowText } from '@/ui/controls/ListRow';
import { BottomSheet } from '@/ui/dialogs/BottomSheet';
import { ConfirmModal } from '@/ui/dialogs/ConfirmModal';
import { Modal } from '@/ui/dialogs/Modal';
import { Form } from '@/ui/forms/Form';
import { Textarea } from '@/ui/forms/Textarea';
import { Icon } from '@/ui/icons/Icon';
import { useToast } from '@/ui/notices/ToastProvider';
import { TrainingReminderSheet } from '@/workouts/reminders/TrainingReminderSheet';
import { RemoveExerciseDialog } from '@/workouts/screen/RemoveExerciseDialog';
import { type PickerRequest, SessionExercisePicker } from '@/workouts/screen/SessionExercisePicker';
import type { ExecutionEdits } from '@/workouts/screen/useExecutionEdits';
import type { ConsoleState } from './useConsoleTarget';

/**
 * Follows the count of recorded sets in the question asked before a begun exercise is replaced.
 */
const REPLACED_STAYS =
  'Это останется в отчёте, а здесь место займёт другое упражнение. Записано по ошибке? Сначала удалите подходы.';

/**
 * Each kind carries just the data that its dialog needs, so checking `kind` is enough to reach it.
 * `replaceBegun` comes before `picker` when sets are already recorded, and `done` is their number.
 */
export type ConsoleDialog =
  | { readonly kind: 'menu' | 'finish' }
  | { readonly kind: 'picker'; readonly request: PickerRequest }
  | { readonly kind: 'note' | 'remove'; readonly execution: ExerciseExecution }
  | { readonly kind: 'replaceBegun'; readonly execution: ExerciseExecution; readonly done: number }
  /** Without an execution it is about the whole workout; without a reminder, a new one. */
  | { readonly kind: 'reminder'; readonly execution?: ExerciseExecution; readonly reminder?: TrainingReminder }
  | { readonly kind: 'deleteReminder'; readonly reminder: TrainingReminder };

interface ConsoleDialogsProps {
  readonly dialog: ConsoleDialog | null;
  readonly onDialog: (dialog: ConsoleDialog | null) => void;
  readonly sessionId: string;
  /**
   * Takes the row for finishing the workout out of the menu.
   */
  readonly editing: boolean;
  readonly live: ConsoleState;
  readonly edits: ExecutionEdits;
  readonly onFinish: () => void;
}

/** Gives the function that stores a new reminder of the session; a blank text stores nothing. */
export function useAddReminder(sessionId: string) {
  const { addTrainingReminder } = useWorkoutActions();
  // The id and the creation time are made at the call, not at render, so one function can store
  // several reminders. Without `exerciseId` the reminder belongs to the whole workout.
  return (text: string, permanent = false, exerciseId?: string) => {
    const reminder = buildReminder(
      { id: createId('tr'), sessionId, exerciseId, createdAt: nowInstant() },
      text,
      permanent,
    );
    if (reminder) addTrainingReminder(reminder);
  };
}

/** The menu, sheets and questions of the console; one is open at a time. */
export function ConsoleDialogs({ dialog, onDialog, sessionId, editing, live, edits, onFinish }: ConsoleDialogsProps) {
  const { selectSessionExercise, updateTrainingReminder, deleteTrainingReminder } = useWorkoutActions();
  const library = useAppSelector((state) => state.exercises);
  const addReminder = useAddReminder(sessionId);
  const { showToast } = useToast();
  const close = () => onDialog(null);
  // Undefined while no exercise is current; the menu then offers only the reminder for the whole
  // workout.
  const target = live.current?.row.execution;
  // Decides the wording of the finish question: above 0 it names the planned sets still open, at 0
  // it speaks only of the recorded ones.
  const remaining = remainingPlannedSets(live.rows);
  // The confirmation dialogs stay in the tree with `open` false, so their messages are built even
  // while closed. Hence these nullable copies and the fallbacks where they are read.
  const begun = dialog?.kind === 'replaceBegun' ? dialog : null;
  const doomed = dialog?.kind === 'deleteReminder' ? dialog.reminder : null;

  // Adds the picked exercise, or puts it in the place of `replace` when the request has one. An
  // execution recorded by the client gets its empty change first, before the swap.
  // `selectSessionExercise` gives the id of the execution to go to; with no id the target stays
  // where it is and the toast reports the failure.
  function take(exercise: Exercise, { replace }: PickerRequest) {
    if (replace && isRecordedByClient(replace)) edits.change(replace.id, {});
    const executionId = selectSessionExercise(edits.newExecution(edits.planPicked(exercise)), replace?.id);
    if (executionId) live.ask({ executionId });
    else showToast('Не удалось изменить состав тренировки. Закройте и снова откройте тренировку.', 'error');
  }

  // A dialog without a reminder stores a new one, for the execution's exercise or for the whole
  // workout if there is no execution. With a reminder the text and type are updated, unless
  // `reminderEdit` gives nothing to store. The sheet closes in each of these cases.
  function saveReminder(text: string, permanent: boolean) {
    if (dialog?.kind !== 'reminder') return;
    const edit = reminderEdit(text, permanent);
    if (!dialog.reminder) addReminder(text, permanent, dialog.execution?.exerciseId);
    else if (edit) updateTrainingReminder(dialog.reminder.id, edit.text, edit.type);
    close();
  }
  // Returns a handler instead of acting at once, because it is called during render. The question
  // takes the place of the sheet, as `dialog` holds one value.
  const askToDelete = (reminder: TrainingReminder) => () => onDialog({ kind: 'deleteReminder', reminder });

  // The picker, the reminder sheet and the note sheet are mounted only for their own kind, so any
  // state inside them starts afresh at each opening.
  return (
    <>
      <BottomSheet open={dialog?.kind === 'menu'} title="Тренировка" onClose={close}>
        <ListRow
          leading={<Icon name="pin" size={20} />}
          data-testid="wt-header-remind"
          onClick={() => onDialog({ kind: 'reminder' })}
        >
          <RowText title="Напоминание к тренировке" />
        </ListRow>
        {target && (
          <ListRow
            leading={<Icon name="pin" size={20} />}
            data-testid="wt-header-remind-exercise"
            onClick={() => onDialog({ kind: 'reminder', execution: target })}
          >
            <RowText title={`Напоминание к «${executionName(target, library)}»`} />
          </ListRow>
        )}
        {!editing && (
          <ListRow
            leading={<Icon name="check" size={20} />}
            data-testid="wt-header-finish"
            data-usage="tap:workout.menu-finish"
            onClick={() => onDialog({ kind: 'finish' })}
          >
            <RowText title="Завершить тренировку" />
          </ListRow>
        )}
      </BottomSheet>
      <ConfirmModal
        open={dialog?.kind === 'finish'}
        title="Завершить тренировку?"
        message={
          remaining > 0
            ? `По плану осталось ${formatSetCount(remaining)}. В отчёт попадут только записанные подходы.`
            : 'В отчёт попадут записанные подходы.'
        }
        confirmLabel="Завершить"
        onCancel={close}
        onConfirm={() => {
          // Closing comes first, so that a dialog opened by `onFinish` would not be wiped out by
          // the null.
          close();
          onFinish();
        }}
      />
      <RemoveExerciseDialog
        execution={dialog?.kind === 'remove' ? dialog.execution : null}
        onClose={close}
        onRemove={(execution) => {
          // Once the execution is removed, the request for a target is dropped, since it may name
          // the very exercise that is gone.
          edits.remove(execution);
          live.ask(null);
        }}
      />
      <ConfirmModal
        open={begun !== null}
        title="Заменить упражнение?"
        message={
          begun
            ? `В «${executionName(begun.execution, library)}» уже записано: ${formatSetCount(begun.done)}. ${REPLACED_STAYS}`
            : ''
        }
        confirmLabel="Выбрать замену"
        onCancel={close}
        onConfirm={() => begun && onDialog({ kind: 'picker', request: { replace: begun.execution } })}
      />
      <ConfirmModal
        open={doomed !== null}
        variant="danger"
        title="Удалить напоминание?"
        message={`«${doomed?.text}» больше не появится на тренировках.`}
        onCancel={close}
        onConfirm={() => {
          // `doomed` was read at render, so it still holds the reminder after `close()` has
          // cleared the dialog.
          close();
          if (doomed) deleteTrainingReminder(doomed.id);
        }}
      />
      {dialog?.kind === 'picker' && (
        <SessionExercisePicker
          request={dialog.request}
          executions={live.executions}
          onSelect={(exercise) => take(exercise, dialog.request)}
          onClose={close}
        />
      )}
      {dialog?.kind === 'reminder' && (
        <TrainingReminderSheet
          exerciseName={dialog.execution ? executionName(dialog.execution, library) : null}
          initial={dialog.reminder}
          onSave={saveReminder}
          onDelete={dialog.reminder && askToDelete(dialog.reminder)}
          onClose={close}
        />
      )}
      {dialog?.kind === 'note' && (
        <ExerciseNoteSheet
          name={executionName(dialog.execution, library)}
          initial={dialog.execution.note ?? ''}
          onSave={(note) => edits.change(dialog.execution.id, { note })}
          onClose={close}
        />
      )}
    </>
  );
}

interface ExerciseNoteSheetProps {
  readonly name: string;
  readonly initial: string;
  readonly onSave: (note: string) => void;
  readonly onClose: () => void;
}

/**
 * `initial` only seeds the draft: if the stored note changes while the sheet is open, the typed
 * text stays.
 */
function ExerciseNoteSheet({ name, initial, onSave, onClose }: ExerciseNoteSheetProps) {
  const [text, setText] = useState(initial);
  function submit() {
    // The note is stored without outer spaces. A blank text saves nothing, so an existing note
    // stays as it was and the sheet just closes.
    if (text.trim()) onSave(text.trim());
    onClose();
  }
  return (
    <Modal open title={`Заметка к «${name}»`} onClose={onClose}>
      <Form
        inline
        testId="wt-exercise-note-form"
        submitLabel="Сохранить заметку"
        submitTestId="wt-exercise-note-save"
        onSubmit={submit}
      >
        <Textarea
          autoFocus
          fullWidth
          rows={3}
          maxLength={MAX_REMINDER_LENGTH}
          placeholder="Что отметить об этом упражнении в этой тренировке"
          aria-label={`Заметка к упражнению: ${name}`}
          data-testid="wt-exercise-note-input"
          value={text}
          onChange={(event) => setText(event.target.value)}
        />
      </Form>
    </Modal>
  );
}
