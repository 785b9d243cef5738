/*
 * Resolves a spoken name to a client or to an exercise of a session. Both matchers pass their list
 * to one shared comparison, which answers with the single candidate that fits, or with 'ambiguous'
 * or 'not_found'. listSessionExercises builds the kind of refs that matchSessionExercise searches.
 */
import { normalizeSearchText } from '@/core/text/searchText';
import { withoutDeletedClients } from '@/model/clients/withoutDeletedClients';
import type { AppState } from '@/model/records/appState';
import type { Client } from '@/model/records/client';
import type { Session } from '@/model/records/session';
import { sessionProgramDay } from '@/model/sessions/sessionProgramDay';
import { byId } from '@/model/slices/sliceIndex';
import { executionsOfSession } from '@/model/workouts/workoutIndex';

type NameMatch<T> = T | 'ambiguous' | 'not_found';

interface SessionExerciseRef {
  readonly exerciseId: string;
  readonly exerciseName: string;
  readonly exerciseIndex: number;
}

function normalizeSpokenName(name: string): string {
  return normalizeSearchText(name.trim());
}

export function matchClientByName(spoken: string, clients: readonly Client[]): NameMatch<Client> {
  // A blank name stops here. Every string includes the empty one, so without this check a list of
  // one client would return that client when nothing was said.
  return normalizeSpokenName(spoken)
    ? matchName(spoken, withoutDeletedClients(clients), ({ name }) => name)
    : 'not_found';
}

export function matchSessionExercise(
  spoken: string,
  refs: readonly SessionExerciseRef[],
): NameMatch<SessionExerciseRef> {
  return matchName(spoken, refs, ({ exerciseName }) => exerciseName);
}

/** Those of the program day, then those that were added; each once. */
export function listSessionExercises(
  session: Session,
  { programs, exercises, exerciseExecutions }: Pick<AppState, 'programs' | 'exercises' | 'exerciseExecutions'>,
): SessionExerciseRef[] {
  const entries = sessionProgramDay(session, programs)?.exercises ?? [];
  const refs = new Map<string, SessionExerciseRef>();
  for (const { exerciseId, exerciseIndex } of [
    ...entries.map(({ exerciseId }, exerciseIndex) => ({ exerciseId, exerciseIndex })),
    ...executionsOfSession(exerciseExecutions, session.id),
  ]) {
    const exerciseName = byId(exercises).get(exerciseId)?.name;
    // The first sighting of an id wins, so an exercise of the program day keeps its position there
    // even if an execution carries another index. An id with no exercise, or one without a name,
    // is left out.
    if (exerciseName && !refs.has(exerciseId)) refs.set(exerciseId, { exerciseId, exerciseName, exerciseIndex });
  }
  return [...refs.values()];
}

/** The whole name wins over a part of one. Between equals nothing is guessed. */
function matchName<T>(spoken: string, candidates: readonly T[], nameOf: (candidate: T) => string): NameMatch<T> {
  const said = normalizeSpokenName(spoken);
  const where = (fits: (name: string) => boolean) => candidates.filter((one) => fits(normalizeSpokenName(nameOf(one))));
  const exact = where((name) => name === said);
  // A part counts in both directions: «жим» fits «жим лежа», and «жим лежа» fits «жим». Two hits
  // are enough to know that the choice is open.
  const [found, another] = exact.length > 0 ? exact : where((name) => name.includes(said) || said.includes(name));
  return another ? 'ambiguous' : (found ?? 'not_found');
}
