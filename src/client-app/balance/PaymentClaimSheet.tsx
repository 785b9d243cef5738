/*
 * Lets a client report a payment to the coach, with an amount, a date and, if he likes, a receipt.
 * The outer component keeps the sender for as long as it is mounted, while the form inside is made
 * anew for each `key` of the sheet. A picked file is prepared first and then waits in state.
 * Sending saves the claim, tells the coach, adds the claim to the bundle and closes the sheet, in
 * that order, so a failed save leaves the form as it was.
 */
import { useRef, useState } from 'react';
import { closedFailure } from '@/client-app/data/closedFailure';
import { useSaveTracker } from '@/client-app/data/saveTracker';
import { useTellCoach } from '@/client-app/data/useClientWrite';
import type { BundleProps } from '@/client-app/shell/places';
import { useToday } from '@/core/dates/useClock';
import { parsePaymentAmount, validatePaymentAmount } from '@/model/money/payments/paymentAmount';
import { claimFormErrors, RECEIPT_ACCEPT } from '@/model/money/payments/receiptFiles';
import { paymentClaimNoticeLine } from '@/model/notices/clientActionNotices';
import { putFirst } from '@/model/slices/listEdits';
import { isAlreadyDecided } from '@/persistence/client/decidedRows';
import { createClaimSender } from '@/persistence/client/myPaymentClaims';
import { usePaymentReceiptStorage } from '@/persistence/files/receiptStorage';
import { Button } from '@/ui/controls/Button';
import { IconButton } from '@/ui/controls/IconButton';
import { Modal } from '@/ui/dialogs/Modal';
import type { RecordSheet } from '@/ui/dialogs/useRecordSheet';
import { FileChooser } from '@/ui/forms/FileChooser';
import { Form } from '@/ui/forms/Form';
import { FormField } from '@/ui/forms/FormField';
import { NumberInput } from '@/ui/forms/NumberField';
import { TextInput } from '@/ui/forms/TextInput';
import { Icon } from '@/ui/icons/Icon';
import { receiptForCoach } from './receiptForCoach';
import { useBuyer } from './useBuyer';

/**
 * A claim that has already been answered needs its own text: advice to check the connection would
 * be wrong, because the first attempt did arrive.
 */
const failureText = (error: unknown) =>
  isAlreadyDecided(error)
    ? 'Первая заявка дошла, и тренер уже ответил на неё. Если нужна ещё одна, отправьте снова.'
    : closedFailure('Не удалось отправить. Проверьте интернет и попробуйте ещё раз.')(error);

interface PaymentClaimSheetProps extends BundleProps {
  /** Opened on the amount that stands in the field. */
  readonly sheet: RecordSheet<string>;
}

export function PaymentClaimSheet(props: PaymentClaimSheetProps) {
  const { data, sheet } = props;
  const { open, key, close } = sheet;
  const buyer = useBuyer(data);
  const receipts = usePaymentReceiptStorage(data.coachUserId);
  // The lazy initial state creates the sender once, so a second attempt goes through the same
  // sender as the first, even if the sheet was closed in between. It keeps the buyer and storage
  // of the first render, which is why the parent has to give this component a new key for another
  // client.
  const [sendClaim] = useState(() => createClaimSender(buyer, receipts));
  // A new `key` remounts the form, and that is what clears the fields and takes up the new
  // starting amount. State set from `sheet.record` would not follow a later change of it.
  return (
    <Modal open={open} title="Я оплатил" onClose={close}>
      <ClaimForm key={key} {...props} sendClaim={sendClaim} />
    </Modal>
  );
}

interface ClaimFormProps extends PaymentClaimSheetProps {
  readonly sendClaim: ReturnType<typeof createClaimSender>;
}

function ClaimForm({ data, updateData, sheet, sendClaim }: ClaimFormProps) {
  const today = useToday();
  const { track } = useSaveTracker();
  const tellCoach = useTellCoach(data.coachUserId);
  // The claims as they stood when this form appeared. Later updates of the bundle do not change
  // it, so every attempt from this form passes the sender the same list.
  const [listed] = useState(data.paymentClaims);
  const [amount, setAmount] = useState(sheet.record ?? '');
  // Starts at today but can become an empty string when the date field is cleared, which
  // `submitDisabled` catches.
  const [paidOn, setPaidOn] = useState(today);
  const [file, setFile] = useState<File | null>(null);
  // True while a picked file is being made ready. Sending is blocked meanwhile, or the claim could
  // leave without the receipt that the client has just chosen.
  const [preparing, setPreparing] = useState(false);
  const chooser = useRef<HTMLInputElement>(null);
  // Worked out on each render from the text in the field and the prepared file, so the messages
  // follow what is entered.
  const errors = claimFormErrors(validatePaymentAmount(amount), file);

  async function attach(picked: File) {
    setPreparing(true);
    // State gets the prepared file and not the picked one, so the name on the button, the check
    // and the upload all refer to what will be sent.
    setFile(await receiptForCoach(picked));
    setPreparing(false);
  }

  async function send() {
    // If this throws, none of the steps below run: the coach is not told, the list stays as it
    // was, and the sheet remains open with its fields for another try.
    const claim = await track(() => sendClaim({ amount: parsePaymentAmount(amount), paidOn, file, listed }));
    // The notice takes its amount and date from the claim that came back, so it agrees with the
    // row added to the list and does not depend on the form.
    tellCoach(paymentClaimNoticeLine(claim.amount, claim.paidOn));
    // Works on the bundle as it is now, since it may have changed during the wait; spreading the
    // `data` of this render would undo such changes.
    updateData((now) => ({ ...now, paymentClaims: putFirst(now.paymentClaims, [claim]) }));
    sheet.close();
  }

  // A cleared date and a file in preparation disable the button. A date after today shows its
  // message at the field, where `max` also limits the picker.
  return (
    <Form
      submitLabel="Отправить тренеру"
      busyLabel="Отправляю…"
      submitDisabled={paidOn === '' || preparing}
      submitTestId="client-payment-claim-send"
      failureText={failureText}
      onSubmit={send}
    >
      <FormField label="Сумма (руб.)" required problem={errors?.amount}>
        <NumberInput placeholder="0" value={amount} data-testid="client-payment-claim-amount" onChange={setAmount} />
      </FormField>
      <FormField label="Дата оплаты" required problem={paidOn > today && 'Дата оплаты ещё не наступила'}>
        <TextInput
          type="date"
          max={today}
          value={paidOn}
          data-testid="client-payment-claim-date"
          onChange={({ target }) => setPaidOn(target.value)}
        />
      </FormField>
      <FormField
        label="Чек"
        helperText="Необязательно. Фото или PDF, до 10 МБ"
        problem={errors?.file}
        error={errors?.file}
      >
        <div className="row">
          <Button
            variant="secondary"
            className="grow"
            data-testid="client-payment-claim-pick"
            onClick={() => chooser.current?.click()}
          >
            <Icon name="camera" size={18} />
            <span className="truncate">{file?.name ?? 'Приложить чек'}</span>
          </Button>
          {file && (
            <IconButton aria-label="Убрать чек" onClick={() => setFile(null)}>
              <Icon name="close" size={20} />
            </IconButton>
          )}
        </div>
        <FileChooser ref={chooser} accept={RECEIPT_ACCEPT} testId="client-payment-claim-file" onPick={attach} />
      </FormField>
    </Form>
  );
}
