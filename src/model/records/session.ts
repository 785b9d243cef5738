import type { ServiceSessionType } from './service';
import type { LocalDate, TimeOfDay } from './values';

export const SESSION_STATUSES = ['planned', 'done', 'cancelled', 'no_show', 'solo'] as const;
export type SessionStatus = (typeof SESSION_STATUSES)[number];

/** The lengths beside the usual hour, which is stored as no length at all. */
export const LONG_DURATIONS = [1.5, 2] as const;
export type LongDuration = (typeof LONG_DURATIONS)[number];

export interface Session {
  readonly id: string;
  readonly clientId: string;
  readonly programId: string | null;
  readonly dayId: string | null;
  readonly date: LocalDate;
  readonly time: TimeOfDay;
  /** `solo`: the client trained on his own. Like `done`, it counts as held. */
  readonly status: SessionStatus;
  readonly comment: string;
  /** Has no column: null after a load from the cloud. */
  readonly sessionType: ServiceSessionType | null;
  readonly completedExerciseIds?: readonly string[];
  /** Absent: the deduction rules choose the package. Null: never deducted. An id: the package that covers it. */
  readonly contractId?: string | null;
  /** Of a cancelled or missed session: whether its package pays for it, as was decided when it was marked so. */
  readonly absenceCharged?: boolean;
  readonly recurrenceGroupId?: string;
  readonly durationHours?: LongDuration;
  /** Copied from the client's history with a former coach; never deducted. */
  readonly fromPastCoach?: true;
  /** Imported from a photographed notebook; never deducted. */
  readonly fromNotebook?: true;
  /** Untrimmed while it is typed; a blank one reads as none. */
  readonly planName?: string;
}
