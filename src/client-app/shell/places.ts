import type { UpdateData } from '@/client-app/data/bundleKeeper';
import type { Watched } from '@/core/cell';
import type { LinkedBundle, Ward } from '@/model/client-app/clientBundle';

export type ClientTabId = 'today' | 'schedule' | 'workouts' | 'progress' | 'balance' | 'profile';
type ProfileSubScreenId = 'regulation' | 'settings' | 'body' | 'ward' | 'friends' | 'export';
export type ClientScreenId = ClientTabId | ProfileSubScreenId | 'plan';

/** A screen, with what it is opened on. Nothing of one place outlives the move to the next. */
export interface ClientPlace {
  readonly screen: ClientScreenId;
  /** Whom `ward` shows. */
  readonly ward?: Ward;
  /** `body` opens its form for a new analysis at once. */
  readonly openAdd?: true;
  /** The session whose `plan` is opened from home. */
  readonly sessionId?: string;
  /** `plan` opens with the session's chat. */
  readonly withChat?: true;
}

export interface ClientNavigation {
  go(screen: ClientScreenId, openedOn?: Omit<ClientPlace, 'screen'>): void;
  /** With the code of an invitation that he has at hand. */
  switchCoach(code?: string): void;
  openFeedback(): void;
  signOut(): void;
}

/** The client's data and the one way to change it. */
export interface BundleProps {
  readonly data: LinkedBundle;
  readonly updateData: UpdateData;
}

/** What the shell gives to every screen. */
export interface ClientScreenProps extends BundleProps {
  readonly place: ClientPlace;
  readonly navigation: ClientNavigation;
  /** Rises after every background refresh. */
  readonly liveTick: Watched<number>;
}
