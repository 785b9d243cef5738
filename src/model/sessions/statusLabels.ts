/*
 * Pairs the statuses of sessions and clients, and the difficulty of exercises, with a Russian text
 * and a badge variant. Each table is a `Record` over its whole type, so a new status without a
 * label does not compile.
 */
import type { ClientStatus } from '@/model/records/client';
import type { ExerciseDifficulty } from '@/model/records/exercise';
import type { SessionStatus } from '@/model/records/session';

/** The text of a badge and its colour. */
export interface StatusLabel {
  readonly label: string;
  readonly variant: 'neutral' | 'info' | 'success' | 'warning' | 'danger';
}

/**
 * 'done' and 'solo' share one variant, as do 'cancelled' and 'no_show', so only the text tells
 * them apart.
 */
export const SESSION_STATUS_LABELS: Readonly<Record<SessionStatus, StatusLabel>> = {
  planned: { label: 'Запланирована', variant: 'info' },
  done: { label: 'Проведена', variant: 'success' },
  cancelled: { label: 'Отменена', variant: 'danger' },
  no_show: { label: 'Не пришёл', variant: 'danger' },
  solo: { label: 'Самостоятельно', variant: 'success' },
};

/**
 * The three neutral statuses, too, differ by their text alone.
 */
export const CLIENT_STATUS_LABELS: Readonly<Record<ClientStatus, StatusLabel>> = {
  active: { label: 'Активен', variant: 'success' },
  paused: { label: 'Пауза', variant: 'warning' },
  finished: { label: 'Завершён', variant: 'neutral' },
  archived: { label: 'Архив', variant: 'neutral' },
  deleted: { label: 'Удалён', variant: 'neutral' },
};

/**
 * The variant goes from success to danger as the difficulty rises.
 */
export const DIFFICULTY_LABELS: Readonly<Record<ExerciseDifficulty, StatusLabel>> = {
  beginner: { label: 'Начальный', variant: 'success' },
  intermediate: { label: 'Средний', variant: 'warning' },
  advanced: { label: 'Продвинутый', variant: 'danger' },
};
