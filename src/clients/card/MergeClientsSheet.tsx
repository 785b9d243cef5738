/*
 * Lets the coach fold a second client card into the one that is open. The sheet has two steps and
 * a single state value, the picked id, decides between them: without a usable pick it shows a
 * searchable list, with one it shows the summary and the confirm button. The set of account ids is
 * loaded by the outer component, so it is already on its way while the coach is still choosing.
 * The summary works out refusal, loss and moved items from current data on each render, and a
 * finished merge closes the sheet through onClose.
 */
import { useState } from 'react';
import { useClientBooks } from '@/clients/useClientBooks';
import { useLoaded } from '@/core/loading/useLoaded';
import {
  mergeCandidates,
  mergeFailureText,
  mergeLossText,
  mergeRefusalText,
  mergeSummaryLines,
} from '@/model/clients/mergePreview';
import type { Client } from '@/model/records/client';
import { byId } from '@/model/slices/sliceIndex';
import { useAppActions, useSaveStatusPart } from '@/state/store/storeHooks';
import { Button } from '@/ui/controls/Button';
import { ListRow, RowText } from '@/ui/controls/ListRow';
import { Modal } from '@/ui/dialogs/Modal';
import { FormFooter } from '@/ui/forms/FormFooter';
import { SearchField } from '@/ui/forms/SearchField';
import { useSaving } from '@/ui/forms/useSaving';
import { ClientAvatar } from '@/ui/layout/ClientAvatar';
import { GrowingList } from '@/ui/layout/GrowingList';
import { Callout } from '@/ui/notices/Callout';
import { useToast } from '@/ui/notices/ToastProvider';
import './MergeClientsSheet.css';

/**
 * The parent owns the open flag; the sheet can only ask to be closed, by the modal itself or after
 * a merge.
 */
interface MergeClientsSheetProps {
  readonly open: boolean;
  /** The card that stays. */
  readonly client: Client;
  readonly onClose: () => void;
}

/** Give it another `key` at each opening. */
export function MergeClientsSheet({ open, client, onClose }: MergeClientsSheetProps) {
  const { loadAccountClientIds } = useAppActions();
  const { clients } = useClientBooks();
  // Passing null while the sheet is closed means there is nothing to load until it opens. Until a
  // set has arrived accountIds is null, not an empty set, so the model texts can tell "not known
  // yet" from "no accounts".
  const accountIds = useLoaded(open ? loadAccountClientIds : null).value ?? null;
  // Search text and pick live as long as this instance does. With the same key at the next
  // opening, the sheet would come back with the old search and, if it was left on the summary,
  // with the old pick.
  const [search, setSearch] = useState('');
  const [pickedId, setPickedId] = useState('');
  // Only the id is kept and the card is looked up again on each render, so the summary follows
  // later changes to it. If the picked card turns deleted or drops out of the list, picked becomes
  // undefined and the sheet falls back to the list.
  const found = byId(clients).get(pickedId);
  const picked = found?.status === 'deleted' ? undefined : found;
  const candidates = mergeCandidates(clients, client, search);

  return (
    <Modal
      open={open}
      title="Объединить карточки"
      usage="sheet:merge-client"
      closeOnBackdrop={!picked}
      onClose={onClose}
    >
      {picked ? (
        <MergeSummary
          kept={client}
          merged={picked}
          accountIds={accountIds}
          onBack={() => setPickedId('')}
          onMerged={onClose}
        />
      ) : (
        <div className="merge-pick stack" data-testid="merge-client-pick">
          <p className="small muted">
            Выберите вторую карточку этого же человека. Всё из неё перейдёт в карточку «{client.name}».
          </p>
          <SearchField
            value={search}
            placeholder="Имя клиента"
            data-testid="merge-client-search"
            onChange={setSearch}
          />
          <div>
            <GrowingList items={candidates}>
              {({ client: other, alike }) => (
                <ListRow
                  key={other.id}
                  leading={<ClientAvatar client={other} size="sm" />}
                  trailing={alike ? 'похоже' : other.status === 'archived' && 'в архиве'}
                  data-testid="merge-client-option"
                  onClick={() => setPickedId(other.id)}
                >
                  <RowText title={other.name} />
                </ListRow>
              )}
            </GrowingList>
            {candidates.length === 0 && <p className="muted">Никого не нашлось.</p>}
          </div>
        </div>
      )}
    </Modal>
  );
}

interface MergeSummaryProps {
  readonly kept: Client;
  readonly merged: Client;
  /**
   * Null as long as no set has been loaded; it goes on in that form to both the refusal and the
   * summary lines.
   */
  readonly accountIds: ReadonlySet<string> | null;
  readonly onBack: () => void;
  readonly onMerged: () => void;
}

function MergeSummary({ kept, merged, accountIds, onBack, onMerged }: MergeSummaryProps) {
  const { mergeClients } = useAppActions();
  const { showToast } = useToast();
  const books = useClientBooks();
  // True for any status but 'saved', and also whenever offlineAt is set, even if the status says
  // 'saved'. It blocks the confirm button until earlier changes are stored.
  const unsaved = useSaveStatusPart(({ status, offlineAt }) => status !== 'saved' || Boolean(offlineAt));
  const { saving, error, save } = useSaving(mergeFailureText);
  // Null stands for "may be merged", and the confirm button tests for exactly that. A refusal text
  // takes the place of the general warning and hides the notes on loss and unsaved changes.
  const refusal = mergeRefusalText(books, kept.id, merged.id, accountIds);
  const loss = mergeLossText(books.clients, kept, merged);

  async function merge() {
    // The order of the arguments matters: the card that stays comes first, the one that disappears
    // second. If this rejects, neither the toast nor onMerged runs, so the sheet stays on the
    // summary.
    await mergeClients(kept.id, merged.id);
    showToast(`Карточка «${merged.name}» объединена с этой`);
    onMerged();
  }

  return (
    <div className="merge-summary stack" data-testid="merge-client-summary">
      <div className="merge-summary__cards">
        <p>
          <ClientAvatar client={merged} />
          <b>{merged.name}</b>
        </p>
        <span role="img" aria-label="в">
          →
        </span>
        <p>
          <ClientAvatar client={kept} />
          <b>{kept.name}</b>
        </p>
      </div>
      <div>
        <p>Перейдёт в карточку «{kept.name}»:</p>
        <ul>
          {mergeSummaryLines(books, kept.id, merged, accountIds).map((line) => (
            <li key={line}>{line}</li>
          ))}
        </ul>
      </div>
      {refusal ? (
        <Callout tone="danger" testId="merge-client-blocked">
          {refusal}
        </Callout>
      ) : (
        <Callout tone="warning">
          Счёт клиента сложится: занятия и деньги станут одной цифрой. Карточка «{merged.name}» исчезнет — это нельзя
          отменить.
        </Callout>
      )}
      {!refusal && loss && (
        <Callout tone="warning" testId="merge-client-loss">
          {loss}
        </Callout>
      )}
      {!refusal && unsaved && <p className="small muted">Дождитесь, пока сохранятся последние изменения.</p>}
      {error && (
        <Callout tone="danger" testId="merge-client-error">
          {error}
        </Callout>
      )}
      <FormFooter>
        <Button variant="ghost" disabled={saving} onClick={() => onBack()}>
          Назад
        </Button>
        <Button
          variant="danger"
          disabled={saving || unsaved || refusal !== null}
          data-testid="merge-client-confirm"
          onClick={() => save(merge)}
        >
          {saving ? 'Объединяем…' : 'Объединить'}
        </Button>
      </FormFooter>
    </div>
  );
}
