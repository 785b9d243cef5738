/*
 * Stands in for the coach's app while AppProvider has no document to give. Loading shows a waiting
 * page with the size received so far; failure shows a retry, and a sign-out unless the network is
 * to blame.
 */
import { useAuthActions } from '@/core/auth/authContext';
import { formatFileSize } from '@/core/files/formatFileSize';
import type { AppBootScreenProps } from '@/state/store/AppProvider';
import { FailurePage } from '@/ui/layout/FailurePage';
import { LoadingPage } from '@/ui/layout/LoadingPage';

/** What the coach sees until his document is there. */
export function AppBootScreen(props: AppBootScreenProps) {
  // Taken before the branch on kind, because hooks must run in the same order on each render.
  const { signOut } = useAuthActions();
  if (props.kind === 'loading') {
    // Zero or missing bytes leave the text without a size.
    const received = props.progress?.bytes ? ` ${formatFileSize(props.progress.bytes)}` : '';
    return <LoadingPage text={`Загрузка данных…${received}`} progress={props.progress?.at} />;
  }
  // Without a network he could not come back.
  const wayOut = props.isNetworkError ? undefined : { label: 'Выйти', onClick: signOut };
  return (
    <FailurePage title="Не удалось загрузить данные" testId="boot-error" onRetry={props.onRetry} wayOut={wayOut}>
      {props.isNetworkError ? (
        <>
          Проверьте подключение к интернету.
          <br />
          Если используется VPN или прокси, временно отключите его или попробуйте другую сеть.
        </>
      ) : (
        props.message
      )}
    </FailurePage>
  );
}
