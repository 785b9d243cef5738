/** The authentication service answered, and the answer was no. The message is meant for the user. */
export class AuthError extends Error {
  override readonly name: string = 'AuthError';
}

/** The refresh token is dead. Every other failure of a refresh may pass, and signs nobody out. */
export class AuthRefreshRejectedError extends AuthError {
  override readonly name = 'AuthRefreshRejectedError';
}

const AUTH_ERROR_MESSAGES: ReadonlyMap<string, string> = new Map([
  ['user_already_exists', 'Пользователь с таким email уже зарегистрирован'],
  ['email_exists', 'Пользователь с таким email уже зарегистрирован'],
  ['invalid_credentials', 'Неверный email или пароль'],
  ['email_not_confirmed', 'Email не подтверждён — перейдите по ссылке из письма перед входом'],
  ['email_address_invalid', 'Некорректный email'],
  ['validation_failed', 'Некорректный email — проверьте, что он набран латиницей'],
  ['weak_password', 'Пароль слишком простой — выберите другой'],
  ['over_email_send_rate_limit', 'Превышен лимит отправки писем, попробуйте позже'],
  ['over_request_rate_limit', 'Слишком много попыток — попробуйте через несколько минут'],
  ['signup_disabled', 'Регистрация временно отключена'],
  ['otp_expired', 'Код неверный или устарел — запросите новый'],
  // Read only by whoever sets a new password: any other session is renewed, or ends at the sign-in form.
  ['bad_jwt', 'Код устарел — запросите новый'],
  ['same_password', 'Это ваш нынешний пароль — войдите с ним или придумайте новый'],
]);

export function authErrorMessage(refusal: Partial<Record<string, string>>): string {
  const { error_code, error, msg, error_description } = refusal;
  return (
    AUTH_ERROR_MESSAGES.get(error_code ?? error ?? '') ??
    msg ??
    error_description ??
    'Не удалось выполнить запрос авторизации'
  );
}
