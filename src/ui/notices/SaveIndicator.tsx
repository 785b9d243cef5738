import { useEffect, useRef } from 'react';
import type { Watched } from '@/core/cell';
import { createSaveMotion, SAVED_LIFE_MS } from './saveMotion';
import './SaveIndicator.css';

export type IndicatedStatus = 'idle' | 'saving' | 'saved' | 'error';

const LABELS = { idle: '', saving: 'Сохраняю…', saved: 'Сохранено', error: '' };

/** Every marked set passes through all its phases, so it follows the status by itself and React draws it only once. */
export function SaveIndicator({ status }: { readonly status: Watched<IndicatedStatus> }) {
  const dot = useRef<HTMLSpanElement>(null);
  const label = useRef<HTMLSpanElement>(null);
  useEffect(() => {
    if (dot.current && label.current) return follow(status, dot.current, label.current);
    return undefined;
  }, [status]);

  // The region stays on the page while it is empty: a screen reader only tells of changes inside one that it knows.
  return (
    <div className="save-status save-status--dot" role="status" aria-live="polite">
      <span ref={dot} className="save-dot" aria-hidden="true">
        <span className="save-dot__track" />
        <span className="save-dot__halo" />
        <span className="save-dot__disc">
          <svg className="save-dot__check" viewBox="3 3 38 38" aria-hidden="true">
            <path d="M14 22.5 19.5 28 30 16.5" />
          </svg>
          <span className="save-dot__cover" />
        </span>
      </span>
      <span ref={label} className="visually-hidden" />
    </div>
  );
}

function follow(status: Watched<IndicatedStatus>, dot: HTMLElement, label: HTMLElement): () => void {
  const motion = createSaveMotion(dot);
  const text = label.appendChild(new Text());
  let seen = status.get();
  let hiding: ReturnType<typeof setTimeout> | undefined;

  function show(phase: IndicatedStatus): void {
    clearTimeout(hiding);
    text.data = LABELS[phase];
    if (phase === 'saving' || phase === 'saved') motion.play(phase);
    else motion.stop();
    if (phase === 'saved') hiding = setTimeout(show, SAVED_LIFE_MS, 'idle');
  }

  // A save that had ended before the mark came on the page is no news.
  if (seen === 'saving') show(seen);
  const unsubscribe = status.subscribe(() => {
    if (status.get() === seen) return;
    seen = status.get();
    show(seen);
  });
  return () => {
    unsubscribe();
    show('idle');
    text.remove();
  };
}
