/*
 * Offers one colour of the look as a row of buttons: none, the given swatches, and a free choice
 * through the browser's colour input. It keeps no state; `value` decides which button is marked,
 * and each choice goes to `onChange`.
 */
import { classNames } from '@/ui/classNames';
import { Icon } from '@/ui/icons/Icon';
import { AppearanceRow } from './AppearanceRow';
import './swatch.css';

interface AppearanceSwatchRowProps {
  readonly title: string;
  readonly testId: string;
  readonly swatches: readonly string[];
  readonly value: string | undefined;
  /**
   * Gets undefined when the first button clears the colour.
   */
  readonly onChange: (color: string | undefined) => void;
  readonly noneLabel?: string | undefined;
  /**
   * Fills the clearing button; without it the background is left to the stylesheet.
   */
  readonly noneBackground?: string | undefined;
}

export function AppearanceSwatchRow(props: AppearanceSwatchRowProps) {
  const { title, swatches, value, onChange, noneLabel = 'Как в теме', noneBackground } = props;
  // A colour outside the swatches marks the custom button and fills it. The comparison is by exact
  // text, so `#ABCDEF` isn't found among swatches that list `#abcdef`. With no value, the input
  // still needs a valid colour, hence its fallback, which isn't reported as a choice.
  const custom = value !== undefined && !swatches.includes(value) ? value : undefined;
  return (
    <AppearanceRow title={title} testId={props.testId}>
      <div className="swatches">
        <button
          type="button"
          className="swatch swatch--none"
          style={{ background: noneBackground }}
          aria-pressed={value === undefined}
          aria-label={noneLabel}
          title={noneLabel}
          onClick={() => onChange(undefined)}
        />
        {swatches.map((color) => (
          <button
            key={color}
            type="button"
            className="swatch"
            style={{ background: color }}
            aria-pressed={color === value}
            aria-label={color}
            onClick={() => onChange(color)}
          />
        ))}
        <label
          className={classNames('swatch swatch--custom', custom && 'swatch--active')}
          style={{ background: custom }}
          title="Свой цвет"
        >
          {!custom && <Icon name="plus" size={18} />}
          <input
            type="color"
            value={value ?? '#3563f0'}
            aria-label={`${title}: свой цвет`}
            onChange={(event) => onChange(event.target.value)}
          />
        </label>
      </div>
    </AppearanceRow>
  );
}
