/** Arithmetic on #rrggbb colours. */

const HEX_COLOR_PATTERN = /^#[0-9a-f]{6}$/i;

/** The contrast that ordinary text needs (WCAG 2, level AA). */
export const MIN_TEXT_CONTRAST = 4.5;

export function isHexColor(value: unknown): value is string {
  return typeof value === 'string' && HEX_COLOR_PATTERN.test(value);
}

export function relativeLuminance(color: string): number {
  const linear = (value: number) => (value <= 0.04045 ? value / 12.92 : ((value + 0.055) / 1.055) ** 2.4);
  const [red, green, blue] = channelsOf(color);
  return 0.2126 * linear(red / 255) + 0.7152 * linear(green / 255) + 0.0722 * linear(blue / 255);
}

/** Above this luminance black text reads better than white. */
export function isLightColor(color: string): boolean {
  return relativeLuminance(color) > 0.179;
}

export function contrastRatio(a: string, b: string): number {
  const luminances = [relativeLuminance(a), relativeLuminance(b)];
  return (Math.max(...luminances) + 0.05) / (Math.min(...luminances) + 0.05);
}

/** `from` moved towards `to`: a fraction of 0 gives the first, 1 the second. */
export function mixColors(from: string, to: string, fraction: number): string {
  const target = channelsOf(to);
  const mixed = channelsOf(from).map((value, i) => Math.round(value + ((target[i] ?? value) - value) * fraction));
  return `#${mixed.map((value) => value.toString(16).padStart(2, '0')).join('')}`;
}

export function withAlpha(color: string, alpha: number): string {
  return `rgba(${channelsOf(color).join(', ')}, ${alpha})`;
}

/** The colour, darkened or lightened just enough to be read on the ground. */
export function readableOn(color: string, ground: string): string {
  const extreme = isLightColor(ground) ? '#000000' : '#ffffff';
  for (let step = 0; step < 20; step++) {
    const candidate = mixColors(color, extreme, step / 20);
    if (contrastRatio(candidate, ground) >= MIN_TEXT_CONTRAST) return candidate;
  }
  return extreme;
}

function channelsOf(color: string): readonly [number, number, number] {
  const rgb = Number.parseInt(color.slice(1), 16);
  return [rgb >> 16, (rgb >> 8) & 255, rgb & 255];
}
