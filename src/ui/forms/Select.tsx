/*
 * Draws a native select that takes its id, error state and required flag from the `FormField`
 * around it, or only from its own props where there is none.
 */
import { type ComponentProps, useContext } from 'react';
import { classNames } from '@/ui/classNames';
import { bindToFormField, FormFieldContext } from './FormField';
import type { FieldSize } from './TextInput';
import './fieldControl.css';

interface SelectProps extends Omit<ComponentProps<'select'>, 'size'> {
  readonly size?: FieldSize | undefined;
  readonly fullWidth?: boolean | undefined;
}

export function Select({ size = 'md', fullWidth, className, ...rest }: SelectProps) {
  const bound = bindToFormField(useContext(FormFieldContext), rest);
  const classes = classNames('select', `select--${size}`, fullWidth && 'select--full', className);
  // `bound` comes last: it has already weighed the control's own values, and an `id` passed as
  // undefined would otherwise erase the field's.
  return <select {...rest} {...bound} className={classes} />;
}
