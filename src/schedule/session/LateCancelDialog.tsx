/*
 * Asks whether a late cancellation costs the client a session. The dialog keeps no state: the two
 * answers go out through `onAnswer`, and the third button and closing the dialog both go to
 * `onBack`, so dismissing it charges nothing and cancels nothing by itself. A tap on the backdrop
 * does not count as an answer.
 */
import {
  type LateCancelPrompt,
  lateCancelLeadText,
  lateCancelRuleText,
} from '@/model/schedule/session/lateCancelPrompt';
import { Button } from '@/ui/controls/Button';
import { Modal } from '@/ui/dialogs/Modal';

interface LateCancelDialogProps {
  readonly open: boolean;
  readonly prompt: LateCancelPrompt;
  /**
   * True charges the session, false cancels without a charge.
   */
  readonly onAnswer: (charge: boolean) => void;
  readonly onBack: () => void;
}

export function LateCancelDialog({ open, prompt, onAnswer, onBack }: LateCancelDialogProps) {
  // Changes the wording only. Under this rule the buttons name who cancelled, client or coach, but
  // they still answer true and false as before.
  const automatic = prompt.rule === 'deduct';
  return (
    <Modal open={open} title="Поздняя отмена" usage="sheet:late-cancel" closeOnBackdrop={false} onClose={onBack}>
      <div className="stack stack--loose">
        <div className="stack stack--tight">
          <p>{lateCancelLeadText(prompt)}</p>
          <p className="muted">{lateCancelRuleText(prompt)}</p>
        </div>
        <div className="stack stack--tight">
          <Button variant="danger" size="lg" data-testid="late-cancel-charge-btn" onClick={() => onAnswer(true)}>
            {automatic ? 'Отменил клиент — списать занятие' : 'Списать занятие'}
          </Button>
          <Button variant="secondary" size="lg" data-testid="late-cancel-no-charge-btn" onClick={() => onAnswer(false)}>
            {automatic ? 'Отменяю я — не списывать' : 'Не списывать'}
          </Button>
          <Button variant="ghost" size="lg" data-testid="late-cancel-back-btn" onClick={() => onBack()}>
            Не отменять
          </Button>
        </div>
      </div>
    </Modal>
  );
}
