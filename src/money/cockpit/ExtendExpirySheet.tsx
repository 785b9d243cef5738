/*
 * Lets the coach move a contract's end date by one of a few fixed spans. The text above the
 * buttons depends on whether the package was closed by its date, is paused or is still running;
 * the buttons do the same thing in each case. Just the contract id and the number of days go to
 * the store, so the new date is not computed here.
 */
import { formatPastDate } from '@/core/dates/dateTexts';
import { useToday } from '@/core/dates/useClock';
import { formatSessionCount } from '@/core/text/plural';
import { isClosedByExpiry } from '@/model/money/packages/expiredPackages';
import { useAppActions } from '@/state/store/storeHooks';
import { Button } from '@/ui/controls/Button';
import { BottomSheet } from '@/ui/dialogs/BottomSheet';
import type { ContractSheetProps } from './contractParts';
import './ContractCard.css';

/**
 * The number is at once the button's label, its key and the value sent, so the entries must differ
 * from one another.
 */
const EXTENSION_DAYS = [7, 14, 30];

/** Also opens a package again that was closed because of its date. */
export function ExtendExpirySheet({ open, contract, onClose }: ContractSheetProps) {
  const { extendContractExpiry } = useAppActions();
  const today = useToday();
  // A contract without an end date renders nothing, even with open set. The check comes after the
  // hooks, whose order must not change between renders.
  if (!contract.expiryDate) return null;
  const expiry = formatPastDate(contract.expiryDate, today);

  // One tap is enough: the sheet closes and the extension is sent without a further question.
  function extend(days: number) {
    onClose();
    extendContractExpiry(contract.id, days);
  }

  return (
    <BottomSheet open={open} title="Продлить срок" onClose={onClose}>
      <div className="stack" data-testid="contract-extend-sheet">
        {isClosedByExpiry(contract) ? (
          <p>
            Срок вышел {expiry}, на пакете осталось {formatSessionCount(contract.sessionsLeft)}. Вернуть его с
            сегодняшнего дня на:
          </p>
        ) : (
          <p>{contract.status === 'paused' ? 'Срок стоит на паузе.' : `Сейчас до ${expiry}.`} Продлить на:</p>
        )}
        <div className="form-row">
          {EXTENSION_DAYS.map((days) => (
            <Button
              key={days}
              variant="secondary"
              className="contract-extension"
              data-testid={`contract-extend-${days}`}
              onClick={() => extend(days)}
            >
              +{days}&nbsp;дн.
            </Button>
          ))}
        </div>
        <Button variant="ghost" onClick={onClose}>
          Отмена
        </Button>
      </div>
    </BottomSheet>
  );
}
