import type { ReactNode } from 'react';
import { classNames } from '@/ui/classNames';
import { phrase } from '@/ui/controls/Phrase';
import { Icon } from '@/ui/icons/Icon';
import type { IconName } from '@/ui/icons/iconSet';
import './Callout.css';

const TONE_ICONS = { info: 'info', success: 'check', warning: 'warning', danger: 'warning' } as const;

interface CalloutProps {
  readonly tone?: keyof typeof TONE_ICONS | undefined;
  readonly icon?: IconName | undefined;
  /** A way out, such as a button that retries. */
  readonly action?: ReactNode;
  readonly className?: string | undefined;
  readonly testId?: string | undefined;
  readonly children: ReactNode;
}

/** A message that stays in the page: a note, a warning, a failure. A failure is read aloud at once. */
export function Callout({ tone = 'info', icon = TONE_ICONS[tone], action, className, testId, children }: CalloutProps) {
  return (
    <div
      className={classNames('callout', `callout--${tone}`, className)}
      role={tone === 'danger' ? 'alert' : undefined}
      data-testid={testId}
    >
      <Icon name={icon} size={20} />
      <div className="callout__text">{phrase(children)}</div>
      {action}
    </div>
  );
}
