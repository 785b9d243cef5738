/*
 * Lets the coach correct how many sessions a package has left, by a signed number of steps and
 * with a reason. The steps stay in local state, and `sessionsLeftAfterAdjustment` previews their
 * result from the contract and its events. Only saving reaches the store, through
 * `adjustContractSessions`. The preview also sets the limits of the stepper, so the buttons and
 * the figure rest on one calculation.
 */
import { useState } from 'react';
import { formatDecimalComma } from '@/core/text/numbers';
import { formatSessionCount } from '@/core/text/plural';
import { sessionsLeftAfterAdjustment } from '@/model/money/contracts/adjustmentPreview';
import { MANUAL_ADJUSTMENT_REASONS } from '@/model/money/contracts/contractEvents';
import { BigFigure, Change } from '@/money/figures/Figures';
import { useAppActions, useAppSelector } from '@/state/store/storeHooks';
import { Button } from '@/ui/controls/Button';
import { Chip } from '@/ui/controls/Chip';
import { Modal } from '@/ui/dialogs/Modal';
import { useKeptWhileClosing } from '@/ui/dialogs/useDialog';
import { Form } from '@/ui/forms/Form';
import { Icon } from '@/ui/icons/Icon';
import type { ContractSheetProps } from './contractParts';
import './AdjustSessionsSheet.css';

/** Takes whole sessions off a package, or gives charged ones back, without touching any workout. */
export function AdjustSessionsSheet({ open, contract, onClose }: ContractSheetProps) {
  // The events come straight from the store, and saving changes them while the sheet is still
  // sliding away. Holding them back keeps the change from being counted a second time in the
  // figure on screen.
  const events = useKeptWhileClosing(
    open,
    useAppSelector((state) => state.contractEvents),
  );
  const { adjustContractSessions } = useAppActions();
  // The difference from the present balance, not the new balance: -2 takes two sessions off, 3
  // gives three back. Zero means nothing to save.
  const [change, setChange] = useState(0);
  // `null` until a chip is pressed. After that the reason can be exchanged for another but not
  // cleared.
  const [reason, setReason] = useState<string | null>(null);
  const left = sessionsLeftAfterAdjustment(contract, events, change);
  // Tries one more step to learn whether it would help. If 5 are left and the next step gives 6,
  // plus stays enabled. If it still gives 5, the upper limit is reached and plus is disabled.
  const canAdd = sessionsLeftAfterAdjustment(contract, events, change + 1) > left;

  // The sheet begins to close before the store changes, so that the values held for closing are
  // those from before the save. The form cannot be submitted without a reason, but the check is
  // still needed to rule out `null` for the type of the call.
  function save() {
    onClose();
    if (reason) adjustContractSessions(contract.id, change, reason);
  }

  // Saving needs both a change and a reason. Minus stops when the preview reaches zero, plus when
  // `canAdd` says so. The line above the stepper shows the balance before the change, the large
  // figure the one after it.
  return (
    <Modal open={open} title="Поправить остаток" usage="sheet:adjust-sessions" onClose={onClose}>
      <Form
        testId="adjust-sessions"
        submitLabel="Сохранить"
        submitTestId="adjust-save"
        submitDisabled={change === 0 || !reason}
        onSubmit={save}
        onCancel={onClose}
      >
        <p className="muted">{`${contract.variantName} · сейчас осталось ${formatDecimalComma(contract.sessionsLeft)}`}</p>
        <div className="adjust-stepper" data-quick-taps="">
          <Button
            variant="secondary"
            aria-label="Минус занятие"
            disabled={left <= 0}
            data-testid="adjust-minus"
            onClick={() => setChange(change - 1)}
          >
            <Icon name="minus" size={22} />
          </Button>
          <BigFigure testId="adjust-left">{formatDecimalComma(left)}</BigFigure>
          <Button
            variant="secondary"
            aria-label="Плюс занятие"
            disabled={!canAdd}
            data-testid="adjust-plus"
            onClick={() => setChange(change + 1)}
          >
            <Icon name="plus" size={22} />
          </Button>
          <p className="adjust-stepper__change" role="status">
            <Change tone={change > 0 ? 'good' : 'neutral'}>{changeLine(change, canAdd)}</Change>
          </p>
        </div>
        <fieldset>
          <legend className="form-field__label">Причина</legend>
          <div className="row row--wrap">
            {MANUAL_ADJUSTMENT_REASONS.map((text) => (
              <Chip
                key={text}
                active={text === reason}
                data-testid={`adjust-reason-${text}`}
                onClick={() => setReason(text)}
              >
                {text}
              </Chip>
            ))}
          </div>
        </fieldset>
        <p className="small muted">Запишется в историю блока. Тренировки и оплаты не меняются.</p>
      </Form>
    </Modal>
  );
}

/**
 * The sign is written apart from the number, so the count is formatted from the absolute value: -2
 * becomes a minus and the text for 2. At zero the line invites a press, or explains why plus is
 * disabled when there is nothing to give back.
 */
function changeLine(change: number, canAdd: boolean): string {
  if (change !== 0) return `${change > 0 ? '+' : '−'}${formatSessionCount(Math.abs(change))}`;
  return canAdd ? 'Нажмите − или +' : 'Вернуть можно только списанное: прибавить пока нечего';
}
