import { type ComponentProps, useContext } from 'react';
import { classNames } from '@/ui/classNames';
import { bindToFormField, FormFieldContext } from './FormField';
import './fieldControl.css';

const MAX_LINE_LENGTH = 500;

export type FieldSize = 'sm' | 'md' | 'lg';

export interface TextInputProps extends Omit<ComponentProps<'input'>, 'size'> {
  readonly size?: FieldSize | undefined;
}

export function TextInput({ size = 'md', className, ...rest }: TextInputProps) {
  const bound = bindToFormField(useContext(FormFieldContext), rest);
  return (
    <input
      maxLength={MAX_LINE_LENGTH}
      {...rest}
      {...bound}
      className={classNames('input', `input--${size}`, className)}
    />
  );
}
