import { type ComponentProps, useContext } from 'react';
import { classNames } from '@/ui/classNames';
import { bindToFormField, FormFieldContext } from './FormField';
import './fieldControl.css';

const MAX_LINE_LENGTH = 500;

/** On a keyboard «26» is the year 0026, and without an upper end a year may have six digits. */
const DATE_LIMITS = { min: '1900-01-01', max: '9999-12-31' };

export type FieldSize = 'sm' | 'md' | 'lg';

export interface TextInputProps extends Omit<ComponentProps<'input'>, 'size'> {
  readonly size?: FieldSize | undefined;
}

export function TextInput({ size = 'md', className, ...rest }: TextInputProps) {
  const bound = bindToFormField(useContext(FormFieldContext), rest);
  return (
    <input
      maxLength={MAX_LINE_LENGTH}
      {...(rest.type === 'date' && DATE_LIMITS)}
      {...rest}
      {...bound}
      className={classNames('input', `input--${size}`, className)}
    />
  );
}
