/*
 * Shows how a refund was worked out and, if there is something to give back, lets the coach
 * confirm it. The offer arrives ready from the caller, and the same object is explained on screen
 * and sent to the store, so what is confirmed is what was shown. With an amount of zero the
 * explanation stays, but there is just a button to close.
 */
import { formatDecimalComma } from '@/core/text/numbers';
import { formatRubleAmount, roundMoney } from '@/model/money/amounts';
import type { RefundOffer } from '@/model/money/payments/closingPayments';
import { AmountLine } from '@/money/figures/Figures';
import { useAppActions, useAppSelector } from '@/state/store/storeHooks';
import { Button } from '@/ui/controls/Button';
import { Modal } from '@/ui/dialogs/Modal';
import { Form } from '@/ui/forms/Form';
import type { ContractSheetProps } from './contractParts';

interface RefundSheetProps extends ContractSheetProps {
  readonly offer: RefundOffer;
  /**
   * Lets the caller go on to a further step after a refund. It is not called when the coach
   * cancels.
   */
  readonly onRefunded?: () => void;
}

/** Gives back what was paid for sessions that will not be held. The package itself stays as it is. */
export function RefundSheet(props: RefundSheetProps) {
  const { open, contract, offer, onClose, onRefunded } = props;
  const { refundContract } = useAppActions();

  // The order matters: onRefunded comes last, so the refund has been sent before a next step
  // starts, and onClose can't shut a dialog which that step opens.
  function refund() {
    onClose();
    refundContract(contract, offer);
    onRefunded?.();
  }

  return (
    <Modal open={open} title="Оформить возврат" onClose={onClose}>
      {offer.amount > 0 ? (
        <Form
          testId="contract-refund-sheet"
          submitLabel={`Вернуть ${formatRubleAmount(offer.amount)}`}
          submitTestId="contract-refund-confirm"
          onSubmit={refund}
          onCancel={onClose}
        >
          <Calculation {...props} />
        </Form>
      ) : (
        <div className="stack" data-testid="contract-refund-sheet">
          <Calculation {...props} />
          <Button variant="ghost" onClick={onClose}>
            Закрыть
          </Button>
        </div>
      )}
    </Modal>
  );
}

function Calculation({ contract, offer }: RefundSheetProps) {
  // An absent setting counts as false. It is read before the early return because hooks must run
  // at each render.
  const atPackagePrice = useAppSelector((state) => state.regulation.refundAtPackagePrice === true);
  const { amount, ahead, paid, forgiven, paidUsed, singlePrice, received } = offer;
  const limit = `Прощённый долг не возвращается: от клиента получено ${formatRubleAmount(received)}.`;
  // Without a single-session price there is no sum to lay out line by line, so one sentence names
  // the amount. The remark on the missing variant appears when the regulation doesn't ask for the
  // package price and the contract names a service variant.
  if (singlePrice === null) {
    return (
      <p>
        Клиент оплатил вперёд {formatRubleAmount(amount)} — это {prepaidFor(offer)}. Вернуть эту сумму?
        {offer.limitedToReceived && ` ${limit}`}
        {!atPackagePrice && contract.serviceVariantId !== null && (
          <span className="muted" data-testid="contract-refund-no-single">
            {' У услуги нет варианта «1 занятие» — посчитано по цене пакета.'}
          </span>
        )}
      </p>
    );
  }
  // Forgiven debt is taken out of the paid line and gets its own: paid 10000 with 2000 forgiven
  // shows 8000 and 2000. Four paid sessions at 1500 then show as minus 6000; with none held the
  // minus is left out.
  return (
    <>
      <AmountLine label={ahead > 0 ? 'Оплачено за пакет' : 'Оплачено'}>
        {formatRubleAmount(roundMoney(paid - forgiven))}
      </AmountLine>
      {forgiven > 0 && (
        <AmountLine label="Прощено" testId="contract-refund-forgiven">
          {formatRubleAmount(forgiven)}
        </AmountLine>
      )}
      <AmountLine
        label={`Проведено ${formatDecimalComma(paidUsed)} × ${formatRubleAmount(singlePrice)} (разовое)`}
        testId="contract-refund-used"
      >
        {paidUsed > 0 && '−'}
        {formatRubleAmount(paidUsed * singlePrice)}
      </AmountLine>
      {ahead > 0 && (
        <AmountLine label="Внесено сверх пакета" testId="contract-refund-ahead">
          {formatRubleAmount(ahead)}
        </AmountLine>
      )}
      <p className="small muted" data-testid="contract-refund-note">
        {offer.limitedToReceived ? limit : singlePriceNote(offer)}
      </p>
    </>
  );
}

/**
 * Names what the amount consists of. With 5000 and ahead 0 it is unheld sessions; with 5000 and
 * ahead 2000 it is both; with 2000 and ahead 2000 it is just the money above the price.
 */
function prepaidFor({ amount, ahead }: RefundOffer): string {
  const sessions = amount > ahead || ahead === 0 ? ['стоимость занятий, которые он не провёл'] : [];
  return [...sessions, ...(ahead > 0 ? ['деньги сверх цены пакета'] : [])].join(', и ');
}

function singlePriceNote({ amount, ahead, prepaid }: RefundOffer): string {
  // The test for above zero is needed: with amount and ahead both 0 they are equal too, and that
  // case belongs to the next message.
  if (amount > 0 && amount === ahead) {
    return 'Проведённые занятия по разовой цене покрыли оплату пакета — возвращается только внесённое сверх него.';
  }
  if (amount === 0) return 'Проведённые занятия по разовой цене покрыли оплату — возвращать нечего.';
  // For example, an amount of 4000 against 6000 prepaid: the note quotes 6000 to explain the
  // difference.
  if (amount < prepaid)
    return `Скидка пакета — за весь пакет. По цене пакета вернули бы ${formatRubleAmount(prepaid)}.`;
  return 'Проведённые занятия посчитаны по цене разового.';
}
