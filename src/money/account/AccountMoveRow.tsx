/*
 * Draws one move of a client's account as a list row: icon, title, date, the package behind a
 * session, and the change in sessions and money. The small functions below derive icon, colours
 * and figures from the move alone. The row changes nothing itself; its buttons pass the payment's
 * id to the actions it was given.
 */
import { formatPastDate } from '@/core/dates/dateTexts';
import { formatDecimalComma } from '@/core/text/numbers';
import { formatRublesAbs, formatSignedRubles } from '@/model/money/amounts';
import type { AccountMove, PackageMarker } from '@/model/money/balance/accountMoves';
import type { LocalDate } from '@/model/records/values';
import { Amount, Change } from '@/money/figures/Figures';
import { Badge } from '@/ui/controls/Badge';
import { Button } from '@/ui/controls/Button';
import { ListRow, RowText } from '@/ui/controls/ListRow';
import type { IconName } from '@/ui/icons/iconSet';
import { ProfileRowIcon, type RowIconTone } from '@/ui/layout/ProfileRowIcon';
import './AccountMovesSheet.css';

/**
 * The order matters: a package's tone number is an index into this list.
 */
const PACKAGE_TONE_VARIANTS = ['info', 'warning', 'success'] as const;

/**
 * Typed over every kind of move, so a new kind does not compile until it has an icon.
 */
const MOVE_ICONS: Readonly<Record<AccountMove['kind'], IconName>> = {
  session: 'exercises',
  package: 'package',
  payment: 'wallet',
  refund: 'refund',
  forgiven: 'check',
  program: 'programs',
};

export interface PaymentActions {
  readonly onEdit: (paymentId: string) => void;
  readonly onDelete: (paymentId: string) => void;
}

interface AccountMoveRowProps {
  readonly move: AccountMove;
  readonly today: LocalDate;
  readonly actions: PaymentActions | undefined;
}

export function AccountMoveRow({ move, today, actions }: AccountMoveRowProps) {
  // Buttons need both `actions` and a paymentId, so a move without a payment has none. A forgiven
  // debt can be deleted but not edited.
  const { title, date, kind, pkg, paymentId } = move;
  return (
    <ListRow
      data-testid="client-account-move"
      leading={<ProfileRowIcon name={timelineEntryIcon(move)} tone={timelineEntryVariant(move)} size={16} />}
      trailing={<Numbers move={move} />}
    >
      <RowText title={title} />
      <span className="ledger-move__when small muted">
        {date ? formatPastDate(date, today) : '—'}
        {kind === 'session' && pkg && (
          <Badge size="sm" variant={packageVariant(pkg)} testId="client-account-move-source">
            <span className="truncate">{pkg.name}</span>
            {pkg.used !== undefined && <b>{`${formatDecimalComma(pkg.used)}/${formatDecimalComma(pkg.total ?? 0)}`}</b>}
          </Badge>
        )}
      </span>
      {actions && paymentId && (
        <span className="ledger-move__actions row">
          {kind !== 'forgiven' && (
            <Button variant="ghost" size="sm" onClick={() => actions.onEdit(paymentId)}>
              Изменить
            </Button>
          )}
          <Button variant="ghost" size="sm" onClick={() => actions.onDelete(paymentId)}>
            Удалить
          </Button>
        </span>
      )}
    </ListRow>
  );
}

/**
 * Undefined hides a figure, while zero is still drawn. The minus is written by hand before the
 * absolute value, so -1.5 sessions show one sign and not two. Forgiven money has neither sign nor
 * tone.
 */
function Numbers({ move: { sessions, money, kind } }: { readonly move: AccountMove }) {
  return (
    <span className="ledger-move__numbers">
      {sessions !== undefined && (
        <Change tone={sessions > 0 ? 'good' : 'neutral'}>
          {`${sessions < 0 ? '−' : '+'}${formatDecimalComma(Math.abs(sessions))} зан.`}
        </Change>
      )}
      {money !== undefined &&
        (kind === 'forgiven' ? (
          <span data-testid="client-account-move-forgiven">{formatRublesAbs(money)}</span>
        ) : (
          <Amount tone={money > 0 ? 'good' : 'neutral'}>{formatSignedRubles(money)}</Amount>
        ))}
    </span>
  );
}

function timelineEntryIcon({ kind, absence }: AccountMove): IconName {
  // An absence overrides the icon of its kind.
  return absence ? 'userX' : MOVE_ICONS[kind];
}

function timelineEntryVariant({ kind, pkg }: AccountMove): RowIconTone {
  // The package is asked first, so a refund tied to one takes the package's colour and not
  // 'danger'.
  if (pkg) return packageVariant(pkg);
  if (kind === 'refund') return 'danger';
  return kind === 'payment' ? 'primary' : 'neutral';
}

function packageVariant({ tone }: PackageMarker) {
  // Tones wrap around: 0, 1 and 2 give info, warning and success, and 3 gives info again. A
  // negative tone such as -1 leaves the remainder -1, finds no entry and falls back to 'info'.
  return PACKAGE_TONE_VARIANTS[tone % PACKAGE_TONE_VARIANTS.length] ?? 'info';
}
