import { defined } from '@/core/fields';
import { isKeyOf, isRecord } from '@/core/narrow';
import type { KeyValueStorage } from '@/core/storage/keyValueStorage';
import { readJson } from '@/core/storage/storedValues';
import { isValidBackground } from './backgrounds';
import { contrastRatio, isHexColor, MIN_TEXT_CONTRAST } from './colors';
import { APPEARANCE_BLOCK_STYLES, APPEARANCE_FONTS, type BlockStyleKey, type FontKey } from './palettes';

export const APPEARANCE_STORAGE_KEY = 'kestrova:appearance:v1';

/** A person's own look on this device. What is absent stays as in the theme. */
export interface AppearanceOverrides {
  readonly accent?: string;
  readonly surface?: string;
  readonly text?: string;
  readonly ring?: string;
  readonly blocks?: BlockStyleKey;
  readonly font?: Exclude<FontKey, 'exo'>;
  readonly background?: string;
}

/** Each member is judged on its own, so one bad value doesn't cost the whole look. */
export function readAppearance(storage: KeyValueStorage): AppearanceOverrides {
  const { accent, surface, text, ring, blocks, font, background } =
    readJson(storage, APPEARANCE_STORAGE_KEY, isRecord) ?? {};
  const color = (value: unknown) => (isHexColor(value) ? value : undefined);
  return defined({
    accent: color(accent),
    surface: color(surface),
    text: color(text),
    ring: color(ring),
    blocks: isKeyOf(APPEARANCE_BLOCK_STYLES, blocks) ? blocks : undefined,
    font: isKeyOf(APPEARANCE_FONTS, font) && font !== 'exo' ? font : undefined,
    background: isValidBackground(background) ? background : undefined,
  });
}

/** Fails when the storage is full, which a picture can cause: the caller has to say so. */
export function saveAppearance(storage: KeyValueStorage, overrides: AppearanceOverrides): void {
  if (isEmptyAppearance(overrides)) storage.removeItem(APPEARANCE_STORAGE_KEY);
  else storage.setItem(APPEARANCE_STORAGE_KEY, JSON.stringify(overrides));
}

export function isEmptyAppearance(overrides: AppearanceOverrides): boolean {
  return !Object.values(overrides).some(Boolean);
}

/** The colour that text will stand on. */
export function effectiveSurface(overrides: AppearanceOverrides, themeIsDark: boolean): string {
  return overrides.surface ?? (themeIsDark ? '#111a2e' : '#f5f6f8');
}

export function isReadableText(color: string, overrides: AppearanceOverrides, themeIsDark: boolean): boolean {
  return contrastRatio(color, effectiveSurface(overrides, themeIsDark)) >= MIN_TEXT_CONTRAST;
}
