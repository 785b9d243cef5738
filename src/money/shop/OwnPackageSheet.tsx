/*
 * Runs two dialogs for one package: the form to add or edit it, and a question before it is
 * removed. Saving closes the form and then adds or updates, depending on whether a variant was
 * given. Removal closes the form, opens the question, and on a yes either archives the package or
 * deletes it, as its use in the store demands.
 */
import { useState } from 'react';
import { firstNameOf } from '@/model/profile/personName';
import type { Client } from '@/model/records/client';
import type { Service, ServiceVariant } from '@/model/records/service';
import { packageContractCount, packageDeletionMode } from '@/model/services/serviceDeletion';
import { HIDDEN_FOR_GOOD, packageDeletionText } from '@/model/services/serviceDeletionText';
import { useAppActions, useAppSelector } from '@/state/store/storeHooks';
import { Button } from '@/ui/controls/Button';
import { ConfirmModal } from '@/ui/dialogs/ConfirmModal';
import { Modal } from '@/ui/dialogs/Modal';
import { FormField } from '@/ui/forms/FormField';
import { Select } from '@/ui/forms/Select';
import { Icon } from '@/ui/icons/Icon';
import { ServiceVariantForm } from './ServiceVariantForm';

interface OwnPackageSheetProps {
  readonly open: boolean;
  readonly client: Client;
  /** To choose from for a new package. */
  readonly services: readonly Service[];
  /** Absent for a new one. */
  readonly variant: ServiceVariant | undefined;
  readonly onClose: () => void;
}

/** Adds, edits or removes a package that only one client sees. */
export function OwnPackageSheet({ open, client, services, variant, onClose }: OwnPackageSheetProps) {
  const actions = useAppActions();
  // Goes only into the warning text; whether the package is archived or deleted is decided by
  // isUsed. A new package counts as 0.
  const contractCount = useAppSelector((state) =>
    variant ? packageContractCount(variant.id, state.activeContracts) : 0,
  );
  const isUsed = useAppSelector((state) => !!variant && packageDeletionMode(variant.id, state) === 'archive');
  // The package's own service, or the first on offer for a new one. It is read only on mount, so
  // showing another variant takes a new key from the caller.
  const [serviceId, setServiceId] = useState(variant?.serviceId ?? services[0]?.id ?? '');
  // Separate from open, because the question appears after the sheet has been told to close. The
  // caller must keep this component mounted with its variant past onClose, or the question would
  // vanish along with this state.
  const [removing, setRemoving] = useState(false);
  // Stands in for a name that yields no first name, so the sentences below keep a subject.
  const firstName = firstNameOf(client.name) || 'Клиент';

  // The service can be picked only for a new package. The form is keyed by it, so another choice
  // mounts a new form and drops the state of the old one, which keeps values entered for one
  // service from being carried to the next.
  return (
    <>
      <Modal open={open} title="Своя услуга клиента" closeOnBackdrop={false} onClose={onClose}>
        <div className="stack">
          {!variant && (
            <>
              <p className="small muted">Видит только {firstName}. В общем справочнике её не будет.</p>
              <FormField label="Услуга">
                <Select
                  fullWidth
                  data-testid="client-shop-own-service"
                  value={serviceId}
                  onChange={({ target }) => setServiceId(target.value)}
                >
                  {services.map(({ id, name }) => (
                    <option key={id} value={id}>
                      {name}
                    </option>
                  ))}
                </Select>
              </FormField>
            </>
          )}
          <ServiceVariantForm
            key={serviceId}
            serviceId={serviceId}
            clientId={client.id}
            initial={variant}
            onCancel={onClose}
            onSubmit={(saved) => {
              // The sheet is told to close before the store changes. The variant prop, not the
              // saved record, tells an update from an addition.
              onClose();
              if (variant) actions.updateServiceVariant(saved);
              else actions.addServiceVariant(saved);
            }}
          >
            {variant && (
              <Button
                variant="danger"
                data-testid="client-shop-own-remove"
                onClick={() => {
                  // The form gives way to the question, so the two dialogs are not both asked to
                  // be open.
                  onClose();
                  setRemoving(true);
                }}
              >
                <Icon name="trash" size={18} />
                Удалить услугу
              </Button>
            )}
          </ServiceVariantForm>
        </div>
      </Modal>
      {variant && (
        <ConfirmModal
          open={removing}
          title="Удалить свою услугу"
          message={`«${variant.name}»`}
          warning={
            isUsed
              ? `${packageDeletionText('archive', contractCount)} ${HIDDEN_FOR_GOOD}`
              : `${firstName} больше не увидит её в «Купить».`
          }
          confirmLabel={isUsed ? 'Скрыть' : 'Удалить'}
          variant="danger"
          onCancel={() => setRemoving(false)}
          onConfirm={() => {
            setRemoving(false);
            // The same flag chose the warning and the label of the button, so «Скрыть» archives
            // and «Удалить» removes.
            if (isUsed) actions.archiveServiceVariant(variant.id);
            else actions.removeServiceVariant(variant.id);
          }}
        />
      )}
    </>
  );
}
