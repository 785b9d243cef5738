/** When a change was made, by whom and on what. */
import type { ClientInfo } from '@/core/config/clientInfo';
import { toLocalDateString } from '@/core/dates/localDate';
import { toLocalTimeString } from '@/core/dates/timeOfDay';
import type { ChangeLogEntry } from '@/model/records/changeLog';
import type { Instant } from '@/model/records/values';
import { changeLogEntryText } from './changeLogEntryText';
import { formatJournalWhen, joinParts, wordFor } from './journalValues';

/** As the coach reads them; the operator reads «тренер» for the first. */
const CHANGE_ACTOR_WORDS: Readonly<Record<ChangeLogEntry['actor'], string>> = {
  coach: 'вы',
  client: 'клиент',
  system: 'система',
  other: 'другой пользователь',
};

const PLATFORM_WORDS = { web: 'браузер', android: 'приложение', telegram: 'Telegram' };

const ENVIRONMENT_WORDS = new Map<string | null, string>([
  ['preview', 'тестовая'],
  ['local', 'локальная'],
]);

// Phones first: an iPhone also says "Mac OS X", an Android phone "Linux".
const DEVICES = [
  [/iPhone/i, 'iPhone'],
  [/iPad/i, 'iPad'],
  [/Android/i, 'Android'],
  [/Windows|Macintosh|Mac OS X|Linux|CrOS/i, 'компьютер'],
] as const;

export interface ChangeLogItem {
  readonly id: string;
  readonly when: string;
  readonly text: string;
  readonly who: string;
  readonly device: string | null;
}

export function changeLogCardItem(entry: ChangeLogEntry): ChangeLogItem {
  return {
    id: entry.id,
    when: formatJournalTime(entry.changedAt),
    text: changeLogEntryText(entry),
    who: CHANGE_ACTOR_WORDS[entry.actor],
    device: journalDeviceLabel(entry),
  };
}

export function changeLogMetaLine({ when, who, device }: ChangeLogItem): string {
  return joinParts(' · ', when, who, device);
}

/** «5 мар, 09:40» in local time; what is no instant stays as it is. */
export function formatJournalTime(instant: Instant): string {
  const moment = new Date(instant);
  return formatJournalWhen(toLocalDateString(moment), toLocalTimeString(moment)) ?? instant;
}

export function journalDeviceLabel(entry: Pick<ChangeLogEntry, 'thisDevice' | 'userAgent'>): string | null {
  if (entry.thisDevice === null) return deviceOf(entry.userAgent);
  return entry.thisDevice ? 'это устройство' : 'другое устройство';
}

/** For the operator: «Android · приложение · версия 14.5, тестовая (3f9a1c7) · устройство 8c1f». */
export function appVersionLine(app: ClientInfo | null, userAgent: string | null): string | null {
  if (!app) return userAgent ? joinParts(' · ', deviceOf(userAgent), 'версия неизвестна') : null;
  const version = joinParts(', ', `версия ${app.version}`, ENVIRONMENT_WORDS.get(app.env));
  return joinParts(
    ' · ',
    deviceOf(userAgent),
    wordFor(PLATFORM_WORDS, app.platform),
    joinParts(' ', version, app.commit && `(${app.commit.slice(0, 7)})`),
    app.deviceId && `устройство ${app.deviceId.slice(0, 4)}`,
  );
}

function deviceOf(userAgent: string | null): string | null {
  return DEVICES.find(([pattern]) => pattern.test(userAgent ?? ''))?.[1] ?? null;
}
