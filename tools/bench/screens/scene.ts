import type { Page } from 'playwright-core';
import type { SeededCoach } from '../../seed/seedTestBackend';

/** A file `<name>.scene.ts` of this folder exports one as `scene`. It begins on the home screen of its role. */
export interface Scene {
  /** The client is the seeded regular. */
  readonly role: 'coach' | 'client';
  play(page: Page, time: Stopwatch, seeded: SeededCoach): Promise<void>;
}

export interface Step {
  /** Ends with the tap or the key that is timed. `round` counts from 0. */
  act(round: number): Promise<unknown>;
  /** The CSS selector of what appears in answer. Without one, the answer is the next painted frame. */
  readonly shows?: string;
  /** Brings the screen back to where `act` can be done again. */
  undo?(): Promise<unknown>;
}

/** Each step is done several times, the first of them untimed, so that its code is loaded. */
export interface Stopwatch {
  tap(name: string, step: Step): Promise<void>;
  /** Of a screen or a sheet. */
  open(name: string, step: Step): Promise<void>;
  /** Of work during which the screen says that it is working. */
  wait(name: string, step: Step): Promise<void>;
}
