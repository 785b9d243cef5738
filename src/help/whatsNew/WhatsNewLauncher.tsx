import { type ReactNode, useEffect, useState } from 'react';
import { useAuthSessionRef } from '@/core/auth/authContext';
import { APP_VERSION } from '@/core/config/buildSettings';
import { lazyPart } from '@/core/loading/lazyPart';
import { useLoaded } from '@/core/loading/useLoaded';
import { lazySheet } from '@/ui/dialogs/lazySheet';
import { readSeenVersion } from './seenVersion';
import { WHATS_NEW_OPEN_EVENT } from './WhatsNewButton';
import type { NewsHost } from './WhatsNewWindow';
import type { NewsRole, TargetOf } from './whatsNewItem';

const windows = lazyPart(() => import('./newsWindows'));
/** Null when the code does not come. Nobody waits for the notes: they are told at the next start. */
const loadWindows = async () => (await windows.preload()) ?? null;
const History = lazySheet(async () => (await import('./newsWindows')).NewsHistory);

interface WhatsNewLauncherProps<Role extends NewsRole> {
  readonly role: Role;
  onGo(target: TargetOf[Role]): void;
  canGo?(target: TargetOf[Role]): boolean;
  /** Where the host is now. With it, a tour ends when he goes elsewhere. */
  readonly location?: string;
  /** Other pop-ups of the start. They wait for the version's notes, whose tour they would cover. */
  readonly children?: ReactNode;
}

/** Shows the notes of a new version once, and their history when the chip asks for it. */
export function WhatsNewLauncher<Role extends NewsRole>({ children, ...given }: WhatsNewLauncherProps<Role>) {
  const { userId } = useAuthSessionRef().current;
  const host: NewsHost = { canGo: () => true, ...given };
  const [historyOpen, setHistoryOpen] = useState(false);
  useEffect(() => {
    const open = () => setHistoryOpen(true);
    window.addEventListener(WHATS_NEW_OPEN_EVENT, open);
    return () => window.removeEventListener(WHATS_NEW_OPEN_EVENT, open);
  }, []);

  return (
    <>
      <AtStart key={`${userId} ${host.role}`} userId={userId} host={host}>
        {children}
      </AtStart>
      <History open={historyOpen} host={host} onClose={() => setHistoryOpen(false)} />
    </>
  );
}

interface AtStartProps {
  readonly userId: string;
  readonly host: NewsHost;
  readonly children: ReactNode;
}

function AtStart({ userId, host, children }: AtStartProps) {
  const [seenVersion] = useState(() => readSeenVersion(userId));
  const [waiting, setWaiting] = useState(seenVersion !== APP_VERSION);
  const loaded = useLoaded(seenVersion === APP_VERSION ? null : loadWindows).value;
  return (
    <>
      {loaded && (
        <loaded.VersionNews
          open={waiting}
          userId={userId}
          seenVersion={seenVersion}
          host={host}
          onDone={() => setWaiting(false)}
        />
      )}
      {(!waiting || loaded === null) && children}
    </>
  );
}
