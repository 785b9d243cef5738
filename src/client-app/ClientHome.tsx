import { useState } from 'react';
import { useAuthSessionRef } from '@/core/auth/authContext';
import { FeedbackSheet } from '@/help/feedback/FeedbackSheet';
import type { ClientRole } from '@/model/profile/role';
import { FailurePage } from '@/ui/layout/FailurePage';
import { LoadingPage } from '@/ui/layout/LoadingPage';
import { MyCoachScreen } from './home/MyCoachScreen';
import { ConnectCoachScreen } from './linking/ConnectCoachScreen';
import { useClientData } from './useClientData';

interface ClientHomeProps {
  readonly role: ClientRole;
  readonly onSignOut: () => void;
  readonly onLinked: () => void;
}

const LOST_REASONS = {
  revoked:
    'Тренер закрыл доступ к вашим данным. Если это ошибка — попросите у тренера новый код или ссылку и введите их здесь.',
  client:
    'Тренер убрал вашу карточку из своей базы. Попросите у него новый код или ссылку и введите их здесь — подключитесь заново.',
};

/** The application as a client sees it. */
export function ClientHome({ role, onSignOut, onLinked }: ClientHomeProps) {
  const sessionRef = useAuthSessionRef();
  const { value: data, failed, reload } = useClientData(role, sessionRef);
  const [switching, setSwitching] = useState<{ readonly code: string | null } | null>(null);
  const [feedbackOpen, setFeedbackOpen] = useState(false);
  const linking = { sessionRef, onLinked, onSignOut };
  const openFeedback = () => setFeedbackOpen(true);
  const feedback = <FeedbackSheet open={feedbackOpen} role="client" onClose={() => setFeedbackOpen(false)} />;

  if (role.role === 'revoked' || data?.client === null) {
    return (
      <>
        <ConnectCoachScreen {...linking} lostReason={LOST_REASONS[role.role]} onFeedback={openFeedback} />
        {feedback}
      </>
    );
  }
  if (switching)
    return <ConnectCoachScreen {...linking} initialCode={switching.code} onCancel={() => setSwitching(null)} />;
  if (failed) {
    return (
      <FailurePage title="Не удалось загрузить" onRetry={reload} wayOut={{ label: 'Выйти', onClick: onSignOut }}>
        Проверьте связь и попробуйте ещё раз.
      </FailurePage>
    );
  }
  if (!data) return <LoadingPage />;
  return (
    <>
      <MyCoachScreen
        account={role.account}
        coach={data}
        onSwitchCoach={(code) => setSwitching({ code })}
        onFeedback={openFeedback}
        onSignOut={onSignOut}
      />
      {feedback}
    </>
  );
}
