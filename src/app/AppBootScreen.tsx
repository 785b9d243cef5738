import type { AppBootScreenProps } from '@/state/store/AppProvider';
import { Logo } from '@/ui/brand/Logo';
import { Button } from '@/ui/controls/Button';
import { BootScreen } from './BootScreen';

/** What the coach sees until his document is there. */
export function AppBootScreen(props: AppBootScreenProps) {
  if (props.kind === 'loading') return <BootScreen text="Загрузка данных…" />;
  return (
    <div className="app-boot-screen" role="alert" data-testid="boot-error">
      <Logo />
      <h1>Не удалось загрузить данные</h1>
      {props.isNetworkError ? (
        <p className="muted">
          Проверьте подключение к интернету.
          <br />
          Если используется VPN или прокси, временно отключите его или попробуйте другую сеть.
        </p>
      ) : (
        <p className="muted">{props.message}</p>
      )}
      <Button size="sm" onClick={props.onRetry}>
        Повторить
      </Button>
    </div>
  );
}
