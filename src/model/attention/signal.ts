import type { AppState } from '@/model/records/appState';
import type { Client } from '@/model/records/client';
import type { Instant, LocalDate } from '@/model/records/values';
import type { AttentionKind } from './attentionKinds';

export type AttentionPriority = 'critical' | 'high' | 'medium' | 'low';

/** One thing about one client that needs the coach. Derived from the document, never stored. */
export interface AttentionSignal {
  readonly type: AttentionKind;
  readonly clientId: string;
  readonly priority: AttentionPriority;
  readonly title: string;
  readonly whyNow: string;
  readonly reason: string;
  readonly nextAction: string;
  readonly detectedAt: Instant;
  /** Where the client has sent several, when the newest came. */
  readonly latestAt?: Instant | undefined;
  /** A local date, or a local date and time. */
  readonly deadline?: string;
  readonly daysSince?: number;
  readonly sessionsLeft?: number;
  readonly sessionId?: string;
}

/** Sets and executions are not among them: a workout in progress raises no signal. */
export const ATTENTION_SLICES = [
  'clients',
  'sessions',
  'activeContracts',
  'services',
  'serviceVariants',
  'contractEvents',
  'payments',
  'programPurchases',
  'regulation',
  'clientPolicyOverrides',
  'bookingRequests',
  'paymentClaims',
  'packagePurchases',
  'workoutMessages',
  'bodyCompositionAnalyses',
  'bodyMeasurements',
  'attentionSnooze',
] as const;

export type AttentionBooks = Pick<AppState, (typeof ATTENTION_SLICES)[number]>;

/** Without `detectedAt` it is dated now. */
type Finding = Omit<AttentionSignal, 'type' | 'clientId' | 'detectedAt'> & { readonly detectedAt?: Instant };

export type Detector = (client: Client, books: AttentionBooks, today: LocalDate, now: Date) => Finding | null;
