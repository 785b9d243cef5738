/*
 * Lays out ready packages as tiles, one fieldset per service, followed by the option of a block
 * with terms set by hand. It keeps no state: choice tells which option is pressed, and a tap only
 * reports to the caller through onChoose.
 */
import { formatPercentChange } from '@/core/text/numbers';
import { formatRubleAmount } from '@/model/money/amounts';
import { CUSTOM_BLOCK_ID, type issuePackageGroups } from '@/model/money/contracts/issueDraft';
import type { ServiceVariant } from '@/model/records/service';
import { classNames } from '@/ui/classNames';
import { ToggleOption } from '@/ui/controls/ToggleOption';
import { Icon } from '@/ui/icons/Icon';
import './PackageTiles.css';

interface PackageTilesProps {
  /**
   * Derived from the function that builds the groups, so a change in its result shows up here as a
   * type error.
   */
  readonly groups: ReturnType<typeof issuePackageGroups>;
  /**
   * A variant's id, CUSTOM_BLOCK_ID for the hand-made block, or null while no tile is pressed.
   * This null differs from the one given to onChoose, which asks for the hand-made block.
   */
  readonly choice: string | null;
  /** Null: a block of the coach's own. */
  readonly onChoose: (variant: ServiceVariant | null) => void;
}

export function PackageTiles({ groups, choice, onChoose }: PackageTilesProps) {
  // Tile styles repeat every four places and start afresh in each service: the fifth tile, at
  // place 4, gets style 0 again. The discount is a positive number and is negated for the label,
  // so 10 is formatted as a change of -10. A package without a price per session shows its name in
  // that spot instead.
  return (
    <>
      {groups.map(({ service, tiles }) => (
        <fieldset key={service.id} className="form-field">
          <legend className="form-field__label">{groups.length > 1 ? service.name : 'Из ваших пакетов'}</legend>
          <div className="package-tiles">
            {tiles.map(({ variant, discount, perSession }, place) => (
              <button
                key={variant.id}
                type="button"
                className={`package-tile package-tile--${place % 4}`}
                aria-pressed={variant.id === choice}
                data-testid={`issue-variant-${variant.id}`}
                onClick={() => onChoose(variant)}
              >
                <span className="visually-hidden">{`${variant.name} · ${formatRubleAmount(variant.price)}. `}</span>
                <span className="package-tile__size">
                  <span>
                    <b>{variant.sessionsCount}</b> зан.
                  </span>
                  {discount > 0 && <span>{formatPercentChange(-discount)}</span>}
                </span>
                <b className={classNames(variant.price >= 1_000_000 && 'package-tile__price--long')}>
                  {variant.price > 0 ? formatRubleAmount(variant.price) : 'без цены'}
                </b>
                <span className="package-tile__note truncate">
                  {perSession === null ? variant.name : `${formatRubleAmount(perSession)}/зан.`}
                </span>
              </button>
            ))}
          </div>
        </fieldset>
      ))}
      <ToggleOption
        selected={choice === CUSTOM_BLOCK_ID}
        className="package-tiles__custom"
        data-testid="issue-custom-block"
        onClick={() => onChoose(null)}
      >
        <Icon name="plus" size={18} />
        Свой — занятия и цену задать вручную
      </ToggleOption>
      {groups.length === 0 && (
        <p className="small muted">Готовые пакеты с ценой заводятся в «Профиль → Услуги и пакеты». Без них — «Свой».</p>
      )}
    </>
  );
}
