/*
 * Draws a close button whose press goes through the leave guard, so a guarded form in the same
 * dialog is asked before `onClose` runs.
 */
import { IconButton } from '@/ui/controls/IconButton';
import { Icon } from '@/ui/icons/Icon';
import { leaveByButton } from './leaveGuard';

export function CloseButton({ className, onClose }: { readonly className: string; readonly onClose: () => void }) {
  return (
    <IconButton
      className={className}
      aria-label="Закрыть"
      onClick={({ currentTarget }) => leaveByButton(onClose, currentTarget)}
    >
      <Icon name="close" size={18} />
    </IconButton>
  );
}
