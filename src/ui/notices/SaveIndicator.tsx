import { useEffect, useState } from 'react';
import { EXIT_MS } from '@/ui/styles/motion';
import './SaveIndicator.css';

export const SAVED_VISIBLE_MS = 3000;

type SavePhase = 'saving' | 'saved' | 'leaving';

interface SaveIndicatorProps {
  readonly status: 'idle' | 'saving' | 'saved' | 'error';
  /** A new token shows "saved" again from its beginning. */
  readonly token?: number | string | undefined;
}

export function SaveIndicator({ status, token }: SaveIndicatorProps) {
  // The region stays on the page while it is empty: a screen reader only tells of changes inside one that it knows.
  return (
    <div className="save-status save-status--dot" role="status" aria-live="polite">
      {status === 'saving' && <SaveDot phase="saving" />}
      {status === 'saving' && <span className="visually-hidden">Сохраняю…</span>}
      {status === 'saved' && <SavedMark key={token} />}
    </div>
  );
}

function SavedMark() {
  const [phase, setPhase] = useState<'saved' | 'leaving' | 'hidden'>('saved');
  useEffect(() => {
    const leaving = setTimeout(() => setPhase('leaving'), SAVED_VISIBLE_MS);
    const hiding = setTimeout(() => setPhase('hidden'), SAVED_VISIBLE_MS + EXIT_MS);
    return () => {
      clearTimeout(leaving);
      clearTimeout(hiding);
    };
  }, []);
  if (phase === 'hidden') return null;
  return (
    <>
      <SaveDot phase={phase} />
      <span className="visually-hidden">Сохранено</span>
    </>
  );
}

export function SaveDot({ phase }: { readonly phase: SavePhase }) {
  return (
    <svg className={`save-dot save-dot--${phase}`} width="40" height="40" viewBox="0 0 44 44" aria-hidden="true">
      <circle className="save-dot__halo" cx="22" cy="22" r="20" />
      <circle className="save-dot__track" cx="22" cy="22" r="16" />
      <circle className="save-dot__arc" cx="22" cy="22" r="16" pathLength="1" />
      <circle className="save-dot__disc" cx="22" cy="22" r="19" />
      <path className="save-dot__check" d="M14 22.5 19.5 28 30 16.5" pathLength="1" />
    </svg>
  );
}
