/*
 * Checks withKeptPackages, which gets a backup and the current state and brings over from the
 * latter what belongs to a sold package. The one test builds both states and compares the ids in
 * each list of the result. It then takes the contract events away to see that nothing is brought
 * over.
 */
import { expect, test } from 'vitest';
import {
  aClient,
  aContract,
  anEvent,
  anExercise,
  aPayment,
  aProgram,
  aService,
  aSession,
  aSet,
  aState,
  aVariant,
} from '@/model/testing/samples';
import { withKeptPackages } from './keptPackages';

test('a package sold after the backup stays with its money, its sessions and whoever trained on it', () => {
  const backup = aState({
    clients: [aClient({ id: 'known' })],
    payments: [aPayment({ id: 'old', clientId: 'known' })],
  });
  // Alike but for the id. `sold` gets an activation event below and `draft` gets none, so `draft`
  // stays behind.
  const [sold, draft] = ['sold', 'draft'].map((id) =>
    aContract({ id, clientId: 'known', serviceVariantId: 'variant' }),
  );
  // All three clients have the same payer, so that alone brings nobody over: `ward` comes with the
  // session `held`, which is charged to the package, while `stranger` has just a session without
  // one.
  const current = aState({
    clients: ['known', 'ward', 'stranger'].map((id) => aClient({ id, payerClientId: 'known' })),
    services: [aService({ id: 'service' }), aService({ id: 'unsold' })],
    serviceVariants: [aVariant({ id: 'variant', serviceId: 'service' })],
    activeContracts: [sold, draft].flatMap((contract) => contract ?? []),
    contractEvents: [anEvent({ id: 'event', contractId: 'sold', type: 'contract_activated' })],
    payments: [
      aPayment({ id: 'paid', clientId: 'known', contractId: 'sold' }),
      aPayment({ id: 'refund', clientId: 'known', contractId: null }),
    ],
    programs: ['followed', 'other'].map((id) => aProgram({ id })),
    sessions: [
      aSession({ id: 'held', clientId: 'ward', contractId: 'sold', programId: 'followed' }),
      aSession({ id: 'free', clientId: 'known' }),
      aSession({ id: 'trial', clientId: 'stranger' }),
    ],
    exercises: ['lift', 'unused'].map((id) => anExercise({ id })),
    workoutSets: [aSet({ id: 'set', sessionId: 'held', exerciseId: 'lift' })],
  });

  const restored = withKeptPackages(backup, current);
  const idsOf = (records: readonly { readonly id: string }[] = []) => records.map(({ id }) => id);
  expect({
    clients: idsOf(restored.clients),
    services: idsOf(restored.services),
    variants: idsOf(restored.serviceVariants),
    packages: idsOf(restored.activeContracts),
    events: idsOf(restored.contractEvents),
    payments: idsOf(restored.payments),
    programs: idsOf(restored.programs),
    sessions: idsOf(restored.sessions),
    exercises: idsOf(restored.exercises.filter(({ source }) => source !== 'builtin')),
    sets: idsOf(restored.workoutSets),
  }).toEqual({
    clients: ['known', 'ward'],
    services: ['service'],
    variants: ['variant'],
    packages: ['sold'],
    events: ['event'],
    payments: ['old', 'paid'],
    programs: ['followed'],
    sessions: ['held'],
    exercises: ['lift'],
    sets: ['set'],
  });
  // Without events `sold` isn't kept either, although a payment and a session still name it. toBe
  // asks for the backup object itself, not for an equal copy.
  expect(withKeptPackages(backup, { ...current, contractEvents: [] })).toBe(backup);
});
