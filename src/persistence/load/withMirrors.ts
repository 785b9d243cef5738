/*
 * Fills the gaps in a loaded document from the slices mirrored on the device. The choice is made
 * kind by kind: one loaded record is enough for the mirror of that kind to be ignored, and the two
 * are not mixed. Mirrored records that hang on a client or a session pass only if the loaded state
 * has it.
 */
import type { AppState } from '@/model/records/appState';
import { byId } from '@/model/slices/sliceIndex';
import type { MirroredSlices } from '@/persistence/offline/mirrors';
import type { CloudDocument } from '@/persistence/save/cloudState';
import { ofSessions } from './readWorkouts';

/** Where the server has nothing of a kind, what the device last saved, as far as its clients and sessions exist. */
export function withMirrors({ state, hasRegulation }: CloudDocument, mirrored: MirroredSlices): AppState {
  const orMirrored = <T>(loaded: readonly T[], mirror: readonly T[], fits: (record: T) => boolean = () => true) =>
    loaded.length > 0 ? loaded : mirror.filter(fits);
  const hasClient = ({ clientId }: { readonly clientId: string }) => byId(state.clients).has(clientId);
  const hasSession = (id: string) => byId(state.sessions).has(id);

  // A variant refers to its service, so both lists come from one side: a single loaded variant
  // keeps the mirror out of both.
  const { services, serviceVariants } = state.services.length + state.serviceVariants.length > 0 ? state : mirrored;
  // Settled before the payments: a mirrored one that names a contract is kept only if this list
  // has it.
  const activeContracts = orMirrored(state.activeContracts, mirrored.activeContracts, hasClient);
  const mirroredOrders = Object.entries(mirrored.sessionExerciseOrders).filter(([id]) => hasSession(id));
  // The sets decide for the executions too: with one set loaded, both lists stay as loaded.
  const needsWorkouts = state.workoutSets.length === 0;

  return {
    ...state,
    ...(needsWorkouts &&
      ofSessions(state.sessions, {
        exerciseExecutions: orMirrored(state.exerciseExecutions, mirrored.exerciseExecutions),
        workoutSets: mirrored.workoutSets,
      })),
    sessionExerciseOrders:
      Object.keys(state.sessionExerciseOrders).length > 0
        ? state.sessionExerciseOrders
        : Object.fromEntries(mirroredOrders),
    sessionExerciseOverrides: orMirrored(
      state.sessionExerciseOverrides,
      mirrored.sessionExerciseOverrides,
      (override) => hasSession(override.sessionId),
    ),
    services,
    serviceVariants,
    activeContracts,
    payments: orMirrored(
      state.payments,
      mirrored.payments,
      (payment) => hasClient(payment) && (!payment.contractId || byId(activeContracts).has(payment.contractId)),
    ),
    regulation: hasRegulation ? state.regulation : mirrored.regulation,
    clientPolicyOverrides: orMirrored(state.clientPolicyOverrides, mirrored.clientPolicyOverrides, hasClient),
  };
}
