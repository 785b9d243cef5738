/*
 * Asks what the client paid for a package and stores that sum as the contract's price. The typed
 * text is the state; the amount is parsed from it at each render and feeds the hint, the lock on
 * the save button and the final store action.
 */
import { useState } from 'react';
import { formatSessionCount } from '@/core/text/plural';
import { formatRubles } from '@/model/money/amounts';
import { parsePaymentAmount } from '@/model/money/payments/paymentAmount';
import { useAppActions } from '@/state/store/storeHooks';
import { Modal } from '@/ui/dialogs/Modal';
import { Form } from '@/ui/forms/Form';
import { NumberField } from '@/ui/forms/NumberField';
import type { ContractSheetProps } from './contractParts';

/** Puts a price on a package that was paid before the application, so that its sessions begin to earn. */
export function ContractPriceSheet({ open, contract, onClose }: ContractSheetProps) {
  const { setContractPrice } = useAppActions();
  const [text, setText] = useState('');
  // Derived and not stored, so it can't drift from the text. Zero keeps the save button disabled.
  const amount = parsePaymentAmount(text);
  // Also the divisor of the hint: 12000 for 8 sessions gives 1500 each. With a total of zero the
  // hint is left out, which avoids dividing by zero.
  const total = contract.sessionsTotal;

  function save() {
    onClose();
    setContractPrice(contract, amount);
  }

  return (
    <Modal open={open} title="Указать цену" onClose={onClose}>
      <Form
        testId="contract-price-sheet"
        submitLabel="Сохранить"
        submitTestId="contract-price-save"
        submitDisabled={amount === 0}
        onSubmit={save}
        onCancel={onClose}
      >
        <NumberField
          kind="amount"
          label={`Сколько клиент заплатил за ${formatSessionCount(total)}?`}
          placeholder="Сумма, ₽"
          testId="contract-price-input"
          helperText={
            amount > 0 &&
            total > 0 &&
            `${formatRubles(amount / total)} за занятие, проведённые тоже посчитаются. Долга не будет: сумма запишется оплатой до приложения.`
          }
          value={text}
          onChange={setText}
        />
      </Form>
    </Modal>
  );
}
