/*
 * Shows a failed save in one of two forms: folded, a button with a short label, or open, an alert
 * with a retry button and whatever details the error offers. The caller keeps the folded state; a
 * tap here only reports the wanted one through onFold.
 */
import type { RefCallback } from 'react';
import { saveFailureMessage, saveFailureShortLabel, saveFailureSummary } from '@/state/store/saveFailureTexts';
import { useSaveError, useWatchedSaveStatus } from '@/state/store/storeHooks';
import { Badge } from '@/ui/controls/Badge';
import { Button } from '@/ui/controls/Button';
import { IconButton } from '@/ui/controls/IconButton';
import { Icon } from '@/ui/icons/Icon';
import './SaveStatusPlaque.css';

interface SaveFailureProps {
  readonly compact: boolean;
  /**
   * Goes to the root element of whichever form is drawn. Folding swaps a div for a button, so
   * React detaches the ref from the old element and calls it with the new one.
   */
  readonly bar: RefCallback<HTMLElement> | undefined;
  readonly folded: boolean;
  readonly onFold: (folded: boolean) => void;
}

/** Why the last save failed. */
export function SaveFailure({ compact, bar, folded, onFold }: SaveFailureProps) {
  const { get } = useWatchedSaveStatus();
  const error = useSaveError();
  const summary = saveFailureSummary(error);
  if (folded) {
    return (
      <button ref={bar} type="button" className="save-plaque__note" aria-expanded={false} onClick={() => onFold(false)}>
        <Badge variant="danger">{saveFailureShortLabel(error)}</Badge>
      </button>
    );
  }
  // Only the compact form offers a way to fold, and it makes do with the short label; the full
  // form spells out the message. The refused record and the summary appear only when the error
  // provides them.
  return (
    <div ref={bar} className="save-failure" role="alert" data-testid="save-failure">
      <div className="save-failure__head">
        <Badge variant="danger">{compact ? saveFailureShortLabel(error) : saveFailureMessage(error)}</Badge>
        <Button variant="ghost" size="sm" onClick={get().retry}>
          Повторить
        </Button>
        {compact && (
          <IconButton aria-label="Свернуть" aria-expanded onClick={() => onFold(true)}>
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
  );
}
