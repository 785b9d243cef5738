/*
 * Draws a row that offers to install the application, with its text and its action taken from the
 * state of the install prompt.
 */
import { installPromptHint } from '@/core/install/installPromptMode';
import { useInstallPrompt } from '@/core/install/useInstallPrompt';
import { Card } from '@/ui/controls/Card';
import { ListRow, RowChevron, RowText } from '@/ui/controls/ListRow';
import { ProfileRowIcon } from '@/ui/layout/ProfileRowIcon';

/** A card of its own, absent where the application is installed already or can't be. */
export function InstallAppRow() {
  const { visible, mode, install } = useInstallPrompt();
  if (!visible) return null;
  // In this mode the row is just a hint: no click handler, no chevron and a test id of its own. In
  // the other modes a tap calls install.
  const onlyTells = mode === 'ios-hint';
  return (
    <Card variant="flat-list">
      <ListRow
        leading={<ProfileRowIcon name="download" tone="info" size={18} />}
        trailing={!onlyTells && <RowChevron />}
        data-testid={onlyTells ? 'install-app-hint' : 'install-app-btn'}
        onClick={onlyTells ? undefined : () => install()}
      >
        <RowText title="Установить приложение" note={installPromptHint(mode)} />
      </ListRow>
    </Card>
  );
}
