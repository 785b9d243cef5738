import { useEffect, useLayoutEffect, useRef, useState, useSyncExternalStore } from 'react';
import { useSaveTracker } from '@/client-app/data/saveTracker';
import type { BundleProps } from '@/client-app/shell/places';
import { useAuthSessionRef } from '@/core/auth/authContext';
import { createCell } from '@/core/cell';
import type { LinkedBundle } from '@/model/client-app/clientBundle';
import { NONE } from '@/model/slices/sliceIndex';
import {
  applyClientMarkChange,
  invertMarkChange,
  isMarkChangeHeld,
  type MarkChange,
} from '@/model/workouts/marks/markChanges';
import { markFailureText } from '@/model/workouts/marks/markTexts';
import { writeClientMarkChange } from '@/persistence/client/myMarks';

/** So long after a late answer a tap may still follow the message that it has taken away. */
const REACTION_MS = 2000;
/** So long a message may take to be read. */
const READING_MS = 5000;

interface PlanEdit {
  readonly exerciseId: string;
  readonly change: MarkChange;
  /** Told whether the server has it. */
  readonly onSettled: (saved: boolean) => void;
}

interface PlanFailure {
  readonly text: string;
  readonly takenBack: readonly PlanEdit[];
  /** The exercise of the first mark among them, until he goes on with another change. */
  readonly returnTo: string | undefined;
  readonly at: number;
}

interface PlanWrites {
  /** Shown already, and written one after the other. */
  readonly waiting: readonly PlanEdit[];
  readonly failure: PlanFailure | null;
}

/** Each user's, by session. They outlast the screen: who comes back to it goes on behind what is still on its way. */
const sessions = new Map<string, ReturnType<typeof createCell<PlanWrites>>>();

function writesOf(key: string) {
  const writes = sessions.get(key) ?? createCell<PlanWrites>({ waiting: NONE, failure: null });
  sessions.set(key, writes);
  return writes;
}

/** Shows a client's changes of a session's plan at once, writes them in their order, and takes back what fails. */
export function usePlanWrites({ data, updateData }: BundleProps, sessionId: string) {
  const auth = useAuthSessionRef();
  const { track } = useSaveTracker();
  const [writes] = useState(() => writesOf(`${auth.current.userId} ${sessionId}`));
  const { waiting, failure } = useSyncExternalStore(writes.subscribe, writes.get);
  const failWith = (text: string, takenBack: readonly PlanEdit[] = NONE): PlanFailure => {
    const returnTo = takenBack.find(({ change }) => 'set' in change)?.exerciseId;
    return { text, takenBack, returnTo, at: Date.now() };
  };
  const showFailure = (text: string | null) =>
    writes.set({ ...writes.get(), failure: text === null ? null : failWith(text) });
  // What he has read here is not told again, but what fails after he has left is.
  useEffect(() => () => writes.set({ ...writes.get(), failure: null }), [writes]);

  // What failed for want of an answer may be there all the same, and shows with the next refresh.
  const takenBack = failure?.takenBack ?? NONE;
  const arrived = takenBack.filter(({ change }) => isMarkChangeHeld(data, change)).length;
  const hasArrived = arrived > 0 && arrived === takenBack.length;
  const arrivedAt = useRef(0);
  useLayoutEffect(() => {
    arrivedAt.current = arrived > 0 ? Date.now() : 0;
  }, [arrived]);

  /**
   * «Нажмите ещё раз» must not take off the mark that has just come, nor make the next one, unless that is still
   * missing as well.
   */
  const asksAgain = (exerciseId: string, { kind }: MarkChange) =>
    Date.now() - arrivedAt.current < REACTION_MS &&
    takenBack.some((edit) => edit.exerciseId === exerciseId) &&
    (hasArrived || kind !== 'mark');

  const isBusy = (exerciseId: string) => writes.get().waiting.some((edit) => edit.exerciseId === exerciseId);

  async function writeAll() {
    for (let [next] = writes.get().waiting; next; [next] = writes.get().waiting) {
      await writeClientMarkChange(next.change, data.coachUserId, auth.current);
      writes.set({ ...writes.get(), waiting: writes.get().waiting.slice(1) });
      next.onSettled(true);
    }
  }

  /** What waits may rest on a row that was refused: stored without it, nobody would see it. */
  function takeBack(reason: unknown) {
    const { waiting: unwritten } = writes.get();
    const changes = unwritten.map(({ change }) => invertMarkChange(change));
    updateData((now) => changes.reduceRight(applyClientMarkChange, now));
    writes.set({ waiting: NONE, failure: failWith(markFailureText(reason), unwritten) });
    for (const { onSettled } of unwritten) onSettled(false);
  }

  return {
    error: hasArrived ? null : (failure?.text ?? null),
    returnTo: hasArrived ? undefined : failure?.returnTo,
    isWriting: waiting.length > 0,
    isBusy,
    showFailure,

    /** Tells whether the server has it in the end. */
    send(exerciseId: string, change: MarkChange | null): Promise<boolean> {
      if (!change) return Promise.resolve(true);
      // The second tap of a double tap must not take off the mark that the first has made.
      const mustWait = (change.kind === 'unmark' || change.kind === 'edit') && isBusy(exerciseId);
      if (mustWait || asksAgain(exerciseId, change)) return Promise.resolve(false);
      return new Promise((onSettled) => {
        const { waiting: before, failure: told } = writes.get();
        const unread = told && stillToRead(told, applyClientMarkChange(data, change));
        writes.set({ waiting: [...before, { exerciseId, change, onSettled }], failure: unread });
        updateData((now) => applyClientMarkChange(now, change));
        // One write for the tracker, or a refresh could slip in between two of them.
        if (before.length === 0) track(writeAll).catch(takeBack);
      });
    },
  };
}

/** Whoever marks set after set has tapped on before he can read that some were taken back. What he marks anew is not. */
function stillToRead(failure: PlanFailure, data: LinkedBundle): PlanFailure | null {
  if (Date.now() - failure.at > READING_MS) return null;
  const takenBack = failure.takenBack.filter(({ change }) => change.kind === 'mark' && !isMarkChangeHeld(data, change));
  return takenBack.length > 0 ? { ...failure, takenBack, returnTo: undefined } : null;
}
