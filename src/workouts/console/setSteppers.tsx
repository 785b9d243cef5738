/*
 * Draws the number steppers of a set: one each for weight, repetitions and seconds, with its own
 * label and rules on top of the shared Stepper. A further one shows repetitions or seconds,
 * depending on a flag that its parent holds, and can carry the switch between the two. None of
 * them keeps state here: values come in as props and changes go out through callbacks.
 */
import { Icon } from '@/ui/icons/Icon';
import { Stepper, type StepperProps, type StepperTestIds } from './Stepper';
import { REPS_RULES, SECONDS_RULES, WEIGHT_RULES } from './stepperRules';
import './setSteppers.css';

type KindProps<Value> = Omit<StepperProps<Value>, 'label'> & { readonly label?: string | undefined };

export function WeightStepper({ label = 'Вес, кг', ...rest }: KindProps<number | undefined>) {
  // The rules are spread last, so a caller's props can't override them.
  return <Stepper label={label} {...rest} {...WEIGHT_RULES} />;
}

export function RepsStepper({ label = 'Повторы', ...rest }: KindProps<number>) {
  return <Stepper label={label} {...rest} {...REPS_RULES} />;
}

export function SecondsStepper(props: Omit<StepperProps<number>, 'label' | 'compact'>) {
  return <Stepper label="Время, с" {...props} {...SECONDS_RULES} />;
}

/** The ids «<name>-minus», «<name><valueSuffix>» and «<name>-plus». */
export function stepperTestIds(name: string, valueSuffix = ''): StepperTestIds {
  return { minus: `${name}-minus`, value: `${name}${valueSuffix}`, plus: `${name}-plus` };
}

interface RepsOrTimeStepperProps {
  readonly timed: boolean;
  /** Without it there is no switch. */
  readonly onTimed?: ((timed: boolean) => void) | undefined;
  readonly reps: number;
  readonly onReps: StepperProps<number>['onChange'];
  readonly seconds: number;
  readonly onSeconds: StepperProps<number>['onChange'];
  readonly testIds: StepperTestIds;
}

export function RepsOrTimeStepper({
  timed,
  onTimed,
  reps,
  onReps,
  seconds,
  onSeconds,
  testIds,
}: RepsOrTimeStepperProps) {
  // The buttons only report the wanted mode; what is shown changes when the parent passes another
  // `timed`.
  const aside = onTimed && (
    <fieldset className="wt-measure" aria-label="Как считать подход">
      <button
        type="button"
        aria-label="Повторы"
        aria-pressed={!timed}
        data-testid="wt-measure-reps"
        onClick={() => onTimed(false)}
      >
        ×
      </button>
      <button
        type="button"
        aria-label="На время"
        aria-pressed={timed}
        data-testid="wt-measure-time"
        onClick={() => onTimed(true)}
      >
        <Icon name="clock" size={14} />
      </button>
    </fieldset>
  );
  if (!timed) return <RepsStepper value={reps} onChange={onReps} testIds={testIds} aside={aside} />;
  // The caller gives the ids for repetitions, and the time stepper derives its own:
  // «wt-reps-minus» becomes «wt-sec-minus». Only the first «reps» is replaced, and an id without
  // it stays as it is.
  const ofSeconds = (id: string) => id.replace('reps', 'sec');
  const ids = { minus: ofSeconds(testIds.minus), value: ofSeconds(testIds.value), plus: ofSeconds(testIds.plus) };
  return <SecondsStepper value={seconds} onChange={onSeconds} testIds={ids} aside={aside} />;
}
