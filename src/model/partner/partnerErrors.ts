/**
 * Carries the reason why a partner request failed and turns it into a text for the coach. The code
 * travels in `hint`, and `partnerErrorText` looks it up in a table; a null hint, an unlisted code
 * or an error of another class ends in the same general advice to check the connection.
 */
export class PartnerLinkError extends Error {
  override readonly name = 'PartnerLinkError';
  /** The server's short code for its refusal; null for any other failure. */
  readonly hint: string | null;

  constructor(hint: string | null) {
    super(hint ?? 'network');
    this.hint = hint;
  }
}

/**
 * The key type admits null so that a missing hint can be looked up directly; no entry has that
 * key, so it falls through to the general text.
 */
const HINT_TEXTS: ReadonlyMap<string | null, string> = new Map([
  ['code_not_found', 'Такого кода нет. Сверьте его с кодом в «Профиле» партнёра.'],
  ['own_code', 'Это ваш код. Нужен код партнёра — он в его «Профиле».'],
  ['me_busy', 'У вас уже есть партнёр или приглашение. Обновите экран.'],
  ['partner_busy', 'У этого тренера уже есть партнёр или приглашение — пусть сначала разорвёт или отклонит его.'],
  ['expired', 'Приглашение больше не действует. Попросите прислать новое.'],
  ['not_found', 'Приглашение уже не действует. Обновите экран.'],
]);

function partnerHintText(hint: string | null): string {
  return HINT_TEXTS.get(hint) ?? 'Не удалось связаться с сервером. Проверьте интернет и повторите.';
}

export function partnerErrorText(error: unknown): string {
  return partnerHintText(error instanceof PartnerLinkError ? error.hint : null);
}
