import { useEffect, useState } from 'react';
import { EXIT_MS } from '@/ui/styles/motion';
import './SaveIndicator.css';

export const SAVED_VISIBLE_MS = 3000;

type SavePhase = 'saving' | 'saved' | 'leaving' | 'hidden';

interface SaveIndicatorProps {
  readonly status: 'idle' | 'saving' | 'saved' | 'error';
  /** A new token shows "saved" again from its beginning. */
  readonly token?: number | string | undefined;
}

const LABELS = { saving: 'Сохраняю…', saved: 'Сохранено', leaving: 'Сохранено', hidden: '' };

export function SaveIndicator({ status, token }: SaveIndicatorProps) {
  const phase = useSavePhase(status, token);
  // The region stays on the page while it is empty: a screen reader only tells of changes inside one that it knows.
  return (
    <div className="save-status save-status--dot" role="status" aria-live="polite">
      <SaveDot phase={phase} />
      <span className="visually-hidden">{LABELS[phase]}</span>
    </div>
  );
}

function useSavePhase(status: SaveIndicatorProps['status'], token: SaveIndicatorProps['token']): SavePhase {
  const showing = `${status} ${token}`;
  const [late, setLate] = useState<{ showing: string; phase: SavePhase } | null>(null);
  if (late && late.showing !== showing) setLate(null);
  useEffect(() => {
    if (status !== 'saved') return;
    const leaving = setTimeout(() => setLate({ showing, phase: 'leaving' }), SAVED_VISIBLE_MS);
    const hiding = setTimeout(() => setLate({ showing, phase: 'hidden' }), SAVED_VISIBLE_MS + EXIT_MS);
    return () => {
      clearTimeout(leaving);
      clearTimeout(hiding);
    };
  }, [status, showing]);
  if (status === 'saved') return late?.phase ?? 'saved';
  return status === 'saving' ? 'saving' : 'hidden';
}

/**
 * Every set that is marked shows this, so it is made to be cheap: a phase changes one class and no element, and each
 * moving part is a box of its own, which the browser moves without the page, as it can't inside a drawing.
 */
export function SaveDot({ phase }: { readonly phase: SavePhase }) {
  return (
    <span className={`save-dot save-dot--${phase}`} aria-hidden="true">
      {DOT_PARTS}
    </span>
  );
}

const DOT_PARTS = (
  <>
    <span className="save-dot__track" />
    <span className="save-dot__halo" />
    <span className="save-dot__disc">
      <svg className="save-dot__check" viewBox="3 3 38 38" aria-hidden="true">
        <path d="M14 22.5 19.5 28 30 16.5" />
      </svg>
    </span>
  </>
);
