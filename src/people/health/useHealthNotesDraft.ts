import { useState } from 'react';
import { HEALTH_NOTES_MAX_LENGTH, HealthNotesChangedError } from '@/model/clients/healthNotes';

/** The text that the client and his coach share, while one of them edits it. */
export function useHealthNotesDraft(stored = '') {
  const [text, setText] = useState(stored);
  const [seen, setSeen] = useState(stored);
  const [isOvertaken, setOvertaken] = useState(false);

  /** Refused once when the other has changed the text: then it is shown, and what was typed stays. */
  async function save(write: (text: string, seen: string) => Promise<unknown>): Promise<void> {
    try {
      await write(text, seen);
    } catch (error) {
      if (error instanceof HealthNotesChangedError) {
        setSeen(error.current);
        setOvertaken(true);
      }
      throw error;
    }
  }

  // The field cuts off the end of a pasted text without a word.
  const limitText =
    text.length >= HEALTH_NOTES_MAX_LENGTH
      ? `Больше ${HEALTH_NOTES_MAX_LENGTH} символов не поместится: проверьте, чем заканчивается текст`
      : null;

  return { text, setText, save, limitText, overtakenBy: isOvertaken ? seen : null };
}

export function healthNotesFailureText(error: unknown): string {
  return error instanceof HealthNotesChangedError
    ? 'Не сохранено: текст уже изменили. Сверьте его со своим и сохраните ещё раз.'
    : 'Не удалось сохранить. Проверьте связь и попробуйте ещё раз.';
}
