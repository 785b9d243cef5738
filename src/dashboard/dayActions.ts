import type { CoachWorkout } from '@/model/records/coachWorkout';
import type { Session } from '@/model/records/session';

/** What the blocks of the day open over the home screen. */
export interface DayActions {
  readonly openWorkout: (sessionId: string) => void;
  readonly openReport: (sessionId: string) => void;
  readonly openChat: (sessionId: string) => void;
  readonly openCoachWorkout: (workout: CoachWorkout) => void;
  readonly askToDelete: (session: Session) => void;
}
