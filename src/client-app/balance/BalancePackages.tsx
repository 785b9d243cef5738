/*
 * Lists a client's packages on the balance screen: his own that count, then the shared ones, then
 * a folded list of past ones. `packagesToCount` splits the open packages, and those it leaves out
 * join the finished ones, so none of his own disappears between the two lists. The cards share one
 * layout and differ in their heading, badge and note. The functions at the end turn a package's
 * status and end date into the words for its term or its ending.
 */
import { useState } from 'react';
import { progressPercent } from '@/core/arithmetic';
import { formatPastDate } from '@/core/dates/dateTexts';
import { toLocalDateFromIso } from '@/core/dates/localDate';
import { formatDecimalComma } from '@/core/text/numbers';
import type { LinkedBundle } from '@/model/client-app/clientBundle';
import { REFUNDED_PACKAGE, sharedPackageLabel } from '@/model/client-app/homeSummary';
import { isRefunded } from '@/model/money/balance/contractCost';
import { isClosedContract } from '@/model/money/contracts/contractIndex';
import { clientFinishedPackages, clientOpenPackages, type PackageView } from '@/model/money/packages/packageLists';
import { formatUsedOfTotal, PAUSED_TERM, termOverText } from '@/model/money/packages/packageTexts';
import { packagesToCount } from '@/model/money/packages/sessionsLeft';
import { type SharedPackageView, sharedPackagesView } from '@/model/money/sharing/sharedPackages';
import type { Contract, ContractStatus } from '@/model/records/contract';
import type { LocalDate } from '@/model/records/values';
import { Badge } from '@/ui/controls/Badge';
import { Card } from '@/ui/controls/Card';
import { ListRow, RowChevron, RowText } from '@/ui/controls/ListRow';
import { ProgressBar } from '@/ui/controls/ProgressBar';
import './BalancePackages.css';

/**
 * A status without an entry gives undefined, and the card then has no badge.
 */
const STATUS_BADGES: Readonly<Partial<Record<ContractStatus, string>>> = {
  paused: 'На паузе',
  pending: 'Ещё не начат',
};

/** His own packages, those that he shares, and his own that are over, whether or not the coach has closed them. */
export function BalancePackages({ data, today }: { readonly data: LinkedBundle; readonly today: LocalDate }) {
  // Every open package of his own, including those that `packagesToCount` is about to leave out.
  const held = clientOpenPackages(data.client.id, data.contracts, today);
  const open = packagesToCount(held);
  // `includes` compares by reference, so this works only while `packagesToCount` returns the very
  // view objects it was given. Copies would put each open package among the past ones as well.
  const past = [...held.filter((it) => !open.includes(it)), ...clientFinishedPackages(data.client.id, data.contracts)];
  const shared = packagesToCount(sharedPackagesView(data.pairPackages));
  // Exactly one card is prominent if there is any: the first of his own or, when he has none, the
  // first shared one. With two of his own the first shared card gets 2 + 0, which is not 0. A
  // refund outranks the status in the badge of an own package.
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
      {shared.map((view, index) => (
        <BalancePackageCard
          key={view.pkg.contractId}
          label={sharedPackageLabel(view.pkg)}
          badge={STATUS_BADGES[view.pkg.status]}
          left={view.sessionsLeft}
          total={view.sessionsTotal}
          note={sharedNote(view, today)}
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
      {past.length > 0 && <PastPackages packages={past} today={today} />}
    </>
  );
}

interface BalancePackageCardProps {
  /** A package of his own has its name; a shared one a `label`. */
  readonly title?: string;
  /**
   * Read only when `title` is missing; without either, the card falls back to a general heading.
   */
  readonly label?: string;
  readonly badge?: string | undefined;
  readonly left: number;
  /**
   * Zero or less hides both the "из" part and the progress bar, as there is nothing to measure
   * against.
   */
  readonly total: number;
  readonly note: string;
  readonly prominent: boolean;
  readonly testId: string;
}

/**
 * `title` also decides the wording below it: with a title the line ends in "осталось", without one
 * the heading has to say what the number means. The bar fills with what is used: 4 left of 10 is
 * passed on as 6 of 10.
 */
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

/**
 * Starts folded and renders the rows only while open; the heading carries the count, so the client
 * sees how many there are without opening it.
 */
function PastPackages({ packages, today }: { readonly packages: readonly PackageView[]; readonly today: LocalDate }) {
  const [open, setOpen] = useState(false);
  return (
    <Card variant="flat-list" data-testid="client-balance-past-packages">
      <ListRow aria-expanded={open} trailing={<RowChevron open={open} />} onClick={() => setOpen(!open)}>
        <b>Прошлые пакеты · {packages.length}</b>
      </ListRow>
      {open &&
        packages.map(({ contract, variantName }) => {
          const { id, sessionsTotal, sessionsLeft } = contract;
          // Sessions beyond the package leave a negative remainder, which is treated as zero here.
          // With 10 in total, 3 left gives 7 held, and -2 left gives 10 and not 12.
          const held = sessionsTotal - Math.max(0, sessionsLeft);
          return (
            <ListRow key={id} trailing={`проведено ${formatUsedOfTotal(held, sessionsTotal)}`}>
              <RowText title={variantName} note={endText(contract, today)} />
            </ListRow>
          );
        })}
    </Card>
  );
}

/** Of a package that is used up and still open nobody has said when it ended. */
function endText(contract: Contract, today: LocalDate): string {
  if (!isClosedContract(contract)) return 'Закончился';
  const { status, completedAt, cancelledAt, createdAt } = contract;
  // The first date present wins: completion, then cancellation, then creation, so a closed package
  // that records no ending still gets a date.
  const ended = formatPastDate(toLocalDateFromIso(completedAt ?? cancelledAt ?? createdAt), today);
  return `${status === 'cancelled' ? 'Отменён' : 'Закончился'} ${ended}`;
}

/**
 * Gives the name alone when there is no end date or the package is paused; the pause is already in
 * the badge.
 */
function sharedNote({ pkg, variantName, sessionsLeft, endDate }: SharedPackageView, today: LocalDate): string {
  if (!endDate || pkg.status === 'paused') return variantName;
  // The end date itself still belongs to the term: a package that ends today is valid, and one
  // that ended yesterday is over.
  const isOver = endDate < today;
  const term = isOver ? termOverText(endDate, sessionsLeft, today) : `действует до ${formatPastDate(endDate, today)}`;
  return `${variantName} · ${term}`;
}

/**
 * The order of the checks matters. A package not started yet often has no end date, and asking
 * about the date first would call it unlimited. A paused one must be caught before the comparison
 * with today, or it could be shown as expired.
 */
function termText({ contract, endDate, sessionsLeft }: PackageView, today: LocalDate): string {
  if (contract.status === 'pending') return 'Срок пойдёт с первой тренировки';
  if (!endDate) return 'Без срока';
  if (contract.status === 'paused') return PAUSED_TERM;
  return endDate < today
    ? `Срок ${termOverText(endDate, sessionsLeft, today)}`
    : `Действует до ${formatPastDate(endDate, today)}`;
}
