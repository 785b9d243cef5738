/*
 * Wraps the native button for content that is only an icon, which is why the type demands an
 * `aria-label`. The type defaults to `button`, which keeps it from submitting a form around it.
 */
import type { ComponentProps } from 'react';
import { classNames } from '@/ui/classNames';
import './IconButton.css';

interface IconButtonProps extends ComponentProps<'button'> {
  readonly tone?: 'neutral' | 'danger' | undefined;
  readonly size?: 'md' | 'lg' | undefined;
  /** An icon says nothing to a screen reader. */
  readonly 'aria-label': string;
}

export function IconButton({ tone = 'neutral', size = 'md', type = 'button', className, ...rest }: IconButtonProps) {
  return (
    <button
      type={type}
      className={classNames('icon-btn', `icon-btn--${tone}`, `icon-btn--${size}`, className)}
      aria-disabled={rest.disabled || undefined}
      {...rest}
    />
  );
}
