import type { ReactNode } from 'react';
import { Well } from '@/money/figures/Figures';
import { Button } from '@/ui/controls/Button';
import './DecisionRow.css';

interface DecisionRowProps {
  /** Begins the test ids of the row and its buttons. */
  readonly name: 'payment-claim' | 'package-purchase';
  readonly busy: boolean;
  /** A quiet line below the first. */
  readonly note?: string | null | undefined;
  /** What the coach should know before he confirms it. */
  readonly warning?: string | undefined;
  /** Why it may not be confirmed yet. */
  readonly blocker?: string | null | undefined;
  /** A small button at the end of the first line. */
  readonly extra?: ReactNode;
  readonly onConfirm: () => void;
  readonly onReject: () => void;
  readonly children: ReactNode;
}

/** Something that a client has sent, with the coach's two answers. */
export function DecisionRow({
  name,
  busy,
  note,
  warning,
  blocker,
  extra,
  onConfirm,
  onReject,
  children,
}: DecisionRowProps) {
  return (
    <li data-testid={`${name}-row`}>
      <Well>
        <div className="row">
          <p className="grow">{children}</p>
          {extra}
        </div>
        {note && <p className="small muted">{note}</p>}
        {warning && <p className="decision-row__warning small">{warning}</p>}
        {blocker && (
          <p className="decision-row__warning small" data-testid={`${name}-blocked`}>
            {blocker}
          </p>
        )}
        <div className="decision-row__answers">
          <Button size="sm" disabled={busy || !!blocker} data-testid={`${name}-confirm`} onClick={() => onConfirm()}>
            Подтвердить
          </Button>
          <Button size="sm" variant="ghost" disabled={busy} data-testid={`${name}-reject`} onClick={() => onReject()}>
            Отклонить
          </Button>
        </div>
      </Well>
    </li>
  );
}
