import { Button } from '@/ui/controls/Button';
import { Icon } from '@/ui/icons/Icon';
import './WhatsNewButton.css';

export const WHATS_NEW_OPEN_EVENT = 'kestrova:whats-new-history';

/** Asks the shell's launcher for the history. Both roles have one, so the notes need not be loaded to draw this. */
export function WhatsNewButton() {
  return (
    <Button
      variant="ghost"
      size="sm"
      className="whats-new-btn"
      data-testid="whats-new-btn"
      aria-haspopup="dialog"
      onClick={() => window.dispatchEvent(new Event(WHATS_NEW_OPEN_EVENT))}
    >
      <Icon name="zap" size={16} />
      Новое
    </Button>
  );
}
