/**
 * Holds the checks of the auth forms and their messages. A check gives null for a good value and a
 * text to show for a bad one.
 */
export const PASSWORD_RULE_TEXT = 'Не меньше 8 символов';
/**
 * Must agree with the number written out in the text above.
 */
const MIN_NEW_PASSWORD = 8;
/** Older accounts have shorter passwords than a new one may be. */
const MIN_SIGN_IN_PASSWORD = 6;

export type AuthFormMode = 'signin' | 'signup';

export interface AuthFormValues {
  readonly email: string;
  readonly password: string;
  readonly confirmPassword: string;
}

export const EMPTY_AUTH_FORM: AuthFormValues = { email: '', password: '', confirmPassword: '' };

/**
 * A key may be missing, null or a message; only a message is an error.
 */
export type AuthFormErrors = Readonly<Partial<Record<keyof AuthFormValues | 'consent', string | null>>>;

/**
 * Signing in checks no confirmation and no consent. Six characters pass there, while signing up
 * refuses seven and takes eight.
 */
export function authFormErrors(mode: AuthFormMode, values: AuthFormValues, consent: boolean): AuthFormErrors {
  const email = emailError(values.email);
  if (mode === 'signin') {
    return { email, password: values.password.length < MIN_SIGN_IN_PASSWORD ? 'Минимум 6 символов' : null };
  }
  return {
    email,
    password: passwordRuleError(values.password),
    confirmPassword: values.confirmPassword === values.password ? null : 'Пароли не совпадают',
    consent: consent ? null : 'Без согласия на обработку данных зарегистрироваться нельзя',
  };
}

export function emailError(email: string): string | null {
  return email.includes('@') ? null : 'Укажите корректный email';
}

export function passwordRuleError(password: string): string | null {
  return password.length < MIN_NEW_PASSWORD ? PASSWORD_RULE_TEXT : null;
}

/** A code copied from a letter often brings blanks along. */
export function cleanResetCode(typed: string): string {
  return typed.replace(/\s/g, '');
}

/**
 * Judges the code without its blanks, as it will be sent: '12 34 56' passes, five digits do not.
 */
export function resetCodeError(typed: string): string | null {
  return /^\d{6,10}$/.test(cleanResetCode(typed)) ? null : 'Введите код из письма';
}
