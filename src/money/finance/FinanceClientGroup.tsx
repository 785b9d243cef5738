/*
 * Shows one titled group of clients as tappable rows, each with its package, payment note and debt
 * or prepayment badge. The rows come in ready from the finance overview; this component only
 * formats them and sends a tap to the coach navigation by client id.
 */
import { formatRubleAmount } from '@/model/money/amounts';
import type { FinanceClientRow } from '@/model/money/finance/financeOverview';
import { Clauses } from '@/money/figures/Figures';
import { Badge } from '@/ui/controls/Badge';
import { ListRow, RowChevron, RowText } from '@/ui/controls/ListRow';
import { GrowingList } from '@/ui/layout/GrowingList';
import { SectionCard } from '@/ui/layout/SectionCard';
import { useCoachNavigation } from '@/ui/navigation/coachNavigation';
import './FinanceClientGroup.css';

interface FinanceClientGroupProps {
  readonly title: string;
  readonly testId: string;
  /**
   * The count in the card's header is the length of this whole list, however many rows GrowingList
   * has on screen.
   */
  readonly rows: readonly FinanceClientRow[];
  /**
   * Left out of the card when undefined or empty.
   */
  readonly hint?: string | undefined;
}

/** Absent without rows. */
export function FinanceClientGroup({ title, testId, rows, hint }: FinanceClientGroupProps) {
  // Runs before the early return below, so the hook order stays the same when the rows empty or
  // fill between renders.
  const { onNavigateToClient } = useCoachNavigation();
  if (rows.length === 0) return null;
  return (
    <SectionCard title={title} count={rows.length} testId={testId}>
      {hint && <p className="small muted">{hint}</p>}
      <GrowingList items={rows} step={12}>
        {({ client, packageLabel, paidLabel, debtAmount, prepaidAmount }) => (
          <ListRow
            key={client.id}
            trailing={<RowChevron />}
            data-testid={`finance-row-${client.id}`}
            onClick={() => onNavigateToClient(client.id)}
          >
            <span className="finance-client__head">
              <RowText title={client.name} />
              {debtAmount > 0 && <Badge variant="danger">Долг {formatRubleAmount(debtAmount)}</Badge>}
              {prepaidAmount > 0 && <Badge variant="success">Предоплата {formatRubleAmount(prepaidAmount)}</Badge>}
            </span>
            <span className="small muted">
              <Clauses text={packageLabel} />
            </span>
            {paidLabel && <span className="small muted">{paidLabel}</span>}
          </ListRow>
        )}
      </GrowingList>
    </SectionCard>
  );
}
