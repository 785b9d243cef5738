/*
 * Shows a client's account moves in a bottom sheet, narrowed by period, package and session type.
 * AccountMovesSheet holds the filter values, and Moves works out the visible rows from them on
 * each render. A choice in MoveFilters goes up through onFilter and comes back down as new props.
 */
import { useState } from 'react';
import { formatPastDate } from '@/core/dates/dateTexts';
import { useToday } from '@/core/dates/useClock';
import { type AccountMove, filterLedgerMoves } from '@/model/money/balance/accountMoves';
import { contractStartDate } from '@/model/money/contracts/contractIndex';
import type { Contract } from '@/model/records/contract';
import { SERVICE_SESSION_TYPES } from '@/model/records/service';
import { BottomSheet } from '@/ui/dialogs/BottomSheet';
import { GrowingList } from '@/ui/layout/GrowingList';
import { AccountMoveRow, type PaymentActions } from './AccountMoveRow';
import { isPeriodBackwards, MoveFilters, type MoveFilterValues, movePeriodOf, NO_MOVE_FILTERS } from './MoveFilters';
import './AccountMovesSheet.css';

interface AccountMovesSheetProps {
  readonly open: boolean;
  readonly moves: readonly AccountMove[];
  /** All of the client's. */
  readonly contracts: readonly Contract[];
  /**
   * Undefined leaves the rows without buttons.
   */
  readonly actions: PaymentActions | undefined;
  readonly onClose: () => void;
}

/** Every payment, package and charge of a client. The filters are kept from one opening to the next. */
export function AccountMovesSheet({ open, onClose, ...list }: AccountMovesSheetProps) {
  // Kept here and not in Moves, so the choice does not depend on whether the sheet keeps its
  // content mounted while closed.
  const [filters, setFilters] = useState(NO_MOVE_FILTERS);
  return (
    <BottomSheet open={open} title="Движения по счёту" onClose={onClose}>
      <Moves {...list} filters={filters} onFilter={setFilters} />
    </BottomSheet>
  );
}

interface MovesProps extends Omit<AccountMovesSheetProps, 'open' | 'onClose'> {
  readonly filters: MoveFilterValues;
  readonly onFilter: (filters: MoveFilterValues) => void;
}

function Moves({ moves, contracts, actions, filters, onFilter }: MovesProps) {
  const { contractId } = filters;
  const today = useToday();
  const { from, to } = movePeriodOf(filters, today);
  const isBackwards = isPeriodBackwards(filters);
  // Narrows the chosen value to a known session type; anything else becomes undefined.
  const sessionType = SERVICE_SESSION_TYPES.find((type) => type === filters.sessionType);
  // A period that ends before it starts gives no rows. The message about empty filters is held
  // back too, since its advice is meant for a valid period.
  const rows = isBackwards ? [] : filterLedgerMoves(moves, { from, to, contractId, sessionType });
  // Collected from all moves, not from the filtered rows, so choosing one package does not remove
  // the others from the choice. A package without a single move is not offered.
  const movedIds = new Set(moves.map((move) => move.contractId));
  const packages = contracts
    .filter(({ id }) => movedIds.has(id))
    .map((it) => [it.id, `${it.variantName} · ${formatPastDate(contractStartDate(it), today)}`] as const);

  return (
    <div className="ledger-moves stack">
      <MoveFilters
        filters={filters}
        packages={new Map(packages)}
        narrowedNote="Общие оплаты без блока видны при выборе «Все блоки» и «Все типы»."
        testId="account-move-filters"
        onChange={onFilter}
      />
      <div data-testid="client-account-moves">
        {rows.length === 0 && !isBackwards && (
          <p className="muted" role="status">
            По выбранным фильтрам движений нет. Сбросьте фильтры или измените период.
          </p>
        )}
        <GrowingList items={rows}>
          {(move) => <AccountMoveRow key={move.id} move={move} today={today} actions={actions} />}
        </GrowingList>
      </div>
    </div>
  );
}
