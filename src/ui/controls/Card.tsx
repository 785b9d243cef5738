/*
 * Draws a block as a plain `div` or, when it is interactive, as a real button. Default variant and
 * padding add no class of their own.
 */
import { classNames } from '@/ui/classNames';
import type { BlockProps } from './blockProps';
import './Card.css';

interface CardProps extends BlockProps {
  readonly variant?: 'default' | 'elevated' | 'flat-list' | 'muted' | 'section' | undefined;
  readonly padding?: 'none' | 'sm' | 'md' | 'lg' | undefined;
  readonly interactive?: boolean | undefined;
  readonly selected?: boolean | undefined;
}

/**
 * `interactive` follows from `onClick` unless it is given. An explicit false draws a `div` and
 * leaves the handler off; an explicit true makes a button even without one.
 */
export function Card({
  variant = 'default',
  padding = 'md',
  onClick,
  interactive = onClick !== undefined,
  selected,
  className,
  ...rest
}: CardProps) {
  const classes = classNames(
    'card',
    variant !== 'default' && `card--${variant}`,
    padding !== 'md' && `card--pad-${padding}`,
    interactive && 'card--interactive',
    selected && 'card--selected',
    className,
  );
  if (!interactive) return <div className={classes} {...rest} />;
  return <button type="button" className={classes} onClick={onClick} {...rest} />;
}
