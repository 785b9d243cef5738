/*
 * Draws a placeholder block: a heading with an optional icon, an optional line of text and an
 * optional button. It keeps no state, and a press goes straight to the caller's handler.
 */
import type { ReactElement } from 'react';
import { Button } from '@/ui/controls/Button';
import { Icon } from '@/ui/icons/Icon';
import type { IconName } from '@/ui/icons/iconSet';
import './EmptyState.css';

interface EmptyStateProps {
  /**
   * A name is drawn at size 28, while a ready element goes in as it is and brings its own size.
   */
  readonly icon?: IconName | ReactElement | undefined;
  readonly title: string;
  readonly description?: string | undefined;
  /**
   * The button needs both this and `onAction`; either one alone draws nothing.
   */
  readonly actionLabel?: string | undefined;
  readonly onAction?: (() => void) | undefined;
  readonly testId?: string | undefined;
}

/** Says what will be here and how to begin. */
export function EmptyState({ icon, title, description, actionLabel, onAction, testId }: EmptyStateProps) {
  return (
    <div className="empty-state" data-testid={testId}>
      {icon && (
        <span className="empty-state__icon" aria-hidden="true">
          {typeof icon === 'string' ? <Icon name={icon} size={28} /> : icon}
        </span>
      )}
      <h2 className="empty-state__title">{title}</h2>
      {description && <p className="muted">{description}</p>}
      {actionLabel && onAction && (
        <Button size="sm" onClick={() => onAction()}>
          {actionLabel}
        </Button>
      )}
    </div>
  );
}
