/*
 * Draws the editor of a poll draft: the question, the list of answer options and the switch for
 * clients' own answers. It keeps no state: each edit builds a new poll from the given one and
 * hands it to `onChange`, and the owner's next render brings it back. Problems with length and
 * repeated options are shown here, while the decision whether the poll may be sent is left to the
 * owner.
 */
import type { KeyboardEvent } from 'react';
import {
  hasEqualOptions,
  POLL_MAX_OPTIONS,
  POLL_MIN_OPTIONS,
  POLL_OPTION_LIMIT,
  POLL_QUESTION_LIMIT,
} from '@/model/announcements/polls';
import type { NewPoll } from '@/model/records/poll';
import { Button } from '@/ui/controls/Button';
import { Chip } from '@/ui/controls/Chip';
import { IconButton } from '@/ui/controls/IconButton';
import { FormField } from '@/ui/forms/FormField';
import { Textarea } from '@/ui/forms/Textarea';
import { TextInput } from '@/ui/forms/TextInput';
import { Icon } from '@/ui/icons/Icon';

/**
 * Starts with two blank options to fill in. The same object is used for the first draft and again
 * after each sending, so edits must copy it and never change it in place.
 */
export const EMPTY_POLL: NewPoll = { question: '', options: ['', ''], allowOwn: true };

/** The Enter of a one-line field would send the form, and a poll that went out can't be taken back. */
function closeKeyboardOnEnter(event: KeyboardEvent<HTMLInputElement>): void {
  // Other keys, Tab among them, keep their usual behaviour.
  if (event.key !== 'Enter') return;
  // Has to happen on every device, also where the focus is kept, because it is the browser's
  // default action that submits the form.
  event.preventDefault();
  // With a real keyboard the place is kept: the next Tab would start at the top of the dialog.
  if (matchMedia('(pointer: coarse)').matches) event.currentTarget.blur();
}

/**
 * Options are edited through copies: `with` replaces one entry and `toSpliced` drops one, so
 * removing index 1 from a, b, c gives a, c. The remove buttons disappear at the minimum and the
 * add button at the maximum, which keeps a draft that starts within these bounds inside them. Rows
 * are keyed by position, as options have no ids and their texts may be equal; the inputs take
 * their value from the draft, so the texts still move up correctly after a removal.
 */
export function PollFields({ poll, onChange }: { readonly poll: NewPoll; readonly onChange: (poll: NewPoll) => void }) {
  // The two kinds of text are limited differently: an option's input stops at its limit, while the
  // question may run over and then shows an error, counted without the spaces around it.
  const { question, options, allowOwn } = poll;
  return (
    <>
      <FormField
        label="Вопрос"
        required
        error={question.trim().length > POLL_QUESTION_LIMIT ? `Длиннее ${POLL_QUESTION_LIMIT} символов` : null}
      >
        <Textarea
          rows={2}
          fullWidth
          value={question}
          placeholder="Например: в какое время вам удобнее заниматься в ноябре?"
          data-testid="poll-question"
          onChange={({ target }) => onChange({ ...poll, question: target.value })}
        />
      </FormField>
      <p className="form-field__label">Варианты ответа</p>
      {options.map((option, index) => (
        <div key={index} className="row">
          <TextInput
            className="grow"
            value={option}
            maxLength={POLL_OPTION_LIMIT}
            placeholder={`Вариант ${index + 1}`}
            aria-label={`Вариант ${index + 1}`}
            data-testid="poll-option"
            onChange={({ target }) => onChange({ ...poll, options: options.with(index, target.value) })}
            onKeyDown={closeKeyboardOnEnter}
          />
          {options.length > POLL_MIN_OPTIONS && (
            <IconButton
              aria-label={`Убрать вариант ${index + 1}`}
              data-testid="poll-option-remove"
              onClick={() => onChange({ ...poll, options: options.toSpliced(index, 1) })}
            >
              <Icon name="close" size={18} />
            </IconButton>
          )}
        </div>
      ))}
      {hasEqualOptions(options) && (
        <p className="form-field__error" role="alert">
          Варианты повторяются
        </p>
      )}
      <div className="row row--wrap">
        {options.length < POLL_MAX_OPTIONS && (
          <Button
            variant="secondary"
            size="sm"
            data-testid="poll-option-add"
            onClick={() => onChange({ ...poll, options: [...options, ''] })}
          >
            + Добавить вариант
          </Button>
        )}
        <Chip active={allowOwn} data-testid="poll-allow-own" onClick={() => onChange({ ...poll, allowOwn: !allowOwn })}>
          {allowOwn && '✓ '}Клиент может написать свой ответ
        </Chip>
      </div>
    </>
  );
}
