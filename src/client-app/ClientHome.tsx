/*
 * Decides which screen a client account gets and holds the state that has to outlast the shell:
 * the current place, the wish to switch coach and whether the feedback sheet is open.
 * `useClientBundle` supplies the data, and a chain of early returns then picks a lost link first,
 * then switching, failure, loading and finally the shell. Control comes back through callbacks:
 * the shell calls `switchCoach` or `openFeedback`, and the state set here decides what renders
 * next.
 */
import { useCallback, useState } from 'react';
import { useAuthSessionRef } from '@/core/auth/authContext';
import { isLinked } from '@/model/client-app/clientBundle';
import type { ClientRole } from '@/model/profile/role';
import { EquipmentPhotosOwnerContext } from '@/persistence/files/useEquipmentPhotos';
import { lazySheet } from '@/ui/dialogs/lazySheet';
import { FailurePage } from '@/ui/layout/FailurePage';
import { LoadingPage } from '@/ui/layout/LoadingPage';
import { SaveTrackerProvider } from './data/saveTracker';
import { useClientBundle } from './data/useClientBundle';
import { LinkingScreen } from './linking/LinkingScreen';
import { ClientShell } from './shell/ClientShell';
import type { ClientPlace } from './shell/places';

const FeedbackSheet = lazySheet(async () => (await import('@/help/feedback/FeedbackSheet')).FeedbackSheet);

interface ClientHomeProps {
  readonly role: ClientRole;
  readonly onSignOut: () => void;
  readonly onLinked: () => void;
}

/**
 * Looked up by `role.role`. The `client` text is for a role that still reads as a client while the
 * loaded data is no longer linked.
 */
const LOST_REASONS = {
  revoked:
    'Тренер закрыл доступ к вашим данным. Если это ошибка — попросите у тренера новый код или ссылку и введите их здесь.',
  client:
    'Тренер убрал вашу карточку из своей базы. Попросите у него новый код или ссылку и введите их здесь — подключитесь заново.',
};
/**
 * Takes the place of both reasons above when the account has no `coachId`, whatever the role says.
 */
const COACH_LEFT =
  'Ваш тренер удалил свой аккаунт в Kestrova. Чтобы заниматься с другим тренером, введите здесь его код или ссылку.';

/** The application as a client sees it. */
export function ClientHome({ role, onSignOut, onLinked }: ClientHomeProps) {
  const sessionRef = useAuthSessionRef();
  // A card also goes when the coach merges it into another one, and the account then sits on that one.
  const { data, failed, reload, refresh, tracker, updateData, liveTick } = useClientBundle(role, onLinked);
  // Held above the shell, which unmounts while the linking screen is up, so cancelling a switch
  // brings the client back to the place he left.
  const [place, setPlace] = useState<ClientPlace>({ screen: 'today' });
  // Null means that no switch is under way, while `{ code: null }` means a switch begun without a
  // code. A bare string could not tell the two apart.
  const [switching, setSwitching] = useState<{ readonly code: string | null } | null>(null);
  const [feedbackOpen, setFeedbackOpen] = useState(false);
  const linking = { sessionRef, onLinked, onSignOut };
  const openFeedback = useCallback(() => setFeedbackOpen(true), []);
  const switchCoach = useCallback((code?: string) => setSwitching({ code: code ?? null }), []);

  // Has to come before the failure and loading checks, because a revoked role is answered without
  // any data. Data that has not loaded yet does not count as unlinked.
  if (role.role === 'revoked' || (data && !isLinked(data))) {
    const lostReason = role.account.coachId ? LOST_REASONS[role.role] : COACH_LEFT;
    return <LinkingScreen {...linking} lostReason={lostReason} />;
  }
  // Stands before the failure check, so a load that fails in the meantime does not take the code
  // form away.
  if (switching) {
    return (
      <LinkingScreen {...linking} initialCode={switching.code} leaving={data} onCancel={() => setSwitching(null)} />
    );
  }
  if (failed) {
    return (
      <FailurePage title="Не удалось загрузить" onRetry={reload} wayOut={{ label: 'Выйти', onClick: onSignOut }}>
        Проверьте связь и попробуйте ещё раз.
      </FailurePage>
    );
  }
  if (!data) return <LoadingPage />;
  return (
    <SaveTrackerProvider tracker={tracker}>
      <EquipmentPhotosOwnerContext value={data.coachUserId}>
        <ClientShell
          data={data}
          updateData={updateData}
          liveTick={liveTick}
          place={place}
          onPlace={setPlace}
          onRefresh={refresh}
          onSwitchCoach={switchCoach}
          onFeedback={openFeedback}
          onSignOut={onSignOut}
        />
        <FeedbackSheet open={feedbackOpen} role="client" onClose={() => setFeedbackOpen(false)} />
      </EquipmentPhotosOwnerContext>
    </SaveTrackerProvider>
  );
}
