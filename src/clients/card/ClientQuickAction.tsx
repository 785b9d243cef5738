/*
 * Renders one button with a toned icon and a label for the client's card, leaving the action
 * itself to the caller's handler.
 */
import type { IconName } from '@/ui/icons/iconSet';
import { ProfileRowIcon, type RowIconTone } from '@/ui/layout/ProfileRowIcon';
import './ClientQuickAction.css';

interface ClientQuickActionProps {
  readonly icon: IconName;
  readonly tone: RowIconTone;
  readonly label: string;
  readonly testId: string;
  /**
   * When it is not given, React leaves the data-usage attribute out of the button altogether.
   */
  readonly usage?: string;
  readonly onClick: () => void;
}

export function ClientQuickAction({ icon, tone, label, testId, usage, onClick }: ClientQuickActionProps) {
  return (
    <button type="button" className="client-quick-action" data-testid={testId} data-usage={usage} onClick={onClick}>
      <ProfileRowIcon name={icon} tone={tone} size={18} />
      {label}
    </button>
  );
}
