import { useState } from 'react';
import { formatDayMonth } from '@/core/dates/dateTexts';
import { useToday } from '@/core/dates/useClock';
import { type AccountMove, filterLedgerMoves } from '@/model/money/balance/accountMoves';
import type { Contract } from '@/model/records/contract';
import { SERVICE_SESSION_TYPES } from '@/model/records/service';
import { SESSION_TYPE_LABELS } from '@/model/sessions/sessionTypeLabels';
import { periodRangeOf } from '@/model/statistics/periods';
import { Button } from '@/ui/controls/Button';
import { BottomSheet } from '@/ui/dialogs/BottomSheet';
import { FormField } from '@/ui/forms/FormField';
import { Select } from '@/ui/forms/Select';
import { TextInput } from '@/ui/forms/TextInput';
import { GrowingList } from '@/ui/layout/GrowingList';
import { AccountMoveRow, type PaymentActions } from './AccountMoveRow';
import './AccountMovesSheet.css';

const NO_FILTERS = { period: 'all', from: '', to: '', contractId: '', sessionType: '' };

type Filters = typeof NO_FILTERS;

interface AccountMovesSheetProps {
  readonly open: boolean;
  readonly moves: readonly AccountMove[];
  /** All of the client's. */
  readonly contracts: readonly Contract[];
  readonly actions: PaymentActions | undefined;
  readonly onClose: () => void;
}

/** Every payment, package and charge of a client. The filters are kept from one opening to the next. */
export function AccountMovesSheet({ open, onClose, ...list }: AccountMovesSheetProps) {
  const [filters, setFilters] = useState(NO_FILTERS);
  return (
    <BottomSheet open={open} title="Движения по счёту" onClose={onClose}>
      <Moves {...list} filters={filters} onFilter={setFilters} />
    </BottomSheet>
  );
}

interface MovesProps extends Omit<AccountMovesSheetProps, 'open' | 'onClose'> {
  readonly filters: Filters;
  readonly onFilter: (filters: Filters) => void;
}

function Moves({ moves, contracts, actions, filters, onFilter }: MovesProps) {
  const { period, contractId } = filters;
  const month = periodRangeOf('month', useToday());
  const { from, to } =
    period === 'custom' ? filters : period === 'month' ? { from: month.start, to: month.end } : NO_FILTERS;
  const isBackwards = from !== '' && to !== '' && from > to;
  const sessionType = SERVICE_SESSION_TYPES.find((type) => type === filters.sessionType);
  const rows = isBackwards ? [] : filterLedgerMoves(moves, { from, to, contractId, sessionType });
  const movedIds = new Set(moves.map((move) => move.contractId));
  const field = (name: keyof Filters) => ({
    value: filters[name],
    onChange: ({ target }: { target: { value: string } }) => onFilter({ ...filters, [name]: target.value }),
  });

  return (
    <div className="account-moves stack">
      <div className="stack stack--tight" data-testid="account-move-filters">
        <div className="form-row">
          <FormField label="Период">
            <Select fullWidth data-testid="account-move-period" {...field('period')}>
              <option value="all">Всё время</option>
              <option value="month">Этот месяц</option>
              <option value="custom">Выбрать даты</option>
            </Select>
          </FormField>
          <FormField label="Тип тренировок">
            <Select fullWidth data-testid="account-move-type" {...field('sessionType')}>
              <option value="">Все типы</option>
              {SERVICE_SESSION_TYPES.map((type) => (
                <option key={type} value={type}>
                  {SESSION_TYPE_LABELS[type]}
                </option>
              ))}
            </Select>
          </FormField>
        </div>
        {period === 'custom' && (
          <div className="form-row">
            <FormField label="С даты">
              <TextInput type="date" data-testid="account-move-from" {...field('from')} />
            </FormField>
            <FormField
              label="По дату"
              error={isBackwards ? 'Конец периода раньше начала. Измените одну из дат.' : null}
            >
              <TextInput type="date" data-testid="account-move-to" {...field('to')} />
            </FormField>
          </div>
        )}
        <FormField label="Блок">
          <Select fullWidth data-testid="account-move-block" {...field('contractId')}>
            <option value="">Все блоки</option>
            {contracts
              .filter(({ id }) => movedIds.has(id))
              .map(({ id, variantName, activatedAt, createdAt }) => (
                <option key={id} value={id}>
                  {`${variantName} · ${formatDayMonth((activatedAt ?? createdAt).slice(0, 10))}`}
                </option>
              ))}
          </Select>
        </FormField>
        {(contractId || sessionType) && (
          <p className="small muted">Общие оплаты без блока видны при выборе «Все блоки» и «Все типы».</p>
        )}
        {(period !== 'all' || contractId || sessionType) && (
          <Button variant="ghost" size="sm" onClick={() => onFilter(NO_FILTERS)}>
            Сбросить фильтры
          </Button>
        )}
      </div>
      <div data-testid="client-account-moves">
        {rows.length === 0 && !isBackwards && (
          <p className="muted" role="status">
            По выбранным фильтрам движений нет. Сбросьте фильтры или измените период.
          </p>
        )}
        <GrowingList items={rows}>
          {(move) => <AccountMoveRow key={move.id} move={move} actions={actions} />}
        </GrowingList>
      </div>
    </div>
  );
}
