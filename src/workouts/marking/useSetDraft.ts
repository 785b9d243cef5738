/*
 * Keeps the editable numbers of one set and builds from them the PlannedSet to save. Every field
 * has its own state under `setKey`, and `values` is worked out anew on each render from the fields
 * that the current mode uses. Fields of the other mode stay in state but out of `values`.
 */
import { defined } from '@/core/fields';
import { useStateOf } from '@/core/useStateOf';
import type { CardioMetrics, DropSet, PlannedSet } from '@/model/records/setPlan';
import { DEFAULT_REPS } from '@/model/workouts/sets/setPlans';

const DEFAULT_SECONDS = 30;

export type SetDraft = ReturnType<typeof useSetDraft>;

/** The numbers of one set while they are edited. A switch to time keeps the repetitions, and the other way round. */
export function useSetDraft(setKey: string, initial: PlannedSet, isCardio: boolean, allowDrops: boolean) {
  const [weight, setWeight] = useStateOf(setKey, initial.weight);
  // Sets by time and cardio are saved with 0 repetitions, so 0 is replaced by the default to give
  // the stepper a usable start.
  const [reps, setReps] = useStateOf(setKey, initial.reps > 0 ? initial.reps : DEFAULT_REPS);
  const [drops, setDrops] = useStateOf<readonly DropSet[]>(setKey, initial.drops ?? []);
  const [cardio, setCardio] = useStateOf<CardioMetrics | undefined>(setKey, initial.cardio);
  // Outside cardio, saved metrics are what marks a set as timed.
  const [timed, setTimed] = useStateOf(setKey, !isCardio && initial.cardio !== undefined);
  const [seconds, setSeconds] = useStateOf(setKey, initial.cardio?.durationSec ?? DEFAULT_SECONDS);

  const main: DropSet = defined({ reps, weight });
  const takesDrops = allowDrops && !isCardio && !timed;

  function valuesOf(): PlannedSet {
    // An object without metrics counts as no cardio at all.
    if (isCardio) return defined({ reps: 0, cardio: Object.keys(cardio ?? {}).length > 0 ? cardio : undefined });
    if (timed) return defined({ reps: 0, weight, cardio: { durationSec: seconds } });
    // Drops entered earlier are left out while the set is timed, and return when it is switched
    // back.
    return takesDrops && drops.length > 0 ? { ...main, drops } : main;
  }

  return {
    values: valuesOf(),
    main,
    takesDrops,
    weight,
    setWeight,
    reps,
    setReps,
    drops,
    setDrops,
    cardio,
    setCardio,
    timed,
    setTimed,
    seconds,
    setSeconds,
  };
}
