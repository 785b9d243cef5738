import { defined } from '@/core/fields';
import { toDbId, toDbIdOrNull } from '@/core/ids/dbIds';
import type { Row } from '@/core/rest/selectAll';
import { enteredByCoach } from '@/model/clients/enteredByCoach';
import { CLIENT_STATUSES, type Client, GENDERS } from '@/model/records/client';
import { fromSwitchColumns } from './clientSwitches';
import {
  asId,
  asNumber,
  asText,
  asTexts,
  choiceIfAny,
  flagIfOn,
  idIfAny,
  idOrNull,
  idsIfAny,
  textIfFilled,
} from './columns';

/** Health notes, marks and switches are not here: each is written by its own call, so that no save puts an old one back. */
export function toClientRow(client: Client, coachId: string) {
  // Sent as the coach's, an entry of the client's would hide what he has changed in it since it was read.
  const { phone, gender, birthDate } = enteredByCoach(client);
  return {
    id: toDbId(client.id),
    coach_id: coachId,
    name: client.name,
    initials: client.initials,
    color: client.color,
    goal: client.goal,
    status: client.status,
    gender: gender || null,
    phone,
    birth_date: birthDate || null,
    sessions_left: client.sessionsLeft,
    joined_at: client.joinedAt || null,
    tags: client.tags,
    program_id: toDbIdOrNull(client.programId),
    payer_client_id: toDbIdOrNull(client.payerClientId),
    guardian_view: client.guardianView === true,
  };
}

/** What the coach entered wins over what the client entered about himself. */
export function fromClientRow(row: Row): Client {
  const payerClientId = idIfAny('c', row['payer_client_id']);
  return defined({
    id: asId('c', row['id']),
    name: asText(row['name']),
    initials: asText(row['initials']),
    color: asText(row['color']),
    goal: asText(row['goal']),
    status: choiceIfAny(CLIENT_STATUSES, row['status']) ?? 'active',
    gender: choiceIfAny(GENDERS, row['gender'] || row['client_gender']),
    phone: asText(row['phone'] || row['client_phone']),
    birthDate: textIfFilled(row['birth_date'] || row['client_birth_date']),
    sessionsLeft: asNumber(row['sessions_left']),
    programId: idOrNull('p', row['program_id']),
    payerClientId,
    guardianView: payerClientId ? flagIfOn(row['guardian_view']) : undefined,
    joinedAt: asText(row['joined_at']),
    tags: asTexts(row['tags']),
    healthNotes: textIfFilled(row['health_notes']),
    healthNotesClientChangedAt: textIfFilled(row['health_notes_client_changed_at']),
    clientJoinedAt: textIfFilled(row['client_joined_at']),
    clientLeftAt: textIfFilled(row['client_left_at']),
    hasLeft: flagIfOn(row['has_left']),
    ownEntries: readOwnEntries(row),
    ...fromSwitchColumns(row),
    mergedIds: idsIfAny('c', row['merged_ids']),
  });
}

function readOwnEntries(row: Row): Client['ownEntries'] {
  const own = defined({
    phone: row['phone'] ? undefined : textIfFilled(row['client_phone']),
    gender: row['gender'] ? undefined : choiceIfAny(GENDERS, row['client_gender']),
    birthDate: row['birth_date'] ? undefined : textIfFilled(row['client_birth_date']),
  });
  return Object.keys(own).length > 0 ? own : undefined;
}

/** The name, the goal and the tags are the coach's private labels. */
export function fromMyClientCardRow(row: Row): Client {
  return fromClientRow({ ...row, name: '', initials: '', goal: '', tags: [] });
}
