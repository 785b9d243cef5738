/*
 * Collects a new task or note and hands it over as a finished record. The fields live in local
 * state as plain strings, with an empty one for "not chosen"; `submit` turns them into the
 * record's own values. Nothing is stored here: that is left to `onSubmit`.
 */
import { useState } from 'react';
import { nowInstant } from '@/core/dates/instant';
import { isValidLocalDate } from '@/core/dates/localDate';
import { createId } from '@/core/ids/createId';
import { isBlank } from '@/core/text/isBlank';
import { sortedByName } from '@/core/text/sortedByName';
import type { Client } from '@/model/records/client';
import { NOTE_KINDS, type Note, type NoteKind } from '@/model/records/note';
import { ToggleOption } from '@/ui/controls/ToggleOption';
import { Form } from '@/ui/forms/Form';
import { FormField } from '@/ui/forms/FormField';
import { Select } from '@/ui/forms/Select';
import { Textarea } from '@/ui/forms/Textarea';
import { TextInput } from '@/ui/forms/TextInput';
import './NoteTaskForm.css';

const KIND_LABELS: Readonly<Record<NoteKind, string>> = { task: 'Задача', note: 'Заметка' };

interface NoteTaskFormProps {
  readonly clients: readonly Pick<Client, 'id' | 'name'>[];
  readonly initialClientId?: string | undefined;
  /**
   * Gets a complete `Note`, with its id and time of creation already set.
   */
  readonly onSubmit: (note: Note) => void;
  readonly onCancel: () => void;
}

export function NoteTaskForm({ clients, initialClientId = '', onSubmit, onCancel }: NoteTaskFormProps) {
  const [kind, setKind] = useState<NoteKind>('task');
  const [text, setText] = useState('');
  // The initial client is read at the first render only; a later change of the prop does not move
  // the choice.
  const [clientId, setClientId] = useState(initialClientId);
  const [dueDate, setDueDate] = useState('');

  // The kind decides about the date. Someone who enters a date for a task and then switches to a
  // note gets `dueDate: null`, though the state still holds the date and shows it again after
  // switching back. An empty or invalid date also becomes null, and so does the empty client id of
  // the first option.
  function submit() {
    onSubmit({
      id: createId('n'),
      kind,
      text: text.trim(),
      done: false,
      clientId: clientId || null,
      dueDate: kind === 'task' && isValidLocalDate(dueDate) ? dueDate : null,
      createdAt: nowInstant(),
    });
  }

  // The field of the date exists only for a task. `problem` is false as soon as the text has more
  // than blanks.
  return (
    <Form testId="note-form" submitLabel="Добавить" onSubmit={submit} onCancel={onCancel}>
      <fieldset className="form-row" aria-label="Вид записи">
        {NOTE_KINDS.map((option) => (
          <ToggleOption key={option} selected={option === kind} onClick={() => setKind(option)}>
            {KIND_LABELS[option]}
          </ToggleOption>
        ))}
      </fieldset>
      <FormField label="Текст" required problem={isBlank(text) && 'Введите текст заметки или задачи'}>
        <Textarea
          rows={3}
          placeholder="О чём напомнить себе?"
          value={text}
          onChange={(event) => setText(event.target.value)}
        />
      </FormField>
      <div className="form-row note-form__details">
        <FormField label="Клиент">
          <Select value={clientId} onChange={(event) => setClientId(event.target.value)}>
            <option value="">Без привязки</option>
            {sortedByName(clients).map(({ id, name }) => (
              <option key={id} value={id}>
                {name}
              </option>
            ))}
          </Select>
        </FormField>
        {kind === 'task' && (
          <FormField label="Срок">
            <TextInput type="date" value={dueDate} onChange={(event) => setDueDate(event.target.value)} />
          </FormField>
        )}
      </div>
    </Form>
  );
}
