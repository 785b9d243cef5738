/*
 * Shows a client the movements on his account in a bottom sheet, behind one row on the balance
 * screen. The moves are built from the bundle, narrowed by the filters and the period, and cut to
 * the number shown so far. The filters and that number are separate state, tied by one rule: new
 * filters start the list again from its first page. Package labels come from one function for both
 * the filter and the rows, so a client can match them.
 */
import { useMemo, useState } from 'react';
import { formatPastDate } from '@/core/dates/dateTexts';
import { useToday } from '@/core/dates/useClock';
import type { LinkedBundle } from '@/model/client-app/clientBundle';
import {
  buildClientMoves,
  type ClientMove,
  filterAccountMoves,
  type MovePackage,
} from '@/model/client-app/clientMoves';
import type { ServiceSessionType } from '@/model/records/service';
import type { LocalDate } from '@/model/records/values';
import { SESSION_TYPE_LABELS } from '@/model/sessions/sessionTypeLabels';
import {
  isPeriodBackwards,
  MoveFilters,
  type MoveFilterValues,
  movePeriodOf,
  NO_MOVE_FILTERS,
} from '@/money/account/MoveFilters';
import { Amount } from '@/money/figures/Figures';
import { Badge, type BadgeVariant } from '@/ui/controls/Badge';
import { Button } from '@/ui/controls/Button';
import { Card } from '@/ui/controls/Card';
import { BottomSheet } from '@/ui/dialogs/BottomSheet';
import { LinkRow } from '@/ui/layout/LinkRow';
import './AccountMoves.css';

/**
 * Serves as both the first batch and the step of the button: with 45 matching moves the list grows
 * from 20 to 40 and then to 45, where the button goes.
 */
const ACCOUNT_MOVES_PAGE_SIZE = 20;
const NO_TYPE = 'Тип не указан';

const SESSION_TYPE_VARIANTS: Readonly<Record<ServiceSessionType, BadgeVariant>> = {
  personal: 'info',
  pair: 'warning',
  group: 'success',
  online: 'accent',
  consultation: 'neutral',
  other: 'neutral',
};

export function AccountMovesButton({ data }: { readonly data: LinkedBundle }) {
  const [open, setOpen] = useState(false);
  return (
    <>
      <Card variant="flat-list">
        <LinkRow
          icon="wallet"
          tone="primary"
          title="Движения по счёту"
          testId="client-moves-open"
          onClick={() => setOpen(true)}
        />
      </Card>
      <BottomSheet open={open} title="Движения по счёту" onClose={() => setOpen(false)}>
        <AccountMoves data={data} />
      </BottomSheet>
    </>
  );
}

function AccountMoves({ data }: { readonly data: LinkedBundle }) {
  const today = useToday();
  const [filters, setFilters] = useState(NO_MOVE_FILTERS);
  const [shownCount, setShownCount] = useState(ACCOUNT_MOVES_PAGE_SIZE);
  // Depends on the bundle alone, so changing a filter or showing more rows reuses the built list
  // and only the filtering runs again.
  const moves = useMemo(() => buildClientMoves(data), [data]);
  // The period is spread last, so its keys win over keys of the same name in the filters. It is
  // worked out from `today` on each render and so follows the change of day.
  const matching = filterAccountMoves(moves, { ...filters, ...movePeriodOf(filters, today) });
  // Built from all moves and not from the matching ones, or picking one package would drop the
  // others from the choice. Moves of the same package fall on one id, and moves without a package
  // add nothing.
  const packages = new Map(moves.flatMap(({ pkg }) => (pkg ? [[pkg.id, packageLabel(pkg, today)] as const] : [])));

  // Both states change together. Without the second, someone who had opened 60 rows would get 60
  // at once under the next filter too.
  function change(next: MoveFilterValues) {
    setFilters(next);
    setShownCount(ACCOUNT_MOVES_PAGE_SIZE);
  }

  // An empty list has two texts: one for an account with no moves at all, one for filters that
  // match none. A period whose ends are the wrong way round gets neither, since the filters are
  // not what emptied the list.
  return (
    <div className="client-moves stack">
      <MoveFilters
        filters={filters}
        packages={packages}
        unknownTypeLabel={NO_TYPE}
        narrowedNote="Общие оплаты и покупки программ без блока видны при выборе «Все блоки» и «Все типы»."
        testId="client-move-filters"
        onChange={change}
      />
      <div data-testid="client-moves">
        {matching.length === 0 && !isPeriodBackwards(filters) && (
          <p className="muted" role="status">
            {moves.length === 0
              ? 'Доступных движений пока нет. Если есть вопрос по счёту, уточните у тренера.'
              : 'По выбранным фильтрам движений нет. Сбросьте фильтры или измените период.'}
          </p>
        )}
        {matching.slice(0, shownCount).map((move) => (
          <MoveRow key={move.id} move={move} today={today} />
        ))}
      </div>
      {matching.length > shownCount && (
        <Button variant="secondary" onClick={() => setShownCount(shownCount + ACCOUNT_MOVES_PAGE_SIZE)}>
          Показать ещё
        </Button>
      )}
    </div>
  );
}

/**
 * A move without a package shows just its date. One whose package has no session type still gets a
 * badge, with the same "no type" words that the filter uses and no colour of its own.
 */
function MoveRow({ move, today }: { readonly move: ClientMove; readonly today: LocalDate }) {
  const { title, day, pkg, value, tone } = move;
  return (
    <div className="client-move" data-testid="client-move">
      <b>{title}</b>
      <Amount tone={tone === 'neutral' ? undefined : tone}>{value}</Amount>
      <p className="client-move__facts small muted">
        {formatPastDate(day, today)}
        {pkg && (
          <Badge size="sm" variant={pkg.sessionType && SESSION_TYPE_VARIANTS[pkg.sessionType]}>
            {pkg.sessionType ? SESSION_TYPE_LABELS[pkg.sessionType] : NO_TYPE}
          </Badge>
        )}
        {pkg && <span className="client-move__package">{packageLabel(pkg, today)}</span>}
      </p>
    </div>
  );
}

/**
 * An empty name counts as missing, because `||` is used. A package without a date is its name
 * alone, with no dot trailing after it.
 */
function packageLabel({ name, date }: MovePackage, today: LocalDate): string {
  return `${name || 'Блок без названия'}${date ? ` · ${formatPastDate(date, today)}` : ''}`;
}
