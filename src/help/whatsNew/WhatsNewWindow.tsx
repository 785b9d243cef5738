import { useEffect, useEffectEvent, useState } from 'react';
import { SpotTip } from './tour/SpotTip';
import { type FollowedNote, WhatsNewSheet } from './WhatsNewSheet';
import type { NewsRole, WhatsNewEntry } from './whatsNewItem';

/** The shell in which the notes are shown. It is only ever asked about the places of its own role's notes. */
export interface NewsHost {
  readonly role: NewsRole;
  readonly location?: string;
  onGo(target: string): void;
  canGo(target: string): boolean;
}

interface WhatsNewWindowProps extends Omit<NewsHost, 'canGo'> {
  readonly open: boolean;
  readonly entries: readonly WhatsNewEntry[];
  readonly history?: boolean;
  readonly onClose: () => void;
}

/** The sheet of notes, or the tour of the note that he has followed. */
export function WhatsNewWindow({ open, entries, role, history = false, location, onGo, onClose }: WhatsNewWindowProps) {
  const [followed, setFollowed] = useState<FollowedNote | null>(null);

  function close() {
    setFollowed(null);
    onClose();
  }

  function follow(note: FollowedNote) {
    // In one update with the host's move, or the old location would end the tour at once.
    setFollowed(note);
    onGo(note.go);
  }

  const wentElsewhere = followed !== null && location !== undefined && location !== followed.go;
  const onWentElsewhere = useEffectEvent(close);
  useEffect(() => {
    if (wentElsewhere) onWentElsewhere();
  }, [wentElsewhere]);

  return (
    <>
      <WhatsNewSheet
        open={open && !followed}
        entries={entries}
        role={role}
        history={history}
        onGo={follow}
        onClose={close}
      />
      {open && followed && (
        <SpotTip
          item={followed.item}
          version={followed.version}
          tone={followed.tone}
          onMore={() => setFollowed(null)}
          onClose={close}
        />
      )}
    </>
  );
}
