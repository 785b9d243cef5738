/** The programs that a client was given or has bought. */
import { compareText } from '@/core/text/compareText';
import type { ClientWorkout } from '@/model/records/clientWorkout';
import type { Program } from '@/model/records/program';
import type { LocalDate } from '@/model/records/values';
import { byId } from '@/model/slices/sliceIndex';
import { clientWorkoutStatus } from '@/model/workouts/client/clientWorkoutStatus';
import { summarizeClientWorkout } from '@/model/workouts/client/clientWorkoutTexts';
import type { LinkedBundle } from './clientBundle';

type Records = Pick<LinkedBundle, 'programs' | 'programAssignments' | 'programPurchases'>;

/** In the order in which they reached him, each one once. */
export function programsByAssignmentOrder({ programs, programAssignments, programPurchases }: Records): Program[] {
  const arrivals = [
    ...programAssignments.map(({ programId, assignedAt }) => ({ programId, at: assignedAt })),
    ...activePurchases(programPurchases),
  ].sort((a, b) => compareText(a.at, b.at));
  return [...new Set(arrivals.map(({ programId }) => programId))].flatMap((id) => byId(programs).get(id) ?? []);
}

/** With an archived card he can no longer train by what he has bought. */
export function purchasedProgramIds({ client, programPurchases }: Pick<LinkedBundle, 'client' | 'programPurchases'>) {
  return new Set(client.status === 'archived' ? [] : activePurchases(programPurchases).map((one) => one.programId));
}

/**
 * The day after the one that he did last, and the first one again after the last; -1 without days. One that he only
 * opened to look at it is still to do.
 */
export function nextProgramDayIndex(program: Program, workouts: readonly ClientWorkout[]): number {
  const { days } = program;
  if (days.length === 0) return -1;
  const latest = latestOfProgram(
    program,
    workouts.filter((workout) => !isOnlyOpened(workout)),
  );
  return (days.findIndex((day) => day.id === latest?.dayId) + 1) % days.length;
}

/** What he has begun today and not finished. One that he left on an earlier day counts as done. */
export function runningProgramWorkout(
  program: Program,
  workouts: readonly ClientWorkout[],
  today: LocalDate,
): ClientWorkout | undefined {
  const latest = latestOfProgram(program, workouts);
  const runs = latest?.date === today && clientWorkoutStatus(latest, today) !== 'done';
  return runs && program.days.some(({ id }) => id === latest.dayId) ? latest : undefined;
}

function isOnlyOpened(workout: ClientWorkout): boolean {
  return Boolean(workout.startedAt) && !workout.completedAt && summarizeClientWorkout(workout).doneSets === 0;
}

function latestOfProgram({ id }: Program, workouts: readonly ClientWorkout[]): ClientWorkout | undefined {
  return workouts
    .filter(({ programId }) => programId === id)
    .sort((a, b) => compareText(a.date, b.date) || compareCreation(a, b))
    .at(-1);
}

/** A workout that has not come back from the server yet is the newest. */
function compareCreation({ createdAt: a }: ClientWorkout, { createdAt: b }: ClientWorkout): number {
  return a && b ? compareText(a, b) : Number(!a) - Number(!b);
}

function activePurchases(purchases: Records['programPurchases']) {
  return purchases.flatMap(({ status, programId, createdAt: at }) =>
    status === 'active' && programId ? { programId, at } : [],
  );
}
