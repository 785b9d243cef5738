/*
 * Renders the payment guide in a bottom sheet as a numbered list for a coach or a client. The role
 * picks the steps, and each step shows its text, a small before-and-after figure and, if the
 * caller passed a matching callback, a button. The sheet holds no state: the caller owns open, and
 * closing is asked for through onClose.
 */
import { Button } from '@/ui/controls/Button';
import { BottomSheet } from '@/ui/dialogs/BottomSheet';
import { Icon } from '@/ui/icons/Icon';
import { ProfileRowIcon } from '@/ui/layout/ProfileRowIcon';
import {
  CLIENT_PAYMENT_GUIDE_STEPS,
  type GuideActionId,
  type GuideStep,
  TRAINER_PAYMENT_GUIDE_STEPS,
} from './paymentGuideSteps';
import './PaymentGuideSheet.css';

interface PaymentGuideSheetProps {
  readonly role: 'coach' | 'client';
  readonly open: boolean;
  readonly onClose: () => void;
  /** A step gets its button only when there is something to run. */
  readonly actions?: Readonly<Partial<Record<GuideActionId, (() => void) | undefined>>> | undefined;
}

/**
 * The default empty object lets the lookups below run when a caller passes no actions. A coach
 * without a pay callback gets a closing note that tells where these steps are carried out.
 */
export function PaymentGuideSheet({ role, open, onClose, actions = {} }: PaymentGuideSheetProps) {
  const steps = role === 'coach' ? TRAINER_PAYMENT_GUIDE_STEPS : CLIENT_PAYMENT_GUIDE_STEPS;
  return (
    <BottomSheet open={open} title="Как устроены оплата и списание" onClose={onClose}>
      <div className="stack stack--loose">
        {/* biome-ignore lint/a11y/noNoninteractiveTabindex: a guide without buttons must still be scrolled by keyboard. */}
        <ol className="stack stack--loose" tabIndex={0} data-testid="payment-guide">
          {steps.map(({ id, icon, title, text, demo, action }, index) => {
            // The lookup goes by the action's id, not the step's: the step 'debt' runs
            // actions.moves. Undefined means no button.
            const run = action && actions[action.id];
            return (
              <li key={id} className="payment-guide__step" data-testid={`payment-guide-${id}`}>
                <ProfileRowIcon name={icon} tone="primary" size={18} />
                <h3>{`${index + 1}. ${title}`}</h3>
                <p className="small muted">{text}</p>
                <Demo {...demo} />
                {run && (
                  <Button
                    variant="secondary"
                    size="sm"
                    data-testid={`payment-guide-${id}-go`}
                    onClick={() => {
                      // Close first, then act: the callback may open something else, and by then
                      // this sheet has already asked to be closed.
                      onClose();
                      run();
                    }}
                  >
                    {action.label}
                  </Button>
                )}
              </li>
            );
          })}
        </ol>
        {role === 'coach' && !actions.pay && (
          <p className="small muted">Всё это — в карточке клиента, раздел «Финансы».</p>
        )}
      </div>
    </BottomSheet>
  );
}

/**
 * The strings are shown as they come, nothing is calculated, and the tone only picks the class of
 * the result. Screen readers skip the whole block.
 */
function Demo({ label, from, delta, to, tone }: GuideStep['demo']) {
  return (
    <div className="payment-guide__demo" aria-hidden="true">
      <p className="row muted">
        <span className="grow">{label}</span>
        <b>{delta}</b>
      </p>
      <p className="row row--wrap">
        <span className="muted">{from}</span>
        <Icon name="forward" size={14} />
        <b className={`payment-guide__result--${tone}`}>{to}</b>
      </p>
    </div>
  );
}
