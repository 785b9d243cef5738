import { createContext, type ReactNode, useContext, useMemo } from 'react';
import type { AppState } from '@/model/records/appState';
import { mergeCoachWorkoutsIntoState } from '@/model/workouts/coach/coachWorkoutView';
import type { AppActions } from './actions/appActions';
import { coachWorkoutActions } from './actions/coachWorkoutActions';
import { useAppActions, useAppSelector, useGetAppState } from './store/storeHooks';

interface CoachWorkoutScopeValue {
  readonly kind: 'coach';
  readonly name: string;
  readonly workoutId: string;
}

const CoachWorkoutContext = createContext<CoachWorkoutScopeValue | null>(null);

/** The screens of a client's workout, put inside it, serve one of the coach's own. */
export function CoachWorkoutScope({
  workoutId,
  children,
}: {
  readonly workoutId: string;
  readonly children: ReactNode;
}) {
  const scope = useMemo(() => ({ kind: 'coach', name: 'Моя тренировка', workoutId }) as const, [workoutId]);
  return <CoachWorkoutContext value={scope}>{children}</CoachWorkoutContext>;
}

/** Null in a client's session. */
export function useCoachWorkoutContext(): CoachWorkoutScopeValue | null {
  return useContext(CoachWorkoutContext);
}

/** Inside a scope, the document in which the coach is one more client. */
export function useWorkoutScopedState(): AppState {
  return useWorkoutSelector((state) => state);
}

/** `useAppSelector` over that document: the console of either kind of workout is redrawn only for what it shows. */
export function useWorkoutSelector<T>(select: (state: AppState) => T): T {
  const isOwn = useCoachWorkoutContext() !== null;
  return useAppSelector(isOwn ? (state) => select(mergeCoachWorkoutsIntoState(state)) : select);
}

export function useWorkoutActions(): AppActions {
  const actions = useAppActions();
  const getState = useGetAppState();
  const scope = useCoachWorkoutContext();
  return useMemo(
    () => (scope ? coachWorkoutActions(actions, getState, scope.workoutId) : actions),
    [actions, getState, scope],
  );
}

/** `useGetAppState` over that document. */
export function useGetWorkoutState(): () => AppState {
  const getState = useGetAppState();
  const isOwn = useCoachWorkoutContext() !== null;
  return useMemo(() => (isOwn ? () => mergeCoachWorkoutsIntoState(getState()) : getState), [getState, isOwn]);
}
