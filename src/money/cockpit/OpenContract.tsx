/*
 * Draws the card of a contract that is still in play and leads the coach to the steps that change
 * it. The store slices are read once at the top; price, debt and refund figures are derived from
 * them and passed down, so the parts of the card agree with each other. A contract awaiting
 * activation gets a short notice in place of the main figures. The menu, the adjust button and the
 * missing-price notice all end in one dialog state, so one action at a time is open.
 */
import { useState } from 'react';
import { progressPercent } from '@/core/arithmetic';
import { useToday } from '@/core/dates/useClock';
import { formatDecimalComma } from '@/core/text/numbers';
import { pickPluralRu } from '@/core/text/plural';
import { formatRubleAmount } from '@/model/money/amounts';
import { packageCost } from '@/model/money/balance/contractCost';
import { computeContractFinance } from '@/model/money/balance/contractFinance';
import { unpaidPriceOf } from '@/model/money/balance/unpaidPrice';
import { isRunningContract } from '@/model/money/contracts/contractIndex';
import type { LeaveBooks } from '@/model/money/packages/leaveExtensions';
import type { PackageView } from '@/model/money/packages/packageLists';
import {
  advanceReceivedText,
  CONTRACT_STATUS_BADGES,
  formatExpiryCountdown,
} from '@/model/money/packages/packageTexts';
import { pausedTermText } from '@/model/money/packages/pausedTerm';
import { refundOffer } from '@/model/money/payments/closingPayments';
import type { Money } from '@/model/records/values';
import { Amount, FactGrid } from '@/money/figures/Figures';
import { useAppSlices } from '@/state/store/storeHooks';
import { Badge } from '@/ui/controls/Badge';
import { Button } from '@/ui/controls/Button';
import { IconButton } from '@/ui/controls/IconButton';
import { phrase } from '@/ui/controls/Phrase';
import { ProgressBar } from '@/ui/controls/ProgressBar';
import { useRecordSheet } from '@/ui/dialogs/useRecordSheet';
import { Icon } from '@/ui/icons/Icon';
import { Callout } from '@/ui/notices/Callout';
import { ContractDialog } from './ContractDialog';
import { type ContractAction, ContractMenu } from './ContractMenu';
import { ContractFacts, ContractOverage, marksOf, wasPaidEarlier } from './contractParts';
import './ContractCard.css';

/**
 * The parts of the store that the calculations below read. A calculation that needs another part
 * must have it named here first. It stands outside the component so that the array is the same one
 * at each render, and as const keeps the literal names in the type.
 */
const SLICES = [
  'payments',
  'activeContracts',
  'contractEvents',
  'programPurchases',
  'serviceVariants',
  'regulation',
  'clientPolicyOverrides',
  'coachLeavePeriods',
] as const;

/** The cockpit: what is left of a package, what is owed for it, and all that the coach can do with it. */
export function OpenContract({ display }: { readonly display: PackageView }) {
  // The contract holds the stored fields, while the view around it also brings sessionsLeft,
  // daysLeft and expiring, which the main figures use.
  const { contract } = display;
  const books = useAppSlices(SLICES);
  // The menu has its own flag, apart from the dialog's state, because it is a step before an
  // action has been chosen.
  const [menuOpen, setMenuOpen] = useState(false);
  // Holds the chosen action. ContractDialog is keyed by dialog.key, so a new key makes React mount
  // it afresh and drop the state of the dialog before. It also receives show as its onChoose,
  // which lets one step ask for another.
  const dialog = useRecordSheet<ContractAction>();
  const finance = computeContractFinance(contract, books.payments);
  // Used twice: the menu offers a refund when both prepaid and received are above zero, and the
  // dialog gets the same offer. With 3000 prepaid but 0 received, as nothing came in from the
  // client, the row stays hidden. The offer's amount is a separate figure and can still be 0,
  // which RefundSheet handles.
  const refund = refundOffer(contract, books);
  const badge = CONTRACT_STATUS_BADGES[contract.status];
  // Switches the card's test mark as well as its content. The facts and the menu are shown in both
  // cases.
  const isPending = contract.status === 'pending';
  // When there is no text for the sum paid so far, the pending notice leaves the line about the
  // advance out.
  const advance = advanceReceivedText(finance.totalPaid);

  return (
    <div className="stack" {...marksOf(contract, isPending ? 'finance-pending-contract' : 'contract-card')}>
      <div className="contract-head">
        <div className="grow stack stack--tight">
          <h4 {...marksOf(contract, 'contract-variant-name')}>{phrase(contract.variantName)}</h4>
          <div className="row row--wrap">
            <Badge variant={badge.variant}>{badge.label}</Badge>
            {wasPaidEarlier(contract) && <Badge>Оплачен раньше</Badge>}
          </div>
        </div>
        <IconButton
          aria-label="Действия по договору"
          aria-haspopup="dialog"
          {...marksOf(contract, 'cockpit-menu-btn')}
          onClick={() => setMenuOpen(true)}
        >
          <Icon name="more" size={22} />
        </IconButton>
      </div>

      {isPending ? (
        <div data-testid="cockpit-pending">
          <p className="muted">Ожидает активации</p>
          {advance && <p {...marksOf(contract, 'finance-pending-advance')}>{advance}</p>}
        </div>
      ) : (
        <Hero
          display={display}
          books={books}
          hasPrice={finance.hasPrice}
          owed={unpaidPriceOf(contract, books)}
          givenBack={packageCost(contract, books) < contract.priceSnapshot}
        />
      )}
      {contract.status === 'active' && contract.sessionsTotal > 0 && (
        <Button
          variant="ghost"
          size="sm"
          className="contract-adjust"
          data-testid="contract-adjust-open"
          onClick={() => dialog.show('adjust')}
        >
          Поправить остаток
        </Button>
      )}
      {wasPaidEarlier(contract) && isRunningContract(contract) && (
        <Callout testId="contract-price-missing">
          <p>Цена не указана — тренировки по пакету не идут в «Заработано».</p>
          <Button variant="link" data-testid="contract-price-open" onClick={() => dialog.show('price')}>
            Указать цену
          </Button>
        </Callout>
      )}
      <div {...marksOf(contract, 'finance-section')}>
        <FactGrid>
          <ContractFacts contract={contract} />
        </FactGrid>
      </div>

      <ContractMenu
        open={menuOpen}
        contract={contract}
        refundable={refund.prepaid > 0 && refund.received > 0}
        onClose={() => setMenuOpen(false)}
        onChoose={(action) => {
          // The menu is closed in the same handler that opens the dialog, so the two are not left
          // lying on top of each other.
          setMenuOpen(false);
          dialog.show(action);
        }}
      />
      {dialog.record && (
        <ContractDialog
          key={dialog.key}
          action={dialog.record}
          open={dialog.open}
          subject={{ contract, finance, refund, books }}
          onClose={dialog.close}
          onChoose={dialog.show}
        />
      )}
    </div>
  );
}

interface HeroProps {
  readonly display: PackageView;
  /**
   * Needed for a paused contract, where pausedTermText works out the term from it; a contract that
   * isn't paused shows a countdown instead.
   */
  readonly books: LeaveBooks;
  /**
   * False hides the whole price line, so owed and givenBack have no effect then.
   */
  readonly hasPrice: boolean;
  readonly owed: Money;
  /** A part of the price was returned: nothing is owed for it, and yet it is not paid. */
  readonly givenBack: boolean;
}

/**
 * Shows what is left, until when, and how the price stands. The price line tests debt first: 2000
 * owed is shown as unpaid even if givenBack is set. With nothing owed, givenBack decides between
 * refunded and paid. OpenContract sets it when the package's cost is below the agreed price, for
 * example 6000 against 10000.
 */
function Hero({ display, books, hasPrice, owed, givenBack }: HeroProps) {
  // sessionsLeft comes from the view and not from the contract. The bar is fed with it too, so it
  // shows what remains: with 6 of 8 left it gets 6 and 8, and it shrinks as sessions are held.
  const { contract, sessionsLeft, daysLeft, expiring } = display;
  // Zero hides the count and the bar, as there is no whole to measure the rest against.
  const total = contract.sessionsTotal;
  const today = useToday();
  // A pause mutes the bar and also holds back the red expiry warning, even when the view says that
  // the term is running out.
  const isPaused = contract.status === 'paused';
  return (
    <div className="stack stack--tight" data-testid="cockpit-hero">
      {total > 0 && (
        <>
          <p className="contract-left">
            <b {...marksOf(contract, 'cockpit-sessions-left')}>{formatDecimalComma(sessionsLeft)}</b> из{' '}
            {formatDecimalComma(total)} {pickPluralRu(total, 'занятия', 'занятий', 'занятий')} осталось
          </p>
          <ProgressBar
            percent={progressPercent(sessionsLeft, total)}
            tone={isPaused ? 'muted' : 'accent'}
            testId="cockpit-progress-bar"
          />
        </>
      )}
      <p className={expiring && !isPaused ? 'error-text' : 'small muted'} {...marksOf(contract, 'contract-expiry')}>
        {isPaused
          ? pausedTermText(contract, books, today)
          : formatExpiryCountdown(contract.expiryDate, daysLeft, today)}
      </p>
      {hasPrice && (
        <p className="row row--wrap contract-price" {...marksOf(contract, 'contract-price-line')}>
          <span className="muted">
            Цена блока{' '}
            <span {...marksOf(contract, 'contract-price-snapshot')}>{formatRubleAmount(contract.priceSnapshot)}</span>
          </span>{' '}
          {owed > 0 ? (
            <Amount tone="bad">не оплачено {formatRubleAmount(owed)}</Amount>
          ) : (
            <Amount tone={givenBack ? 'neutral' : 'good'}>{givenBack ? 'возврат оформлен' : 'оплачено'}</Amount>
          )}
        </p>
      )}
      <ContractOverage contract={contract} />
    </div>
  );
}
