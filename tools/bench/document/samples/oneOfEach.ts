import { createDemoAppState } from '@/model/document/demoState';
import type { AppAction, AppActionType } from '@/state/appReducer';
import { moneyActions } from './moneyActions';
import { peopleActions } from './peopleActions';
import type { Stage } from './stage';
import { trainingActions } from './trainingActions';

/** The type makes the compiler ask for a sample of every new kind of action. */
export function oneOfEach(stage: Stage): { readonly [Type in AppActionType]: AppAction<Type> } {
  return {
    ...peopleActions(stage),
    ...trainingActions(stage),
    ...moneyActions(stage),
    RECONCILE_CONTRACTS: { type: 'RECONCILE_CONTRACTS', payload: { now: new Date().toISOString() } },
    RESET_DEMO: { type: 'RESET_DEMO', payload: createDemoAppState() },
    RESET_ALL_DATA: { type: 'RESET_ALL_DATA' },
    IMPORT_STATE: { type: 'IMPORT_STATE', payload: structuredClone(stage.state) },
  };
}

/** Sound books need no reconciling, and finding that out is its everyday work. */
export function changesNothing({ type }: AppAction): boolean {
  return type === 'RECONCILE_CONTRACTS';
}
