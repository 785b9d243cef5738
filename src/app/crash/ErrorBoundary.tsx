import { Component, type ErrorInfo, type ReactNode } from 'react';
import { FailurePage } from '@/ui/layout/FailurePage';

interface ErrorBoundaryProps {
  /** Below the coach's store, which goes on saving while the recovery screen is shown. */
  readonly inApp?: boolean;
  readonly onError?: (error: unknown) => void;
  readonly children: ReactNode;
}

export class ErrorBoundary extends Component<ErrorBoundaryProps, { readonly hasError: boolean }> {
  override state = { hasError: false };

  static getDerivedStateFromError() {
    return { hasError: true };
  }

  override componentDidCatch(error: unknown, { componentStack }: ErrorInfo) {
    console.error('[ErrorBoundary] Непойманная ошибка:', error, componentStack);
    this.props.onError?.(error);
  }

  override render() {
    if (!this.state.hasError) return this.props.children;
    return (
      <FailurePage
        title="Что-то пошло не так"
        testId="crash-screen"
        onRetry={() => this.setState({ hasError: false })}
        wayOut={{ label: 'Перезапустить приложение', onClick: restartApp }}
      >
        Во время работы приложения произошла непредвиденная ошибка.
        <br />
        {this.props.inApp
          ? 'Изменения продолжают сохраняться — нажмите «Повторить».'
          : 'Данные, которые успели сохраниться, не потеряны.'}
      </FailurePage>
    );
  }
}

export function restartApp(): void {
  location.reload();
}
