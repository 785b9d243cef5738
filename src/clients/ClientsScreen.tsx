import { useCallback, useState } from 'react';
import { todayLocalDate } from '@/core/dates/localDate';
import { createId } from '@/core/ids/createId';
import { selectableClients } from '@/model/clients/clientChoice';
import { type ClientFormFields, newClient } from '@/model/clients/clientFormValues';
import { clientsSummary } from '@/model/clients/clientList';
import type { Note } from '@/model/records/note';
import { byId } from '@/model/slices/sliceIndex';
import { NoteTaskForm } from '@/people/notes/NoteTaskForm';
import { PausedScreen } from '@/state/store/PausedScreen';
import { useAppActions, useAppSelector } from '@/state/store/storeHooks';
import { Modal } from '@/ui/dialogs/Modal';
import { useKeptWhileClosing } from '@/ui/dialogs/useDialog';
import { AddFab } from '@/ui/layout/AddFab';
import { EmptyState } from '@/ui/layout/EmptyState';
import { Page, PageHeader } from '@/ui/layout/Page';
import { useToast } from '@/ui/notices/ToastProvider';
import { ClientCardSheet } from './card/ClientCardSheet';
import { ClientForm } from './form/ClientForm';
import { ClientDirectory } from './list/ClientDirectory';
import { ClientsTools } from './list/ClientsTools';
import { ClientRatingPage } from './rating/ClientRatingPage';
import { useSessionDialogs } from './sessions/useSessionDialogs';
import { useLeftCardFiles } from './useDeletedCardFiles';

/** The one sheet that is open over the list. */
type ClientScreenMode =
  { readonly kind: 'none' | 'add' } | { readonly kind: 'view' | 'edit' | 'add-note'; readonly clientId: string };

const NO_SHEET: ClientScreenMode = { kind: 'none' };

/** Both are read once, when the screen opens. */
interface ClientsScreenProps {
  readonly initialClientId?: string | null | undefined;
  readonly initialAction?: 'add-client' | null | undefined;
}

export function ClientsScreen(props: ClientsScreenProps) {
  const { openReport, workoutOpen, dialogs } = useSessionDialogs('client-report-edit-btn');
  return (
    <>
      <PausedScreen paused={workoutOpen}>
        <ClientsPage {...props} onOpenReport={openReport} />
      </PausedScreen>
      {dialogs}
    </>
  );
}

function ClientsPage({
  initialClientId,
  initialAction,
  onOpenReport,
}: ClientsScreenProps & { readonly onOpenReport: (sessionId: string) => void }) {
  const clients = useAppSelector((state) => state.clients);
  const { addClient, updateClient, addNote } = useAppActions();
  const { showToast } = useToast();
  useLeftCardFiles();
  const [chosenMode, setMode] = useState(() => resolveInitialClientAction(initialAction, initialClientId));
  const [ratingOpen, setRatingOpen] = useState(false);

  const found = 'clientId' in chosenMode ? byId(clients).get(chosenMode.clientId) : undefined;
  const openClient = found?.status === 'deleted' ? undefined : found;
  const { kind } = 'clientId' in chosenMode && !openClient ? NO_SHEET : chosenMode;
  const formOpen = kind === 'add' || kind === 'edit';
  const editedClient = useKeptWhileClosing(formOpen, openClient);
  const cardClient = useKeptWhileClosing(openClient !== undefined, openClient);

  const openCard = useCallback((clientId: string) => setMode({ kind: 'view', clientId }), []);
  const openEmptyForm = () => setMode({ kind: 'add' });
  const close = useCallback(() => setMode(NO_SHEET), []);

  function saveClient(fields: ClientFormFields) {
    const id = editedClient?.id ?? createId('c');
    if (editedClient) updateClient({ id, ...fields });
    else addClient(newClient(fields, { id, joinedAt: todayLocalDate() }));
    showToast(editedClient ? 'Клиент обновлён' : 'Клиент добавлен');
    openCard(id);
  }

  function saveNote(note: Note, clientId: string) {
    addNote(note);
    showToast('Заметка добавлена');
    openCard(clientId);
  }

  if (ratingOpen) {
    const openFromRating = (clientId: string) => {
      setRatingOpen(false);
      openCard(clientId);
    };
    return <ClientRatingPage onBack={() => setRatingOpen(false)} onOpenClient={openFromRating} />;
  }

  const summary = clientsSummary(clients);
  return (
    <Page data-testid="clients-screen">
      <PageHeader title="Клиенты" subtitle={summary && <span data-testid="clients-summary">{summary}</span>} />
      <ClientsTools onOpenRating={() => setRatingOpen(true)} />
      {clients.length === 0 ? (
        <EmptyState
          icon="profile"
          title="Пока нет клиентов"
          description="Добавьте первого клиента, чтобы начать вести расписание и программы."
          actionLabel="Добавить клиента"
          onAction={openEmptyForm}
        />
      ) : (
        <ClientDirectory selectedId={kind === 'view' ? openClient?.id : undefined} onOpen={openCard} />
      )}
      <AddFab aria-label="Добавить клиента" data-testid="clients-add-btn" onClick={openEmptyForm} />

      <Modal
        open={formOpen}
        title={editedClient ? 'Редактировать клиента' : 'Новый клиент'}
        closeOnBackdrop={false}
        onClose={close}
      >
        <ClientForm
          key={editedClient?.id}
          initial={editedClient}
          clients={clients}
          onSubmit={saveClient}
          onCancel={close}
        />
      </Modal>
      {cardClient && (
        <>
          <ClientCardSheet
            open={kind === 'view'}
            client={cardClient}
            onEdit={() => setMode({ kind: 'edit', clientId: cardClient.id })}
            onOpenReport={onOpenReport}
            onAddNote={() => setMode({ kind: 'add-note', clientId: cardClient.id })}
            onClose={close}
          />
          <Modal open={kind === 'add-note'} title="Добавить заметку" onClose={() => openCard(cardClient.id)}>
            <NoteTaskForm
              clients={selectableClients(clients)}
              initialClientId={cardClient.id}
              onSubmit={(note) => saveNote(note, cardClient.id)}
              onCancel={() => openCard(cardClient.id)}
            />
          </Modal>
        </>
      )}
    </Page>
  );
}

function resolveInitialClientAction(
  action: ClientsScreenProps['initialAction'],
  clientId: ClientsScreenProps['initialClientId'],
): ClientScreenMode {
  if (action === 'add-client') return { kind: 'add' };
  return clientId ? { kind: 'view', clientId } : NO_SHEET;
}
