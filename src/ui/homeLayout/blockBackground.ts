/** A block's background is a #rrggbb colour, the key of a preset gradient, or a picture's data URL. */
import type { CSSProperties } from 'react';
import { sumOf } from '@/core/arithmetic';
import { isKeyOf, isText } from '@/core/narrow';
import { APPEARANCE_BACKGROUNDS, backgroundCss, isPictureBackground } from '@/ui/theme/backgrounds';
import { isHexColor, isLightColor, relativeLuminance } from '@/ui/theme/colors';
import { APPEARANCE_SURFACE_COLORS, DARK_TEXT_PALETTE, LIGHT_TEXT_PALETTE } from '@/ui/theme/palettes';

export const BLOCK_BACKGROUND_SWATCHES = [...APPEARANCE_SURFACE_COLORS, ...Object.keys(APPEARANCE_BACKGROUNDS)];

const LIGHT_GRADIENT_LUMINANCE = 0.4;
/** Keeps light text readable on any photo. */
const PHOTO_VEIL = 'rgba(6, 10, 20, 0.58)';

export function isValidBlockBackground(value: unknown): value is string {
  return isKeyOf(APPEARANCE_BACKGROUNDS, value) || (isText(value) && isPictureBackground(value)) || isHexColor(value);
}

export function blockBackgroundCss(value: string): string {
  return value.startsWith('#') ? value : backgroundCss(value);
}

export function isLightBackground(value: string): boolean {
  if (!isKeyOf(APPEARANCE_BACKGROUNDS, value)) return isHexColor(value) && isLightColor(value);
  const stops = APPEARANCE_BACKGROUNDS[value].css.match(/#[0-9a-f]{6}/gi) ?? [];
  return sumOf(stops, relativeLuminance) / stops.length > LIGHT_GRADIENT_LUMINANCE;
}

export function blockStyle(value: string): CSSProperties {
  const { text, muted, dimmed } = isLightBackground(value) ? DARK_TEXT_PALETTE : LIGHT_TEXT_PALETTE;
  const veil = isPictureBackground(value) ? `linear-gradient(${PHOTO_VEIL}, ${PHOTO_VEIL}), ` : '';
  return {
    background: veil + blockBackgroundCss(value),
    color: text,
    '--text': text,
    '--muted': muted,
    '--color-text-dimmed': dimmed,
  };
}
