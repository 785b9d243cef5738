/*
 * Lays out a list row for a person: a face, a title and a note, with the remaining properties
 * handed to ListRow.
 */
import type { ComponentProps } from 'react';
import type { Client } from '@/model/records/client';
import { ClientPhotoAvatar } from '@/people/avatars/ClientPhotoAvatar';
import { ListRow, type ListRowProps, RowChevron, RowText } from '@/ui/controls/ListRow';
import { ClientAvatar } from '@/ui/layout/ClientAvatar';

/**
 * Leading and children are taken out because the row fills them itself; trailing is left in, so a
 * caller can replace the chevron.
 */
interface PersonRowProps extends Omit<ListRowProps, 'leading' | 'children'> {
  /** A client is shown by his photo, if he has one. */
  readonly client?: Client;
  /** Somebody who has no card yet. */
  readonly person?: ComponentProps<typeof ClientAvatar>['client'];
  readonly title: string;
  readonly note: string;
}

export function PersonRow({ client, person, title, note, ...row }: PersonRowProps) {
  // The client wins if both are given. With neither, the row has no face.
  const face = client ? (
    <ClientPhotoAvatar client={client} size="sm" />
  ) : (
    person && <ClientAvatar client={person} size="sm" />
  );
  // The spread comes last, so a trailing from the caller overrides the chevron. The winners in the
  // rewards sheet use this to show a chip on a row that can be pressed.
  return (
    <ListRow leading={face} trailing={row.onClick && <RowChevron />} {...row}>
      <RowText title={title} note={note} />
    </ListRow>
  );
}
