/*
 * Shows its children until one of them throws while rendering, then a failure page in their place.
 * The error takes two paths: the static method flips the flag that selects the page, and
 * componentDidCatch logs the error and hands it to the optional callback. Retry and sign-out both
 * lead back to the children by clearing that flag.
 */
import { Component, type ErrorInfo, type ReactNode } from 'react';
import { FailurePage } from '@/ui/layout/FailurePage';

interface ErrorBoundaryProps {
  /** Below the coach's store, which goes on saving while the recovery screen is shown. */
  readonly inApp?: boolean;
  readonly onError?: (error: unknown) => void;
  /** An error that comes with the data meets this user at every start. */
  readonly onSignOut: () => void;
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

  /**
   * Renders the same children again. If the cause is still there they throw again and the page
   * returns.
   */
  private readonly retry = () => this.setState({ hasError: false });

  private readonly signOut = () => {
    // Clearing the flag matters here too: a boundary that stays mounted would otherwise go on
    // showing the failure page after the sign-out.
    this.props.onSignOut();
    this.retry();
  };

  override render() {
    if (!this.state.hasError) return this.props.children;
    return (
      <FailurePage
        title="Что-то пошло не так"
        testId="crash-screen"
        onRetry={this.retry}
        wayOut={{ label: 'Перезапустить приложение', onClick: restartApp }}
        lastResort={{ label: 'Выйти', onClick: this.signOut }}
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

function restartApp(): void {
  location.reload();
}
