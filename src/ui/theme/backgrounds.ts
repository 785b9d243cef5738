/*
 * Decides which strings may serve as a background and turns one into the value of a CSS
 * `background`. A string is tried as a gradient token and as a preset key, and whatever is neither
 * is taken for a picture's URL. `isValidBackground` is the check for values of unknown origin;
 * `backgroundCss` repeats none of it, so its callers pass only values that it accepts.
 */
import { isKeyOf } from '@/core/narrow';

/** A background is stored as the key of a preset, as a gradient token, or as a picture's data URL. */

const gradient = (stops: string) => `linear-gradient(160deg, ${stops})`;
const preset = (label: string, stops: string) => ({ label, css: gradient(stops) });

/**
 * The key is what gets stored, so a renamed or removed key makes a saved choice fail
 * `isValidBackground`.
 */
export const APPEARANCE_BACKGROUNDS = {
  dusk: preset('Закат', '#2b1055 0%, #d53a9d 55%, #ff9a5a 100%'),
  ocean: preset('Океан', '#0f2027 0%, #203a43 50%, #2c5364 100%'),
  forest: preset('Лес', '#0b3d2e 0%, #1e6b4f 55%, #9bc472 100%'),
  sand: preset('Песок', '#f7e8d0 0%, #e9c99a 55%, #c99a6a 100%'),
  sky: preset('Небо', '#dbeafe 0%, #a5c8f5 55%, #6d9ee8 100%'),
  steel: preset('Сталь', '#232526 0%, #414345 100%'),
  aurora: preset('Сияние', '#0b1d3a 0%, #1f6f78 55%, #6ee7b7 100%'),
  night: preset('Ночь', '#0f0c29 0%, #302b63 55%, #24243e 100%'),
  space: preset('Космос', '#000428 0%, #004e92 100%'),
  berry: preset('Ягоды', '#3a0ca3 0%, #7209b7 55%, #f72585 100%'),
  fire: preset('Пламя', '#3a0a0a 0%, #c0392b 55%, #f39c12 100%'),
  gold: preset('Золото', '#2c1e05 0%, #a67c00 55%, #ffd56b 100%'),
  lagoon: preset('Лагуна', '#005c97 0%, #0083b0 55%, #00b4db 100%'),
  lavender: preset('Лаванда', '#f3e8ff 0%, #d8c4fb 55%, #b49cf5 100%'),
  peach: preset('Персик', '#ffecd2 0%, #fcc5a8 55%, #f5a08a 100%'),
  mint: preset('Мята', '#e6fbf4 0%, #b5ecd8 55%, #7fd6b8 100%'),
  rose: preset('Роза', '#fde2e4 0%, #f9b8cf 55%, #ea85ab 100%'),
  candy: preset('Леденец', '#ff9a9e 0%, #fad0c4 50%, #a1c4fd 100%'),
} as const;

export const DEFAULT_GRADIENT_STOPS = ['#2b1055', '#d53a9d', '#ff9a5a'] as const;

const GRADIENT_PREFIX = 'gradient:';
/**
 * Two or three colours: `gradient:#000000,#ffffff` passes, a single colour or a fourth one does
 * not.
 */
const GRADIENT_TOKEN = /^gradient:#[0-9a-f]{6}(,#[0-9a-f]{6}){1,2}$/i;

/**
 * Does not check the colours; a list that breaks the pattern gives a token that
 * `decodeGradientBackground` answers with null.
 */
export function encodeGradientBackground(colors: readonly string[]): string {
  return GRADIENT_PREFIX + colors.join(',');
}

/**
 * Null for undefined, empty or malformed text; `gradient:#000000,#ffffff` gives `['#000000',
 * '#ffffff']`.
 */
export function decodeGradientBackground(value: string | undefined): readonly string[] | null {
  return value && GRADIENT_TOKEN.test(value) ? value.slice(GRADIENT_PREFIX.length).split(',') : null;
}

export function isPictureBackground(value: string): boolean {
  return value.startsWith('data:image/');
}

/**
 * Only the start of a picture's URL is looked at, which is why `backgroundCss` has to escape the
 * rest.
 */
export function isValidBackground(value: unknown): value is string {
  if (typeof value !== 'string') return false;
  return isKeyOf(APPEARANCE_BACKGROUNDS, value) || GRADIENT_TOKEN.test(value) || isPictureBackground(value);
}

/** The value of a CSS `background`. */
export function backgroundCss(value: string): string {
  const colors = decodeGradientBackground(value);
  if (colors) return gradient(colors.join(', '));
  if (isKeyOf(APPEARANCE_BACKGROUNDS, value)) return APPEARANCE_BACKGROUNDS[value].css;
  // The text goes into a stylesheet: nothing in it may end the string.
  return `url("${value.replace(/["\\\n\r\f]/g, encodeURIComponent)}") center / cover no-repeat`;
}
