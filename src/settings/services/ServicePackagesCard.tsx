/*
 * Shows one service with its type, its packages as a ladder and the details of the selected
 * package. The only state is the id of the last tapped package; bars and selection are derived
 * from the props on each render. All changes go out through callbacks, so the card shows a new
 * type, package or visibility only when the parent passes new props.
 */
import { useState } from 'react';
import { countWithPlural } from '@/core/text/plural';
import { formatRubleAmount } from '@/model/money/amounts';
import { type VariantBar, variantBars } from '@/model/money/shop/packageOffers';
import type { Service, ServiceSessionType, ServiceVariant } from '@/model/records/service';
import { serviceNameMentionsType } from '@/model/services/priceList';
import { SESSION_TYPE_LABELS } from '@/model/sessions/sessionTypeLabels';
import { Button } from '@/ui/controls/Button';
import { Card } from '@/ui/controls/Card';
import { IconButton } from '@/ui/controls/IconButton';
import { phrase } from '@/ui/controls/Phrase';
import { SwitchRow } from '@/ui/controls/SwitchRow';
import { Icon } from '@/ui/icons/Icon';
import type { IconName } from '@/ui/icons/iconSet';
import { PackageLadder, packagePriceText } from './PackageLadder';
import { SessionTypeSelect } from './SessionTypeSelect';
import './ServicePackagesCard.css';

/**
 * The `Record` over all session types makes the compiler ask for an icon when a type is added.
 */
const SERVICE_TYPE_ICONS: Readonly<Record<ServiceSessionType, IconName>> = {
  personal: 'flame',
  pair: 'clients',
  group: 'clients',
  online: 'link',
  consultation: 'message',
  other: 'package',
};

interface VariantHandlers {
  readonly onEditVariant: (variant: ServiceVariant) => void;
  readonly onRemoveVariant: (variant: ServiceVariant) => void;
}

interface ServicePackagesCardProps extends VariantHandlers {
  readonly service: Service;
  readonly variants: readonly ServiceVariant[];
  readonly visibleToClients: boolean;
  readonly onChangeType: (type: ServiceSessionType) => void;
  /**
   * Left out, it removes the visibility row altogether. It takes no value: the parent flips the
   * setting, and the switch moves once `visibleToClients` changes.
   */
  readonly onToggleVisible?: (() => void) | undefined;
  readonly onAddVariant: () => void;
  readonly onRemoveService: () => void;
}

export function ServicePackagesCard(props: ServicePackagesCardProps) {
  const { service, variants, visibleToClients, onToggleVisible } = props;
  // May name a package that no longer exists; the lookup below copes with that, so it needs no
  // reset on removal.
  const [tappedId, setTappedId] = useState<string | null>(null);
  const bars = variantBars(variants);
  // Falls back to the last bar when nothing was tapped or the tapped package is gone. With bars a,
  // b, c and b tapped, removing b selects c. Without bars `at(-1)` is undefined, and the hint to
  // add a package takes the place of the details.
  const selected = bars.find(({ variant }) => variant.id === tappedId) ?? bars.at(-1);
  // Also read out in the label of the type list, whose visible part is mostly icons.
  const typeLabel = SESSION_TYPE_LABELS[service.sessionType];

  // The type is written under the name only if the name does not already mention it, which avoids
  // saying the same thing twice. The package count is taken from `variants`, not from the bars.
  // The icon, chevron and select share one wrapper, and the select carries the accessible label
  // for the three.
  return (
    <Card variant="flat-list" className="service-card" data-testid="service-card">
      <div className="service-card__body">
        <div className="service-card__head">
          <span className="service-type">
            <Icon name={SERVICE_TYPE_ICONS[service.sessionType]} size={20} />
            <Icon name="chevron" size={12} className="service-type__chevron" />
            <SessionTypeSelect
              value={service.sessionType}
              aria-label={`Тип услуги: ${typeLabel}`}
              data-testid="service-type-select"
              onChange={props.onChangeType}
            />
          </span>
          <div className="grow">
            <h3>{service.name}</h3>
            <p className="small muted">
              {!serviceNameMentionsType(service) && `${typeLabel} · `}
              {countWithPlural(variants.length, 'пакет', 'пакета', 'пакетов')}
            </p>
          </div>
          <IconButton aria-label="Удалить услугу" data-testid="service-remove-btn" onClick={props.onRemoveService}>
            <Icon name="trash" size={20} />
          </IconButton>
        </div>

        <PackageLadder
          bars={bars}
          selectedId={selected?.variant.id}
          onSelect={setTappedId}
          onAdd={props.onAddVariant}
        />

        {selected ? (
          <PackageDetail bar={selected} onEditVariant={props.onEditVariant} onRemoveVariant={props.onRemoveVariant} />
        ) : (
          <p className="small muted service-card__empty">Пакетов нет — нажмите «+ Пакет»</p>
        )}
      </div>

      {onToggleVisible && (
        <SwitchRow
          className="service-card__visibility"
          title={visibleToClients ? 'Видят клиенты' : 'Скрыта от клиентов'}
          note={visibleToClients ? 'Можно купить в магазине' : 'Оформляете только вы'}
          leading={<Icon name={visibleToClients ? 'eye' : 'eyeOff'} size={20} className="muted" />}
          on={visibleToClients}
          data-testid="service-visibility-row"
          switchTestId="service-visibility-toggle"
          onChange={() => onToggleVisible()}
        />
      )}
    </Card>
  );
}

/**
 * Gets the whole bar because the price per session belongs to the bar, not to the variant. The
 * handlers receive the full variant, so the parent need not look it up by id.
 */
function PackageDetail({ bar, onEditVariant, onRemoveVariant }: VariantHandlers & { readonly bar: VariantBar }) {
  const { variant, perSession } = bar;
  // The term in days needs both the flag and a non-zero number; with the flag set but no days it
  // reads as unlimited. A null `perSession` adds no item at all, so no stray separator is left by
  // the join. A package of 10 sessions for 30 days without that price gives "10 зан. · 30 дн.".
  const terms = [
    `${variant.sessionsCount} зан.`,
    variant.hasExpiry && variant.expiryDays ? `${variant.expiryDays} дн.` : 'без срока',
    ...(perSession === null ? [] : [`${formatRubleAmount(perSession)} за занятие`]),
  ];
  return (
    <div className="package-detail" data-testid="package-detail">
      <div className="package-detail__head">
        <b className="grow">{variant.name}</b>
        <b className="package-detail__value">{packagePriceText(variant)}</b>
      </div>
      <p className="small muted">{phrase(terms.join(' · '))}</p>
      <div className="package-detail__actions">
        <Button variant="secondary" size="sm" data-testid="variant-edit-btn" onClick={() => onEditVariant(variant)}>
          <Icon name="edit" size={16} />
          Изменить
        </Button>
        <Button variant="danger" size="sm" data-testid="variant-remove-btn" onClick={() => onRemoveVariant(variant)}>
          Удалить
        </Button>
      </div>
    </div>
  );
}
