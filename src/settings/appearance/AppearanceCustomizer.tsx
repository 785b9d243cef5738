/*
 * Lets the user lay their own colours, font, block style and background over the theme.
 * `useOwnLook` owns the look and the error message; each row shows one member and sends its new
 * value through `change`. In these rows undefined means no choice of one's own, so the theme or
 * the default applies. The reset button is there as long as the look isn't empty.
 */
import { isKeyOf } from '@/core/narrow';
import { Button } from '@/ui/controls/Button';
import { Card } from '@/ui/controls/Card';
import { ToggleOption } from '@/ui/controls/ToggleOption';
import { SectionTitle } from '@/ui/layout/Page';
import { Callout } from '@/ui/notices/Callout';
import { type AppearanceOverrides, isEmptyAppearance, isReadableText } from '@/ui/theme/appearanceOverrides';
import {
  APPEARANCE_ACCENT_SWATCHES,
  APPEARANCE_BLOCK_STYLES,
  APPEARANCE_FONTS,
  APPEARANCE_RING_SWATCHES,
  APPEARANCE_SURFACE_COLORS,
  APPEARANCE_TEXT_SWATCHES,
} from '@/ui/theme/palettes';
import { AppearanceRow } from './AppearanceRow';
import { AppearanceSwatchRow } from './AppearanceSwatchRow';
import { BackgroundRow } from './BackgroundRow';
import { useOwnLook } from './useOwnLook';
import './AppearanceCustomizer.css';

/**
 * `Object.keys` is typed as plain strings. The `isKeyOf` filter narrows them, so that the rows can
 * index the table and pass a key to `onChange` without a cast.
 */
const BLOCK_STYLE_KEYS = Object.keys(APPEARANCE_BLOCK_STYLES).filter((key) => isKeyOf(APPEARANCE_BLOCK_STYLES, key));
const FONT_KEYS = Object.keys(APPEARANCE_FONTS).filter((key) => isKeyOf(APPEARANCE_FONTS, key));

interface AppearanceCustomizerProps {
  readonly themeIsDark: boolean;
  /**
   * Adds the row for the ring around the photo; it is left out by default.
   */
  readonly withRing?: boolean | undefined;
}

export function AppearanceCustomizer({ themeIsDark, withRing = false }: AppearanceCustomizerProps) {
  // `report` lets the background row show its failures in the same callout as the hook's own
  // message.
  const { look, message, change, reset, report } = useOwnLook(themeIsDark);
  // Text swatches are filtered against the current look, so the offer can change after another
  // surface is picked. A text colour chosen earlier may then be missing from the swatches; the row
  // shows it as a custom colour instead of losing it.
  return (
    <section className="stack" data-testid="appearance-customizer">
      <SectionTitle
        note="Поверх темы. Сохраняется на этом телефоне."
        action={
          !isEmptyAppearance(look) && (
            <Button variant="ghost" size="sm" data-testid="appearance-reset" onClick={reset}>
              Сбросить
            </Button>
          )
        }
      >
        Свои цвета, шрифт и фон
      </SectionTitle>

      <Card variant="section" className="appearance-rows">
        {withRing && (
          <AppearanceSwatchRow
            title="Кольцо у фото"
            testId="appearance-ring"
            swatches={APPEARANCE_RING_SWATCHES}
            value={look.ring}
            noneLabel="По полу"
            noneBackground="linear-gradient(135deg, #38bdf8 50%, #f472b6 50%)"
            onChange={(ring) => change({ ring })}
          />
        )}
        <AppearanceSwatchRow
          title="Кнопки"
          testId="appearance-accent"
          swatches={APPEARANCE_ACCENT_SWATCHES}
          value={look.accent}
          onChange={(accent) => change({ accent })}
        />
        <AppearanceSwatchRow
          title="Блоки"
          testId="appearance-surface"
          swatches={APPEARANCE_SURFACE_COLORS}
          value={look.surface}
          onChange={(surface) => change({ surface })}
        />
        <AppearanceSwatchRow
          title="Текст"
          testId="appearance-text"
          swatches={APPEARANCE_TEXT_SWATCHES.filter((color) => isReadableText(color, look, themeIsDark))}
          value={look.text}
          onChange={(text) => change({ text })}
        />
        <BlocksRow value={look.blocks} onChange={(blocks) => change({ blocks })} />
        <FontRow value={look.font} onChange={(font) => change({ font })} />
        <BackgroundRow value={look.background} onChange={(background) => change({ background })} onFailure={report} />
      </Card>

      {message && (
        <div className="appearance-message">
          <Callout tone="danger" testId="appearance-error">
            {message}
          </Callout>
        </div>
      )}
    </section>
  );
}

/**
 * Ties `value` and `onChange` to the same member of the look, so a row for `font` can't be given
 * the handler for `blocks`.
 */
interface ChoiceProps<Member extends keyof AppearanceOverrides> {
  readonly value: AppearanceOverrides[Member];
  readonly onChange: (value: AppearanceOverrides[Member]) => void;
}

/**
 * The first option clears the choice and counts as selected when there is no value. The others
 * come from the style table, so a new style there gets its button here without further changes.
 */
function BlocksRow({ value, onChange }: ChoiceProps<'blocks'>) {
  return (
    <AppearanceRow title="Прозрачность блоков" testId="appearance-blocks">
      <div className="appearance-blocks">
        <ToggleOption selected={!value} onClick={() => onChange(undefined)}>
          Как в теме
        </ToggleOption>
        {BLOCK_STYLE_KEYS.map((key) => (
          <ToggleOption
            key={key}
            selected={key === value}
            data-testid={`appearance-blocks-${key}`}
            onClick={() => onChange(key)}
          >
            {APPEARANCE_BLOCK_STYLES[key].label}
          </ToggleOption>
        ))}
      </div>
    </AppearanceRow>
  );
}

/**
 * The font `exo` is the default and is stored as undefined, not by name. With no value its button
 * is selected, and tapping it after another font calls `onChange(undefined)`. That way picking the
 * default leaves no font override that would keep the look from being empty.
 */
function FontRow({ value, onChange }: ChoiceProps<'font'>) {
  return (
    <AppearanceRow title="Шрифт" testId="appearance-font">
      <div className="appearance-fonts">
        {FONT_KEYS.map((key) => {
          // The button's label is set in the body font and the sample letters in the heading font,
          // so one option previews both. The sample is hidden from screen readers, which get the
          // label.
          const { label, heading, body } = APPEARANCE_FONTS[key];
          return (
            <ToggleOption
              key={key}
              className="appearance-font"
              selected={key === (value ?? 'exo')}
              style={{ fontFamily: `"${body}", sans-serif` }}
              data-testid={`appearance-font-${key}`}
              onClick={() => onChange(key === 'exo' ? undefined : key)}
            >
              <span
                className="appearance-font__sample"
                style={{ fontFamily: `"${heading}", sans-serif` }}
                aria-hidden="true"
              >
                Аа
              </span>
              {label}
            </ToggleOption>
          );
        })}
      </div>
    </AppearanceRow>
  );
}
