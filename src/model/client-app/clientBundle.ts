import type { SharedPairSlot } from '@/model/money/bonus/pairBonusLedger';
import type { SharedPackage } from '@/model/money/sharing/sharedPackages';
import type { ProgramOffer } from '@/model/money/shop/programOffers';
import type { About } from '@/model/profile/about';
import type { CoachBirthday } from '@/model/profile/coachBirthday';
import type { Contacts } from '@/model/profile/contacts';
import type { AppState } from '@/model/records/appState';
import type { Client } from '@/model/records/client';
import type { ClientWorkout } from '@/model/records/clientWorkout';
import type { Contract } from '@/model/records/contract';
import type { Announcement, ClientPoll } from '@/model/records/poll';
import type { ProgramAssignment } from '@/model/records/program';
import type { ClientPolicyOverride } from '@/model/records/regulation';
import type { RewardGrant, RewardRule } from '@/model/records/reward';
import type { Service, ServiceVariant } from '@/model/records/service';
import type { Session } from '@/model/records/session';

/** The slices of the coach's document of which a client gets his own share, under the same names. */
type SharedSlices = Pick<
  AppState,
  | 'sessions'
  | 'programs'
  | 'exercises'
  | 'workoutSets'
  | 'exerciseExecutions'
  | 'sessionExerciseOrders'
  | 'exerciseSetups'
  | 'payments'
  | 'contractEvents'
  | 'paymentClaims'
  | 'packagePurchases'
  | 'programPurchases'
  | 'regulation'
  | 'availabilityRules'
  | 'bookingRequests'
  | 'bodyCompositionAnalyses'
  | 'bodyCompositionGoals'
  | 'bodyMeasurements'
  | 'exerciseGoals'
  | 'workoutMessages'
>;

/** Everything that a client's screens show. Like the coach's document, it is never changed in place. */
export interface ClientBundle extends SharedSlices {
  readonly coachUserId: string;
  readonly coachName: string | null;
  readonly coachContact: Contacts;
  readonly coachAbout: About;
  readonly coachBirthday: CoachBirthday | null;
  /** Null when the coach has removed the card. The name on it is blank: his own is `selfName`. */
  readonly client: Client | null;
  readonly selfName: string | null;
  readonly email: string;
  readonly contracts: readonly Contract[];
  /** The packages that he uses without owning them: his pair partner's, then his family payer's. */
  readonly pairPackages: readonly SharedPackage[];
  /** His own, and his payer's. */
  readonly overrides: readonly ClientPolicyOverride[];
  readonly announcements: readonly Announcement[];
  readonly polls: readonly ClientPoll[];
  readonly rewards: ClientRewards;
  readonly selfWorkoutsEnabled: boolean;
  readonly clientEditSetsEnabled: boolean;
  readonly clientEditExercisesEnabled: boolean;
  readonly clientWorkouts: readonly ClientWorkout[];
  readonly wards: readonly Ward[];
  readonly wardSessions: readonly Session[];
  readonly shop: ShopCatalogue;
  readonly programAssignments: readonly ProgramAssignment[];
  readonly programShop: readonly ProgramOffer[];
  /** Parts that have never been read: they look empty, and what is computed from them may be wrong. */
  readonly missing: readonly (keyof ClientBundle)[];
}

/** Screens are shown only while the card exists. */
export interface LinkedBundle extends ClientBundle {
  readonly client: Client;
}

export interface ClientRewards {
  readonly enabled: boolean;
  readonly rules: readonly RewardRule[];
  readonly grants: readonly RewardGrant[];
  /** The ids of packages that he has had and that are no longer sold. */
  readonly offSale: readonly string[];
  /** His sessions in which he trains together with another client. */
  readonly shared: readonly SharedPairSlot[];
}

/** A family member whom the client pays for and may look after. */
export type Ward = Pick<Client, 'id' | 'name' | 'gender'>;

export interface ShopCatalogue {
  readonly services: readonly Service[];
  readonly variants: readonly ServiceVariant[];
}

export function isLinked(bundle: ClientBundle): bundle is LinkedBundle {
  return bundle.client !== null;
}
