import type { AppState } from '@/model/records/appState';
import type { LocalDate, TimeOfDay } from '@/model/records/values';

/** One table of `npm run bench`. A new one is a file and a line in `sections.ts`. */
export interface Section {
  /** What picks it on the command line. */
  readonly name: string;
  readonly title: string;
  /** Prints its table and gives what missed its limit, one line each. */
  run(subject: Subject): Promise<readonly string[]> | readonly string[];
}

export interface Subject {
  readonly today: LocalDate;
  readonly time: TimeOfDay;
  /** Of the screens: the scenes to play (none means all), and whether only to try them out on the small seed. */
  readonly scenes: readonly string[];
  readonly small: boolean;
  /** The full document as a load from the backend gives it; made when first asked for. */
  document(): AppState;
}
