/** A program is one row of its own, one for each day, and one for each entry of a day. */

import { defined } from '@/core/fields';
import { toDbId, toDbIdOrNull } from '@/core/ids/dbIds';
import type { Row } from '@/core/rest/selectAll';
import type { Program, ProgramAssignment, ProgramDay, ProgramExercise, ProgramSale } from '@/model/records/program';
import { memoized } from '@/model/slices/memoized';
import { groupBy } from '@/model/slices/sliceIndex';
import { normalizeExercisePlan } from '@/model/workouts/sets/normalizePlan';
import { asId, asNumber, asText, idOrNull, numberIfAny } from './columns';

/**
 * Splits a program into three levels that point upwards by database id: entries hold day_id, days
 * hold program_id. The order in the arrays is kept only through position, so three days get 0, 1
 * and 2, and moving one means writing the others again as well.
 */
export function toProgramRows(program: Program, coachId: string) {
  const programId = toDbId(program.id);
  return {
    programRow: {
      id: programId,
      coach_id: coachId,
      name: program.name,
      goal: program.goal,
      duration_weeks: program.durationWeeks,
      client_id: toDbIdOrNull(program.clientId),
      on_sale: program.sale?.onSale === true,
      sale_price: program.sale?.price ?? null,
      sale_text: program.sale?.text || null,
    },
    dayRows: program.days.map((day, position) => ({
      id: toDbId(day.id),
      program_id: programId,
      name: day.name,
      position,
    })),
    exerciseRows: program.days.flatMap(toEntryRows),
  };
}

/**
 * Joins the rows of several programs into one flat list per level. Positions still count from 0
 * within each program or day.
 */
export function toProgramFamilyRows(programs: readonly Program[], coachId: string) {
  const families = programs.map((program) => toProgramRows(program, coachId));
  return {
    programRows: families.map((family) => family.programRow),
    dayRows: families.flatMap((family) => family.dayRows),
    exerciseRows: families.flatMap((family) => family.exerciseRows),
  };
}

/**
 * Lists the database ids on the same three levels as toProgramFamilyRows, without building the
 * rows.
 */
export function programFamilyIds(programs: readonly Program[]) {
  const days = programs.flatMap((program) => program.days);
  return {
    programIds: programs.map((program) => toDbId(program.id)),
    dayIds: days.map((day) => toDbId(day.id)),
    exerciseEntryIds: days.flatMap((day) => day.exercises.map((entry) => toDbId(entry.id))),
  };
}

/** The days and entries of other programs may stand in the two lists; the lists are indexed once for all programs. */
export function fromProgramRows(row: Row, dayRows: readonly Row[], entryRows: readonly Row[]): Program {
  // The lookups use the raw ids of the rows, not the prefixed ids of the record, since program_id
  // and day_id hold raw ids. Using asId before the lookup would find nothing.
  return defined({
    id: asId('p', row['id']),
    name: asText(row['name']),
    goal: asText(row['goal']),
    durationWeeks: asNumber(row['duration_weeks']),
    clientId: idOrNull('c', row['client_id']),
    days: byPosition(daysByProgram(dayRows).get(row['id'])).map((day) => ({
      id: asId('d', day['id']),
      name: asText(day['name']),
      exercises: byPosition(entriesByDay(entryRows).get(day['id'])).map(fromProgramExerciseRow),
    })),
    sale: readSale(row),
  });
}

export function fromProgramExerciseRow(row: Row): ProgramExercise {
  // The stored plan is normalized first and kept only if a set is left. { sets: [{ reps: 0 }] }
  // ends with no set, so the entry has no plan field and its sets and reps stand alone.
  const plan = normalizeExercisePlan(row['plan']);
  return defined({
    id: asId('pe', row['id']),
    exerciseId: asId('e', row['exercise_id']),
    sets: asNumber(row['sets']),
    reps: asText(row['reps']),
    restSec: asNumber(row['rest_sec']),
    weight: numberIfAny(row['weight']),
    note: asText(row['note']),
    plan: plan?.sets.length ? plan : undefined,
  });
}

export function toProgramAssignmentRow(assignment: ProgramAssignment, coachId: string) {
  return {
    id: toDbId(assignment.id),
    coach_id: coachId,
    client_id: toDbId(assignment.clientId),
    program_id: toDbId(assignment.programId),
    assigned_at: assignment.assignedAt || null,
  };
}

export function fromProgramAssignmentRow(row: Row): ProgramAssignment {
  return {
    id: asId('cpa', row['id']),
    clientId: asId('c', row['client_id']),
    programId: asId('p', row['program_id']),
    assignedAt: asText(row['assigned_at']),
  };
}

/**
 * Called once per day, so position starts again at 0 for each day's entries.
 */
function toEntryRows(day: ProgramDay) {
  return day.exercises.map((entry, position) => ({
    id: toDbId(entry.id),
    day_id: toDbId(day.id),
    exercise_id: toDbId(entry.exerciseId),
    sets: entry.sets,
    reps: entry.reps,
    rest_sec: entry.restSec,
    weight: entry.weight ?? null,
    note: entry.note,
    position,
    plan: entry.plan ?? null,
  }));
}

/**
 * Without memoized, fromProgramRows would group the full list again for each program: 20 programs
 * over 400 day rows would mean 8000 visits instead of 400. Callers should therefore hand the same
 * list to each call.
 */
const daysByProgram = memoized((rows: readonly Row[]) => groupBy(rows, (row) => row['program_id']));
const entriesByDay = memoized((rows: readonly Row[]) => groupBy(rows, (row) => row['day_id']));

/**
 * The default covers a program without days or a day without entries, where the lookup gives
 * undefined. toSorted returns a copy; sorting in place would reorder the groups that memoized
 * keeps.
 */
function byPosition(rows: readonly Row[] = []): Row[] {
  return rows.toSorted((a, b) => asNumber(a['position']) - asNumber(b['position']));
}

function readSale(row: Row): ProgramSale | undefined {
  const price = asNumber(row['sale_price']);
  // A sale needs a whole price above zero: 12.5 or 0 gives no sale, even with on_sale true. A
  // valid price with on_sale false still gives a sale, switched off, so the price and text are not
  // lost.
  if (!Number.isInteger(price) || price <= 0) return undefined;
  return { onSale: row['on_sale'] === true, price, text: asText(row['sale_text']) };
}
