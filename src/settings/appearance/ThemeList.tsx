/*
 * Lists the themes of THEME_IDS, each with a preview, a label and a description, and marks the
 * current one. It keeps no state: a click passes the id to onSelect, and the mark moves when the
 * parent hands back a new current theme.
 */
import { Badge } from '@/ui/controls/Badge';
import { Button } from '@/ui/controls/Button';
import { Card } from '@/ui/controls/Card';
import { ListRow, RowText } from '@/ui/controls/ListRow';
import { SectionTitle } from '@/ui/layout/Page';
import { THEME_IDS, type ThemeId } from '@/ui/theme/themes';
import './ThemeList.css';

/**
 * The Record type requires an entry for each ThemeId, so a new theme without a label does not
 * compile, and the list can look up its texts without a fallback.
 */
export const THEME_STYLE_LABELS: Readonly<Record<ThemeId, { readonly label: string; readonly description: string }>> = {
  midnight: { label: 'Midnight', description: 'Тёмно-синяя с синим акцентом — новый стиль' },
  'liquid-glass': { label: 'Liquid Glass', description: 'Светлая со стеклянными поверхностями' },
  'soft-mint': { label: 'Soft Mint', description: 'Светлая с мягким объёмом и мятным акцентом' },
};

interface ThemeListProps {
  readonly current: ThemeId;
  readonly onSelect: (theme: ThemeId) => void;
}

/**
 * The button back to the default appears only while another theme is current. The default is named
 * both in that condition and in the click, so the two have to change together.
 */
export function ThemeList({ current, onSelect }: ThemeListProps) {
  return (
    <>
      <SectionTitle
        note="Форма блоков, тени и эффекты. Цвета, шрифт и фон — ниже."
        action={
          current !== 'midnight' && (
            <Button variant="ghost" size="sm" data-testid="theme-default" onClick={() => onSelect('midnight')}>
              По умолчанию
            </Button>
          )
        }
      >
        Стиль
      </SectionTitle>
      <Card variant="flat-list">
        {THEME_IDS.map((theme) => (
          <ListRow
            key={theme}
            className="theme-row"
            selected={theme === current}
            aria-pressed={theme === current}
            leading={<ThemePreview theme={theme} />}
            data-testid={`theme-${theme}`}
            onClick={() => onSelect(theme)}
          >
            <RowText
              title={
                <span className="row">
                  {THEME_STYLE_LABELS[theme].label}
                  {theme === current && (
                    <Badge variant="success" size="sm">
                      Активна
                    </Badge>
                  )}
                </span>
              }
              note={THEME_STYLE_LABELS[theme].description}
            />
          </ListRow>
        ))}
      </Card>
    </>
  );
}

/** A tiny home screen, drawn from the theme's own tokens. */
function ThemePreview({ theme }: { readonly theme: ThemeId }) {
  // The data-theme here is the row's own theme, not the one in use, so the rows can differ from
  // the page around them. Screen readers skip the drawing, as the label beside it names the theme.
  return (
    <span className="theme-preview" data-theme={theme} aria-hidden="true">
      <span />
      <span />
      <span />
    </span>
  );
}
