import { IconButton } from '@/ui/controls/IconButton';
import { Icon } from '@/ui/icons/Icon';

export function CloseButton({ className, onClose }: { readonly className: string; readonly onClose: () => void }) {
  return (
    <IconButton className={className} aria-label="Закрыть" onClick={() => onClose()}>
      <Icon name="close" size={18} />
    </IconButton>
  );
}
