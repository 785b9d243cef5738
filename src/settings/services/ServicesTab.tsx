/*
 * Shows the coach's price list as one card per service and holds the forms and dialogs that change
 * it. The entries are derived from two lists in the store, and the changes made here go back
 * through the store's actions, so the cards follow the document and not a local copy. Local state
 * covers only what is open: the form for a new service, the guide, the package dialog and the
 * question before a removal. The guide also appears unasked while there are no entries, and then
 * offers to create an example.
 */
import { useMemo, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { nowInstant } from '@/core/dates/instant';
import { patched } from '@/core/fields';
import { createId } from '@/core/ids/createId';
import type { ServiceSessionType, ServiceVariant } from '@/model/records/service';
import { priceList } from '@/model/services/priceList';
import type { VariantTerms } from '@/model/services/variantForm';
import { ServiceVariantForm } from '@/money/shop/ServiceVariantForm';
import { useAppActions, useAppSelector } from '@/state/store/storeHooks';
import { Button } from '@/ui/controls/Button';
import { Modal } from '@/ui/dialogs/Modal';
import { Icon } from '@/ui/icons/Icon';
import { SectionTitle } from '@/ui/layout/Page';
import { NewServiceForm } from './NewServiceForm';
import { type Removal, RemovalDialog } from './RemovalDialog';
import { ServicePackagesCard } from './ServicePackagesCard';
import { ServicesGuide } from './ServicesGuide';
import './ServicesTab.css';

/**
 * The same package that the guide pictures in its second step: 10 sessions, 60 days, 30 000 ₽. The
 * two are written separately, so a change to one needs the same change to the other.
 */
const EXAMPLE_PACKAGE: VariantTerms = {
  name: '10 тренировок',
  sessionsCount: 10,
  hasExpiry: true,
  expiryDays: 60,
  price: 30000,
};

/** It keeps its subject after closing, while it fades. */
interface PackageDialog {
  readonly open: boolean;
  readonly serviceId: string;
  /**
   * Present while an existing package is edited. It picks the title, the form's initial values and
   * the action that `saveVariant` calls.
   */
  readonly edited?: ServiceVariant;
}

export function ServicesTab() {
  const actions = useAppActions();
  const services = useAppSelector((state) => state.services);
  const allVariants = useAppSelector((state) => state.serviceVariants);
  // Both inputs come from the store, so opening a dialog or the guide redraws the tab without
  // computing the list again.
  const entries = useMemo(() => priceList(services, allVariants), [services, allVariants]);
  const [adding, setAdding] = useState(false);
  const [guideOpen, setGuideOpen] = useState(false);
  const [dialog, setDialog] = useState<PackageDialog>({ open: false, serviceId: '' });
  const [removal, setRemoval] = useState<Removal | null>(null);
  const cards = useRef<HTMLDivElement>(null);
  // Changes `open` alone. If `edited` were dropped as well, the title would turn from «Изменить
  // вариант» into «Новый вариант» during the fade, and the form's key would change with it.
  const closeDialog = () => setDialog({ ...dialog, open: false });

  /** Goes on to the new card, which may lie below the screen's edge: the next step is its first package. */
  function addService(name: string, sessionType: ServiceSessionType, firstPackage?: VariantTerms) {
    // Made here because the first package has to name its service before either record is in the
    // store.
    const id = createId('svc');
    // React would otherwise draw the new card only after this function has returned, and the
    // search below would look through the old ones.
    flushSync(() => {
      actions.addService({ id, name, sessionType, status: 'active', createdAt: nowInstant(), archivedAt: null });
      if (firstPackage)
        actions.addServiceVariant({ id: createId('sv'), serviceId: id, status: 'active', ...firstPackage });
      setAdding(false);
      setGuideOpen(false);
    });
    // Relies on `priceList` putting the new service last. Focus also makes the browser scroll to
    // the button; if no such element is found, the chain ends quietly.
    cards.current?.lastElementChild?.querySelector<HTMLElement>('.package-add')?.focus();
  }

  // The dialog's subject tells an edit from an addition, so it has to be read before the dialog
  // changes to another one.
  function saveVariant(variant: ServiceVariant) {
    if (dialog.edited) actions.updateServiceVariant(variant);
    else actions.addServiceVariant(variant);
    closeDialog();
  }

  // The key of the package form is the edited package's id, or else the service's id. Another
  // subject therefore mounts a fresh form instead of inheriting what was typed for the one before.
  return (
    <>
      <SectionTitle
        lead
        note="Создайте услуги и пакеты занятий — цена будет фиксироваться при оформлении контракта."
        action={
          !adding && (
            <Button size="sm" data-testid="service-add-btn" onClick={() => setAdding(true)}>
              + Услуга
            </Button>
          )
        }
      >
        Услуги и пакеты
      </SectionTitle>

      {adding && <NewServiceForm onSubmit={addService} onCancel={() => setAdding(false)} />}

      {entries.length === 0 || guideOpen ? (
        <ServicesGuide
          onCreateExample={
            entries.length === 0 ? () => addService('Персональная тренировка', 'personal', EXAMPLE_PACKAGE) : undefined
          }
          onClose={() => setGuideOpen(false)}
        />
      ) : (
        <Button
          variant="ghost"
          size="sm"
          className="services-guide-open"
          data-testid="services-guide-open"
          onClick={() => setGuideOpen(true)}
        >
          <Icon name="info" size={16} />
          Как устроены услуги и пакеты
        </Button>
      )}

      <div ref={cards} className="page-columns service-cards">
        {entries.map(({ service, variants }) => (
          <ServicePackagesCard
            key={service.id}
            service={service}
            variants={variants}
            visibleToClients={service.visibleToClients === true}
            onChangeType={(sessionType) => actions.updateService({ ...service, sessionType })}
            onToggleVisible={() =>
              actions.updateService(patched(service, { visibleToClients: service.visibleToClients ? undefined : true }))
            }
            onAddVariant={() => setDialog({ open: true, serviceId: service.id })}
            onEditVariant={(edited) => setDialog({ open: true, serviceId: service.id, edited })}
            onRemoveVariant={({ id, name }) => setRemoval({ kind: 'package', id, name })}
            onRemoveService={() => setRemoval({ kind: 'service', id: service.id, name: service.name })}
          />
        ))}
      </div>

      <Modal open={dialog.open} title={dialog.edited ? 'Изменить вариант' : 'Новый вариант'} onClose={closeDialog}>
        <ServiceVariantForm
          key={dialog.edited?.id ?? dialog.serviceId}
          serviceId={dialog.serviceId}
          initial={dialog.edited}
          onSubmit={saveVariant}
          onCancel={closeDialog}
        />
      </Modal>
      <RemovalDialog removal={removal} onClose={() => setRemoval(null)} />
    </>
  );
}
