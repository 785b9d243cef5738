/*
 * Lists the coach's notes and tasks about one client, sorted by newestFirst, and renders nothing
 * when there are none. A note shows the day it was written, a task shows a badge for its state,
 * and a due date is added wherever one is set.
 */
import { formatPastDate } from '@/core/dates/dateTexts';
import { toLocalDateFromIso } from '@/core/dates/localDate';
import { useToday } from '@/core/dates/useClock';
import { newestFirst } from '@/model/announcements/announcements';
import type { Client } from '@/model/records/client';
import { useAppSelector } from '@/state/store/storeHooks';
import { Badge } from '@/ui/controls/Badge';
import { ListRow } from '@/ui/controls/ListRow';
import { phrase } from '@/ui/controls/Phrase';
import { CardSection } from './CardSection';

export function ClientNotesSection({ client }: { readonly client: Client }) {
  // The filter also makes a fresh array. The sort below works in place, so without this copy it
  // would reorder the array held in the store.
  const notes = useAppSelector((state) => state.notes).filter(({ clientId }) => clientId === client.id);
  const today = useToday();
  // Stands after the hooks, because React needs the same hooks to run on each render, with or
  // without notes.
  if (notes.length === 0) return null;
  return (
    <CardSection icon="notes" title="Заметки" testId="client-notes">
      {notes.sort(newestFirst).map(({ id, kind, done, text, createdAt, dueDate }) => (
        <ListRow
          key={id}
          trailing={
            kind === 'task' && (
              <Badge size="sm" variant={done ? 'success' : 'neutral'}>
                {done ? 'Выполнено' : 'Задача'}
              </Badge>
            )
          }
        >
          <span className="card-text" data-testid="client-note-text">
            {text}
          </span>
          {/* The day on which a task was written would pass for its term. */}
          <span className="small muted">
            {kind === 'note' && formatPastDate(toLocalDateFromIso(createdAt), today)}
            {dueDate && phrase(`до ${formatPastDate(dueDate, today)}`)}
          </span>
        </ListRow>
      ))}
    </CardSection>
  );
}
