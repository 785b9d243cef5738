import { useState } from 'react';
import { clearPendingInvite, readPendingInvite } from '@/core/linking/pendingInvite';
import { Button } from '@/ui/controls/Button';
import { BottomSheet } from '@/ui/dialogs/BottomSheet';

/** A coach has opened a link that is meant for a client, most often his own, to see what it does. */
export function StrayInviteNotice() {
  const [open, setOpen] = useState(() => Boolean(readPendingInvite('client') ?? readPendingInvite('friend')));

  function close() {
    clearPendingInvite('client');
    clearPendingInvite('friend');
    setOpen(false);
  }

  return (
    <BottomSheet open={open} title="Это ссылка для клиента" onClose={close}>
      <div className="stack" data-testid="coach-stray-invite">
        <p className="muted">
          Вы вошли как тренер, поэтому приглашение не использовано. Чтобы заниматься самому, нужен отдельный аккаунт
          клиента: выйдите и откройте ссылку ещё раз.
        </p>
        <Button size="lg" onClick={close}>
          Понятно
        </Button>
      </div>
    </BottomSheet>
  );
}
