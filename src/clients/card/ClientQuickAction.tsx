import type { IconName } from '@/ui/icons/iconSet';
import { ProfileRowIcon, type RowIconTone } from '@/ui/layout/ProfileRowIcon';
import './ClientQuickAction.css';

interface ClientQuickActionProps {
  readonly icon: IconName;
  readonly tone: RowIconTone;
  readonly label: string;
  readonly testId: string;
  readonly onClick: () => void;
}

export function ClientQuickAction({ icon, tone, label, testId, onClick }: ClientQuickActionProps) {
  return (
    <button type="button" className="client-quick-action" data-testid={testId} onClick={onClick}>
      <ProfileRowIcon name={icon} tone={tone} size={18} />
      {label}
    </button>
  );
}
