/*
 * Gives the Russian name of each session type; the `Record` type makes a missing one a compile
 * error.
 */
import type { ServiceSessionType } from '@/model/records/service';

export const SESSION_TYPE_LABELS: Readonly<Record<ServiceSessionType, string>> = {
  personal: 'Персональная',
  pair: 'Парная',
  group: 'Групповая',
  online: 'Онлайн',
  consultation: 'Консультация',
  other: 'Другое',
};
