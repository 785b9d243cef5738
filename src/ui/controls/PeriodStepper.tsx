/*
 * Draws the arrows that move from one period to the next, alone or on both sides of a period's
 * name. An arrow only reports -1 or 1 through `onStep`; working out the new period and its name is
 * left to the caller.
 */
import type { ReactNode } from 'react';
import { Icon } from '@/ui/icons/Icon';
import { IconButton } from './IconButton';
import './PeriodStepper.css';

/**
 * In each pair the label for stepping back comes first, and `StepButton` picks by that order.
 */
const STEP_LABELS = {
  day: ['Предыдущий день', 'Следующий день'],
  week: ['Предыдущая неделя', 'Следующая неделя'],
  month: ['Предыдущий месяц', 'Следующий месяц'],
  any: ['Раньше', 'Позже'],
} as const;

/**
 * Set for each arrow on its own, so that one end can be disabled while the other still works.
 */
interface ArrowOptions {
  readonly testId?: string;
  readonly usage?: string;
  readonly disabled?: boolean;
}

interface StepButtonProps extends ArrowOptions {
  readonly period: keyof typeof STEP_LABELS;
  readonly step: -1 | 1;
  readonly onStep: (step: -1 | 1) => void;
}

export function StepButton({ period, step, onStep, testId, usage, disabled }: StepButtonProps) {
  return (
    <IconButton
      aria-label={STEP_LABELS[period][step < 0 ? 0 : 1]}
      disabled={disabled}
      data-testid={testId}
      data-usage={usage}
      onClick={() => onStep(step)}
    >
      <Icon name={step < 0 ? 'back' : 'chevron'} size={20} />
    </IconButton>
  );
}

interface PeriodStepperProps extends Pick<StepButtonProps, 'period' | 'onStep'> {
  readonly back?: ArrowOptions;
  readonly forward?: ArrowOptions;
  /** The period's name: an `h2` where it heads what stands below. */
  readonly children: ReactNode;
}

/** The name of a period between the two arrows that leaf through the periods. */
export function PeriodStepper({ back, forward, children, ...arrow }: PeriodStepperProps) {
  // `arrow` holds the shared `period` and `onStep`. The name is a polite live region, so a screen
  // reader can announce it after a step.
  return (
    <div className="period-stepper" data-quick-taps="">
      <StepButton {...arrow} {...back} step={-1} />
      <div className="grow" aria-live="polite">
        {children}
      </div>
      <StepButton {...arrow} {...forward} step={1} />
    </div>
  );
}
