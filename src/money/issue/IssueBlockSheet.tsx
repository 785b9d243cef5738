/*
 * Shows the block form in a modal and turns its answer into a stored contract. The inner component
 * reads the store slices and hands them to the form as its books. Once the form is submitted, the
 * sheet asks to close, the contract is issued, and a toast confirms it.
 */
import { useAppActions, useAppSlices } from '@/state/store/storeHooks';
import { Modal } from '@/ui/dialogs/Modal';
import { useKeptWhileClosing } from '@/ui/dialogs/useDialog';
import { useToast } from '@/ui/notices/ToastProvider';
import { IssueBlockForm } from './IssueBlockForm';

/**
 * Declared outside the component, so each render passes useAppSlices the same array.
 */
const SLICES = [
  'clients',
  'services',
  'serviceVariants',
  'activeContracts',
  'contractEvents',
  'payments',
  'programPurchases',
  'packagePurchases',
  'sessions',
  'rewardGrants',
  'regulation',
  'bookingRequests',
  'coachLeavePeriods',
  'clientPolicyOverrides',
] as const;

interface IssueBlockSheetProps {
  readonly open: boolean;
  readonly clientId: string;
  readonly onClose: () => void;
}

/** Sells a client a block of sessions. */
export function IssueBlockSheet({ open, clientId, onClose }: IssueBlockSheetProps) {
  return (
    <Modal open={open} title="Новый блок" closeOnBackdrop={false} onClose={onClose}>
      <IssueToClient open={open} clientId={clientId} onClose={onClose} />
    </Modal>
  );
}

function IssueToClient({ open, clientId, onClose }: IssueBlockSheetProps) {
  // While the sheet slides away it must not find the block just issued and warn of a duplicate.
  const books = useKeptWhileClosing(open, useAppSlices(SLICES));
  const { issueContract } = useAppActions();
  const { showToast } = useToast();
  return (
    <IssueBlockForm
      clientId={clientId}
      books={books}
      onCancel={onClose}
      onSubmit={(terms, useDiscount, payment, usePairBonus) => {
        // Closing goes first, so that the sheet is already on its way out when the new contract is
        // issued and the books kept for closing can hide it from the form.
        onClose();
        issueContract(clientId, terms, useDiscount, payment, usePairBonus);
        showToast(payment ? 'Блок записан, оплата внесена' : 'Блок записан');
      }}
    />
  );
}
