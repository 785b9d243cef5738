import type { ComponentProps } from 'react';
import { ListRow, type ListRowProps, RowChevron, RowText } from '@/ui/controls/ListRow';
import { ClientAvatar } from '@/ui/layout/ClientAvatar';

interface PersonRowProps extends Omit<ListRowProps, 'leading' | 'children'> {
  readonly person: ComponentProps<typeof ClientAvatar>['client'];
  readonly title: string;
  readonly note: string;
}

export function PersonRow({ person, title, note, ...row }: PersonRowProps) {
  return (
    <ListRow leading={<ClientAvatar client={person} size="sm" />} trailing={row.onClick && <RowChevron />} {...row}>
      <RowText title={title} note={note} />
    </ListRow>
  );
}
