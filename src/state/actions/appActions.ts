/*
 * Joins the actions of all areas into one flat object. Each factory receives the same context, so
 * they read one document, dispatch into one store and share what the context tracks.
 */
import { accountActions } from './accountActions';
import type { ActionContext } from './actionContext';
import { bodyActions } from './bodyActions';
import { bookingActions } from './bookingActions';
import { clientActions } from './clientActions';
import { clientCardActions } from './clientCardActions';
import { contractActions } from './contractActions';
import { goalActions } from './goalActions';
import { libraryActions } from './libraryActions';
import { liveWorkoutActions } from './liveWorkoutActions';
import { messageActions } from './messageActions';
import { paymentActions } from './paymentActions';
import { purchaseActions } from './purchaseActions';
import { regulationActions } from './regulationActions';
import { rewardActions } from './rewardActions';
import { scheduleActions } from './scheduleActions';
import { serviceActions } from './serviceActions';
import { sessionActions } from './sessionActions';
import { workoutActions } from './workoutActions';

/**
 * Derived from the factory, so a member added to a group appears in the type without a second
 * declaration.
 */
export type AppActions = Readonly<ReturnType<typeof createAppActions>>;

/** Everything that a screen can do to the coach's document. The members may be passed around on their own. */
export function createAppActions(context: ActionContext) {
  // Names must be unique across the groups, because a later spread replaces an earlier member of
  // the same name. Each factory runs once per call, so what it keeps in its closure, such as the
  // pending load in `accountActions`, belongs to this one object.
  return {
    ...clientActions(context),
    ...clientCardActions(context),
    ...messageActions(context),
    ...libraryActions(context),
    ...sessionActions(context),
    ...workoutActions(context),
    ...liveWorkoutActions(context),
    ...scheduleActions(context),
    ...bookingActions(context),
    ...serviceActions(context),
    ...contractActions(context),
    ...paymentActions(context),
    ...purchaseActions(context),
    ...rewardActions(context),
    ...bodyActions(context),
    ...goalActions(context),
    ...regulationActions(context),
    ...accountActions(context),
  };
}
