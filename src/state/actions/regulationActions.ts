import { nowInstant } from '@/core/dates/instant';
import { todayLocalDate } from '@/core/dates/localDate';
import type { Patch } from '@/core/fields';
import { newContractEvent } from '@/model/money/contracts/contractEvents';
import { deferralExtensions } from '@/model/money/packages/expiryDeferral';
import type { ClientPolicyOverride, Regulation } from '@/model/records/regulation';
import { type AppAction, appReducer } from '@/state/appReducer';
import { type ActionContext, stampNow } from './actionContext';
import { leaveExtensions } from './issueContract';

export function regulationActions({ dispatch, getState }: ActionContext) {
  /**
   * New rules must not let a package burn that ran past its date under the old ones. One that prolongs packages by the
   * coach's leaves also holds for those that he has entered before.
   */
  function changeRules(change: AppAction): void {
    const state = getState();
    const stamp = stampNow();
    const extensions = deferralExtensions(state.activeContracts, state, appReducer(state, change), todayLocalDate());
    dispatch(
      change,
      ...extensions.map(({ contractId, days }): AppAction => {
        const details = { delta: days, reason: 'Отсрочка конца пакета: дни считаются с сегодняшнего' };
        const event = newContractEvent(contractId, 'contract_expiry_extended', stamp, details);
        return { type: 'EXTEND_CONTRACT_EXPIRY', payload: { contractId, event } };
      }),
    );
    const changed = getState();
    dispatch(...leaveExtensions(changed.activeContracts, changed, stamp));
  }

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
    updateRegulation: (fields: Patch<Regulation>) => changeRules({ type: 'UPDATE_REGULATION', payload: fields }),

    setClientPolicyOverride: (override: ClientPolicyOverride) =>
      changeRules({ type: 'SET_CLIENT_POLICY_OVERRIDE', payload: override }),
    removeClientPolicyOverride: (clientId: string) =>
      changeRules({ type: 'REMOVE_CLIENT_POLICY_OVERRIDE', payload: { clientId } }),
  };
}
