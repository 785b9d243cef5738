import type { SessionStatus } from '@/model/records/session';

/** The workout took place, with the coach or without him. */
export function isHeldStatus(status: SessionStatus): boolean {
  return status === 'done' || status === 'solo';
}
