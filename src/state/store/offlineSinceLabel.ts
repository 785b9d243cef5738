import { toLocalTimeString } from '@/core/dates/timeOfDay';
import type { Instant } from '@/model/records/values';

export function offlineSinceLabel(moment: Instant, compact = false): string {
  const time = toLocalTimeString(new Date(moment));
  return compact ? `Нет сети · ${time}` : `Нет сети — данные на ${time}`;
}
