import { type AppearanceOverrides, effectiveSurface } from './appearanceOverrides';
import { backgroundCss, isPictureBackground } from './backgrounds';
import { contrastRatio, isLightColor, MIN_TEXT_CONTRAST, mixColors, readableOn, withAlpha } from './colors';
import {
  APPEARANCE_BLOCK_STYLES,
  APPEARANCE_FONTS,
  type BlockStyleKey,
  DARK_TEXT_PALETTE,
  type FontKey,
  LIGHT_TEXT_PALETTE,
  type TextPalette,
} from './palettes';

const HEADING_SELECTOR =
  ':is(h1, h2, h3, h4, [class*="__title"], [class*="-title"], [class*="__value"], .dashboard-coach__name, .wt-stepper-value)';

const BLACK = '#000000';
const WHITE = '#ffffff';
const HERO = '.next-session--hero';
const PLAIN_CARD = `.card:not(${HERO})`;
const ACCENT_BUTTONS = ['.btn--primary', '.cal2-add-btn', '.fab'];
const TILES = ['.stat-tile', '.quick-action'];

/** Headings can be read on any photo, be it white or black. */
const PHOTO_VEIL = 0.6;
const COLOR = /#[0-9a-f]{6}/gi;
const VEILS = [0.35, 0.45, 0.55, 0.65, 0.7, 0.75, 0.8, 0.85, 0.9, 0.95];

/** What one override adds: tokens for the root, and rules. */
interface Layer {
  readonly tokens?: Readonly<Record<string, string>>;
  readonly rules?: readonly string[];
}

/** The stylesheet that lays a person's own look over the theme. */
export function appearanceCss(overrides: AppearanceOverrides, themeIsDark: boolean): string {
  const { accent, surface, text, blocks, background, font, ring } = overrides;
  const ground = effectiveSurface(overrides, themeIsDark);
  const inks = text ? ownTextPalette(text, ground) : paletteOn(ground);
  const pageIsLight = !isLightColor(inks.text);

  const layers: Layer[] = [];
  if (text) layers.push({ tokens: textTokens(inks, ground) });
  if (surface) layers.push(surfaceLayer(surface, overrides));
  if (accent) layers.push(accentLayer(accent, ground));
  if (surface && themeIsDark && pageIsLight) layers.push(lightHeroLayer());
  if (blocks) layers.push(blocksLayer(blocks, ground, text));
  if (background) layers.push(backgroundLayer(background, inks));
  if (font) layers.push(fontLayer(font));
  if (ring) layers.push(ringLayer(ring));

  const tokens = new Map(layers.flatMap((layer) => Object.entries(layer.tokens ?? {})));
  const declarations = [...tokens].map(([name, value]) => `${name}: ${value} !important;`);
  const root = declarations.length > 0 ? [`html { ${declarations.join(' ')} }`] : [];
  return [...root, ...layers.flatMap((layer) => layer.rules ?? [])].join('\n');
}

function accentLayer(accent: string, ground: string): Layer {
  const onAccent = isLightColor(accent) ? DARK_TEXT_PALETTE.text : WHITE;
  const hover = mixColors(accent, BLACK, 0.12);
  const filled = `background: ${accent} !important; color: ${onAccent} !important;`;
  // The hero card carries white text, whatever the accent.
  const heroTop = readableOn(accent, '#ebebeb');
  const heroBottom = mixColors(heroTop, BLACK, 0.5);
  return {
    tokens: {
      '--accent': accent,
      '--accent-hover': hover,
      '--accent-soft': withAlpha(accent, 0.16),
      '--color-on-primary': onAccent,
      '--accent-text': readableOn(accent, mixColors(pageOf(ground), accent, 0.2)),
      '--hero': `radial-gradient(120% 140% at 100% 0%, ${heroTop}, ${heroBottom})`,
      '--hero-ink': heroBottom,
    },
    rules: [
      rule(
        [...ACCENT_BUTTONS.map(outsideHero), '.brand-mark'],
        `${filled} box-shadow: 0 6px 18px ${withAlpha(accent, 0.3)} !important;`,
      ),
      rule(
        ACCENT_BUTTONS.map((button) => `${outsideHero(button)}:hover:not(:disabled)`),
        `background: ${hover} !important;`,
      ),
      rule(
        [
          '.badge--accent',
          '.toggle-option--default.toggle-option--selected',
          '[data-theme="soft-mint"] .tabbar-item-active',
        ],
        `${filled} box-shadow: none !important;`,
      ),
      rule(['.dashboard-head__accent'], `background: none !important; color: ${accent} !important;`),
      rule(['.quick-action__icon', '.stat-tile--primary .stat-tile__icon'], `color: ${accent} !important;`),
    ],
  };
}

function surfaceLayer(surface: string, { text, background }: AppearanceOverrides): Layer {
  const light = isLightColor(surface);
  const ink = text ? ownTextPalette(text, surface) : paletteOn(surface);
  const tile = mixColors(surface, ink.text, 0.06);
  // Light blocks may lie on a dark theme and the other way round: every other ink has to follow the blocks.
  const signal = (name: string) => `var(--${name}-on-${light ? 'light' : 'dark'})`;
  return {
    tokens: {
      '--surface': surface,
      '--surface-alt': tile,
      '--surface-elevated': mixColors(surface, ink.text, 0.03),
      '--surface-overlay': mixColors(surface, ink.text, 0.04),
      '--surface-raised': mixColors(surface, WHITE, light ? 0.7 : 0.16),
      '--ns-card': surface,
      '--ns-tile': tile,
      '--bg': pageOf(surface),
      '--page': 'var(--bg)',
      '--border': withAlpha(ink.text, 0.14),
      '--border-strong': withAlpha(ink.text, 0.24),
      '--card-edge': 'var(--border)',
      '--wash': withAlpha(ink.text, 0.08),
      ...textTokens(ink, surface),
      '--accent-text': `color-mix(in srgb, var(--accent) ${light ? '75%, black' : '45%, white'})`,
      '--success': signal('success'),
      '--warning': signal('warning'),
      '--danger': signal('danger'),
      '--info': signal('info'),
      '--on-signal': light ? WHITE : DARK_TEXT_PALETTE.text,
      'color-scheme': light ? 'light' : 'dark',
    },
    rules: [
      rule(
        [PLAIN_CARD, '.modal-panel', '.bs-panel', '.toast', '.sidebar', '.tabbar'],
        `background: ${surface} !important; color: ${ink.text};`,
      ),
      // Only the colour: a select draws its arrow with a background picture.
      rule(
        [...TILES, '.btn--secondary', '.input', 'textarea', 'select'],
        `background-color: ${tile} !important; color: ${ink.text};`,
      ),
      rule([outsideHero('.btn--ghost')], `background: transparent !important; color: ${ink.text};`),
      ...(background ? [] : [rule(['body'], 'background: var(--bg) !important;')]),
    ],
  };
}

/**
 * Its muted text stays the card's own: the palette's grey can't be read on the card's full colour.
 * Right in a light block of the home screen the card has that block's background in place of its colour.
 */
function lightHeroLayer(): Layer {
  const { text } = LIGHT_TEXT_PALETTE;
  const hero = `${HERO}:not(.home-block[data-paint="light"] > *)`;
  return { rules: [rule([hero], `--text: ${text}; --color-text: ${text}; color: ${text};`)] };
}

function blocksLayer(blocks: BlockStyleKey, ground: string, text: string | undefined): Layer {
  const { opacity, blur } = APPEARANCE_BLOCK_STYLES[blocks];
  const tile = mixColors(ground, text ?? paletteOn(ground).text, 0.06);
  const filter = backdropFilter(`${blur > 0 ? `blur(${blur}px) saturate(140%)` : 'none'} !important`);
  return {
    // Snow that moved behind frosted blocks would have them blurred anew on every frame.
    tokens: blur > 0 ? { '--holiday-motion': 'paused' } : {},
    rules: [
      rule([PLAIN_CARD, '.sidebar', '.tabbar'], `background: ${withAlpha(ground, opacity)} !important; ${filter}`),
      rule(TILES, `background: ${withAlpha(tile, opacity)} !important;`),
    ],
  };
}

function backgroundLayer(background: string, inks: TextPalette): Layer {
  return {
    // The faintest ink would need a veil that leaves nothing of the background.
    tokens: { '--color-text-dimmed': 'var(--muted)' },
    rules: [
      rule(['body', '.shell', '.page'], 'background: transparent !important;'),
      rule(
        ['body::before'],
        `content: ""; position: fixed; inset: 0; z-index: -1; pointer-events: none; background: ${veilOver(background, inks)}, ${backgroundCss(background)};`,
      ),
      rule(['.tabbar-fade'], 'display: none !important;'),
      // A band in the page's colour would lie across the picture.
      rule(
        ['.page > .form-footer::before'],
        `background: none !important; ${backdropFilter('blur(16px)')} mask-image: linear-gradient(transparent, #000 12px);`,
      ),
    ],
  };
}

/** Headings and quiet lines stand right on the background: each of its colours is veiled until they can be read. */
function veilOver(background: string, { text, muted }: TextPalette): string {
  const [veil, least] = isLightColor(text) ? ['#060a14', 0.35] : [WHITE, 0.55];
  if (isPictureBackground(background)) {
    const flat = withAlpha(veil, PHOTO_VEIL);
    return `linear-gradient(${flat}, ${flat})`;
  }
  const painted = backgroundCss(background);
  const stops = painted.match(COLOR) ?? [];
  let at = 0;
  return painted.replace(COLOR, (color) => {
    // Halfway to its neighbours the background has colours of its own, under a veil that is already changing.
    const nearby = [stops[at - 1], stops[at + 1]].flatMap((other) => (other ? mixColors(color, other, 0.5) : []));
    at++;
    const isReadable = (alpha: number) =>
      [color, ...nearby].every((it) => contrastRatio(muted, mixColors(it, veil, alpha)) >= MIN_TEXT_CONTRAST);
    return withAlpha(veil, VEILS.find((alpha) => alpha >= least && isReadable(alpha)) ?? 1);
  });
}

function fontLayer(font: FontKey): Layer {
  const { heading, body, headingAdjust } = APPEARANCE_FONTS[font];
  return {
    tokens: {
      '--font-family': `"${body}", system-ui, "Segoe UI", Roboto, sans-serif`,
      // Lora's tabular set also makes the space as wide as a digit.
      '--figures': font === 'lora' ? 'normal' : 'tabular-nums',
      '--font-heading': `"${heading}", "${body}", system-ui, sans-serif`,
    },
    rules: headingAdjust === null ? [] : [rule([HEADING_SELECTOR], `font-size-adjust: ${headingAdjust};`)],
  };
}

function ringLayer(ring: string): Layer {
  const colors = `--ring-from: ${ring}; --ring-to: ${mixColors(ring, BLACK, 0.3)}; --ring-glow: ${withAlpha(ring, 0.6)};`;
  return { rules: [rule(['.avatar-ring--own'], colors)] };
}

function paletteOn(ground: string): TextPalette {
  return isLightColor(ground) ? DARK_TEXT_PALETTE : LIGHT_TEXT_PALETTE;
}

function ownTextPalette(text: string, ground: string): TextPalette {
  return { text, muted: mixColors(text, ground, 0.3), dimmed: mixColors(text, ground, 0.45) };
}

/** The page lies a little nearer to the text than the blocks on it. */
function pageOf(surface: string): string {
  return mixColors(surface, isLightColor(surface) ? BLACK : WHITE, 0.06);
}

/** The quiet inks must also read on tiles, and on the washed track of a switch that stands on the page. */
function textTokens({ text, muted, dimmed }: TextPalette, ground: string) {
  const nearest = mixColors(pageOf(ground), text, 0.09);
  return { '--text': text, '--muted': readableOn(muted, nearest), '--color-text-dimmed': readableOn(dimmed, nearest) };
}

/** The hero card is itself in the accent colour and keeps its white buttons. */
function outsideHero(selector: string): string {
  return `${selector}:not(${HERO} *)`;
}

/** Safari before 18 knows only the prefixed name. The build adds it to the stylesheets, but not here. */
function backdropFilter(value: string): string {
  return `-webkit-backdrop-filter: ${value}; backdrop-filter: ${value};`;
}

/** The root's type in front of each selector outweighs a rule of the same shape. */
function rule(selectors: readonly string[], declarations: string): string {
  const prefixed = selectors.map((selector) => (selector.startsWith('[') ? `html${selector}` : `html ${selector}`));
  return `${prefixed.join(', ')} { ${declarations} }`;
}
