import { patched } from '@/core/fields';
import { createEmptyAppState } from '@/model/document/emptyState';
import { normalizeAppState } from '@/model/document/normalizeAppState';
import type { StoredDocument } from '@/model/document/storedDocument';
import type { ById, WorkoutAction } from '@/model/records/action';
import type { AppState } from '@/model/records/appState';
import { applyCoachWorkoutAction } from '@/model/workouts/coach/coachWorkoutEngine';
import { bodyEffects } from './reducer/bodyEffects';
import { clientEffects } from './reducer/clientEffects';
import { contractEffects } from './reducer/contractEffects';
import type { Changes, Effects } from './reducer/effect';
import { goalEffects } from './reducer/goalEffects';
import { libraryEffects } from './reducer/libraryEffects';
import { paymentEffects } from './reducer/paymentEffects';
import { regulationEffects } from './reducer/regulationEffects';
import { rewardEffects } from './reducer/rewardEffects';
import { scheduleEffects } from './reducer/scheduleEffects';
import { serviceEffects } from './reducer/serviceEffects';
import { sessionEffects } from './reducer/sessionEffects';
import { workoutEffects } from './reducer/workoutEffects';

const documentEffects = {
  IMPORT_STATE: (_, document: StoredDocument) => normalizeAppState(document),
  RESET_DEMO: (_, demo: AppState) => demo,
  RESET_ALL_DATA: () => createEmptyAppState(),
  COACH_WORKOUT_ENGINE: (state, { id, action }: ById & { action: WorkoutAction }): Changes =>
    applyCoachWorkoutAction(state, id, action, appReducer),
} satisfies Effects;

const effects = {
  ...clientEffects,
  ...libraryEffects,
  ...regulationEffects,
  ...sessionEffects,
  ...workoutEffects,
  ...serviceEffects,
  ...contractEffects,
  ...paymentEffects,
  ...rewardEffects,
  ...scheduleEffects,
  ...bodyEffects,
  ...goalEffects,
  ...documentEffects,
};

export type AppActionType = keyof typeof effects;

/** One action of the given types: its payload, if it has one, and what travels beside the payload. */
export type AppAction<Type extends AppActionType = AppActionType> = {
  [T in Type]: { readonly type: T } & FieldsOf<Parameters<(typeof effects)[T]>>;
}[Type];

type FieldsOf<Arguments> = Arguments extends [AppState, infer Payload, infer Extras]
  ? { readonly payload: Payload } & Extras
  : Arguments extends [AppState, infer Payload]
    ? { readonly payload: Payload }
    : { readonly payload?: never };

/**
 * The only code that makes a new version of the document. It reads no clock and makes no ids. An action that changes
 * nothing gives the very same document; any other shares with the old one every slice and record that it left alone.
 */
export function appReducer(state: AppState, action: AppAction): AppState {
  if (!Object.hasOwn(effects, action.type)) return state;
  // `AppAction` pairs each type with the payload of its own effect, which the compiler can't follow through a look-up.
  const effect = effects[action.type] as (state: AppState, payload: unknown, extras: unknown) => Changes;
  return patched(state, effect(state, action.payload, action));
}

/** They bring in what other people changed on the server, so there is nothing to save. */
const SERVER_MERGE_ACTIONS: ReadonlySet<AppActionType> = new Set([
  'MERGE_BOOKING_REQUESTS',
  'MERGE_CLIENT_ENTRIES',
  'MERGE_PAYMENT_CLAIMS',
  'MERGE_PACKAGE_PURCHASES',
  'MERGE_PROGRAM_PURCHASES',
  'MERGE_FRIEND_REQUESTS',
  'MERGE_WORKOUT_MESSAGES',
  'MERGE_BODY_COMPOSITION_ANALYSES',
  'MERGE_BODY_MEASUREMENTS',
  'MERGE_CLIENT_FACTS',
]);

export function isSaveRelevantChange(previous: AppState, next: AppState, action: AppAction): boolean {
  return next !== previous && !SERVER_MERGE_ACTIONS.has(action.type);
}
