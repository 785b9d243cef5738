/*
 * Lists a workout's reminders in two runs, the incoming ones first and then those written now. One
 * helper draws both, and a tap on the text opens either for editing; they differ in what stands at
 * the end, a dismiss button or a plain mark.
 */
import type { ReactNode } from 'react';
import type { TrainingReminder } from '@/model/records/workout';
import type { ShownReminders } from '@/model/workouts/session/reminders';
import { Button } from '@/ui/controls/Button';
import { Icon } from '@/ui/icons/Icon';
import './TrainingReminderList.css';

interface TrainingReminderListProps extends ShownReminders {
  readonly testId?: string;
  readonly onDismiss: (reminderId: string) => void;
  readonly onEdit: (reminder: TrainingReminder) => void;
}

export function TrainingReminderList({ incoming, writtenNow, testId, onDismiss, onEdit }: TrainingReminderListProps) {
  // With both runs empty not even an empty list is drawn.
  if (incoming.length + writtenNow.length === 0) return null;
  // The end is placed beside the text button, not inside it, since HTML does not allow a button
  // within a button.
  const line = (reminder: TrainingReminder, kind: 'incoming' | 'new', end: ReactNode) => (
    <li key={reminder.id} className={`wt-reminder wt-reminder--${kind}`} data-testid={`wt-reminder-${kind}`}>
      <button
        type="button"
        className="wt-reminder__text"
        data-testid="wt-reminder-edit"
        onClick={() => onEdit(reminder)}
      >
        <Icon name="pin" size={16} />
        {reminder.text}
      </button>
      {end}
    </li>
  );
  // The type changes only the wording of the dismiss button; both kinds report the same onDismiss
  // with the reminder's id.
  return (
    <ul className="stack stack--tight" data-testid={testId}>
      {incoming.map((reminder) =>
        line(
          reminder,
          'incoming',
          <Button variant="ghost" size="sm" data-testid="wt-reminder-dismiss" onClick={() => onDismiss(reminder.id)}>
            {reminder.type === 'once' ? 'Понял' : 'Больше не показывать'}
          </Button>,
        ),
      )}
      {writtenNow.map((reminder) =>
        line(
          reminder,
          'new',
          <span className="wt-reminder__mark">{reminder.type === 'once' ? 'к следующему разу' : 'постоянно'}</span>,
        ),
      )}
    </ul>
  );
}
