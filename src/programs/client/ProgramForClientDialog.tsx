import { type AssignMode, ProgramsPage } from '@/programs/ProgramsPage';
import { FullScreenDialog } from '@/ui/dialogs/FullScreenDialog';
import './ProgramForClientDialog.css';

interface ProgramForClientDialogProps extends Omit<AssignMode, 'onBack'> {
  readonly open: boolean;
  readonly onClose: () => void;
}

/** The programs page over a client's card, which waits under it just as it was left. */
export function ProgramForClientDialog({ open, onClose, ...assignTo }: ProgramForClientDialogProps) {
  if (!open) return null;
  return (
    <FullScreenDialog label="Программа для клиента" className="program-for-client" onClose={onClose}>
      <ProgramsPage assignTo={{ ...assignTo, onBack: onClose }} />
    </FullScreenDialog>
  );
}
