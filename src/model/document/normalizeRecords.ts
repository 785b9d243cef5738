/*
 * Brings single records to the form that their types promise: an odd required field gets a
 * default, an odd optional one becomes undefined. Repairs that rebuild nested lists or objects end
 * with a comparison by content, so that an equal copy does not replace the original.
 * `normalizeAppState` runs these functions over its slices. Each sees one record at a time, so
 * links between records are not tested here.
 */
import { defined, patched, sameValue } from '@/core/fields';
import { isFiniteNumber, isOneOf, isRecord, isText, listOf } from '@/core/narrow';
import { normalizeDurationHours } from '@/model/money/sessionUnits';
import type { Client } from '@/model/records/client';
import { CLIENT_STATUSES, GENDERS } from '@/model/records/client';
import type { Contract } from '@/model/records/contract';
import type { Exercise } from '@/model/records/exercise';
import type { Program, ProgramExercise, ProgramSale } from '@/model/records/program';
import { PROGRAM_GOAL_TYPES } from '@/model/records/program';
import type { Service, ServiceVariant } from '@/model/records/service';
import type { Session } from '@/model/records/session';
import type { ExerciseExecution, RecommendationEvent, WorkoutSet } from '@/model/records/workout';
import { DECISION_MODES } from '@/model/records/workout';
import { normalizeCardioMetrics } from '@/model/workouts/sets/cardio';
import { normalizeDropSets, normalizeExercisePlan } from '@/model/workouts/sets/normalizePlan';
import { asList } from './storedDocument';

// A stored record only claims its type: these repairs test fields that the compiler takes for granted.

/** What `repair` makes of the value; the value itself when that is the same. */
export function repaired<T>(value: T, repair: (value: T) => NonNullable<T>): NonNullable<T> {
  const result = repair(value);
  // A missing value cannot be handed back, so the repair has to cope with undefined and its result
  // is taken as it is. This lets callers pass slices that a document may lack.
  return value !== undefined && value !== null && sameValue(value, result) ? value : result;
}

export function normalizeClient(client: Client): Client {
  // An empty list is stored as no list at all: a list with one text and the number 5 keeps the
  // text, while a list with only the 5 becomes undefined.
  const hiddenVariantIds = listOf(client.shopHiddenVariantIds).filter(isText);
  // The patterns test the form and not the calendar: `1990-3-01` is dropped for its one-digit
  // month, but `1990-13-45` would pass. For the reminder time `23:59` passes and `24:00` does not.
  // Notes of blanks alone are dropped.
  return repaired(client, () =>
    patched(client, {
      sessionsLeft: isFiniteNumber(client.sessionsLeft) ? client.sessionsLeft : 0,
      status: isOneOf(CLIENT_STATUSES, client.status) ? client.status : 'active',
      gender: isOneOf(GENDERS, client.gender) ? client.gender : undefined,
      birthDate: textLike(/^\d{4}-\d{2}-\d{2}$/, client.birthDate),
      healthNotes: textLike(/\S/, client.healthNotes),
      healthNotesClientChangedAt: text(client.healthNotesClientChangedAt),
      clientJoinedAt: text(client.clientJoinedAt),
      clientLeftAt: text(client.clientLeftAt),
      hasLeft: flag(client.hasLeft),
      ownEntries: isRecord(client.ownEntries) ? client.ownEntries : undefined,
      selfWorkouts: flag(client.selfWorkouts),
      clientEditSets: flag(client.clientEditSets),
      clientEditExercises: flag(client.clientEditExercises),
      telegramReminder: flag(client.telegramReminder),
      telegramBlockNoticeOff: flag(client.telegramBlockNoticeOff),
      guardianView: flag(client.guardianView),
      shopEnabled: flag(client.shopEnabled),
      telegramReminderTime: textLike(/^([01]\d|2[0-3]):[0-5]\d$/, client.telegramReminderTime),
      shopHiddenVariantIds: hiddenVariantIds.length > 0 ? hiddenVariantIds : undefined,
    }),
  );
}

/** Unlike the other records, an exercise loses the fields that it should not have. */
export function normalizeExercise(exercise: Exercise): Exercise {
  // The object is built anew from the fields listed here, so a field added to `Exercise` must be
  // listed too, or it is lost on the next load. An empty `videoUrl` or `photoPath` is dropped like
  // a missing one.
  return repaired<Exercise>(exercise, () =>
    defined({
      id: exercise.id ?? '',
      name: exercise.name ?? '',
      muscleGroup: exercise.muscleGroup ?? '',
      equipment: exercise.equipment ?? 'Без оборудования',
      difficulty: exercise.difficulty ?? 'beginner',
      description: exercise.description ?? '',
      source: exercise.source === 'builtin' ? 'builtin' : 'custom',
      isBodyweight: exercise.isBodyweight === true,
      videoUrl: text(exercise.videoUrl) || undefined,
      photoPath: text(exercise.photoPath) || undefined,
      hidden: flag(exercise.hidden),
      kind: exercise.kind === 'cardio' ? 'cardio' : undefined,
      customized: flag(exercise.customized),
    }),
  );
}

export function normalizeProgram(program: Program): Program {
  // The days and their entries are copied on each run even when nothing is odd; the comparison in
  // `repaired` is what gives an unchanged program its old identity back.
  return repaired(program, () =>
    patched(program, {
      goalType: isOneOf(PROGRAM_GOAL_TYPES, program.goalType) ? program.goalType : undefined,
      days: asList(program.days).map((day) => ({ ...day, exercises: asList(day.exercises).map(normalizeEntry) })),
      sale: normalizeProgramSale(program.sale),
    }),
  );
}

function normalizeEntry(entry: ProgramExercise): ProgramExercise {
  const plan = normalizeExercisePlan(entry.plan);
  // A plan whose sets were all refused is dropped whole. An entry planned with a single set of 0
  // repetitions therefore ends up without a plan.
  return patched(entry, { plan: plan?.sets.length ? plan : undefined });
}

function normalizeProgramSale(sale: unknown): ProgramSale | undefined {
  if (!isRecord(sale)) return undefined;
  const price = sale['price'];
  // A sale without a proper price is dropped entirely, along with its text: 9.5, 0 and a price in
  // quotes all fail, while 500 passes.
  if (!isFiniteNumber(price) || !Number.isInteger(price) || price <= 0) return undefined;
  return { onSale: sale['onSale'] === true, price, text: text(sale['text']) ?? '' };
}

export function normalizeSession(session: Session): Session {
  const durationHours = normalizeDurationHours(session.durationHours);
  // Only undefined counts as a missing session type; a stored null is already the form wanted. The
  // early return keeps the identity of a session that has both fields in order.
  if (durationHours === session.durationHours && session.sessionType !== undefined) return session;
  return patched(session, { durationHours, sessionType: session.sessionType ?? null });
}

export function normalizeExecution(execution: ExerciseExecution): ExerciseExecution {
  const plan = normalizeExercisePlan(execution.plan);
  // A stored false is kept here, unlike in `flag`, which makes no difference between false and
  // absent.
  const activeInWorkout = typeof execution.activeInWorkout === 'boolean' ? execution.activeInWorkout : undefined;
  // The plan is compared by content because its normalizer may return a new object for an equal
  // plan.
  if (activeInWorkout === execution.activeInWorkout && sameValue(plan, execution.plan)) return execution;
  return patched(execution, { plan, activeInWorkout });
}

export function normalizeSet(set: WorkoutSet): WorkoutSet {
  // Plain sets leave here without the cost of a comparison. A null in either field is not
  // undefined, so it goes on to be repaired.
  if (set.drops === undefined && set.cardio === undefined) return set;
  return repaired(set, () =>
    patched(set, { drops: normalizeDropSets(set.drops), cardio: normalizeCardioMetrics(set.cardio) }),
  );
}

export function normalizeService(service: Service): Service {
  // Only null or undefined is filled in; another odd value stays as it is. The same holds for the
  // prices and types below, where a price of 0 is kept.
  return patched(service, { sessionType: service.sessionType ?? 'other' });
}

export function normalizeVariant(variant: ServiceVariant): ServiceVariant {
  return patched(variant, { price: variant.price ?? 0 });
}

export function normalizeContract(contract: Contract): Contract {
  return patched(contract, {
    priceSnapshot: contract.priceSnapshot ?? 0,
    sessionTypeSnapshot: contract.sessionTypeSnapshot ?? 'other',
  });
}

export function normalizeRecommendationEvent(event: RecommendationEvent): RecommendationEvent {
  // A mode outside the known ones is treated as a fallback decision.
  return patched(event, {
    firedSignals: asList(event.firedSignals),
    decisionMode: isOneOf(DECISION_MODES, event.decisionMode) ? event.decisionMode : 'fallback',
  });
}

function flag(value: unknown): true | undefined {
  // Gives true or undefined and never false, so a switch that is off takes the same form as one
  // that was never set.
  return value === true || undefined;
}

function text(value: unknown): string | undefined {
  return isText(value) ? value : undefined;
}

function textLike(form: RegExp, value: unknown): string | undefined {
  return isText(value) && form.test(value) ? value : undefined;
}
