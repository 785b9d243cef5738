/*
 * Applies changes to the regulation record and to the policy overrides kept per client. Edits of
 * single fields are laid over the stored regulation by editRegulation, and a complete record goes
 * straight to setRegulation. Both ways end in the same comparison, so saving equal values yields
 * UNCHANGED.
 */
import type { Patch } from '@/core/fields';
import { patched, sameValue } from '@/core/fields';
import type { AppState } from '@/model/records/appState';
import type { ClientPolicyOverride, Regulation } from '@/model/records/regulation';
import { upsertWhere, without } from '@/model/slices/listEdits';
import { type Changes, type Effects, UNCHANGED } from './effect';

export const regulationEffects = {
  CONFIGURE_REGULATION: (state, fields: Pick<Regulation, 'workModel' | 'cancellationWindowHours' | 'configuredAt'>) =>
    editRegulation(state, fields),

  SET_REGULATION: (state, regulation: Regulation) => setRegulation(state, regulation),

  UPDATE_REGULATION: (state, fields: Patch<Regulation>) => editRegulation(state, fields),

  DISMISS_REGULATION_WIZARD: (state) => editRegulation(state, { wizardDismissed: true }),

  SET_REGULATION_SCOPE_DECISION: (state, { decision }: { decision: string | null }) =>
    editRegulation(state, { scopeDecision: decision }),

  SET_REWARDS_ENABLED: (state, { enabled }: { enabled: boolean }) => editRegulation(state, { rewardsEnabled: enabled }),

  // The client id is the key of an override: a new one takes the place of that client's earlier
  // one instead of standing beside it.
  SET_CLIENT_POLICY_OVERRIDE: ({ clientPolicyOverrides }, override: ClientPolicyOverride) => ({
    clientPolicyOverrides: upsertWhere(
      clientPolicyOverrides,
      ({ clientId }) => clientId === override.clientId,
      override,
    ),
  }),

  REMOVE_CLIENT_POLICY_OVERRIDE: ({ clientPolicyOverrides }, { clientId }: { clientId: string }) => ({
    clientPolicyOverrides: without(clientPolicyOverrides, (override) => override.clientId === clientId),
  }),
} satisfies Effects;

function editRegulation(state: AppState, fields: Patch<Regulation>): Changes {
  return setRegulation(state, patched(state.regulation, fields));
}

function setRegulation(state: AppState, regulation: Regulation): Changes {
  // Compared by value, not by reference, because patched may build a new object with equal
  // content. Enabling rewards that are already enabled therefore changes nothing.
  return sameValue(state.regulation, regulation) ? UNCHANGED : { regulation };
}
