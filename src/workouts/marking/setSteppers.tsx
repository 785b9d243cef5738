/*
 * Binds the generic Stepper to the three kinds of number in a set: weight, repetitions and
 * seconds. Each wrapper adds a label and spreads its rules last, so a caller's props can't replace
 * the parsing or the limits. RepsOrTimeStepper then picks between repetitions and seconds.
 */
import { Stepper, type StepperProps, type StepperTestIds } from './Stepper';
import { REPS_RULES, SECONDS_RULES, WEIGHT_RULES } from './stepperRules';

type KindProps<Value> = Omit<StepperProps<Value>, 'label'> & { readonly label?: string | undefined };

export function WeightStepper({ label = 'Вес, кг', ...rest }: KindProps<number | undefined>) {
  return <Stepper label={label} {...rest} {...WEIGHT_RULES} />;
}

export function RepsStepper({ label = 'Повторы', ...rest }: KindProps<number>) {
  return <Stepper label={label} {...rest} {...REPS_RULES} />;
}

function SecondsStepper(props: Omit<StepperProps<number>, 'label' | 'compact'>) {
  return <Stepper label="Время, с" {...props} {...SECONDS_RULES} />;
}

/** The ids «<name>-minus», «<name><valueSuffix>» and «<name>-plus». */
export function stepperTestIds(name: string, valueSuffix = ''): StepperTestIds {
  // With the name `reps` and the suffix `-value` the ids are reps-minus, reps-value and reps-plus.
  return { minus: `${name}-minus`, value: `${name}${valueSuffix}`, plus: `${name}-plus` };
}

/**
 * Both values are passed whichever is shown, so a switch of `timed` needs no conversion.
 */
interface RepsOrTimeStepperProps {
  readonly timed: boolean;
  readonly reps: number;
  readonly onReps: StepperProps<number>['onChange'];
  readonly seconds: number;
  readonly onSeconds: StepperProps<number>['onChange'];
  readonly testIds: StepperTestIds;
}

export function RepsOrTimeStepper({ timed, reps, onReps, seconds, onSeconds, testIds }: RepsOrTimeStepperProps) {
  if (!timed) return <RepsStepper value={reps} onChange={onReps} testIds={testIds} />;
  // Replaces the first «reps» in an id, so reps-minus becomes sec-minus; an id without it stays as
  // it is.
  const ofSeconds = (id: string) => id.replace('reps', 'sec');
  const ids = { minus: ofSeconds(testIds.minus), value: ofSeconds(testIds.value), plus: ofSeconds(testIds.plus) };
  return <SecondsStepper value={seconds} onChange={onSeconds} testIds={ids} />;
}
