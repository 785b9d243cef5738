/*
 * Draws a button that shows whether it is selected, both by class and through `aria-pressed`. The
 * caller holds the state.
 */
import type { ComponentProps } from 'react';
import { classNames } from '@/ui/classNames';
import './ToggleOption.css';

interface ToggleOptionProps extends ComponentProps<'button'> {
  readonly selected?: boolean | undefined;
  readonly size?: 'sm' | 'md' | undefined;
  readonly variant?: 'default' | 'primary' | undefined;
}

export function ToggleOption({
  selected = false,
  size = 'md',
  variant = 'default',
  className,
  ...rest
}: ToggleOptionProps) {
  const classes = classNames(
    'toggle-option',
    `toggle-option--${variant}`,
    `toggle-option--${size}`,
    selected && 'toggle-option--selected',
    className,
  );
  // `rest` comes last, so a `type` or `aria-pressed` from the caller wins.
  return <button type="button" className={classes} aria-pressed={selected} {...rest} />;
}
