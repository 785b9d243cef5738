/*
 * Draws a small pill with an optional icon, as a button when it has a click handler and as a
 * `span` otherwise. Both forms share the same classes and content.
 */
import type { ReactNode } from 'react';
import { classNames } from '@/ui/classNames';
import type { BlockProps } from './blockProps';
import './Chip.css';

interface ChipProps extends BlockProps {
  readonly variant?: 'default' | 'success' | 'warning' | 'danger' | undefined;
  readonly size?: 'sm' | 'md' | undefined;
  readonly active?: boolean | undefined;
  readonly disabled?: boolean | undefined;
  readonly icon?: ReactNode;
}

export function Chip({
  variant = 'default',
  size = 'md',
  active = false,
  disabled,
  icon,
  children,
  className,
  onClick,
  ...marks
}: ChipProps) {
  const classes = classNames('chip', `chip--${variant}`, `chip--${size}`, active && 'chip--active', className);
  const content = (
    <>
      {icon && (
        <span className="chip__icon" aria-hidden="true">
          {icon}
        </span>
      )}
      {children}
    </>
  );
  // Without a handler there is nothing to press, so `aria-pressed` and `disabled` are not passed
  // on; an active chip still gets its active class.
  if (!onClick) {
    return (
      <span className={classes} {...marks}>
        {content}
      </span>
    );
  }
  return (
    <button type="button" className={classes} aria-pressed={active} disabled={disabled} onClick={onClick} {...marks}>
      {content}
    </button>
  );
}
