/*
 * Edits two things in the client's record: whether he may buy packages, and which variants are
 * hidden from him. The offers are worked out from the client, the services and the variants, and
 * each becomes a row. Tapping a shared package flips its place in the hidden list through setShop,
 * while tapping the client's own package opens the editor sheet. Both kinds of switch go through
 * setShop, which lets one request run at a time.
 */
import { formatRubleAmount } from '@/model/money/amounts';
import { toggleHiddenVariant } from '@/model/money/shop/hiddenVariants';
import { clientShopOffers, type PreviewOffer } from '@/model/money/shop/packageOffers';
import type { Client } from '@/model/records/client';
import type { ServiceVariant } from '@/model/records/service';
import { useAppActions, useAppSelector } from '@/state/store/storeHooks';
import { Button } from '@/ui/controls/Button';
import { ListRow, RowText } from '@/ui/controls/ListRow';
import { PairTag } from '@/ui/controls/PairTag';
import { SwitchRow } from '@/ui/controls/SwitchRow';
import { useRecordSheet } from '@/ui/dialogs/useRecordSheet';
import { useSaving } from '@/ui/forms/useSaving';
import { Icon } from '@/ui/icons/Icon';
import { useToast } from '@/ui/notices/ToastProvider';
import { CountTile } from './CountTile';
import { OwnPackageSheet } from './OwnPackageSheet';
import './ClientShopSettings.css';

interface ClientShopSettingsProps {
  readonly client: Client;
  readonly readOnly: boolean;
}

/** Whether a client may buy packages himself, and which. */
export function ClientShopSettings({ client, readOnly }: ClientShopSettingsProps) {
  const services = useAppSelector((state) => state.services);
  const variants = useAppSelector((state) => state.serviceVariants);
  const { setClientSwitches } = useAppActions();
  const { showToast } = useToast();
  const { saving, save } = useSaving();
  // An empty record opens the sheet for a new package, and one with a variant opens it for
  // editing. The sheet takes editor.key as its React key, so a changed key starts it with fresh
  // state.
  const editor = useRecordSheet<{ readonly variant?: ServiceVariant }>();
  const offers = clientShopOffers(client, services, variants);
  // Used both as the choice for a new own package and to tell which hint suits an empty list: no
  // service at all, or none that is open to clients.
  const activeServices = services.filter(({ status }) => status === 'active');

  // The main switch passes no list, so the current one is written back and the choice of packages
  // survives turning the shop off and on.
  async function setShop(on: boolean, hiddenIds = client.shopHiddenVariantIds) {
    // The hidden list is written whole: a second request would undo the one that is still on its way.
    if (saving) return;
    // Off and an empty list are both written as undefined, not as false or []. Switching off with
    // nothing hidden therefore gives two undefined fields.
    const shop = { shopEnabled: on || undefined, shopHiddenVariantIds: hiddenIds?.length ? hiddenIds : undefined };
    // A truthy result from save means the change went through; otherwise the toast reports the
    // failure.
    if (await save(() => setClientSwitches(client.id, shop))) return;
    showToast('Не удалось сохранить — проверьте интернет и попробуйте ещё раз', 'error');
  }

  // An own package is edited, not hidden. For the others the shop is passed as on, because the
  // rows are shown only while it is.
  function tapOffer({ own, variant }: PreviewOffer) {
    if (own) editor.show({ variant });
    else void setShop(true, toggleHiddenVariant(client, variant.id));
  }

  // In read-only mode the switch is disabled, rows get no tap handler and the add button is left
  // out. The editor sheet stands outside the part that depends on shopEnabled, so switching the
  // shop off does not unmount it.
  return (
    <div className="client-shop" aria-busy={saving}>
      <SwitchRow
        title="Покупает пакеты сам"
        note="Со своего счёта, вы подтверждаете покупку"
        on={client.shopEnabled === true}
        disabled={readOnly}
        data-testid="client-shop-row"
        switchTestId="client-shop-toggle"
        onChange={(on) => void setShop(on)}
      />
      {client.shopEnabled && (
        <>
          <p className="client-shop__caption">Что можно купить</p>
          {offers.length === 0 ? (
            <p className="client-shop__foot small muted" data-testid="client-shop-empty">
              {activeServices.length === 0
                ? 'Сначала добавьте услугу в «Услугах и пакетах».'
                : 'Открытых услуг нет. В «Услугах и пакетах» включите «Видят клиенты» у услуги или добавьте свою услугу ниже.'}
            </p>
          ) : (
            <div data-testid="client-shop-items">
              {offers.map((offer) => (
                <OfferRow key={offer.variant.id} offer={offer} onTap={readOnly ? undefined : () => tapOffer(offer)} />
              ))}
            </div>
          )}
          {!readOnly && activeServices.length > 0 && (
            <div className="client-shop__foot stack">
              <Button variant="secondary" data-testid="client-shop-own-add" onClick={() => editor.show({})}>
                <Icon name="plus" size={18} />
                Своя услуга клиента
              </Button>
            </div>
          )}
        </>
      )}
      {editor.record && (
        <OwnPackageSheet
          key={editor.key}
          open={editor.open}
          client={client}
          services={activeServices}
          variant={editor.record.variant}
          onClose={editor.close}
        />
      )}
    </div>
  );
}

function OfferRow({ offer, onTap }: { readonly offer: PreviewOffer; readonly onTap: (() => void) | undefined }) {
  const { variant, service, own, available, tone } = offer;
  // The term needs both the flag and a number of days other than 0: 30 days give « · 30 дн.», and
  // a leftover number with the flag off gives nothing.
  const term = variant.hasExpiry && variant.expiryDays ? ` · ${variant.expiryDays} дн.` : '';
  // Only shared packages act as toggles, so an own one gets no aria-pressed. For data-on,
  // undefined drops the attribute, whereas false would be written out as the text "false".
  return (
    <ListRow
      data-testid="client-shop-item"
      aria-pressed={own ? undefined : available}
      leading={<CountTile count={variant.sessionsCount} unit="зан." tone={tone} dimmed={!available} />}
      trailing={
        own ? (
          <Icon name="edit" size={20} />
        ) : (
          <span className="client-shop__check" data-on={available || undefined}>
            {available && <Icon name="check" size={16} />}
          </span>
        )
      }
      onClick={onTap}
    >
      <RowText
        title={`${variant.name} · ${formatRubleAmount(variant.price)}`}
        note={`${service.name}${term}${available ? '' : ' · снято'}`}
      />
      {own && (
        <PairTag tone="pink" icon="heart">
          Своя
        </PairTag>
      )}
    </ListRow>
  );
}
