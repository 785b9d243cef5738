/*
 * Offers follow-up buttons after a workout and holds the two dialogs that some of them open. Notes
 * and payments go to the store through actions; the review and the client's page are left to the
 * caller's callbacks, and a button whose callback or client is absent isn't drawn.
 */
import { useState } from 'react';
import { paymentTarget } from '@/model/money/balance/contractCost';
import type { Client } from '@/model/records/client';
import type { Contract } from '@/model/records/contract';
import { PaymentForm } from '@/money/payments/PaymentForm';
import { NoteTaskForm } from '@/people/notes/NoteTaskForm';
import { useAppActions, useAppSelector } from '@/state/store/storeHooks';
import { Button } from '@/ui/controls/Button';
import { Modal } from '@/ui/dialogs/Modal';
import { Icon } from '@/ui/icons/Icon';
import './SummaryActions.css';

interface SummaryActionsProps {
  readonly client: Client | undefined;
  /**
   * Gates both the payment button and its dialog, so a payment can't be taken here without a debt.
   */
  readonly hasDebt: boolean;
  /** The package on which money is booked; without one it goes to his account. */
  readonly contract: Contract | undefined;
  readonly onOpenReview: (() => void) | undefined;
  readonly onOpenClient: ((clientId: string) => void) | undefined;
}

/** What a coach often does right after a workout. */
export function SummaryActions({ client, hasDebt, contract, onOpenReview, onOpenClient }: SummaryActionsProps) {
  const { addNote, addPayment } = useAppActions();
  const clients = useAppSelector((state) => state.clients);
  // Worked out from the stored payments too, so the target can change once a payment is added.
  const contractId = useAppSelector((state) => paymentTarget(contract, state.payments));
  // One value for both dialogs, so they can't be open together; null means neither is.
  const [dialog, setDialog] = useState<'note' | 'payment' | null>(null);
  const close = () => setDialog(null);
  return (
    <div className="pws-actions">
      {onOpenReview && (
        <Button variant="secondary" data-testid="summary-open-review-btn" onClick={() => onOpenReview()}>
          <Icon name="chart" size={20} />
          Анализ тренировки
        </Button>
      )}
      {client && (
        <Button variant="secondary" data-testid="summary-add-note-btn" onClick={() => setDialog('note')}>
          <Icon name="plus" size={20} />
          Заметка
        </Button>
      )}
      {client && onOpenClient && (
        <Button
          variant="secondary"
          className="pws-actions__wide"
          data-testid="summary-open-client-btn"
          onClick={() => onOpenClient(client.id)}
        >
          <Icon name="profile" size={20} />
          Открыть клиента
          <Icon name="chevron" size={16} />
        </Button>
      )}
      {client && hasDebt && (
        <Button
          variant="secondary"
          className="pws-actions__wide"
          data-testid="summary-add-payment-btn"
          onClick={() => setDialog('payment')}
        >
          <Icon name="wallet" size={20} />
          Принять оплату
        </Button>
      )}

      <Modal open={dialog === 'note'} title="Заметка о тренировке" onClose={close}>
        <NoteTaskForm
          clients={clients}
          initialClientId={client?.id}
          onCancel={close}
          onSubmit={(note) => {
            // The current client is just the form's starting choice, so the note is saved as the
            // form returns it.
            addNote(note);
            close();
          }}
        />
      </Modal>
      {client && hasDebt && (
        <Modal open={dialog === 'payment'} title="Принять оплату" showTitle={false} onClose={close}>
          <PaymentForm
            clientId={client.id}
            contractId={contractId}
            submitLabel="Принять платёж"
            onCancel={close}
            onSubmit={(payment) => {
              // The payment can clear the debt, which removes this dialog and its button
              // altogether. The close call still matters: dialog would otherwise stay 'payment',
              // and the form would open by itself if a debt came back.
              addPayment(payment);
              close();
            }}
          />
        </Modal>
      )}
    </div>
  );
}
