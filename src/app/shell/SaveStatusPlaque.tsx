import { useEffect, useState } from 'react';
import type { Watched } from '@/core/cell';
import { lazyPart, preloadWhenIdle } from '@/core/loading/lazyPart';
import { useLoaded } from '@/core/loading/useLoaded';
import { memoized } from '@/model/slices/memoized';
import type { SaveStatus } from '@/state/store/appStore';
import { offlineSinceLabel } from '@/state/store/offlineSinceLabel';
import { useSaveStatusPart, useWatchedSaveStatus } from '@/state/store/storeHooks';
import { classNames } from '@/ui/classNames';
import { Badge } from '@/ui/controls/Badge';
import { useWideLayout } from '@/ui/layout/useWideLayout';
import { type IndicatedStatus, SaveIndicator } from '@/ui/notices/SaveIndicator';
import './SaveStatusPlaque.css';

const failurePart = lazyPart(() => import('./SaveFailure'));

interface SaveStatusPlaqueProps {
  readonly compact?: boolean;
  /** In the calendar a tap on the offline note tries the server again: what others booked matters most there. */
  readonly inCalendar: boolean;
}

/** Whether the coach's work is safe. The compact one takes the top edge of a narrow screen and covers nothing. */
export function SaveStatusPlaque({ compact = false, inCalendar }: SaveStatusPlaqueProps) {
  const isWide = useWideLayout();
  return isWide === compact ? null : <Plaque compact={compact} inCalendar={inCalendar} />;
}

function Plaque({ compact, inCalendar }: Required<SaveStatusPlaqueProps>) {
  const saveStatus = useWatchedSaveStatus();
  const offlineAt = useSaveStatusPart((status) => status.offlineAt);
  const hasSaved = useSaveStatusPart(({ revision }) => revision > 0);
  const failedAt = useSaveStatusPart(({ status, revision }) => (status === 'error' && !offlineAt ? revision : null));
  // A failure may last for hours, and it takes room: it can be folded until a save has succeeded.
  const [foldedAt, setFoldedAt] = useState<number | null>(null);
  // Asked for at each failure, but never by a reload: the coach is at work.
  useLoaded(failedAt === null ? null : failurePart.preload);
  const failure = failurePart.arrived();
  useEffect(() => preloadWhenIdle(failurePart), []);
  const bar = compact ? reserveRoom : undefined;

  return (
    <div
      className={classNames('save-plaque', compact ? 'save-plaque--compact' : 'save-plaque--full')}
      data-has-saved={hasSaved}
    >
      {offlineAt && inCalendar && (
        <button
          ref={bar}
          type="button"
          className="save-plaque__note"
          data-testid="offline-plaque"
          onClick={saveStatus.get().retry}
        >
          <Badge variant="warning">{offlineSinceLabel(offlineAt)} · Повторить</Badge>
        </button>
      )}
      {offlineAt && !inCalendar && (
        <div ref={bar} className="save-plaque__note" role="status" data-testid="offline-plaque">
          <Badge variant="warning">{offlineSinceLabel(offlineAt)}</Badge>
        </div>
      )}
      {failedAt !== null &&
        (failure ? (
          <failure.SaveFailure
            {...{ compact, bar }}
            folded={foldedAt === failedAt}
            onFold={(folded) => setFoldedAt(folded ? failedAt : null)}
          />
        ) : (
          <div ref={bar} className="save-plaque__note" role="alert">
            <Badge variant="danger">Не сохранено</Badge>
          </div>
        ))}
      <SaveIndicator status={indicatedStatus(saveStatus)} />
    </div>
  );
}

/** Moves the whole page, with all that sticks to its top, down by the bar's height. */
function reserveRoom(bar: HTMLElement | null) {
  if (!bar) return;
  const { style } = document.documentElement;
  const observer = new ResizeObserver(() => style.setProperty('--plaque-room', `${bar.clientHeight}px`));
  observer.observe(bar);
  return () => {
    observer.disconnect();
    style.removeProperty('--plaque-room');
  };
}

const indicatedStatus = memoized(
  ({ get, subscribe }: Watched<SaveStatus>): Watched<IndicatedStatus> => ({
    subscribe,
    get() {
      const { status, edited, offlineAt } = get();
      return edited && !offlineAt ? status : 'idle';
    },
  }),
);
