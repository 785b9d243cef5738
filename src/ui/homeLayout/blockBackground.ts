/** A block's background is a #rrggbb colour, the key of a preset gradient, or a picture's data URL. */
import type { CSSProperties } from 'react';
import { sumOf } from '@/core/arithmetic';
import { isKeyOf, isText } from '@/core/narrow';
import { APPEARANCE_BACKGROUNDS, backgroundCss, isPictureBackground } from '@/ui/theme/backgrounds';
import { isHexColor, isLightColor, mixColors, readableOn, relativeLuminance, withAlpha } from '@/ui/theme/colors';
import { APPEARANCE_SURFACE_COLORS, DARK_TEXT_PALETTE, LIGHT_TEXT_PALETTE } from '@/ui/theme/palettes';

export const BLOCK_BACKGROUND_SWATCHES = [...APPEARANCE_SURFACE_COLORS, ...Object.keys(APPEARANCE_BACKGROUNDS)];

const LIGHT_GRADIENT_LUMINANCE = 0.4;
/** Keeps light text readable on any photo. */
const PHOTO_VEIL = { color: '#060a14', alpha: 0.58 };
/** No ink on a painted block is fainter than these, the signal colours of HomeBlocks.css included. */
const FAINTEST_INK = { onLight: '#3a3f4a', onDark: '#cdd3e0' };
const COLOR_STOP = /#[0-9a-f]{6}/gi;

export function isValidBlockBackground(value: unknown): value is string {
  return isKeyOf(APPEARANCE_BACKGROUNDS, value) || (isText(value) && isPictureBackground(value)) || isHexColor(value);
}

export function blockBackgroundCss(value: string): string {
  return value.startsWith('#') ? value : backgroundCss(value);
}

export function isLightBackground(value: string): boolean {
  if (!isKeyOf(APPEARANCE_BACKGROUNDS, value)) return isHexColor(value) && isLightColor(value);
  const stops = APPEARANCE_BACKGROUNDS[value].css.match(COLOR_STOP) ?? [];
  return sumOf(stops, relativeLuminance) / stops.length > LIGHT_GRADIENT_LUMINANCE;
}

export function blockStyle(value: string): CSSProperties {
  const light = isLightBackground(value);
  const { text, muted, dimmed } = light ? DARK_TEXT_PALETTE : LIGHT_TEXT_PALETTE;
  const { background, grounds } = paintOf(value, light);
  return {
    background,
    color: text,
    '--text': text,
    '--muted': grounds.reduce(readableOn, muted),
    '--color-text-dimmed': grounds.reduce(readableOn, dimmed),
  };
}

/** The background as it is painted, and the colours in it that text has to stand out from. */
function paintOf(value: string, light: boolean): { background: string; grounds: readonly string[] } {
  const css = blockBackgroundCss(value);
  if (isPictureBackground(value)) {
    const veil = withAlpha(PHOTO_VEIL.color, PHOTO_VEIL.alpha);
    return {
      background: `linear-gradient(${veil}, ${veil}), ${css}`,
      grounds: [mixColors('#ffffff', PHOTO_VEIL.color, PHOTO_VEIL.alpha)],
    };
  }
  if (value.startsWith('#')) return { background: css, grounds: [css] };
  // Gold runs from near black to near white: no ink reads on both ends, so the far end is toned down.
  const background = css.replace(COLOR_STOP, (stop) =>
    readableOn(stop, light ? FAINTEST_INK.onLight : FAINTEST_INK.onDark),
  );
  return { background, grounds: background.match(COLOR_STOP) ?? [] };
}
