/*
 * Catches failures from two sources, errors thrown while the children render and promise
 * rejections nobody handled, and passes both to one reporter. Because they share it, they also
 * share its memory of what was sent and its limit on the number of reports.
 */
import { type ReactNode, useEffect, useState } from 'react';
import { useAuthSessionRef } from '@/core/auth/authContext';
import type { AuthSessionRef } from '@/core/auth/authSession';
import { buildLabel } from '@/help/feedback/buildLabel';
import { useAppActions } from '@/state/store/storeHooks';
import { createCrashReporter } from './crashReport';
import { ErrorBoundary } from './ErrorBoundary';

/** The boundary of the coach's screens. It also tells the developers what failed, without asking anything of him. */
export function CrashReportBoundary({ children }: { readonly children: ReactNode }) {
  const sessionRef = useAuthSessionRef();
  const { signOut } = useAppActions();
  // Kept in state so that one reporter lives as long as the component. A new one on each render
  // would forget which errors it had sent and would make the effect below subscribe again.
  const [report] = useState(() => createCrashReporter((text) => sendCrashReport(text, sessionRef)));

  useEffect(() => {
    const onRejection = (event: PromiseRejectionEvent) => report(event.reason, 'необработанный отказ');
    window.addEventListener('unhandledrejection', onRejection);
    return () => window.removeEventListener('unhandledrejection', onRejection);
  }, [report]);

  return (
    <ErrorBoundary inApp onError={(error) => report(error, 'экран')} onSignOut={signOut}>
      {children}
    </ErrorBoundary>
  );
}

async function sendCrashReport(message: string, sessionRef: AuthSessionRef): Promise<void> {
  const { sendFeedback } = await import('@/help/feedback/sendFeedback');
  // The token is read from the ref when the report goes out, not when the reporter was created.
  return sendFeedback({ message, role: 'coach', build: buildLabel() }, sessionRef.current.accessToken);
}
