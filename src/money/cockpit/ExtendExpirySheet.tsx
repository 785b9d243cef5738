import { formatDayMonth } from '@/core/dates/dateTexts';
import { useAppActions } from '@/state/store/storeHooks';
import { Button } from '@/ui/controls/Button';
import { BottomSheet } from '@/ui/dialogs/BottomSheet';
import type { ContractSheetProps } from './contractParts';
import './ContractCard.css';

const EXTENSION_DAYS = [7, 14, 30];

export function ExtendExpirySheet({ open, contract, onClose }: ContractSheetProps) {
  const { extendContractExpiry } = useAppActions();
  if (!contract.expiryDate) return null;

  function extend(days: number) {
    onClose();
    extendContractExpiry(contract.id, days);
  }

  return (
    <BottomSheet open={open} title="Продлить срок" onClose={onClose}>
      <div className="stack" data-testid="contract-extend-sheet">
        <p>Сейчас до {formatDayMonth(contract.expiryDate)}. Продлить на:</p>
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
