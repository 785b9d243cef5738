import type { DataFolder } from './dataFolder';

export interface BackendSettings {
  /** Lifetime of an access token. */
  readonly tokenSeconds?: number | undefined;
  /** Stands in for the data folder's own key, so that one build of the application fits many backends. */
  readonly publishableKey?: string | undefined;
  /** Any text. Start data of the mini-app is checked against it. */
  readonly telegramBotToken?: string | undefined;
  /** What every recording that is no marked sample is heard as. */
  readonly transcript?: string | undefined;
}

/** What each of the four services works with. */
export interface Backend extends Omit<DataFolder, 'close'> {
  readonly settings: BackendSettings;
}
