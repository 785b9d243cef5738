import { nowInstant } from '@/core/dates/instant';
import { todayLocalDate } from '@/core/dates/localDate';
import { shareOrDownloadFiles } from '@/core/files/shareOrDownload';
import { isRecord } from '@/core/narrow';
import { normalizeAppState } from '@/model/document/normalizeAppState';
import { ensureSessionIds, isAppStateShape, type StoredDocument } from '@/model/document/storedDocument';
import { BUILTIN_EXERCISE_IDS } from '@/model/exercises/builtinExercises';
import type { AppState } from '@/model/records/appState';
import type { Exercise } from '@/model/records/exercise';
import type { Instant } from '@/model/records/values';
import { dropMalformedEntries } from './malformedEntries';

export const BACKUP_SCHEMA_VERSION = 1;

const NOT_A_BACKUP = 'Файл не похож на резервную копию Kestrova.';
const AS_IT_IS = 'данные будут импортированы как есть.';

export interface BackupFile {
  readonly schemaVersion: number;
  readonly exportedAt: Instant;
  readonly data: AppState;
}

export interface ParsedBackup {
  readonly state: StoredDocument;
  readonly warning: string | null;
}

/** False when the coach closed the share sheet. */
export function exportBackup(state: AppState): Promise<boolean> {
  const name = `kestrova-backup-${todayLocalDate()}.json`;
  return shareOrDownloadFiles([new File([backupText(state)], name, { type: 'application/json;charset=utf-8' })]);
}

export function backupText(state: AppState): string {
  const data = { ...state, exercises: state.exercises.filter(isOwnOrCustomized) };
  const backup: BackupFile = { schemaVersion: BACKUP_SCHEMA_VERSION, exportedAt: nowInstant(), data };
  return JSON.stringify(backup, null, 2);
}

/** Fails with a message for the coach. */
export function parseBackupFile(text: string): ParsedBackup {
  const parsed = parseJson(text);
  const wrapper = isRecord(parsed) && 'data' in parsed ? parsed : null;
  const { value: document } = dropMalformedEntries(wrapper ? wrapper['data'] : parsed);
  if (!isAppStateShape(document)) throw new Error(NOT_A_BACKUP);

  const exercises = document.exercises.filter(wrapper ? isOwnOrCustomized : isOwn);
  return {
    state: assertImportedStateReadable(ensureSessionIds({ ...document, exercises })),
    warning: wrapper
      ? versionWarning(wrapper['schemaVersion'])
      : `Файл в старом формате (без информации о версии) — ${AS_IT_IS}`,
  };
}

export function assertImportedStateReadable(state: StoredDocument): StoredDocument {
  try {
    normalizeAppState(state);
    return state;
  } catch (cause) {
    throw new Error('Файл повреждён: часть данных не читается. Возьмите другую резервную копию.', { cause });
  }
}

function parseJson(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch (cause) {
    throw new Error('Файл повреждён: это не корректный JSON.', { cause });
  }
}

function versionWarning(version: unknown): string | null {
  if (typeof version !== 'number') return `В файле не указана версия формата — ${AS_IT_IS}`;
  if (version === BACKUP_SCHEMA_VERSION) return null;
  return version > BACKUP_SCHEMA_VERSION
    ? `Файл создан более новой версией Kestrova (версия ${version}, текущая — ${BACKUP_SCHEMA_VERSION}). Часть данных может не поддерживаться.`
    : `Файл создан более старой версией Kestrova (версия ${version}). Данные будут импортированы как есть.`;
}

function isOwn(exercise: Exercise): boolean {
  return !BUILTIN_EXERCISE_IDS.has(exercise.id);
}

function isOwnOrCustomized(exercise: Exercise): boolean {
  return isOwn(exercise) || exercise.customized === true;
}
