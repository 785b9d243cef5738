import { type ReactNode, type SubmitEvent, useEffect, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { classNames } from '@/ui/classNames';
import { Button, type ButtonVariant } from '@/ui/controls/Button';
import { ConfirmModal } from '@/ui/dialogs/ConfirmModal';
import { addLeaveGuard, LEAVE_QUESTION } from '@/ui/dialogs/leaveGuard';
import { TAP_GUARD_MS } from '@/ui/dialogs/tapGuard';
import { Callout } from '@/ui/notices/Callout';
import { bringIntoView } from './bringIntoView';
import { ProblemsShownContext } from './FormField';
import { FormFooter } from './FormFooter';
import { type FailureText, useSaving } from './useSaving';

interface FormProps {
  /** Called when no field has a `problem`. While its promise runs the form is busy; a rejection shows `failureText`. */
  readonly onSubmit: () => unknown;
  readonly submitLabel: ReactNode;
  readonly busyLabel?: string | undefined;
  readonly submitVariant?: ButtonVariant | undefined;
  /** As a rule the button stays enabled, and a press says what is missing. */
  readonly submitDisabled?: boolean | undefined;
  readonly submitTestId?: string | undefined;
  readonly onCancel?: (() => void) | undefined;
  readonly cancelLabel?: string | undefined;
  readonly cancelTestId?: string | undefined;
  readonly failureText?: FailureText | undefined;
  /** A refusal that belongs to no field. */
  readonly error?: string | null | undefined;
  readonly errorTestId?: string | undefined;
  /** Typing and choosing are noticed; this tells of other changes that must not be lost unasked. */
  readonly changed?: boolean | undefined;
  /** The buttons stand in the flow instead of staying under the thumb: for a short form on a page or in a card. */
  readonly inline?: boolean | undefined;
  readonly className?: string | undefined;
  readonly label?: string | undefined;
  readonly testId?: string | undefined;
  readonly children: ReactNode;
}

/** Every form: errors at their fields, the buttons in one order, one submit at a time, and no input lost unasked. */
export function Form(props: FormProps) {
  const { onSubmit, onCancel, busyLabel = 'Сохраняю…', cancelLabel = 'Отмена' } = props;
  const form = useRef<HTMLFormElement>(null);
  const [problemsShown, setProblemsShown] = useState(false);
  const [typed, setTyped] = useState(false);
  const { saving, error: failure, setError, save } = useSaving(props.failureText);
  const lastSubmit = useRef(Number.NEGATIVE_INFINITY);
  const [asking, setAsking] = useState(false);
  /** Where he wants to go, until he has answered. A save that succeeds meanwhile leads there. */
  const exit = useRef<(() => void) | null>(null);
  const unsaved = typed || props.changed;
  const error = failure ?? props.error;

  useEffect(() => {
    if (!form.current || !(saving || unsaved)) return;
    return addLeaveGuard(form.current, (leave) => {
      exit.current = leave;
      setAsking(true);
    });
  }, [saving, unsaved]);

  function answer(leave: (() => void) | null) {
    exit.current = null;
    setAsking(false);
    leave?.();
  }

  async function submit(event: SubmitEvent<HTMLFormElement>) {
    event.preventDefault();
    const { currentTarget, timeStamp } = event;
    if (props.submitDisabled || timeStamp - lastSubmit.current < TAP_GUARD_MS) return;
    if (!currentTarget.checkValidity() || currentTarget.querySelector('[data-problem]')) {
      flushSync(() => setProblemsShown(true));
      showFirstProblem(currentTarget);
      return;
    }
    setProblemsShown(false);
    lastSubmit.current = timeStamp;
    // A dialog closes itself, and a second time would close what lies under it.
    const onPage = !currentTarget.closest('[role="dialog"]');
    if (await save(onSubmit)) {
      setTyped(false);
      if (onPage) answer(exit.current);
    } else lastSubmit.current = Number.NEGATIVE_INFINITY;
  }

  function noteChange() {
    lastSubmit.current = Number.NEGATIVE_INFINITY;
    setTyped(true);
    setError(null);
  }

  const buttons = (
    <>
      {onCancel && (
        <Button variant="secondary" disabled={saving} data-testid={props.cancelTestId} onClick={() => onCancel()}>
          {cancelLabel}
        </Button>
      )}
      <Button
        type="submit"
        variant={props.submitVariant}
        size={props.inline && !onCancel ? 'lg' : 'md'}
        disabled={saving || props.submitDisabled}
        data-testid={props.submitTestId}
      >
        {saving ? busyLabel : props.submitLabel}
      </Button>
    </>
  );

  return (
    <form
      ref={form}
      noValidate
      className={classNames('stack', props.className)}
      aria-label={props.label}
      aria-busy={saving}
      data-testid={props.testId}
      onChange={noteChange}
      onSubmit={submit}
    >
      <ProblemsShownContext value={problemsShown}>
        <fieldset className="form-fields" disabled={saving}>
          {props.children}
        </fieldset>
      </ProblemsShownContext>
      {error && (
        <div ref={bringIntoView}>
          <Callout tone="danger" testId={props.errorTestId}>
            {error}
          </Callout>
        </div>
      )}
      {props.inline ? <div className="form-row form-buttons">{buttons}</div> : <FormFooter>{buttons}</FormFooter>}
      <ConfirmModal
        open={asking}
        {...LEAVE_QUESTION}
        {...(saving && {
          title: 'Закрыть, не дождавшись?',
          message: 'Данные ещё сохраняются. Если это не удастся, введённое пропадёт.',
        })}
        onCancel={() => answer(null)}
        onConfirm={() => answer(exit.current)}
      />
    </form>
  );
}

function showFirstProblem(form: HTMLFormElement): void {
  const field = form.querySelector('[data-problem], :is(input, select, textarea):invalid');
  const control = field?.querySelector('input, select, textarea, button') ?? field;
  if (control instanceof HTMLElement) control.focus({ preventScroll: true });
  field?.scrollIntoView({ block: 'center' });
}
