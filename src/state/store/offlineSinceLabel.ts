/*
 * Words the offline notice around the moment the shown data dates from, in full or compact.
 */
import { formatTimeOrMoment } from '@/core/dates/dateTexts';
import type { Instant } from '@/model/records/values';

export function offlineSinceLabel(moment: Instant, compact = false, now = new Date()): string {
  const time = formatTimeOrMoment(moment, now);
  return compact ? `Нет сети · ${time}` : `Нет сети — данные на ${time}`;
}
