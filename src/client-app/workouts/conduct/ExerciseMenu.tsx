/*
 * Draws a bottom sheet with a row for each entry of the given menu. The sheet holds no open state:
 * an undefined menu means closed, so the owner has to clear its menu in onClose.
 */
import { ListRow, RowText } from '@/ui/controls/ListRow';
import { BottomSheet } from '@/ui/dialogs/BottomSheet';
import { useKeptWhileClosing } from '@/ui/dialogs/useDialog';
import { Icon } from '@/ui/icons/Icon';
import type { IconName } from '@/ui/icons/iconSet';

export interface MenuEntry {
  readonly icon: IconName;
  readonly title: string;
  /**
   * Also the row's React key, so it must be unique within one menu.
   */
  readonly testId: string;
  readonly disabled?: boolean;
  readonly danger?: boolean;
  readonly onClick: () => void;
}

interface Menu {
  readonly name: string;
  readonly entries: readonly MenuEntry[];
  /** Why some entries are disabled. */
  readonly note?: string | false;
}

/** What can be done with one exercise. Every entry closes the menu first. */
export function ExerciseMenu({ menu, onClose }: { readonly menu: Menu | undefined; readonly onClose: () => void }) {
  // The owner clears the menu at once, but the sheet still needs its title and rows while it
  // closes. They are read from the kept menu, while open follows the real one.
  const shown = useKeptWhileClosing(menu !== undefined, menu);
  return (
    <BottomSheet open={menu !== undefined} title={shown?.name ?? ''} onClose={onClose}>
      {shown?.entries.map(({ icon, title, testId, disabled, danger, onClick }) => (
        <ListRow
          key={testId}
          className={danger ? 'list-row--danger' : undefined}
          leading={<Icon name={icon} size={20} />}
          disabled={disabled}
          data-testid={testId}
          onClick={() => {
            onClose();
            onClick();
          }}
        >
          <RowText title={title} />
        </ListRow>
      ))}
      {shown?.note && <p className="small muted">{shown.note}</p>}
    </BottomSheet>
  );
}
