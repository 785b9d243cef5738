/*
 * Builds the bundle a client app would receive, for tests. It layers three sources: an empty app
 * state, defaults for a sample client and coach, then the caller's fields.
 */
import type { LinkedBundle } from '@/model/client-app/clientBundle';
import { emptyAbout } from '@/model/profile/about';
import { emptyContacts } from '@/model/profile/contacts';
import { aClient, aState } from './samples';

/** The data of the sample client, who has nothing yet. */
export function aBundle(fields: Partial<LinkedBundle> = {}): LinkedBundle {
  // The spread order sets who wins: later entries replace earlier ones, so `fields` must stay
  // last. A list given there replaces the default whole, with no merging.
  return {
    ...aState(),
    coachUserId: 'coach',
    coachName: 'Алексей Корнев',
    coachContact: emptyContacts,
    coachAbout: emptyAbout,
    coachBirthday: null,
    client: aClient(),
    selfName: 'Анна',
    email: 'anna@example.com',
    contracts: [],
    pairPackages: [],
    overrides: [],
    announcements: [],
    polls: [],
    rewards: { enabled: false, rules: [], grants: [], offSale: [], shared: [] },
    selfWorkoutsEnabled: false,
    clientEditSetsEnabled: false,
    clientEditExercisesEnabled: false,
    clientWorkouts: [],
    wards: [],
    wardSessions: [],
    shop: { services: [], variants: [] },
    programAssignments: [],
    programShop: [],
    missing: [],
    ...fields,
  };
}
