import { lazyPart, useLazyPart } from '@/core/loading/lazyPart';
import { FailurePage } from '@/ui/layout/FailurePage';
import { LoadingPage } from '@/ui/layout/LoadingPage';
import type { ConnectFormProps } from './ConnectForm';

const CONNECT = lazyPart(() => import('./ConnectCoachScreen'));

/** Whoever has a coach seldom needs it, so its code is no part of his start. */
export function LinkingScreen(props: ConnectFormProps) {
  const { value, failed } = useLazyPart(CONNECT);
  if (value) return <value.ConnectCoachScreen {...props} />;
  if (!failed) return <LoadingPage />;
  // A browser never asks again for a module that it failed to get, until the page is loaded anew.
  return (
    <FailurePage title="Не удалось загрузить" onRetry={() => window.location.reload()}>
      Проверьте связь и попробуйте ещё раз.
    </FailurePage>
  );
}
