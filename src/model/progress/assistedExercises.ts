/** Machines whose weight helps: less of it is the better result. */
export const ASSISTED_EXERCISE_IDS: ReadonlySet<string> = new Set(['bi-assisted-pullup', 'bi-assisted-dip']);
