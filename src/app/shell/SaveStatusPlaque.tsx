import { useState } from 'react';
import type { Watched } from '@/core/cell';
import { memoized } from '@/model/slices/memoized';
import type { SaveStatus } from '@/state/store/appStore';
import {
  offlineSinceLabel,
  saveFailureMessage,
  saveFailureShortLabel,
  saveFailureSummary,
} from '@/state/store/saveFailureTexts';
import { useSaveError, useSaveStatusPart, useWatchedSaveStatus } from '@/state/store/storeHooks';
import { classNames } from '@/ui/classNames';
import { Badge } from '@/ui/controls/Badge';
import { Button } from '@/ui/controls/Button';
import { IconButton } from '@/ui/controls/IconButton';
import { Icon } from '@/ui/icons/Icon';
import { useWideLayout } from '@/ui/layout/useWideLayout';
import { type IndicatedStatus, SaveIndicator } from '@/ui/notices/SaveIndicator';
import './SaveStatusPlaque.css';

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
  const error = useSaveError();
  const summary = saveFailureSummary(error);
  // A failure may last for hours, and it takes room: it can be folded until a save has succeeded.
  const [foldedAt, setFoldedAt] = useState<number | null>(null);
  const folded = foldedAt === failedAt;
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
      {failedAt !== null && folded && (
        <button
          ref={bar}
          type="button"
          className="save-plaque__note"
          aria-expanded={false}
          onClick={() => setFoldedAt(null)}
        >
          <Badge variant="danger">{saveFailureShortLabel(error)}</Badge>
        </button>
      )}
      {failedAt !== null && !folded && (
        <div ref={bar} className="save-failure" role="alert" data-testid="save-failure">
          <div className="save-failure__head">
            <Badge variant="danger">{compact ? saveFailureShortLabel(error) : saveFailureMessage(error)}</Badge>
            <Button variant="ghost" size="sm" onClick={saveStatus.get().retry}>
              Повторить
            </Button>
            {compact && (
              <IconButton aria-label="Свернуть" aria-expanded onClick={() => setFoldedAt(failedAt)}>
                <Icon name="close" size={16} />
              </IconButton>
            )}
          </div>
          {error?.record && (
            <p className="small" data-testid="save-error-record">
              Сервер не принял: {error.record}
            </p>
          )}
          {summary && (
            <p className="save-failure__summary muted" data-testid="save-error-summary">
              {summary}
            </p>
          )}
        </div>
      )}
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
