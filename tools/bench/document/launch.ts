/*
 * Times the work that a freshly loaded document causes a single time: building the indexes step by
 * step, then reading each main screen for the first time. All of it runs on one state object, and
 * the order matters, because the screens are meant to be read with the indexes already built.
 */
import { sumOf } from '@/core/arithmetic';
import { warmIndexes } from '@/model/document/warmIndexes';
import { sessionsOnDate } from '@/model/sessions/sessionIndex';
import { frameTable } from '../frameTable';
import type { Section } from '../section';
import { elapsed, timingOf } from '../timing';
import { found } from './benchStore';
import { readClientList, readDay, readMoney, readWorkout } from './screenReads';

const ONCE = 'once per launch';

export const launch: Section = {
  name: 'launch',
  title: 'what happens once after a load (single runs, so shown and not judged)',
  run(subject) {
    const state = subject.document();
    const table = frameTable();
    const steps = warmIndexes(state, subject.today);
    const times: number[] = [];
    for (let done = false; !done; ) {
      // The call that reports the end is timed too, so the count in the row is one more than the
      // steps that yielded.
      times.push(
        elapsed(() => {
          done = steps.next().done === true;
        }),
      );
    }
    table.row(
      `one of ${times.length} idle steps that build the indexes (${sumOf(times, Number).toFixed(0)} ms in all)`,
      timingOf(times),
    );

    // The document must have a planned session today; without one the section stops here with an
    // error.
    const session = found(sessionsOnDate(state.sessions, subject.today).find(({ status }) => status === 'planned'));
    const once = (name: string, read: () => unknown) => table.row(name, timingOf([elapsed(read)]), ONCE);
    once('then the first day', () => readDay(state, subject.today, subject));
    once('the first list of clients', () => readClientList(state, subject));
    once('the first client’s money', () => readMoney(state, session.clientId, subject));
    once('the first workout', () => readWorkout(state, session, subject));
    return table.misses;
  },
};
