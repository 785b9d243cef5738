export type InstallMode = 'prompt' | 'ios-hint' | 'telegram';

export interface InstallFacts {
  /** It runs inside the Android wrapper, or from the home screen already. */
  readonly installed: boolean;
  readonly inTelegram: boolean;
  readonly telegramOffersShortcut: boolean;
  readonly browserOffersPrompt: boolean;
  readonly userAgent: string;
}

/** How the application can be put on the phone's home screen; null when there is nothing to offer. */
export function installPromptMode(facts: InstallFacts): InstallMode | null {
  if (facts.installed) return null;
  if (facts.inTelegram) return facts.telegramOffersShortcut ? 'telegram' : null;
  if (facts.browserOffersPrompt) return 'prompt';
  return /iPhone|iPad|iPod/i.test(facts.userAgent) && !/Android/i.test(facts.userAgent) ? 'ios-hint' : null;
}

export function installPromptHint(mode: InstallMode | null): string {
  if (mode === 'ios-hint') return '«Поделиться» → «На экран „Домой"»';
  return mode === 'telegram'
    ? 'Telegram добавит иконку на экран телефона'
    : 'Иконка на экране, запуск без адресной строки';
}
