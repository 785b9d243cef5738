/*
 * Offers JSON export and import as two small buttons for the sidebar or the mobile layout, which
 * differ only in class names. BackupImport adds its file input, error text and dialog next to the
 * import button.
 */
import { Button } from '@/ui/controls/Button';
import { Icon } from '@/ui/icons/Icon';
import { BackupImport } from './BackupImport';
import { useBackupExport } from './useBackupExport';
import './SidebarDataControls.css';

export function SidebarDataControls({ layout }: { readonly layout: 'sidebar' | 'mobile' }) {
  const saveBackup = useBackupExport();
  const inSidebar = layout === 'sidebar';
  // Declared as const so that the variant and size keep their literal types when spread into both
  // buttons.
  const look = { variant: 'ghost', size: 'sm', className: inSidebar ? 'sidebar-action-btn' : undefined } as const;
  return (
    <div className={inSidebar ? 'sidebar-data-controls' : 'mobile-data-controls'}>
      <Button {...look} data-testid="backup-export-btn" onClick={saveBackup}>
        <Icon name="download" size={16} />
        Экспорт JSON
      </Button>
      <BackupImport>
        {(pickFile) => (
          <Button {...look} data-testid="backup-import-btn" onClick={pickFile}>
            <Icon name="swap" size={16} />
            Импорт JSON
          </Button>
        )}
      </BackupImport>
    </div>
  );
}
