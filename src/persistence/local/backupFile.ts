import { nowInstant } from '@/core/dates/instant';
import { todayLocalDate, toLocalDateString } from '@/core/dates/localDate';
import { shareOrDownloadFiles } from '@/core/files/shareOrDownload';
import { fromDbId, toDbId } from '@/core/ids/dbIds';
import { isRecord } from '@/core/narrow';
import { countWithPlural } from '@/core/text/plural';
import { normalizeAppState } from '@/model/document/normalizeAppState';
import { withSoundRecords } from '@/model/document/soundRecords';
import { asList, ensureSessionIds, isAppStateShape, type StoredDocument } from '@/model/document/storedDocument';
import { withWholeRecords } from '@/model/document/wholeRecords';
import { BUILTIN_EXERCISE_IDS } from '@/model/exercises/builtinExercises';
import type { Exercise } from '@/model/records/exercise';
import type { Payment } from '@/model/records/payment';
import type { Instant } from '@/model/records/values';
import { dropMalformedEntries } from './malformedEntries';

const BACKUP_SCHEMA_VERSION = 1;

const NOT_JSON = 'Файл повреждён: это не корректный JSON.';
const NOT_A_BACKUP = 'Файл не похож на резервную копию Kestrova.';
const AS_IT_IS = 'данные будут импортированы как есть.';

const NOT_MOVED =
  'Файл из другого аккаунта: клиентов нужно будет пригласить заново, а их сообщения, заявки и покупки не перенесутся.';

interface BackupFile {
  readonly schemaVersion: number;
  readonly exportedAt: Instant;
  /** The user id of the coach. Absent in older files and in those of a coach without an account. */
  readonly account?: string;
  readonly data: StoredDocument;
}

export interface ParsedBackup {
  readonly state: StoredDocument;
  /** Null when the file doesn't tell. */
  readonly copiedAt: Instant | null;
  readonly warning: string | null;
  /** What the coach will miss afterwards. */
  readonly losses: string;
}

/** False when the coach closed the share sheet. */
export function exportBackup(state: StoredDocument, account?: string): Promise<boolean> {
  const name = `kestrova-backup-${todayLocalDate()}.json`;
  return shareOrDownloadFiles([
    new File([backupText(state, account)], name, { type: 'application/json;charset=utf-8' }),
  ]);
}

export function backupText(state: StoredDocument, account?: string): string {
  // What a client had sent stays in the document for a moment after his card has been deleted.
  const { document } = withWholeRecords(state);
  const data = { ...document, exercises: state.exercises.filter(isOwnOrCustomized) };
  const backup: BackupFile = {
    schemaVersion: BACKUP_SCHEMA_VERSION,
    exportedAt: nowInstant(),
    ...(account && { account }),
    data,
  };
  return JSON.stringify(backup, null, 2);
}

/** Fails with a message for the coach where an editor has saved the file in an encoding that would spoil every name. */
export async function readBackupText(file: Blob): Promise<string> {
  const bytes = await file.arrayBuffer();
  // UTF-16 begins with a mark, whose bytes no text in UTF-8 has.
  const encoding = { 255: 'utf-16le', 254: 'utf-16be' }[new Uint8Array(bytes)[0] ?? 0] ?? 'utf-8';
  try {
    return new TextDecoder(encoding, { fatal: true }).decode(bytes);
  } catch (cause) {
    throw new Error(NOT_JSON, { cause });
  }
}

/** Fails with a message for the coach. `account` is the one that the file is brought into. */
export function parseBackupFile(text: string, account?: string): ParsedBackup {
  const parsed = parseJson(text);
  const wrapper = isRecord(parsed) && 'data' in parsed ? parsed : null;
  const owner = wrapper?.['account'];
  if (account && typeof owner === 'string' && owner !== account) {
    const moved = parseBackupFile(withIdsOf(account, text, owner), account);
    return { ...moved, state: withoutProgramPurchases(moved.state), losses: `${NOT_MOVED} ${moved.losses}` };
  }
  const { value, dropped } = dropMalformedEntries(wrapper ? wrapper['data'] : parsed);
  if (!isAppStateShape(value)) throw new Error(NOT_A_BACKUP);

  const exercises = value.exercises.filter(wrapper ? isOwnOrCustomized : isOwn);
  const { document, leftOut, repaired } = withSoundRecords(ensureSessionIds({ ...value, exercises }));
  const version = wrapper
    ? versionWarning(wrapper['schemaVersion'])
    : `Файл в старом формате (без информации о версии) — ${AS_IT_IS}`;
  return {
    state: assertImportedStateReadable(document),
    copiedAt: instantOrNull(wrapper?.['exportedAt']),
    warning: [version, damageWarning(dropped + leftOut), repairWarning(repaired)].filter(Boolean).join(' ') || null,
    losses: lossesOf(document),
  };
}

function assertImportedStateReadable(state: StoredDocument): StoredDocument {
  try {
    normalizeAppState(state);
    return state;
  } catch (cause) {
    throw new Error('Файл повреждён: часть данных не читается. Возьмите другую резервную копию.', { cause });
  }
}

/**
 * The server takes no record whose id another account has. A file gets the same new ids each time, so that it replaces
 * what it has brought before. The paths of files are made of ids too, and follow.
 */
function withIdsOf(account: string, text: string, owner: string): string {
  const hexValue = (digit = '') => Number.parseInt(digit, 16) || 0;
  const shifts = Array.from(account, (digit, at) => hexValue(digit) - hexValue(owner[at]));
  const shifted = (digit: string, at: number) => ((hexValue(digit) + (shifts[at] ?? 0) + 16) % 16).toString(16);
  const newIds = new Map<string, string>();
  return text.replace(/[0-9a-f]{8}(-[0-9a-f]{4}){3}-[0-9a-f]{12}/g, (id) => {
    const newId = newIds.get(id) ?? id.replace(/[0-9a-f]/g, shifted);
    newIds.set(id, newId);
    return newId;
  });
}

/** What was paid for a program stays with its purchase in the other account, or it would be the client's to spend. */
function withoutProgramPurchases(state: StoredDocument): StoredDocument {
  const refunds = asList(state.programPurchases)
    .filter(({ status, price }) => status === 'active' && price > 0)
    .map(
      ({ id, clientId, programName, price, createdAt }): Payment => ({
        id: fromDbId('pay', toDbId(id)),
        clientId,
        contractId: null,
        amount: price,
        paidAt: toLocalDateString(new Date(createdAt)),
        method: 'other',
        status: 'confirmed',
        kind: 'refund',
        note: `Программа «${programName}» куплена в другом аккаунте`,
        createdAt,
      }),
    );
  return { ...state, payments: [...asList(state.payments), ...refunds], programPurchases: [] };
}

function instantOrNull(value: unknown): Instant | null {
  return typeof value === 'string' && !Number.isNaN(Date.parse(value)) ? value : null;
}

function parseJson(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch (cause) {
    throw new Error(NOT_JSON, { cause });
  }
}

function versionWarning(version: unknown): string | null {
  if (typeof version !== 'number') return `В файле не указана версия формата — ${AS_IT_IS}`;
  if (version === BACKUP_SCHEMA_VERSION) return null;
  return version > BACKUP_SCHEMA_VERSION
    ? `Файл создан более новой версией Kestrova (версия ${version}, текущая — ${BACKUP_SCHEMA_VERSION}). Часть данных может не поддерживаться.`
    : `Файл создан более старой версией Kestrova (версия ${version}). Данные будут импортированы как есть.`;
}

function damageWarning(count: number): string | null {
  if (count === 0) return null;
  const records = countWithPlural(count, 'запись', 'записи', 'записей');
  return `Часть файла повреждена: ${records} не получится вернуть. Остальное будет импортировано.`;
}

function repairWarning(count: number): string | null {
  if (count === 0) return null;
  const values = countWithPlural(count, 'значение исправлено', 'значения исправлены', 'значений исправлено');
  return `При чтении файла ${values} — проверьте данные после импорта.`;
}

function lossesOf({ clientOwnWorkouts }: StoredDocument): string {
  // An older file lacks them, and one that was made without a connection.
  const workouts = clientOwnWorkouts ? '' : 'самостоятельные тренировки клиентов, ';
  return `Копия не возвращает ${workouts}объявления, опросы, согласия с правилами, просьбы о совместной тренировке без ответа, фото и другие файлы.`;
}

function isOwn(exercise: Exercise): boolean {
  return !BUILTIN_EXERCISE_IDS.has(exercise.id);
}

function isOwnOrCustomized(exercise: Exercise): boolean {
  return isOwn(exercise) || exercise.customized === true;
}
