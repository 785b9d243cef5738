/*
 * Shows the report of one session in a modal, with moving between sessions, editing and, for
 * sessions from the notebook, deleting. The parent owns the session id and the open state; this
 * component reads the record from the store and reports each wish back through callbacks. Deletion
 * goes through a confirmation whose dialog is drawn inside the same modal.
 */
import type { Session } from '@/model/records/session';
import { deleteSessionWarning } from '@/model/sessions/deleteSessionWarning';
import { byId } from '@/model/slices/sliceIndex';
import { useAppActions, useAppSelector, useGetAppState } from '@/state/store/storeHooks';
import { Button } from '@/ui/controls/Button';
import { Modal } from '@/ui/dialogs/Modal';
import { useConfirm } from '@/ui/dialogs/useConfirm';
import { FormFooter } from '@/ui/forms/FormFooter';
import { Icon } from '@/ui/icons/Icon';
import { useToast } from '@/ui/notices/ToastProvider';
import { SessionReportSwiper } from '@/workouts/report/SessionReportSwiper';

interface SessionReportSheetProps {
  readonly open: boolean;
  /**
   * Without an id nothing is drawn, even when `open` is true.
   */
  readonly sessionId: string | undefined;
  readonly editTestId: string;
  readonly onNavigate: (sessionId: string) => void;
  readonly onEdit: (sessionId: string) => void;
  readonly onClose: () => void;
}

export function SessionReportSheet({
  open,
  sessionId,
  editTestId,
  onNavigate,
  onEdit,
  onClose,
}: SessionReportSheetProps) {
  // The record can be missing while the id is set. The swiper and the edit button work from the id
  // alone, and the delete button stays hidden.
  const session = useAppSelector(({ sessions }) => byId(sessions).get(sessionId ?? ''));
  const { deleteSession } = useAppActions();
  const getState = useGetAppState();
  const { showToast } = useToast();
  const { ask, dialog } = useConfirm();
  // Has to stay below the hooks: React needs the same hooks in the same order on each render, and
  // the id may arrive later.
  if (!sessionId) return null;

  // The session is an argument, so the warning and the deletion concern the same record. The state
  // is read at the moment of asking, which spares the sheet a subscription to all of it.
  const askToDelete = (asked: Session) =>
    ask({
      title: 'Удалить тренировку?',
      message: deleteSessionWarning(asked, getState()),
      variant: 'danger',
      // Closes the sheet first, so that the report isn't left open on a session that has just
      // gone.
      onConfirm() {
        onClose();
        deleteSession(asked.id);
        showToast('Тренировка удалена');
      },
    });

  return (
    <Modal open={open} title="Отчёт о тренировке" size="wide" onClose={onClose}>
      <div className="stack">
        <SessionReportSwiper sessionId={sessionId} onNavigate={onNavigate} />
        <FormFooter>
          {/* No calendar shows it, so it could be deleted nowhere else. */}
          {session?.fromNotebook && (
            <Button variant="danger" data-testid="report-delete-btn" onClick={() => askToDelete(session)}>
              Удалить
            </Button>
          )}
          <Button variant="secondary" data-testid={editTestId} onClick={() => onEdit(sessionId)}>
            <Icon name="edit" size={18} />
            Изменить
          </Button>
        </FormFooter>
      </div>
      {dialog}
    </Modal>
  );
}
