/*
 * Puts two steppers side by side that read from and write to the same draft, so the numbers live
 * with whoever owns the draft and not here.
 */
import { RepsOrTimeStepper, stepperTestIds, WeightStepper } from './setSteppers';
import type { SetDraft } from './useSetDraft';
import './LoadSteppers.css';

interface LoadSteppersProps {
  readonly draft: SetDraft;
  readonly weightLabel?: string | undefined;
  /**
   * When false, the stepper gets no handler for switching, while the draft still decides whether
   * repetitions or seconds are meant.
   */
  readonly timedSwitch: boolean;
  /**
   * A prefix "a" gives the bases "a-weight" and "a-reps"; the second stays the same for a timed
   * set.
   */
  readonly testIdPrefix: string;
  readonly valueIdSuffix?: string;
}

/** The weight beside the repetitions or the time. */
export function LoadSteppers({ draft, weightLabel, timedSwitch, testIdPrefix, valueIdSuffix }: LoadSteppersProps) {
  return (
    <div className="wt-load">
      <WeightStepper
        label={weightLabel}
        value={draft.weight}
        onChange={draft.setWeight}
        testIds={stepperTestIds(`${testIdPrefix}-weight`, valueIdSuffix)}
      />
      <RepsOrTimeStepper
        timed={draft.timed}
        onTimed={timedSwitch ? draft.setTimed : undefined}
        reps={draft.reps}
        onReps={draft.setReps}
        seconds={draft.seconds}
        onSeconds={draft.setSeconds}
        testIds={stepperTestIds(`${testIdPrefix}-reps`, valueIdSuffix)}
      />
    </div>
  );
}
