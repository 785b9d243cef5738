import type { KeyValueStorage } from '@/core/storage/keyValueStorage';
import { removeStorageKey } from '@/core/storage/storedValues';

/** The modes of this device. Own colours, home layouts, the usage choice and all data are not among them. */
const SETTINGS_RESET_KEYS = [
  'kestrova:theme:v2',
  'kestrova:theme:v1',
  'kestrova:feature:calendar-v2',
  'kestrova:feature:workout-flow',
  'kestrova:feature:workout-v3',
  'kestrova:psb-seen:v1',
  'kestrova:rest-alert:v1',
  'kestrova:rest-alert-volume:v1',
  'kestrova:attention-prefs:v1',
  'kestrova:rest-time:v1',
  'kestrova:panel-voice:v1',
  'kestrova:free-rest-sec:v1',
  'kestrova:hints:v1',
  'kestrova:finance-view:v1',
  'kestrova:holiday:v1',
] as const;

export function removeSettingsKeys(storage: KeyValueStorage): void {
  for (const key of SETTINGS_RESET_KEYS) removeStorageKey(storage, key);
}
