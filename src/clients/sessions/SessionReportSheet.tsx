import { Button } from '@/ui/controls/Button';
import { Modal } from '@/ui/dialogs/Modal';
import { FormFooter } from '@/ui/forms/FormFooter';
import { Icon } from '@/ui/icons/Icon';
import { SessionReportSwiper } from '@/workouts/report/SessionReportSwiper';

interface SessionReportSheetProps {
  readonly open: boolean;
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
  if (!sessionId) return null;
  return (
    <Modal open={open} title="Отчёт о тренировке" size="wide" onClose={onClose}>
      <div className="stack">
        <SessionReportSwiper sessionId={sessionId} onNavigate={onNavigate} />
        <FormFooter>
          <Button variant="secondary" data-testid={editTestId} onClick={() => onEdit(sessionId)}>
            <Icon name="edit" size={18} />
            Изменить
          </Button>
        </FormFooter>
      </div>
    </Modal>
  );
}
