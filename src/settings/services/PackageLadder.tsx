/*
 * Draws one button per package from bars whose order, height and discount the caller has already
 * worked out. It keeps no selection of its own: a click reports the id, and `selectedId` coming
 * back marks the pressed bar.
 */
import { formatPercentChange } from '@/core/text/numbers';
import { formatRubleAmount } from '@/model/money/amounts';
import type { VariantBar } from '@/model/money/shop/packageOffers';
import type { ServiceVariant } from '@/model/records/service';
import { Icon } from '@/ui/icons/Icon';
import './PackageLadder.css';

/**
 * Colours repeat after four bars: the fifth has place 4, and 4 % 4 gives class 0 again. Raising
 * the number needs a matching `package-bar--N` class.
 */
const TONES = 4;
/**
 * Scales a bar's height to pixels, as React reads a bare number in `style` as px: a height of 50
 * gives 52 px, 100 gives 104 px.
 */
const PX_PER_PERCENT = 1.04;

interface PackageLadderProps {
  readonly bars: readonly VariantBar[];
  readonly selectedId: string | undefined;
  readonly onSelect: (variantId: string) => void;
  readonly onAdd: () => void;
}

/** The packages of a service as steps: the more sessions, the higher. */
export function PackageLadder({ bars, selectedId, onSelect, onAdd }: PackageLadderProps) {
  return (
    <div className="package-ladder">
      {bars.map(({ variant, height, discount }, place) => (
        <button
          key={variant.id}
          type="button"
          className={`package-bar package-bar--${place % TONES}`}
          aria-pressed={variant.id === selectedId}
          data-testid="package-bar"
          onClick={() => onSelect(variant.id)}
        >
          <span className="visually-hidden">{variant.name}, </span>
          <span className="package-bar__discount" aria-hidden="true">
            {discount > 0 && formatPercentChange(-discount)}
          </span>
          <span className="package-bar__fill" aria-hidden="true" style={{ height: height * PX_PER_PERCENT }}>
            {variant.sessionsCount}
          </span>
          <span className="package-bar__price">{packagePriceText(variant)}</span>
        </button>
      ))}
      <button type="button" className="package-add" data-testid="package-add" onClick={() => onAdd()}>
        <Icon name="plus" size={18} />
        Пакет
      </button>
    </div>
  );
}

/**
 * Also used by the detail under the ladder, so both show the same text. A price of 0 reads as "no
 * price", not as a sum of zero.
 */
export function packagePriceText({ price }: ServiceVariant): string {
  return price > 0 ? formatRubleAmount(price) : 'без цены';
}
