/*
 * Draws the back and forward buttons for leafing through days, weeks or months, alone or around a
 * title. It keeps no state: a press reports -1 or 1, and the caller works out the new period.
 */
import { IconButton } from '@/ui/controls/IconButton';
import { Icon } from '@/ui/icons/Icon';
import './PeriodStepper.css';

/**
 * In each pair the backward label comes first, since a step of -1 reads index 0 and a step of 1
 * reads index 1.
 */
const STEP_LABELS = {
  day: ['Предыдущий день', 'Следующий день'],
  week: ['Предыдущая неделя', 'Следующая неделя'],
  month: ['Предыдущий месяц', 'Следующий месяц'],
} as const;

interface StepButtonProps {
  readonly period: keyof typeof STEP_LABELS;
  readonly step: -1 | 1;
  readonly onStep: (step: number) => void;
}

export function StepButton({ period, step, onStep }: StepButtonProps) {
  return (
    <IconButton aria-label={STEP_LABELS[period][step < 0 ? 0 : 1]} onClick={() => onStep(step)}>
      <Icon name={step < 0 ? 'back' : 'chevron'} size={20} />
    </IconButton>
  );
}

/**
 * `step` is left out because the stepper sets it itself, once for each side.
 */
interface PeriodStepperProps extends Omit<StepButtonProps, 'step'> {
  readonly title: string;
  readonly testId?: string | undefined;
}

/** The name of a day, a week or a month between the two buttons that leaf. */
export function PeriodStepper({ title, testId, ...button }: PeriodStepperProps) {
  return (
    <div className="period-stepper">
      <StepButton {...button} step={-1} />
      <h2 className="period-stepper__title" aria-live="polite" data-testid={testId}>
        {title}
      </h2>
      <StepButton {...button} step={1} />
    </div>
  );
}
