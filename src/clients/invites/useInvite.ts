import { useCallback, useState } from 'react';
import { useAuthSessionRef } from '@/core/auth/authContext';
import { clientInviteLink, generateInviteCode } from '@/core/linking/inviteCodes';
import { useLoaded } from '@/core/loading/useLoaded';
import { copyText } from '@/core/text/copyText';
import { createInvite, INVITE_SHARE_TEXT, listOpenInvites, revokeInvite } from '@/persistence/services/invites';
import { shareInviteLink } from '@/persistence/services/shareInviteLink';
import { useAppActions } from '@/state/store/storeHooks';
import { useToast } from '@/ui/notices/ToastProvider';

/** A save that is stuck on something else must not hold up an invite for a card that the server has had for long. */
const SAVE_WAIT_MS = 8000;

const FAILURE_TEXTS = {
  create: 'Не удалось создать приглашение. Попробуйте ещё раз.',
  revoke: 'Не удалось отозвать приглашение. Попробуйте ещё раз.',
} as const;

type Change = keyof typeof FAILURE_TEXTS;

/** The open invite of one card, or with null the general one, and all that can be done with it. */
export function useInvite(clientId: string | null) {
  const auth = useAuthSessionRef();
  const { whenSettled } = useAppActions();
  const { showToast } = useToast();
  const stored = useLoaded(useCallback(() => listOpenInvites(auth.current, auth.current.userId), [auth]));
  // What a confirmed change has left is known without asking again over a weak connection.
  const [changed, setChanged] = useState<{ readonly code: string | null } | null>(null);
  const [running, setRunning] = useState<Change | null>(null);
  const [error, setError] = useState<string | null>(null);

  async function run(change: Change, work: () => Promise<string | null>) {
    setError(null);
    setRunning(change);
    try {
      setChanged({ code: await work() });
    } catch {
      setError(FAILURE_TEXTS[change]);
    } finally {
      setRunning(null);
    }
  }

  function reportCopy(copied: boolean, failureText: string) {
    setError(copied ? null : failureText);
    if (copied) showToast('Ссылка скопирована');
  }

  return {
    loading: !stored.value && !stored.failed,
    loadFailed: stored.failed,
    reload: stored.reload,
    code: (changed ?? stored.value?.find((invite) => invite.clientId === clientId))?.code ?? null,
    running,
    error,

    create: () =>
      run('create', async () => {
        // The server refuses a code for a card that was added a moment ago and has not reached it yet.
        if (clientId) await Promise.race([whenSettled(), new Promise((done) => setTimeout(done, SAVE_WAIT_MS))]);
        const code = generateInviteCode();
        await createInvite(auth.current, auth.current.userId, code, clientId);
        return code;
      }),

    revoke: (code: string) =>
      run('revoke', async () => {
        await revokeInvite(auth.current, code);
        showToast('Приглашение отозвано');
        return null;
      }),

    async send(code: string) {
      const outcome = await shareInviteLink(clientInviteLink(code), INVITE_SHARE_TEXT);
      if (outcome !== 'opened') reportCopy(outcome === 'copied', 'Отправить не удалось — перепишите код вручную.');
    },

    async copy(code: string) {
      reportCopy(await copyText(clientInviteLink(code)), 'Скопировать не удалось — перепишите код вручную.');
    },
  };
}
