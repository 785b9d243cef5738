/*
 * Checks that text keeps the minimum contrast in the themes, on painted blocks, on a person's own
 * light blocks and on the veiled backgrounds. The first test reads the tokens out of tokens.css as
 * text and paints them over each other; the others take their colours from the code that makes the
 * styles. Each test gathers the pairs that are too weak and expects an empty list, so a failure
 * names them all at once.
 */
import { readFileSync } from 'node:fs';
import { expect, test } from 'vitest';
import { BLOCK_BACKGROUND_SWATCHES, blockStyle } from '@/ui/homeLayout/blockBackground';
import { appearanceCss } from '@/ui/theme/appearanceCss';
import { APPEARANCE_BACKGROUNDS } from '@/ui/theme/backgrounds';
import { contrastRatio, isLightColor, MIN_TEXT_CONTRAST, mixColors } from '@/ui/theme/colors';
import { APPEARANCE_SURFACE_COLORS, DARK_TEXT_PALETTE, LIGHT_TEXT_PALETTE } from '@/ui/theme/palettes';
import { THEME_IDS } from '@/ui/theme/themes';

const css = readFileSync(new URL('./tokens.css', import.meta.url), 'utf8');

/** A ground is a pile of tokens, the lowest first. */
const GROUNDS = [
  ['bg'],
  ['bg', 'surface'],
  ['surface-overlay'],
  ['surface-elevated'],
  ['bg', 'surface', 'surface-alt'],
];
const SIGNALS = ['success', 'warning', 'danger', 'info'];
/**
 * A soft fill or a wash goes on the pile as one more token, so a translucent one is judged over
 * what lies below it, as with danger on bg + surface + danger-soft.
 */
const PAIRS = [
  ...GROUNDS.flatMap((ground) =>
    ['text', 'muted', 'color-text-dimmed', 'accent-text', ...SIGNALS].map((ink) => ({ ink, ground })),
  ),
  ...GROUNDS.flatMap((ground) => [
    { ink: 'accent-text', ground: [...ground, 'accent-soft'] },
    { ink: 'muted', ground: [...ground, 'wash'] },
    ...SIGNALS.map((ink) => ({ ink, ground: [...ground, `${ink}-soft`] })),
  ]),
  ...SIGNALS.map((signal) => ({ ink: 'on-signal', ground: [signal] })),
  { ink: 'color-on-primary', ground: ['accent'] },
  { ink: 'color-on-primary', ground: ['accent-hover'] },
  { ink: 'text', ground: ['surface-raised'] },
  { ink: 'on-hero', ground: ['hero'] },
  { ink: 'hero-ink', ground: ['on-hero'] },
];

test.each(THEME_IDS)('every ink of %s can be read on every ground', (theme) => {
  // The later entries win in the map, so a theme's value replaces the one from the root.
  const tokens = new Map([...declarations(':root {'), ...declarations(`[data-theme="${theme}"] {`)]);
  const paint = (pile: readonly string[]) => pile.reduce((below, name) => over(below, name, tokens), '#000000');
  const weak = PAIRS.map(({ ink, ground }) => ({
    pair: `${ink} on ${ground.join(' + ')}`,
    ratio: contrastRatio(paint([...ground, ink]), paint(ground)),
  }));
  // Written as a negation so that a ratio of NaN counts as weak too; a plain "less than" would let
  // it pass.
  expect(weak.filter(({ ratio }) => !(ratio >= MIN_TEXT_CONTRAST))).toEqual([]);
});

test('the inks of a painted block can be read on every part of its background', () => {
  const weak = BLOCK_BACKGROUND_SWATCHES.filter((swatch) => {
    const { background, ...inks } = blockStyle(swatch);
    return !allReadable(Object.values(inks).join(), String(background));
  });
  expect(weak).toEqual([]);
});

test.each([{}, { text: '#7c2d12' }])('the inks on own light blocks can be read, with %o', (own) => {
  const weak = APPEARANCE_SURFACE_COLORS.filter(isLightColor).filter((surface) => {
    const [root = ''] = appearanceCss({ surface, ...own }, true).split('\n');
    // The colon after the name keeps "surface" from also matching "surface-elevated". Without a
    // match the text is "null", which holds no colour and so fails.
    const tokens = (names: string) => String(root.match(new RegExp(`--(${names}): #\\w+`, 'g')));
    return !allReadable(tokens('text|muted|color-text-dimmed'), tokens('surface|surface-alt|bg'));
  });
  expect(weak).toEqual([]);
});

test.each([
  [true, LIGHT_TEXT_PALETTE, '#060a14'],
  [false, DARK_TEXT_PALETTE, '#ffffff'],
])('what stands right on a background can be read, dark theme %s', (dark, { muted }, veil) => {
  const weak = Object.entries(APPEARANCE_BACKGROUNDS).filter(([background, { css: painted }]) => {
    const veils = [...appearanceCss({ background }, dark).matchAll(/rgba\([^)]*, ([\d.]+)\) \d+%/g)].map(([, alpha]) =>
      Number(alpha),
    );
    const stops = painted.match(/#\w{6}/g) ?? [];
    const veiled = stops.flatMap((stop, i) =>
      [0, 0.25, 0.5, 0.75].map((way) => {
        // The veil of a stop is found by its index. The last stop has no next veil and keeps its
        // own alpha.
        const [alpha = 0, nextAlpha = alpha] = veils.slice(i);
        // Both the colour and the veil change between two stops: halfway from alpha 0.35 to 0.55
        // the mixed colour lies under 0.45.
        return mixColors(mixColors(stop, stops[i + 1] ?? stop, way), veil, alpha + (nextAlpha - alpha) * way);
      }),
    );
    return !allReadable(muted, veiled.join());
  });
  expect(weak).toEqual([]);
});

/** Every colour named in the first text, on every colour named in the second. */
function allReadable(inks: string, grounds: string): boolean {
  const colors = (text: string) => text.match(/#[0-9a-f]{6}/g) ?? [];
  const ratios = colors(inks).flatMap((ink) => colors(grounds).map((ground) => contrastRatio(ink, ground)));
  // Math.min of nothing is Infinity, so without the length check a text in which no colour was
  // found would pass.
  return ratios.length > 0 && Math.min(...ratios) >= MIN_TEXT_CONTRAST;
}

function declarations(opening: string) {
  // Takes the text up to the first closing brace, so the opening must match the stylesheet to the
  // letter and the block can't hold nested rules.
  const block = css.split(opening)[1]?.split('}')[0];
  if (!block) throw new Error(`No block «${opening}»`);
  return [...block.matchAll(/--([\w-]+):\s*([^;]+);/g)].map(([, name = '', value = '']) => [name, value] as const);
}

/** The colour that a token leaves on the one below it. Of a gradient the first stop counts: it is the lightest. */
function over(below: string, name: string, tokens: ReadonlyMap<string, string>): string {
  const value = tokens.get(name) ?? '';
  const alias = /^var\(--(.+)\)$/.exec(value)?.[1];
  // An alias is looked up in the merged tokens, so it follows the theme's value.
  if (alias) return over(below, alias, tokens);
  const solid = /#[0-9a-f]{6}/.exec(value)?.[0];
  // A solid colour hides whatever lies below it.
  if (solid) return solid;
  const [, channels, alpha] = /^rgb\((.+) \/ (.+)\)$/.exec(value) ?? [];
  if (!channels) throw new Error(`--${name} is not a colour: ${value}`);
  // Padding keeps two digits for each channel: 8 becomes "08".
  const hex = channels.split(' ').map((channel) => Number(channel).toString(16).padStart(2, '0'));
  return mixColors(below, `#${hex.join('')}`, Number(alpha));
}
