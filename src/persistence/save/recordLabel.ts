import { formatDayMonth } from '@/core/dates/dateTexts';
import { isValidLocalDate } from '@/core/dates/localDate';
import type { AppState } from '@/model/records/appState';
import { byId } from '@/model/slices/sliceIndex';
import { textField } from '@/persistence/changes/documentEdits';

const TITLE_LENGTH = 40;

/** Names the first and counts the others. */
export function recordsLabel([first, ...others]: readonly object[], state: AppState): string {
  const more = others.length > 0 ? `и ещё ${others.length}` : '';
  return `${first ? recordLabel(first, state) : ''} ${more}`.trim();
}

/** Says which record is meant by what the coach knows it by: "Анна Смирнова, 5 марта 10:00, Жим лёжа". */
function recordLabel(record: object, state: AppState): string {
  const first = (of: object, ...fields: string[]) => fields.map((field) => textField(of, field)).find(Boolean) ?? '';
  const session = byId(state.sessions).get(first(record, 'sessionId', 'id'));
  const contract = byId(state.activeContracts).get(first(record, 'contractId'));
  const client = byId(state.clients).get(first(record, 'clientId') || (session?.clientId ?? contract?.clientId ?? ''));
  const date = first(session ?? record, 'date', 'paidAt', 'measuredOn', 'startDate', 'month');
  const moment = [isValidLocalDate(date) ? formatDayMonth(date) : date, first(session ?? record, 'time')];
  // A card names its program too, and is known by its own name alone.
  const hasOwnName = session || byId(state.clients).has(first(record, 'id'));
  const title = first(record, 'name', 'title', 'variantName', 'text');
  return [
    client?.name,
    moment.join(' ').trim(),
    byId(state.exercises).get(first(record, 'exerciseId'))?.name,
    byId(state.programs).get(hasOwnName ? '' : first(record, 'programId'))?.name,
    title && `«${title.length > TITLE_LENGTH ? `${title.slice(0, TITLE_LENGTH)}…` : title}»`,
  ]
    .filter(Boolean)
    .join(', ');
}
