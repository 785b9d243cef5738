/*
 * Draws a checklist card: the count of done steps, a bar for the same share, a row for each step
 * and a button to hide the card. It keeps no state, so the caller decides which steps are done,
 * what a tap does and what hiding means. The id of a step picks its icon, so the icon table also
 * fixes which ids a row may have.
 */
import type { FirstStep } from '@/model/onboarding/firstSteps';
import { classNames } from '@/ui/classNames';
import { Badge } from '@/ui/controls/Badge';
import { Button } from '@/ui/controls/Button';
import { Card } from '@/ui/controls/Card';
import { ListRow, RowChevron, RowText } from '@/ui/controls/ListRow';
import { Icon } from '@/ui/icons/Icon';
import type { IconName } from '@/ui/icons/iconSet';
import './FirstStepsCard.css';

/**
 * A new step needs an entry here first, or its row doesn't compile. The satisfies clause checks
 * the icon names without widening the keys to string, which a plain Record annotation would do.
 */
const FIRST_STEP_ICONS = {
  hours: 'clock',
  client: 'userPlus',
  package: 'package',
  workout: 'calendarPlus',
  invite: 'link',
  telegram: 'bell',
  rules: 'shield',
  notebook: 'camera',
  card: 'profile',
  schedule: 'calendar',
  balance: 'wallet',
  install: 'download',
} as const satisfies Record<string, IconName>;

export interface FirstStepRow extends FirstStep<keyof typeof FIRST_STEP_ICONS> {
  /** Without it the row only informs. */
  readonly onClick?: (() => void) | undefined;
  /**
   * When left out, the id is built from the card's own: card "start" and step "hours" give
   * "start-hours".
   */
  readonly testId?: string | undefined;
}

interface FirstStepsCardProps {
  readonly title: string;
  readonly steps: readonly FirstStepRow[];
  /** In full colour, on a home screen that has nothing else to show yet. */
  readonly prominent?: boolean;
  readonly onHide: () => void;
  readonly testId: string;
}

export function FirstStepsCard({ title, steps, prominent, onHide, testId }: FirstStepsCardProps) {
  // With 3 of 12 steps done the badge reads 3 из 12 and --done is 25%.
  const doneCount = steps.filter(({ done }) => done).length;
  return (
    <Card className={classNames('first-steps', prominent && 'next-session--hero')} data-testid={testId}>
      <div className="first-steps__head">
        <p className="first-steps__eyebrow">С чего начать</p>
        <Badge variant="accent" testId={`${testId}-count`}>
          {doneCount} из {steps.length}
        </Badge>
        <h2 className="first-steps__title">{title}</h2>
        <div className="first-steps__bar" style={{ '--done': `${(100 * doneCount) / steps.length}%` }} />
      </div>
      <ul className="first-steps__list">
        {steps.map((step) => (
          <li key={step.id}>
            <StepRow step={step} testId={step.testId ?? `${testId}-${step.id}`} />
          </li>
        ))}
      </ul>
      <Button variant="ghost" size="sm" className="first-steps__hide" data-testid={`${testId}-hide`} onClick={onHide}>
        Скрыть
      </Button>
    </Card>
  );
}

function StepRow({ step, testId }: { readonly step: FirstStepRow; readonly testId: string }) {
  const { id, title, hint, done } = step;
  // A done step loses its action and, with it, the chevron. The wrapper below calls the action
  // without arguments, so the click event doesn't reach the caller's function.
  const onClick = done ? undefined : step.onClick;
  return (
    <ListRow
      data-testid={testId}
      onClick={onClick && (() => onClick())}
      leading={
        <span className="first-steps__mark" data-step={done ? 'done' : id}>
          <Icon name={done ? 'check' : FIRST_STEP_ICONS[id]} size={18} />
        </span>
      }
      trailing={onClick && <RowChevron />}
    >
      {done ? (
        <s className="muted">
          {title}
          <span className="visually-hidden"> — готово</span>
        </s>
      ) : (
        <RowText title={title} note={hint} />
      )}
    </ListRow>
  );
}
