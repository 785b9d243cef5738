import { nowInstant } from '@/core/dates/instant';
import type { Patch } from '@/core/fields';
import type { ClientPolicyOverride, Regulation } from '@/model/records/regulation';
import type { ActionContext } from './actionContext';

export function regulationActions({ dispatch }: ActionContext) {
  return {
    /** The wizard opens only when it is asked for, so closing it has nothing to remember. */
    dismissRegulationWizard: () => dispatch({ type: 'DISMISS_REGULATION_WIZARD' }),

    configureRegulation: (
      workModel: Regulation['workModel'],
      cancellationWindowHours: Regulation['cancellationWindowHours'],
    ) =>
      dispatch({
        type: 'CONFIGURE_REGULATION',
        payload: { workModel, cancellationWindowHours, configuredAt: nowInstant() },
      }),

    /** A field given without a value is removed; those not given stay. */
    updateRegulation: (fields: Patch<Regulation>) => dispatch({ type: 'UPDATE_REGULATION', payload: fields }),

    setClientPolicyOverride: (override: ClientPolicyOverride) =>
      dispatch({ type: 'SET_CLIENT_POLICY_OVERRIDE', payload: override }),
    removeClientPolicyOverride: (clientId: string) =>
      dispatch({ type: 'REMOVE_CLIENT_POLICY_OVERRIDE', payload: { clientId } }),
  };
}
