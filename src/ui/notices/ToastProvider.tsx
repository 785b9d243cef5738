/*
 * Shows short messages in a stack at the end of the document body and takes each away after a
 * fixed time. A component gets showToast through useToast, the provider appends the toast to its
 * list, and the line rendered for it starts the timer that hands the same toast back for removal.
 */
import { createContext, type ReactNode, useContext, useEffect, useMemo, useState } from 'react';
import { createPortal } from 'react-dom';
import './ToastProvider.css';

const TOAST_DURATION_MS = 2500;

type ToastType = 'success' | 'error' | 'info';

interface Toast {
  readonly id: string;
  readonly message: string;
  readonly type: ToastType;
}

interface Toasts {
  readonly showToast: (message: string, type?: ToastType) => void;
}

const TOAST_MARKS: Readonly<Record<ToastType, string>> = { success: '✓', error: '✕', info: 'i' };

const ToastContext = createContext<Toasts | null>(null);
/**
 * Counted for the whole module, so two toasts with the same text still get different React keys.
 */
let toastsShown = 0;

export function useToast(): Toasts {
  const toasts = useContext(ToastContext);
  if (!toasts) throw new Error('useToast must be used within ToastProvider');
  return toasts;
}

export function ToastProvider({ children }: { readonly children: ReactNode }) {
  const [toasts, setToasts] = useState<readonly Toast[]>([]);
  // One offering for the provider's life: a toast redraws none of the screens.
  const { offering, remove } = useMemo(() => {
    const showToast = (message: string, type: ToastType = 'success') => {
      const toast = { id: `toast-${++toastsShown}`, message, type };
      // The memo runs once, so a list taken from its closure would stay the empty first one; the
      // updater gets the current list.
      setToasts((shown) => [...shown, toast]);
    };
    const remove = (toast: Toast) => setToasts((shown) => shown.filter((other) => other !== toast));
    return { offering: { showToast }, remove };
  }, []);

  return (
    <ToastContext value={offering}>
      {children}
      {toasts.length > 0 &&
        createPortal(
          <div className="toast-stack" aria-live="polite" aria-atomic="false">
            {toasts.map((toast) => (
              <ToastLine key={toast.id} toast={toast} onExpired={remove} />
            ))}
          </div>,
          document.body,
        )}
    </ToastContext>
  );
}

function ToastLine({ toast, onExpired }: { readonly toast: Toast; readonly onExpired: (toast: Toast) => void }) {
  useEffect(() => {
    // The timer passes the toast on to onExpired. Both dependencies keep their identity, so a
    // newer toast doesn't restart the wait of an older one.
    const timer = setTimeout(onExpired, TOAST_DURATION_MS, toast);
    return () => clearTimeout(timer);
  }, [toast, onExpired]);

  return (
    <div className={`toast toast--${toast.type}`} role="status">
      <span className="toast__icon" aria-hidden="true">
        {TOAST_MARKS[toast.type]}
      </span>
      <span className="toast__message">{toast.message}</span>
    </div>
  );
}
