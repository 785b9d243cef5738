/*
 * Offers the ways a client can leave the active list: archiving, deletion and merging with another
 * card, plus restoring from the archive. Archiving and deletion pass through a confirmation, and
 * one state value says which question is open. The deletion question can lead aside to a refund
 * sheet and is asked again once the refund is made. Deletion itself lives in a hook that sends the
 * request, reports a failure and hands over the client's files only after success.
 */
import { useState } from 'react';
import { CLIENT_SLICES } from '@/clients/useClientBooks';
import { useDeletedCardFiles } from '@/clients/useDeletedCardFiles';
import { sumOf } from '@/core/arithmetic';
import { useToday } from '@/core/dates/useClock';
import { isNetworkFailure } from '@/core/rest/failureKinds';
import { clientHasNoBodyRecords } from '@/model/body/bodyRecords';
import { clientHasNoHistory } from '@/model/clients/clientRemoval';
import { clientArchiveWarning, clientDeletionWarning } from '@/model/clients/removalWarnings';
import { formatRubleAmount } from '@/model/money/amounts';
import { type PromisedRefund, promisedRefunds } from '@/model/money/payments/promisedRefunds';
import type { Client } from '@/model/records/client';
import { RefundSheet } from '@/money/cockpit/RefundSheet';
import { useAppActions, useAppSlices } from '@/state/store/storeHooks';
import { Button } from '@/ui/controls/Button';
import { ConfirmModal } from '@/ui/dialogs/ConfirmModal';
import { useRecordSheet } from '@/ui/dialogs/useRecordSheet';
import { useToast } from '@/ui/notices/ToastProvider';
import { MergeClientsSheet } from './MergeClientsSheet';
import './ClientLeaveActions.css';

/**
 * Added to the deletion warning only for a client with history; it follows the refund sentence
 * when there is one.
 */
const HISTORY_STAYS =
  'Договоры и платежи останутся в финансовых отчётах — полученные деньги за прошлые месяцы не изменятся. Клиент исчезнет из списка, из архива и из выбора клиента.';

/**
 * The refund, history and warning functions all take the books read through this list, so a slice
 * that one of them needs has to be named here. The const assertion keeps the names as literal
 * types.
 */
const SLICES = [...CLIENT_SLICES, 'bookingRequests', 'paymentClaims', 'packagePurchases', 'serviceVariants'] as const;

interface ClientLeaveActionsProps {
  readonly client: Client;
  readonly onArchived: () => void;
}

export function ClientLeaveActions({ client, onArchived }: ClientLeaveActionsProps) {
  const { id, status } = client;
  const merging = useRecordSheet<true>();
  const { archiveClient, restoreClient } = useAppActions();
  const { showToast } = useToast();
  const books = useAppSlices(SLICES);
  const refunds = promisedRefunds(id, books);
  // The button in the deletion question opens the first refund only, while the warning text adds
  // up all of them. With offers of 1000 and 500 the text names 1500 and the sheet opens for the
  // 1000. The list is computed anew on each render, so when the question returns after a refund it
  // offers whatever then comes first.
  const [refund] = refunds;
  const refunding = useRecordSheet<PromisedRefund>();
  const today = useToday();
  // A single value for both questions, so the archive and deletion dialogs cannot be open
  // together; null means neither.
  const [asking, setAsking] = useState<'archive' | 'delete' | null>(null);
  const { deleting, deleteClient } = useClientDeletion(client, () => setAsking(null));
  const hasHistory = !clientHasNoHistory(id, books);
  const losses = clientDeletionWarning(client, books, today);

  // Unlike deletion, this does not wait for an answer: the toast, the closing of the question and
  // the parent's callback follow at once.
  function archive() {
    archiveClient(id);
    showToast('Клиент перемещён в архив');
    setAsking(null);
    onArchived();
  }

  function restore() {
    restoreClient(id);
    showToast('Клиент восстановлен');
  }

  return (
    <div className="client-leave">
      {status === 'archived' ? (
        <Button data-testid="restore-client-btn" onClick={restore}>
          Восстановить клиента
        </Button>
      ) : (
        <Button
          variant="secondary"
          data-testid="archive-client-btn"
          data-usage="tap:client.archive"
          onClick={() => setAsking('archive')}
        >
          Архивировать клиента
        </Button>
      )}
      <Button variant="danger" data-testid="delete-client-btn" onClick={() => setAsking('delete')}>
        Удалить клиента
      </Button>
      <Button variant="ghost" data-testid="merge-client-btn" onClick={() => merging.show(true)}>
        Объединить с…
      </Button>
      {hasHistory && (
        <p className="client-leave__hint small muted" data-testid="delete-client-hint">
          У клиента есть история — договоры, платежи. Она останется в отчётах, сам клиент исчезнет из приложения.
        </p>
      )}
      {merging.record && (
        <MergeClientsSheet key={merging.key} open={merging.open} client={client} onClose={merging.close} />
      )}
      <ConfirmModal
        open={asking === 'archive'}
        title="Архивировать клиента?"
        message="Вся история (тренировки, договоры, платежи) сохранится."
        warning={clientArchiveWarning(id, books, today)}
        confirmLabel="Архивировать"
        variant="danger"
        onConfirm={archive}
        onCancel={() => setAsking(null)}
      />
      <ConfirmModal
        open={asking === 'delete'}
        title="Удалить клиента?"
        message="Клиент, его тренировки и заметки будут удалены. Это действие нельзя отменить."
        warning={[refundText(refunds), hasHistory && HISTORY_STAYS].filter(Boolean).join(' ')}
        confirmLabel={deleting ? 'Удаляю…' : 'Удалить'}
        variant="danger"
        onConfirm={deleteClient}
        onCancel={() => setAsking(null)}
      >
        {losses && <p className="error-text">{losses}</p>}
        {refund && (
          <Button
            data-testid="delete-client-refund-first"
            onClick={() => {
              // The question is closed before the refund sheet opens, so the two do not lie on top
              // of each other. Completing the refund asks the deletion question again; merely
              // closing the sheet does not.
              setAsking(null);
              refunding.show(refund);
            }}
          >
            Оформить возврат
          </Button>
        )}
      </ConfirmModal>
      {refunding.record && (
        <RefundSheet
          key={refunding.key}
          open={refunding.open}
          {...refunding.record}
          onClose={refunding.close}
          onRefunded={() => setAsking('delete')}
        />
      )}
    </div>
  );
}

/**
 * Returns false when nothing is due, which the caller's filter drops before joining the warning
 * sentences.
 */
function refundText(refunds: readonly PromisedRefund[]): string | false {
  const amount = sumOf(refunds, ({ offer }) => offer.amount);
  return amount > 0 && `По вашим правилам клиенту положен возврат ${formatRubleAmount(amount)}.`;
}

/** The card closes by itself once its client is gone: by the time of a slow answer another card may be open. */
function useClientDeletion(client: Client, onDeleted: () => void) {
  const { removeClient, removeFilesWhenSaved } = useAppActions();
  const { showToast } = useToast();
  const files = useDeletedCardFiles();
  const [deleting, setDeleting] = useState(false);

  async function deleteClient() {
    // The dialog remains open during the request, so a second tap on confirm can arrive; it must
    // not send the deletion twice.
    if (deleting) return;
    setDeleting(true);
    try {
      // The whole record is handed over before the request, while the client still exists.
      // Standing inside the try, a throw here is reported like a failed deletion, and the request
      // is not sent.
      files.expect(client);
      await removeClient(client.id);
    } catch (error) {
      // The return skips the file removal and onDeleted, so the question stays open and the coach
      // can try again. The finally block still runs and brings the button back from its busy
      // label.
      showToast(deletionFailureText(error), 'error');
      return;
    } finally {
      setDeleting(false);
    }
    // Reached only after the removal has succeeded. The file removal is passed on as a callback
    // together with a condition for this client's body records, not called here, so a failed
    // deletion never gets as far as touching the files.
    removeFilesWhenSaved(clientHasNoBodyRecords(client.id), files.remove);
    showToast('Клиент удалён');
    onDeleted();
  }
  return { deleting, deleteClient };
}

/** A lost connection has only the browser's own English words for it. */
function deletionFailureText(error: unknown): string {
  // Left empty for a network failure, for a thrown value that is not an Error and for an Error
  // without a message; all three get the general advice. An Error with the message "Нет прав"
  // gives "Клиент не удалён: Нет прав".
  const reason = error instanceof Error && !isNetworkFailure(error) ? error.message : '';
  return reason ? `Клиент не удалён: ${reason}` : 'Клиент не удалён. Проверьте интернет и попробуйте ещё раз.';
}
