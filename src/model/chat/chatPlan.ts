/** The exercises that the coach can send into a chat. */
import { coachPlanRows, lastCardioSetsOf, programSetsOf } from '@/model/client-app/sessionPlan';
import type { AppState } from '@/model/records/appState';
import type { Exercise } from '@/model/records/exercise';
import type { ExerciseSnapshot } from '@/model/records/message';
import type { Session } from '@/model/records/session';
import { sessionProgramDay } from '@/model/sessions/sessionProgramDay';
import { byId, NONE } from '@/model/slices/sliceIndex';
import { hasHistorySet, plannedWeightValue, recordsBesides } from '@/model/workouts/prefill/plannedValues';
import { applyEntryOverride, findEntryOverride } from '@/model/workouts/sets/entryOverride';
import type { WorkoutRecords } from '@/model/workouts/workoutRecords';
import { chatExerciseFromPlan } from './chatExercise';
import type { ChatQuote } from './chatMessages';

/**
 * Carries the snapshot that goes into a message, plus what the picker needs. The entry's id tells
 * apart two rows of the same exercise in one day.
 */
export interface ChatPlanRow extends ExerciseSnapshot {
  readonly entryId: string;
  readonly exerciseId: string;
  readonly description: string;
}

/** The card that the coach is writing. */
export interface ChatExerciseDraft extends ChatQuote {
  readonly body: string;
  /**
   * Tells a card with the numbers of a session's plan from one taken out of the library, which has
   * none.
   */
  readonly source: 'session' | 'library';
}

type PlanBooks = WorkoutRecords & Pick<AppState, 'programs' | 'exercises' | 'sessionExerciseOverrides'>;

/** The session's program day as the session will run it: by what is planned for the session itself, where it has a plan. */
export function chatPlanExercises(session: Session, books: PlanBooks): ChatPlanRow[] {
  // The session's own records are set aside, or a workout already under way would offer its own
  // weights as the previous ones.
  const past = recordsBesides(books, session.id);
  const planned = coachPlanRows(session.id, books);
  // Without a program day the list is empty. The day also fixes the rows and their order, so a
  // plan for an exercise outside it is not shown.
  return (sessionProgramDay(session, books.programs)?.exercises ?? []).map((stored) => {
    const override = findEntryOverride(books.sessionExerciseOverrides, session.id, stored.id);
    // The override is applied first, because the lookups below use the resulting entry.
    const entry = applyEntryOverride(stored, override);
    const exercise = byId(books.exercises).get(entry.exerciseId);
    const ofExercise = planned.filter(({ exerciseId }) => exerciseId === entry.exerciseId);
    // An exact match by entry wins, which matters when an exercise occurs twice in the day.
    // Otherwise the first plan for the same exercise is taken.
    const ofSession = ofExercise.find(({ entryId }) => entryId === entry.id) ?? ofExercise[0];
    // As on the client's phone: the program's own sets, until he has done the exercise.
    const isNew = !override && !hasHistorySet(past, entry, session.clientId);
    // A weight set for this session goes before the one derived from history, and 0 counts as set.
    const weight = override?.weight ?? plannedWeightValue(past, entry, session.clientId);
    // Repetitions set for this session switch the earlier cardio off. The result is then false,
    // and spreading false adds no fields.
    const lastCardio = override?.reps === undefined && lastCardioSetsOf(entry, session, books, weight);
    // Later spreads win: the derived weight replaces the entry's, and the last cardio sets replace
    // the planned ones.
    const ofProgram = isNew
      ? programSetsOf(entry)
      : { ...entry, weight, plannedSets: entry.plan?.sets ?? NONE, ...lastCardio };
    // The session's plan goes before everything derived above. An exercise missing from the
    // library is named by its id. The rest is set after the spread, since the quoted snapshot
    // always has null there.
    return {
      ...chatExerciseFromPlan({ ...(ofSession ?? ofProgram), name: exercise?.name ?? entry.exerciseId }),
      entryId: entry.id,
      exerciseId: entry.exerciseId,
      description: exercise?.description ?? '',
      restSec: entry.restSec,
    };
  });
}

/**
 * The entry's id and the description are taken out so that they don't travel inside the snapshot;
 * the description's first sentence becomes the suggested text.
 */
export function draftFromPlanRow({ entryId: _, exerciseId, description, ...exercise }: ChatPlanRow): ChatExerciseDraft {
  return { exerciseId, exercise, body: firstSentence(description), source: 'session' };
}

export function draftFromLibrary({ id, name, description }: Exercise): ChatExerciseDraft {
  // The library knows no numbers for this client, so all of them are null and the card shows just
  // the name.
  const exercise = { name, sets: null, reps: null, weight: null, restSec: null };
  return { exerciseId: id, exercise, body: firstSentence(description), source: 'library' };
}

export function firstSentence(text: string): string {
  // Blanks are collapsed first: the pattern's dot doesn't match a line break, and an end mark is
  // recognised by a plain space after it.
  const line = text.trim().replace(/\s+/g, ' ');
  // The shortest match wins, so the search stops at the first mark before a space or the end: «Вес
  // 2.5 кг! Не больше» gives «Вес 2.5 кг!».
  return /^.*?[.!?](?= |$)/.exec(line)?.[0] ?? line;
}
