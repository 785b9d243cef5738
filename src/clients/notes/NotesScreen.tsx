/*
 * Lists the coach's notes and tasks, filters them by kind and adds new ones through a form in a
 * modal. Notes and clients come from the store; the filter and the form's open state live here.
 * The screen resolves each note's client to a name and passes it down with today's date, while a
 * row ticks off or deletes its own note through the store's actions.
 */
import { memo, useState } from 'react';
import { formatPastDate } from '@/core/dates/dateTexts';
import { useToday } from '@/core/dates/useClock';
import { withoutDeletedClients } from '@/model/clients/withoutDeletedClients';
import type { Note, NoteKind } from '@/model/records/note';
import type { LocalDate } from '@/model/records/values';
import { byId } from '@/model/slices/sliceIndex';
import { NoteTaskForm } from '@/people/notes/NoteTaskForm';
import { useAppActions, useAppSelector } from '@/state/store/storeHooks';
import { Card } from '@/ui/controls/Card';
import { phrase } from '@/ui/controls/Phrase';
import { ToggleOption } from '@/ui/controls/ToggleOption';
import { BackButton } from '@/ui/dialogs/BackButton';
import { Modal } from '@/ui/dialogs/Modal';
import { AddFab } from '@/ui/layout/AddFab';
import { EmptyState } from '@/ui/layout/EmptyState';
import { Page, PageHeader } from '@/ui/layout/Page';
import { useCoachNavigation } from '@/ui/navigation/coachNavigation';
import { useToast } from '@/ui/notices/ToastProvider';
import { TaskRow } from './TaskRow';
import './NotesScreen.css';

/**
 * 'all' exists just as a choice on this screen; a note's own `kind` is one of `NoteKind`.
 */
type NoteFilter = NoteKind | 'all';

const NOTE_FILTERS: readonly { readonly id: NoteFilter; readonly label: string }[] = [
  { id: 'all', label: 'Все' },
  { id: 'task', label: 'Задачи' },
  { id: 'note', label: 'Заметки' },
];

export function NotesScreen() {
  const notes = useAppSelector((state) => state.notes);
  const clients = useAppSelector((state) => state.clients);
  const { addNote } = useAppActions();
  const { showToast } = useToast();
  const today = useToday();
  const { onBack } = useCoachNavigation();
  const [filter, setFilter] = useState<NoteFilter>('all');
  const [formOpen, setFormOpen] = useState(false);

  // Keeps the order of the store. Two kinds of emptiness follow: with no notes at all the filters
  // give way to an invitation to add one, but when just this list is empty the filters stay, so
  // that the coach can switch back.
  const listed = notes.filter(({ kind }) => filter === 'all' || kind === filter);
  const openForm = () => setFormOpen(true);
  const closeForm = () => setFormOpen(false);

  // Passed to the form as its submit handler. It stores the note, shows the toast and closes the
  // form in one go, without waiting for a result from `addNote`.
  function add(note: Note) {
    addNote(note);
    showToast('Запись добавлена');
    closeForm();
  }

  // The form is offered clients without the deleted ones, but the rows look names up in the full
  // list, so a note about a client who is merely marked as deleted keeps his name. The modal
  // ignores clicks on the backdrop, so a stray tap doesn't throw away a half-written note.
  return (
    <Page data-testid="notes-page">
      <BackButton onClick={() => onBack()} />
      <PageHeader title="Заметки и задачи" />
      {notes.length === 0 ? (
        <EmptyState
          icon="notes"
          title="Пока нет заметок"
          description="Добавьте задачу или заметку, чтобы не забыть важное."
          actionLabel="Добавить"
          onAction={openForm}
        />
      ) : (
        <>
          <fieldset className="row notes-filters" aria-label="Какие записи показывать">
            {NOTE_FILTERS.map(({ id, label }) => (
              <ToggleOption key={id} size="sm" selected={id === filter} onClick={() => setFilter(id)}>
                {label}
              </ToggleOption>
            ))}
          </fieldset>
          <Card className="notes-card">
            {listed.length === 0 ? (
              <p className="notes-card__none muted">Нет записей по этому фильтру</p>
            ) : (
              <ul className="notes-list">
                {listed.map((note) => (
                  <NoteRow
                    key={note.id}
                    note={note}
                    about={byId(clients).get(note.clientId ?? '')?.name}
                    today={today}
                  />
                ))}
              </ul>
            )}
          </Card>
        </>
      )}
      <AddFab aria-label="Добавить запись" onClick={openForm} />
      <Modal open={formOpen} title="Новая запись" closeOnBackdrop={false} onClose={closeForm}>
        <NoteTaskForm clients={withoutDeletedClients(clients)} onSubmit={add} onCancel={closeForm} />
      </Modal>
    </Page>
  );
}

interface NoteRowProps {
  readonly note: Note;
  /**
   * Undefined when the note belongs to no client or the client isn't in the store; the row then
   * says "Общее".
   */
  readonly about: string | undefined;
  /**
   * Handed down so that all rows judge lateness by one date and redraw when the day changes.
   */
  readonly today: LocalDate;
}

/**
 * A record is overdue when it isn't done and its date is strictly before today: due on the 5th, it
 * is still in time on the 5th and gets the red mark on the 6th. Ticking it off removes the mark
 * but leaves the date.
 */
const NoteRow = memo(function NoteRow({ note: { id, text, done, dueDate }, about = 'Общее', today }: NoteRowProps) {
  const { toggleNote, deleteNote } = useAppActions();
  return (
    <TaskRow done={done} onToggle={() => toggleNote(id)} onDelete={() => deleteNote(id)}>
      <span>{text}</span>
      <span className="small muted">
        {about}
        {dueDate && phrase(` · до ${formatPastDate(dueDate, today)}`)}
        {dueDate && !done && dueDate < today && <span className="error-text"> (просрочено)</span>}
      </span>
    </TaskRow>
  );
});
