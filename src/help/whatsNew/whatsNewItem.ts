import type { IconName } from '@/ui/icons/iconSet';

export type NewsRole = 'coach' | 'client';

type CoachTarget =
  | 'dashboard'
  | 'clients'
  | 'calendar'
  | 'finance'
  | 'profile'
  | 'partner'
  | 'settings'
  | `settings:${'regulation' | 'rewards' | 'availability' | 'appearance'}`;

type ClientTarget =
  | 'today'
  | 'schedule'
  | 'workouts'
  | 'progress'
  | 'balance'
  | 'profile'
  | 'settings'
  | 'regulation'
  | 'export'
  | 'friends';

export interface TargetOf {
  readonly coach: CoachTarget;
  readonly client: ClientTarget;
}

/** `tap` and `look` are test ids; one that ends in "*" stands for every id with that beginning. */
type ShowStep = { readonly say: string } & ({ readonly tap: string } | { readonly look: string });

/** A sentence with at most one drawn thing: a button, a caption or a filled field. */
export interface HowFrame {
  readonly text: string;
  readonly tap?: string;
  readonly primary?: true;
  readonly label?: string;
  readonly field?: string;
}

export interface WhatsNewItem<Target extends string = string> {
  readonly icon: IconName;
  /** Unique within its version and role: the note's screenshots are found by it. */
  readonly title: string;
  readonly text: string;
  /** The place that the note is about. */
  readonly go?: Target;
  /** With `go`: a tour of that place, which the sheet also plays as screenshots. */
  readonly show?: readonly ShowStep[];
  /** With `go`, in place of `show`: one or two test ids to point at, in the order in which they are met. */
  readonly spot?: readonly string[];
  /** Said at the last spot. */
  readonly hint?: string;
  /** Said while nothing to point at is on the screen. */
  readonly where?: string;
  /** Without `go`: played inside the sheet. */
  readonly how?: readonly HowFrame[];
}

/** By version, such as "14.5". */
export type WhatsNewTable = Readonly<
  Record<string, { readonly [Role in NewsRole]?: readonly WhatsNewItem<TargetOf[Role]>[] }>
>;

export interface WhatsNewEntry<Target extends string = string> {
  readonly version: string;
  readonly items: readonly WhatsNewItem<Target>[];
}
