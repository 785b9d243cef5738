import type { Session } from '@/model/records/session';
import type { SessionPrefill } from '@/model/schedule/session/sessionEntry';
import { useAppActions } from '@/state/store/storeHooks';
import { Modal } from '@/ui/dialogs/Modal';
import { useToast } from '@/ui/notices/ToastProvider';
import { SessionForm } from './SessionForm';
import { useSessionSaveAndCancel } from './useSessionSaveAndCancel';

/** A session to edit, or what a new one starts with. */
export interface SessionFormRequest {
  readonly session?: Session | undefined;
  readonly prefill?: SessionPrefill | undefined;
}

interface SessionFormDialogProps {
  readonly open: boolean;
  readonly request: SessionFormRequest | undefined;
  readonly newTitle?: string | undefined;
  readonly onClose: () => void;
  /** Offers «Моя тренировка» among the clients of a new session; called after the dialog was told to close. */
  readonly onSelectPersonal?: (() => void) | undefined;
}

/** The session form with all that follows its submit. Give it the `key` of its sheet, so that it starts anew. */
export function SessionFormDialog({
  open,
  request,
  newTitle = 'Новая тренировка',
  onClose,
  onSelectPersonal,
}: SessionFormDialogProps) {
  const { addSession, addSessions } = useAppActions();
  const { save, dialog } = useSessionSaveAndCancel();
  const { showToast } = useToast();
  const edited = request?.session;

  function submit(sessions: readonly [Session, ...Session[]]) {
    if (!open) return;
    if (edited) {
      const outcome = save(sessions[0]);
      if (outcome === 'rejected') return;
      if (outcome === 'saved') showToast('Тренировка обновлена');
    } else if (sessions.length > 1) {
      addSessions(sessions);
      showToast(`Добавлено тренировок: ${sessions.length}`);
    } else if (addSession(sessions[0])) {
      showToast('Тренировка добавлена');
    } else {
      showToast('Блок изменился. Выберите услугу для списания', 'error');
      return;
    }
    onClose();
  }

  function leaveForPersonal() {
    onClose();
    onSelectPersonal?.();
  }

  return (
    <>
      <Modal
        open={open}
        title={edited ? 'Редактировать тренировку' : newTitle}
        closeOnBackdrop={false}
        onClose={onClose}
      >
        <SessionForm
          initial={edited}
          prefill={request?.prefill}
          onSelectPersonal={onSelectPersonal && leaveForPersonal}
          onSubmit={submit}
          onCancel={onClose}
        />
      </Modal>
      {dialog}
    </>
  );
}
