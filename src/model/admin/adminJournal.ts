/** The journal of all coaches, as the operator reads it. */
import type { ClientInfo } from '@/core/config/clientInfo';
import { isKeyOf } from '@/core/narrow';
import { countWithPlural } from '@/core/text/plural';
import { CLIENT_STATUS_WORDS } from '@/model/changeLog/changeLogEntryText';
import {
  appVersionLine,
  type ChangeLogItem,
  changeLogCardItem,
  formatJournalTime,
} from '@/model/changeLog/changeLogItems';
import { joinParts } from '@/model/changeLog/journalValues';
import type { ChangeLogEntry } from '@/model/records/changeLog';
import type { Instant } from '@/model/records/values';

export interface AdminCoach {
  readonly id: string;
  readonly email: string | null;
  readonly name: string | null;
  readonly logRows: number;
  readonly lastChange: Instant | null;
}

/**
 * The status is plain text, so it has to be checked against the known words before it is used as a
 * key.
 */
export interface AdminClient {
  readonly id: string;
  readonly name: string;
  readonly status: string;
}

/**
 * The client's id and name can be missing separately: an id without a name is read as a deleted
 * card, and neither means the entry concerns no client.
 */
export interface AdminLogEntry extends ChangeLogEntry {
  readonly clientId: string | null;
  readonly clientName: string | null;
  readonly app: ClientInfo | null;
}

export function adminLogEntryView(
  entry: AdminLogEntry,
  allClients: boolean,
): ChangeLogItem & { readonly client: string | null } {
  // Starts from the item of a client's own journal and replaces only what reads differently for
  // the operator: the coach is named as such, and the device line also tells the app version.
  const item = changeLogCardItem(entry);
  return {
    ...item,
    who: entry.actor === 'coach' ? 'тренер' : item.who,
    device: appVersionLine(entry.app, entry.userAgent),
    client: allClients ? (entry.clientName ?? (entry.clientId && 'карточка удалена')) : null,
  };
}

export function adminCoachOptionLabel({ name, email, logRows }: AdminCoach): string {
  // Falls back from name to email, then to a fixed text, so an option is never blank.
  return `${name ?? email ?? 'Без имени'} · ${formatLogRowCount(logRows)}`;
}

export function adminCoachHint({ name, email, lastChange }: AdminCoach): string | null {
  // The email is repeated here only when the label already shows the name; otherwise the label
  // itself is the email. With neither part the hint is null.
  return joinParts(' · ', name && email, lastChange && `последняя запись ${formatJournalTime(lastChange)}`) || null;
}

export function adminClientOptionLabel({ name, status }: AdminClient): string {
  // An active client is shown by name alone, and so is one whose status has no word.
  return status !== 'active' && isKeyOf(CLIENT_STATUS_WORDS, status)
    ? `${name} — ${CLIENT_STATUS_WORDS[status]}`
    : name;
}

function formatLogRowCount(count: number): string {
  return count > 0 ? countWithPlural(count, 'запись', 'записи', 'записей') : 'нет записей';
}
