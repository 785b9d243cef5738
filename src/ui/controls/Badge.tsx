/*
 * Wraps its children in an inline pill whose look comes from class names alone. The caller's
 * `className` is added to the badge's own classes and does not replace them.
 */
import type { ReactNode } from 'react';
import { classNames } from '@/ui/classNames';
import './Badge.css';

export type BadgeVariant = 'neutral' | 'accent' | 'info' | 'success' | 'warning' | 'danger';

interface BadgeProps {
  readonly children: ReactNode;
  readonly variant?: BadgeVariant | undefined;
  /**
   * Left out, it adds no size class.
   */
  readonly size?: 'sm' | 'md' | undefined;
  readonly className?: string | undefined;
  readonly testId?: string | undefined;
}

export function Badge({ children, variant = 'neutral', size, className, testId }: BadgeProps) {
  return (
    <span
      className={classNames('badge', `badge--${variant}`, size && `badge--${size}`, className)}
      data-testid={testId}
    >
      {children}
    </span>
  );
}
