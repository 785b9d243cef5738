/*
 * Times the reducer on one sample action of each type, together with the index updates that
 * follow, and lists the results by median. The samples come from one stage, and each is timed from
 * that same stage state, so removing a client in one leaves the others untouched.
 */
import type { AppState } from '@/model/records/appState';
import { type AppAction, type AppActionType, appReducer } from '@/state/appReducer';
import { frameTable } from '../frameTable';
import type { Section } from '../section';
import { elapsed, timingOf } from '../timing';
import { indexed } from './benchStore';
import { changesNothing, oneOfEach } from './samples/oneOfEach';
import { createStage } from './samples/stage';

const RUNS = 7;

const NO_TAP = 'a whole document: no tap';
const EXCUSES: Partial<Record<AppActionType, string>> = {
  // His 4 000 sets lie all over the slice, and six indexes follow. It is done once for a client, after a confirmation.
  REMOVE_CLIENT: 'over, and known',
  IMPORT_STATE: NO_TAP,
  RECONCILE_CONTRACTS: NO_TAP,
  RESET_DEMO: NO_TAP,
  RESET_ALL_DATA: NO_TAP,
};

export const reducerSteps: Section = {
  name: 'reducer',
  title: 'one step of each kind, with bringing every index up to date; the slowest first',
  run(subject) {
    const stage = createStage(subject);
    const timed = Object.values(oneOfEach(stage)).map((action) => ({
      type: action.type,
      timing: timeStep(stage.state, action),
    }));
    const table = frameTable();
    for (const { type, timing } of timed.sort((a, b) => b.timing.median - a.timing.median)) {
      table.row(type, timing, EXCUSES[type]);
    }
    return table.misses;
  },
};

function timeStep(document: AppState, action: AppAction) {
  let state = indexed(document);
  const times: number[] = [];
  while (times.length < RUNS) {
    let next = state;
    times.push(
      elapsed(() => {
        next = indexed(appReducer(state, action));
      }),
    );
    // `indexed` returns the object it was given, so identity still shows whether the reducer
    // refused the action.
    if (next === state && !changesNothing(action)) throw new RangeError(`${action.type} changed nothing.`);
    // Undoing and indexing again happen outside the timer, so each run starts with warm indexes
    // and the old content.
    state = indexed(undone(state, next));
  }
  return timingOf(times);
}

/** The old content in new lists: the indexes go back to it, and remember nothing of the step. */
function undone(before: AppState, after: AppState): AppState {
  // A slice that the step left alone keeps its list, and with it its index. After `ADD_NOTE`, for
  // example, just the lists that the reducer replaced are copied.
  const changed = Object.entries(before).filter(
    ([name, slice]) => Array.isArray(slice) && slice !== Reflect.get(after, name),
  );
  return { ...before, ...Object.fromEntries(changed.map(([name, slice]) => [name, [...slice]])) };
}
