import { useState } from 'react';
import { progressPercent } from '@/core/arithmetic';
import { formatPastDate } from '@/core/dates/dateTexts';
import { toLocalDateFromIso } from '@/core/dates/localDate';
import { formatDecimalComma } from '@/core/text/numbers';
import type { LinkedBundle } from '@/model/client-app/clientBundle';
import { REFUNDED_PACKAGE, sharedPackageLabel } from '@/model/client-app/homeSummary';
import { isRefunded } from '@/model/money/balance/contractCost';
import { clientFinishedPackages, clientOpenPackages, type PackageView } from '@/model/money/packages/packageLists';
import { formatUsedOfTotal, PAUSED_TERM } from '@/model/money/packages/packageTexts';
import { sharedPackagesView } from '@/model/money/sharing/sharedPackages';
import type { ContractStatus } from '@/model/records/contract';
import type { LocalDate } from '@/model/records/values';
import { Badge } from '@/ui/controls/Badge';
import { Card } from '@/ui/controls/Card';
import { ListRow, RowChevron, RowText } from '@/ui/controls/ListRow';
import { ProgressBar } from '@/ui/controls/ProgressBar';
import './BalancePackages.css';

const STATUS_BADGES: Readonly<Partial<Record<ContractStatus, string>>> = {
  paused: 'На паузе',
  pending: 'Ещё не начат',
};

/** His own packages, those that he shares, and those that are over. */
export function BalancePackages({ data, today }: { readonly data: LinkedBundle; readonly today: LocalDate }) {
  const open = clientOpenPackages(data.client.id, data.contracts, today);
  const finished = clientFinishedPackages(data.client.id, data.contracts);
  const shared = sharedPackagesView(data.pairPackages);
  return (
    <>
      {open.map((view, index) => (
        <BalancePackageCard
          key={view.contract.id}
          title={view.variantName}
          badge={isRefunded(view.contract, data.payments) ? REFUNDED_PACKAGE : STATUS_BADGES[view.contract.status]}
          left={view.sessionsLeft}
          total={view.contract.sessionsTotal}
          note={termText(view, today)}
          prominent={index === 0}
          testId="client-balance-package"
        />
      ))}
      {shared.map(({ pkg, variantName, sessionsLeft, sessionsTotal, endDate }, index) => (
        <BalancePackageCard
          key={pkg.contractId}
          label={sharedPackageLabel(pkg)}
          badge={STATUS_BADGES[pkg.status]}
          left={sessionsLeft}
          total={sessionsTotal}
          note={
            endDate && pkg.status !== 'paused'
              ? `${variantName} · ${endDate < today ? 'истёк' : 'действует до'} ${formatPastDate(endDate, today)}`
              : variantName
          }
          prominent={open.length + index === 0}
          testId="client-balance-pair-package"
        />
      ))}
      {open.length + shared.length === 0 && (
        <Card variant="section" data-testid="client-balance-no-package">
          <b>Пакет не оформлен</b>
          <p className="muted">Занятия пока считает тренер. Спросите его, если нужно понимать остаток.</p>
        </Card>
      )}
      {finished.length > 0 && <PastPackages packages={finished} today={today} />}
    </>
  );
}

interface BalancePackageCardProps {
  /** A package of his own has its name; a shared one a `label`. */
  readonly title?: string;
  readonly label?: string;
  readonly badge?: string | undefined;
  readonly left: number;
  readonly total: number;
  readonly note: string;
  readonly prominent: boolean;
  readonly testId: string;
}

function BalancePackageCard({ title, label, badge, left, total, note, prominent, testId }: BalancePackageCardProps) {
  return (
    <Card variant="section" className={prominent ? 'next-session--hero' : undefined} data-testid={testId}>
      <p className="row">
        {title ? <b className="grow">{title}</b> : <span className="muted">{label ?? 'Осталось занятий'}</span>}
        {badge && <Badge>{badge}</Badge>}
      </p>
      <p className="muted">
        <span className="balance-package__left">{formatDecimalComma(left)}</span>
        {total > 0 && ` из ${formatDecimalComma(total)}`}
        {title && ' осталось'}
      </p>
      {total > 0 && <ProgressBar percent={Math.round(progressPercent(total - left, total))} />}
      <p className="small muted">{note}</p>
    </Card>
  );
}

function PastPackages({ packages, today }: { readonly packages: readonly PackageView[]; readonly today: LocalDate }) {
  const [open, setOpen] = useState(false);
  return (
    <Card variant="flat-list" data-testid="client-balance-past-packages">
      <ListRow aria-expanded={open} trailing={<RowChevron open={open} />} onClick={() => setOpen(!open)}>
        <b>Прошлые пакеты · {packages.length}</b>
      </ListRow>
      {open &&
        packages.map(({ contract, variantName }) => {
          const { id, status, sessionsTotal, sessionsLeft, completedAt, cancelledAt, createdAt } = contract;
          const ended = formatPastDate(toLocalDateFromIso(completedAt ?? cancelledAt ?? createdAt), today);
          const held = sessionsTotal - Math.max(0, sessionsLeft);
          return (
            <ListRow key={id} trailing={`проведено ${formatUsedOfTotal(held, sessionsTotal)}`}>
              <RowText title={variantName} note={`${status === 'cancelled' ? 'Отменён' : 'Закончился'} ${ended}`} />
            </ListRow>
          );
        })}
    </Card>
  );
}

function termText({ contract, endDate }: PackageView, today: LocalDate): string {
  if (contract.status === 'pending') return 'Срок пойдёт с первой тренировки';
  if (!endDate) return 'Без срока';
  return contract.status === 'paused'
    ? PAUSED_TERM
    : `${endDate < today ? 'Истёк' : 'Действует до'} ${formatPastDate(endDate, today)}`;
}
