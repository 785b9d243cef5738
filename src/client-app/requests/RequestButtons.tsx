/*
 * Buttons with which a client answers or takes back a booking request. They hold no state: the
 * passed answers object runs the action and tells whether one is under way. Its busy flag disables
 * them all, while the progress text depends on the request, so a list of requests shows it just on
 * the one being sent.
 */
import type { BookingRequest } from '@/model/records/schedule';
import { Button } from '@/ui/controls/Button';
import type { RequestAnswers } from './useRequestAnswers';

interface RequestButtonProps {
  readonly request: BookingRequest;
  readonly answers: RequestAnswers;
}

export const PAIR_SESSION_NOTE = 'Парное занятие: перенос и отмена — для обоих';

export function WithdrawButton(props: RequestButtonProps & { readonly label?: string; readonly testId: string }) {
  const { request, answers, label = 'Отозвать', testId } = props;
  return (
    <Button
      variant="secondary"
      size="sm"
      disabled={answers.busy}
      data-testid={testId}
      onClick={() => answers.withdraw(request)}
    >
      {answers.isWithdrawing(request) ? 'Отзываем…' : label}
    </Button>
  );
}

/** The two answers to the time that the coach has offered. */
export function OfferButtons({
  request,
  answers,
  testIdPrefix,
}: RequestButtonProps & { readonly testIdPrefix: string }) {
  // Refusing an offer is the same action as withdrawing the request, so it goes through withdraw
  // and needs no separate call.
  return (
    <div className="form-row">
      <Button
        variant="secondary"
        size="sm"
        disabled={answers.busy}
        data-testid={`${testIdPrefix}-refuse-offer-btn`}
        onClick={() => answers.withdraw(request)}
      >
        Отказаться
      </Button>
      <Button
        size="sm"
        disabled={answers.busy}
        data-testid={`${testIdPrefix}-accept-offer-btn`}
        onClick={() => answers.accept(request)}
      >
        {answers.isAccepting(request) ? 'Принимаем…' : 'Согласиться'}
      </Button>
    </div>
  );
}
