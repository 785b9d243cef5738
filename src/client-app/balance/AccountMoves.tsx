import { useMemo, useState } from 'react';
import { formatDayMonth } from '@/core/dates/dateTexts';
import { useToday } from '@/core/dates/useClock';
import { monthEndOf, monthStartOf } from '@/core/dates/weeksAndMonths';
import { sameValue } from '@/core/fields';
import type { LinkedBundle } from '@/model/client-app/clientBundle';
import {
  buildClientMoves,
  type ClientMove,
  filterAccountMoves,
  type MoveFilter,
  type MovePackage,
} from '@/model/client-app/clientMoves';
import { SERVICE_SESSION_TYPES, type ServiceSessionType } from '@/model/records/service';
import type { LocalDate } from '@/model/records/values';
import { SESSION_TYPE_LABELS } from '@/model/sessions/sessionTypeLabels';
import { Amount } from '@/money/figures/Figures';
import { Badge, type BadgeVariant } from '@/ui/controls/Badge';
import { Button } from '@/ui/controls/Button';
import { Card } from '@/ui/controls/Card';
import { BottomSheet } from '@/ui/dialogs/BottomSheet';
import { FormField } from '@/ui/forms/FormField';
import { Select } from '@/ui/forms/Select';
import { TextInput } from '@/ui/forms/TextInput';
import { LinkRow } from '@/ui/layout/LinkRow';
import './AccountMoves.css';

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

/** The dates count only for the period `custom`. */
type Filters = MoveFilter & { readonly period: string };

const NO_FILTERS: Filters = { period: 'all', from: '', to: '', contractId: '', sessionType: '' };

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
  const [filters, setFilters] = useState(NO_FILTERS);
  const [shownCount, setShownCount] = useState(ACCOUNT_MOVES_PAGE_SIZE);
  const moves = useMemo(() => buildClientMoves(data), [data]);
  const { from, to } = boundsOf(filters, today);
  const wrongOrder = to !== '' && from > to;
  const matching = filterAccountMoves(moves, { ...filters, from, to });

  function change(next: Partial<Filters>) {
    setFilters({ ...filters, ...next });
    setShownCount(ACCOUNT_MOVES_PAGE_SIZE);
  }

  return (
    <div className="account-moves stack">
      <MoveFilters filters={filters} moves={moves} wrongOrder={wrongOrder} onChange={change} />
      <div data-testid="client-moves">
        {matching.length === 0 && !wrongOrder && (
          <p className="muted" role="status">
            {moves.length === 0
              ? 'Доступных движений пока нет. Если есть вопрос по счёту, уточните у тренера.'
              : 'По выбранным фильтрам движений нет. Сбросьте фильтры или измените период.'}
          </p>
        )}
        {matching.slice(0, shownCount).map((move) => (
          <MoveRow key={move.id} move={move} />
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

interface MoveFiltersProps {
  readonly filters: Filters;
  readonly moves: readonly ClientMove[];
  readonly wrongOrder: boolean;
  readonly onChange: (change: Partial<Filters>) => void;
}

function MoveFilters({ filters, moves, wrongOrder, onChange }: MoveFiltersProps) {
  const packages = new Map(moves.flatMap(({ pkg }) => (pkg ? [[pkg.id, packageLabel(pkg)] as const] : [])));
  const field = (name: keyof Filters) => ({
    value: filters[name],
    onChange: (event: { target: { value: string } }) => onChange({ [name]: event.target.value }),
  });
  return (
    <div className="stack" data-testid="client-move-filters">
      <div className="form-row">
        <FormField label="Период">
          <Select {...field('period')}>
            <option value="all">Всё время</option>
            <option value="month">Этот месяц</option>
            <option value="custom">Выбрать даты</option>
          </Select>
        </FormField>
        <FormField label="Тип тренировок">
          <Select {...field('sessionType')}>
            <option value="">Все типы</option>
            {SERVICE_SESSION_TYPES.map((type) => (
              <option key={type} value={type}>
                {SESSION_TYPE_LABELS[type]}
              </option>
            ))}
            <option value="unknown">{NO_TYPE}</option>
          </Select>
        </FormField>
      </div>
      {filters.period === 'custom' && (
        <div className="form-row">
          <FormField label="С даты">
            <TextInput type="date" {...field('from')} />
          </FormField>
          <FormField label="По дату" error={wrongOrder ? 'Конец периода раньше начала. Измените одну из дат.' : null}>
            <TextInput type="date" {...field('to')} />
          </FormField>
        </div>
      )}
      <FormField label="Блок">
        <Select {...field('contractId')}>
          <option value="">Все блоки</option>
          {[...packages].map(([id, label]) => (
            <option key={id} value={id}>
              {label}
            </option>
          ))}
        </Select>
      </FormField>
      {(filters.contractId || filters.sessionType) && (
        <p className="small muted">
          Общие оплаты и покупки программ без блока видны при выборе «Все блоки» и «Все типы».
        </p>
      )}
      {!sameValue(filters, NO_FILTERS) && (
        <Button variant="ghost" size="sm" onClick={() => onChange(NO_FILTERS)}>
          Сбросить фильтры
        </Button>
      )}
    </div>
  );
}

function MoveRow({ move: { title, day, pkg, value, tone } }: { readonly move: ClientMove }) {
  return (
    <div className="account-move" data-testid="client-move">
      <b>{title}</b>
      <Amount tone={tone === 'neutral' ? undefined : tone}>{value}</Amount>
      <p className="account-move__facts small muted">
        {formatDayMonth(day)}
        {pkg && (
          <Badge size="sm" variant={pkg.sessionType && SESSION_TYPE_VARIANTS[pkg.sessionType]}>
            {pkg.sessionType ? SESSION_TYPE_LABELS[pkg.sessionType] : NO_TYPE}
          </Badge>
        )}
        {pkg && <span className="account-move__package">{packageLabel(pkg)}</span>}
      </p>
    </div>
  );
}

function boundsOf({ period, from, to }: Filters, today: LocalDate): Pick<MoveFilter, 'from' | 'to'> {
  if (period === 'month') return { from: monthStartOf(today), to: monthEndOf(today) };
  return period === 'custom' ? { from, to } : NO_FILTERS;
}

function packageLabel({ name, date }: MovePackage): string {
  return `${name || 'Блок без названия'}${date ? ` · ${formatDayMonth(date)}` : ''}`;
}
