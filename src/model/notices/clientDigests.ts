import { isCurrentClient } from '@/model/clients/clientChoice';
import type { AppState } from '@/model/records/appState';
import type { LocalDate } from '@/model/records/values';
import { bodyDataLines, coachMessageLines, programAssignmentLines, regulationChangeLines } from './coachingLines';
import { packageChangeLines, paymentChangeLines } from './moneyLines';
import { bookingOutcomeLines, pairDropLines, planChangeLines, scheduleChangeLines } from './sessionLines';

export interface ClientDigest {
  readonly clientId: string;
  /** Never empty. */
  readonly lines: readonly string[];
}

type LineBuilder = (baseline: AppState, current: AppState, clientId: string, today: LocalDate) => string[];

/** In the order in which the client reads them. */
const LINE_BUILDERS: readonly LineBuilder[] = [
  scheduleChangeLines,
  pairDropLines,
  bookingOutcomeLines,
  planChangeLines,
  programAssignmentLines,
  paymentChangeLines,
  packageChangeLines,
  regulationChangeLines,
  coachMessageLines,
  bodyDataLines,
];

/** What to tell each client about the coach's changes since the baseline, the document when they were last told. */
export function buildClientDigests(baseline: AppState, current: AppState, today: LocalDate): ClientDigest[] {
  if (baseline === current) return [];
  return current.clients
    .filter(isCurrentClient)
    .map(({ id }) => ({ clientId: id, lines: LINE_BUILDERS.flatMap((build) => build(baseline, current, id, today)) }))
    .filter(({ lines }) => lines.length > 0);
}
