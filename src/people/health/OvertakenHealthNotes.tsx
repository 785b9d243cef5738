import { Callout } from '@/ui/notices/Callout';
import './OvertakenHealthNotes.css';

/** What stands there now, above the text that was to replace it. */
export function OvertakenHealthNotes({ text }: { readonly text: string | null }) {
  if (text === null) return null;
  return (
    <Callout tone="warning" testId="health-notes-overtaken">
      <p>
        <b>Пока вы писали, текст изменили.</b> {text ? 'Сейчас записано:' : 'Сейчас поле пустое.'}
      </p>
      {text && <p className="overtaken-health-notes">{text}</p>}
    </Callout>
  );
}
