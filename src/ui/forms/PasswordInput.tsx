/*
 * Lets a password be read back while it is typed: a local flag switches the input between hidden
 * and plain text, and a button beside it flips that flag. Binding to a surrounding `FormField` is
 * left to `TextInput`.
 */
import { useState } from 'react';
import { classNames } from '@/ui/classNames';
import { IconButton } from '@/ui/controls/IconButton';
import { Icon } from '@/ui/icons/Icon';
import { TextInput, type TextInputProps } from './TextInput';
import './PasswordInput.css';

interface PasswordInputProps extends Omit<TextInputProps, 'type'> {
  readonly toggleTestId?: string | undefined;
}

/**
 * `className` goes to the input, not to the wrapper around it and the button.
 */
export function PasswordInput({ toggleTestId, className, ...rest }: PasswordInputProps) {
  // Kept here and not reported to the caller, so a newly mounted field starts hidden.
  const [shown, setShown] = useState(false);
  return (
    <div className="password-input">
      <TextInput
        autoCapitalize="none"
        autoCorrect="off"
        spellCheck={false}
        {...rest}
        type={shown ? 'text' : 'password'}
        className={classNames('password-input__field', className)}
      />
      <IconButton
        className="password-input__toggle"
        data-testid={toggleTestId}
        aria-label={shown ? 'Скрыть пароль' : 'Показать пароль'}
        aria-pressed={shown}
        // The field keeps the focus, so the keyboard stays up.
        onMouseDown={(event) => event.preventDefault()}
        onClick={() => setShown(!shown)}
      >
        <Icon name={shown ? 'eyeOff' : 'eye'} size={20} />
      </IconButton>
    </div>
  );
}
