/*
 * Turns a parsed voice order into actions on the app's state and a short Russian answer for the
 * screen. A switch on the order type hands the work to a helper; where a client or the running
 * session is needed, a guard finds it first and answers with a refusal if it cannot. Reads come
 * from the state passed in the context, writes go through its actions. Opening a client or a
 * session writes nothing here: the id in the result tells the caller where to go.
 */
import { isValidLocalDate } from '@/core/dates/localDate';
import { toLocalTimeString } from '@/core/dates/timeOfDay';
import { defined } from '@/core/fields';
import { createId } from '@/core/ids/createId';
import type { AppState } from '@/model/records/appState';
import type { Client } from '@/model/records/client';
import type { Session } from '@/model/records/session';
import type { WorkoutSet } from '@/model/records/workout';
import { withPairPackage } from '@/model/schedule/booking/requestSession';
import { overlapWarning } from '@/model/schedule/overlaps/overlapWarning';
import { sessionProgramDay } from '@/model/sessions/sessionProgramDay';
import { isHeldStatus } from '@/model/sessions/sessionStatus';
import { byId } from '@/model/slices/sliceIndex';
import { recommendForSets } from '@/model/workouts/advice/recommendationCard';
import { nextExerciseIndex } from '@/model/workouts/session/executions';
import { exerciseSetsInSession, nextSetIndex } from '@/model/workouts/session/sessionSets';
import { isCardioExercise } from '@/model/workouts/sets/cardio';
import { findEntryOverride } from '@/model/workouts/sets/entryOverride';
import { positiveWeight } from '@/model/workouts/sets/normalizePlan';
import { listSessionExercises, matchClientByName, matchSessionExercise } from '@/model/workouts/voice/spokenNames';
import { clientQueryAnswer, sessionsOfToday, todayQueryAnswer } from '@/model/workouts/voice/voiceAnswers';
import type { VoiceOrder } from '@/model/workouts/voice/voiceCommand';
import { executionsOfSession } from '@/model/workouts/workoutIndex';
import type { AppActions } from '@/state/actions/appActions';

/**
 * Taken when the order names a date but no time, so such a session lands at 10:00.
 */
const USUAL_TIME = '10:00';
/**
 * Answer for the two writes that can be turned down: ending a session and adding one.
 */
const CHOOSE_BLOCK_TEXT = 'Выберите блок для списания в редактировании тренировки';

interface ExecutionContext {
  readonly appState: AppState;
  readonly actions: Pick<
    AppActions,
    'executeVoiceAddSet' | 'completeExerciseManually' | 'finalizeSessionExercises' | 'updateSession' | 'addSession'
  >;
  readonly now: Date;
}

/** A refusal has changed nothing. A success may name a client or a session for the screen to open. */
export type CommandExecutionResult =
  | { readonly ok: false; readonly message: string }
  | { readonly ok: true; readonly message: string; readonly clientId?: string; readonly sessionId?: string };

/**
 * Narrows the order union to one member, so a helper can read the fields of its own command
 * without checking the type again.
 */
type Order<Type> = Extract<VoiceOrder, { readonly type: Type }>;

/**
 * The const assertion keeps `ok` a literal, which lets callers tell a refusal from a success by
 * that field alone.
 */
const refuse = (message: string) => ({ ok: false, message }) as const;
const say = (message: string) => ({ ok: true, message }) as const;

/**
 * The switch has no default: the return type excludes undefined, so under strict null checks an
 * order type added without a case here fails to compile.
 */
export function executeVoiceCommand(order: VoiceOrder, context: ExecutionContext): CommandExecutionResult {
  const { appState: state, actions, now } = context;
  switch (order.type) {
    case 'ADD_WORKOUT_SET':
      return withRunningSession(state, (session) => addSet(order, session, context));
    case 'NAVIGATE_CLIENT':
      return withClient(order.clientName, state, ({ id }) => ({ ...say('Клиент открыт'), clientId: id }));
    case 'QUERY_CLIENT':
      return withClient(order.clientName, state, (client) =>
        say(clientQueryAnswer(order.queryField, client, state, now)),
      );
    case 'QUERY_TODAY':
      return say(todayQueryAnswer(order.queryField, state, now));
    case 'START_SESSION':
      return startSession(order.clientName, context);
    case 'CONTINUE_WORKOUT':
      return withRunningSession(state, open);
    case 'END_SESSION':
      return withRunningSession(state, (session) => {
        // The status change comes first because it may be turned down. The exercises are finalized
        // only once it is accepted, so a refusal leaves them as they were.
        if (!actions.updateSession({ ...session, status: 'done' })) return refuse(CHOOSE_BLOCK_TEXT);
        actions.finalizeSessionExercises(session.id);
        return say('Тренировка завершена ✓');
      });
    case 'CREATE_SESSION':
      return withClient(
        order.clientName,
        state,
        (client) => createSession(order, client, context),
        `Несколько клиентов подходят под «${order.clientName}». Уточните имя`,
      );
  }
}

/**
 * Checks the count, the exercise name and the kind of exercise before the first write, so each
 * refusal here leaves the workout untouched. Then it saves the set and asks for a recommendation
 * on the sets including the new one, which may close the exercise.
 */
function addSet(order: Order<'ADD_WORKOUT_SET'>, session: Session, context: ExecutionContext): CommandExecutionResult {
  const { appState: state, actions, now } = context;
  const { reps, exerciseName: spoken } = order;
  // Null, 0, -3 and 2.5 are all refused; 1 is the smallest count that passes.
  if (reps === null || !Number.isInteger(reps) || reps < 1) return refuse('Некорректное количество повторений');
  const match = matchSessionExercise(spoken, listSessionExercises(session, state));
  if (match === 'not_found') return refuse(`Упражнение «${spoken}» не найдено в тренировке`);
  if (match === 'ambiguous') return refuse(`Упражнение «${spoken}» неоднозначно — уточните название`);

  const { exerciseId } = match;
  // A set recorded here carries repetitions and weight, while cardio is entered as time and
  // distance, so it is sent to the exercise card instead.
  if (isCardioExercise(byId(state.exercises).get(exerciseId))) {
    return refuse(`«${match.exerciseName}» — кардио: внесите время и дистанцию в карточке упражнения`);
  }
  const sessionId = session.id;
  const executions = executionsOfSession(state.exerciseExecutions, sessionId);
  // The larger index wins, so an exercise begun out of turn is not placed before those already
  // begun: a match at 1 with a next index of 3 gives 3. It matters only when a new execution is
  // created below.
  const exerciseIndex = Math.max(match.exerciseIndex, nextExerciseIndex(executions));
  // Decides whether the exercise still needs an execution record in this session; for a repeated
  // exercise null is passed instead, so no second record is made.
  const isNew = !executions.some((execution) => execution.exerciseId === exerciseId);
  // Read before the write. These sets give the new one its index, and later serve as the history
  // for the recommendation.
  const earlier = exerciseSetsInSession(state.workoutSets, sessionId, exerciseId);
  // Effort and technique get fixed values, as nothing in the order is read for them. The
  // completion time is the context's `now`, not a fresh clock reading.
  const set: WorkoutSet = defined({
    id: createId('ws'),
    sessionId,
    exerciseId,
    setIndex: nextSetIndex(earlier),
    reps,
    weight: positiveWeight(order.weightKg),
    effort: 2,
    techniqueStatus: 'good',
    completedAt: now.toISOString(),
  });
  // The spread of the match comes first so that the adjusted `exerciseIndex` replaces the one
  // found in the list.
  actions.executeVoiceAddSet(isNew ? { ...match, id: createId('ee'), sessionId, exerciseIndex } : null, set);

  // A session may have no program day, or the exercise may not be part of it. Then both the
  // planned entry and the override stay undefined, and the recommendation works from the sets
  // alone.
  const plannedEntry = sessionProgramDay(session, state.programs)?.exercises.find(
    (entry) => entry.exerciseId === exerciseId,
  );
  const override = plannedEntry && findEntryOverride(state.sessionExerciseOverrides, sessionId, plannedEntry.id);
  // The new set is appended by hand, since `earlier` was collected before it was saved.
  const currentSets = [...earlier, set];
  const card = recommendForSets({ session, exercise: { id: exerciseId }, currentSets, plannedEntry, override });
  // Runs after the set has been saved, so the closing set belongs to the exercise. The spoken
  // answer is the same whether or not the exercise is closed.
  if (card?.type === 'finish_exercise') actions.completeExerciseManually(sessionId, exerciseId);
  return say('Подход записан');
}

/**
 * Picks one of today's planned sessions and opens it; no action is called here. With a name the
 * choice is limited to that client, without one it goes by the clock.
 */
function startSession(clientName: string, { appState: state, now }: ExecutionContext): CommandExecutionResult {
  // Only an active session that is still planned blocks the start. One that has ended may still be
  // recorded as active, and must not stand in the way of the next.
  if (byId(state.sessions).get(state.activeWorkoutSessionId ?? '')?.status === 'planned') {
    return refuse('Тренировка уже идёт');
  }
  const planned = sessionsOfToday(state.sessions, now).filter(({ status }) => status === 'planned');
  if (clientName) {
    return withClient(clientName, state, ({ id, name }) => {
      // Takes the client's first planned session in list order, whatever its hour, so one whose
      // time has passed can still be opened.
      const own = planned.find(({ clientId }) => clientId === id);
      return own ? open(own) : refuse(`У ${name} нет запланированных тренировок сегодня`);
    });
  }
  // Times are compared as text, which follows the clock for zero-padded hours and minutes. With
  // sessions at 09:00 and 15:00, a start at 14:20 opens the one at 15:00; at 16:00 none is left
  // ahead, so the first planned one is taken.
  const next = planned.find(({ time }) => time >= toLocalTimeString(now)) ?? planned[0];
  return next ? open(next) : refuse('Нет запланированных тренировок на сегодня');
}

/**
 * Builds the session, checks its date and time, and only then calls `addSession`, whose falsy
 * result becomes the request to choose a block.
 */
function createSession(order: Order<'CREATE_SESSION'>, client: Client, { appState, actions }: ExecutionContext) {
  const session = spokenSession(order, client);
  const { date, time } = session;
  // The backend refuses such a row, and it would never be saved.
  if (!isValidLocalDate(date) || !/^([01]\d|2[0-3]):[0-5]\d$/.test(time)) return refuse('Не понял дату или время');
  return actions.addSession(withPairPackage(session, appState))
    ? say('Тренировка создана ✓')
    : refuse(CHOOSE_BLOCK_TEXT);
}

/** What else takes the hour that he is about to give away; null for every other command. */
export function spokenSessionOverlap(order: VoiceOrder, state: AppState): string | null {
  if (order.type !== 'CREATE_SESSION') return null;
  // An unknown or ambiguous name gives no warning here, because executing the same order refuses
  // it with its own message.
  const client = matchClientByName(order.clientName, state.clients);
  // The session built for this check is thrown away. Execution builds another with a different id,
  // so the id must not be kept to find the saved session.
  return typeof client === 'string' ? null : overlapWarning([spokenSession(order, client)], state);
}

/**
 * Shared by the creation and the overlap check, so both look at the same date and hour, including
 * the default time. No program is attached.
 */
function spokenSession({ date, time }: Order<'CREATE_SESSION'>, client: Client): Session {
  return {
    id: createId('se'),
    clientId: client.id,
    programId: null,
    dayId: null,
    date,
    time: time ?? USUAL_TIME,
    status: 'planned',
    comment: '',
    sessionType: null,
  };
}

/**
 * Leaves the state alone; the session id in the result is what makes the caller show the workout.
 */
function open({ id }: Session): CommandExecutionResult {
  return { ...say('Тренировка открыта'), sessionId: id };
}

/**
 * Guard for the commands that need a workout in progress. It passes on only a session that is both
 * active and still planned; a missing id, a missing record and a finished session each get their
 * own refusal.
 */
function withRunningSession(state: AppState, go: (session: Session) => CommandExecutionResult): CommandExecutionResult {
  if (!state.activeWorkoutSessionId) return refuse('Нет активной тренировки');
  const session = byId(state.sessions).get(state.activeWorkoutSessionId);
  if (!session) return refuse('Тренировка не найдена');
  if (isHeldStatus(session.status)) return refuse('Тренировка уже завершена');
  // A session to which the client did not come stays the active one.
  return session.status === 'planned' ? go(session) : refuse('Нет активной тренировки');
}

/**
 * Guard for commands that name a client. `go` runs only on a single match; the caller may replace
 * the text for several matches, as session creation does to ask for a more exact name.
 */
function withClient(
  spoken: string,
  state: AppState,
  go: (client: Client) => CommandExecutionResult,
  ambiguousText = `Несколько клиентов совпадают с «${spoken}»`,
): CommandExecutionResult {
  const match = matchClientByName(spoken, state.clients);
  if (match === 'not_found') return refuse(`Клиент «${spoken}» не найден`);
  return match === 'ambiguous' ? refuse(ambiguousText) : go(match);
}
