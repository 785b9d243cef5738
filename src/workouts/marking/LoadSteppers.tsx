/*
 * Lays out the steppers for a set's load and, if asked, a switch between repetitions and time. All
 * values live in the draft: the controls read from it and write through its setters, so nothing is
 * kept here.
 */
import { SegmentedControl } from '@/ui/controls/SegmentedControl';
import { RepsOrTimeStepper, stepperTestIds, WeightStepper } from './setSteppers';
import type { SetDraft } from './useSetDraft';
import './LoadSteppers.css';

interface LoadSteppersProps {
  /**
   * Its timed flag decides both which stepper stands beside the weight and which side of the
   * switch is lit.
   */
  readonly draft: SetDraft;
  readonly weightLabel?: string | undefined;
  /** Offers to count the set in seconds. */
  readonly timedSwitch: boolean;
  readonly testIdPrefix: string;
  /**
   * Goes into the test ids of both steppers.
   */
  readonly valueIdSuffix?: string;
}

/**
 * The control works with these strings, while the draft keeps a boolean: 'time' stands for true
 * and 'reps' for false, translated both ways below.
 */
const MEASURES = [
  { value: 'reps', label: 'Повторы', testId: 'wt-measure-reps' },
  { value: 'time', label: 'На время', testId: 'wt-measure-time' },
] as const;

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
        reps={draft.reps}
        onReps={draft.setReps}
        seconds={draft.seconds}
        onSeconds={draft.setSeconds}
        testIds={stepperTestIds(`${testIdPrefix}-reps`, valueIdSuffix)}
      />
      {timedSwitch && (
        <SegmentedControl
          label="Как считать подход"
          className="wt-load__measure"
          options={MEASURES}
          value={draft.timed ? 'time' : 'reps'}
          onChange={(measure) => draft.setTimed(measure === 'time')}
        />
      )}
    </div>
  );
}
