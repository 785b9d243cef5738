import type { ReactNode } from 'react';
import { ListRow, RowChevron, RowText } from '@/ui/controls/ListRow';
import type { IconName } from '@/ui/icons/iconSet';
import { ProfileRowIcon, type RowIconTone } from './ProfileRowIcon';

interface LinkRowProps {
  readonly title: string;
  readonly note?: ReactNode;
  /** What is chosen there now. */
  readonly value?: string | undefined;
  readonly icon: IconName;
  readonly tone: RowIconTone;
  readonly whole?: boolean | undefined;
  readonly testId: string;
  readonly onClick: () => void;
}

/** A row of a profile or of the settings that leads to another page. */
export function LinkRow({ title, note, value, icon, tone, whole, testId, onClick }: LinkRowProps) {
  return (
    <ListRow
      whole={whole}
      leading={<ProfileRowIcon name={icon} tone={tone} />}
      trailing={
        <>
          {value}
          <RowChevron />
        </>
      }
      data-testid={testId}
      onClick={() => onClick()}
    >
      <RowText title={title} note={note} />
    </ListRow>
  );
}
