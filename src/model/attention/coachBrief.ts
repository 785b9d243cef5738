/** One piece of advice about a client who is about to train. */

import { daySessions } from '@/model/dashboard/dayAgenda';
import { formatRubleAmount } from '@/model/money/amounts';
import type { MoneyBooks } from '@/model/money/balance/balanceSummary';
import type { AppState } from '@/model/records/appState';
import type { Session } from '@/model/records/session';
import type { LocalDate } from '@/model/records/values';
import { heldSessionsNewestFirst } from '@/model/sessions/heldSessions';
import { memoized } from '@/model/slices/memoized';
import { sameRecords } from '@/model/slices/regroup';
import { byId, NONE } from '@/model/slices/sliceIndex';
import { type LoadStreak, loadStreakDetail, loadStreakForSession } from '@/model/workouts/advice/loadStreak';
import { executionsOfSession, setRowsOfSession } from '@/model/workouts/workoutIndex';
import { UNNAMED_EXERCISE, type WorkoutRecords } from '@/model/workouts/workoutRecords';
import type { AttentionItem } from './attentionQueue';
import { debtOfClient, debtPriority } from './moneySignals';

const COACH_BRIEF_LIMIT = 3;
/**
 * Lower comes first among items of equal priority. The keys also define the categories of
 * `CoachBriefItem`, so a new category needs its rank here.
 */
const COACH_BRIEF_CATEGORY_ORDER = { debt: 0, package_renewal: 1, load_adjustment: 2, attendance_risk: 3 } as const;

interface CoachBriefItem {
  readonly id: string;
  readonly clientId: string;
  readonly sessionId: string;
  readonly priority: 'high' | 'medium';
  readonly category: keyof typeof COACH_BRIEF_CATEGORY_ORDER;
  readonly title: string;
  readonly detail: string;
  readonly actionType: 'open_client' | 'start_workout';
}

/**
 * The part that each source of advice decides for itself. The ids and the action are added in
 * `clientBriefForSession`.
 */
type Advice = Pick<CoachBriefItem, 'priority' | 'category' | 'title' | 'detail'>;
type TrainingBooks = WorkoutRecords & Pick<AppState, 'exercises'>;
type BriefBooks = MoneyBooks & TrainingBooks;

/**
 * The first four feed the debt, the other four the sessions of the day and the load advice.
 * Renewal and attendance read no slice here, as they come with the items of the queue.
 */
export const BRIEF_SLICES = [
  'activeContracts',
  'payments',
  'contractEvents',
  'programPurchases',
  'sessions',
  'exerciseExecutions',
  'workoutSets',
  'exercises',
] as const;

/** For today's clients, each at his earliest planned session. */
export function buildCoachBrief(
  books: BriefBooks,
  items: readonly AttentionItem[],
  today: LocalDate,
): CoachBriefItem[] {
  // Sessions that are no longer planned drop out before the first one per client is chosen, so a
  // client whose morning session is done is advised at his next planned one.
  const planned = daySessions(books.sessions, today).filter(({ status }) => status === 'planned');
  return planned
    .filter((session) => planned.find(({ clientId }) => clientId === session.clientId) === session)
    .flatMap(({ clientId, id }) => clientBriefForSession(clientId, id, books, items) ?? [])
    .sort(
      (a, b) =>
        Number(b.priority === 'high') - Number(a.priority === 'high') ||
        COACH_BRIEF_CATEGORY_ORDER[a.category] - COACH_BRIEF_CATEGORY_ORDER[b.category],
    )
    .slice(0, COACH_BRIEF_LIMIT);
}

/**
 * One client gets one piece of advice, the first that applies: debt, renewal, load, attendance. A
 * debtor whose package is also running out is told only of the debt. The chain stops at the first
 * answer, so the costly load advice is not computed for those with a debt or a renewal.
 */
export function clientBriefForSession(
  clientId: string,
  sessionId: string,
  books: BriefBooks,
  items: readonly AttentionItem[],
): CoachBriefItem | null {
  // Takes the client's first item in the queue, and the advice below looks only at its primary
  // signal. No item is normal: debt and load are worked out from the books without it.
  const item = items.find((candidate) => candidate.clientId === clientId);
  const advice =
    debtAdvice(clientId, books) ?? renewalAdvice(item) ?? loadAdvice(clientId, books) ?? attendanceAdvice(item);
  if (!advice) return null;
  const actionType = advice.category === 'load_adjustment' ? 'start_workout' : 'open_client';
  // The session is not part of the id, so the advice keeps its id when the client's session of the
  // day is another one.
  return { id: `${advice.category}:${clientId}`, clientId, sessionId, actionType, ...advice };
}

/** Of the exercises of his last workout: trouble comes before progress. */
function strongestLoadStreak(clientId: string, books: TrainingBooks): LoadStreak | null {
  // Only the newest held session decides which exercises are looked at; an exercise left out of it
  // is not advised on, whatever its earlier streak.
  const [session] = heldSessionsNewestFirst(books.sessions, clientId);
  if (!session) return null;
  const isHard = ({ direction }: LoadStreak) => Number(direction === 'persistentDifficulty');
  // A skipped or substituted exercise says nothing of how the load was borne, so it is dropped
  // before the streaks are computed.
  const [strongest] = executionsOfSession(books.exerciseExecutions, session.id)
    .filter(({ skippedReason, substitutedForExerciseId }) => !skippedReason && !substitutedForExerciseId)
    .flatMap(({ exerciseId, programExerciseId, exerciseName }) => {
      // The name in the catalogue comes first, then the one kept in the execution, which still
      // serves when the exercise is no longer found.
      const name = byId(books.exercises).get(exerciseId)?.name ?? exerciseName ?? UNNAMED_EXERCISE;
      return (
        loadStreakForSession(books, { clientId, sessionId: session.id, exerciseId, programExerciseId }, name) ?? []
      );
    })
    .filter(({ direction }) => direction !== 'stablePerformance')
    .sort((a, b) => isHard(b) - isHard(a) || b.streakScore - a.streakScore);
  return strongest ?? null;
}

function debtAdvice(clientId: string, books: MoneyBooks): Advice | null {
  const debt = debtOfClient(clientId, books);
  if (debt <= 0) return null;
  const detail = `Долг ${formatRubleAmount(debt)}`;
  return { category: 'debt', priority: debtPriority(debt), title: 'Запросить оплату', detail };
}

function renewalAdvice(item: AttentionItem | undefined): Advice | null {
  const kind = item?.primarySignal.type;
  if (!item || (kind !== 'package_expired' && kind !== 'package_expiring')) return null;
  return { category: 'package_renewal', title: 'Предложить продление', ...toldBy(item) };
}

/**
 * Filled in place by `loadStreakOf`. `records` tells for which work the `streak` holds, so the two
 * must be replaced together.
 */
interface KnownStreak {
  streak: LoadStreak | null;
  /** What was done in the held sessions when it was computed. */
  records: readonly (readonly object[])[];
}

/**
 * The arguments are only the key, hence the underscores. The starting entry has no records and no
 * streak, which is also the right answer for a client without held sessions.
 */
const knownStreaks = memoized(
  (_held: readonly Session[], _exercises: readonly object[]): KnownStreak => ({ streak: null, records: NONE }),
);

/** The costly part of the brief. A set that is marked makes the slices new, but not what this client has done before. */
function loadStreakOf(clientId: string, books: TrainingBooks): LoadStreak | null {
  const held = heldSessionsNewestFirst(books.sessions, clientId);
  // Two lists for each held session, its executions and its sets. Marking a set in a workout that
  // is not yet held leaves these as they were, and the known streak is used again.
  const records = held.flatMap(({ id }) => [
    executionsOfSession(books.exerciseExecutions, id),
    setRowsOfSession(books.workoutSets, id),
  ]);
  const known = knownStreaks(held, books.exercises);
  if (!sameRecords(known.records, records)) {
    // Writes into the remembered entry itself. A fresh object would be lost, and the streak would
    // be computed on each call.
    Object.assign(known, { records, streak: strongestLoadStreak(clientId, books) });
  }
  return known.streak;
}

function loadAdvice(clientId: string, books: TrainingBooks): Advice | null {
  const streak = loadStreakOf(clientId, books);
  if (!streak) return null;
  // Stable streaks have been filtered out before, so whatever is not difficulty is taken as a
  // reason to raise the load.
  const hard = streak.direction === 'persistentDifficulty';
  return {
    category: 'load_adjustment',
    priority: hard ? 'high' : 'medium',
    title: hard ? 'Снизить нагрузку' : 'Повысить нагрузку',
    detail: `${streak.exerciseName}: ${loadStreakDetail(streak.direction, streak.length)}`,
  };
}

/**
 * Answers only when the absence is the client's primary signal. Behind a more pressing one it is
 * not mentioned.
 */
function attendanceAdvice(item: AttentionItem | undefined): Advice | null {
  const kind = item?.primarySignal.type;
  if (!item || (kind !== 'low_attendance' && kind !== 'client_inactive')) return null;
  return { category: 'attendance_risk', title: 'Обсудить пропуски', ...toldBy(item) };
}

/**
 * The brief knows two priorities, the queue four: critical and high become high, medium and low
 * become medium. The detail repeats the signal's own words.
 */
function toldBy({ priority, primarySignal }: AttentionItem): Pick<Advice, 'priority' | 'detail'> {
  return { priority: priority === 'critical' || priority === 'high' ? 'high' : 'medium', detail: primarySignal.whyNow };
}
