/** What a person can choose from when he lays his own look over a theme. */

export const APPEARANCE_BLOCK_STYLES = {
  solid: { label: 'Плотные', opacity: 1, blur: 0 },
  translucent: { label: 'Полупрозрачные', opacity: 0.78, blur: 10 },
  glass: { label: 'Стекло', opacity: 0.6, blur: 18 },
} as const;
export type BlockStyleKey = keyof typeof APPEARANCE_BLOCK_STYLES;

/**
 * Stored overrides hold the key, such as 'lora', so labels and families can change freely, while a
 * renamed key makes saved choices drop out.
 */
export const APPEARANCE_FONTS = {
  exo: { label: 'Спорт', heading: 'Exo 2', body: 'Inter', headingAdjust: null },
  unbounded: { label: 'Широкий', heading: 'Unbounded', body: 'Manrope', headingAdjust: 0.46 },
  oswald: { label: 'Афиша', heading: 'Oswald', body: 'Manrope', headingAdjust: null },
  lora: { label: 'Журнал', heading: 'Lora', body: 'Manrope', headingAdjust: null },
  russo: { label: 'Мощный', heading: 'Russo One', body: 'Rubik', headingAdjust: null },
  montserrat: { label: 'Мягкий', heading: 'Montserrat', body: 'Nunito Sans', headingAdjust: null },
} as const;
export type FontKey = keyof typeof APPEARANCE_FONTS;

/**
 * A test expects dark button text on exactly `#f97316` and `#eab308`; a new light swatch changes
 * that list.
 */
export const APPEARANCE_ACCENT_SWATCHES = [
  '#3563f0',
  '#6246ea',
  '#c2306f',
  '#dc2626',
  '#f97316',
  '#eab308',
  '#15803d',
  '#0f766e',
] as const;
export const APPEARANCE_RING_SWATCHES = [
  '#38bdf8',
  '#a855f7',
  '#f472b6',
  '#ef4444',
  '#f97316',
  '#facc15',
  '#22c55e',
  '#14b8a6',
] as const;
/**
 * Four dark grounds, then four light ones. The chosen one decides which text colours count as
 * readable.
 */
export const APPEARANCE_SURFACE_COLORS = [
  '#111a2e',
  '#1f2937',
  '#2a1f3d',
  '#14302a',
  '#ffffff',
  '#f3efe6',
  '#e8f0fb',
  '#fde8ef',
] as const;
/**
 * The first five are light and read on dark blocks, the last five are dark and read on white ones.
 * Keep some of both, or one kind of surface is left without a readable choice.
 */
export const APPEARANCE_TEXT_SWATCHES = [
  '#ffffff',
  '#fde68a',
  '#bae6fd',
  '#bbf7d0',
  '#fbcfe8',
  '#151a24',
  '#1e3a8a',
  '#7c2d12',
  '#14532d',
  '#4c1d95',
] as const;

/**
 * Three strengths of one text colour, from the clearest to the faintest against the surface.
 */
export interface TextPalette {
  readonly text: string;
  readonly muted: string;
  readonly dimmed: string;
}

/** For light surfaces. */
export const DARK_TEXT_PALETTE: TextPalette = { text: '#151a24', muted: '#5b6475', dimmed: '#7a8292' };
/** For dark surfaces. */
export const LIGHT_TEXT_PALETTE: TextPalette = { text: '#eef2fb', muted: '#a3adc4', dimmed: '#6f7a96' };
