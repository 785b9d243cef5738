/*
 * Joins the notes and the rules for choosing them with WhatsNewWindow, for the running version and
 * for the history. VersionNews fixes its list at mount, marks the version seen at the moments that
 * count as told, and calls onDone when the start may go on. The history marks nothing.
 */
import { useEffect, useEffectEvent, useState } from 'react';
import { APP_VERSION } from '@/core/config/buildSettings';
import { markVersionSeen } from './seenVersion';
import { type NewsHost, WhatsNewWindow } from './WhatsNewWindow';
import { WHATS_NEW_NOTES } from './whatsNewNotes';
import { filterReachableNotes, whatsNewHistory, whatsNewToShow } from './whatsNewRules';

interface VersionNewsProps {
  readonly open: boolean;
  readonly userId: string;
  readonly seenVersion: string | null;
  readonly host: NewsHost;
  readonly onDone: () => void;
}

/** It decides once: later data do not open it again. */
export function VersionNews({ open, userId, seenVersion, host, onDone }: VersionNewsProps) {
  const [items] = useState(() => whatsNewToShow(seenVersion, APP_VERSION, host.role, WHATS_NEW_NOTES));
  // Without items this relies on the filter to drop a version left empty; otherwise an empty
  // window would open.
  const [entries] = useState(() => filterReachableNotes([{ version: APP_VERSION, items: items ?? [] }], host.canGo));
  const settle = useEffectEvent(() => {
    // Notes that he can't reach today stay unseen: tomorrow he may.
    if (!items) markVersionSeen(userId);
    // Nothing is drawn in this case, so no closing would ever tell the parent to stop waiting.
    if (entries.length === 0) onDone();
  });
  useEffect(() => settle(), []);

  if (entries.length === 0) return null;
  return (
    <WhatsNewWindow
      {...host}
      open={open}
      entries={entries}
      onGo={(target) => {
        // Already now: he may never close the tour.
        markVersionSeen(userId);
        // No onDone here: the window has to stay open to show the tour, whose end comes through
        // onClose.
        host.onGo(target);
      }}
      onClose={() => {
        markVersionSeen(userId);
        onDone();
      }}
    />
  );
}

interface NewsHistoryProps {
  readonly open: boolean;
  readonly host: NewsHost;
  readonly onClose: () => void;
}

export function NewsHistory({ open, host, onClose }: NewsHistoryProps) {
  // Filtered at each render, unlike the news, so the list follows what canGo says now.
  const entries = filterReachableNotes(whatsNewHistory(host.role, WHATS_NEW_NOTES), host.canGo);
  return <WhatsNewWindow {...host} history open={open} entries={entries} onClose={onClose} />;
}
