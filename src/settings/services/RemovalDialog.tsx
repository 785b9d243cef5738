/*
 * Confirms the removal of a service or a package and carries it out. The stored data decide
 * whether it is a real deletion or only hiding: `outcomeOf` returns that mode with its warning.
 * The same outcome drives the button's label and the action on confirm, so the coach gets what the
 * dialog announced.
 */
import type { AppState } from '@/model/records/appState';
import {
  packageContractCount,
  packageDeletionMode,
  serviceContractCount,
  serviceDeletionMode,
  servicePackages,
} from '@/model/services/serviceDeletion';
import { HIDDEN_FOR_GOOD, packageDeletionText, serviceDeletionText } from '@/model/services/serviceDeletionText';
import { useAppActions, useAppSelector } from '@/state/store/storeHooks';
import { ConfirmModal } from '@/ui/dialogs/ConfirmModal';

export interface Removal {
  readonly kind: 'service' | 'package';
  readonly id: string;
  readonly name: string;
}

interface RemovalDialogProps {
  /**
   * Null keeps the dialog closed; the parent has to reset it in `onClose`.
   */
  readonly removal: Removal | null;
  readonly onClose: () => void;
}

export function RemovalDialog({ removal, onClose }: RemovalDialogProps) {
  const actions = useAppActions();
  // Worked out from the current state, so the mode and warning follow the store while the dialog
  // is open. Without a removal the result is null.
  const outcome = useAppSelector((state) => removal && outcomeOf(removal, state));
  const hides = outcome?.mode === 'archive';

  function confirm() {
    if (!removal || !outcome) return;
    // Looked up by kind, then by mode: a service with mode 'archive' leads to `archiveService`. A
    // new kind or mode needs its entry here.
    const ways = {
      service: { delete: actions.removeService, archive: actions.archiveService },
      package: { delete: actions.removeServiceVariant, archive: actions.archiveServiceVariant },
    };
    ways[removal.kind][outcome.mode](removal.id);
    onClose();
  }

  return (
    <ConfirmModal
      open={removal !== null}
      title={removal?.kind === 'service' ? 'Удалить услугу' : 'Удалить пакет'}
      message={`«${removal?.name ?? ''}»`}
      warning={hides ? `${outcome.warning} ${HIDDEN_FOR_GOOD}` : outcome?.warning}
      confirmLabel={hides ? 'Скрыть' : 'Удалить'}
      variant="danger"
      onConfirm={confirm}
      onCancel={onClose}
    />
  );
}

/**
 * A package is judged by the contracts on its own id. For a service the contracts are counted with
 * the help of its variants, and the warning also takes the number of its packages.
 */
function outcomeOf({ kind, id }: Removal, state: AppState) {
  const { serviceVariants, activeContracts } = state;
  if (kind === 'package') {
    const mode = packageDeletionMode(id, state);
    return { mode, warning: packageDeletionText(mode, packageContractCount(id, activeContracts)) };
  }
  const mode = serviceDeletionMode(id, state);
  const contracts = serviceContractCount(id, serviceVariants, activeContracts);
  return { mode, warning: serviceDeletionText(mode, servicePackages(id, serviceVariants).length, contracts) };
}
