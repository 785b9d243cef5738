/*
 * Draws a native multi-line input tied to the surrounding `FormField` in the same way as the other
 * controls.
 */
import { type ComponentProps, useContext } from 'react';
import { classNames } from '@/ui/classNames';
import { bindToFormField, FormFieldContext } from './FormField';
import type { FieldSize } from './TextInput';
import './fieldControl.css';

/**
 * The default for typing and pasting; a `maxLength` from the caller replaces it. The browser
 * doesn't shorten a longer value set by code.
 */
const MAX_TEXT_LENGTH = 5000;

interface TextareaProps extends ComponentProps<'textarea'> {
  readonly size?: FieldSize | undefined;
  readonly fullWidth?: boolean | undefined;
}

export function Textarea({ size = 'md', fullWidth, className, ...rest }: TextareaProps) {
  const bound = bindToFormField(useContext(FormFieldContext), rest);
  const classes = classNames('textarea', `textarea--${size}`, fullWidth && 'textarea--full', className);
  return <textarea maxLength={MAX_TEXT_LENGTH} {...rest} {...bound} className={classes} />;
}
