/*
 * Wraps the native button with variant and size classes. The type defaults to `button`, so that
 * inside a form it does not submit unless asked to. Remaining props are spread last, and the link
 * variant takes no size class.
 */
import type { ComponentProps } from 'react';
import { classNames } from '@/ui/classNames';
import './Button.css';

export type ButtonVariant = 'primary' | 'secondary' | 'ghost' | 'danger' | 'success' | 'link';

interface ButtonProps extends ComponentProps<'button'> {
  readonly variant?: ButtonVariant | undefined;
  readonly size?: 'sm' | 'md' | 'lg' | undefined;
}

export function Button({ variant = 'primary', size = 'md', type = 'button', className, ...rest }: ButtonProps) {
  return (
    <button
      type={type}
      className={classNames('btn', `btn--${variant}`, variant !== 'link' && `btn--${size}`, className)}
      aria-disabled={rest.disabled || undefined}
      {...rest}
    />
  );
}
