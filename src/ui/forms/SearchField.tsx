/*
 * A controlled search box: the caller holds the text, and both typing and the clearing button
 * report through the same `onChange`, so clearing is for the caller just another edit, to empty
 * text.
 */
import { useRef } from 'react';
import { classNames } from '@/ui/classNames';
import { IconButton } from '@/ui/controls/IconButton';
import { Icon } from '@/ui/icons/Icon';
import { TextInput, type TextInputProps } from './TextInput';
import './SearchField.css';

interface SearchFieldProps extends Omit<TextInputProps, 'type' | 'value' | 'onChange' | 'ref'> {
  readonly value: string;
  readonly onChange: (text: string) => void;
  /** Also the field's name for a screen reader, unless an `aria-label` is given. */
  readonly placeholder: string;
}

export function SearchField({ value, onChange, className, ...rest }: SearchFieldProps) {
  // The field needs this ref for itself, which is why the props leave out `ref`.
  const input = useRef<HTMLInputElement>(null);
  // The button is drawn only while there is text, so it goes away after this call. Without the
  // move, the focus would be lost along with it.
  function clear() {
    onChange('');
    input.current?.focus();
  }
  return (
    <div className={classNames('search-field', className)}>
      <Icon name="search" size={20} />
      <TextInput
        aria-label={rest.placeholder}
        autoComplete="off"
        enterKeyHint="search"
        {...rest}
        ref={input}
        type="search"
        value={value}
        onChange={(event) => onChange(event.target.value)}
      />
      {value !== '' && (
        <IconButton aria-label="Очистить поиск" onClick={clear}>
          <Icon name="close" size={18} />
        </IconButton>
      )}
    </div>
  );
}
