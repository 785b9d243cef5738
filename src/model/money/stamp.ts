import type { Instant } from '@/model/records/values';

/** What a rule needs to write new records: the moment of the action and a maker of ids (`createId`). */
export interface Stamp {
  readonly now: Instant;
  readonly newId: (prefix: string) => string;
}
